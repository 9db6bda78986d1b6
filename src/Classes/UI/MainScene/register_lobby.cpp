#include "Classes/UI/MainScene/register_lobby.h"

#include "Classes/UI/MainScene/AccountPanel.h"

void registerLobby() { registerScreen<AccountPanel>("AccountPanel", "csd/MainScene.csb"); }
