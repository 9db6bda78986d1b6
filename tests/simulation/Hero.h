// A hero with a gun, and the records that both are made of.
#pragma once

#include "Arena.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameEffect.h"
#include "world/combat/GameSpell.h"

namespace qd {

struct Stun : EffectLogic {
    void updateTarget(GeneralGameObject* host, GameEffect*) const override {
        setAttributeFlag(host->get("stun"), true);
    }
    void onLoaded(GeneralGameObject* host, GameEffect*) const override {
        static_cast<GameAvatar*>(host)->setAvatarState(AVATARSTATE_STUN);
    }
    void onUnloaded(GeneralGameObject* host, GameEffect*) const override { host->stand(); }
};

struct Skill : SpellLogic {
    static inline int casts = 0;
    bool castTo(GeneralGameObject*, GameSpell*) const override { return ++casts; }
    void actOn(GeneralGameObject*, GameSpell*) const override {}
};

struct Avatar : Arena {
    enum Attribute : unsigned { ammunition = 55, reload = 3, strength = 4, damage = 12, pellets = 54 };

    WeaponTemplate* gun;
    Ref<GameAvatar> avatar;
    Ref<GameWeapon> weapon;
    const ServerConfigTemplate configBefore = *ServerConfigTemplate::getInstance();

    Avatar() {
        attribute(ammunition, "ammunitionCap", "RoundAttrValue");
        attribute(reload, "reloadTime", "RoundAttrValue");
        attribute(strength, "str", "NumericAttrValue");
        attribute(damage, "damage", "RandomRangeAttrValue");
        attribute(pellets, "ballNumber", "IntAttrValue");
        group(1, {{{ammunition, {30, 0}}, {reload, {800, 0}}, {damage, {10, 20}}, {pellets, {1, 0}}},
                  {{ammunition, {40, 0}}, {reload, {800, 0}}, {damage, {14, 24}}, {pellets, {1, 0}}}});
        group(2, {{{ammunition, {2, 0}}}, {{ammunition, {6, 0}}}});

        auto& growth = record<GrowUpStarTemplate>(1);
        growth.strength = 20;
        growth.stamina = 50;
        growth.maxHp = 1000;
        growth.hpAddition = 100;
        growth.armor = 5;
        growth.starGrowths[0].strengthRatio = 2.5f;
        growth.starGrowths[1].strengthRatio = 4;

        auto& hero = record<AvatarTemplate>(1);
        hero.upstarTmplId = 1;
        hero.mainAttribute = strength;
        hero.levelMax = 8;
        hero.levelExpDictId = 7;
        for (int level = 1; level <= 10; ++level) record100(level);

        gun = &record<WeaponTemplate>(1);
        gun->levelAttrDictId = 1;
        gun->rankAttrDict = 2;
        gun->initRank = gun->initLevel = 1;
        gun->bulletNeed = 3;
        gun->isPrivate = true;
        gun->precision = 100;
        gun->rankInfoMap[1] = {};
        gun->rankInfoMap[2] = {};

        ServerConfigTemplate::getInstance()->WeaponReloadDelay = 500;
        auto& owner = account();
        avatar = registered(world->createGameAvatar(world->newId(ObjectKind::Avatar), 1, &owner));
        avatar->watchEvents();
        owner.addGameAvatar(avatar);
        owner.setCurrentGameAvatar(avatar->getId());
        weapon = world->createGameWeapon(world->newId(ObjectKind::Weapon), 1, &owner, avatar);
        avatar->addGameWeapon(weapon);
        avatar->setCurrentWeapon(weapon, false, false);
        avatar->stand();
    }
    ~Avatar() override { *ServerConfigTemplate::getInstance() = configBefore; }

    static void attribute(unsigned id, const char* name, const char* type) {
        auto& tmpl = record<AttributeTemplate>(id);
        tmpl.typeName = name;
        tmpl.effectAttrType = type;
    }
    static void group(unsigned id, const std::vector<AttributeMap>& byKey) {
        auto& tmpl = record<AttrGroupDictTemplate>(id);
        tmpl = AttrGroupDictTemplate(unsigned(byKey.size()), unsigned(byKey.size()));
        tmpl.tmplId = id;
        for (size_t i = 0; i < byKey.size(); ++i) tmpl.addAttrList(uint16_t(i + 1), byKey[i]);
    }
    // 100 points of experience lead from each level to the next.
    static void record100(int level) {
        auto* dict = qd::getTemplate<CommonDictTemplate>(7);
        if (level == 1) dict = &record<CommonDictTemplate>(7);
        dict->setValue(level, 100LL);
    }
    static int dict(unsigned id, std::initializer_list<std::pair<int, long long>> values) {
        auto& made = record<CommonDictTemplate>(id);
        for (const auto& [key, value] : values) made.setValue(key, value);
        return int(id);
    }
    static void money() {
        record<MoneyTemplate>(1).typeName = "gold";
        record<MoneyTemplate>(2).typeName = "superMoney";
    }
    GameAccount& owner() { return *avatar->getOwner(); }

    Ref<GameSpell> learn(int restMs = 0) {
        Strategies<SpellLogic>::getInstance().add<Skill>("SkillOfTheTest");
        auto& tmpl = record<SpellTemplate>(1);
        tmpl.logicType = "SkillOfTheTest";
        tmpl.rePowerTime = restMs;
        return registered(world->createGameSpell(world->newId(ObjectKind::Spell), 1, avatar));
    }

    // From now on it has what it carries: guns, clothes and chips.
    void carry() {
        auto* config = ServerConfigTemplate::getInstance();
        config->weaponEffectId = config->chipEffectId = config->EquipEffectId = int(carriedEffect());
        avatar->watchEffectEvents();
        avatar->setCurrentWeapon(weapon, false, false);
    }
};

}  // namespace qd
