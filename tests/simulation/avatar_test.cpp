#include "Arena.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/GameEquip.h"
#include "account/GameGene.h"
#include "proto/records.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/GameTemporaryWeapon.h"
#include "world/combat/GameEffect.h"

using namespace qd;
using testing::ElementsAre;

namespace {

enum Attribute : unsigned { ammunition = 55, reload = 3, strength = 4, damage = 12, pellets = 54 };

struct Stun : EffectLogic {
    void updateTarget(GeneralGameObject* host, GameEffect*) const override {
        setAttributeFlag(host->get("stun"), true);
    }
    void onLoaded(GeneralGameObject* host, GameEffect*) const override {
        static_cast<GameAvatar*>(host)->setAvatarState(AVATARSTATE_STUN);
    }
    void onUnloaded(GeneralGameObject* host, GameEffect*) const override { host->stand(); }
};

struct Avatar : Arena {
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
};

TEST_F(Avatar, AttributesComeFromLevelAndStar) {
    hear({"AvatarHpChanged"});
    avatar->setLevel(10);
    avatar->calcEffectAttributes();
    EXPECT_FLOAT_EQ(avatar->getNumber("str"), 45);
    EXPECT_FLOAT_EQ(avatar->getNumber("armor"), 50);
    EXPECT_FLOAT_EQ(avatar->getNumber("mainAttrDamageAddPercent"), 0.45f);
    EXPECT_FLOAT_EQ(avatar->getMaxHp(), 1600);
    avatar->setStar(1);
    avatar->upStar();
    EXPECT_FLOAT_EQ(avatar->getNumber("str"), 60);
    EXPECT_TRUE(heard.empty()) << "nothing changed its hp";

    avatar->setHp(5000, true);
    EXPECT_FLOAT_EQ(avatar->getHp(), 1600);
    avatar->setHp(-5, true);
    EXPECT_FLOAT_EQ(avatar->getHp(), 0);
}

TEST_F(Avatar, GrowsUpToItsLimitAndKeepsNoMore) {
    hear({"ExpAdd", "GameAvatarUpgradeLevel"});
    EXPECT_TRUE(avatar->addExp(350));
    EXPECT_EQ(avatar->getLevel(), 4);
    EXPECT_EQ(avatar->getExp(), 50u);
    EXPECT_THAT(heard, ElementsAre("ExpAdd", "GameAvatarUpgradeLevel"));
    EXPECT_TRUE(avatar->addExp(5000));
    EXPECT_EQ(avatar->getLevel(), 8);
    EXPECT_EQ(avatar->getExp(), 100u);
    EXPECT_FALSE(avatar->addExp(1));
}

TEST_F(Avatar, WeaponValuesAddLevelAndRank) {
    EXPECT_EQ(weapon->getAmmunitionCap(), 32);
    weapon->initWithWeaponInfo({2, 2, 0});
    EXPECT_EQ(weapon->getAmmunitionCap(), 46);
    EXPECT_FLOAT_EQ(weapon->getMaxDamage(), 24);

    AttributeMap preview;
    GameWeapon::getWeaponNextAttr(preview, gun, 1, 2, 0);
    EXPECT_FLOAT_EQ(preview[ammunition].first, 42);
}

TEST_F(Avatar, WeaponSaysWhatItsNextLevelLacks) {
    enum Item { rare = 1, composed = 2, ingredient = 3 };
    record<ItemTemplate>(rare);
    record<ItemTemplate>(ingredient);
    auto& made = record<ItemTemplate>(composed);
    made.sourceType = 3;
    made.recipeTmplId = 1;
    auto& recipe = record<RecipeTemplate>(1);
    recipe.recipeItemList[ingredient] = 1;
    recipe.targetItemList[composed] = 1;
    record<MoneyTemplate>(1).typeName = "gold";
    GameAccount& owner = *avatar->getOwner();
    owner.addGameItem(ItemTmp{.itemId = ingredient, .stack = 1, .gId = "GameItem-0-99"}, false);
    avatar->setLevel(5);
    gun->levelMax = 10;
    gun->levelUpConsumeDictId = 7;  // 100 a level

    const struct {
        std::vector<int> items;
        uint64_t gold;
        int stoneLevel;
        WeaponError::Code code;
    } cases[] = {
        {{ingredient}, 100, 9, WeaponError::possible},      {{rare}, 100, 9, WeaponError::itemsShort},
        {{composed}, 100, 9, WeaponError::itemsComposable}, {{rare, composed}, 100, 9, WeaponError::itemsShort},
        {{composed}, 99, 9, WeaponError::goldShort},        {{}, 100, 1, WeaponError::superMoneyShort},
    };
    for (const auto& c : cases) {
        gun->levelUpItemConsume[2].clear();
        for (const int item : c.items) gun->levelUpItemConsume[2].push_back({.id = item, .count = 1});
        gun->stoneLevel = c.stoneLevel;
        owner.setGold(c.gold);
        WeaponError error;
        weapon->checkLevelUp(error);
        EXPECT_EQ(error.code, c.code) << "case " << &c - cases;
    }
}

TEST_F(Avatar, TellsWhatAChipWouldBeWorth) {
    constexpr unsigned armor = 6;
    attribute(armor, "armor", "NumericAttrValue");
    qd::getTemplate<GrowUpStarTemplate>(1)->damage = 10;
    avatar->setLevel(10);
    avatar->calcEffectAttributes();
    record<ItemTemplate>(9).type = ITEM_CHIP;
    record<EquipTemplate>(9);
    const auto chip = GameEquip::create(world->newId(ObjectKind::Item), avatar->getOwner(), 9, 1, false);
    chip->setExtraAttr({{damage, {4, 8}}, {strength, {5}}, {armor, {450}}});

    EXPECT_FLOAT_EQ(avatar->getAttackValue(), 10 * 45);
    EXPECT_FLOAT_EQ(avatar->getAttackValueByNewEquip(chip), 16 * 50);
    EXPECT_FLOAT_EQ(avatar->getDefenseValue(), 1600 * 1.1f);
    EXPECT_FLOAT_EQ(avatar->getDefenseValueByNewEquip(chip), 1600 * 2);
}

TEST_F(Avatar, GunReloadsAtOnceWhenEmptyAndAfterARestWhenNot) {
    const struct {
        const char* what;
        int bullets;
        ReloadState state;
        int ready;  // ms until it is full
    } cases[] = {{"full", 32, RELOAD_NONE, 0},
                 {"too few for a shot", 2, RELOAD_EMPTY, 800},
                 {"enough for a shot", 3, RELOAD_TOPPING_UP, 1300}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        weapon->setBulletCount(c.bullets);
        avatar->initWeaponReload();
        EXPECT_EQ(avatar->getWeaponReloadState(), c.state);
        pass(c.ready);
        EXPECT_EQ(weapon->getBulletCount(), c.bullets);
        pass(60);
        EXPECT_EQ(weapon->getBulletCount(), 32);
        EXPECT_EQ(avatar->getWeaponReloadState(), RELOAD_NONE);
    }
}

TEST_F(Avatar, FiresWhileItCanActAndHasBullets) {
    hear({"MakeBullet"});
    std::vector<int> results;
    listeners.on<WeaponStep>("EngineWeaponFire", [&](WeaponStep* step) { results.push_back(step->result); });
    avatar->startFire();
    EXPECT_FALSE(weapon->isRunning()) << "it is empty";
    weapon->setBulletCount(7);
    avatar->initWeaponReload();
    avatar->startFire();
    EXPECT_TRUE(weapon->fire());
    EXPECT_TRUE(weapon->fire());
    EXPECT_FALSE(weapon->fire());
    EXPECT_EQ(weapon->getBulletCount(), 1);
    EXPECT_THAT(results, ElementsAre(0, 0, RESULT_NO_BULLETS));
    EXPECT_EQ(heard.size(), 2u);

    weapon->reset();
    avatar->initWeaponReload();
    avatar->setAvatarState(AVATARSTATE_PROTECTED);
    EXPECT_EQ(avatar->getWeaponReloadState(), RELOAD_NONE) << "who can't act can't reload";
    avatar->startFire();
    EXPECT_FALSE(weapon->isRunning());
    avatar->stand();
    EXPECT_EQ(avatar->getWeaponReloadState(), RELOAD_EMPTY);
}

TEST_F(Avatar, ReloadsAgainAfterAStun) {
    Strategies<EffectLogic>::getInstance().add<Stun>("StunOfTheTest");
    auto& tmpl = record<EffectTemplate>(1);
    tmpl.logicType = "StunOfTheTest";
    tmpl.duration = 1000;
    tmpl.interval = -1;
    avatar->watchEffectEvents();
    ASSERT_EQ(avatar->getWeaponReloadState(), RELOAD_EMPTY);
    castAndRegister(world->createGameEffect(world->newId(ObjectKind::Effect), 1, avatar), avatar);
    pass(990);
    EXPECT_EQ(avatar->getWeaponReloadState(), RELOAD_NONE);
    EXPECT_EQ(weapon->getBulletCount(), 0);
    pass(900);
    EXPECT_EQ(weapon->getBulletCount(), 32);
}

TEST_F(Avatar, ATalismanRisesWithEmptyPlaces) {
    record<GeneLineTemplate>(1).rankList = {{1, 1}, {2, 2}};
    for (const unsigned rank : {1, 2}) record<GeneTemplate>(rank).geneEquipList = {{.geneEquipId = 7}};
    const auto talisman = GameGene::create(1, 1, 1, {}, avatar);
    EXPECT_EQ(talisman->canUpRank(), UPGRADE_SLOTS_OPEN);
    talisman->equip(0);
    EXPECT_TRUE(talisman->isFilled(0));
    talisman->upRank();
    EXPECT_EQ(talisman->getRank(), 2u);
    EXPECT_FALSE(talisman->isFilled(0));
}

TEST_F(Avatar, LentGunCopiesTheRegularOne) {
    gun->temporaryDamageRadio = 2;
    auto& tmpl = record<WeaponTemplate>(2);
    tmpl.isTemporary = true;
    tmpl.levelAttrDictId = tmpl.rankAttrDict = 9;
    group(9, {{{pellets, {2, 0}}}});
    const auto lend = [&] {
        const auto lent =
            world->createGameTemporaryWeapon(world->generateGameTemporaryWeaponId(), 2, getCurrentGameAccount());
        lent->modifyAttrs(5000, 50, 1.5f);
        return lent;
    };
    const auto first = lend();
    EXPECT_FLOAT_EQ(first->getMaxDamage(), 60);
    EXPECT_EQ(first->getAmmunitionCap(), 50);
    EXPECT_EQ(first->getBallNumber(), 4);
    first->modifyAttrs(5000, 50, 1.5f);
    EXPECT_FLOAT_EQ(first->getMaxDamage(), 60) << "lent anew, it is no stronger";
    avatar->setCurrentWeapon(first, false, false);
    EXPECT_EQ(lend()->getSourceWeapon(), weapon.get());
    avatar->setCurrentWeapon(weapon, false, false);
}

}  // namespace
