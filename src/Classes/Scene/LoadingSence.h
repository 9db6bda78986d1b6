#pragma once

#include <string>
#include <vector>

#include "Classes/Scene/NextScene.h"
#include "net/events.h"

class ProcessBar3;

namespace ev {
inline constexpr qd::Ev<int> survivalLoadingMyInfoEvent{"survivalLoadingMyInfoEvent"};  // per cent
// A match against another player has loaded; who started it opens the battle.
inline constexpr qd::Ev<BattleStart> LoadingSenceLoadingOverEvent{"LoadingSenceLoadingOverEvent"};
}  // namespace ev

// Something that a scene needs before it opens.
struct ReloadResourceTemplate {
    enum Kind { picture = 0, sheet = 1, skeleton = 4 };

    std::string path;
    int kind = picture;
    int id = 0;  // of a skeleton
    bool operator==(const ReloadResourceTemplate&) const = default;
};

// Stands between the other scenes: lets go of what the last one needed, loads what the next one needs, one thing a
// frame behind a bar, and opens it. The only way into the lobby and into a battle.
class LoadingSence : public Scene {
 public:
    static void enterMainScene(uint64_t accountId);
    // Without a direct start the battle waits for whoever listens to LoadingSenceLoadingOverEvent.
    static LoadingSence* enterInstance(unsigned stageTmplId, unsigned instanceTmplId, uint64_t gameInstanceId,
                                       uint64_t avatarId, const std::string& entranceLogic, bool directStart = true);

    LoadingSence();
    void onEnter() override;
    void update(float dt) override;

    // The picture behind the bar; a battle keeps it up until it can be seen.
    static Node* createScenery(bool fromStart);

    // What the running scene needs; each thing once.
    static const std::vector<ReloadResourceTemplate>& getReloadResources() { return reloadResources; }
    static void cleanupReloadResource();
    static bool isSkipedResource(const ReloadResourceTemplate&);  // stays loaded for ever

 private:
    void loadMainSceneConfig();
    bool loadSceneConfig(unsigned instanceTmplId);
    void loadScenes(const std::vector<int>& sceneTmplIds, StageInfo&);

    // Collecting.
    static void addReloadResource(ReloadResourceTemplate);
    static void addReloadPngSource(const std::string& path) {
        addReloadResource({path, ReloadResourceTemplate::picture});
    }
    static void addReloadPlistPngSource(const std::string& path) {
        addReloadResource({path, ReloadResourceTemplate::sheet});
    }
    static void addReloadSpineSource(int skeletonId);
    static void addResourcesOf(const SceneConfig&);
    void preLoadSpine();

    // Showing and loading.
    void readyLoadResource();
    void showTip(Vec2 top);
    void load(const ReloadResourceTemplate&);
    void updateProcess();
    void updateProgress();  // tells the opponent
    void openNextScene();
    void leaveBrokenStage();

    static inline std::vector<ReloadResourceTemplate> reloadResources;
    static inline const LoadingSence* newest = nullptr;  // only compared

    bool ready = false;  // for the next thing
    bool toMainScene = false;
    bool directStart = true;
    bool broken = false;  // the stage's file can't be read
    int loadedCount = 0;
    int totalCount = 0;
    int request = 0;  // answers to an earlier one are ignored
    float watchdog = 0;
    BattleStart battle;
    SceneConfig town;
    BitmapText* label = nullptr;
    ProcessBar3* bar = nullptr;
};
