#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Hero.h"
#include "account/GameClothes.h"
#include "account/GameEquip.h"
#include "account/GameGene.h"
#include "account/chips/AccountChips.h"
#include "proto/avatar_messages.h"
#include "proto/records.h"
#include "proto/weapon_messages.h"
#include "world/combat/BattleAttack.h"
#include "world/partner/GamePartner.h"
#include "world/partner/PartnerLogic.h"

using namespace qd;
using testing::ElementsAre;

namespace {

struct Dressed : Avatar {
    Dressed() {
        carry();
        money();
        group(3, {{{strength, {5, 0}}}, {{strength, {9, 0}}}});
        ServerConfigTemplate::getInstance()->EquipLevelDict = dict(8, {{1, 1}, {2, 2}});
    }
    void wear(unsigned id, int position, int level = 1) {
        auto& tmpl = record<ClothesTemplate>(id);
        tmpl.position = uint8_t(position);
        tmpl.levelUpAttrGroupDictId = 3;
        tmpl.levelAttrList = {strength};
        tmpl.levelUpGoldDictId = 7;
        const auto piece = registered(GameClothes::create(world->newId(ObjectKind::Clothes), avatar, id));
        piece->level = level;
        avatar->addGameClothes(piece);
    }
    void raise(unsigned id) { avatar->getGameClothes(id)->upgradeLevel(); }
    void fitChip() {
        record<ItemTemplate>(9).type = ITEM_CHIP;
        auto& tmpl = record<EquipTemplate>(9);
        tmpl.equipPosition = 1;
        tmpl.groupEffectTmplId = 1;
        const auto chip = registered(GameEquip::create(world->newId(ObjectKind::Item), &owner(), 9, 1, false));
        chip->setExtraAttr({{strength, {2}}});
        owner().addGameItem(chip);
        owner().chips().addGameEquip(0, chip);
        owner().applyFormation({.chipGroupId = 0}, 1);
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

TEST_F(Avatar, GrowsByEachRowOfItsStar) {
    auto& growth = *qd::getTemplate<GrowUpStarTemplate>(1);
    growth = {.tmplId = 1};
    avatar->setLevel(5);
    constexpr std::pair<const char*, float ProperGrowth::*> rows[] = {
        {"str", &ProperGrowth::strengthRatio},
        {"agi", &ProperGrowth::agilityRatio},
        {"inte", &ProperGrowth::brainsRatio},
        {"bodyPower", &ProperGrowth::staminaRatio},
        {"hp", &ProperGrowth::maxHpRatio},
        {"armor", &ProperGrowth::armorRatio},
        {"resist", &ProperGrowth::resistRatio},
        {"sunderAmor", &ProperGrowth::sunderAmorRatio},
        {"sunderResist", &ProperGrowth::sunderResistRatio},
        {"damage", &ProperGrowth::damageRatio}};
    for (const auto& [attribute, ratio] : rows) {
        growth.starGrowths[0] = {};
        growth.starGrowths[0].*ratio = 2;
        avatar->calcEffectAttributes();
        auto* range = attributeAs<RandomRangeAttrValue>(avatar->get(attribute));
        EXPECT_FLOAT_EQ(range ? range->current().low : avatar->getNumber(attribute), 10) << attribute;
    }
}

TEST_F(Avatar, HasEachKindOfGainWhereItCounts) {
    constexpr unsigned gain = 70;
    const struct {
        const char *gain, *type;
        float value;
        const char* attribute;
        float before, after;
    } cases[] = {{"hpPercent", "NumericAttrValue", 0.1f, "hpMax", 1600, 1750},
                 {"effectHpPercent", "NumericAttrValue", 0.1f, "hpMax", 1600, 1760},
                 {"elementResist", "NumericAttrValue", 7, "fireResist", 0, 7},
                 {"elementResist", "NumericAttrValue", 7, "physicalResist", 0, 0},
                 {"resist", "NumericAttrValue", 7, "physicalResist", 0, 7},
                 {"sunderResist", "NumericAttrValue", 7, "sunderFireResist", 0, 7},
                 {"damage", "RandomRangeAttrValue", 7, "damage", 0, 7}};
    record<GeneLineTemplate>(1).rankAttrDict = 3;
    for (const auto& c : cases) {
        const auto most = [&] {
            avatar->calcEffectAttributes();
            auto* range = attributeAs<RandomRangeAttrValue>(avatar->get(c.attribute));
            return range ? range->current().high : avatar->getNumber(c.attribute);
        };
        avatar->setGameGene(nullptr);
        EXPECT_FLOAT_EQ(most(), c.before) << c.attribute;
        attribute(gain, c.gain, c.type);
        group(3, {{{gain, {c.value, 0}}}});
        avatar->setGameGene(GameGene::create(1, 1, 1, {}, avatar));
        EXPECT_FLOAT_EQ(most(), c.after) << c.attribute << " by " << c.gain;
    }
}

TEST_F(Dressed, HasWhatItsCollectionGivesOnce) {
    ServerConfigTemplate::getInstance()->collectEffectId = 60;
    const_cast<AvatarTemplate*>(avatar->getTemplate())->starCollectDict = 3;
    qd::getTemplate<GrowUpStarTemplate>(1)->starGrowths[2].strengthRatio = 4;
    for (const auto& [star, strength] : {std::pair(1, 24 + 5), std::pair(2, 24 + 9)}) {
        avatar->setStar(star);
        avatar->calculateCollectAttrGroups(true);
        EXPECT_FLOAT_EQ(avatar->getNumber("str"), strength);
    }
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

TEST_F(Avatar, WaitsForItsAccountToGrow) {
    owner().setLevel(3);
    EXPECT_TRUE(avatar->addExp(350));
    EXPECT_EQ(avatar->getLevel(), 3);
    EXPECT_EQ(avatar->getExp(), 100u);
}

TEST_F(Dressed, HasWhatItWearsAndNoMore) {
    enum Piece : unsigned { shirt = 21, coat, hat };
    record<GeneLineTemplate>(1).rankAttrDict = 3;
    fitChip();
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
        {"a talisman",
         [&] {
             avatar->setGameGene(GameGene::create(1, 1, 2, {}, avatar));
             avatar->calcEffectAttributes();
         },
         9},
    };
    for (const auto& step : steps) {
        step.change();
        EXPECT_FLOAT_EQ(avatar->getNumber("str"), 22.5f + step.strength) << step.what;
    }
}

TEST_F(Dressed, IsOfferedOnlyTheClothesItLacks) {
    ServerConfigTemplate::getInstance()->avatarClothesUnlockPositionDict = dict(9, {{1, 1}, {2, 1}});
    wear(21, 1, 2);
    EXPECT_EQ(avatar->getTotalEquipLv(), 2);
    std::vector<int> places;
    listeners.on<IdInt>("AvatarClothesUnlock", [&](IdInt* opened) { places.push_back(opened->value); });
    avatar->checkClothesUnlock();
    EXPECT_THAT(places, ElementsAre(2));
}

TEST_F(Dressed, EntersAFightWithAllThatHelps) {
    enum Buff : unsigned { ofEachHero = 71, ofTwoChips, ofAChip, ofPartners };
    for (const unsigned id : {ofEachHero, ofTwoChips, ofAChip, ofPartners})
        record<EffectInfoTemplate>(id).effectId = 60;
    ServerConfigTemplate::getInstance()->avatarBuffList = {ofEachHero};
    record<ChipGroupEffectTemplate>(1).effectList = {{.count = 2, .targetType = 1, .effectInfoTmplId = ofTwoChips},
                                                     {.count = 1, .targetType = 1, .effectInfoTmplId = ofAChip},
                                                     {.count = 1, .targetType = 2, .effectInfoTmplId = ofPartners}};
    fitChip();
    avatar->addGameSpell(learn());
    qd::getTemplate<SpellTemplate>(1)->type = SPELL_PASSIVE;
    Skill::casts = 0;
    avatar->initFightData();
    const auto buffsOf = [](const GeneralGameObject& fighter) {
        std::vector<unsigned> buffs;
        for (const auto& effect : fighter.getGameEffectList())
            if (effect->infoTmplId) buffs.push_back(effect->infoTmplId);
        return buffs;
    };
    EXPECT_THAT(buffsOf(*avatar), testing::UnorderedElementsAre(ofEachHero, ofAChip));
    EXPECT_EQ(Skill::casts, 1);

    Strategies<PartnerLogic>::getInstance().add<PartnerLogic>("PlainPartner");
    auto& companion = record<PartnerTemplate>(1);
    companion.logicType = "PlainPartner";
    companion.upstarTmplId = 1;
    const auto partner = registered(GamePartner::create(world->newId(ObjectKind::Partner), 1, 0, 1, 0, &owner()));
    partner->initFightData();
    partner->initChipGroupEffect();
    EXPECT_THAT(buffsOf(*partner), testing::UnorderedElementsAre(ofEachHero, ofPartners));
}

TEST_F(Avatar, GivesBackWhatItWasLentForAFight) {
    learn();
    avatar->setTemporaryTmpId(1);
    EXPECT_TRUE(avatar->getTemporarySpell());
    avatar->clearFightBaseData();
    EXPECT_TRUE(avatar->getSpellList().empty());
}

TEST_F(Avatar, DiesWhereItLandsAndKeepsNoCurse) {
    struct Throw : GeneralGameObjectControlMoveLogic {
    } move;
    avatar->watchBattleEvents();
    avatar->calcEffectAttributes();
    carriedEffect(61, 1);
    castAndRegister(world->createGameEffect(world->newId(ObjectKind::Effect), 61, avatar), avatar);
    avatar->setAvatarState(AVATARSTATE_PROTECTED);
    EXPECT_FALSE(avatar->canBeExternalControl());
    avatar->stand();
    EXPECT_TRUE(avatar->canBeExternalControl());

    avatar->enterExternalControl(&move);
    avatar->setGamePosition({0, 100, 0});
    const auto enemy = Dummy::create(*world);
    BattleActionManager::getInstance()->addAction(new NoCalBattleAttack(enemy, avatar, 5000));
    EXPECT_EQ(avatar->getAvatarState(), AVATARSTATE_EXTERNAL_CONTROL);
    EXPECT_EQ(avatar->getGameEffectList().size(), 1u);
    avatar->externalControlComplete();
    EXPECT_EQ(avatar->getAvatarState(), AVATARSTATE_DEATH);
    EXPECT_TRUE(avatar->getGameEffectList().empty());
}

TEST_F(Avatar, FightsAloneOnceTheKeysHaveRested) {
    avatar->setAutoFight(true);
    avatar->update(10);
    EXPECT_FALSE(avatar->isUnderPlayerHandle());
    avatar->setUnderPlayerHandle(true);
    avatar->update(900);
    EXPECT_TRUE(avatar->isUnderPlayerHandle());
    avatar->update(200);
    EXPECT_FALSE(avatar->isUnderPlayerHandle());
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
    skill->upLevel();
    EXPECT_EQ(owner().getGold(), 0u);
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

TEST_F(Avatar, CarriesOutWhatTheServerGrants) {
    constexpr int piece = 5;
    money();
    record<ItemTemplate>(piece);
    owner().addGameItem(ItemTmp{.itemId = piece, .stack = 10, .gId = "GameItem-0-99"}, false);
    const Id pieces = owner().findGameItem(piece).front()->getId();
    record<GeneLineTemplate>(1).rankList = {{1, 1}, {2, 2}};
    for (const unsigned rank : {1, 2}) record<GeneTemplate>(rank).geneEquipList = {{.geneEquipId = 7}};
    avatar->setGameGene(GameGene::create(1, 1, 1, {}, avatar));
    learn();
    int power = 100;
    uint16_t left = 10;
    const auto grant = [&](auto reply, auto& receiver) {  // for two pieces each
        reply->power = power += 10;
        reply->consumeItemsRemain = {{piece, {{pieces, left -= 2}}}};
        receiver.handleMessage(reply);
        EXPECT_EQ(owner().getItemStack(piece), left);
        EXPECT_EQ(avatar->getPower(), power);
    };
    const auto star = MessageAvatarUpStar::create(MessageType::reply);
    star->star = 1;
    star->gold = {500, true};
    grant(star, *avatar);
    EXPECT_EQ(avatar->getStar(), 1);
    EXPECT_EQ(owner().getGold(), 500u);
    grant(MessageUpgradeWeapon::create(MessageType::reply), *weapon);
    EXPECT_EQ(weapon->getLevel(), 2);
    grant(MessageAddGeneEquip::create(MessageType::reply), *avatar);
    EXPECT_TRUE(avatar->getGameGene()->isFilled(0));

    const auto rank = MessageUpGeneRank::create(MessageType::reply);
    rank->spells = {{.spellId = 1, .index = 0, .level = 3}};
    avatar->handleMessage(rank);
    EXPECT_EQ(avatar->getQuality(), 2);
    ASSERT_TRUE(avatar->findGameSpell(1));
    EXPECT_EQ(avatar->findGameSpell(1)->getSpellLevel(), 3);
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

TEST_F(Avatar, RestsItsSkillsShorterWithTheRightGear) {
    const auto skill = learn(1000);
    setAttributePart(avatar->get("powerRecoverTimeReducePercent"), AttributePart::Base, 0.25f);
    skill->updateLastCastTime();
    pass(750);
    EXPECT_FALSE(skill->isCoolDown());
    pass(10);
    EXPECT_TRUE(skill->isCoolDown());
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
    record<PartnerQualityTemplate>(1).geneRank = 2;
    avatar->setGameGene(talisman);
    EXPECT_EQ(avatar->canUpQuality(), UPGRADE_QUALITY_AT_MAXIMUM);
}

}  // namespace
