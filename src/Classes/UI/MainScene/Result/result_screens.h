// The screens that end a battle, in their order: the account's new level, the hero's, then the win; or the loss.
#pragma once

#include "Classes/UI/Screen.h"

namespace qd {
struct StageEndMsg;
}

// Each puts the first of its screens that applies on the battle's HUD; that one goes on when it is tapped.
void showStageResult(Node& hud, const qd::StageEndMsg&);  // with the cards of won weapons above
void showAfterAccountLevel(Node& hud, const qd::StageEndMsg&);
void showWin(Node& hud, const qd::StageEndMsg&);
void showLoss(Node& hud);
