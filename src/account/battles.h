// What the replies of all kinds of battle share.
#pragma once

#include "account/StageEndMsg.h"
#include "world/instance/GameInstance.h"

namespace qd {

class GameAccount;
class GameStage;
class ServerMessage;

// Makes the run that the server has allowed, for the current hero. Null when one is running already, or when it can't
// begin: then the screen that waits for it hears of it as of any request that failed.
GameInstance* beginBattle(ServerMessage& reply, GameStage* stage, int stageLevel, int monsterDictLevel,
                          const std::vector<LimitKill>& limitKills = {});

// What a place makes of its creatures, beside their level.
struct Difficulty {
    float ratio = 1;
    int suppressTmplId = 0;
    unsigned expectedPower = 0;  // 0: nothing is advised
};
// As the activity or the chapter has it. After midnight power is only advised.
Difficulty difficultyOf(int stageId, uint32_t actId);
void setDifficulty(GameInstance& instance, const Difficulty&, int power);

// Gives hero, partners and account their experience, and notes where each stood before.
void growTeam(GameAccount& account, const StageEndReward& gain, StageEndMsg& end);
// After a trial the partners come last, and may rise to what the account's new level allows.
void growTeamInTrial(GameAccount& account, const StageEndReward& gain, StageEndMsg& end);

}  // namespace qd
