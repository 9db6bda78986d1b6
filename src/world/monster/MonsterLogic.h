// How a monster behaves: the monster asks at each change of state and once in every
// action interval, and the rule answers by calling the monster's state operations.
#pragma once

#include "world/types.h"

namespace qd {

class GameAvatar;
class GameBullet;
class GameMonster;
class GamePartner;
class GeneralGameObject;

// Monsters that take turns round a target step back now and then. Each check sends the monster
// roaming when it holds.
class MonsterLogicBridging {
 public:
    bool actionsFactor(GameMonster*) const;         // true: it has stepped back, and does nothing else now
    bool checkActionInterval(GameMonster*) const;   // it has stood for long enough
    bool checkActionSpell(GameMonster*) const;      // no spell is ready
    bool checkRoamAttackSpell(GameMonster*) const;  // the places round its target are taken
    void setActionsRoam(GameMonster*) const;
};

class MonsterLogic {
 public:
    virtual ~MonsterLogic() = default;
    virtual void onInit(GameMonster*) const;
    virtual void onEnterIdle(GameMonster*) const {}
    virtual void onExitIdle(GameMonster*) const {}
    virtual void onExecuteIdle(GameMonster*) const;
    virtual void onEnterStand(GameMonster*) const {}
    virtual void onExitStand(GameMonster*) const {}
    virtual void onExecuteStand(GameMonster*) const;
    virtual void onEnterFollow(GameMonster*) const;
    virtual void onExitFollow(GameMonster*) const;
    virtual void onExecuteFollow(GameMonster*) const;
    virtual void onEnterRoam(GameMonster*) const;
    virtual void onExitRoam(GameMonster*) const {}
    virtual void onExecuteRoam(GameMonster*) const;
    virtual void onEnterEvade(GameMonster*) const {}
    virtual void onExitEvade(GameMonster*) const {}
    virtual void onExecuteEvade(GameMonster*) const {}
    virtual void onEnterReturn(GameMonster*) const {}
    virtual void onExitReturn(GameMonster*) const {}
    virtual void onExecuteReturn(GameMonster*) const {}
    virtual void onEnterAttack(GameMonster*) const;
    virtual void onExitAttack(GameMonster*) const {}
    virtual void onExecuteAttack(GameMonster*) const {}
    virtual void onEnterDeath(GameMonster*) const;
    virtual void onExitDeath(GameMonster*) const {}
    virtual void onExecuteDeath(GameMonster*) const {}
    virtual void onEnterStun(GameMonster*) const {}
    virtual void onExitStun(GameMonster*) const {}
    virtual void onExecuteStun(GameMonster*) const {}
    virtual void onEnterSwitchPhase(GameMonster*) const {}
    virtual void onExitSwitchPhase(GameMonster*) const {}
    virtual void onExecuteSwitchPhase(GameMonster*) const {}
    virtual void onEnterFollowLockSpell(GameMonster*) const;
    virtual void onExitFollowLockSpell(GameMonster*) const {}
    virtual void onExecuteFollowLockSpell(GameMonster*) const;
    virtual void onEnterRunAway(GameMonster*) const {}
    virtual void onExitRunAway(GameMonster*) const {}
    virtual void onExecuteRunAway(GameMonster*) const {}
    virtual void onEnterSluggish(GameMonster*) const {}
    virtual void onExitSluggish(GameMonster*) const {}
    virtual void onExecuteSluggish(GameMonster*) const {}
    virtual void beAttackDamageCommited(GameMonster*) const {}
    virtual void onTargetOutOfReach(GameMonster*) const;  // while it stands

    // Whether a target suits the mask (TargetMask), seen from the monster.
    virtual bool checkGameObject(const GameMonster*, const GameAvatar* target, int mask) const;
    virtual bool checkGameObject(const GameMonster*, const GameMonster* target, int mask) const;
    virtual bool checkGameObject(const GameMonster*, const GamePartner* target, int mask) const;
    virtual bool checkGameObject(const GameMonster*, const GameBullet* target, int mask) const;
    virtual bool onCheckAroundObject(GameMonster*, GeneralGameObject*, int level) const;

    // Places to roam to.
    Point2D getRoamPos(int min, int max) const;
    bool getRoamPosValid(GameMonster*, GamePosition&) const;  // whether the depth was corrected
    GamePosition checkRoamPos(GameMonster*, int min, int max, GamePosition center) const;
    void setPosForRoam(GameMonster*, bool inside, GamePosition center) const;
    void onSelectRoam(GameMonster*, GamePosition center) const;

 private:
    MonsterLogicBridging bridging;
};

}  // namespace qd
