#include "app/workshop/ScriptedPlayer.h"

#include <algorithm>
#include <cmath>
#include <filesystem>

#include "Classes/Object/Spell/SpellObject.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "engine/engine.h"
#include "hud/Field/AlertNode.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"

namespace {

constexpr float reaction = 0.25f;  // seconds until a player answers what she sees
constexpr float memory = 1.3f;     // so long she stays away from a place that was struck at

// So near in depth to the middle of its box a shot hits it.
float laneOf(const qd::GameMonster& monster) { return (monster.getBoxSize().z + 40) / 2 - 6; }

bool isScenery(const qd::GameMonster& monster) { return monster.getTemplate()->race >= qd::RACE_OBSTACLE; }
// A boss's great blows along its lane are seen coming for as long as it winds up.
bool sweepsLane(const qd::GameMonster& monster, const qd::SpellTemplate& spell) {
    return monster.getMonsterType() == qd::MONSTER_BOSS && spell.castRangeXMax > 320 && spell.castRangeY <= 100 &&
           spell.cdTime >= 5000;
}

std::string pictureOf(const SpellObject& piece) {
    const auto* row = SkeletonResourceManager::getInstance()->getSkeletonTemplate(piece.getSkeletonId());
    return row ? std::filesystem::path(row->skeletonPath).stem().string() : "";
}

}  // namespace

const std::map<std::string, ScriptedPlayer::Kind> ScriptedPlayer::kinds = {
    {"auto", automatic}, {"idle", idle}, {"rooted", rooted}, {"decent", decent}};

ScriptedPlayer::ScriptedPlayer(const std::string& name) : kind(isKnown(name) ? kinds.at(name) : automatic) {}

void ScriptedPlayer::hold(int key, bool down) {
    if (engine::Input::get().isKeyDown(key) != down) engine::Input::get().key(key, down);
}

void ScriptedPlayer::steer(float x, float z) {
    hold(engine::keyLeft, x < 0);
    hold(engine::keyRight, x > 0);
    hold(engine::keyUp, z > 0);
    hold(engine::keyDown, z < 0);
}

void ScriptedPlayer::letGo() {
    steer(0, 0);
    hold(engine::keyFire, false);
}

void ScriptedPlayer::frame(float seconds) {
    if (kind == automatic) return;
    const qd::GameInstance* battle = qd::GameWorld::getInstance()->getRunningInstance();
    qd::GameAvatar* hero = battle ? battle->getAvatar() : nullptr;
    qd::GameScene* scene = hero ? hero->getScene() : nullptr;
    if (!scene || !BattleField::running) return letGo();
    elapsed += seconds;
    if (!BattleField::running->hands().isEnableControl() || battle->isOver()) {  // a talk or the chest waits for a tap
        steer(0, 0);
        return hold(engine::keyFire, std::fmod(elapsed, 0.6f) < 0.3f);
    }
    if (!hero->isActive()) return letGo();
    if (battle->getInstanceLogicType() == qd::RUN_RACE) return runInto(*hero, *scene);
    std::vector<qd::GameMonster*> enemies, scenery;
    const float x = hero->getGamePosition().x;
    const float wall = scene->getMovableLeftDownPoint(x).x;
    constexpr float sight = 1300;
    bool isAway = false;  // a boss in the air or behind its copies
    scene->forEachGameMonster([&](qd::GameMonster* monster) {
        isAway |= monster->getMonsterType() == qd::MONSTER_BOSS && monster->isActive() && !monster->isCanAttacked();
        if (!monster->isCanAttacked() || !hero->checkTargetType(monster, qd::TARGET_ENEMY)) return;
        const float at = monster->getGamePosition().x;
        const bool canBeReached = at > wall;  // else she has left it behind
        const bool isSeen = std::abs(at - x) < sight;
        const bool hasSlippedPast = kind == decent && at < x && canBeReached;  // a sign leads back to it
        if (isScenery(*monster) ? isSeen && canBeReached : isSeen || hasSlippedPast)
            (isScenery(*monster) ? scenery : enemies).push_back(monster);
    });
    untilTurn -= seconds;
    untilSkill -= seconds;
    if (kind == decent) readGround(seconds);
    if (enemies.empty() && isAway) {
        letGo();
        return void(kind == decent && stepAside(*hero, *scene));
    }
    if (enemies.empty()) {
        dangers.clear();
        if (!scenery.empty() && kind != idle) return fight(*hero, *scene, scenery);  // it may bar the way
        hold(engine::keyFire, false);
        return walkOn(*hero, *scene);
    }
    if (kind == idle) return letGo();
    if (battle->gunConfig) return aim(enemies);
    if (kind == decent) {
        watchForBlows(*hero, enemies, seconds);
        std::vector<qd::GameMonster*> hurtable = enemies;
        std::erase_if(hurtable, [](const auto* enemy) { return enemy->getFlag("damageImmune"); });
        if (!hurtable.empty()) enemies = hurtable;
    }
    fight(*hero, *scene, enemies);
}

