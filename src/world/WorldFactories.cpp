// The world's making and taking apart of battle objects.
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/SceneTemplate.h"
#include "Classes/Template/drop_packs.h"
#include "account/GameAccount.h"
#include "account/GameEquip.h"
#include "core/log.h"
#include "core/random.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/GameTemporaryWeapon.h"
#include "world/combat/GameAction.h"
#include "world/combat/GameBullet.h"
#include "world/combat/GameEffect.h"
#include "world/combat/GameSpell.h"
#include "world/combat/GameSpellThrowObject.h"
#include "world/instance/GameDropItem.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameBoss.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"

namespace qd {

Ref<GameAvatar> GameWorld::createGameAvatar(Id id, uint32_t tmplId, GameAccount* account) {
    return GameAvatar::create(id, tmplId, account);
}

// Leaves the spell out of the register; createGameMonster and createGamePartner add those they
// make for their fighters.
Ref<GameSpell> GameWorld::createGameSpell(Id id, uint32_t tmplId, GeneralGameObject* owner) {
    return GameSpell::create(id, tmplId, owner);
}

Ref<GameEffect> GameWorld::createGameEffect(Id id, uint32_t tmplId, GeneralGameObject* owner) {
    return GameEffect::create(id, tmplId, owner);
}

// The record's type picks the class: chips become GameEquip, and everything else, an id without a
// record included, goes to GameItem::create.
Ref<GameItem> GameWorld::createGameItem(Id id, GameAccount* account, uint32_t tmplId, int count, bool notify) {
    const auto* tmpl = getTemplate<ItemTemplate>(tmplId);
    if (tmpl && tmpl->type == ITEM_CHIP) return GameEquip::create(id, account, tmplId, count, notify);
    return GameItem::create(id, account, tmplId, count, notify);
}

Ref<GameDropItem> GameWorld::createGameDropItem(Id id, Id itemId) { return GameDropItem::create(id, itemId); }

Ref<GameBullet> GameWorld::createGameBullet(Id id, GameWeapon* weapon, const ShootSection* section) {
    return GameBullet::create(id, weapon, section);
}

Ref<GameWeapon> GameWorld::createGameWeapon(Id id, uint32_t tmplId, GameAccount* account, GameAvatar* avatar) {
    auto weapon = GameWeapon::create(id, tmplId, account, avatar);
    if (weapon) addGameObject(weapon);
    return weapon;
}

Ref<GameTemporaryWeapon> GameWorld::createGameTemporaryWeapon(Id id, uint32_t tmplId, GameAccount* account) {
    auto weapon = GameTemporaryWeapon::create(id, tmplId, account);
    if (weapon) addGameObject(weapon);
    return weapon;
}

// Draws both ids itself, as the throw object is built around an action that has to exist first.
Ref<GameSpellThrowObject> GameWorld::createGameSpellThrowObject(uint32_t tmplId, GameSpell* spell) {
    const auto action = GameAction::create(newId(ObjectKind::Action), spell);
    return GameSpellThrowObject::create(newId(ObjectKind::SpellThrowObject), tmplId, action);
}

// The monster comes back unregistered, but its spells are already in the register. The caller has
// to register it as well, since destroyGameMonster finds it there by its id before it takes the
// spells out.
Ref<GameMonster> GameWorld::createGameMonster(GameScene* scene, Id id, const MonsterRequest& request) {
    const auto* tmpl = getTemplate<MonsterTemplate>(request.templateId);
    if (!tmpl) return nullptr;
    // The boss is converted by hand because both branches must have the same type.
    const Ref<GameMonster> monster = tmpl->type == MONSTER_BOSS ? Ref<GameMonster>(GameBoss::create(scene, id, request))
                                                                : GameMonster::create(scene, id, request);
    if (!monster) return nullptr;
    for (const uint32_t spellTmpl : tmpl->spellTmpls) {
        const auto spell = createGameSpell(newId(ObjectKind::Spell), spellTmpl, monster);
        // A spell that can't be made is left out; the monster comes without it.
        if (!spell) continue;
        addGameObject(spell);
        monster->addGameSpell(spell);
    }
    return monster;
}

// It learns only what its kind can learn.
Ref<GamePartner> GameWorld::createGamePartner(Id id, uint32_t tmplId, const std::vector<PartnerSpell>& spells, int star,
                                              int level, uint64_t exp, GameAccount* account, const PartnerGear& gear) {
    const auto partner = GamePartner::create(id, tmplId, star, level, exp, account);
    if (!partner) return nullptr;
    if (const auto& weapon = gear.weapon; weapon.tmplId)
        partner->addWeapon(weapon.tmplId, weapon.level, weapon.rank, weapon.star);
    else
        partner->initWeapon();
    for (const auto& equip : gear.equips) partner->addEquip(equip.tmplId, equip.level, equip.rank, false);
    for (const PartnerSpell& known : spells) {
        // Spells that the kind's record doesn't list are passed over without a word, whatever the
        // caller asked for.
        if (!partner->getTemplate()->spellUnlocks.count(known.tmplId)) continue;
        const auto spell = createGameSpell(newId(ObjectKind::Spell), known.tmplId, partner);
        if (!spell) continue;
        partner->addGameSpell(spell, known.level, known.index);
        addGameObject(spell);
    }
    // Comes last, when weapon, equipment and spells are all in place.
    partner->initFightData();
    return partner;
}

Ref<GamePartner> GameWorld::createGamePartnerDebug(Id id, uint32_t tmplId, int star, int level, uint64_t exp,
                                                   GameAccount* account, const PartnerGear& gear) {
    std::vector<PartnerSpell> spells;
    if (const auto* tmpl = getTemplate<PartnerTemplate>(tmplId))
        for (const auto& [spellId, unlock] : tmpl->spellUnlocks)
            spells.push_back({uint32_t(spellId), int(spells.size())});
    return createGamePartner(id, tmplId, spells, star, level, exp, account, gear);
}

Ref<GameScene> GameWorld::createGameScene(Id id, uint32_t sceneTmplId, GameInstance* instance) {
    const auto scene = GameScene::create(id, sceneTmplId, instance);
    if (!scene) return nullptr;
    const SceneTemplate& tmpl = *scene->getTemplate();
    // A count of 0 means all sections. With a count of 2 and five rows, the first two are tried
    // and the third ends the loop; a row whose section can't be made still uses up its turn.
    int left = tmpl.initSectionCount ? tmpl.initSectionCount : int(tmpl.sections.size());
    for (const auto& row : tmpl.sections) {
        if (left-- <= 0) break;
        const auto section = GameSection::create(newId(ObjectKind::Section), row, scene);
        if (!section) continue;
        addGameObject(section);
        scene->addGameSection(section);
        // Runs only once the section is in the register and in its scene, so that it can be found
        // through both.
        section->onInit();
    }
    // Triggers are made for every row at once, also when only the first sections are there.
    for (const TriggerTemplate& row : tmpl.triggers) {
        const auto trigger = GameTrigger::create(newId(ObjectKind::Trigger), &row, scene);
        addGameObject(trigger);
        scene->addGameTrigger(trigger);
    }
    return scene;
}

// Lasting attribute effects.

Ref<GameEffect> GameWorld::createBuff(Id id, uint32_t effectInfoId, GeneralGameObject* target) {
    const auto* info = getTemplate<EffectInfoTemplate>(effectInfoId);
    const auto effect = info ? createGameEffect(id, info->effectId, target) : nullptr;
    if (!effect) return nullptr;
    effect->infoTmplId = effectInfoId;
    for (const auto& [name, value] : info->paramsObj) {
        effect->setVariable(name, value);
        if (name != "spellTmplId" || value.valueType() != value_t::Int) continue;
        // The record can only name a spell by its template, so the id of the target's own live
        // spell is added as spellId. If the target doesn't have that spell, spellId isn't set.
        if (const auto* spell = target->findGameSpell(value.getIntValue()))
            effect->setVariable("spellId", spell->getId());
    }
    return effect;
}

// Gives the id with which removeAttrEffect ends the effect, or 0 if an argument is missing, the
// effect can't be made, or casting or registering fails. Callers can thus keep 0 for no effect, as
// destroyWeapon expects.
Id GameWorld::addAttrEffect(GeneralGameObject* target, uint32_t effectTmplId, GeneralGameObject* owner,
                            std::shared_ptr<const AttributeMap> attributes) {
    if (!target || !owner || !attributes || !effectTmplId) return 0;
    const auto effect = createGameEffect(newId(ObjectKind::Effect), effectTmplId, owner);
    if (!effect) return 0;
    // The attributes are shared, not copied, and const, so several effects can use one map.
    effect->attributes = std::move(attributes);
    // The order matters: an effect that can't be cast on the target never enters the register.
    return effect->castTo(target) && addGameObject(effect) ? effect->getId() : 0;
}

// Gives 1 for an effect that is already gone, so ending it twice does no harm to the caller's
// result. An effect whose finish() refuses stays registered, and the answer is 0.
int GameWorld::removeAttrEffect(Id effectId) {
    const auto effect = findObject<GameEffect>(effectId);
    if (!effect) return 1;
    return effect->finish() && removeGameObject(effectId);
}

// Taking apart, bottom-up. What a fighter owns leaves the world before the fighter does.

namespace {

// The register is emptied by the ids in the fighter's own list, so that list may only be cleared
// afterwards.
void removeOwned(GeneralGameObject& fighter) {
    fighter.unloadEffects();
    for (const auto& spell : fighter.getGameSpellList()) GameWorld::getInstance()->removeGameObject(spell->getId());
    fighter.clearGameSpells();
}

}  // namespace

// Each group leaves the register first and the scene's list second, because the list supplies the
// ids. The scene's own entry in the register isn't touched here.
void GameWorld::destroyGameScene(GameScene* scene) {
    for (const auto& monster : scene->getGameMonsterList()) {
        removeOwned(*monster);
        removeGameObject(monster->getId());
    }
    scene->clearGameMonsters();
    for (const auto& section : scene->getGameSectionList()) {
        // Called while the section is still registered, the mirror of onInit in createGameScene.
        section->onDestroy();
        removeGameObject(section->getId());
    }
    scene->clearGameSections();
    for (const auto& trigger : scene->getGameTriggerList()) removeGameObject(trigger->getId());
    scene->clearGameTriggers();
    for (const auto& object : scene->getGameSpellThrowObjectList()) removeGameObject(object->getId());
    scene->clearGameSpellThrowObjectContainer();
    scene->onDestroy();
}

void GameWorld::destroyGameMonster(Id id) {
    const auto monster = findObject<GameMonster>(id);
    // Logged before the check, so that an id without a monster leaves a trace too, with a null
    // pointer.
    TraceLog("GameWorld::destroyGameMonster(), seq_no=%lld, %p", (long long)GameObject::extractSequence(id),
             static_cast<void*>(monster.get()));
    if (!monster) return;
    removeOwned(*monster);
    monster->clearFromScene();
}

void GameWorld::destroyGamePartner(Id id) {
    const auto partner = findObject<GamePartner>(id);
    TraceLog("GameWorld::destroyGamePartner(), seq_no=%lld, %p", (long long)GameObject::extractSequence(id),
             static_cast<void*>(partner.get()));
    if (!partner) return;
    partner->clearEquip();
    removeOwned(*partner);
    partner->clearFromScene();
    // Last, so that none of the steps above has to work on a cleaned partner.
    partner->onClean();
}

// Ends the weapon's effects, then takes it out of the register and the account. The caller must
// hold a reference of its own, because the pointer is used again after the register has let go.
void GameWorld::destroyWeapon(GameWeapon* weapon) {
    if (weapon->attrEffectId) removeAttrEffect(weapon->attrEffectId);
    weapon->cleanFeatureEffect();
    removeGameObject(weapon->getId());
    if (auto* account = getCurrentGameAccount()) account->removeGameWeapon(weapon->getId());
}

void GameWorld::destroyTemporaryGameAvatar(Id id) {
    const auto avatar = findObject<GameAvatar>(id);
    if (!avatar) return;
    // Both are held here because they are needed as whole objects while they are destroyed, before
    // the avatar's list of weapons is cleared.
    const Ref<GameWeapon> own = avatar->getPrivateWeapon();
    const Ref<GameWeapon> general = avatar->getGeneralWeapon();
    // This effect is kept on the avatar, not on the weapon, so destroyWeapon wouldn't end it.
    if (own && avatar->weaponEffectId) removeAttrEffect(avatar->weaponEffectId);
    for (const auto& weapon : {own, general})
        if (weapon) destroyWeapon(weapon);
    avatar->clearGameWeapons();
    avatar->setGameGene(nullptr);
    avatar->clearClothes();
    removeOwned(*avatar);
    if (auto* account = getCurrentGameAccount()) account->removeGameAvatar(id);
    removeGameObject(id);
}

void GameWorld::destroyTemporaryGameWeapon(Id id) {
    const auto weapon = findObject<GameWeapon>(id);
    if (!weapon) return;
    // Read before the weapon is taken apart, as it is needed afterwards to tidy up the avatar's
    // side.
    const Ref<GameAvatar> avatar = weapon->getHolder();
    destroyWeapon(weapon);
    if (!avatar) return;
    avatar->removeGameWeapon(id);
    // Only the loss of the weapon in hand calls for a switch. The reload is cancelled first, then
    // the avatar falls back on its private weapon.
    if (avatar->getCurrentWeapon() != weapon) return;
    avatar->cancelWeaponReload();
    avatar->setCurrentWeapon(avatar->getPrivateWeapon(), true, true);
}

// Each entry that the pack yields becomes an item with its own id, so the same kind drawn twice
// gives two ids. Entries that can't be made are left out, and the list may be empty. The items
// stay in the register, and whoever takes the ids has to see to their removal.
std::vector<Id> GameWorld::getDropItemList(uint32_t itemTmplId) {
    std::vector<Id> items;
    openPack(itemTmplId, random_between, [&](unsigned itemId, int count) {
        const auto made = createGameItem(newId(ObjectKind::Item), nullptr, itemId, count, true);
        if (!made) return;
        addGameObject(made);
        items.push_back(made->getId());
    });
    return items;
}

}  // namespace qd
