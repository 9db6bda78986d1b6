// How a partner behaves beside the avatar: asked like a monster's rule.
#pragma once

#include "world/types.h"

namespace qd {

class GameAvatar;
class GameBullet;
class GameMonster;
class GamePartner;
class GeneralGameObject;

class PartnerLogic {
 public:
    virtual ~PartnerLogic() = default;
    virtual void onInit(GamePartner*) const {}
    virtual void onEnterStand(GamePartner*) const;
    virtual void onExitStand(GamePartner*) const;
    virtual void onExecuteStand(GamePartner*) const;
    virtual void onEnterFollow(GamePartner*) const {}
    virtual void onExitFollow(GamePartner*) const;
    virtual void onExecuteFollow(GamePartner*) const;
    virtual void onEnterWalk(GamePartner*) const {}
    virtual void onExitWalk(GamePartner*) const {}
    virtual void onExecuteWalk(GamePartner*) const;
    virtual void onEnterAttack(GamePartner*) const;
    virtual void onExitAttack(GamePartner*) const;
    virtual void onExecuteAttack(GamePartner*) const {}
    virtual void onEnterSubvert(GamePartner*) const {}
    virtual void onExitSubvert(GamePartner*) const {}
    virtual void onExecuteSubvert(GamePartner*) const {}
    virtual void onEnterHitAndRun_run(GamePartner*) const {}
    virtual void onExitHitAndRun_run(GamePartner*) const;
    virtual void onExecuteHitAndRun_run(GamePartner*) const;
    virtual void onEnterHitAndRun_stand(GamePartner*) const;
    virtual void onExitHitAndRun_stand(GamePartner*) const {}
    virtual void onExecuteHitAndRun_stand(GamePartner*) const;
    virtual void onEnterStun(GamePartner*) const {}
    virtual void onExitStun(GamePartner*) const {}
    virtual void onExecuteStun(GamePartner*) const {}
    virtual void onEnterBattleAssist(GamePartner*) const;
    virtual void onExitBattleAssist(GamePartner*) const;
    virtual void onEnterBattleAttack(GamePartner*) const;
    virtual void onExitBattleAttack(GamePartner*) const {}
    virtual bool onCheckAroundObject(GamePartner*, GeneralGameObject*) const;

    void searchTarget(GamePartner*) const;
    virtual bool checkGameObject(const GamePartner*, const GameAvatar* target, int mask) const;
    virtual bool checkGameObject(const GamePartner*, const GameMonster* target, int mask) const;
    virtual bool checkGameObject(const GamePartner*, const GamePartner* target, int mask) const;
    virtual bool checkGameObject(const GamePartner*, const GameBullet* target, int mask) const;
};

}  // namespace qd
