#include "app/workshop/meddling/Fray.h"

#include <algorithm>

#include "Classes/Object/Partner/Partner.h"
#include "Classes/Utils/listening.h"
#include "account/GameItem.h"
#include "world/GameWorld.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameEffect.h"
#include "world/instance/GameDropItem.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/instance/GameSection.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr int playersKeys[] = {keyFire, keyLeft, keyRight, keyUp, keyDown, '1', '2',
                               '3',     '4',     '5',      'E',   'Q',     'R', '\r'};

}  // namespace

void Fray::leave() {
    for (const int key : playersKeys) hold(key, false);
    listeners.clear();
    creature = nullptr;
    TestStreet::leave();
}

void Fray::hold(int key, bool down) {
    if (holds(key) != down) Input::get().key(key, down);
}

void Fray::tap(int key, float seconds) {
    hold(key, true);
    pass(seconds);
    hold(key, false);
}

void Fray::letGo() {
    for (const int key : playersKeys) hold(key, false);
    if (goesOn() && isPaused()) tap(keyBack);
}

bool Fray::goesOn() {
    const qd::GameInstance* run = qd::GameWorld::getInstance()->getRunningInstance();
    return BattleField::running && scene().isFighting() && run && !run->isOver() && hero().isActive();
}

std::vector<qd::Ref<qd::GameMonster>> Fray::foes() const {
    std::vector<qd::Ref<qd::GameMonster>> found;
    for (const auto& monster : scene().getCurrentGameScene()->getGameMonsterList())
        if (monster->isLive() && monster->isCanAttacked() && hero().checkTargetType(monster, qd::TARGET_ENEMY))
            found.push_back(monster);
    return found;
}

std::vector<qd::Ref<qd::GameMonster>> Fray::helpers() const {
    auto all = scene().getCurrentGameScene()->getGameMonsterList();
    std::erase_if(all, [this](const auto& one) { return one == creature || std::ranges::count(dummies, one) > 0; });
    return {all.begin(), all.end()};
}

qd::GameMonster* Fray::anyFoe() {
    const auto all = foes();
    if (all.empty()) return nullptr;
    const bool isThere = std::ranges::count(all, creature) > 0;
    return isThere && below(2) == 0 ? creature.get() : anyOf(all).get();
}

qd::Ref<qd::GameMonster> Fray::spawn(unsigned monsterTmplId, float before) {
    const qd::GamePosition& at = hero().getGamePosition();
    return scene().getCurrentGameScene()->getGameSectionByX(0)->spawnMonster(
        qd::GameWorld::getInstance()->newId(qd::ObjectKind::Monster),
        {.monsterTmplId = monsterTmplId, .emergeMode = "normal"}, {at.x + before, at.z}, 0);
}

void Fray::findGatling() {
    constexpr unsigned gatling = 5014;
    auto* world = qd::GameWorld::getInstance();
    const auto item = world->createGameItem(world->newId(qd::ObjectKind::Item), nullptr, gatling, 1, true);
    world->addGameObject(item);
    qd::GameScene& place = *scene().getCurrentGameScene();
    emit(place, qd::ev::DropItemCreated, {place.getId(), hero().getGamePosition(), item->getId()});
    for (const auto& [id, drop] : place.getDropItemList()) drop->setGamePosition(hero().getGamePosition());
    hero().checkCollectDropItem();
}

qd::GamePartner* Fray::anyPartner() {
    const Partner* view = scene().views().getActivePartner(below(2));
    return view ? view->getGamePartner() : nullptr;
}

void Fray::listenToAll() {
    listen(listeners, qd::ev::MakeBullet, [this] { ++shots; });
    listen(listeners, qd::ev::AttackDamageCommited, [this](qd::BattleAttack& attack) {
        if (attack.getOwner() != &hero()) return;
        attack.getDamagePropertyType() == qd::ATTACK_GUN ? void(wounds += attack.getDamage()) : void(++blows);
    });
    listen(listeners, qd::ev::GameEffectActivated, [this](qd::GameEffect& effect) {
        if (effect.getCaster() == &hero()) ++blows;
    });
    listen(listeners, qd::ev::CastingSpell, [this](qd::Casting& casting) {
        const auto spell = qd::findObject<qd::GameSpell>(casting.spellId);
        if (spell && spell->getOwner()) ++casts[spell->getOwner()->getId()];
    });
}
