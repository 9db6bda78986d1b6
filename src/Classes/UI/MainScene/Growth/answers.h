// What the player is told when an upgrade can't be had, and where the missing things are.
#pragma once

#include "Classes/UI/KLWidget.h"

void showHint(Str key);
void offerGoldFor(int64_t gold);  // only tells, when no more can be bought today
bool canBuyGoldToday();
void showItemDetails(uint32_t itemId, int needed);

// Asks the server to make a fighter or a weapon of so many pieces.
void usePieces(uint32_t itemId, int count);
