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
void setDifficulty(GameInstance& instance, float ratio, int suppressTmplId, unsigned expectedPower, int power);
// As the activity or the chapter has it; elsewhere it stays as the data say.
void setStageDifficulty(GameInstance& instance, int stageId, uint32_t actId, int power);

// Gives hero, partners and account their experience, and notes where each stood before.
void growTeam(GameAccount& account, const StageEndReward& gain, StageEndMsg& end);
// After a trial the partners come last, and may rise to what the account's new level allows.
void growTeamInTrial(GameAccount& account, const StageEndReward& gain, StageEndMsg& end);

}  // namespace qd
