#include "Arena.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/GameClothes.h"
#include "account/GameEquip.h"
#include "account/GameGene.h"
#include "account/chips/AccountChips.h"
#include "proto/records.h"
#include "proto/weapon_messages.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/GameTemporaryWeapon.h"
#include "world/avatar/firepower.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameEffect.h"
#include "world/combat/GameSpell.h"
#include "world/fighter/growth.h"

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

// What guns, clothes and chips add to whoever carries them.
struct Carried : EffectLogic {
    void updateTarget(GeneralGameObject* host, GameEffect* effect) const override {
        if (effect->attributes) addAttributes(*host, *effect->attributes);
    }
};

struct Skill : SpellLogic {
    bool castTo(GeneralGameObject*, GameSpell*) const override { return true; }
    void actOn(GeneralGameObject*, GameSpell*) const override {}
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

    void carry() {
        Strategies<EffectLogic>::getInstance().add<Carried>("CarriedOfTheTest");
        auto& tmpl = record<EffectTemplate>(60);
        tmpl.logicType = "CarriedOfTheTest";
        tmpl.type = STATIC_EFFECT;
        tmpl.duration = tmpl.interval = -1;
        auto* config = ServerConfigTemplate::getInstance();
        config->weaponEffectId = config->chipEffectId = config->EquipEffectId = 60;
        avatar->watchEffectEvents();
        avatar->setCurrentWeapon(weapon, false, false);
    }
};

TEST_F(Avatar, AttributesComeFromLevelAndStar) {
    hear({"AvatarHpChanged"});
    qd::getTemplate<GrowUpStarTemplate>(1)->agility = 3;
    qd::getTemplate<GrowUpStarTemplate>(1)->brains = 20;
    avatar->setLevel(10);
    avatar->calcEffectAttributes();
    EXPECT_FLOAT_EQ(avatar->getNumber("str"), 45);
    EXPECT_FLOAT_EQ(avatar->getNumber("armor"), 5 + 45 + 3);
    EXPECT_FLOAT_EQ(avatar->getNumber("fireResist"), 2);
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
    ServerConfigTemplate::getInstance()->avatarClothesUnlockPositionDict = dict(8, {{1, 1}, {2, 4}, {3, 5}});
    std::vector<int> places;
    listeners.on<IdInt>("AvatarClothesUnlock", [&](IdInt* opened) { places.push_back(opened->value); });
    EXPECT_TRUE(avatar->addExp(350));
    EXPECT_THAT(places, ElementsAre(1, 2)) << "these may be worn at level 4";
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

    gun->levelBaseAttr = 1;
    gun->starAttrList[2] = {damage};
    ServerConfigTemplate::getInstance()->avWeaponStarRatioDictId = dict(8, {{2, 3}});
    weapon->initWithWeaponInfo({1, 2, 2});
    EXPECT_FLOAT_EQ(weapon->getMinDamage(), 10 + 3 * 4) << "a star multiplies what its levels have brought";
    EXPECT_FLOAT_EQ(weapon->getMaxDamage(), 20 + 3 * 4);
}

TEST_F(Avatar, HasWhatItWearsAndNoMore) {
    enum Piece : unsigned { shirt = 21, coat, hat };
    carry();
    money();
    group(3, {{{strength, {5, 0}}}, {{strength, {9, 0}}}});
    ServerConfigTemplate::getInstance()->EquipLevelDict = dict(8, {{1, 1}, {2, 2}});
    const auto wear = [&](Piece id, int position, int level = 1) {
        auto& tmpl = record<ClothesTemplate>(id);
        tmpl.position = uint8_t(position);
        tmpl.levelUpAttrGroupDictId = 3;
        tmpl.levelAttrList = {strength};
        tmpl.levelUpGoldDictId = 7;
        const auto piece = registered(GameClothes::create(world->newId(ObjectKind::Clothes), avatar, id));
        piece->level = level;
        avatar->addGameClothes(piece);
    };
    const auto raise = [&](Piece id) { avatar->getGameClothes(id)->upgradeLevel(); };
    record<ItemTemplate>(9).type = ITEM_CHIP;
    record<EquipTemplate>(9).equipPosition = 1;
    const auto chip = registered(GameEquip::create(world->newId(ObjectKind::Item), &owner(), 9, 1, false));
    chip->setExtraAttr({{strength, {2}}});
    owner().addGameItem(chip);
    owner().chips().addGameEquip(0, chip);
    owner().applyFormation({.chipGroupId = 0}, 1);
    owner().setGold(150);

    const struct {
        const char* what;
        std::function<void()> change;
        float strength;  // on top of its own 22.5
    } steps[] = {
        {"a shirt", [&] { wear(shirt, 1); }, 5},
        {"a better one instead", [&] { wear(coat, 1, 2); }, 9},
        {"a hat", [&] { wear(hat, 2); }, 14},
        {"the hat is raised", [&] { raise(hat); }, 18},
        {"there is no gold to raise it again", [&] { raise(hat); }, 18},
        {"chips count in a fight", [&] { avatar->initFightData(); }, 20},
        {"and once in the next", [&] { avatar->initFightData(); }, 20},
        {"and not after it", [&] { avatar->clearFightBaseData(); }, 18},
        {"nothing", [&] { avatar->clearClothes(); }, 0},
    };
    for (const auto& step : steps) {
        step.change();
        EXPECT_FLOAT_EQ(avatar->getNumber("str"), 22.5f + step.strength) << step.what;
    }
}

