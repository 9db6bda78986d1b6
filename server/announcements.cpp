/*
 * Reads the operator's texts from their file whenever they are asked for, and remembers in the
 * player's hidden data which scrolling ones were told since login.
 */
#include "announcements.h"

#include <algorithm>

#include "operations.h"

namespace {

constexpr int64_t withoutEnd = INT32_MAX;

Json announced(const char* kind) { return readServerFile("announcements.json").value(kind, Json::array()); }

}  // namespace

Json announcementsAtLogin(Player& player) {
    // Must be asked before the next line, which creates the key.
    const bool isBack = player.hidden.contains("toldTexts");
    player.hidden["toldTexts"] = Json::array();
    return {{"systemNotice", isBack ? announced("posters") : Json::array()},
            {"revolvingLantern", newScrollingTexts(player)}};
}

Json newScrollingTexts(Player& player) {
    Json& told = player.hidden["toldTexts"];
    Json texts = Json::array();
    for (Json text : announced("scrolling")) {
        if (std::ranges::count(told, text["noticeContent"])) continue;
        told.push_back(text["noticeContent"]);
        // emplace leaves a time that the file gives itself.
        text.emplace("beginTime", now());
        text.emplace("endTime", withoutEnd);
        texts.push_back(text);
    }
    return texts;
}
