/*
 * Loads what the next scene needs, one resource after another, behind a progress bar, and then
 * opens that scene. Each way in frees the resources of the previous list, collects a new one and
 * draws the picture. Once the scene is entered, update requests the next resource whenever ready
 * is set, and updateProcess counts it and sets ready again. The resource list is shared by all
 * loading scenes, so only the newest may work on it.
 */
#include "Classes/Scene/LoadingSence.h"

#include <algorithm>

#include "Classes/Template/Row.h"
#include "Classes/Template/SceneTemplate.h"
#include "Classes/Template/UITipsTemplate.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/ProcessBar3.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "account/GameAccount.h"
#include "account/survival/AccountSurvival.h"
#include "core/random.h"
#include "net/NetHandler.h"
#include "net/SocketManager.h"
#include "world/GameWorld.h"

namespace {

constexpr const char* townFile = "scene/json/map_main_scene.json";
constexpr float watchdogSeconds = 2;
constexpr float secondsBetweenReports = 2;
constexpr int runnerSkeleton = 109708;
constexpr float barWidth = 720;
constexpr float belowMiddle = 25;
constexpr unsigned loadingTips = 1;

const ProcessBar3::Pictures track{"loadingBar01/loadingBar01BGLeft.png", "loadingBar01/loadingBar01BGMiddle.png",
                                  "loadingBar01/loadingBar01BGRight.png"};
const ProcessBar3::Pictures filling{"loadingBar01/loadingBar01Left.png", "loadingBar01/loadingBar01Middle.png",
                                    "loadingBar01/loadingBar01Right.png"};

// Never released: throwing weapons show it in every scene.
const ReloadResourceTemplate keptSkeleton{"", ReloadResourceTemplate::skeleton, 1001};

// Sends nothing unless a survival challenge is on.
void reportToOpponent(int percent) {
    const auto* challenge = account().survival().getChallenge();
    if (challenge) net().survivalLoadingInfo(percent, challenge->matchId);
}

// Swaps the last three letters, so the picture needs a three-letter extension:
// "ui/fight/fight.png" becomes "ui/fight/fight.plist".
std::string sheetOf(const std::string& picture) { return picture.substr(0, picture.size() - 3) + "plist"; }

}  // namespace

// --- Ways in ---

LoadingSence::LoadingSence() { newest = this; }

void LoadingSence::enterMainScene(uint64_t accountId) {
    Audio::get().stopMusic();
    log("account %llu enters the lobby", static_cast<unsigned long long>(accountId));
    auto* loading = make<LoadingSence>();
    loading->toMainScene = true;
    loading->loadMainSceneConfig();
    Director::get().replaceScene(loading);
}

LoadingSence* LoadingSence::enterInstance(unsigned stageTmplId, unsigned instanceTmplId, uint64_t gameInstanceId,
                                          uint64_t avatarId, const std::string& entranceLogic, bool directStart) {
    Audio::get().stopMusic();
    auto* loading = make<LoadingSence>();
    loading->directStart = directStart;
    loading->battle = {nullptr, gameInstanceId, avatarId, stageTmplId, entranceLogic};
    // A stage that can't be read still gets its loading scene; openNextScene then leads back to
    // the lobby.
    loading->broken = !loading->loadSceneConfig(instanceTmplId);
    Director::get().replaceScene(loading);
    return loading;
}

// --- What the next scene needs ---

void LoadingSence::loadMainSceneConfig() {
    // Must come first: it empties the shared list, and would throw away whatever had been added
    // before it.
    cleanupReloadResource();
    std::string music;
    if (!town.readTown(townFile, music)) return;
    addResourcesOf(town);
    if (!music.empty()) Audio::get().preloadMusic(music);
    readyLoadResource();
}

bool LoadingSence::loadSceneConfig(unsigned instanceTmplId) {
    cleanupReloadResource();
    addReloadPlistPngSource("ui/fight/fight.png");
    addReloadPngSource(ResourceName::pictureBloodOnFloor);
    addReloadPngSource(ResourceName::pictureBloodInAir);
    preLoadSpine();

    qd::DataFile file("template/tpl_instance/" + std::to_string(instanceTmplId) + ".json");
    if (!file.isParsed() || !file.root().IsObject()) return false;
    auto stage = std::make_shared<StageInfo>();
    qd::Row row(file.object(), file);
    row.text("map", stage->map);
    row.text("name", stage->name);
    row.text("BGM", stage->music);
    row.text("battleBGM", stage->battleMusic);
    row.integer("tmplId", stage->tmplId);
    row.integer("touchHurtSpellId", stage->touchHurtSpellId);
    row.flag("touchHurt", stage->touchHurt);
    row.flag("autoRun", stage->autoRun);
    // The start point counts only if both coordinates are given.
    if (row.has("startPointX") && row.has("startPointY")) {
        row.number("startPointX", stage->startPoint.x);
        row.number("startPointY", stage->startPoint.y);
    }
    std::vector<int> scenes;
    row.plain("scenes", scenes);
    loadScenes(scenes, *stage);

    // Has to precede the move below, which leaves stage empty.
    if (!stage->music.empty()) Audio::get().preloadMusic(stage->music);
    battle.stage = std::move(stage);
    readyLoadResource();
    return true;
}

