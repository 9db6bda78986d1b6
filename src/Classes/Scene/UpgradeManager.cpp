#include "Classes/Scene/UpgradeManager.h"

#include <map>

#include "Classes/Scene/NextScene.h"
#include "Classes/Scene/UpgradeUI.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/loaders.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/KeyRing.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/SpriteFactory.h"
#include "core/log.h"
#include "net/NetHandler.h"
#include "net/SDKHelper.h"

namespace {

using Error = AssetUpdater::Error;
using Status = AssetUpdater::Status;

constexpr const char* backgroundPicture = "ui/background/beijing1.png";
constexpr const char* sheet = "ui/login/loading.plist";
constexpr float pollSeconds = 0.01f;
constexpr int mostRetries = 3;

// What the operator and the player hear of a failure.
struct Failure {
    BugReportStep step;
    const char* text;
};

const std::map<Error, Failure> failures = {
    {Error::cantWrite, {BugReportStep::updateError0, "UI_UPDATE_DISK_FULL"}},
    {Error::network, {BugReportStep::updateError1, "UI_UPDATE_NETWORK"}},
    {Error::cantUnpack, {BugReportStep::updateError2, "UI_UPDATE_BROKEN"}},
    {Error::noRoom, {BugReportStep::updateError4, "UI_UPDATE_DISK_FULL"}},
    {Error::wrongDigest, {BugReportStep::updateError5, "UI_UPDATE_BROKEN"}},
};

// The progress screen has read these before the packages came.
void rereadSharedFiles() {
    CustomLoader::forgetStyles();
    SkeletonResourceManager::getInstance()->readCatalogue();
    SpriteFactory::getInstance()->readSheets();
}

}  // namespace

Scene* UpgradeManager::scene(Str url, Str key, Str /*version*/, Str resVersion, Str serverSelection,
                             int timeoutSeconds) {
    SDKHelper* sdk = SDKHelper::getInstance();
    const std::string card = sdk->getSDCardInfo();  // its size, "+", its path
    const size_t plus = card.find('+');
    const AssetUpdater::Options options{.url = url,
                                        .key = key,
                                        .serverSelection = serverSelection,
                                        .timeoutSeconds = timeoutSeconds,
                                        .freeBytes = std::atoll(sdk->getCapacitySize().c_str()),
                                        .sdCardPath = plus == card.npos ? "" : card.substr(plus + 1)};
    auto* manager = make<UpgradeManager>();
    manager->initUpdate(options, resVersion);
    Scene* scene = make<Scene>();
    scene->addChild(manager);
    return scene;
}

UpgradeManager::~UpgradeManager() {
    SpriteFrames::get().removeSheet(sheet);
    Textures::get().remove(backgroundPicture);
}

bool UpgradeManager::isWIFI() { return SDKHelper::getInstance()->isWIFI(); }

// The updater comes first: the screen itself may stem from an earlier package.
void UpgradeManager::initUpdate(AssetUpdater::Options options, Str resVersion) {
    updater = std::make_unique<AssetUpdater>(std::move(options), static_cast<Delegate&>(*this));
    updater->checkForResVersion(resVersion);

    LoadAllStringTemplates();
    SpriteFrames::get().addSheet(sheet);
    screen = newWidget<UpgradeUI>();
    screen->setCurInfo(updater->getVersion());
    addChild(screen);
    KeyRing::serve(this, [] { SDKHelper::getInstance()->gameQuit(false); });

    net().sendBugReport(BugReportStep::updateStarted);
    updater->checkUpdate();
    schedule("poll", [this](float dt) { update(dt); }, {.interval = pollSeconds});
}

// --- The check ---

void UpgradeManager::update(float) {
    screen->showChecking(++ticks % 30 / 10 + 1);
    const Status status = updater->getStatus();
    if (status == Status::checking) return;
    if (checkRetries >= mostRetries) {
        qd::DebugLog("time out for  upgrade!");
        return runNextScene();
    }
    switch (status) {
        case Status::packages:
            return startDownloads();
        case Status::outdated:
            stopPolling();
            return screen->showOutdated();
        case Status::noAddress:
        case Status::failed:
            ++checkRetries;
            return updater->checkUpdate();
        default:
            return runNextScene();
    }
}

// --- The packages ---

void UpgradeManager::startDownloads() {
    stopPolling();
    screen->setNewInfo(updater->getNewestVersion());
    packageRetries = 0;
    updater->update();
}

void UpgradeManager::onDownload(Str name, Str version, double size) {
    qd::DebugLog("onDownload %s", name.c_str());
    if (std::exchange(packageInWork, version) != version) packageRetries = 0;
    screen->setCurInfo(updater->getVersion());
    screen->showDownload(version, size);
    screen->showProgress(0, size, 0);
}

void UpgradeManager::onProgress(int percent, double total, double done) {
    if (percent >= 0) screen->showProgress(percent, total, done);
}

void UpgradeManager::onUncompress(Str name) {
    qd::DebugLog("onUncompress %s", name.c_str());
    screen->showUnpacking(name);
}

void UpgradeManager::onSuccess() {
    qd::DebugLog("download success so  i  can  run the  exit for  checkUpdate  Again!");
    screen->setCurInfo(updater->getVersion());
    runNextScene();
}

void UpgradeManager::onError(Error error) {
    screen->clearStatus();
    const auto failure = failures.find(error);
    if (failure == failures.end()) return;
    net().sendBugReport(failure->second.step);
    if (packageInWork.empty()) return;  // the poll repeats a failed check
    if (++packageRetries <= mostRetries) return updater->update();
    offerToGoOn(error);
}

void UpgradeManager::offerToGoOn(Error error) {
    const std::string text = getUIString(failures.at(error).text);
    addChild(PromptUI::createPromptUI(
        text, getUIString("UI_TRY_AGAIN"), getUIString("UI_UPDATE_SKIP"), [this] { startDownloads(); },
        [this] { runNextScene(); }));
}

// --- On to the login ---

void UpgradeManager::runNextScene() {
    stopPolling();
    net().sendBugReport(BugReportStep::updateFinished);
    screen->showLoading();
    runAction(call([this] { loadJsons(); }));  // a frame later, so that the line is seen
}

void UpgradeManager::loadJsons() {
    net().sendBugReport(BugReportStep::loadingStarted);
    if (!packageInWork.empty()) rereadSharedFiles();
    makeWorld();
    SDKHelper::getInstance()->push();
    loadTexts();
    net().sendBugReport(BugReportStep::loadingFinished);

    if (SDKHelper::getInstance()->canVisiableLoginUI()) return NextScene::login();
    listeners.add("ShowLoginUIFromUpgradeUIEvent", [](Event&) { NextScene::login(); });
}
