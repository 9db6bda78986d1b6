// Gifts for coming back and for paying: the watch book that is signed every day, the funds, and the first recharge.
#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "account/names.h"
#include "bag/bag.h"
#include "frame/Feature.h"
#include "modes/prizes.h"
#include "proto/bonus_messages.h"
#include "proto/task_messages.h"
#include "shops/shops.h"

namespace server {

using namespace qd;

namespace {

// --- Signing in ---

struct WatchBook {
    static constexpr const char* kind = "watch book";
    enum Status { unsignedToday, waitsForPatron, done };

    unsigned calendar = 0;
    unsigned count = 0;   // days signed
    int64_t time = 0;     // of the last one
    bool isHalf = false;  // its second part waits for a higher VIP level
    STORED(WatchBook, calendar, count, time, isHalf)

    Status status() const {
        if (isPast(dayOf(time))) return unsignedToday;
        return isHalf ? waitsForPatron : done;
    }
};

const SignInTemplate& calendarOfToday() {
    for (const auto& [id, calendar] : *TemplateManager<SignInTemplate>::getInstance())
        if (int64_t(calendar->startTime) <= now() && now() < int64_t(calendar->endTime)) return *calendar;
    throw Refused{Refused::notNow};
}

// A book that is full, or another period's, gives way to a new one.
WatchBook& openBook(Player& player, const SignInTemplate& calendar) {
    WatchBook& book = player.state<WatchBook>();
    const bool isFull = book.count >= calendar.rewardList.size() && book.status() == WatchBook::unsignedToday;
    if (isFull || book.calendar != calendar.tmplId) book = {.calendar = calendar.tmplId, .time = book.time};
    return book;
}

Json describe(const WatchBook& book) {
    return {{"count", book.count}, {"time", book.time}, {"status", int(book.status())}};
}

Json tellBook(Turn& turn, Ask) {
    const SignInTemplate& calendar = calendarOfToday();
    return {{"tmplId", calendar.tmplId}, {"dailySign", describe(openBook(turn.me, calendar))}};
}

Json giveStamp(Player& me, const SignInReward& stamp, int parts) {
    Reward reward;
    if (stamp.itemId)
        reward.items[stamp.itemId] = stamp.itemCount * parts;
    else
        reward.money[currencyName(stamp.financeType)] = stamp.financeCount * parts;
    requireRoomForChips(me, reward.items);
    return givePrize(me, reward);
}

// Some days pay twice from a VIP level on. Whoever reaches it later that day comes back for the second part.
Json signBook(Turn& turn, Ask) {
    turn.me.requireOpen(FunctionName::signIn);
    const SignInTemplate& calendar = calendarOfToday();
    WatchBook& book = openBook(turn.me, calendar);
    const WatchBook::Status before = book.status();
    require(before != WatchBook::done, Refused::notNow);
    if (before == WatchBook::unsignedToday) ++book.count;
    const SignInReward& stamp = existing(seek(calendar.rewardList, book.count));
    const bool isPatron = turn.me.account.vipLevel >= stamp.vipLevel;
    require(isPatron || before == WatchBook::unsignedToday, forPatronsOnly);
    const bool isDouble = stamp.vipLevel > 0 && isPatron && before == WatchBook::unsignedToday;
    book.isHalf = !isPatron;
    if (before == WatchBook::unsignedToday) {
        book.time = now();
        turn.did(Deed::signedIn);
    }
    return with(giveStamp(turn.me, stamp, isDouble ? 2 : 1), {{"dailySign", describe(book)}});
}

// --- Funds ---

struct Funds {
    static constexpr const char* kind = "funds";
    std::map<unsigned, std::set<unsigned>> collected;  // by fund that is bought
    STORED(Funds, collected)
};

Json describe(Player& player, const InvestConfigTemplate& fund) {
    const auto* collected = seek(player.state<Funds>().collected, fund.tmplId);
    Json prizes = Json::array();
    for (const unsigned id : fund.prizeList)
        if (const auto* prize = getTemplate<InvestPrizeTemplate>(id))
            prizes.push_back({{"prizeTmplId", id},
                              {"isWin", collected && player.account.level >= prize->level},
                              {"isReward", collected && collected->contains(id)}});
    return {{"investTmplId", fund.tmplId}, {"isOpen", collected != nullptr}, {"prizeInfo", prizes}};
}

Json tellFund(Turn& turn, Ask ask) {
    return {{"investInfo", Json::array({describe(turn.me, ask.row<InvestConfigTemplate>("investTmplId"))})}};
}

Json buyFund(Turn& turn, Ask ask) {
    const auto& fund = ask.row<InvestConfigTemplate>("investTmplId");
    const auto& price = existing(getTemplate<GoodsTemplate>(fund.goodsId));
    require(turn.me.account.vipLevel >= fund.limitVipLevel, forPatronsOnly);
    require(turn.me.state<Funds>().collected.try_emplace(fund.tmplId).second, Refused::notNow);
    turn.me.pay(currencyName(price.moneyType), price.moneyValue);
    return {{"investTmplId", fund.tmplId}};
}

Json payOut(Turn& turn, Ask ask) {
    const auto& fund = ask.row<InvestConfigTemplate>("investTmplId");
    const auto& prize = ask.row<InvestPrizeTemplate>("prizeTmplId");
    auto* collected = seek(turn.me.state<Funds>().collected, fund.tmplId);
    require(collected && std::ranges::count(fund.prizeList, prize.tmplId), Refused::notNow);
    require(turn.me.account.level >= prize.level, Refused::levelTooLow);
    require(collected->insert(prize.tmplId).second, Refused::notNow);
    Reward reward;
    for (const auto& [type, count] : prize.financeList) reward.money[currencyName(type)] += count;
    for (const auto& [itemId, count] : prize.itemList) reward.items[itemId] += count;
    requireRoomForChips(turn.me, reward.items);
    const Json given = givePrize(turn.me, reward);
    return {{"prizedInfo",
             {{"investTmplId", fund.tmplId},
              {"prizeTmplId", prize.tmplId},
              {"financeList", given["finance"]},
              {"itemList", given["item"]}}}};
}

// --- The first recharge ---

struct FirstPayment {
    static constexpr const char* kind = "first payment";
    int status = 0;  // 1: the gift waits, 2: collected
    STORED(FirstPayment, status)
};

const FirstPayTemplate& firstPayment() {
    return existing(getTemplate<FirstPayTemplate>(ServerConfigTemplate::getInstance()->firstPayRewardId));
}

void noticePayment(Player& player, const Done& done) {
    if (done.deed != Deed::gemsBought || done.amount < firstPayment().minPay) return;
    int& status = player.state<FirstPayment>().status;
    status = std::max(status, 1);
}

Json giveFirstPaymentsGift(Turn& turn, Ask) {
    int& status = turn.me.state<FirstPayment>().status;
    require(status == 1, Refused::notNow);
    status = 2;
    Reward reward;
    addPrize(reward, firstPayment().rewardTmplId);
    requireRoomForChips(turn.me, reward.items);
    const Json given = turn.me.give(reward);
    return {{"reward", {{"item", given["items"]}, {"finance", given["finance"]}, {"superMoney", given["superMoney"]}}}};
}

void tellBonuses(Player& player, Json& data) {
    data["dailySignTip"] = int(player.state<WatchBook>().status());
    data["account"]["firstPayStatus"] = player.state<FirstPayment>().status;
    for (const auto& [id, fund] : *TemplateManager<InvestConfigTemplate>::getInstance())
        data["investInfo"].push_back(describe(player, *fund));
}

}  // namespace

Feature bonusesFeature() {
    return {.name = "bonuses",
            .operations =
                {
                    tell<MessageSignInInfo>(tellBook),
                    answer<MessageSignInRewardInfo>(signBook),
                    answer<MessageFirstPayReward>(giveFirstPaymentsGift),
                    answer<MessageBuyFund>(buyFund),
                    tell<MessageFundRewardInfo>(tellFund),
                    answer<MessageFundGetReward>(payOut),
                },
            .snapshot = tellBonuses,
            .onDeed = noticePayment};
}

}  // namespace server
