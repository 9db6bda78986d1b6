// The tower: floors that are fought one after the other with the health that the last one has left.
#pragma once

#include "Classes/Template/AdventureTemplate.h"
#include "account/StageEndMsg.h"
#include "account/tower/events.h"
#include "core/GameObject.h"
#include "proto/mode_messages.h"

namespace qd {

class GameAccount;

class GameClimbTower : public GameObject {
 public:
    static constexpr int fullHp = 10000;
    static constexpr int noFloorLeft = -1;

    static Ref<GameClimbTower> create(Id id, uint32_t tmplId, GameAccount* account);  // null without either
    const char* getObjectTypeString() const override { return "GameClimbTowner"; }

    const ClimbTowerTemplate* getTemplate() const { return tmpl; }
    int getPartnerLifeCount() const { return tmpl->partnerLifeCount; }
    int getBattleTime() const { return tmpl->battleTime; }
    int getLayerCount() const;
    const ClimbStage* getStage(int index) const;  // null beyond the floors

    const ClimbState& getState() const { return state; }
    int getRank() const { return rank; }
    int getAvatarHp(Id fighter) const;  // in ten-thousandths
    bool isUntouched() const;           // nothing has been fought since it began anew
    bool checkCrossDay() const;         // what it knows is from before the tower began anew

    void beginDay() { state.hpMap.clear(); }  // who was hurt yesterday is well
    void getClimbInfo(const MessageGetClimbInfo& reply);
    void startClimb(MessageStartClimb& reply);
    void endClimb(const MessageEndClimb& reply);
    void climbReceiveReward(MessageClimbReceiveReward& reply);
    void resetClimb(const MessageResetClimb& reply);

    bool inBattle = false;  // a floor is being prepared or fought

 private:
    GameClimbTower(Id id, const ClimbTowerTemplate* tmpl, GameAccount* account)
        : GameObject(id), tmpl(tmpl), account(account) {}

    const ClimbTowerTemplate* tmpl;
    GameAccount* account;
    ClimbState state;
    int rank = 0;
    uint64_t informedAt = 0;  // server seconds
};

}  // namespace qd
