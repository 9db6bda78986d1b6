#include "Classes/Object/Spell/field.h"

#include "Classes/Object/Enemy/Enemy.h"
#include "rules/fighting/combat.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"

using namespace engine;

Node* fighterLayer() { return BattleField::running ? BattleField::running->landscape().logicLayer() : nullptr; }
Node* groundLayer() { return BattleField::running ? BattleField::running->landscape().underLogicLayer() : nullptr; }
qd::GameScene* sceneOnField() { return BattleField::running ? BattleField::running->getCurrentGameScene() : nullptr; }

qd::GameAvatar* heroOnField() {
    if (!sceneOnField()) return nullptr;
    const auto heroes = sceneOnField()->getGameAvatarList();
    return heroes.empty() ? nullptr : heroes.front().get();
}

AnimationObject* viewOfFighter(qd::Id id) {
    return BattleField::running && id ? BattleField::running->views().getAnimationObjectById(id) : nullptr;
}

qd::GeneralGameObject* activeFighter(qd::Id id) {
    const auto fighter = qd::findObject<qd::GeneralGameObject>(id);
    return fighter && fighter->isActive() ? fighter.get() : nullptr;
}

void placeFighter(qd::Id id, const qd::GamePosition& place) {
    if (qd::GeneralGameObject* fighter = activeFighter(id); fighter && !fighter->positionLocked)
        qd::moveTo(*fighter, place);
}

void keepCasting(qd::Id id, bool on) {
    if (AnimationObject* view = viewOfFighter(id)) view->isSkillLooping = on;
}

qd::Id spawnBeside(qd::Id otherMonster, qd::MonsterSequence row, Vec2 ground) {
    const auto other = qd::findObject<qd::GameMonster>(otherMonster);
    qd::GameSection* section =
        other && other->getScene() ? other->getScene()->getGameSection(other->sectionId) : nullptr;
    if (!section) return 0;
    row.amount = 1;
    const qd::Id id = qd::GameWorld::getInstance()->newId(qd::ObjectKind::Monster);
    return section->spawnMonster(id, row, {ground.x, ground.y}, 0) ? id : 0;
}

void dismissMonster(qd::Id id, int deathType) {
    auto* view = dynamic_cast<Enemy*>(viewOfFighter(id));
    if (!view || !view->getGameMonster() || !view->getGameMonster()->isLive()) return;
    view->die(deathType);
    view->removeShadow();
}

Vec2 directionTo(const qd::GamePosition& from, const qd::GamePosition& to, int facing) {
    const Vec2 way = groundOf(to) - groundOf(from);
    return way.length() > 0.00001f ? way * (1 / way.length()) : Vec2(facing, 0);
}

Vec2 pointOn(const qd::GeneralGameObject& fighter, float share) {
    return ConvertFromGameSpaceToWorldSpace(fighter.getGamePosition()) + Vec2(0, fighter.getBoxSize().y * share);
}
