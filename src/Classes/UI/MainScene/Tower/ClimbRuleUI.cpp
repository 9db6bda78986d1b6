#include "Classes/UI/MainScene/Tower/ClimbRuleUI.h"

#include "Classes/Utils/UITools.h"

void ClimbRuleUI::open(Str text) {
    openScreen<ClimbRuleUI>([text](ClimbRuleUI& screen) {
        screen.setData(text);
        screen.show();
    });
}

void ClimbRuleUI::initFields() { body.closeBy(closeButton, backdrop); }

void ClimbRuleUI::setData(Str text) {
    rules->setString(text);
    UITools::fitScrollingText(scroll, rules);
}
