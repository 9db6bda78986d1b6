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

struct MethodInfo {
    const char* name;
    const char* signature;
};

inline constexpr MethodInfo JniMethodTable[] = {
    {"PlatformInit", "()V"},
    {"restartApp", "()V"},
    {"destroySwitchActivity", "()V"},
    {"PlatformLogin", "()V"},
    {"PlatformRoleInfo", "(Ljava/lang/String;)V"},
    {"ISPlatformExitGame", "()Z"},
    {"PlatformExitGame", "()V"},
    {"PlatformAccountCenter", "()V"},
    {"PlatformShowWindowManager", "(Z)V"},
    {"PlatformPay", "(Ljava/lang/String;)V"},
    {"PlatformGetSDCardInfo", "()Ljava/lang/String;"},
    {"PlatformCapacitySize", "()Ljava/lang/String;"},
    {"PlatformIsWifi", "()Z"},
    {"PlatformStartPush", "(Ljava/lang/String;)V"},
};

std::string roleInfo();  // the player's role, empty without an account
std::string pushInfo();  // the notices to show while the game is closed
}  // namespace host
