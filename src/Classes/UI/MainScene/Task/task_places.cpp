#include "Classes/UI/MainScene/Task/task_places.h"

#include <algorithm>

#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/TaskTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Activity/events.h"
#include "Classes/UI/MainScene/Adventure/events.h"
#include "Classes/UI/MainScene/Draw/events.h"
#include "Classes/UI/MainScene/Guild/events.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/MainScene/Partner/events.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/MainScene/Shop/events.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/UI/MainScene/Tower/events.h"
#include "Classes/UI/MainScene/Trial/events.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/names.h"

namespace {

constexpr int ordinaryStages = 1, eliteStages = 2;

void goToMap(int stageId) { raise(MsgName::enterChooseLevelPage, {stageId}); }

void goToStage(int stageId) {
    if (isStageOpen(stageId)) goToMap(stageId);
}

void goToNewestStage(int type) {
    const bool isKnown = type == ordinaryStages || type == eliteStages;
    const auto* stage = isKnown ? account().getRecentlyUnlockGameStage(type == eliteStages) : nullptr;
    goToMap(stage ? int(stage->getTmplId()) : -1);
}

void goToPlaceOfStatistic(int type) {
    constexpr int ordinaryWins = 3, eliteWins = 4;
    if (type == ordinaryWins) return goToNewestStage(ordinaryStages);
    if (type == eliteWins) return goToNewestStage(eliteStages);
    static const std::pair<qd::Ev<qd::None>, std::vector<int>> entrances[] = {
        {ev::EventAllianceEntrancePage, {2}},
        {ev::EventExploreModelPage, {6, 28, 29, 30, 37, 38, 39, 40}},
        {ev::enterBuyGoldPage, {8}},
        {ev::EventTimeMachineEntrancePage, {31, 32}},
        {MsgName::enterCommonActivityPage, {33, 34}},
        {ev::EventHomeBaseEntrancePage, {35}},
        {ev::EventTimeClimbEntrancePage, {36}},
    };
    for (const auto& [event, types] : entrances)
        if (std::ranges::count(types, type)) raise(event);
}

}  // namespace

bool isStageOpen(int stageId) {
    if (account().isStageUnlock(stageId)) return true;
    const bool isTooEarly = account().getStageInfoByTmplId(stageId).isElite &&
                            !account().isOpenByFunctionName(qd::FunctionName::eliteStage);
    isTooEarly ? FunctionOpenPanelUI::showFuntionOpenTips(qd::FunctionName::eliteStage)
               : SystemMessageUI::showText(getUIString("STR_STAGE_LOCK"));
    return false;
}

void goToPlaceOf(const qd::TaskTemplate& task) {
    const auto is = [&](auto... logics) { return ((task.logicType == logics) || ...); };
    if (is("StageFinish", "StageFinishStar")) goToStage(task.getParam("stageId"));
    if (is("StageFinishCount")) goToNewestStage(task.getParam("type"));
    if (is("AccountLvlup")) goToNewestStage(ordinaryStages);
    if (is("BuyGoodsCount")) raise(ev::EventTraderEntrancePage);
    if (is("ActFinishCount")) raise(MsgName::enterCommonActivityPage);
    if (is("AvatarLevelCount", "AvatarRankCount", "ClothesRankCount", "SpellLvlupCount"))
        raise(ev::partnerBookUI, ev::BookMode::avatars);
    if (is("PartnerLevelCount", "PartnerCount")) raise(ev::partnerBookUI, ev::BookMode::partners);
    if (is("StatisticExceed")) goToPlaceOfStatistic(task.getParam("statisticType"));
}
