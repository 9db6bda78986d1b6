// The snapshot that a game begins with.
#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "account/names.h"
#include "frame/Feature.h"
#include "proto/MessageGameInit.h"

namespace server {

using namespace qd;

namespace {

Json accountRecord(Player& player) {
    Json finance = Json::array();
    for (const auto& [id, money] : *TemplateManager<MoneyTemplate>::getInstance())
        if (const int64_t amount = player.money(money->typeName); amount && money->typeName != FinanceName::superMoney)
            finance.push_back({{"type", id}, {"value", amount}});
    Json record = player.account;
    for (const char* unsaid : {"money", "recovery", "monthCards", "isTownsfolk"}) record.erase(unsaid);
    return with(record, {{"status", 1}, {"superMoney", player.money(FinanceName::superMoney)}, {"finance", finance}});
}

void tellBelongings(Player& player, Json& data) {
    data["account"] = accountRecord(player);
    data["faceNow"] = player.account.faceNow;
    data["avatars"] = listOf(player.team().heroes);
    data["partners"] = listOf(player.team().partners);
    data["weapons"] = listOf(player.team().weapons);
    data["items"] = player.bag();
    data["openServerTime"] = player.turn.foundingTime();
    data["sysTime"] = now();
}

Json sendSnapshot(Turn& turn, Ask) {
    Account& account = turn.me.account;
    account.upNameTime = pastMoment(account.upNameTime);
    turn.me.addVipPoints(0);  // a level may need fewer than it did
    if (turn.me.tally(Deed::loggedIn).today.get() == 0) turn.did(Deed::loggedIn);
    Json data = Json::object();
    for (const Feature& feature : features())
        if (feature.snapshot) feature.snapshot(turn.me, data);
    return {{"data", std::move(data)}};
}

}  // namespace

Feature loginFeature() {
    return {.name = "login", .operations = {tell<MessageGameInit>(sendSnapshot)}, .snapshot = tellBelongings};
}

}  // namespace server
