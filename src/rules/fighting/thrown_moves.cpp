// How thrown objects fly: straight, out and back, in an arc, at random, or after their target.
#include <cmath>

#include "Classes/Template/SpellTemplate.h"
#include "core/clock.h"
#include "core/random.h"
#include "rules/fighting/combat.h"
#include "rules/registration.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameSpellThrowObject.h"
#include "world/events.h"
#include "world/instance/GameScene.h"
#include "world/strategies.h"

namespace qd {

namespace {

float value(const GameSpellThrowObject& object, const char* name) { return object.getVariable(name).getFloatValue(); }

// The next position along the object's angle; false when the step is too small to move it.
bool advance(GameSpellThrowObject& object, uint64_t ms) {
    const float distance = float(object.speed) * ms / 1000, angle = degreesToRadians(object.angle);
    object.moveX = distance * std::cos(angle) * object.getOrientation();
    object.moveZ = distance * std::sin(angle) * object.getOrientation();
    if (std::abs(object.moveX) <= 0.0001f && std::abs(object.moveZ) <= 0.0001f) return false;
    const GamePosition& at = object.getGamePosition();
    object.nextPosition = {at.x + object.moveX, at.y, at.z + object.moveZ};
    return true;
}

bool isWithinDistance(const GameSpellThrowObject& object) {
    return groundDistance(object.nextPosition, object.getStartPosition()) <= object.distance;
}

// The scene as the player sees it; nothing flies where there is none.
bool isInSight(const GameSpellThrowObject& object, const GamePosition& at) {
    const GameScene* scene = object.getScene();
    if (!scene) return false;
    const auto [left, right] = visibleXOf(*scene);
    return at.x >= left && at.x <= right && at.z >= scene->getGroudDown() && at.z <= scene->getGroudUp();
}

struct StraightLineMoveLogic : SpellThrowObjectLogic {
    bool calcMove(GameSpellThrowObject* object, uint64_t ms) const override {
        return !advance(*object, ms) || isWithinDistance(*object);
    }
};

// Until it has left the screen.
struct HorizontalMoveLogic : SpellThrowObjectLogic {
    bool calcMove(GameSpellThrowObject* object, uint64_t ms) const override {
        if (!advance(*object, ms) || !object->getScene()) return true;
        const auto [left, right] = visibleXOf(*object->getScene());
        const float margin = object->getTemplate()->gameBoxSizeX, x = object->nextPosition.x;
        if (object->getOrientation() == -1) return x >= left - margin;
        return object->getOrientation() != 1 || x <= right + margin;
    }
};

// Out and back once.
struct CyclotronMoveLogic : SpellThrowObjectLogic {
    void onCreate(GameSpellThrowObject* object) const override { object->setVariable("cyclotron", true); }
    bool calcMove(GameSpellThrowObject* object, uint64_t ms) const override {
        if (!advance(*object, ms) || isWithinDistance(*object)) return true;
        if (!object->getVariable("cyclotron").getBoolValue()) return false;
        object->setOrientation(object->getOrientation() == -1 ? 1 : -1);
        object->setOriginalPosition(object->nextPosition);
        object->setVariable("cyclotron", false);
        return true;
    }
    void onDestroy(GameSpellThrowObject* object) const override { object->removeVariable("cyclotron"); }
};

// Wanders about until its owner has fallen.
struct RandomMoveLogic : SpellThrowObjectLogic {
    void onCreate(GameSpellThrowObject* object) const override {
        const GameScene& scene = *object->getScene();
        const auto [left, right] = visibleXOf(scene);
        const GamePosition start{float(frandom_between(left, right)), 0,
                                 float(frandom_between(scene.getGroudDown(), scene.getGroudUp()))};
        object->setOriginalPosition(start);
        object->setOrientation(frandom_between(-1, 1) > 0 ? 1 : -1);
        object->angle = frandom_between(-1, 1) * 360;
        const auto& record = *object->getTemplate();
        object->setBoxSize({float(record.gameBoxSizeX), float(record.gameBoxSizeY), float(record.gameBoxSizeZ)});
    }
    bool calcMove(GameSpellThrowObject* object, uint64_t ms) const override {
        if (object->getOwner() && !object->getOwner()->isActive()) return false;
        if (!advance(*object, ms) || isInSight(*object, object->nextPosition)) return true;
        object->setOrientation(-object->getOrientation());
        object->angle += frandom_between(-1, 1) * 90;
        return true;
    }
};

// Screen points, for what is aimed at the eye of the player.
Point2D toScreen(const GamePosition& at) { return {at.x, at.y + at.z * groundFactor}; }
GamePosition toGround(const Point2D& screen) {
    const Point2D ground = ConvertFromWorldSpaceToGameSpace(screen);
    return {ground.x, 0, ground.y};
}

// Lands on the target after one second.
struct ParabolaMoveLogic : SpellThrowObjectLogic {
    static constexpr float gravity = 4000;

