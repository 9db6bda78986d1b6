#include "Classes/UI/Dialog/ComingLaterUI.h"

#include "Classes/Template/StringTemplate.h"

ComingLaterUI* ComingLaterUI::of(Str className) {
    const std::string key = "UI_TITLE_" + className;
    const std::string text = getUIString(key);
    auto* panel = newWidget<ComingLaterUI>();
    panel->title->setTitleText(text == key ? className : text);
    return panel;
}

void ComingLaterUI::initFields() {
    KLWidget::initFields();
    setResourcebarShowType(ResourcebarBelow);
    body.closeBy(back, backdrop);
}