TEST_F(Avatar, HasTheStrengthOfTheGunInItsHand) {
    carry();
    const auto mostDamage = [&] { return attributeAs<RandomRangeAttrValue>(avatar->get("damage"))->current().high; };
    EXPECT_FLOAT_EQ(mostDamage(), 20);
    weapon->upLevel();
    EXPECT_FLOAT_EQ(mostDamage(), 24);
    const auto other = world->createGameWeapon(world->newId(ObjectKind::Weapon), 1, &owner(), avatar);
    avatar->setCurrentWeapon(other, false, false);
    EXPECT_FLOAT_EQ(mostDamage(), 20);
    avatar->setCurrentWeapon(weapon, false, false);
    EXPECT_FLOAT_EQ(mostDamage(), 24);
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
    money();
    owner().addGameItem(ItemTmp{.itemId = ingredient, .stack = 1, .gId = "GameItem-0-99"}, false);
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
        owner().setGold(c.gold);
        WeaponError error;
        weapon->checkLevelUp(error);
        EXPECT_EQ(error.code, c.code) << "case " << &c - cases;
    }
}

TEST_F(Avatar, PaysForItsGunAsTheLevelSays) {
    money();
    gun->levelUpConsumeDictId = 7;  // 100 a level
    gun->stoneLevel = 2;
    for (const auto& [gold, gems] : {std::pair(900, 1000), std::pair(1000, 900)}) {
        owner().setGold(1000);
        owner().setSuperMoney(1000);
        weapon->upLevel();
        EXPECT_EQ(owner().getGold(), gold) << weapon->getLevel();
        EXPECT_EQ(owner().getSuperMoney(), gems) << weapon->getLevel();
    }
}

TEST_F(Avatar, HoldsBackWhatIsRaisedBesideIt) {
    money();
    gun->levelMax = 2;
    gun->levelUpConsumeDictId = 7;  // 100 a level
    gun->rankInfoMap[2].moneyCost = {{.id = 1, .count = 100}};
    ServerConfigTemplate::getInstance()->WeaponRankLimit = dict(8, {{1, 1}, {2, 1}, {3, 2}});
    const_cast<AvatarTemplate*>(avatar->getTemplate())->spells[1] = {.levelDictId = dict(9, {{1, 1}, {2, 1}, {3, 2}}),
                                                                     .goldDictId = 7};
    const auto skill = learn();
    using Error = WeaponError;
    const struct {
        int heroLevel, gold, level, rank;  // of gun and skill
        int gunLevel, gunRank, skillLevel;
    } cases[] = {
        {1, 100, 1, 1, Error::levelReachedAvatar, Error::rankHeldByAvatar, UPGRADE_LEVEL_AT_MAXIMUM},
        {2, 100, 1, 1, Error::possible, Error::rankHeldByAvatar, UPGRADE_LEVEL_AT_MAXIMUM},
        {3, 100, 1, 1, Error::possible, Error::possible, UPGRADE_POSSIBLE},
        {3, 99, 1, 1, Error::goldShort, Error::goldShort, UPGRADE_GOLD_SHORT},
        {3, 100, 2, 2, Error::levelAtMaximum, Error::rankAtMaximum, UPGRADE_LEVEL_AT_MAXIMUM},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        avatar->setLevel(c.heroLevel);
        weapon->initWithWeaponInfo({c.rank, c.level, 0});
        skill->setSpellLevel(c.level);
        owner().setGold(c.gold);
        Error level, rank;
        weapon->checkLevelUp(level);
        weapon->checkRankUp(rank);
        EXPECT_EQ(level.code, c.gunLevel);
        EXPECT_EQ(rank.code, c.gunRank);
        EXPECT_EQ(skill->canUpLevel(), c.skillLevel);
    }
}