    void onCreate(GameSpellThrowObject* object) const override {
        object->faceFlightAngle = object->getParam("changeAngle").getBoolValue();
        const GamePosition from = object->getGamePosition(), to = aimOf(*object);
        const float rise = (gravity - 2 * from.y) / 2;
        object->setVariable("start_game_posX", from.x);
        object->setVariable("start_game_posY", from.y);
        object->setVariable("start_game_posZ", from.z);
        object->setVariable("directionVectorX", to.x - from.x);
        object->setVariable("directionVectorY", rise);
        object->setVariable("directionVectorZ", to.z - from.z);
        object->setVariable("durationParabola", (rise + std::sqrt(rise * rise + 2 * gravity * rise)) / gravity);
        object->setVariable("curTime", 0.f);
    }

    bool calcMove(GameSpellThrowObject* object, uint64_t ms) const override {
        const float time = value(*object, "curTime") + ms / 1000.f;
        object->setVariable("curTime", time);
        if (time > value(*object, "durationParabola")) return false;
        const float dx = value(*object, "directionVectorX"), dy = value(*object, "directionVectorY"),
                    dz = value(*object, "directionVectorZ");
        object->nextPosition = {value(*object, "start_game_posX") + dx * time,
                                value(*object, "start_game_posY") + dy * time - gravity / 2 * time * time,
                                value(*object, "start_game_posZ") + dz * time};
        object->angle = steepness(toScreen({dx, dy - gravity * time, dz}));
        const float distance = float(object->speed) * ms / 1000, angle = degreesToRadians(object->angle);
        object->moveX = distance * std::cos(angle) * object->getOrientation();
        object->moveZ = distance * std::sin(angle) * object->getOrientation();
        return object->nextPosition.y >= 0;
    }

 private:
    static GamePosition aimOf(const GameSpellThrowObject& object) {
        return object.getTarget() ? object.getTarget()->getGamePosition() : object.targetPosition;
    }
    static float steepness(const Point2D& velocity) {
        const double length = std::hypot(velocity.x, velocity.y);
        if (length > 0.00001) return radiansToDegrees(std::asin(velocity.y / length));
        return length > 0 ? 90 : 270;
    }
};

// What a homing object remembers of its flight.
struct TrackConfig : RefObject {
    int speed0;  // at its start
    int speed;
    int accel = 0;
    float turnRate;  // degrees a second
    float angle;
    int dir;  // the side it turns to
    int64_t startTime;
    bool locked = false;   // it has begun to look for its aim
    bool snapped = false;  // and has found it

    TrackConfig(const GameSpellThrowObject& object, float aimX)
        : speed0(object.speed),
          speed(object.speed),
          turnRate(frandom_between(30, 50)),
          angle(frandom_between(40, 140)),
          dir(aimX < object.getGamePosition().x ? 1 : -1),
          startTime(GetBattleTime()) {}
};

// Flies off to one side, hangs in the air for a moment, then turns to its target and homes in.
struct TrackMoveLogic : SpellThrowObjectLogic {
    static constexpr int slowEnd = 300, holdEnd = 350, lockAt = 480;  // ms of age

    void onCreate(GameSpellThrowObject* object) const override { object->faceFlightAngle = object->tracking = true; }
    bool calcMove(GameSpellThrowObject* object, uint64_t ms) const override {
        const GeneralGameObject* target = object->getTarget();
        auto* track = static_cast<TrackConfig*>(object->flight.get());
        if (target && !target->isActive()) return track && flyOn(*object, *track, ms / 1000.f);
        if (!track) {
            object->flight = Ref<TrackConfig>::adopt(new TrackConfig(*object, aimOf(*object).x));
            track = static_cast<TrackConfig*>(object->flight.get());
        }
        return home(*object, *track, ms / 1000.f);
    }
    void onDestroy(GameSpellThrowObject* object) const override { object->flight = nullptr; }

 private:
    static GamePosition aimOf(const GameSpellThrowObject& object) {
        const GeneralGameObject* target = object.getTarget();
        if (!target) return object.targetPosition;
        GamePosition at = target->getGamePosition();
        at.y += target->getBoxSize().y / 2;
        return at;
    }

