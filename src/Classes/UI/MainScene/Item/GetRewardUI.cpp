#include "Classes/UI/MainScene/Item/GetRewardUI.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/Column.h"
#include "Classes/UI/Widget/ScrollBar.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/staging.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr float rowWidth = 370;
constexpr float gap = 20;
constexpr float easeSeconds = 0.2f;

// A heading and a row for each gain; nothing without gains.
template <class Row, class Gains>
void addSection(Column& column, Str headingKey, Gains gains, float gapAtEnd) {
    std::erase_if(gains, [](const auto& gain) { return gain.second == 0; });
    if (gains.empty()) return;
    Text* heading = Text::create(getUIString(headingKey), ResourceName::fontWQYWMH, 20);
    heading->setTextColor(Color3{42, 77, 136});
    column.add(heading, 20, gap);
    for (const auto& gain : gains) {
        Row* row = newWidget<Row>();
        row->setData(gain.first, gain.second);
        column.add(row, 40, &gain == &gains.back() ? gapAtEnd : gap);
    }
}

}  // namespace

void GetRewardUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    backdrop->setTouchEnabled(true);  // nothing behind is tapped
    ribbon->setTouchEnabled(true);    // and only what lies beside the sheet closes it
    sheet->setTouchEnabled(true);
    showSkeleton(rays, feastLight, "stand", 0.5f);
    tap(ok, 0.95f, [this] { easeHide(); });
    ScrollBar::addWithin(listFrame, list);
}

void GetRewardUI::setData(const GetRewardData& data) {
    title->setString(data.title);
    Column column(*list, 15);
    addSection<GetMoneyReward>(column, "STR_GET_MONEY_REWARD", data.moneyRewards, 0);
    addSection<GetItemReward>(column, "STR_GET_ITEM_REWARD", data.itemRewards, gap);
    shrinkAround(*list, column.getHeight());
    column.done();
}

void GetRewardUI::easeShow() {
    show();
    centre();
    setScale(1);
    const auto closeBeside = [this] { tap(backdrop, 1, [this] { easeHide(); }); };
    runAction(sequence(backOut(scaleTo(easeSeconds, 2)), call(closeBeside)));
}

void GetRewardUI::easeHide() {
    if (std::exchange(closing, true)) return;
    stopAllActions();
    runAction(sequence(backIn(scaleTo(easeSeconds, 0.5f)), call([this] { close(); })));
}

// --- Rows ---

void GetItemReward::setData(uint32_t itemTemplateId, uint16_t count) {
    slot->setItem(itemTemplateId, count);
    slot->setIsShowAmount(false);
    const auto* item = qd::getTemplate<qd::ItemTemplate>(itemTemplateId);
    text->setString(format("%s X%d", {item ? item->name : "", int{count}}));
    setContentSize({rowWidth, slot->getContentSize().height * slot->getScale()});
}

void GetItemReward::setTouchEvent(const Widget::TouchHandler& handler) {
    for (Widget* part : std::initializer_list<Widget*>{slot->getButton(), text}) {
        part->setName("itemInfo");
        part->userData = this;
        part->setTouchListener(handler);
    }
}

void GetMoneyReward::setData(uint32_t moneyTemplateId, uint64_t amount) {
    const auto* money = qd::getTemplate<qd::MoneyTemplate>(moneyTemplateId);
    if (money) SpriteFactory::getInstance()->loadTexture(icon, money->smallIcon);
    icon->setVisible(money != nullptr);
    text->setString("X" + std::to_string(amount));
    setContentSize({rowWidth, icon->getContentSize().height});
}

void GetExpReward::setDataWithAvatar(qd::GameAvatar* avatar, uint64_t exp) {
    setData(avatar, avatar ? avatar->getTemplate()->name : "", exp);
}

void GetExpReward::setDataWithPartner(qd::GamePartner* partner, uint64_t exp) {
    setData(partner, partner ? partner->getTemplate()->name : "", exp);
}

void GetExpReward::setData(void* fighter, Str name, uint64_t exp) {
    userData = fighter;
    text->setString(name + " +" + std::to_string(exp));
    setContentSize({rowWidth, icon->getContentSize().height});
}