// At the fixed gun the field moves under the sight in the middle of the window. Who is nearest to the goal comes first.
void ScriptedPlayer::aim(const std::vector<qd::GameMonster*>& enemies) {
    const auto farness = [](const qd::GameMonster* enemy) { return enemy->getGamePosition().x; };
    const auto* target = std::ranges::min_element(enemies, {}, farness)[0];
    const AnimationObject* view = BattleField::running->views().getAnimationObjectById(target->getId());
    if (!view) return;
    const engine::Size window = engine::Director::get().getWindowSize();
    const engine::Vec2 away = view->toWorldFromAnchor({0, 0}) - engine::Vec2(window.width / 2, window.height / 2);
    constexpr float steady = 40, hits = 110;
    const bool isOff = std::abs(away.x) > steady || std::abs(away.y) > steady;
    steer(kind == decent && isOff ? away.x : 0, kind == decent && isOff ? away.y : 0);
    hold(engine::keyFire, kind == rooted || std::hypot(away.x, away.y) < hits);
}

// In a race, whoever comes next is to be knocked over.
void ScriptedPlayer::runInto(const qd::GameAvatar& hero, qd::GameScene& scene) {
    const qd::GamePosition& own = hero.getGamePosition();
    float nearest = 1000, aside = 0;
    scene.forEachGameMonster([&](qd::GameMonster* monster) {
        const float ahead = monster->getGamePosition().x - own.x;
        if (!monster->isActive() || ahead < 0 || ahead > nearest) return;
        nearest = ahead;
        aside = monster->getGamePosition().z - own.z;
    });
    constexpr float steady = 15;
    steer(0, kind == decent && std::abs(aside) > steady ? aside : 0);
}

// To the right, round boxes and the like.
void ScriptedPlayer::walkOn(const qd::GameAvatar& hero, const qd::GameScene& scene) {
    const qd::GamePosition& own = hero.getGamePosition();
    const auto isFree = [&](float z) { return scene.checkMovable({own.x + 30, z}, 0); };
    float aside = 0;
    while (aside < 700 && !isFree(own.z + aside) && !isFree(own.z - aside)) aside += 10;
    steer(1, isFree(own.z) ? 0 : isFree(own.z + aside) ? 1 : -1);
}

