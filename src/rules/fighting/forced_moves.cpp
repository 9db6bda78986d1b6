// Moves that are done to a fighter: thrown up, pushed back, pulled, held. What a move needs lies in the fighter's
// own variables; it is set before the move begins and gone after it.
#include <algorithm>
#include <cmath>

#include "rules/effects/effect_rules.h"
#include "rules/registration.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/battle_view.h"
#include "world/combat/BattleAttack.h"
#include "world/events.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/strategies.h"

namespace qd {

namespace {

double value(const GeneralGameObject& fighter, const char* name) { return fighter.getVariable(name).getDoubleValue(); }
int state(const GeneralGameObject& fighter) { return fighter.getVariable("flyingState").getIntValue(); }

// However a move ends, it ends on the ground.
void endMove(GeneralGameObject& fighter, std::initializer_list<const char*> names = {}) {
    const GamePosition& at = fighter.getGamePosition();
    if (at.y > 0) moveTo(fighter, {at.x, 0, at.z});
    for (const char* name : names) fighter.removeVariable(name);
}

// An arc that goes through the start; a wall ends it in a fall.
struct BeAttackedFlyControlLogic : GeneralGameObjectControlMoveLogic {
    void onStart(GeneralGameObject* fighter) const override { fighter->setVariable("isFly", true); }
    void update(GeneralGameObject* fighter, uint64_t ms) const override {
        const GameScene* scene = fighter->getScene();
        if (!scene) return;
        GamePosition at = fighter->getGamePosition();
        const float half = fighter->getBoxSize().x / 2, way = value(*fighter, "flyOri");
        const float wall =
            way < 0 ? scene->getMovableLeftDownPoint(at.x).x + half : scene->getMovableRightUpPoint(at.x).x - half;
        if ((at.x - wall) * way >= 0) fighter->setVariable("isFly", false);
        const double distance = value(*fighter, "flySpeed") * ms / 1000;
        if (fighter->getVariable("isFly").getBoolValue()) {
            at.x += distance * way;
            at.y = (value(*fighter, "flyA") * at.x + value(*fighter, "flyB")) * at.x + value(*fighter, "flyC");
        } else {
            at.y -= 2 * distance;
        }
        const float ground = value(*fighter, "startY");
        if (at.y < ground) {
            at.y = ground;
            fighter->externalControlComplete();
        }
        moveTo(*fighter, at);
    }
    void onCancel(GeneralGameObject* fighter) const override {
        emit(*fighter, ev::OnCancel, *fighter);
        endMove(*fighter, {"flyOri", "startY", "flyA", "flyB", "flyC", "flySpeed", "isFly"});
    }
};

// Pulled to a place and kept there until the holder lets go.
struct MoveToTargetBySpeedLogic : GeneralGameObjectControlMoveLogic {
    void onStart(GeneralGameObject* fighter) const override {
        const float goal = value(*fighter, "posX"), box = value(*fighter, "boxX");
        fighter->setVariable("posX", besides(*fighter, goal, box));
        fighter->watchTarget(fighter, ev::MonsterControlEffectEnd, [fighter](Id& ended) { letGo(*fighter, ended); });
    }
    void update(GeneralGameObject* fighter, uint64_t ms) const override {
        const GamePosition goal{float(value(*fighter, "posX")), float(value(*fighter, "posY")),
                                float(value(*fighter, "posZ"))};
        const int speed = fighter->getVariable("controlSpeed").getIntValue();
        if (speed == 0) return moveTo(*fighter, goal);
        const float step = static_cast<float>(speed * static_cast<int64_t>(ms) / 1000);
        const GamePosition at = fighter->getGamePosition();
        const float dx = goal.x - at.x, dz = goal.z - at.z, distance = std::hypot(dx, dz);
        fighter->setOrientation(dx > 0 ? -1 : 1);
        if (step > distance) {
            fighter->setVariable("controlSpeed", 0);
            return moveTo(*fighter, goal);
        }
        const float share = distance > 0 ? step / distance : 0;
        moveTo(*fighter, {at.x + share * dx, at.y, at.z + share * dz});
    }
    void onCancel(GeneralGameObject* fighter) const override {
        fighter->unwatchTarget(fighter, ev::MonsterControlEffectEnd);
        endMove(*fighter, {"posX", "posY", "posZ", "boxX", "controlSpeed", "controllerId"});
    }

