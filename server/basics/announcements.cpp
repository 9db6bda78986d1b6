// What the operator tells all players. It stands in server/announcements.json, which may change while the server runs.
#include "basics/announcements.h"

#include "frame/Feature.h"
#include "proto/notice_messages.h"

namespace server {
namespace {

struct Announced {
    static constexpr const char* kind = "announced";
    bool hasBeenHere = false;
    std::set<std::string> texts;  // since the login: a client shows each as often as it gets it
    STORED(Announced, hasBeenHere, texts)
};

Json announcements(const char* sort) { return readServerFile("announcements.json").value(sort, Json::array()); }

Json newScrollingTexts(Player& player) {
    Json texts = Json::array();
    for (const Json& text : announcements("scrolling"))
        if (player.state<Announced>().texts.insert(text.at("noticeContent").get<std::string>()).second)
            texts.push_back(with({{"beginTime", now()}, {"endTime", INT32_MAX}}, text));
    return texts;
}

// Posters greet only those who come back: a newcomer has enough to look at.
void tellAnnouncements(Player& player, Json& data) {
    const Announced before = std::exchange(player.state<Announced>(), {.hasBeenHere = true});
    data["systemNotice"] = before.hasBeenHere ? announcements("posters") : Json::array();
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
