#pragma once

#include <string>
#include <vector>

#include "proto/account_records.h"

namespace qd {

// What the game's operators tell the player: announcements that scroll across the town, each at its times, and
// notices that are shown once after the login.
class GameNoticeContainer {
 public:
    void addRevolvingLantern(const RevolvingLanternTmp& record) { revolvingLanterns.push_back(record); }
    // Adds them and brings all into the order of showing: the lower level first, then the earlier one.
    void addRevolvingLanternList(const std::vector<RevolvingLanternTmp>& records);
    // The text of the first announcement that is due, which counts as shown from now on; "" when none is.
    std::string getRevolvingLantern();

    void addSystemNotice(const SystemNoticeTmp& record) { systemNotices.push_back(record); }
    const std::vector<SystemNoticeTmp>& getSystemNotices() const { return systemNotices; }
    void clearSystemNotice() { systemNotices.clear(); }

 private:
    std::vector<RevolvingLanternTmp> revolvingLanterns;
    std::vector<SystemNoticeTmp> systemNotices;
};

}  // namespace qd
