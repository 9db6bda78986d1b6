/*
 * Flies a thrown object frame by frame, finds whom it touches and turns each accepted hit into
 * effects and a queued attack. update asks the rule for the next step, which the rule leaves in
 * nextPosition, moveX and moveZ, then checks the border, moves, and looks for collisions. When the
 * rule reports the flight over, the record picks the ending. The endings announce themselves and
 * then leave through clearScene; from then on the null scene stops update and collision and keeps
 * the rule from a second goodbye.
 */
#include "world/combat/GameSpellThrowObject.h"

#include <cmath>

#include "Classes/Template/SpellTemplate.h"
#include "core/Platform.h"
#include "world/GameWorld.h"
#include "world/combat/BattleActionManager.h"
#include "world/combat/GameAction.h"
#include "world/combat/GameEffect.h"
#include "world/combat/GameSpell.h"
#include "world/events.h"
#include "world/instance/GameScene.h"
#include "world/strategies.h"

namespace qd {

namespace {

enum EndLogic { endsByDestruction = 1, endsByCollision, endsByExplosion };
enum EffectKind { plainEffect = 1, tunedBuff };  // in "effectList"
constexpr int hitsBorder = 2;                    // "type"

}  // namespace

Ref<GameSpellThrowObject> GameSpellThrowObject::create(Id id, uint32_t tmplId, GameAction* action) {
    const auto* tmpl = qd::getTemplate<SpellThrowObjectTemplate>(tmplId);
    if (!action || !tmpl) return {};
    const auto* logic = findStrategy<SpellThrowObjectLogic>(tmpl->logicType, "thrown object", tmplId);
    if (!logic) return {};
    auto object = Ref<GameSpellThrowObject>::adopt(new GameSpellThrowObject(id, tmpl, logic, action));
    object->setEventContainer(Platform::getInstance()->createEventContainer());
    return object;
}

// The record's figures are copied, so they can change for this object alone. owner is read from
// the spell member just set, so spell must stay declared before owner. The references held here
// keep action, spell and thrower alive during the flight; owner may still be null if the spell had
// already lost its own.
GameSpellThrowObject::GameSpellThrowObject(Id id, const SpellThrowObjectTemplate* tmpl,
                                           const SpellThrowObjectLogic* logic, GameAction* action)
    : GeneralGameObject(id),
      speed(tmpl->speed),
      distance(tmpl->distance),
      duration(tmpl->duration),
      penetrate(tmpl->penetrate),
      penetrateInterval(tmpl->penetrateInterval),
      action(action),
      spell(action->getSpell()),
      owner(spell->getOwner()),
      throwTemplate(tmpl),
      logic(logic) {}

GameSpellThrowObject::~GameSpellThrowObject() { GameSpellThrowObject::onClean(); }

bool GameSpellThrowObject::isGameSpellThrowObject(const GameObject* object) {
    return object && extractType(object->getId()) == ObjectKind::SpellThrowObject;
}

void GameSpellThrowObject::onClean() {
    GeneralGameObject::onClean();
    // After clearScene the rule has already been told and scene is null. Otherwise it is told now,
    // before owner, spell and action are dropped.
    if (scene) logic->onDestroy(this);
    scene = nullptr;
    target = nullptr;
    owner = nullptr;
    spell = nullptr;
    action = nullptr;
}

const AnyValue& GameSpellThrowObject::getParam(const std::string& name) const { return throwTemplate->getParam(name); }

void GameSpellThrowObject::setOriginalPosition(const GamePosition& position) {
    startPosition = position;
    setGamePosition(position);
}

void GameSpellThrowObject::initParam(const GamePosition& position, GameOrientation facing, float flightAngle) {
    setOriginalPosition(position);
    setOrientation(facing);
    angle = flightAngle;
    const auto& record = *throwTemplate;
    setBoxSize({static_cast<float>(record.gameBoxSizeX), static_cast<float>(record.gameBoxSizeY),
                static_cast<float>(record.gameBoxSizeZ)});
    // The box is shifted by half its width to the side faced: width 80 gives 40 when facing is 1
    // and -40 when it is -1.
    setBoxPosition({facing * record.gameBoxSizeX * 0.5f, 0});
    calcDistance();
}

int GameSpellThrowObject::calcDistance() {
    // 0 means that the distance follows from speed per second and time in ms: 400 for 1500 ms
    // gives 600. The product is taken in 64 bits because it may not fit an int.
    if (distance == 0) distance = static_cast<int>(static_cast<int64_t>(duration) * speed / 1000);
    return distance;
}

void GameSpellThrowObject::setScene(GameScene* place) {
    if (scene || !place) return;
    scene = place;
    place->addGameSpellThrowObject(this);
    logic->onCreate(this);
}

// The rule says goodbye once, when the object leaves its scene.
void GameSpellThrowObject::clearScene() {
    if (!scene) return;
    // Removal may drop the last reference, so one is held until the end. scene is emptied before
    // the removal, so that an onClean set off by it does not tell the rule again.
    Ref<GameSpellThrowObject> keep(this);
    GameScene* place = scene;
    logic->onDestroy(this);
    scene = nullptr;
    place->removeGameSpellThrowObject(getId());
}

void GameSpellThrowObject::update(uint64_t ms) {
    if (paused || !scene) return;
    Ref<GameSpellThrowObject> keep(this);
    if (!logic->calcMove(this, ms)) return endByRecord(ms);
    if (std::abs(moveX) <= 0.0001f && std::abs(moveZ) <= 0.0001f) return;
    // Tested on nextPosition before the move, so the object ends at its last place inside the
    // border.
    if (throwTemplate->borderCollision && isBorder()) return throwTemplate->type == hitsBorder ? hit() : destroy();
    setGamePosition(nextPosition);
    emit(*this, ev::SpellThrowObjectPosChanged, {getId(), gamePosition, moveX, moveZ, angle});
    if (throwTemplate->moveCollision) collision(ms);
}

void GameSpellThrowObject::endByRecord(uint64_t ms) {
    switch (throwTemplate->endLogic) {
        case endsByDestruction:
            return destroy();
        case endsByCollision:
            // True means that collision has already ended the flight. A piercing object gets false
            // even after a hit, and so is destroyed here.
            if (!collision(ms)) destroy();
            return;
        case endsByExplosion:
            return explosion();
    }
}

bool GameSpellThrowObject::isBorder() const {
    // The remainder keeps the sign in C++, so -30 becomes 330 only after adding 360. Level flight,
    // at 0 or 180, meets no border.
    const int degrees = (static_cast<int>(angle) % 360 + 360) % 360;
    if (degrees == 0 || degrees == 180 || !scene) return false;
    // Facing the other way mirrors the angle: 210 degrees rises there, while it sinks for
    // orientation 1.
    const bool isRising = (orientation == 1) == (degrees < 180);
    const float depth = boxSize.z;
    if (isRising) return scene->getGroudUp() <= nextPosition.z - 2 * depth;
    return scene->getGroudDown() >= nextPosition.z + gamePosition.y + 2 * depth;
}

bool GameSpellThrowObject::collision(uint64_t ms) {
    if (!scene || !owner) return false;
    const auto enemies = scene->getBattleObjectList([this](GeneralGameObject* object) {
        return object->isCanAttacked() && owner->checkTargetType(object, TARGET_ENEMY);
    });
    bool hasHit = false;
    float lastX = 0;
    for (const auto& enemy : enemies) {
        if (!intersectsObject(enemy)) continue;
        const float x = enemy->getGamePosition().x;
        // After one hit, a further enemy counts only if it lies behind the last one hit. Facing
        // right with enemies listed at 100, 80 and 120, a piercing object hits 100 and 80 and
        // passes over 120. This comes before isNoAttack, so the one passed over starts no clock
        // and can still be hit in a later frame.
        if (hasHit && !(orientation == 1 ? x < lastX : orientation == -1 && x > lastX)) continue;
        if (isNoAttack(ms, enemy->getId())) continue;
        hasHit = true;
        lastX = x;
        // Contact is enough to set off the explosion; the enemy touched is not attacked from this
        // loop.
        if (throwTemplate->collisionAfterExplosion) break;
        attackTarget(enemy, false);
        if (!penetrate) break;
    }
    if (!hasHit) return false;
    if (throwTemplate->collisionAfterExplosion) {
        explosion();
    } else if (!penetrate) {
        destroy();
    } else {
        return false;
    }
    return true;
}

bool GameSpellThrowObject::isNoAttack(uint64_t ms, Id objectId) {
    if (!penetrate) return false;
    auto [entry, isFirst] = hitTimes.try_emplace(objectId, ms);
    if (isFirst) return false;
    // Time adds up only in frames that ask about this enemy, so ask once a frame. With an interval
    // of 500 and frames of 100 ms, the first touch attacks and stores 100; the sum reaches 500
    // without an attack, then 600 attacks and carries 100 over.
    entry->second += ms;
    if (entry->second <= static_cast<uint64_t>(penetrateInterval)) return true;
    entry->second -= penetrateInterval;
    return false;
}

void GameSpellThrowObject::castEffects(GeneralGameObject* object) {
    auto* world = GameWorld::getInstance();
    for (const auto& [recordId, kind] : throwTemplate->effectList) {
        Ref<GameEffect> effect;
        const Id id = world->newId(ObjectKind::Effect);
        if (kind == plainEffect) effect = world->createGameEffect(id, recordId, owner);
        if (kind == tunedBuff) effect = world->createBuff(id, recordId, owner);
        if (!effect) continue;
        effect->setVariable("throwId", getId());
        castAndRegister(effect, object);
    }
}

void GameSpellThrowObject::attackTarget(GeneralGameObject* object, bool byExplosion) {
    if (!owner) return;
    castEffects(object);
    const auto& record = *throwTemplate;
    // A fixed damage skips the action's formula and its critical hits, though NoCalBattleAttack
    // still lets the target dodge or block.
    if (record.fixedDamage) {
        auto* attack = new NoCalBattleAttack(owner, object, record.fixedDamage);
        attack->spellThrowObjectTemplateId = record.tmplId;
        return BattleActionManager::getInstance()->addAction(attack);
    }
    auto* attack = new ActionAttack(action);
    const float ratio = byExplosion ? record.explosionRatio : record.collisionRatio;
    // A ratio of 0 in the record leaves the attack with the one it already has.
    if (ratio != 0) attack->setEffectRatio(ratio);
    attack->setTarget(object);
    attack->initTarget();
    attack->spellThrowObjectTemplateId = record.tmplId;
    BattleActionManager::getInstance()->addAction(attack);
}

void GameSpellThrowObject::pause() {
    GeneralGameObject::pause();
    emit(*this, ev::SpellThrowObjectPause, {getId(), true});
}

void GameSpellThrowObject::resume() {
    GeneralGameObject::resume();
    emit(*this, ev::SpellThrowObjectPause, {getId(), false});
}

void GameSpellThrowObject::endFlight(Ev<Id> announcement) {
    Ref<GameSpellThrowObject> keep(this);
    emit(*this, announcement, getId());
    clearScene();
}

void GameSpellThrowObject::hit() { endFlight(ev::SpellThrowObjectHit); }
void GameSpellThrowObject::destroy() { endFlight(ev::SpellThrowObjectDestroy); }

void GameSpellThrowObject::explosion() {
    // Brought down before the announcement, so listeners and the rule's onDestroy find the
    // explosion at height 0.
    if (getParam("yZeroExplosion").getBoolValue()) setGamePosition({gamePosition.x, 0, gamePosition.z});
    endFlight(ev::SpellThrowObjectExplosion);
}

}  // namespace qd
