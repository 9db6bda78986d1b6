#include "Classes/UI/MainScene/Activity/DailyChooseUI.h"

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/UI/MainScene/Activity/ActivityCommonUI.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "guide/GuideEvent.h"

namespace {

constexpr int lightSkeleton = 109722;
constexpr float pressedScale = 0.975f;
constexpr int goldSubType = 0, expSubType = 1;

}  // namespace

void DailyChooseUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    for (const Poster* poster : {&exp, &gold}) tap(poster->panel, pressedScale, [poster] { choose(*poster); });
}

void DailyChooseUI::setData(const std::vector<uint32_t>& activityIds) {
    ids = activityIds;
    refresh();
}

void DailyChooseUI::refresh() {
    hang(gold, goldSubType);
    hang(exp, expSubType);
}

void DailyChooseUI::hang(Poster& poster, int subType) {
    poster.activityId = 0;
    for (const uint32_t id : ids) {
        const auto* activity = qd::getTemplate<qd::ActivityTemplate>(id);
        const bool fits = activity && activity->isDaily() && activity->subType == subType;
        if (fits && poster.activityId == 0) poster.activityId = id;
    }
    const bool isOpen = account().isOpenByFunctionName(poster.feature);
    setGrey(poster.picture, !isOpen || poster.activityId == 0);
    poster.panel->setTouchEnabled(!isOpen || poster.activityId != 0);
    poster.light->removeAllChildren();
    if (isOpen) showSkeleton(poster.light, lightSkeleton, "stand", 0.5f);
}

void DailyChooseUI::choose(const Poster& poster) {
    if (!account().isOpenByFunctionName(poster.feature))
        return FunctionOpenPanelUI::showFuntionOpenTips(poster.feature);
    openScreen<ActivityCommonUI>([id = poster.activityId](ActivityCommonUI& page) {
        page.entranceLogicName = "ActivityBattleEntranceLogic";
        page.setActivityTemplate(id);
        page.show();
    });
}

void DailyChooseUI::guideExpInstanceClick(GuideEvent* step) {
    choose(exp);
    step->onComplete();
}

void DailyChooseUI::guideGoldInstanceClick(GuideEvent* step) {
    choose(gold);
    step->onComplete();
}
