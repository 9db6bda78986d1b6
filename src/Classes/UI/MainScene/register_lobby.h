#pragma once

// The main scene's own parts.
void registerLobby();
