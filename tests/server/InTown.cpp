#include "InTown.h"

#include <unistd.h>

#include <filesystem>

#include "Classes/Template/loaders.h"
#include "base/files.h"
#include "base/log.h"

namespace server {
namespace {

int64_t wednesdayMorning() {
    tm local{.tm_hour = 9, .tm_mday = 6, .tm_mon = 0, .tm_year = 2027 - 1900, .tm_isdst = -1};
    return int64_t(mktime(&local)) * 1000;
}

void fillInIds(Json& value, Player& player, const std::string& other) {
    if (value.is_structured())
        for (Json& inner : value) fillInIds(inner, player, other);
    if (!value.is_string()) return;
    if (value == "$hero") value = player.currentHero().gId;
    if (value == "$partner") value = player.fightingPartners().at(0)->gId;
    if (value == "$weapon") value = player.currentHero().specialWeaponId;
    if (value == "$other") value = other;
    for (const auto& [gId, item] : player.bag().items)
        if (value == "$" + std::to_string(item.itemId)) value = gId;
}

}  // namespace

InTown::InTown() : folder(testing::TempDir() + "town" + std::to_string(getpid())), clock(wednesdayMorning()) {
    base::Files::get().setSearchPaths({SOURCE_DIR "/content"});
    [[maybe_unused]] static const bool isLoaded = (loadAllTemplates(), loadTexts(), true);
    base::Clock::set(&clock);
    town.emplace(folder, "server/veteran.json");
    me = town->addPlayer("Mara");
    other = town->addPlayer("Corin");
}

InTown::~InTown() {
    town.reset();
    base::Clock::set(nullptr);
    std::filesystem::remove_all(folder);
}

Json InTown::request(const std::string& accountId, int op, const std::string& keys) {
    Json all = with(Json::parse(keys), {{"op", op}});
    town->act(accountId, [&](Turn& turn) { fillInIds(all, turn.me, accountId == me ? other : me); });
    return all;
}

Json InTown::askAs(const std::string& accountId, int op, const std::string& keys) {
    const Json reply = town->answer(accountId, request(accountId, op, keys));
    if (accountId == me && op != 202) heard.push_back(reply);
    return reply;
}

Json InTown::ask(int op, const std::string& keys) { return askAs(me, op, keys); }

int64_t InTown::money(const char* currency) {
    int64_t amount = 0;
    act([&](Turn& turn) { amount = turn.me.money(currency); });
    return amount;
}

int InTown::count(uint32_t itemId) {
    int held = 0;
    act([&](Turn& turn) { held = turn.me.count(itemId); });
    return held;
}

int InTown::win(int stageId) {
    if (const int refused = refusal(204, Json{{"stageId", stageId}}.dump())) return refused;
    return refusal(210, Json{{"stageId", stageId}, {"isWin", true}, {"star", 3}}.dump());
}

std::string InTown::stored() {
    std::string text;
    town->transact([&](Store& store) { text = store.dump(); });
    return text;
}

}  // namespace server