void LoadingSence::addReloadResource(ReloadResourceTemplate resource) {
    // Each resource is listed once, however many layers use it, so the total shown counts no
    // duplicates.
    if (std::ranges::find(reloadResources, resource) == reloadResources.end())
        reloadResources.push_back(std::move(resource));
}

void LoadingSence::addReloadSpineSource(int skeletonId) {
    // An id of 0 or less stands for no skeleton.
    if (skeletonId > 0) addReloadResource({"", ReloadResourceTemplate::skeleton, skeletonId});
}

void LoadingSence::addResourcesOf(const SceneConfig& scene) {
    for (const SceneLayer& layer : scene.layers) {
        for (const SceneLayerImage& image : layer.images) addReloadPngSource(image.path);
        for (const SceneLayerEffect& effect : layer.effects) addReloadSpineSource(effect.skeletonId);
        for (const SceneFunctionEnter& entrance : layer.functionEnters) {
            addReloadSpineSource(entrance.skeletonId);
            addReloadSpineSource(entrance.labelSkeletonId);
        }
    }
}

bool LoadingSence::isSkipedResource(const ReloadResourceTemplate& resource) { return resource == keptSkeleton; }

void LoadingSence::cleanupReloadResource() {
    for (const ReloadResourceTemplate& resource : std::exchange(reloadResources, {})) {
        // It drops off the list but stays loaded.
        if (isSkipedResource(resource)) continue;
        switch (resource.kind) {
            case ReloadResourceTemplate::picture:
                Textures::get().remove(resource.path);
                break;
            case ReloadResourceTemplate::sheet:
                // Removes the frames alone; their texture can go with the unused ones at the end.
                SpriteFrames::get().removeSheet(sheetOf(resource.path));
                break;
            case ReloadResourceTemplate::skeleton:
                SkeletonResourceManager::getInstance()->removeSkeletonResourceById(resource.id);
                break;
        }
    }
    // From holder to held: animations keep frames in use and frames keep textures, so another
    // order would leave some behind as still used.
    FrameAnimations::get().clear();
    SpriteFrames::get().removeUnused();
    Textures::get().removeUnused();
}

// --- The picture ---

void LoadingSence::readyLoadResource() {
    loadedCount = 0;
    // The total is fixed here, so the list must be complete before this is called.
    totalCount = static_cast<int>(reloadResources.size());
    const Size window = Director::get().getWindowSize();
    const Vec2 middle(window.width / 2, window.height / 2);
    const Vec2 barPlace = middle - Vec2(0, belowMiddle);

    addChild(createScenery(true));

    bar = ProcessBar3::create(track, filling, barWidth);
    bar->setAnchorPoint({0.5f, 0.5f});
    bar->setPosition(barPlace);
    addChild(bar);

    label = BitmapText::create("0/" + std::to_string(totalCount), ResourceName::fontCutScreenProcessBar);
    label->setPosition(barPlace);
    label->setScale(0.6f);
    addChild(label);

    showTip(middle - Vec2(0, 60));
}

Node* LoadingSence::createScenery(bool fromStart) {
    Node* scenery = ColorLayer::create({41, 41, 41, 255});
    const Size window = Director::get().getWindowSize();
    if (auto* runner = createSkeleton(runnerSkeleton)) {
        // From the start, "loading" plays once and "loading2" follows in a loop; otherwise the
        // loop begins straight away.
        if (fromStart) runner->setAnimation(0, "loading", false);
        runner->addAnimation(0, "loading2", true);
        runner->setPosition(window.width / 2, window.height / 2);
        scenery->addChild(runner);
    }
    return scenery;
}

