#include "Classes/UI/MainScene/Setting/SettingUI.h"

#include "Classes/UI/events.h"
#include "Classes/Utils/UITools.h"

void SettingUI::initFields() {
    body.closeBy(closeButton, backdrop);
    UITools::fitScrollingText(view, about);
    view->onScroll = [this](ScrollView*) { showArrows(); };
    showArrows();
}

void SettingUI::onEnter() {
    KLWidget::onEnter();
    raise(ev::showFunctionButton);
}

void SettingUI::showArrows() {
    const float offset = view->getContentOffset().y;
    const float offsetAtTop = view->getContentSize().height - view->getInnerContainerSize().height;
    moreAbove->setVisible(offset > offsetAtTop);
    moreBelow->setVisible(offset < 0);
}
