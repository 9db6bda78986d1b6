// The account's pages, from the tap to the server and through a new login.
#include "Classes/UI/MainScene/Account/AccountIconChooseUI.h"
#include "Classes/UI/MainScene/Account/NameChangeUI.h"
#include "Classes/UI/MainScene/Account/SettingInfoUI.h"
#include "Classes/UI/MainScene/Setting/SettingUI.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/UITools.h"
#include "Online.h"
#include "core/clock.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr int week = 7 * 86400;  // between two names

struct AccountPages : Online {
    void rename(Str name, int taps = 1) {
        auto* dialog = open<NameChangeUI>();
        dialog->getChild<TextField>("bg/slot/input")->setString(name);
        touch(dialog, "bg/btnOk", taps);
    }

    Node* question() { return KLUIHelper::seekNodeByName(scene, "backimage"); }

    void daysLater(int days) {
        screens.hideAll();
        clock.advance(days * 86400.0);
        logIn();
    }
};

TEST_F(AccountPages, TheFirstNameIsFreeAndALaterOneCostsGems) {
    hear({"ChangeNameSuccess", "MessageError", "EnterVipPanelUI"});
    EXPECT_NE(open<NameChangeUI>()->getChild<TextField>("bg/slot/input")->getString(), "");  // a suggestion

    rename("Far too long a name");
    EXPECT_EQ(takeMessage(), "That name is too long.");
    EXPECT_TRUE(screens.findNode("NameChangeUI"));

    rename(" Ærø «Gull» ", 2);
    EXPECT_THAT(heard, ElementsAre("MessageError", "ChangeNameSuccess"));
    EXPECT_EQ(screens.getRuningNodesCount(), 0);
    daysLater(8);
    EXPECT_EQ(account().name, "Ærø «Gull»");
    ASSERT_EQ(account().getSuperMoney(), 100u);  // just the price

    rename("Wren");
    touch(question(), "OKbtn", 2);
    EXPECT_EQ(account().name, "Wren");
    EXPECT_EQ(account().getSuperMoney(), 0u);

    daysLater(8);
    EXPECT_EQ(account().getSuperMoney(), 0u);
    heard.clear();
    rename("Tern");
    touch(question(), "OKbtn");
    touch(question(), "OKbtn");  // to buy gems
    EXPECT_THAT(heard, ElementsAre("EnterVipPanelUI"));
    EXPECT_EQ(account().name, "Wren");
}

TEST_F(AccountPages, AProposedNameGivesWayToOneThatIsTyped) {
    auto* dialog = open<NameChangeUI>();
    auto* input = dialog->getChild<TextField>("bg/slot/input");
    tapOn(dialog->getChild<Widget>("bg/btnSearch"));
    input->setString("Wren");
    pass();
    EXPECT_EQ(input->getString(), "Wren");
}

TEST_F(AccountPages, ANewNameHasToWait) {
    rename("Wren");
    const std::pair<int, const char*> cases[] = {
        {week - 3723, "6 d 22 h 57 min 57 s"},
        {3605, "1 h 0 min 5 s"},
        {61, "1 min 1 s"},
        {0, "0 s"},
    };
    auto* dialog = open<NameChangeUI>();
    for (const auto& [left, words] : cases) {
        account().setUpNameTime(qd::GetCurrentServerTime() / 1000 - week + left);
        touch(dialog, "bg/btnOk");
        EXPECT_EQ(takeMessage(), std::string("You can change your name again in ") + words);
    }

    net().updateAccountName("Cheat", qd::GameAccount::notNamedYet);
    pass();
    EXPECT_EQ(takeMessage(), "You have changed your name only lately.");
}

TEST_F(AccountPages, APortraitIsChosenAmongTheUnlockedOnes) {
    account().insertUnLockFaceId(9);  // the server knows better
    touch(open<SettingInfoUI>(), "page/btnChangeIcon");
    EXPECT_THAT(account().getUnLockFaceIds(), ElementsAre(1, 2, 3, 4, 5, 9));
    const auto table = [this]() -> TableView& {
        auto* grid = open<AccountIconChooseUI>()->getChild("Panel_4/Image_514/grid");
        return dynamic_cast<TableView&>(*grid->getChildren().at(0));
    };
    const auto row = [&](int index) { return table().getCell(index)->getChild("row"); };
    const Vec2 top = table().getContentOffset();
    table().setContentOffset({0, 0});
    ASSERT_TRUE(table().getCell(2));
    EXPECT_FALSE(row(2)->getChild("face2")->isVisible());
    table().setContentOffset(top);

    touch(row(1), "face2");
    EXPECT_EQ(takeMessage(), "Win Tansy for the watch");
    touch(row(1), "face1");
    EXPECT_EQ(takeMessage(), "Nobody here knows what that is.");
    EXPECT_EQ(account().getFaceNow(), 1u);

    hear({"AccountIconHasChanged", "ShowNetWait"});
    touch(row(0), "face4", 2);
    EXPECT_THAT(heard, ElementsAre("ShowNetWait", "AccountIconHasChanged"));
    EXPECT_EQ(screens.getRuningNodesCount(), 1);  // back on the account page
    logIn();
    EXPECT_EQ(account().getIcon(), "ui/partner/bolt-head.png");
}

