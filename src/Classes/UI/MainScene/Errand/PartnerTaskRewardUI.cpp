#include "Classes/UI/MainScene/Errand/PartnerTaskRewardUI.h"

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/TaskTemplate.h"
#include "Classes/UI/MainScene/Errand/ErrandPay.h"
#include "Classes/UI/MainScene/Item/GetRewardUI.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/Column.h"
#include "Classes/UI/Widget/FrameWidget.h"
#include "Classes/UI/Widget/ScrollBar.h"
#include "Classes/UI/Widget/TipsUI.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/staging.h"
#include "account/errands/GamePartnerTask.h"
#include "account/errands/events.h"

namespace {

void showChestContents(Node* row, std::vector<unsigned> itemIds) {
    constexpr float scale = 0.9f;
    row->removeAllChildren();
    row->setVisible(!itemIds.empty());
    std::erase_if(itemIds, [](unsigned id) { return !qd::getTemplate<qd::ItemTemplate>(id); });
    for (float place = (1 - float(itemIds.size())) / 2; const unsigned id : itemIds) {
        FrameWidget* frame = FrameWidget::createItemFrame(id);
        frame->setAnchorPoint({0.5f, 0});
        frame->setScale(scale);
        frame->setPosition(place++ * frame->getContentSize().width * scale, 0);
        frame->setTips(TipsUI::create(frame, FrameWidget::item, qd::getTemplate<qd::ItemTemplate>(id)));
        row->addChild(frame);
    }
}

template <class Row, class Gains, class Fill>
void addErrandGains(Column& column, Str headingKey, const Gains& gains, Fill fill, float belowHeading = 17) {
    if (gains.empty()) return;
    Text* heading = Text::create(getUIString(headingKey), ResourceName::fontWQYWMH, 20);
    heading->setTextColor(Color3{42, 77, 136});
    column.add(heading, 20, belowHeading);
    for (const auto& [what, amount] : gains) {
        if (amount == 0) continue;
        Row* row = newWidget<Row>();
        (row->*fill)(what, amount);
        column.add(row, 40, 10);
    }
}

}  // namespace

void PartnerTaskPossibleRewardUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    tap(backdrop, 1, [this] { body.close(); });
    on(qd::ev::PartnerTaskUpdated, [this](qd::GamePartnerTask& task) {
        if (task.getTmplId() == chapterId) initWithTask(&task);
    });
}

void PartnerTaskPossibleRewardUI::initWithTask(const qd::GamePartnerTask* task) {
    chapterId = task ? task->getTmplId() : 0;
    showChestContents(plainRow, task ? task->getTemplate()->baseChestShowList : std::vector<unsigned>{});
    showChestContents(richRow, task ? task->getTemplate()->extraChestShowList : std::vector<unsigned>{});
}

// --- The chests ---

void PartnerTaskRewardUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    backdrop->setTouchEnabled(true);
    tap(openButton, [this] {
        if (chapterId) net().getPartnerTaskReward(std::exchange(chapterId, 0), true);
        close();
    });
}

void PartnerTaskRewardUI::initWithTask(const qd::GamePartnerTask* task) {
    if (!task) return;
    chapterId = task->getTmplId();
    layOutChests("chests/img-basicChest-", 3, task->getTaskData().baseChestNum, 130);
    layOutChests("chests/img-seniorChest-", 6, task->getTaskData().extraChestNum, 85);
}

void PartnerTaskRewardUI::layOutChests(const char* stem, int most, int count, int apart) {
    count = std::min(count, most);
    for (int i = 0; i < most; ++i) {
        Node* chest = getChild(stem + std::to_string(i + 1));
        if (!chest) continue;
        chest->setVisible(i < count);
        chest->setX(float(apart * i - apart * (count - 1) / 2));
    }
}

void PartnerTaskRewardUI::onEnter() {
    KLWidget::onEnter();
    showSkeleton(light, feastLight, "stand");
    if (const auto* rules = qd::errandRules())
        showSkeleton(stage, int(rules->openBoxResId), rules->openBoxAction1, rules->openBoxAction2);
    dropIn(ribbon, 40, 0.2f);
}

// --- What was in them ---

void PartnerTaskGetRewardUI::initFields() {
    tap(backdrop, 1, [this] { easeHide(); });
    tap(okButton, [this] { easeHide(); });
    showSkeleton(rays, feastLight, "stand", 0.5f);
    ScrollBar::addWithin(listFrame, list);
}

void PartnerTaskGetRewardUI::initWithTaskData(const TaskGetRewardData& data) {
    title->setString(data.title);
    Column column(*list, 10);
    addErrandGains<GetExpReward>(column, "STR_GET_AVATAR_EXP_REWARD", data.avatarExp, &GetExpReward::setDataWithAvatar);
    addErrandGains<GetExpReward>(column, "STR_GET_PARTNER_EXP_REWARD", data.partnerExp,
                                 &GetExpReward::setDataWithPartner);
    addErrandGains<GetMoneyReward>(column, "STR_GET_MONEY_REWARD", data.money, &GetMoneyReward::setData);
    addErrandGains<GetItemReward>(column, "STR_GET_ITEM_REWARD", data.items, &GetItemReward::setData, 10);
    shrinkAround(*list, column.getHeight());
    column.done();
}

void PartnerTaskGetRewardUI::easeShow() {
    show();
    centre();
    setScale(1);
    runAction(backOut(scaleTo(0.2f, 2)));
    OptionManager::playEffect("sound/coin.wav");
}

void PartnerTaskGetRewardUI::easeHide() {
    if (std::exchange(closing, true)) return;
    stopAllActions();
    runAction(sequence(backIn(scaleTo(0.2f, 0.5f)), call([this] { close(); })));
}
