#include "Classes/Scene/StartSence.h"

#include "Classes/Scene/Config.h"
#include "Classes/Scene/NextScene.h"
#include "net/NetHandler.h"
#include "net/SDKHelper.h"

namespace {

constexpr const char* playedKey = "videoPlayer";

}  // namespace

bool StartSence::init() {
    if (!Scene::init()) return false;
    addChild(ColorLayer::create({255, 255, 255, 255}));
    Sprite* start = showPicture(Config::getInstance()->startPicName, [this] { showHealthAdvice(); });
    start->setName("start");
    listeners.add("SDKHelperPlayVideoEvent", [](Event&) { videoOver(); });
    listeners.add("DeviceSDKHelperPlayVideoEvent", [this](Event&) { playVideo(); });
    return true;
}

Sprite* StartSence::showPicture(const std::string& file, Fn<> then) {
    const Size window = Director::get().getWindowSize();
    Sprite* picture = Sprite::create(file);
    picture->setPosition(window.width / 2, window.height / 2);
    picture->setScale(2);
    addChild(picture);
    picture->runAction(sequence(delay(1), fadeOut(1), call(std::move(then))));
    return picture;
}

void StartSence::showHealthAdvice() {
    getChildByName("start")->setVisible(false);
    net().sendBugReport(BugReportStep::adviceShown);
    showPicture(Config::getInstance()->startHealthPicName, [this] { decideVideo(); });
}

void StartSence::decideVideo() {
    net().sendBugReport(BugReportStep::adviceDone);
    const bool played = !Settings::get().getString(playedKey).empty();
    played ? videoOver() : SDKHelper::getInstance()->playVideo();
}

void StartSence::playVideo() {
    const std::string& file = Config::getInstance()->startVideoName;
    if (!Files::get().exists(file)) {
        net().sendBugReport(BugReportStep::videoMissing);
        return videoOver();
    }
    const Size visible = Director::get().getVisibleSize();
    auto* video = make<VideoView>();
    video->setContentSize(visible);
    video->setPosition(visible.width / 2, visible.height / 2);
    addChild(video);
    video->setFile(file);
    // One that stops without coming to its end must not hold the player up either.
    video->onState = [this](VideoView*, VideoView::State state) {
        if (isVideoOver || (state != VideoView::completed && state != VideoView::stopped)) return;
        isVideoOver = true;
        videoOver();
    };
    video->play();
    Settings::get().set(playedKey, "have");
    Settings::get().flush();  // also when the game is ended by force meanwhile
    net().sendBugReport(BugReportStep::videoStarted);
}

void StartSence::videoOver() { NextScene::update(); }