TEST_F(Avatar, GetsAStarForJustItsPrice) {
    money();
    record<ItemTemplate>(5);
    const_cast<AvatarTemplate*>(avatar->getTemplate())->starItemId = 5;
    auto* config = ServerConfigTemplate::getInstance();
    config->avatarStarItemDictId = dict(8, {{1, 10}});
    config->avatarStarGoldDictId = dict(9, {{1, 500}});
    const struct {
        int morePieces, gold, answer;
    } cases[] = {{9, 500, UPGRADE_ITEMS_SHORT}, {1, 499, UPGRADE_GOLD_SHORT}, {0, 500, UPGRADE_POSSIBLE}};
    for (const auto& c : cases) {
        if (c.morePieces)
            owner().addGameItem(ItemTmp{.itemId = 5, .stack = c.morePieces, .gId = "GameItem-0-99"}, false);
        owner().setGold(c.gold);
        EXPECT_EQ(avatar->canUpStar(), c.answer) << "case " << &c - cases;
    }
    avatar->setStar(avatar->getMaxStar());
    EXPECT_EQ(avatar->canUpStar(), UPGRADE_NEVER);
}

TEST_F(Avatar, PowerOnlyRises) {
    hear({"PowerChange"});
    for (const int told : {100, 90, 120, 110}) avatar->setPower(told);
    EXPECT_EQ(avatar->getPower(), 120);
    EXPECT_EQ(heard.size(), 1u) << "the first is no news";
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

    constexpr unsigned critical = 7;
    attribute(critical, "criticalRatio", "NumericAttrValue");
    qd::getTemplate<AttributeTemplate>(critical)->baseWorth = 500;  // for one per cent
    qd::getTemplate<AttributeTemplate>(critical)->isPercent = true;
    qd::getTemplate<AttributeTemplate>(armor)->baseWorth = 50;
    chip->setExtraAttr({{armor, {8}}, {critical, {0.03f}}});
    EXPECT_EQ(avatar->getFightingCapacity(), 50u);
    EXPECT_EQ(avatar->getFightingCapacity(chip), 50u + 8 + 30);
}

TEST_F(Avatar, ShotPromisesItsGunAndItsOwnStrength) {
    carry();
    record<MonsterDict>(1);
    qd::getTemplate<GrowUpStarTemplate>(1)->damage = 10;
    avatar->calcEffectAttributes();
    constexpr float luck = 5.5f, strength = 1.225f;
    EXPECT_FLOAT_EQ(expectedHit(*avatar, *gun, 15, 0, 1), 25 * strength + luck);
    EXPECT_FLOAT_EQ(expectedHit(*avatar, *gun, 40, 0, 0.5f), 25 * strength + luck);
}

TEST_F(Avatar, HitsHarderInACombo) {
    auto& growth = *qd::getTemplate<GrowUpStarTemplate>(1);
    growth.sunderAmor = growth.sunderResist = 100;
    avatar->calcEffectAttributes();
    const auto enemy = Dummy::create(*world);
    const auto factor = [&] { return BattleAttack(avatar, enemy).calculateDamageFactor(); };
    const float usual = factor();
    avatar->comboDamage = 0.5f;
    EXPECT_FLOAT_EQ(factor(), usual * 1.5f);
    avatar->clearFightBaseData();
    EXPECT_FLOAT_EQ(factor(), usual) << "the next fight begins without";
}

