// What starts a battle and, filled in at its end, reports it.
#pragma once

#include <string>
#include <vector>

#include "world/types.h"

namespace qd {

// The player keeps a team for each kind of battle, under these numbers.
enum FormationType : uint32_t {
    storyFormation = 1,
    raidFormation = 2,
    dailyFormation = 3,
    competitionFormation = 4,
    towerFormation = 5,
    adventureFormation = 6,
    survivalFormation = 12,
    avatarTrialFormation = 13,
    weaponTrialFormation = 14,
};

struct BattleEntranceData {
    std::string logicName;  // class name of the entrance rule
    uint32_t stageId = 0;
    uint32_t actId = 0;
    int actType = 0;  // 0 common activity, 1 competition, -1 none
    uint32_t adventureId = 0;
    Id avatarId = 0;
    uint32_t probationAvatarTmplId = 0;
    uint32_t hp = 0;  // the climbing tower's, as a fraction × 10000
    uint32_t stageGroupId = 0;
    uint32_t stageIndex = 0;
    uint32_t recommendPower = 0;
    Id instanceId = 0;
    bool isWin = false;
    bool cancel = true;
    uint32_t reviveCount = 0;
    uint32_t formationType = storyFormation;
    std::string guildId;
    uint32_t chapterId = 0;
    bool isEnd = false;
    int score = -1;
    uint32_t star = 0;
    uint32_t starMarks = 0;  // a bit for each condition that was met, by its index; the lowest for winning
    int attacked = -1;
    int combo = -1;
    std::vector<int> limit;  // monsters of the done limit kills
    std::vector<Id> partnerIds;
    uint32_t localCount = 0;
    uint32_t fightTime = 0;        // ms
    std::vector<int> monsterList;  // flee monsters killed, by their place in the stage's list
    uint32_t probationWeaponTmplId = 0;
};

}  // namespace qd
