#pragma once

#include <string>

// The host's methods by their index.
namespace host {
enum Method {
    PlatformInit,
    restartApp,
    destroySwitchActivity,
    PlatformLogin,
    PlatformRoleInfo,
    ISPlatformExitGame,
    PlatformExitGame,
    PlatformAccountCenter,
    PlatformShowWindowManager,
    PlatformPay,
    PlatformGetSDCardInfo,
    PlatformCapacitySize,
    PlatformIsWifi,
    PlatformStartPush,
};

std::string roleInfo();  // the player's role, empty without an account
std::string pushInfo();  // the notices to show while the game is closed
}  // namespace host