TEST_F(Avatar, RecoversWhileItLives) {
    avatar->calcEffectAttributes();
    avatar->initFightData();
    avatar->setHp(100, false);
    setAttributePart(avatar->get("hpRecoverAuto"), AttributePart::Base, 30);
    pass(15'100);  // each five seconds
    EXPECT_FLOAT_EQ(avatar->getHp(), 190);
    avatar->setAvatarState(AVATARSTATE_DEATH);
    pass(10'000);
    EXPECT_FLOAT_EQ(avatar->getHp(), 190);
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

TEST_F(Avatar, GoesOnReloadingWhenFireIsPressed) {
    avatar->initWeaponReload();
    pass(400);
    avatar->startFire();
    pass(450);
    EXPECT_EQ(weapon->getBulletCount(), 32);
}

TEST_F(Avatar, FindsBulletsForWhatIsEmpty) {
    weapon->setBulletCount(7);
    for (const int bullets : {23, 32}) {
        avatar->recoverBullectCount(0.5f);
        EXPECT_EQ(weapon->getBulletCount(), bullets);
    }
}

TEST_F(Avatar, HasMoreRoomForBulletsInTheRightKindOfGun) {
    const std::pair<const char*, WeaponType> kinds[] = {{"pistolAmmunitionCapAdd", WEAPON_PISTOL},
                                                        {"miniSmgAmmunitionCapAdd", WEAPON_MINI_SMG},
                                                        {"shotGunAmmunitionCapAdd", WEAPON_SHOTGUN},
                                                        {"assaultAmmunitionCapAdd", WEAPON_ASSAULT_RIFLE},
                                                        {"sniperAmmunitionCapAdd", WEAPON_SNIPER_RIFLE},
                                                        {"twoGunsAmmunitionCapAdd", WEAPON_TWO_GUNS},
                                                        {"machineGunAmmunitionCapAdd", WEAPON_MACHINE_GUN},
                                                        {"rocketAmmunitionCapAdd", WEAPON_ROCKET_LAUNCHER},
                                                        {"arrowAmmunitionCapAdd", WEAPON_BOW}};
    setAttributePart(avatar->get("ammunitionCapAddPercent"), AttributePart::Base, 0.5f);
    for (const auto& [attribute, kind] : kinds) {
        setAttributePart(avatar->get(attribute), AttributePart::Base, 5);
        for (const auto& [other, gunKind] : kinds)
            EXPECT_EQ(avatar->getAmmunitionCap(30, gunKind), gunKind == kind ? 50 : 45) << attribute << " " << gunKind;
        setAttributePart(avatar->get(attribute), AttributePart::Base, 0);
    }
}

TEST_F(Avatar, HoldsTheTriggerOfAnAutomaticGun) {
    constexpr int automatic = 2;
    for (const int type : {SHOOT_TYPE_SINGLE, automatic}) {
        gun->shootType = uint8_t(type);
        weapon->setBulletCount(32);
        avatar->initWeaponReload();
        avatar->startFire();
        EXPECT_EQ(avatar->isCancelShooting(), type == SHOOT_TYPE_SINGLE);
        avatar->stopFire();
        EXPECT_TRUE(avatar->isCancelShooting());
        weapon->reset();
    }
}

TEST_F(Avatar, ScattersItsShotsUpToAnAngle) {
    gun->precision = 90;
    gun->maxAngle = 9;
    gun->stability = 2;
    weapon->setBulletCount(32);
    avatar->initWeaponReload();
    weapon->stopFire();
    std::vector<float> angles{weapon->getScatteringAngle()};
    avatar->startFire();
    for (int shot = 0; shot < 3; ++shot) {
        weapon->fire();
        angles.push_back(weapon->getScatteringAngle());
    }
    avatar->stopFire();
    angles.push_back(weapon->getScatteringAngle());
    EXPECT_THAT(angles, ElementsAre(3, 6, 9, 9, 3));
}

TEST_F(Avatar, CarriesOneSecondGunUntilItPutsItAway) {
    std::vector<Ref<GameWeapon>> shelf;
    for (const unsigned id : {2, 3}) {
        auto& tmpl = record<WeaponTemplate>(id) = *gun;
        tmpl.tmplId = id;
        tmpl.isPrivate = false;
        shelf.push_back(world->createGameWeapon(world->newId(ObjectKind::Weapon), id, &owner(), nullptr));
        owner().addGameWeapon(shelf.back());
    }
    const auto told = [&](Id weaponId, int type = 1) {
        const auto reply = MessageExGeneralWeapon::create(MessageType::reply);
        reply->weaponId = weaponId;
        reply->type = type;
        avatar->handleMessage(reply);
        return avatar->getGeneralWeapon();
    };
    EXPECT_EQ(told(shelf[0]->getId()), shelf[0].get());
    EXPECT_EQ(told(shelf[1]->getId()), shelf[1].get());
    EXPECT_EQ(avatar->getGameWeaponList().size(), 2u);
    EXPECT_EQ(shelf[0]->getAvatarCount(), 0);
    EXPECT_EQ(told(0, 0), shelf[1].get()) << "it was refused";
    EXPECT_EQ(told(0), nullptr);
    EXPECT_EQ(avatar->getPrivateWeapon(), weapon.get());
}

TEST_F(Avatar, RestsItsSkillsShorterWithTheRightGear) {
    const auto skill = learn(1000);
    setAttributePart(avatar->get("powerRecoverTimeReducePercent"), AttributePart::Base, 0.25f);
    skill->updateLastCastTime();
    pass(750);
    EXPECT_FALSE(skill->isCoolDown());
    pass(10);
    EXPECT_TRUE(skill->isCoolDown());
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

    tmpl.bulletNeed = 1;
    first->setHolder(avatar);
    first->setBulletCount(2);
    const auto press = [&] {
        first->startFire();
        const bool hasShot = first->isRunning() && first->fire();
        first->stopFire();
        return hasShot;
    };
    EXPECT_TRUE(press());
    EXPECT_TRUE(press());
    EXPECT_FALSE(press()) << "it is empty";
    first->modifyAttrs(5000, -1, 1);
    for (int i = 0; i < 9; ++i) EXPECT_TRUE(press()) << "it never is";
    avatar->setCurrentWeapon(first, false, false);
    EXPECT_EQ(lend()->getSourceWeapon(), weapon.get());
    avatar->setCurrentWeapon(weapon, false, false);
}

}  // namespace
