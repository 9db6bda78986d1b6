// What `game --stage` does when nobody holds the stick.
#pragma once

#include "app/command_line.h"
#include "app/workshop/FightReport.h"
#include "app/workshop/ManualFrames.h"
#include "app/workshop/PracticeBattle.h"

PracticeBattle::Plan planOf(const CommandLine&);

// Plays on until the battle is decided. False when it is stuck: nobody has been hurt for a minute.
bool playUntilDecided(ManualFrames&, const BattleWatch&, const std::function<bool()>& eachFrame = {});

// The same with a player's hand (ScriptedPlayer.h), noted in the report.
bool playReported(ManualFrames&, BattleWatch&, FightReport&, const std::string& player, bool withFingers = false);

// Prints how it went. False when a run got stuck or a tour failed.
bool playStageUnwatched(ManualFrames&, const CommandLine&);
