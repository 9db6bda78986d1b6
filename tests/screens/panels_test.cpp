// The panels that hang in the town, and its pop-ups.
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/UI/MainScene/Account/AccountLvlupUI.h"
#include "Classes/UI/MainScene/Menu/ActivityButtonPanel.h"
#include "Classes/UI/MainScene/Menu/ExpandPanel.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/MainScene/Notice/RevolvingLantrnUI.h"
#include "Classes/UI/MainScene/Notice/SystemNoticeUI.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/MainScene/ResourceBar/ResourceBarUI.h"
#include "Classes/UI/MainScene/panel_events.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/UITools.h"
#include "Online.h"
#include "account/events.h"
#include "account/names.h"

using testing::ElementsAre;

namespace {

struct Panels : Online {
    static std::string numberIn(Node* bar, Str holder) {
        return dynamic_cast<NumericLabel&>(*bar->getChild(holder)->getChildren().at(0)).getString();
    }

    // From left to right; "!" marks a red dot.
    static std::vector<std::string> buttonsOf(Node* row) {
        auto buttons = row->getChildren();
        std::ranges::sort(buttons, {}, [](const auto& button) { return button->getX(); });
        std::vector<std::string> names;
        for (const auto& button : buttons)
            names.push_back(button->getName() + (button->getChild("noticeIcon")->isVisible() ? "!" : ""));
        return names;
    }
};

TEST_F(Panels, TheBarFollowsTheAccountAndOffersMore) {
    auto* bar = add<ResourceBarUI>();
    account().setGold(1234);
    account().setEnergy(500);
    EXPECT_EQ(numberIn(bar, "panelNormal/panelGold/gold"), "1234");
    EXPECT_EQ(numberIn(bar, "panelNormal/panelVit/curr"), "500");
    EXPECT_EQ(numberIn(bar, "panelNormal/panelVit/vit"), "/" + std::to_string(account().getEnergyMax()));

    hear({"EnterBuyGoldPage", "EventVipPanelUI", "EnterBuyEnergyPage", "EnterBuyVigourPage"});
    touch(bar, "panelNormal/panelGold");
    touch(bar, "panelNormal/panelVit/btnAdd");
    bar->showVigour();
    touch(bar, "panelNormal/panelVit/btnAdd");  // the same place

    bar->showSpecialPanel({4, 2, 1});  // punch cards can't be bought
    account().setCode(77);
    EXPECT_EQ(numberIn(bar, "panelCurrency/panelMoney0/count"), "77");
    touch(bar, "panelCurrency/panelMoney0/btnAdd");
    touch(bar, "panelCurrency/panelMoney1/btnAdd");
    EXPECT_THAT(heard, ElementsAre("EnterBuyGoldPage", "EnterBuyEnergyPage", "EnterBuyVigourPage", "EventVipPanelUI"));

    bar->showSpecialPanel({4});
    EXPECT_FALSE(bar->getChild("panelCurrency/panelMoney1")->isVisible());
}

TEST_F(Panels, ActivityButtonsComeAndGoInTheirOrder) {
    auto* row = add<ActivityButtonPanel>();
    EXPECT_THAT(buttonsOf(row), ElementsAre("firstPay!", "recharge", "dailyReward", "fundInvest"));

    touch(row, "firstPay");
    row->initButton();  // the tap is remembered
    raise(ev::newFunctionOpenSginin);
    account().taskCanOperation[3] = true;
    raise(qd::ev::UpdateMainMenu);
    EXPECT_THAT(buttonsOf(row), ElementsAre("firstPay", "recharge", "signin!", "dailyReward!", "fundInvest"));

    account().setFirstPayStatus(1);
    EXPECT_EQ(buttonsOf(row).at(0), "firstPay!");
    account().setFirstPayStatus(qd::GameAccount::firstPayCollected);
    EXPECT_THAT(buttonsOf(row), ElementsAre("recharge", "signin!", "dailyReward!", "fundInvest"));
    const Size size = row->getChild("recharge")->getContentSize();
    EXPECT_EQ(row->getChild("recharge")->getX(), size.width / 2 - 5);

    for (const char* name : {"e", "sixth", "seventh"}) row->createButton(name, "ui/main/main_sign.png", "", {});
    EXPECT_EQ(row->getChild("seventh")->getPosition(), row->getChild("recharge")->getPosition() - Vec2(0, size.height));
}

TEST_F(Panels, TheMenuFoldsAndAButtonThatComesMeanwhileWaits) {
    const auto button = [] {
        Node* node = make<Node>();
        node->setContentSize({50, 50});
        return node;
    };
    auto* menu = onScene(ExpandPanel::create(button()));
    Node* left = button();
    Node* right = button();
    const Ref<Node> late = button();
    menu->addButtons({left, right});
    EXPECT_EQ(right->getX(), 100);

    menu->hideAction();
    pass();
    menu->addButton(late, 1);
    EXPECT_EQ(late->getX(), 250);
    EXPECT_FALSE(late->isVisible() || left->isVisible());

    menu->showAction();
    pass();
    EXPECT_THAT((std::vector{left->getX(), late->getX(), right->getX()}), ElementsAre(50, 100, 150));
    EXPECT_TRUE(late->isVisible());
}

TEST_F(Panels, AClosedFeatureTellsWhatItIsWaitingFor) {
    qd::FunctionOpenTemplate& chips = *qd::getTemplate<qd::FunctionOpenTemplate>(8);
    const qd::FunctionOpenTemplate asShipped = chips;
    const auto hint = [this](Str feature) {
        FunctionOpenPanelUI::showFuntionOpenTips(feature);
        return takeMessage();
    };
    qd::FunctionOpenTemplate& chat = *qd::getTemplate<qd::FunctionOpenTemplate>(33);
    chat.stageId = 105;
    EXPECT_EQ(hint(qd::FunctionName::worldChat),
              "You can't talk to the whole town yet. Reach level 6. Win stage 1-5. ");
    chat.stageId = 0;
    EXPECT_EQ(hint("FunctionOfNobody"), "");

    chips.accountLevel = 1;
    chips.partnerLevel = 9;
    chips.stageId = 1106;
    EXPECT_EQ(hint(chips.typeName), "Chips: Bring a partner to level 9. Win midnight stage 1-2. ");

    chips.vipLevel = 3;
    int wanted = 0;
    listeners.on<uint16_t>(MsgName::enterVipPanelUI, [&](uint16_t* level) { wanted = *level; });
    EXPECT_EQ(hint(chips.typeName), "");
    touch(KLUIHelper::seekNodeByName(scene, "backimage"), "OKbtn");
    EXPECT_EQ(wanted, 3);
    chips = asShipped;
}

TEST_F(Panels, ANewFeatureIsAnnouncedOnce) {
    hear({"NewFunctionOpen", "onRuningNodesEmpty", "NewFunctionOpenEnd"});
    auto* card = open<FunctionOpenPanelUI>();
    card->refreashData(3);
    EXPECT_THAT(textsIn(card), testing::Contains("Weapon ranks"));
    touch(card, "background", 2);
    EXPECT_THAT(heard, ElementsAre("NewFunctionOpen", "onRuningNodesEmpty", "NewFunctionOpenEnd"));
}

TEST_F(Panels, ALevelUpShowsOnlyWhatHasGrown) {
    auto* popup = open<AccountLvlupUI>();
    const float top = popup->getChild("vigourLimit")->getY();
    const auto shown = [popup](Str name) { return popup->getChild(name)->isVisible(); };

    account().setLevel(3);
    popup->refreashData(50, 50, 2);
    EXPECT_FALSE(shown("enegry") || shown("chipBag"));  // nobody has chips yet
    EXPECT_THAT(textsIn(popup->getChild("enegryLimit")), testing::IsSupersetOf({"104", "106"}));
    EXPECT_THAT(textsIn(popup->getChild("function")), testing::Contains("The lottery, skills"));
    EXPECT_EQ(popup->getChild("function")->getY(), top - 3 * 32.5f);  // the limit of vigour stays
    EXPECT_TRUE(shown("img2") && !shown("img3"));

    popup->refreashData(50, 80, 999);  // a level that the table lacks
    EXPECT_TRUE(shown("enegry") && !shown("chipBag") && !shown("function") && !shown("img2"));
    EXPECT_EQ(popup->getChild("enegry")->getY(), top);

    hear({"CheckFunctionOpen"});
    touch(popup, "background", 2);
    EXPECT_THAT(heard, ElementsAre("CheckFunctionOpen"));
    EXPECT_EQ(screens.getRuningNodesCount(), 0);
}

TEST_F(Panels, TheServersTextsScrollOneAfterTheOtherAndOnlyOnce) {
    const auto announce = [this](const char* texts) {
        Files::get().createDirectory(folder + "server");
        Files::get().write(folder + "server/announcements.json", std::string(R"({"scrolling":[)") + texts + "]}");
    };
    announce(R"({"noticeContent":"Fog","noticeAccount":1})");
    logIn();
    Node* panel = add<RevolvingLantrnUI>()->getChild("panel");
    const auto scrolling = [panel] {
        if (!panel->isVisible()) return std::string();
        return textsIn(panel->getChildren().back()).at(0);
    };
    EXPECT_EQ(scrolling(), "Fog");

    announce(R"({"noticeContent":"Fog","noticeAccount":1},{"noticeContent":"Rain","noticeAccount":1})");
    net().getRevolvingLantern();
    pass(8);
    EXPECT_EQ(scrolling(), "Fog");
    pass(4);  // 480 points and its own width, at 50 a second
    EXPECT_EQ(scrolling(), "Rain");
    pass(10);
    EXPECT_EQ(scrolling(), "");
}

TEST_F(Panels, PostersGreetWhoComesBackAndCanBeKeptAway) {
    EXPECT_THAT(account().getSystemNotices(), ElementsAre());
    logIn();
    ASSERT_EQ(account().getSystemNotices().size(), 1u);
    account().addSystemNotice({.title = "Another", .image = "ui/notice/market.png"});
    OptionManager::setIsShowSystemNotice(true);
    SystemNoticeUI::showSystemNoticeUI();
    pass();
    Node* posters = scene->getChild("SystemNoticeUI");
    touch(posters, "bg/CheckBox_1");
    touch(posters, "bg/img");
    touch(posters, "bg/btnClose");
    ASSERT_TRUE(scene->getChild("SystemNoticeUI"));

    touch(posters, "bg/btnClose", 3);
    EXPECT_FALSE(scene->getChild("SystemNoticeUI"));
    EXPECT_FALSE(OptionManager::getIsShowSystemNotice());
    EXPECT_THAT(account().getSystemNotices(), ElementsAre());
    OptionManager::setIsShowSystemNotice(true);
}

}  // namespace