 private:
    // This side of the goal, and for the avatar this side of a locked section.
    static float besides(const GeneralGameObject& fighter, float goal, float box) {
        return heldByWall(fighter, goal > fighter.getGamePosition().x ? goal - box : goal + box);
    }
};

enum FlyingState { RISING = 1, HANGING, FALLING };

// Falls, and says whether it has landed.
bool fall(GamePosition& at, double distance) {
    at.y -= distance;
    if (at.y > 0) return false;
    at.y = 0;
    return true;
}

// Whoever was killed in the air needn't wait for his holder.
void letDie(GeneralGameObject& landed) {
    if (landed.getHp() < 0.001f) landed.externalControlComplete();
}

// Kept in the air by several blows: up and a pause for each, then down.
struct MultipleDamageFloatSkyControlLogic : GeneralGameObjectControlMoveLogic {
    void onStart(GeneralGameObject* fighter) const override {
        fighter->setVariable("time", 0.);
        fighter->setVariable("flyingState", int(RISING));
    }
    void update(GeneralGameObject* fighter, uint64_t ms) const override {
        const double seconds = ms / 1000.;
        const double time = value(*fighter, "time") + seconds;
        GamePosition at = fighter->getGamePosition();
        switch (state(*fighter)) {
            case RISING:
                if (time >= value(*fighter, "flyTime")) return enter(*fighter, HANGING);
                fighter->setVariable("time", time);
                at.y += value(*fighter, "upSpeed") * seconds;
                return moveTo(*fighter, at);
            case HANGING:
                if (time < value(*fighter, "floatTime")) {
                    fighter->setVariable("time", time);
                    return;
                }
                return riseAgain(*fighter);
            default:
                if (fall(at, value(*fighter, "downSpeed") * seconds)) fighter->externalControlComplete();
                moveTo(*fighter, at);
        }
    }
    void onCancel(GeneralGameObject* fighter) const override {
        emit(*fighter, ev::OnCancel, *fighter);
        endMove(*fighter, {"time", "upSpeed", "downSpeed", "flyTime", "floatTime", "flyingState", "hitTimes"});
    }

 private:
    static void enter(GeneralGameObject& fighter, int next) {
        fighter.setVariable("flyingState", next);
        fighter.setVariable("time", 0.);
    }
    static void riseAgain(GeneralGameObject& fighter) {
        const int hits = fighter.getVariable("hitTimes").getIntValue();
        if (hits < 2) return enter(fighter, FALLING);
        enter(fighter, RISING);
        fighter.setVariable("hitTimes", hits - 1);
        emit(fighter, ev::OnceFloatMoveEnd, fighter);
    }
};

// Knocked back until the distance is done, or a wall or the scene's end is reached.
struct RepelControlLogic : GeneralGameObjectControlMoveLogic {
    void update(GeneralGameObject* fighter, uint64_t ms) const override {
        const double distance = value(*fighter, "speed") * ms / 1000;
        const double moveX = value(*fighter, "moveX"), moveZ = value(*fighter, "moveZ");
        GamePosition at = fighter->getGamePosition();
        at.x += moveX * distance;
        at.z += moveZ * distance;
        const GamePosition start{float(value(*fighter, "startX")), 0, float(value(*fighter, "startZ"))};
        if (groundDistance(at, start) >= value(*fighter, "distance") || leavesScene(*fighter, at, moveX, moveZ))
            return fighter->externalControlComplete();
        moveTo(*fighter, at);
    }
    void onCancel(GeneralGameObject* fighter) const override {
        emit(*fighter, ev::OnCancel, *fighter);
        endMove(*fighter, {"speed", "distance", "moveX", "moveZ", "startX", "startZ"});
    }

