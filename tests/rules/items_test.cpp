// What monsters drop, and what it does.
#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/SurvivalChallengeTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/GameItem.h"
#include "account/GameStage.h"
#include "duel.h"
#include "world/avatar/GameTemporaryWeapon.h"
#include "world/events.h"
#include "world/instance/GameDropItem.h"
#include "world/strategies.h"

using namespace qd;

namespace {

struct Items : Duel {
    ~Items() override {
        headless.recruit({});
        TemplateManager<ItemTemplate>::getInstance()->removeTemplate(made);
        TemplateManager<CommonDictTemplate>::getInstance()->removeTemplate(made);
    }

    static void describe(const char* logic, Params parameters = {}) {
        auto record = std::make_unique<ItemTemplate>();
        record->tmplId = made;
        record->logicType = logic;
        record->baseParams = std::move(parameters);
        TemplateManager<ItemTemplate>::getInstance()->addTemplate(made, std::move(record));
    }
};

TEST_F(Items, HealByTheLevelOfTheStage) {
    auto amounts = std::make_unique<CommonDictTemplate>();
    amounts->setValue(1, 100);
    amounts->setValue(5, 300);
    TemplateManager<CommonDictTemplate>::getInstance()->addTemplate(made, std::move(amounts));
    describe("HpSupplyLogic", {{"dict", std::to_string(made)}});
    const auto bread = GameItem::create(GameWorld::getInstance()->newId(ObjectKind::Item), nullptr, made, 2, false);
    EXPECT_FALSE(bread->canUse(hero().getId(), 3));
    hero().setHp(100, false);
    EXPECT_TRUE(bread->use(hero().getId(), 1));
    EXPECT_EQ(hero().getHp(), 200);
    run().stageLevel = 5;  // the server's word
    EXPECT_TRUE(bread->use(hero().getId(), 1));
    EXPECT_EQ(hero().getHp(), 500);
    give(hero(), "TraumaEffectLogic", {{"percent", hero().getNumber("beTreatmentEffectPercent") - 0.5}});
    EXPECT_TRUE(bread->use(hero().getId(), 1));
    EXPECT_EQ(hero().getHp(), 650);
}

TEST_F(Items, GiveVigourOnlyBelowItsLimit) {
    record<MoneyTemplate>(8).typeName = "vigour";
    describe("AddVigour");
    const auto limit = std::exchange(ServerConfigTemplate::getInstance()->vigourBuyLimit, 200);
    const auto tea =
        GameItem::create(GameWorld::getInstance()->newId(ObjectKind::Item), headless.account(), made, 2, false);
    for (const auto& [vigour, canDrink] : {std::pair{199, true}, {200, false}}) {
        headless.account()->setFinance("vigour", vigour);
        EXPECT_EQ(tea->canUse(hero().getId(), 1), canDrink);
    }
    ServerConfigTemplate::getInstance()->vigourBuyLimit = limit;
}

TEST_F(Items, HelpWhomTheyAreMeantFor) {
    const auto partner = partnerWith();
    partner->setPartnerBattleState(PARTNER_BATTLESTATE_ATTACK);
    headless.account()->addGamePartner(partner);
    const auto use = [&](const char* logic, Params parameters) {
        TemplateManager<ItemTemplate>::getInstance()->removeTemplate(made);
        describe(logic, std::move(parameters));
        const auto item = GameItem::create(GameWorld::getInstance()->newId(ObjectKind::Item), nullptr, made, 1, false);
        EXPECT_TRUE(item->use(hero().getId(), 1)) << logic;
    };
    for (const bool isForHer : {true, false}) {
        const int buff = buffWith("ImprisonEffectLogic");
        use("BuffItemLogic", {{"effectInfoTmplId", std::to_string(buff)}, {"target", isForHer ? "avatar" : "partner"}});
        EXPECT_EQ(effectsOn(hero(), buff).size(), isForHer);
        EXPECT_EQ(effectsOn(*partner, buff).size(), !isForHer);
    }

    record<CommonDictTemplate>(made).setValue(1, 100);
    partner->setHp(1, false);
    use("HpSupplyLogic", {{"dict", std::to_string(made)}});
    EXPECT_EQ(partner->getHp(), 101);

    GameWeapon& gun = *hero().getCurrentWeapon();
    gun.setBulletCount(3);
    use("BulletSupplyLogic", {{"count", "4"}});
    EXPECT_EQ(gun.getBulletCount(), 7);

    auto* world = GameWorld::getInstance();
    const auto lent = world->createGameTemporaryWeapon(world->generateGameTemporaryWeaponId(), 1, headless.account());
    hero().setCurrentWeapon(lent, false, false);
    lent->setBulletCount(1);
    use("TemporaryWeaponLogic",
        {{"weaponTemplId", "1"}, {"duration", "1000"}, {"magazineCap", "20"}, {"damageRatio", "1"}});
    EXPECT_EQ(lent->getBulletCount(), 20);
    EXPECT_EQ(lent->getDuration(), 1000);

    WeaponTemplate& other = record<WeaponTemplate>(2);
    other = *getTemplate<WeaponTemplate>(1);
    other.tmplId = 2;
    struct Hand : BattleView {
        uint32_t gun = 0;
        void useTempWeapon(GameTemporaryWeapon& lent) override { gun = lent.getTmplId(); }
    } hand;
    use("TemporaryWeaponLogic",
        {{"weaponTemplId", "2"}, {"duration", "1000"}, {"magazineCap", "20"}, {"damageRatio", "1"}});
    EXPECT_EQ(hand.gun, 2);
    hero().setCurrentWeapon(&gun, false, false);
}

TEST_F(Items, TeachWhoeverCanStillLearn) {
    AvatarTemplate& kind = *getTemplate<AvatarTemplate>(1);
    const AvatarTemplate before = kind;
    kind.levelMax = 1;
    kind.levelExpDictId = made;
    record<CommonDictTemplate>(made).setValue(1, 100);
    describe("ExpSupplyLogic", {{"exp", "60"}});
    const auto book = GameItem::create(GameWorld::getInstance()->newId(ObjectKind::Item), nullptr, made, 2, false);
    EXPECT_TRUE(book->use(hero().getId(), 1));
    EXPECT_EQ(hero().getExp(), 60);
    EXPECT_TRUE(book->use(hero().getId(), 1));
    EXPECT_FALSE(book->canUse(hero().getId(), 1));  // there is nothing left to learn
    kind = before;
}

TEST_F(Items, SoldInAMatchReachTheBaseAndTheWaves) {
    hear({"PromotionEliteLogicEvent"});
    float healed = 0;
    listeners.on<float>("BaseAddHpPercentEvent", [&](float* share) { healed = *share; });
    SurvivalSpellObj spell;
    spell.setVariable("addHpPer", 0.3f);
    for (const char* rule : {"BaseAddHpPercentLogic", "PromotionEliteLogic"})
        getStrategy<SurvivalSpellLogic>(rule)->actOn(&spell);
    EXPECT_FLOAT_EQ(healed, 0.3f);
    EXPECT_EQ(heard.size(), 1u);
}

// What a weapon can do counts among its own values, by its level.
TEST_F(Items, MakeWeaponsStrongerByTheirFeatures) {
    constexpr uint16_t strength = 4;
    record<AttrGroupDictTemplate>(made) = AttrGroupDictTemplate(1, 2);
    getTemplate<AttrGroupDictTemplate>(made)->addAttrList(2, {{strength, {5, 5}}});
    WeaponEffectInfo feature;
    feature.effectId = int(effectWith("AttrEffectLogic"));
    feature.params[1].param1 = int(made);
    GameWeapon& gun = *hero().getCurrentWeapon();
    const float before = hero().getNumber("str");
    getStrategy<WeaponFeatureLogic>("WeaponFeatureAttrLogic")->castTo(&feature, 2, &gun);
    EXPECT_EQ(gun.getAttributes()->at(strength).first, 5);
    EXPECT_EQ(hero().getNumber("str"), before);
}

TEST_F(Items, AreDroppedOnceAndLeaveWithTheirRun) {
    describe("");
    run().setInstanceDropItems({{1, {{{made, 1}}, {{made, 2}}}}});
    std::vector<Id> drops;
    for (int monster = 0; monster < 3; ++monster) run().getOnceDropItemsByMonsterTmplId(1, drops);
    ASSERT_EQ(drops.size(), 2u);
    EXPECT_EQ(findObject<GameItem>(drops[1])->getStack(), 2);
    emit(place(), ev::DropItemCreated, {place().getId(), hero().getGamePosition(), drops[0]});
    hero().checkCollectDropItem();
    headless.finish();
    for (const Id item : drops) EXPECT_FALSE(findObject<GameItem>(item));
}

TEST_F(Items, CountOnceWhenTheLastOneEndsTheRun) {
    describe("CollectInstanceItemLogic");
    TemplateManager<ItemTemplate>::getInstance()->getTemplate(made)->useOnPickup = true;
    run().setCollectData({.dropItemTmplId = made, .targetCount = 1});
    const Id lantern = run().getCollectGameDropItem()->getItemId();
    emit(place(), ev::DropItemCreated, {place().getId(), hero().getGamePosition(), lantern});
    hero().autoCollectInstanceDropItem(place().getDropItemList().begin()->first);
    EXPECT_EQ(run().getState(), INSTANCE_WON);
    EXPECT_EQ(run().getCollectedSpecialItemCount(), 1);
}

TEST_F(Items, ComeOutOfPacksWithinPacks) {
    constexpr int all = 4, one = 5;
    const auto pack = [](unsigned id, int type, std::vector<DropItem> items) {
        auto record = std::make_unique<ItemTemplate>();
        record->tmplId = id;
        record->type = uint8_t(type);
        TemplateManager<ItemTemplate>::getInstance()->addTemplate(id, std::move(record));
        auto list = std::make_unique<DropListTempLate>();
        list->dropItemList = std::move(items);
        TemplateManager<DropListTempLate>::getInstance()->addTemplate(id, std::move(list));
    };
    enum : unsigned { plain = made + 1, inner, outer, ring };
    pack(plain, 1, {});
    pack(inner, one, {{made + 99, 0, 1, 1}, {plain, 1, 3, 3}});
    pack(outer, all, {{inner, 1, 1, 1}, {plain, 1, 2, 2}, {made + 99, 1, 1, 1}, {plain, 1, 9, 9}});
    pack(ring, one, {{ring, 1, 1, 1}});
    for (const auto& [id, expected] : {std::pair<unsigned, ItemCounts>{plain, {}},
                                       {inner, {{plain, 3}}},
                                       {outer, {{inner, 1}, {plain, 5}}},
                                       {ring, {{ring, 1}}}}) {
        ItemCounts drops;
        GameStage::getDropItemListByTmplId(id, drops);
        EXPECT_EQ(drops, expected) << id;
    }
    for (unsigned id = plain; id <= ring; ++id) {
        TemplateManager<ItemTemplate>::getInstance()->removeTemplate(id);
        TemplateManager<DropListTempLate>::getInstance()->removeTemplate(id);
    }
}

}  // namespace
