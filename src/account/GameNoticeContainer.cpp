#include "account/GameNoticeContainer.h"

#include <algorithm>
#include <tuple>

#include "core/clock.h"

namespace qd {
namespace {

bool sortRevolvingLantern(const RevolvingLanternTmp& a, const RevolvingLanternTmp& b) {
    return std::tie(a.noticeLevel, a.beginTime) < std::tie(b.noticeLevel, b.beginTime);
}

}  // namespace

void GameNoticeContainer::addRevolvingLanternList(const std::vector<RevolvingLanternTmp>& records) {
    if (records.empty()) return;
    for (const RevolvingLanternTmp& record : records) addRevolvingLantern(record);
    std::ranges::stable_sort(revolvingLanterns, sortRevolvingLantern);
}

std::string GameNoticeContainer::getRevolvingLantern() {
    const uint64_t now = serverSeconds();
    const auto isOver = [now](const auto& notice) { return notice.endTime < now || notice.noticeAccount == 0; };
    const auto isDue = [now](const auto& notice) { return notice.beginTime <= now; };

    std::erase_if(revolvingLanterns, isOver);
    const auto due = std::ranges::find_if(revolvingLanterns, isDue);
    if (due == revolvingLanterns.end()) return "";
    if (due->noticeAccount > 0) --due->noticeAccount;
    due->beginTime = now + due->noticeInterval;
    return due->noticeContent;
}

}  // namespace qd