 private:
    static bool leavesScene(const GeneralGameObject& fighter, const GamePosition& at, double moveX, double moveZ) {
        const GameScene* scene = fighter.getScene();
        if (!scene || heldByWall(fighter, at.x) != at.x) return true;
        const auto [left, right] = visibleXOf(*scene);
        return (moveX > 0 && at.x > right) || (moveX < 0 && at.x < left) || (moveZ > 0 && at.z > scene->getGroudUp()) ||
               (moveZ < 0 && at.z < scene->getGroudDown());
    }
};

struct RetreatControlLogic : GeneralGameObjectControlMoveLogic {
    void onStart(GeneralGameObject* fighter) const override {
        fighter->setVariable("time", 0.);
        if (const GameScene* scene = fighter->getScene()) {
            const float x = fighter->getGamePosition().x;
            const Point2D limit =
                retreatsRight(*fighter) ? scene->getMovableRightUpPoint(x) : scene->getMovableLeftDownPoint(x);
            fighter->setVariable("limitX", limit.x);
        }
        emit(*fighter, ev::PlayWoundAnimation, *fighter);
    }
    void update(GeneralGameObject* fighter, uint64_t ms) const override {
        const double seconds = ms / 1000., time = value(*fighter, "time") + seconds;
        if (time >= value(*fighter, "retreatTime")) return fighter->externalControlComplete();
        fighter->setVariable("time", time);
        GamePosition at = fighter->getGamePosition();
        const float step = value(*fighter, "retreatSpeed") * seconds, limit = value(*fighter, "limitX");
        at.x = retreatsRight(*fighter) ? std::min(at.x + step, limit) : std::max(at.x - step, limit);
        moveTo(*fighter, at);
    }
    void onCancel(GeneralGameObject* fighter) const override {
        endMove(*fighter, {"time", "retreatTime", "retreatSpeed", "limitX", "orient"});
    }

 private:
    static bool retreatsRight(const GeneralGameObject& fighter) {
        return fighter.getVariable("orient").getIntValue() == 1;
    }
};

// Up for a while, then down again.
struct SlightFloatControlLogic : GeneralGameObjectControlMoveLogic {
    void onStart(GeneralGameObject* fighter) const override {
        fighter->setVariable("time", 0.);
        fighter->setVariable("flyingState", int(RISING));
        emit(*fighter, ev::PlayWoundAnimation, *fighter);
    }
    void update(GeneralGameObject* fighter, uint64_t ms) const override {
        const double seconds = ms / 1000.;
        GamePosition at = fighter->getGamePosition();
        if (state(*fighter) == RISING) {
            const double time = value(*fighter, "time") + seconds;
            at.y += value(*fighter, "upSpeed") * seconds;
            fighter->setVariable("time", time);
            if (time > std::min(value(*fighter, "upTime"), 5.)) fighter->setVariable("flyingState", int(FALLING));
        } else if (fall(at, value(*fighter, "downSpeed") * seconds)) {
            onLanding(*fighter);
        }
        moveTo(*fighter, at);
    }
    void onCancel(GeneralGameObject* fighter) const override {
        endMove(*fighter, {"time", "upSpeed", "upTime", "downSpeed", "flyingState"});
    }

