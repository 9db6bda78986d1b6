// What the town asks when a player arrives, and again and again.
#include "announcements.h"
#include "operations.h"

namespace {

Json finishedTasks(Player&, const Json&) { return {{"1", false}, {"2", false}, {"3", false}}; }

Json newMails(Player&, const Json&) { return {{"mails", Json::array()}}; }

Json chatMessages(Player&, const Json&) {
    return {{"messages", {{"sysCount", 0}, {"1", Json::array()}, {"2", Json::array()}, {"3", Json::array()}}}};
}

Json scrollingNotices(Player& player, const Json&) { return {{"revolvingLantern", newScrollingTexts(player)}}; }

Json limitedActivities(Player&, const Json&) {
    return {{"openList", Json::array()}, {"limitList", Json::array()}, {"deleteList", Json::array()}};
}

Json bulletComments(Player&, const Json&) { return {{"barrage", {{"curPos", 0}, {"word", Json::array()}}}}; }

Json collectPower(Player&, const Json&) { return {{"collectPower", 0}}; }

Json saveGuideStep(Player& player, const Json& ask) {
    Json* block = player.seek("guide", "tmplId", ask["tmplId"]);
    if (!block) {
        player.data["guide"].push_back({{"tmplId", ask["tmplId"]}});
        block = &player.data["guide"].back();
    }
    for (const char* key : {"step", "index", "isComplete"}) (*block)[key] = ask[key];
    return {{"tmplId", ask["tmplId"]}, {"step", ask["step"]}};
}

}  // namespace

Operations lobbyOperations() {
    return {
        {243, saveGuideStep}, {245, newMails},        {254, finishedTasks},     {311, limitedActivities},
        {337, collectPower},  {2027, bulletComments}, {2045, scrollingNotices}, {7002, chatMessages},
    };
}
