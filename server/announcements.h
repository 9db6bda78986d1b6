// What the operator tells all players. It stands in server/announcements.json, which may change while the server runs.
#pragma once

#include "Player.h"

// The keys that a login snapshot has for them. Posters greet only those who come back: a newcomer has enough to look
// at.
Json announcementsAtLogin(Player& player);

// The scrolling texts that the player hasn't been told since the login: a client shows each as often as it gets it.
Json newScrollingTexts(Player& player);
