// A match against another player is not asked for: the connection brings an opponent, and with them the battle.
#include "account/GameAccount.h"
#include "account/survival/AccountSurvival.h"
#include "rules/registration.h"
#include "world/BattleRequests.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/BattleEntranceData.h"
#include "world/partner/GamePartner.h"
#include "world/strategies.h"

namespace qd {

namespace {

struct SurvivalChallengeBattleEntranceLogic : BattleEntranceLogic {
    // The opponent will see the hero and two partners.
    void enterInstance(const BattleEntranceData&) const override {
        const GameAccount& account = *getCurrentGameAccount();
        if (GameSurvivalChallenge* match = account.survival().getChallenge()) {
            const auto partners = account.getSelectedPartners();
            match->avatarTmplId = account.getCurrentGameAvatar()->getTmplId();
            for (size_t i = 0; i < std::size(match->partnerTmplIds); ++i)
                match->partnerTmplIds[i] = i < partners.size() ? partners[i]->getTmplId() : 0;
        }
        BattleRequests::get().connectSurvival();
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