// A blow is seen when its animation begins; it will land in front of the creature, or where she stood.
void ScriptedPlayer::watchForBlows(const qd::GameAvatar& hero, const std::vector<qd::GameMonster*>& enemies,
                                   float seconds) {
    const auto isComing = [&](const Danger& danger) {
        return std::ranges::any_of(enemies, [&](const qd::GameMonster* enemy) {
            return enemy->getId() == danger.from && enemy->getMonsterState() == qd::MONSTERSTATE_ATTACK &&
                   enemy->castingSpell && sweepsLane(*enemy, *enemy->castingSpell->getTemplate());
        });
    };
    for (Danger& danger : dangers) danger.age += seconds;
    std::erase_if(dangers, [&](const Danger& danger) { return danger.age > memory && !isComing(danger); });
    for (qd::GameMonster* monster : enemies) {
        if (monster->getMonsterState() != qd::MONSTERSTATE_ATTACK || !monster->castingSpell) continue;
        if (std::ranges::any_of(dangers, [&](const Danger& known) { return known.from == monster->getId(); })) continue;
        const auto& spell = *monster->castingSpell->getTemplate();
        const bool isThrown = spell.castRangeXMax > 320 && !sweepsLane(*monster, spell);
        const qd::GamePosition &at = monster->getGamePosition(), &own = hero.getGamePosition();
        Danger danger{monster->getId(), isThrown ? own : at, 0, 0, 0};
        danger.reachX = isThrown ? 190 : spell.castRangeXMax + 30;
        danger.reachZ = isThrown ? 190 : spell.castRangeY + 15;
        if (std::abs(own.x - danger.at.x) < danger.reachX + 60 && std::abs(own.z - danger.at.z) < danger.reachZ + 30)
            dangers.push_back(danger);
    }
}

bool ScriptedPlayer::Mark::holds(float x, float z) const {
    const float dx = (x - at.x) / reachX, dz = (z - at.z) / reachZ;
    return dx * dx + dz * dz < 1;
}

void ScriptedPlayer::readGround(float seconds) {
    isLampOffered = false;
    std::vector<Mark> found;
    readMarks(*groundLayer(), found);
    readMarks(*fighterLayer(), found);
    for (Mark& mark : found) {
        const auto known = std::ranges::find(marks, mark.picture, &Mark::picture);
        if (known != marks.end()) mark.age = known->age + seconds;
    }
    marks = std::move(found);
    hold('E', isLampOffered && std::fmod(elapsed, 0.5f) < 0.25f);
}

void ScriptedPlayer::readMarks(const engine::Node& parent, std::vector<Mark>& found) {
    for (const auto& child : parent.getChildren()) {
        if (const auto* alert = dynamic_cast<const AlertNode*>(child.get())) {
            isLampOffered = true;
            readMarks(*alert, found);
        }
        const auto* piece = dynamic_cast<const SpellObject*>(child.get());
        const std::string picture = piece ? pictureOf(*piece) : "";
        const bool isSafe = picture == "lamplight" || picture == "safe-ring";
        const bool isCage = picture == "ice-cage" && &parent == groundLayer();
        if (!isSafe && !isCage && picture != "warning" && picture != "undertow") continue;
        constexpr float drawn = 200, body = 30;
        const engine::Vec2 reach =
            piece->getReach().x > 0 ? piece->getReach() : engine::Vec2(drawn, drawn) * piece->getScale();
        const float edge = isSafe ? -body : body;
        found.push_back({piece, groundUnder(fighterLayer()->toLocal(piece->toWorldFromAnchor({0, 0}))), reach.x + edge,
                         reach.y + edge, isSafe});
    }
}

// Out of all places that are about to be struck, by the shortest way. False when she stands well.
bool ScriptedPlayer::stepAside(const qd::GameAvatar& hero, const qd::GameScene& scene) {
    const qd::GamePosition& own = hero.getGamePosition();
    const auto struckAt = [&](float x, float z) {
        return std::ranges::count_if(dangers,
                                     [&](const Danger& danger) {
                                         return danger.age > reaction && std::abs(x - danger.at.x) < danger.reachX &&
                                                std::abs(z - danger.at.z) < danger.reachZ;
                                     }) +
               std::ranges::count_if(
                   marks, [&](const Mark& mark) { return mark.age > reaction && mark.holds(x, z) != mark.isSafe; });
    };
    if (!struckAt(own.x, own.z)) return false;
    const float left = scene.getMovableLeftDownPoint(own.x).x + 60, right = scene.getMovableRightUpPoint(own.x).x - 20;
    float best = 1e9f, goX = 0, goZ = 0;
    for (int dx = -800; dx <= 800; dx += 40)
        for (int dz = -300; dz <= 300; dz += 20) {
            const float x = own.x + dx, z = own.z + dz;
            if (z < scene.getGroudDown() || z > scene.getGroudUp() || x < left || x > right) continue;
            const float cost = std::max(std::abs(dx) / 1.f, std::abs(dz) / 1.5f) + 2000.f * struckAt(x, z);
            if (cost >= best) continue;
            best = cost, goX = dx, goZ = dz;
        }
    steer(std::abs(goX) > 10 ? goX : 0, std::abs(goZ) > 10 ? goZ : 0);
    return true;
}

