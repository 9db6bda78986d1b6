// What players leave on a stage that they have won, for all who open its page.
#include "chat/comments.h"

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/BarrageConfig.h"
#include "account/chat/GameBarrageManager.h"
#include "frame/Feature.h"
#include "proto/chat_messages.h"

namespace server {

using namespace qd;

namespace {

constexpr int commentsKept = 30;

// What the player has won last, until there is a word about it.
struct WonLately {
    static constexpr const char* kind = "wonLately";
    int comments = 0;  // the key of those on it
    STORED(WonLately, comments)
};

// A stage has one list, on whatever page it stands. So has an activity, though each weekday has a row of its own for
// it.
std::string channelOf(int key) {
    if (key % 100 == GameBarrageManager::activity)
        if (const auto* activity = getTemplate<ActivityTemplate>(key / 100))
            return "comments/activity/" + activity->name;
    return "comments/stage/" + std::to_string(key / 100);
}

Json leaveComment(Turn& turn, Ask ask) {
    const std::string words = ask.text("words", barrageConfig()->length);
    const int color = ask.number("color", 0, 0xFFFFFF);
    require(words.find_first_not_of(' ') != std::string::npos, Refused::nonsense);
    const int key = std::exchange(turn.me.state<WonLately>().comments, 0);
    require(key != 0, Refused::notNow);
    turn.store.addLine(channelOf(key), {{"color", color}, {"word", words}}, commentsKept);
    return {{"backWords", readServerFile("comments.json").at("thanks")}};
}

// The first ones are written in a file; players' own follow, the newest at the end.
Json tellComments(Turn& turn, Ask ask) {
    const int key = ask.number("stageId", 0, INT32_MAX);
    Json words = Json::array();
    const auto& colors = barrageConfig()->colors;
    for (const Json& written : readServerFile("comments.json").value(channelOf(key), Json::array()))
        words.push_back({{"color", colors[words.size() % colors.size()].first}, {"word", written}});
    for (const Store::Line& line : turn.store.linesAfter(channelOf(key), 0, commentsKept))
        words.push_back(line.content);
    return {{"barrage", {{"curPos", 0}, {"word", words}}}};
}

}  // namespace

void letComment(Player& player, int key) { player.state<WonLately>().comments = key; }

Feature commentsFeature() {
    return {.name = "comments",
            .operations = {answer<MessageBarrageSend>(leaveComment), tell<MessageBarrageGet>(tellComments)}};
}

}  // namespace server