TEST_F(AccountPages, TheStatisticsLieOverTheAccountPage) {
    daysLater(2);
    touch(open<SettingInfoUI>(), "page/btnStat", 2);
    EXPECT_EQ(screens.getRuningNodesCount(), 2);
    EXPECT_THAT(
        textsIn(screens.findNode("StatisticsUI")),
        ElementsAre("Days in the watch", "3", "Stages won today", "0", "Stages won in all", "0", "Stars on the map",
                    "0", "Gold spent", "0", "Partners", "2", "Highest floor of the tower", "0"));
}

TEST_F(AccountPages, AGuildMemberSeesItsNameAndNumber) {
    auto* page = open<SettingInfoUI>();
    EXPECT_FALSE(page->getChild("page/btnQuitGuild")->isVisible());
    EXPECT_FALSE(page->getChild("page/btnJoinGuild")->isVisible());  // guilds open later

    account().guildId = qd::GameObject::buildGameObjectId(1, 1, 1207);
    account().guildName = "Night owls";
    page->refreashData();
    EXPECT_THAT(textsIn(page), testing::IsSupersetOf({"Mara", "Night owls", "1207"}));
    EXPECT_TRUE(page->getChild("page/btnQuitGuild")->isVisible());
}

TEST_F(AccountPages, AGiftCodeServesOnce) {
    touch(open<SettingUI>(), "bg1/switches/btnCDK", 2);
    const auto redeem = [this](Str code) {
        Node* dialog = scene->getChild("BetakeysUI");
        dialog->getChild<TextField>("body/slot/TextField_1")->setString(code);
        touch(dialog, "body/Button_1", 2);
        return takeMessage();
    };
    EXPECT_EQ(redeem(""), "Enter a code first");
    EXPECT_THAT(redeem("LAMP"), HasSubstr("Nobody knows this code"));
    EXPECT_EQ(redeem("lantern"), "");  // the sheet with the gift says it
    EXPECT_FALSE(scene->getChild("BetakeysUI"));

    const auto wealth = [] { return std::vector{account().getGold(), account().getSuperMoney()}; };
    EXPECT_THAT(wealth(), ElementsAre(3000, 150));
    logIn();
    EXPECT_THAT(wealth(), ElementsAre(3000, 150));
    touch(open<SettingUI>(), "bg1/switches/btnCDK");
    EXPECT_EQ(redeem("LANTERN"), "This code has been used.");
}

TEST_F(AccountPages, SoundsAndCommentsSwitchAtOnce) {
    auto* page = open<SettingUI>();
    touch(page, "bg1/switches/btnMusic");
    EXPECT_EQ(OptionManager::getEffectsVolume(), 0);
    EXPECT_TRUE(page->getChild("bg1/switches/btnMusic/isOn")->isVisible());
    touch(page, "bg1/switches/btnMusic");
    EXPECT_EQ(OptionManager::getEffectsVolume(), 1);

    const bool before = account().isOpenBarrage;
    touch(page, "bg1/switches/btnBarrage", 3);
    logIn();
    EXPECT_NE(account().isOpenBarrage, before);
}

TEST_F(AccountPages, ATapBesideAPageClosesItOnceItIsOpen) {
    const Vec2 corner{5, 5};
    showScreen("SettingUI");
    tap(corner);
    touch(open<SettingUI>(), "bg1/title");
    EXPECT_EQ(screens.getRuningNodesCount(), 1);
    tap(corner);
    pass();
    EXPECT_EQ(screens.getRuningNodesCount(), 0);
}

TEST_F(AccountPages, WithoutGiftCodesTheOtherButtonsCloseTheGap) {
    qd::GameWorld::getInstance()->functionLimits = {"cdkey"};
    Node* switches = open<SettingUI>()->getChild("bg1/switches");
    EXPECT_FALSE(switches->getChild("btnCDK")->isVisible());
    EXPECT_EQ(switches->getChild("btnBlacklist")->getPosition(), switches->getChild("btnCDK")->getPosition());
}

}  // namespace