void LoadingSence::showTip(Vec2 top) {
    const auto* group = qd::getTemplate<qd::UITipsTemplate>(loadingTips);
    if (!group || group->tipsList.empty()) return;
    // Both ends can be drawn, hence the -1: five tips give 0 to 4. The test above rules out an
    // empty list.
    const int index = qd::random_between(0, static_cast<int>(group->tipsList.size()) - 1);
    Text* tip = Text::create(group->tipsList[static_cast<size_t>(index)].word, ResourceName::fontWQYWMH, 36);
    tip->setAlignment(Align::centre);
    // Anchored at the middle of its upper edge, so a longer tip grows downwards, away from the
    // bar.
    tip->setAnchorPoint({0.5f, 1});
    tip->setPosition(top);
    addChild(tip);
}

// --- Loading ---

void LoadingSence::onEnter() {
    Scene::onEnter();
    // Loading begins only once the scene is on show.
    ready = true;
    scheduleUpdate();
    // A direct start has no opponent waiting for reports.
    if (!directStart)
        schedule("updateProgress", [this](float) { updateProgress(); }, {.interval = secondsBetweenReports});
}

void LoadingSence::update(float dt) {
    if (newest != this) return;  // the list is that of the scene which is about to replace this one
    if (!ready) {
        watchdog += dt;
        // If no answer comes within two seconds, the same resource is requested again, since
        // loadedCount hasn't moved.
        if (watchdog < watchdogSeconds) return;
        watchdog = 0;  // asks again
    }
    // Cleared before load, because a skeleton is done within the call and sets ready again at
    // once. A picture leaves it cleared until its answer comes.
    ready = false;
    if (loadedCount < totalCount) return load(reloadResources[static_cast<size_t>(loadedCount)]);
    unscheduleUpdate();
    openNextScene();
}

void LoadingSence::load(const ReloadResourceTemplate& resource) {
    if (resource.kind == ReloadResourceTemplate::skeleton) {
        SkeletonResourceManager::getInstance()->getSkeletonResource(resource.id);
        return updateProcess();
    }
    // The answer may come after the scene is gone, or after the watchdog has asked again. If
    // request 7 is repeated as 8, a late answer to 7 is ignored, so no resource counts twice.
    const auto done = [self = Weak<LoadingSence>(this), number = ++request, resource](Texture* picture) {
        if (!self || self->request != number) return;
        // A picture that fails is logged and still counted, so one missing file doesn't stop the
        // loading.
        if (!picture) log("%s load error", resource.path.c_str());
        if (picture && resource.kind == ReloadResourceTemplate::sheet)
            SpriteFrames::get().addSheet(sheetOf(resource.path), picture);
        self->updateProcess();
    };
    Textures::get().loadAsync(resource.path, done);
}

void LoadingSence::updateProcess() {
    // Makes the number of the request just answered stale, so a second answer to it is ignored.
    ++request;
    ++loadedCount;
    watchdog = 0;
    ready = true;
    label->setString(std::to_string(loadedCount) + "/" + std::to_string(totalCount));
    bar->setPercentage(static_cast<float>(ratio(loadedCount, totalCount)));
    // The fraction is cut off: 3 of 8 give 37. Listeners get the address of a local, valid only
    // during the call.
    int percent = static_cast<int>(ratio(100 * loadedCount, totalCount));
    raise(ev::survivalLoadingMyInfoEvent, &percent);
}

void LoadingSence::updateProgress() {
    // Stops at 99 even when all is loaded: 100 is sent by openNextScene alone and means that this
    // side is done.
    reportToOpponent(std::min(99, static_cast<int>(ratio(100 * loadedCount, totalCount))));
}

void LoadingSence::openNextScene() {
    if (broken) return leaveBrokenStage();
    // In a match this scene stays on show after loading. It hands the battle to the listeners of
    // the event, reports 100 and ends the regular reports.
    if (!toMainScene && !directStart) {
        raise(ev::LoadingSenceLoadingOverEvent, &battle);
        reportToOpponent(100);
        return unschedule("updateProgress");
    }
    Scene* next = toMainScene ? NextScene::lobby(town) : NextScene::battle(battle);
    Director::get().replaceScene(next);
}

// The run is taken back: while one is registered, no other can begin.
void LoadingSence::leaveBrokenStage() {
    logError("stage %u can't be loaded", battle.stageTmplId);
    if (!directStart) SocketManager::getInstance()->disConnect();  // the opponent needn't wait
    // Without a world there is no run to take back, and the lobby is entered with account 0.
    auto* world = qd::GameWorld::getInstance();
    if (world) {
        world->destroyGameInstance(battle.gameInstanceId);
        world->removeGameObject(battle.gameInstanceId);
    }
    enterMainScene(world ? world->accountId : 0);
}
