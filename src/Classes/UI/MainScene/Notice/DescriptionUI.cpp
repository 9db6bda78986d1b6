#include "Classes/UI/MainScene/Notice/DescriptionUI.h"

#include "Classes/Utils/UITools.h"

void DescriptionUI::initFields() { body.closeBy(closeButton, backdrop); }

void DescriptionUI::setDescription(Str text) {
    label->setBreakAnywhere(true);
    label->setString(text);
    UITools::fitScrollingText(view, label);
}
