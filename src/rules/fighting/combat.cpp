#include "rules/fighting/combat.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "Classes/Template/EffectTemplate.h"
#include "core/geometry.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/battle_view.h"
#include "world/combat/BattleActionManager.h"
#include "world/events.h"
#include "world/instance/GameScene.h"
#include "world/strategies.h"

namespace qd {

namespace {

Fighters fightersAround(const GeneralGameObject& fighter, auto filter) {
    return fighter.getScene() ? fighter.getScene()->getBattleObjectList(filter) : Fighters{};
}

}  // namespace

bool GetAllSurroundingEnemies::operator()(const GeneralGameObject* other) const {
    return owner && other && other->isCanAttacked() && owner->checkTargetType(other, TARGET_ENEMY);
}

bool GetSurroundingEnemies::operator()(const GeneralGameObject* other) const {
    return GetAllSurroundingEnemies{spell->getOwner()}(other);
}

bool GetSurroundingEnemiesByRound::operator()(const GeneralGameObject* other) const {
    if (!GetAllSurroundingEnemies{owner}(other)) return false;
    const float dx = other->getGamePosition().x - centre.x;
    const float dz = other->getGamePosition().z - centre.z;
    return dx * dx + dz * dz <= radius * radius;
}

bool GetEnemiesBySkewDirection::operator()(const GeneralGameObject* other) const {
    if (!GetAllSurroundingEnemies{owner}(other) || !other->isActive()) return false;
    const GamePosition& feet = other->getGamePosition();
    const GamePosition& body = other->getBoxSize();
    const float above = aim.y - feet.y + (aim.z - feet.z) * groundFactor;
    const float dx = std::max(0.0f, std::abs(aim.x - feet.x) - body.x / 2);
    const float dy = above - std::clamp(above, 0.0f, std::max(body.y, 0.0f));
    return dx * dx + dy * dy <= radius * radius;
}

bool GetSurroundingEnemiesByRect::operator()(const GeneralGameObject* other) const {
    return GetAllSurroundingEnemies{owner}(other) &&
           ground.contains({other->getGamePosition().x, other->getGamePosition().z});
}

bool GetEnemiesByFourSides::operator()(const GeneralGameObject* other) const {
    return other && other->isActive() && owner->checkTargetType(other, TARGET_ENEMY) &&
           checkPointInFourSides(from, to, other->getGamePosition(), width);
}

Fighters enemiesOf(const GeneralGameObject& fighter) {
    return fightersAround(fighter, GetAllSurroundingEnemies{&fighter});
}

Fighters enemiesInCircle(const GeneralGameObject& fighter, const GamePosition& centre, float radius) {
    return fightersAround(fighter, GetSurroundingEnemiesByRound{&fighter, centre, radius});
}

Fighters enemiesInRectangle(const GeneralGameObject& fighter, float x, float z, float width, float depth) {
    return fightersAround(fighter, GetSurroundingEnemiesByRect{&fighter, {x, z, width, depth}});
}

Fighters enemiesInBand(const GeneralGameObject& fighter, const GamePosition& from, const GamePosition& to,
                       float width) {
    return fightersAround(fighter, GetEnemiesByFourSides{&fighter, from, to, width});
}

float groundDistance(const GamePosition& a, const GamePosition& b) { return std::hypot(a.x - b.x, a.z - b.z); }

void post(BattleAttack* attack) { BattleActionManager::getInstance()->addAction(attack); }

void strike(GameSpell& spell, GeneralGameObject& target, std::optional<float> ratio) {
    if (!spell.getOwner()) return;
    auto* attack = new SpellAttack(&spell, &target);
    if (ratio) attack->setEffectRatio(*ratio);
    post(attack);
}

ActionAttack* newAttack(GameAction& step, GeneralGameObject& target) {
    if (!step.getSpell() || !step.getSpell()->getOwner()) return nullptr;
    auto* attack = new ActionAttack(&step);
    attack->setTarget(&target);
    attack->initTarget();
    return attack;
}

void strike(GameAction& step, GeneralGameObject& target, std::optional<float> ratio) {
    ActionAttack* attack = newAttack(step, target);
    if (!attack) return;
    if (ratio) attack->setEffectRatio(*ratio);
    post(attack);
}

Ref<GameEffect> newEffect(int tmplId, GeneralGameObject* caster) {
    auto* world = GameWorld::getInstance();
    return world->createGameEffect(world->newId(ObjectKind::Effect), tmplId, caster);
}

Ref<GameEffect> newBuff(int effectInfoId, GeneralGameObject* caster) {
    auto* world = GameWorld::getInstance();
    return caster ? world->createBuff(world->newId(ObjectKind::Effect), effectInfoId, caster) : nullptr;
}

bool apply(GameEffect* effect, GeneralGameObject& fighter) { return castAndRegister(effect, &fighter); }

void end(GameEffect& effect) {
    const Id id = effect.getId();
    if (effect.cancel()) GameWorld::getInstance()->removeGameObject(id);
}

Ref<GameAction> briefStep(GameSpell& spell) {
    return GameAction::create(GameWorld::getInstance()->newId(ObjectKind::Action), &spell);
}

Ref<GameAction> newStep(GameSpell& spell) {
    const auto step = briefStep(spell);
    GameWorld::getInstance()->addGameObject(step);
    return step;
}

GameAction* giveAction(GameEffect& effect, GameSpell& spell) {
    const auto step = newStep(spell);
    effect.setVariable("actionId", step->getId());
    return step;
}

void takeAction(GameEffect& effect) {
    const Id id = effect.getVariable("actionId").getLongValue();
    if (!id) return;
    effect.removeVariable("actionId");
    GameWorld::getInstance()->removeGameObject(id);
}

GameInstance* instanceOf(const GeneralGameObject& fighter) {
    return fighter.getScene() ? fighter.getScene()->getInstance() : nullptr;
}

Range2D visibleXOf(const GameScene& scene) {
    const Range2D seen = BattleView::running() ? BattleView::running()->visibleX() : Range2D{};
    return seen == Range2D{} ? Range2D{0, scene.getWidth()} : seen;
}

Range2D groundInSight(const GameScene& scene, float x) {
    const Range2D seen = BattleView::running() ? BattleView::running()->visibleX() : Range2D{};
    return seen == Range2D{} ? Range2D{scene.getMovableLeftDownPoint(x).x, scene.getMovableRightUpPoint(x).x} : seen;
}

std::vector<Id> idsOf(const AnyValue& list) {
    std::vector<Id> ids;
    for (unsigned i = 0; i < list.size(); ++i) ids.push_back(list.at(i).getLongValue());
    return ids;
}

float heldByWall(const GeneralGameObject& fighter, float x) {
    const GameScene* scene = dynamic_cast<const GameAvatar*>(&fighter) ? fighter.getScene() : nullptr;
    if (!scene) return x;
    const float from = fighter.getGamePosition().x, half = fighter.getBoxSize().x / 2;
    x = std::clamp(x, half, std::max(half, scene->getWidth() - half));
    if (const auto* next = scene->getNextGameSectionByX(from, true)) x = std::min(x, next->getLeft() - 1);
    if (const auto* previous = scene->getPreGameSectionByX(from, true)) x = std::max(x, previous->getRight() + 1);
    return x;
}

void moveTo(GeneralGameObject& fighter, const GamePosition& goal) {
    const GamePosition place{heldByWall(fighter, goal.x), goal.y, goal.z};
    fighter.setGamePosition(place);
    emit(fighter, ev::UpdateGeneralGameObjectPosition, {fighter.getId(), place.x, place.y, place.z});
}

static bool isHeldBy(const GeneralGameObject& fighter, Id holder) {
    return fighter.isBeExternalControl() && Id(fighter.getVariable("controllerId").getLongValue()) == holder;
}

bool canBeHeld(const GeneralGameObject& fighter) {
    return !fighter.getFlag("controlImmune") && !isHeldBy(fighter, fighter.getId());
}

void forceMove(GeneralGameObject& fighter, const char* rule, const Variables& variables, Id holder) {
    if (holder != fighter.getId() && !canBeHeld(fighter)) return;
    const GamePosition at = fighter.getGamePosition();
    if (fighter.isBeExternalControl()) {
        fighter.externalControlComplete();
        if (!fighter.isActive()) return;  // it was dead already, and has landed
    }
    if (at.y > 0) moveTo(fighter, at);  // it goes on from there
    for (const auto& [name, value] : variables) fighter.setVariable(name, value);
    fighter.setVariable("controllerId", holder);
    fighter.enterExternalControl(Strategies<GeneralGameObjectControlMoveLogic>::getInstance().getTemplate(rule));
}

void letGo(GeneralGameObject& fighter, Id holder) {
    if (isHeldBy(fighter, holder)) fighter.externalControlComplete();
}

namespace {

// The value if it is of the kind asked for; else one line, once for each record.
const AnyValue* parameter(const GameEffect& effect, const char* name, value_t kind) {
    const AnyValue& value = effect.getVariable(name);
    if (value.valueType() == kind) return &value;
    static std::set<std::pair<uint32_t, std::string>> reported;
    if (!value.isNull() && reported.emplace(effect.getTmplId(), name).second)
        ErrorLog("effect %u: \"%s\" is of another kind and counts as missing", effect.getTmplId(), name);
    return nullptr;
}

}  // namespace

std::optional<double> findReal(const GameEffect& effect, const char* name) {
    const auto* value = parameter(effect, name, value_t::Double);
    return value ? std::optional(value->getDoubleValue()) : std::nullopt;
}

int strictWhole(const GameEffect& effect, const char* name, int otherwise) {
    const auto* value = parameter(effect, name, value_t::Int);
    return value ? value->getIntValue() : otherwise;
}

bool flag(const GameEffect& effect, const char* name, bool otherwise) {
    const auto* value = parameter(effect, name, value_t::Bool);
    return value ? value->getBoolValue() : otherwise;
}

}  // namespace qd
