#include "Classes/UI/MainScene/Schedule/NormalActivityUI.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Schedule/ActivityInfoUI.h"
#include "Classes/Utils/UITools.h"

void NormalActivityUI::initFields() { setTitle(getUIString("STR_NORMAL_ACTIVITY_TITLE")); }

void NormalActivityUI::setTime(Str start, Str end) { time->setString(periodInWords(start, end)); }

void NormalActivityUI::setDesc(Str text) {
    description->setString(text);
    UITools::fitScrollingText(scroll, description);
}
