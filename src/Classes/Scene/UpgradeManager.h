#pragma once

#include <memory>

#include "engine/engine.h"
#include "net/AssetUpdater.h"

using namespace engine;

class UpgradeUI;

// The scene between the start pictures and the login: brings the game's files up to date, then loads the tables from
// them. A server that can't be reached or a package that won't come keeps nobody from playing; only a game that is too
// old as a whole stops here.
class UpgradeManager : public Layer, private AssetUpdater::Delegate {
 public:
    // The check starts at once. `resVersion` is that of the files the game came with.
    static Scene* scene(Str url, Str key, Str version, Str resVersion, Str serverSelection, int timeoutSeconds);
    ~UpgradeManager() override;

    void update(float dt) override;  // looks how the check stands
    static bool isWIFI();
    static inline Fn<> makeWorld;  // from the tables, once they are up to date

    // --- Kept for other callers ---
    std::string objectType() const { return "UpgradeManager"; }
    void reStartGame() { runNextScene(); }

 private:
    void initUpdate(AssetUpdater::Options, Str resVersion);
    void stopPolling() { unschedule("poll"); }
    void startDownloads();
    void offerToGoOn(AssetUpdater::Error);
    void runNextScene();
    void loadJsons();

    void onError(AssetUpdater::Error) override;
    void onProgress(int percent, double total, double done) override;
    void onSuccess() override;
    void onDownload(Str name, Str version, double size) override;
    void onUncompress(Str name) override;

    std::unique_ptr<AssetUpdater> updater;
    UpgradeUI* screen = nullptr;
    int ticks = 0;
    int checkRetries = 0;
    int packageRetries = 0;
    std::string packageInWork;  // its version; "" until the downloads begin
    Listeners listeners;
};
