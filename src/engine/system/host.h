#pragma once

#include "base/object.h"

namespace engine {

using namespace base;

// What the surrounding system offers the game, as methods with a fixed index from 0 to 13.
// The default host has none of them.
struct HostActivity : Interface {
    static HostActivity& get();
    static void set(HostActivity*);  // null: the default again

    virtual bool has(int method) { return false; }
    virtual void call(int method) {}
    virtual void callText(int method, Str text) {}
    virtual void callFlag(int method, bool flag) {}
    virtual bool askFlag(int method) { return false; }
    virtual std::string askText(int method) { return ""; }

    // The host calls these, through runOnMainThread.
    std::function<void(int code, Str uid, Str token, Str channelId, Str gameId, Str message)> loginCB;
    std::function<void(Str model, Str manufacturer, Str systemVersion, Str machineId)> getPhoneInfoCB;
    Fn<> onRestartGame;
    Fn<int /*code*/> payCB;
};

}  // namespace engine
