// How a battle begins and ends. The scene and its stand-in without a screen both call these.
#pragma once

#include <string>

#include "world/instance/BattleEntranceData.h"

namespace qd {

class GameAvatar;
class GameInstance;
class GamePartner;
class GameStage;

inline constexpr float avatarEntryX = -200;  // it walks in from beside the screen

void placeAvatar(GameAvatar&, const GameInstance&, float x);
GamePosition partnerEntry(GameAvatar& leader);
void readyPartner(GamePartner&, const GameAvatar& leader);

bool isGuildRaid();
GameStage* stageOf(const GameInstance&);  // the account's

// The run is decided: the winners can't be hurt any more, and the game mode takes over.
void concludeStage(GameInstance&);
void reportStageEnd(const std::string& entranceLogic, const BattleEntranceData& end);
// Adds what the run itself knows: stars, limited kills and caught purses. False when the run is gone already.
bool addStageResult(BattleEntranceData& end);
void leaveStage(GameInstance&);  // takes the run apart and forgets its files

}  // namespace qd
