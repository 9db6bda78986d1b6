#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/MainScene/Item/GetRewardUI.h"
#include "Classes/UI/MainScene/Item/register_items.h"
#include "Classes/Utils/UITools.h"
#include "ui/screens.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr uint32_t oil = 2001;
constexpr uint32_t fragment = 1001;
constexpr uint32_t chip = 3021;
constexpr uint32_t gold = 1;

struct Items : ScreenStage {
    void SetUp() override {
        ScreenStage::SetUp();
        useContent();
        registerItemScreens();
    }

    GetRewardUI* openRewards(const GetRewardData& data) {
        auto* popup = newWidget<GetRewardUI>();
        popup->setData(data);
        popup->easeShow();
        return popup;
    }
};

}  // namespace

// One slot for all, as in a list that uses its cells again.
TEST_F(Items, ASlotShowsWhatItWasGivenLast) {
    const struct {
        uint32_t item;
        int amount;
        std::string text;
    } cases[] = {{fragment, 30, "30"}, {oil, 999, "999"}, {oil, 1000, "999+"}, {oil, -1, ""}, {fragment, 0, "0"},
                 {chip, 1, ""},        {chip, 0, "0"},    {987654, 5, ""},     {oil, 7, "7"}};
    auto* slot = onScene(newWidget<ItemButtonUI>());
    Widget* icon = slot->getChild<Widget>("itemIcon");
    for (const auto& [item, amount, text] : cases) {
        SCOPED_TRACE(testing::Message() << amount << " of " << item);
        slot->setItem(item, amount);
        EXPECT_EQ(textsIn(slot), text.empty() ? std::vector<std::string>{} : std::vector{text});
        EXPECT_EQ(slot->getChild("fragmentMark")->isVisible(), item == fragment);
        EXPECT_EQ(KLUIHelper::seekNodeByName(slot, "clippingNode") != nullptr, item == fragment);
        EXPECT_EQ(middle(icon), middle(slot));
    }
    slot->refreshData(424242);
    EXPECT_THAT(textsIn(slot), ElementsAre("7")) << "an item that is gone changes nothing";
}

TEST_F(Items, APressedSlotDescribesItsCurrencyThoughAnItemHasTheSameNumber) {
    auto& items = *qd::TemplateManager<qd::ItemTemplate>::getInstance();
    ASSERT_TRUE(items.addTemplate(gold, std::make_unique<qd::ItemTemplate>(*items.getTemplate(oil))));
    auto* slot = onScene(newWidget<ItemButtonUI>(), 500, 200);
    slot->setMoney(gold, 5000);

    Input::get().touch(TouchType::began, middle(slot));
    EXPECT_EQ(textsIn(shown<TipsUI>().at(0)).at(0), qd::getTemplate<qd::MoneyTemplate>(gold)->name);
    Input::get().touch(TouchType::ended, {0, 0});
    EXPECT_THAT(shown<TipsUI>(), IsEmpty());

    std::string heard;
    slot->touchBeganCallback = [&] { heard += "began "; };
    slot->touchEndedCallback = [&] { heard += "ended "; };
    slot->touchCanceledCallback = [&] { heard += "cancelled "; };
    Input::get().touch(TouchType::began, middle(slot));
    Input::get().touch(TouchType::ended, {0, 0});
    tapOn(slot);
    EXPECT_EQ(heard, "began cancelled began ended ");
    EXPECT_THAT(shown<TipsUI>(), IsEmpty()) << "its owner does something else";
    items.removeTemplate(gold);
}

TEST_F(Items, RewardsReadFromTheTopWithoutWhatIsNothing) {
    GetRewardUI* popup = openRewards({"For you", {{chip, 0}, {oil, 3}}, {{gold, 5'000'000'000}, {2, 0}}});
    auto* list = popup->getChild<ScrollView>("scrollReward");
    EXPECT_THAT(textsIn(list->getInnerContainer()), ElementsAre(getUIString("STR_GET_MONEY_REWARD"), "X5000000000",
                                                                getUIString("STR_GET_ITEM_REWARD"), "Lamp oil X3"));
    float top = list->getContentSize().height - 15;
    const float gaps[] = {20, 0, 20, 20};
    for (int i = 0; const auto& row : list->getInnerContainer()->getChildren()) {
        const Rect box = row->getBoundingBox();
        EXPECT_NEAR(box.y + box.height, top, 0.01f);
        top = box.y - gaps[i++];
    }
    popup->setData({"For you", {{oil, 0}}, {}});
    EXPECT_THAT(textsIn(list->getInnerContainer()), IsEmpty());
}

TEST_F(Items, RewardsCloseOnceAndOnlyThemselves) {
    const Ref<GetRewardUI> below = openRewards({"Earlier", {{oil, 1}}, {}});
    wait(0.3f);
    const Ref<GetRewardUI> popup = openRewards({"For you", {{oil, 3}}, {}});
    tap({5, 5});
    wait(0.5f);
    tapOn(popup->getChild<Widget>("lbTitle"));
    wait(0.5f);
    EXPECT_EQ(screens.getRuningNodesCount(), 2) << "neither a tap while it opens nor one on the sheet closes it";

    tap({5, 5});
    tapOn(popup->getChild<Button>("btnOk"));
    PromptUI::showMessage("Meanwhile");
    wait(0.5f);
    EXPECT_FALSE(popup->getParent());
    EXPECT_TRUE(below->getParent());
    EXPECT_TRUE(screens.findNode("PromptUI"));
}