    static Point2D stepOf(const TrackConfig& track, float seconds) {
        const float distance = track.speed * seconds, angle = degreesToRadians(track.angle);
        return {distance * std::cos(angle), distance * std::sin(angle) / 2};
    }

    static Point2D move(GameSpellThrowObject& object, const Point2D& step) {
        const Point2D from = toScreen(object.getGamePosition()), to{from.x + step.x, from.y + step.y};
        object.nextPosition = toGround(to);
        object.moveX = step.x;
        object.moveZ = step.y;
        return to;
    }

    static bool flyOn(GameSpellThrowObject& object, const TrackConfig& track, float seconds) {
        const Point2D step = stepOf(track, seconds);
        move(object, step);
        if (!isInSight(object, object.nextPosition)) return false;
        object.setOrientation(step.x > 0 ? 1 : -1);
        return true;
    }

    static bool home(GameSpellThrowObject& object, TrackConfig& track, float seconds) {
        const int64_t age = GetBattleTime() - track.startTime;
        if (age > slowEnd && age <= holdEnd) {
            object.moveX = object.moveZ = 0;
            return true;
        }
        const Point2D step = stepOf(track, seconds), from = toScreen(object.getGamePosition());
        const Point2D to = move(object, step), aim = toScreen(aimOf(object));
        object.setOrientation(step.x > 0 ? 1 : -1);
        if (track.locked && hasReached(from, to, aim)) {
            if (object.getTarget()) object.attackTarget(object.getTarget(), false);
            return false;
        }
        object.angle = track.angle;
        changeSpeed(track, age, seconds);
        turn(track, to, aim, seconds * track.turnRate);
        return true;
    }

    static bool hasReached(const Point2D& from, const Point2D& to, const Point2D& aim) {
        constexpr float near = 10;
        const bool hasPassed = (aim.x - from.x) * (to.x - aim.x) > 0 && (aim.y - from.y) * (to.y - aim.y) > 0;
        return hasPassed || (std::abs(aim.x - to.x) < near && std::abs(aim.y - to.y) < near);
    }

    static void changeSpeed(TrackConfig& track, int64_t age, float seconds) {
        constexpr int slowAccel = -50000, lockAccel = 7500, turnAccel = 7000;
        if (age <= slowEnd) {
            track.accel += slowAccel * seconds;
            track.speed += track.accel * seconds;
        } else if (age <= lockAt) {
            track.turnRate += turnAccel * seconds;
        } else {
            track.locked = true;
            const double cruise = track.speed0 * 0.7;
            if (track.speed > cruise) {
                track.speed = cruise;
                return;
            }
            track.accel = lockAccel;
            track.speed += lockAccel * seconds;
            track.turnRate += turnAccel * seconds * 1.6f;
        }
    }

    // Degrees still to turn, on its own side.
    static float turnLeft(const TrackConfig& track, float back, float wanted) {
        const float angle = track.angle;
        if (track.dir == 1) return back < 0 ? 360 - angle + wanted : wanted - angle;
        if (back >= 0) return angle + 180 - back;
        return (angle < 0 ? angle + 360 : angle) - wanted;
    }

    // Turns to one side all the time, until the aim comes within one turn.
    static void turn(TrackConfig& track, const Point2D& at, const Point2D& aim, float most) {
        if (!track.locked) {
            track.angle += track.dir * most;
            return;
        }
        const float back = radiansToDegrees(std::atan2(at.y - aim.y, at.x - aim.x));  // from the aim to the object
        const float wanted = track.dir == -1 ? back - 180 : back + 180;
        if (!track.snapped) track.snapped = turnLeft(track, back, wanted) < most;
        track.angle = track.snapped ? wanted : track.angle + track.dir * most;
    }
};

}  // namespace

void registerThrownMoves() {
    auto& moves = Strategies<SpellThrowObjectLogic>::getInstance();
    moves.add<StraightLineMoveLogic>("StraightLineMoveLogic");
    moves.add<HorizontalMoveLogic>("HorizontalMoveLogic");
    moves.add<CyclotronMoveLogic>("CyclotronMoveLogic");
    moves.add<RandomMoveLogic>("RandomMoveLogic");
    moves.add<ParabolaMoveLogic>("ParabolaMoveLogic");
    moves.add<TrackMoveLogic>("TrackMoveLogic");
}

}  // namespace qd
