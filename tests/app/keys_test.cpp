// The keys' ring: where the arrows lead, and where it lies when the player comes back.
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/KeyRing.h"
#include "Classes/UI/MainScene/Bag/events.h"
#include "Classes/UI/MainScene/Result/result_screens.h"
#include "Classes/UI/MainScene/Weapon/WeaponLibraryUI.h"
#include "Lobby.h"
#include "account/StageEndMsg.h"
#include "app/workshop/checks/sight.h"
#include "app/workshop/samples/samples.h"
#include "engine/widgets/key_mark.h"
#include "world/GameWorld.h"

namespace {

struct Keys : Lobby {
    void open(const char* sample) {
        showSample("MainScene");
        frames.pass(1);
        frames.pass(addSample(sample));
    }
    void press(const std::string& keys) {
        std::istringstream words(keys);
        for (std::string key; words >> key;) ASSERT_TRUE(play("press " + key + "\nlift " + key + "\npass 0.7")) << key;
        ASSERT_TRUE(KeyRing::shownOn) << keys;
    }
    static std::string place() { return sight::pathOf(*KeyRing::shownOn); }
    static Vec2 middle() { return sight::middleOf(*KeyRing::shownOn); }
};

TEST_F(Keys, AnArrowIntoAListLeadsToItsNearestRow) {
    arrive();
    const struct {
        const char* sample;
        const char* arrow;
        const char* row;
    } lists[] = {{"JoinGuildPanelUI", "down", "btnJoin"}, {"GetRewardUI.long", "up", "btnItem"}};
    for (const auto& [sample, arrow, row] : lists) {
        SCOPED_TRACE(sample);
        open(sample);
        press("E");
        const float from = middle().y;
        press(arrow);
        ASSERT_EQ(KeyRing::shownOn->getName(), row);
        for (const Widget* other : sight::touchables()) {
            if (sight::pathOf(*other) != place()) continue;
            EXPECT_GE(std::abs(sight::middleOf(*other).y - from), std::abs(middle().y - from));
        }
    }
}

TEST_F(Keys, ALongLetterRollsOnToItsGift) {
    arrive();
    open("MailInfoUI");
    auto* letter = dynamic_cast<ScrollView*>(Tour::find("MailInfoUI/ScrollView_2"));
    ASSERT_TRUE(letter);
    letter->setContentSize({letter->getContentSize().width, 120});
    press("E up");
    EXPECT_EQ(KeyRing::shownOn, letter);
    for (int page = 0; page < 9 && KeyRing::shownOn == letter; ++page) press("down");
    EXPECT_NE(place().find("attached"), std::string::npos) << place();
    press("up");
    EXPECT_EQ(KeyRing::shownOn, letter);
}

TEST_F(Keys, AListWithNothingToPressRollsOnSideways) {
    arrive();
    qd::GameWorld& world = *qd::GameWorld::getInstance();
    for (const auto* gun : WeaponManager::getInstance()->getListType(WeaponManager::anyType))
        account().addGameWeapon(
            world.createGameWeapon(world.newId(qd::ObjectKind::Weapon), gun->tmplId, &account(), nullptr));
    ASSERT_TRUE(play("tap EventEquipEntrancePage/door\nwait WeaponLibraryUI\npass 1"));
    press("E up");
    const auto* guns = dynamic_cast<ScrollView*>(KeyRing::shownOn.get());
    ASSERT_TRUE(guns) << place();
    press("right");
    EXPECT_LT(guns->getContentOffset().x, 0);
}

TEST_F(Keys, EnterTwiceOnADifficultyChoosesThatOne) {
    arrive();
    open("ActivityCommonUI");
    press("E up enter");
    const Vec2 chosen = middle();
    press("enter");
    EXPECT_EQ(middle(), chosen);
}

TEST_F(Keys, AfterAFightTheRingLiesWhereItWasLeftInTheTown) {
    arrive();
    press("E right right");
    const std::string tower = place();
    const Vec2 seen = middle();
    press("enter");
    ASSERT_TRUE(play("wait ClimbMainUI\npass 1"));
    press("enter");
    ASSERT_TRUE(play("press enter\nlift enter\nwait autoFight\npass 3\npress back\nlift back\npass 1"));
    press("left");
    ASSERT_TRUE(play("press enter\nlift enter\nwait ClimbMainUI\npass 1"));
    press("back");
    EXPECT_EQ(place(), tower);
    EXPECT_LT((middle() - seen).length(), 1);
}

TEST_F(Keys, AfterTheWordsOfANewLevelTheRingBeginsOnTheWayOut) {
    arrive();
    Node* hud = make<Node>();
    hud->setScale(2);
    Director::get().getRunningScene()->addChild(hud);
    qd::StageEndMsg end{.won = true, .accountLevelUp = true, .avatarLevel = 1};
    end.reward.items = {{1011, 2}, {2001, 12}, {3011, 1}};
    showStageResult(*hud, end);
    press("E");
    frames.pass(2);
    ASSERT_TRUE(play("press enter\nlift enter\npass 4"));
    ASSERT_TRUE(KeyRing::shownOn);
    EXPECT_EQ(KeyRing::shownOn->getName(), "btnReturn");
}

TEST_F(Keys, AfterALetterTheRingLiesOnTheNextUnreadOne) {
    arrive();
    open("MailBoxUI");
    press("E down enter back");
    EXPECT_NE(sight::textsOf(*KeyRing::shownOn).find("Welcome to Lanternport"), std::string::npos) << place();
}

TEST_F(Keys, AfterTheLastRaiseTheRingGoesOnToWhatCanBeRaisedNext) {
    arrive("server/quartermaster.json");
    for (const char* sample : {"AvatarUpgradeUI", "WeaponUI.level"}) {
        SCOPED_TRACE(sample);
        open(sample);
        press("E up down");
        const Weak<Widget> raise = KeyRing::shownOn;
        for (int level = 0; level < 40 && raise->isShown(); ++level) press("enter");
        EXPECT_NE(KeyRing::shownOn, raise);
        EXPECT_TRUE(KeyMark::names(*KeyRing::shownOn, '\r')) << place();
    }
}

TEST_F(Keys, OneStepLeadsToTheNext) {
    arrive();
    const struct {
        const char* sample;
        const char* keys;
        const char* next;
    } steps[] = {{"EquipChangePageUI", "E enter enter", "btnReturn"},  // not to a chip that would take its place
                 {"MallGoodsConfirmUI", "E", "btnClose"},              // it takes gems
                 {"ActivityCompetitionChooseUI", "E", "GameStartBtn"},
                 {"VendorMainUI", "E enter", "btnbuy1"},  // to the free turn
                 {"PartnerTaskMainUI", "E", "btnStartTask"},
                 {"PartnerTaskInfoUI", "E", "panel-click"}};  // to whoever may go
    for (const auto& [sample, keys, next] : steps) {
        SCOPED_TRACE(sample);
        open(sample);
        press(keys);
        EXPECT_EQ(KeyRing::shownOn->getName(), next) << place();
    }
    showSample("MainScene");
    constexpr uint32_t lensShard = 2010;
    raise(MsgName::showItemDetailsUI, {.itemId = lensShard});
    frames.pass(1);
    press("E enter");
    EXPECT_EQ(KeyRing::shownOn->getName(), "btnCompose") << place();
}

TEST_F(Keys, AfterATurnThatWasPaidForAnEnterTooManyPaysForNone) {
    arrive();
    open("VendorMainUI");
    press("E left enter left up");
    ASSERT_EQ(KeyRing::shownOn->getName(), "btnbuy10");
    const uint64_t before = account().getGold();
    press("enter");
    const uint64_t gold = account().getGold();
    const uint64_t gems = account().getSuperMoney();
    ASSERT_LT(gold, before);
    for (int time = 0; time < 8; ++time) ASSERT_TRUE(play("press enter\nlift enter\npass 0.7"));
    EXPECT_EQ(account().getGold(), gold);
    EXPECT_EQ(account().getSuperMoney(), gems);
}

TEST_F(Keys, WhereNothingIsLikeWhatHasGoneTheRingGoesBackToWhereItCameFrom) {
    arrive("server/apprentice.json");
    open("AvatarUpgradeUI");
    press("E up left");
    const Weak<Widget> piece = KeyRing::shownOn;
    press("down");
    ASSERT_EQ(KeyRing::shownOn->getName(), "btnUpgrade");
    KeyRing::shownOn->setVisible(false);
    frames.pass(0.5f);
    EXPECT_EQ(KeyRing::shownOn, piece) << place();
}

TEST_F(Keys, NoRoundButtonCoversTheDoorThatTheRingLiesOn) {
    arrive();
    press("E");
    int doors = 0;
    for (const char* way : {"right", "left"}) {
        for (int step = 0; step < 14; ++step) {
            press(way);
            if (KeyRing::shownOn->getName() != "door") continue;
            ++doors;
            const Size size = KeyRing::shownOn->getContentSize();
            for (const float share : {0.1f, 0.5f, 0.9f}) {
                const Vec2 point = KeyRing::shownOn->toWorld({share * size.width, size.height / 3});
                EXPECT_FALSE(sight::coverOf(*KeyRing::shownOn, point, sight::shownNodes())) << place() << " " << share;
            }
        }
    }
    EXPECT_GT(doors, 12);
}

TEST_F(Keys, TheRingGoesThroughTheTownAtAnyMoment) {
    arrive();
    press("E");
    const Weak<Widget> gate = KeyRing::shownOn;
    for (int moment = 0; moment < 4; ++moment) {
        press("right right right right right");
        EXPECT_NE(KeyRing::shownOn, gate);
        press("left left left left left");
        EXPECT_EQ(KeyRing::shownOn, gate);
        frames.frame();
    }
}

}  // namespace
