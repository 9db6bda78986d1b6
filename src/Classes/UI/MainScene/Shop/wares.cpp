#include "Classes/UI/MainScene/Shop/wares.h"

#include <cctype>
#include <ctime>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/MainScene/ResourceBar/ResourceBarUI.h"
#include "Classes/UI/Widget/TipsUI.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/names.h"
#include "account/terms/trade.h"
#include "core/clock.h"
#include "engine/widgets/key_mark.h"
#include "proto/shop_messages.h"

namespace {

constexpr int secondsOfADay = 24 * 3600;

}  // namespace

std::optional<Deal> dealOf(const qd::GameGoods& goods, int64_t purchases) {
    if (!qd::isValid(goods)) return {};
    const int64_t units = qd::totalPrice(goods.amount, purchases);
    if (goods.type == qd::goodsForMoney) {
        const auto& row = *qd::getTemplate<qd::GoodsTemplate>(goods.goodsId);
        const auto* money = qd::getTemplate<qd::MoneyTemplate>(row.moneyType);
        if (!money) return {};
        return Deal{.item = qd::getTemplate<qd::ItemTemplate>(row.itemId),
                    .count = qd::totalPrice(std::max<int>(1, row.itemNum), units),
                    .money = money,
                    .price = qd::totalPrice(row.moneyValue, units)};
    }
    const auto& recipe = *qd::getTemplate<qd::RecipeTemplate>(goods.goodsId);
    if (recipe.recipeItemList.empty()) return {};
    const auto [itemId, count] = *recipe.targetItemList.begin();
    const auto [paidId, paidCount] = *recipe.recipeItemList.begin();
    const auto* paidItem = qd::getTemplate<qd::ItemTemplate>(paidId);
    if (!paidItem) return {};
    return Deal{.item = qd::getTemplate<qd::ItemTemplate>(itemId),
                .count = qd::totalPrice(count, units),
                .paidItem = paidItem,
                .price = qd::totalPrice(paidCount, units)};
}

bool Deal::isShort() const {
    if (money) return std::cmp_less(account().getFinance(uint8_t(money->tmplId)), price);
    return account().getItemStack(paidItem->tmplId) < price;
}

void Deal::showPrice(ImageView* icon, Text* text, Color4 affordable) const {
    showPicture(icon, money ? money->smallIcon : paidItem->icon);
    text->setString(std::to_string(price));
    text->setTextColor(isShort() ? Color4{184, 0, 0, 255} : affordable);
}

void Deal::showOwned(Text* text) const {
    const int64_t owned =
        money ? int64_t(account().getFinance(uint8_t(money->tmplId))) : account().getItemStack(paidItem->tmplId);
    text->setString(format(getUIString("UI_SHOP_PAID_WITH"), {money ? money->name : paidItem->name, owned}));
}

bool Deal::takesGems() const { return money && money->typeName == qd::FinanceName::superMoney; }

void Deal::markWayOut(Node& button) const {
    KeyMark::put(button, takesGems() ? std::vector<int>{keyBack, '\r'} : std::vector<int>{keyBack});
}

Pay checkMoney(const qd::MoneyTemplate& money, int64_t price, Str hintKey) {
    if (std::cmp_greater_equal(account().getFinance(uint8_t(money.tmplId)), price)) return Pay::enough;
    const bool isGold = money.typeName == qd::FinanceName::gold;
    if (isGold || money.typeName == qd::FinanceName::superMoney) {
        raise(isGold ? ev::enterBuyGoldPage : ev::SuperMoneyNotEnough);
        return Pay::offered;
    }
    SystemMessageUI::showText(format(getUIString(hintKey), {inSentence(money.name)}));
    return Pay::told;
}

std::string inSentence(std::string name) {
    if (!name.empty()) name[0] = char(std::tolower(static_cast<unsigned char>(name[0])));
    return name;
}

void offerRestock(const qd::ShopTemplate& trader, int boughtToday, Fn<> restock) {
    if (qd::valueAtOrBelow(trader.refreshDict, boughtToday + 1) == 0) return;
    offerRestock(qd::restockPrice(trader, boughtToday + 1), "SHOP_REFRESH_TXT2", std::move(restock));
}

void offerRestock(const qd::GoodsTemplate* goods, Str questionKey, Fn<> restock) {
    const auto* money = goods ? qd::getTemplate<qd::MoneyTemplate>(goods->moneyType) : nullptr;
    if (!money) return SystemMessageUI::showText(getUIString("SHOP_REFRESH_TXT5"));
    const auto pay = [money, price = goods->moneyValue, restock] {
        if (checkMoney(*money, price, "STR_FINANCE_REFRESH_NO_ENOUGH") == Pay::enough) restock();
    };
    PromptUI::showWithCallback(format(getUIString(questionKey), {goods->moneyValue, inSentence(money->name)}),
                               getUIString("OK"), getUIString("CANCEL"), pay, {});
}

NextTime nextTimeOfDay(const std::vector<std::string>& times) {
    const time_t moment = qd::serverSeconds();
    tm local{};
    localtime_r(&moment, &local);
    const int now = local.tm_hour * 3600 + local.tm_min * 60 + local.tm_sec;
    for (const std::string& time : times)
        if (const int second = int(qd::TimeFormatToSecond(time)); second > now) return {second, second - now, false};
    const int first = int(qd::TimeFormatToSecond(times.front()));
    return {first, first - now + secondsOfADay, true};
}

void scheduleOnce(Node* node, Str key, float seconds, Fn<> act) {
    node->unschedule(key);
    node->schedule(key, [act](float) { act(); }, {.interval = seconds, .calls = 1});
}

void describeItem(const qd::ItemTemplate& item, Text* description, Node* background) {
    constexpr int chipShowType = 2, linesTag = 300;
    constexpr float margin = 20;
    Node* sheet = description->getParent();
    if (Node* last = sheet->getChildByTag(linesTag)) last->removeFromParent();
    const bool isChip = item.showType == chipShowType;
    description->setString(item.description);
    description->setVisible(!isChip);
    float depth = isChip ? 0 : description->getContentSize().height;
    if (isChip) {
        Node* lines = make<Node>();
        lines->setPosition(description->getPosition());
        sheet->addChild(lines, 3, linesTag);
        const auto addLine = [&](Str words) {
            Text* line = Text::create(words, "", 20, background->getContentSize().width - margin);
            line->copyStyle(description);
            line->setAnchorPoint({0, 1});
            line->setPosition(0, -depth);
            lines->addChild(line);
            depth += line->getContentSize().height;
            return line;
        };
        for (const auto& [value, name] : TipsUI::chipProperties(item.tmplId)) {
            if (value.empty())
                addLine(name)->setTextColor({22, 94, 6, 255});
            else
                addLine(value + " " + name);
        }
    }
    const Size size = background->getContentSize();
    background->setContentSize({size.width, std::max(size.height, depth + margin)});
}

void pressCell(Node* cell, Widget* area, Fn<> act) {
    area->setSwallowTouches(false);
    area->setTouchListener([cell, act](Widget* touched, TouchType type) {
        if (type == TouchType::moved) return;
        cell->stopAllActions();
        cell->runAction(scaleTo(0.2f, type == TouchType::began ? 0.9f : 1));
        if (type == TouchType::ended && touched->touch.stays()) act();
    });
}

void showCurrencies(const std::vector<uint32_t>& moneyIds) {
    auto* bar = dynamic_cast<ResourceBarUI*>(MainSceneUIManager::getInstance()->getResourceBar());
    if (bar) moneyIds.empty() ? bar->showNormalPanel() : bar->showSpecialPanel(moneyIds);
}