 private:
    virtual void onLanding(GeneralGameObject& fighter) const { fighter.externalControlComplete(); }
};

// The same, but it stays on the ground until someone ends it.
struct UpDownControlLogic : SlightFloatControlLogic {
 private:
    void onLanding(GeneralGameObject& fighter) const override { letDie(fighter); }
};

// A flying monster carries its target up and falls with it.
struct UpFlyControlLogic : GeneralGameObjectControlMoveLogic {
    void onStart(GeneralGameObject* fighter) const override {
        fighter->setVariable("isFly", true);
        if (auto* view = viewOf(*fighter)) view->play("stand", true);
    }
    void update(GeneralGameObject* fighter, uint64_t ms) const override {
        if (isWaiting(*fighter, ms)) return;
        const auto target = named<GeneralGameObject>(*fighter, "targetId");
        GamePosition at = fighter->getGamePosition();
        const float start = value(*fighter, "startY"), height = value(*fighter, "flyHeight");
        if (isRising(*fighter) && (at.y > start + height || fighter->getHp() <= 0)) {
            fighter->setVariable("isFly", false);
            fighter->setVariable("deathTime", uint64_t{0});
            fighter->setVariable("heightRatio", height > 0 ? double(at.y - start) / height : 1.);
            if (auto* view = viewOf(*fighter)) view->play("death");
        }
        at.y += isRising(*fighter) ? value(*fighter, "flySpeed") * ms / 1000 : -static_cast<double>(ms);
        if (at.y < start) {
            at.y = start;
            crash(*fighter, target);
        }
        moveTo(*fighter, at);
        if (target) moveTo(*target, at);
    }
    void onCancel(GeneralGameObject* fighter) const override {
        emit(*fighter, ev::OnCancel, *fighter);
        if (const auto target = named<GeneralGameObject>(*fighter, "targetId")) endMove(*target);
        endMove(*fighter, {"targetId", "isFly", "startY", "flyHeight", "flySpeed", "heightRatio", "deathTime"});
        GameWorld::getInstance()->removeGameObject(fighter->getVariable("actionId").getLongValue());
        fighter->removeVariable("actionId");
    }

 private:
    static bool isRising(const GeneralGameObject& fighter) { return fighter.getVariable("isFly").getBoolValue(); }

    // A moment of stillness before the fall.
    static bool isWaiting(GeneralGameObject& fighter, uint64_t ms) {
        constexpr long long pause = 99;
        const AnyValue waited = fighter.getVariable("deathTime");
        if (waited.isNull()) return false;
        if (waited.getLongValue() > pause) {
            fighter.removeVariable("deathTime");
            return false;
        }
        fighter.setVariable("deathTime", static_cast<uint64_t>(waited.getLongValue()) + ms);
        return true;
    }

    static void crash(GeneralGameObject& fighter, GeneralGameObject* target) {
        const auto step = named<GameAction>(fighter, "actionId");
        if (ActionAttack* attack = step && target ? newAttack(*step, *target) : nullptr) {
            attack->setEffectRatio(attack->getEffectRatio() * value(fighter, "heightRatio"));
            post(attack);
        }
        fighter.externalControlComplete();
        if (auto* monster = dynamic_cast<GameMonster*>(&fighter)) monster->setMonsterState(MONSTERSTATE_DEATH);
        if (auto* view = viewOf(fighter)) view->setVisible(false);
    }
};

// Held where he is; whoever was in the air comes down first.
struct StopMoveControlLogic : GeneralGameObjectControlMoveLogic {
    void update(GeneralGameObject* fighter, uint64_t ms) const override {
        GamePosition at = fighter->getGamePosition();
        if (at.y <= 0) return;
        if (fall(at, 0.6 * ms)) letDie(*fighter);
        moveTo(*fighter, at);
    }
    void onCancel(GeneralGameObject* fighter) const override { endMove(*fighter); }
};

}  // namespace

void registerForcedMoves() {
    auto& moves = Strategies<GeneralGameObjectControlMoveLogic>::getInstance();
    moves.add<BeAttackedFlyControlLogic>("BeAttackedFlyControlLogic");
    moves.add<MoveToTargetBySpeedLogic>("MoveToTargetBySpeedLogic");
    moves.add<MultipleDamageFloatSkyControlLogic>("MultipleDamageFloatSkyControlLogic");
    moves.add<RepelControlLogic>("RepelControlLogic");
    moves.add<RetreatControlLogic>("RetreatControlLogic");
    moves.add<SlightFloatControlLogic>("SlightFloatControlLogic");
    moves.add<UpDownControlLogic>("UpDownControlLogic");
    moves.add<UpFlyControlLogic>("UpFlyControlLogic");
    moves.add<StopMoveControlLogic>("StopMoveControlLogic");
}

}  // namespace qd
