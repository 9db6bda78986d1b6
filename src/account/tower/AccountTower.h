#pragma once

#include "account/AccountFeature.h"
#include "account/tower/GameClimbTower.h"

namespace qd {

// How far the player has climbed the tower.
class AccountTower : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
    static void addReplies(Replies& replies);

    GameClimbTower* getClimbTower() const { return tower; }  // null until the server has told of it
    GameClimbTower* inBattle() const { return tower && tower->inBattle ? tower.get() : nullptr; }
    void leaveBattle();
    void beginDay() override;
    // What a hero has left, in ten-thousandths: all of it, unless a floor is being prepared or fought.
    int hpOf(Id hero) const { return inBattle() ? tower->getAvatarHp(hero) : GameClimbTower::fullHp; }
    static int getResetClimbTowerCountOpenLevel();  // the VIP level from which it may be begun anew

    void handle_getClimbInfo(MessageGetClimbInfo& reply);
    void handle_startClimb(MessageStartClimb& reply);
    void handle_endClimb(MessageEndClimb& reply);
    void handle_climbReceiveReward(MessageClimbReceiveReward& reply);
    void handle_resetClimb(MessageResetClimb& reply);

 private:
    Ref<GameClimbTower> tower;
};

}  // namespace qd
