// What chips give and cost is the same for game and server, and counts in a battle.
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Road.h"
#include "account/GameEquip.h"
#include "account/chips/AccountChips.h"
#include "account/chips/GameCoder.h"

namespace {

struct ChipRoad : Road {
    static constexpr uint32_t badge = 3001, lightBadge = 3021;

    void SetUp() override {
        give(Json::parse(R"({"account": {"level": 20}, "money": {"gold": 50000, "code": 500},
                             "items": {"3001": 2, "3002": 1, "3003": 1, "3004": 1, "3021": 1}})"));
        enter();
    }
    static qd::AccountChips& chips() { return account().chips(); }
    static qd::GameEquip& chip(uint32_t itemId, int nth = 0) {
        return *chips().getChip(account().findGameItem(itemId).at(nth)->getId());
    }
    void fit(const qd::GameEquip& chip, int group) {
        net().equip(chip.getId(), group);
        client.settle();
    }
};

TEST_F(ChipRoad, theFirstChipComesAlongUntilThePlayerLeavesItAtHome) {
    const auto chosen = [] { return account().getBattleFormation(1).chipGroupId; };
    EXPECT_EQ(chosen(), -1);
    fit(chip(badge), 1);
    EXPECT_EQ(chosen(), 1);
    net().exBattleFormation(1, account().getCurrentGameAvatar()->getStringId(), {}, -1);
    client.settle();
    fit(chip(3002), 0);
    for (int login = 0; login < 2; ++login, enter()) EXPECT_EQ(chosen(), -1);
}

TEST_F(ChipRoad, theGroupOfTheFormationCountsInBattleAlsoAfterANewLogin) {
    fit(chip(lightBadge), 1);
    for (const uint32_t itemId : {badge, 3002u, 3003u, 3004u}) fit(chip(itemId), 1);
    EXPECT_FALSE(chip(lightBadge).isInAnyGroup());
    enter();
    EXPECT_THAT(chips().getChipGroupStatus(1), testing::ElementsAre(testing::Pair(1, 4)));

    const auto armourWith = [this](int group, size_t effects) {
        client.leaveStage();
        net().exBattleFormation(1, account().getCurrentGameAvatar()->getStringId(), {}, group);
        client.settle();
        EXPECT_TRUE(client.startStage(firstStage));
        EXPECT_EQ(chips().getChipGroupEffect(1, 1).size(), effects);
        EXPECT_THAT(chips().getChipGroupEffect(2, 1), testing::IsEmpty());
        return account().getCurrentGameAvatar()->getNumber("armor");
    };
    const float ofTheGauge = chip(3002).getBaseAttrValue().first, without = armourWith(0, 0);
    ASSERT_GT(ofTheGauge, 0);
    EXPECT_GE(armourWith(1, 1), without + ofTheGauge);
    EXPECT_FLOAT_EQ(armourWith(-1, 0), without);
}

TEST_F(ChipRoad, rewritingIsPaidAtOnceAndCountsWhenConfirmed) {
    const qd::AttributeMap before = chip(lightBadge).getExtraAttrs();
    const uint64_t code = account().getCode();
    net().chipCoding(chip(lightBadge).getId());
    client.settle();
    EXPECT_EQ(account().getCode(), code - chip(lightBadge).getRecastCode());
    EXPECT_EQ(chip(lightBadge).getExtraAttrs(), before);
    net().chipCodingConfirm(chip(lightBadge).getId());
    client.settle();
    const qd::AttributeMap after = chip(lightBadge).getExtraAttrs();
    EXPECT_NE(after, before);
    expectAgreement();
    EXPECT_EQ(chip(lightBadge).getExtraAttrs(), after);
}

TEST_F(ChipRoad, chipsTakenApartOrMeltedLeaveTheBag) {
    const uint64_t code = account().getCode() + chip(lightBadge).getResolveCode();
    net().chipResolve({chip(lightBadge).getId()});
    client.settle();
    EXPECT_EQ(account().getCode(), code);
    net().chipSmelt({chip(badge).getId(), chip(badge, 1).getId()});
    client.settle();
    EXPECT_GT(chips().getSmelt(), 0u);
    EXPECT_EQ(account().getItemStack(badge) + account().getItemStack(lightBadge), 0);
    expectAgreement();
}

TEST_F(ChipRoad, aCoderStopsAtTheLastLevelAndKeepsTheRest) {
    LoadAllCoderTemplate();
    const auto coder = qd::GameCoder::create(1, 1, &account());
    ASSERT_TRUE(coder);
    EXPECT_TRUE(coder->addExp(1'000'000));
    EXPECT_EQ(coder->getLevel(), 5);
    const uint64_t rest = 1'000'000 - (10 + 60 + 180 + 330 + 510);
    EXPECT_EQ(coder->getExp(), rest);
    EXPECT_FALSE(coder->addExp(7));
    EXPECT_EQ(coder->getExp(), rest + 7);
}

}  // namespace
