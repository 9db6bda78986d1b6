// How a battle begins and ends. The scene and its stand-in without a screen both call these.
#pragma once

#include <string>

#include "world/instance/BattleEntranceData.h"

namespace qd {

class BattleEntranceLogic;
class GameAvatar;
class GameInstance;
class GamePartner;
class GameStage;
class GameInstanceStarEvaluation;

inline constexpr float avatarEntryX = -200;  // it walks in from beside the screen

void placeAvatar(GameAvatar&, const GameInstance&, float x);
GamePosition partnerEntry(GameAvatar& leader);
void readyPartner(GamePartner&, const GameAvatar& leader);

const BattleEntranceLogic& kindOfBattle();  // of the one that began last
GameStage* stageOf(const GameInstance&);    // the account's
GameStage* foughtStage();                   // of the battle that began last; null when the account doesn't know it
int costOfStage(const GameStage&, bool won);
bool isLeftToday(GameStage&, bool won);
// The key of a text that says what the player lacks for another run right after this one; null: nothing.
const char* lackForAnother(const GameStage&, bool won);

int starsOfWin(const GameInstance&);  // one for winning, and one for each condition; all where the stage has none
std::string figuresOf(const GameInstanceStarEvaluation&);  // how far it is; empty once decided, or if it isn't counted

// The run is decided: the winners can't be hurt any more, and the game mode takes over.
void concludeStage(GameInstance&);
void reportStageEnd(const std::string& entranceLogic, const BattleEntranceData& end);
// Adds what the run itself knows: stars, limited kills and caught purses. False when the run is gone already.
bool addStageResult(BattleEntranceData& end);
void leaveStage(GameInstance&);  // takes the run apart and forgets its files

}  // namespace qd
