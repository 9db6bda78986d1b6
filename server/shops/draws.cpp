// The luck draw. Its prizes stand in server/draws.json; every so many turns bring a "rare" one.
#include "Classes/Template/ShopTemplate.h"
#include "account/names.h"
#include "account/terms/trade.h"
#include "bag/bag.h"
#include "frame/dice.h"
#include "proto/shop_messages.h"
#include "shops/shops.h"

namespace server {

using namespace qd;

namespace {

// Sells turns at the draw machines, one or ten at a time, and tells the game how the player stands
// with each. The counts are kept per vendor in Machines, and isFreeTurn reads them to decide
// whether a single turn costs anything. turnMachine settles the price first, then draws the prizes
// through drawPrize, and adds them up so that a lack of room is noticed before the first item is
// given.
struct DrawPrize {
    uint32_t itemId = 0;
    int count = 1;
    int weight = 1;
    STORED(DrawPrize, itemId, count, weight)
};

// Here singles and tens count purchases, so ten turns at once raise tens by 1, while sinceRare
// counts turns of both sorts.
struct Machine {
    int singles = 0;
    int tens = 0;
    int sinceRare = 0;
    DailyCount freeTurns;
    int64_t lastFreeTurn = 0;
    STORED(Machine, singles, tens, sinceRare, freeTurns, lastFreeTurn)
};

struct Machines {
    static constexpr const char* kind = "draws";
    std::map<uint32_t, Machine> byVendor;
    STORED(Machines, byVendor)
};

// A -1 means opposite things in the two fields: no free turns at all as the interval, no daily
// limit as the count. With an interval of 3600 and a last free turn at 10000, the next is due from
// 13600 on.
bool isFreeTurn(const VendorTemplate& vendor, const Machine& machine) {
    if (vendor.dayFreeResetInterval == -1 || now() < pastMoment(machine.lastFreeTurn) + vendor.dayFreeResetInterval)
        return false;
    return vendor.dayFreeResetCount == -1 || machine.freeTurns.get() < vendor.dayFreeResetCount;
}

Json describeMachines(Player& player) {
    Json all = Json::array();
    for (const auto& [id, vendor] : *TemplateManager<VendorTemplate>::getInstance()) {
        // Looked up without inserting, so a vendor not used yet is described with zeros and gains
        // no entry.
        const Machine* used = seek(player.state<Machines>().byVendor, id);
        const Machine machine = used ? *used : Machine();
        const bool isFree = isFreeTurn(*vendor, machine);
        // Without a number for the day, the game takes a count of 0 for a free turn.
        all.push_back({{"tmplId", id},
                       {"dayAccount", vendor->dayFreeResetCount == -1 ? int64_t{!isFree} : machine.freeTurns.get()},
                       {"vendAccount", machine.singles},
                       {"tenVendAccount", machine.tens},
                       {"lastTime", pastMoment(machine.lastFreeTurn)},
                       {"canFree", isFree}});
    }
    return all;
}

Json getMachines(Turn& turn, Ask) { return {{"vendInfo", describeMachines(turn.me)}}; }
void tellMachines(Player& player, Json& data) { data["vendInfo"] = describeMachines(player); }

DrawPrize drawPrize(const VendorTemplate& vendor, Machine& machine, const Json& prizes) {
    // With a compensateCount of 10, nine turns draw from "common" and the tenth from "rare", then
    // the count starts over. At 0 the count does not move.
    const bool isRare = vendor.compensateCount > 0 && ++machine.sinceRare >= vendor.compensateCount;
    if (isRare) machine.sinceRare = 0;
    const auto list = prizes.at(isRare ? "rare" : "common").get<std::vector<DrawPrize>>();
    return existing(drawByWeight(list));
}

Json turnMachine(Turn& turn, Ask ask) {
    Player& me = turn.me;
    const auto& vendor = ask.row<VendorTemplate>("tmplId");
    const bool isTen = ask.flag("isTen");
    me.requireOpen(FunctionName::vendor);
    require(me.account.vipLevel >= vendor.needVipLevel, forPatronsOnly);
    Machine& machine = me.state<Machines>().byVendor[vendor.tmplId];
    const std::string& currency = currencyName(vendor.consumeFinanceType);
    if (!isTen && isFreeTurn(vendor, machine)) {
        machine.freeTurns.add();
        machine.lastFreeTurn = now();
    } else {
        me.pay(currency, drawPrice(vendor, isTen));
    }

    const int turns = isTen ? 10 : 1;
    // The old value is compared and then raised, so the promised item comes with the first
    // purchase of its kind.
    const bool isFirst = (isTen ? machine.tens : machine.singles)++ == 0;
    const uint32_t promised = !isFirst ? 0 : isTen ? vendor.firstTenVendItemId : vendor.firstVendItemId;
    const Json prizes = readServerFile("draws.json").at(std::to_string(vendor.tmplId));
    // Place 0 holds the vendor's own item, one for each turn. The prizes follow from place 1,
    // which is the one that a promised item replaces.
    std::vector<DrawPrize> drawn = {{vendor.vendItemId, turns}};
    for (int i = 0; i < turns; ++i) drawn.push_back(drawPrize(vendor, machine, prizes));
    if (promised != 0) drawn[1] = {promised};
    Drops all;
    for (const DrawPrize& prize : drawn) all[prize.itemId] += prize.count;
    requireRoomForChips(me, all);
    Json entries = Json::array();
    // Given prize by prize, so that the entries keep the order of the draw.
    for (const DrawPrize& prize : drawn)
        for (const Json& entry : me.giveItems({{prize.itemId, prize.count}})) entries.push_back(entry);
    turn.did(Deed::luckDrawn, turns);
    return {{"tmplId", vendor.tmplId},
            {"isTen", isTen},
            {"dropItemList", entries},
            {"finance", {{"type", vendor.consumeFinanceType}, {"count", me.money(currency)}}}};
}

}  // namespace

Feature drawsFeature() {
    return {.name = "draws",
            .operations = {tell<MessageVendorInfo>(getMachines), answer<MessageVendorBuy>(turnMachine)},
            .snapshot = tellMachines};
}

}  // namespace server
