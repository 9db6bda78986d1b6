#include "Classes/UI/ComingLaterUI.h"

ComingLaterUI* ComingLaterUI::of(Str screenName) {
    auto* panel = newWidget<ComingLaterUI>();
    panel->screenName->setString(screenName);
    return panel;
}

void ComingLaterUI::initFields() {
    KLWidget::initFields();
    setResourcebarShowType(ResourcebarBelow);
    backdrop->setTouchEnabled(true);  // nothing behind is tapped
    tap(back, [this] { body.close(); });
}
