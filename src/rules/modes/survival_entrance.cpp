// A match against another player is not asked for: the connection brings an opponent, and with them the battle.
#include "rules/registration.h"
#include "world/BattleRequests.h"
#include "world/instance/BattleEntranceData.h"
#include "world/strategies.h"

namespace qd {

namespace {

struct SurvivalChallengeBattleEntranceLogic : BattleEntranceLogic {
    void enterInstance(const BattleEntranceData&) const override {
        if (auto* server = BattleRequests::get()) server->connectSurvival();
    }
    // Handed in like that of any stage.
    void exitInstance(const BattleEntranceData& battle) const override {
        Strategies<BattleEntranceLogic>::getInstance().getTemplate("OrdinaryBattleEntranceLogic")->exitInstance(battle);
    }
};

}  // namespace

void registerSurvivalEntrance() {
    Strategies<BattleEntranceLogic>::getInstance().add<SurvivalChallengeBattleEntranceLogic>(
        "SurvivalChallengeBattleEntranceLogic");
}

}  // namespace qd
