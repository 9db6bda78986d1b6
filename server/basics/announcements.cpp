// What the operator tells all players. It stands in server/announcements.json, which may change while the server runs.
#include "basics/announcements.h"

#include "basics/profile.h"
#include "frame/Feature.h"
#include "proto/notice_messages.h"

namespace server {
namespace {

struct Announced {
    static constexpr const char* kind = "announced";
    bool hasBeenHere = false;
    std::set<std::string> texts;  // since the login: a client shows each as often as it gets it
    std::set<std::string> news;   // what was told once and is old now
    STORED(Announced, hasBeenHere, texts, news)
};

Json announcements(const char* sort) { return readServerFile("announcements.json").value(sort, Json::array()); }

// Whoever has redeemed a gift code doesn't hear of it again. What names a stage is news for whoever has won that, and
// is told once; after a later one it may be old.
bool isToBeTold(Player& player, const Json& announced, const char* words) {
    if (player.state<GiftCodes>().used.contains(announced.value("giftCode", ""))) return false;
    const auto stage = announced.find("afterStage");
    if (stage == announced.end()) return true;
    return player.hasWon(stage->get<uint32_t>()) && !player.hasWon(announced.value("beforeStage", 0u)) &&
           player.state<Announced>().news.insert(announced.at(words).get<std::string>()).second;
}

Json newScrollingTexts(Player& player) {
    Json texts = Json::array();
    for (const Json& text : announcements("scrolling"))
        if (isToBeTold(player, text, "noticeContent") &&
            player.state<Announced>().texts.insert(text.at("noticeContent").get<std::string>()).second)
            texts.push_back(with({{"beginTime", now()}, {"endTime", INT32_MAX}}, text));
    return texts;
}

Json posters(Player& player) {
    Json posters = Json::array();
    for (const Json& poster : announcements("posters"))
        if (isToBeTold(player, poster, "title")) posters.push_back(poster);
    return posters;
}

// Posters greet only those who come back: a newcomer has enough to look at.
void tellAnnouncements(Player& player, Json& data) {
    auto& announced = player.state<Announced>();
    announced.texts.clear();
    data["systemNotice"] = std::exchange(announced.hasBeenHere, true) ? posters(player) : Json::array();
    data["revolvingLantern"] = newScrollingTexts(player);
}

Json scrollingNotices(Turn& turn, Ask) { return {{"revolvingLantern", newScrollingTexts(turn.me)}}; }

}  // namespace

bool hasBeenInTown(Player& player) { return player.state<Announced>().hasBeenHere; }

Feature announcementsFeature() {
    return {.name = "announcements",
            .operations = {answer<qd::MessageRevolvingLantern>(scrollingNotices)},
            .snapshot = tellAnnouncements};
}

}  // namespace server
