// What the traders' and the mall's screens have in common: prices, restocking, and describing an item.
#pragma once

#include <optional>

#include "Classes/UI/KLWidget.h"

namespace qd {
struct GameGoods;
struct GoodsTemplate;
struct ItemTemplate;
struct MoneyTemplate;
struct ShopTemplate;
}  // namespace qd

// What goods give and ask. They are paid with money or with an item.
struct Deal {
    const qd::ItemTemplate* item = nullptr;
    int64_t count = 0;
    const qd::MoneyTemplate* money = nullptr;
    const qd::ItemTemplate* paidItem = nullptr;
    int64_t price = 0;

    bool isShort() const;
    void showPrice(ImageView* icon, Text*, Color4 affordable = {76, 76, 76, 255}) const;  // red when it is short
    void showOwned(Text*) const;  // how much one has of what it asks, for what the bar at the top doesn't show
    bool takesGems() const;
    void markWayOut(Node& button) const;  // where gems are asked, the keys begin there
};
std::optional<Deal> dealOf(const qd::GameGoods&, int64_t purchases = 1);  // nothing when the tables lack something

enum class Pay {
    enough,
    offered,  // gold or gems are short, and more were offered
    told,     // another currency is short, and the hint with that key was shown
};
Pay checkMoney(const qd::MoneyTemplate&, int64_t price, Str hintKey = "STR_FINANCE_NO_ENOUGH");

std::string inSentence(std::string name);  // a currency's, without its capital

// Asks whether to pay for the trader's next restock, or another. Without goods there is none today.
void offerRestock(const qd::ShopTemplate&, int boughtToday, Fn<> restock);
void offerRestock(const qd::GoodsTemplate*, Str questionKey, Fn<> restock);

struct NextTime {
    int secondOfDay = 0;
    int delay = 0;  // seconds from now
    bool isTomorrow = false;
};
NextTime nextTimeOfDay(const std::vector<std::string>& times);  // ascending, and at least one
void scheduleOnce(Node*, Str key, float seconds, Fn<> act);

// The item's description; of a chip, lines with what it may have instead. The background grows to fit.
void describeItem(const qd::ItemTemplate&, Text* description, Node* background);

// A cell gives way under a finger. It acts when that lifts, unless it has swept the shelf.
void pressCell(Node* cell, Widget* area, Fn<> act);
void showCurrencies(const std::vector<uint32_t>& moneyIds);  // in the bar at the top; none: the usual ones