void ScriptedPlayer::useSkills(qd::GameAvatar& hero, size_t enemies) {
    PlayerHands& hands = BattleField::running->hands();
    if (untilSkill > 0 || hero.isPlayingSpell() || !hero.canBeUseActiveSkill()) return;
    untilSkill = 1.2f;
    for (const int which : {0, 1})
        if (enemies >= 2 && hands.onPartenerSkill(which)) return;
    for (const auto& spell : hero.getSpellList()) {
        if (spell->getSpellType() != qd::SPELL_ACTIVE || spell->getPowerCount() < 1 || enemies < 2) continue;
        hero.setCurGameSpell(spell);
        return hands.onAvatarSkill(spell);
    }
}

void ScriptedPlayer::fight(qd::GameAvatar& hero, qd::GameScene& scene, const std::vector<qd::GameMonster*>& enemies) {
    const qd::GamePosition& own = hero.getGamePosition();
    const auto farness = [&](const qd::GameMonster* monster) {
        const qd::GamePosition& at = monster->getGamePosition();
        const bool isBehind = (at.x - own.x) * hero.getOrientation() < 0;
        return std::abs(at.x - own.x) + 1.5f * std::abs(at.z - own.z) + (isBehind ? 150 : 0);
    };
    const qd::GameMonster& target = **std::ranges::min_element(enemies, {}, farness);
    const qd::GamePosition at = target.getBoxGamePosition();
    const float dx = at.x - own.x, dz = at.z - own.z;
    const float reach = hero.getCastRange().x;
    const bool isFacing = dx * hero.getOrientation() >= 0;
    const auto isInLine = [&](const qd::GameMonster* monster) {
        const qd::GamePosition there = monster->getBoxGamePosition();
        const float ahead = (there.x - own.x) * hero.getOrientation();
        return ahead >= 0 && ahead < reach && std::abs(there.z - own.z) < laneOf(*monster);
    };
    const float lane = laneOf(target);
    if (!isFacing && untilTurn <= 0) untilTurn = 0.3f;

    if (kind == rooted && !isScenery(target)) {
        hold(engine::keyFire, isFacing);
        return steer(isFacing ? 0 : dx, 0);  // a short tap turns her
    }
    const bool isGreat = std::ranges::any_of(enemies, [](const auto* one) { return one->getMonsterType() > 1; });
    useSkills(hero, enemies.size() + isGreat);
    hold(engine::keyFire, std::ranges::any_of(enemies, isInLine) && (isFacing || untilTurn > 0.1f));
    if (stepAside(hero, scene)) return;
    if (!isFacing) return steer(dx, std::abs(dz) > lane / 2 ? dz : 0);
    constexpr float tooNear = 260, tooFar = 600;
    const float away = std::abs(dx) < tooNear ? -dx : std::abs(dx) > tooFar ? dx : 0;
    const float left = scene.getMovableLeftDownPoint(own.x).x, right = scene.getMovableRightUpPoint(own.x).x;
    const bool hasRoom = away > 0 ? own.x < right - 60 : own.x > left + 80;
    steer(hasRoom ? away : 0, std::abs(dz) > lane / 2 ? dz : 0);
}
