// Patrols: a stage with all its stars is settled without a battle.
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "account/names.h"
#include "basics/stages.h"
#include "modes/prizes.h"
#include "proto/stage_messages.h"
#include "shops/shops.h"

namespace server {

using namespace qd;

namespace {

constexpr int starsForPatrols = 3;
constexpr int againAndAgain = 2;

Json sweepStage(Turn& turn, Ask ask) {
    Player& me = turn.me;
    const auto& stage = ask.row<StageTemplate>("stageId");
    const auto& rules = *ServerConfigTemplate::getInstance();
    checkEntry(me, stage);
    require(isOnMap(stage) && me.stage(stage.tmplId).star >= starsForPatrols, Refused::stageClosed);
    const int most =
        stage.count < 0 ? rules.maxPassStageCount : stage.count - int(me.stage(stage.tmplId).todayTimes.get());
    const int count = ask.number("type", 1, againAndAgain) == againAndAgain ? most : 1;
    const Json paid = payPatrols(me, count, ask.flag("isCost"));
    me.pay(currencyOf(stage), int64_t{count} * stage.consumeResourceAmount);

    Reward all;
    Json passes = Json::array();
    for (int i = 0; i < count; ++i) {
        Reward spoils = drawSpoils(me, stage);
        const int64_t gold = spoils.money[FinanceName::gold];
        passes.push_back({{"exp", spoils.exp}, {"gold", gold}, {"itemReward", toList(spoils.items)}});
        all.exp += spoils.exp;
        all.money[FinanceName::gold] += gold;
        for (const auto& [item, amount] : spoils.items) all.items[item] += amount;
        recordWin(me, stage, starsForPatrols);
    }
    const Json given = me.give(all);
    return {{"dest", toTheWorld},
            {"stageId", stage.tmplId},
            {"traderId", callTimedTrader(me)},
            {"superMoney", paid["superMoney"]},
            {"stack", me.count(existing(getTemplate<GoodsTemplate>(rules.costPassStagGoodsId)).itemId)},
            {"consumeItemsRemain", paid["consumeItemsRemain"]},
            {"rewardList", passes},
            {"rewardDataList", given["items"]}};
}

}  // namespace

Feature patrolsFeature() { return {.name = "patrols", .operations = {answer<MessageSweepStage>(sweepStage)}}; }

}  // namespace server
