// What sets the stage for a lesson: speech, black bars, and touches that are kept away.
#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/CutScene/CutSceneBlackFrame.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/UI/MainScene/MainScene.h"
#include "guide/logics/town.h"
#include "guide/pieces/pieces.h"

namespace guide {
namespace {

constexpr const char* blackFrame = "CutSceneBlackFrame";
constexpr int blackFrameZ = 1000;

template <class Piece>
Node* shown(GuideEvent& step) {
    auto* piece = Piece::create(&step);
    piece->show();
    return piece;
}

Show act(auto does) {
    return [does](GuideEvent& step) -> Node* {
        does(step);
        return nullptr;
    };
}

Fn<> completing(GuideEvent& step) {
    return [step = Weak<GuideEvent>(&step)] {
        if (const Ref<GuideEvent> kept = step.get()) kept->onComplete();
    };
}

// --- Speech over a battle that waits ---

Node* converse(GuideEvent& step) {
    BattleField* battle = BattleField::running;
    if (!battle) return nullptr;
    auto* talk = GIUG::ConversationGuide::create(&step);
    battle->sceneNode()->addChild(talk, GuidePiece::inFront + 1);
    if (battle->views().avatarView()) battle->views().avatarView()->cancelWeaponAutoShoot();
    battle->hideUILayer();
    battle->standstill().standStill();
    battle->standstill().setGameInstancePauseLevel(Standstill::worldPaused);
    auto* bars = newWidget<CutSceneBlackFrame>();
    bars->setName(blackFrame);
    battle->sceneNode()->addChild(bars, GuidePiece::inFront + 2);
    bars->onShow();
    talk->hangBelow(bars->getBarHeight());
    return talk;
}

void endConversation(GuideEvent&) {
    Node* scene = BattleField::running ? BattleField::running->sceneNode() : nullptr;
    if (!scene) return;
    for (const auto& child : scene->getChildren())  // those of the conversation before may still be leaving
        if (auto* bars = dynamic_cast<CutSceneBlackFrame*>(child.get())) bars->onHide();
}

// --- Black bars over the town ---

void frame(GuideEvent& step) {
    Scene* scene = Director::get().getRunningScene();
    if (!scene) return;
    auto* bars = newWidget<CutSceneBlackFrame>();
    bars->setName(blackFrame);
    scene->addChild(bars, blackFrameZ);
    bars->setShowCallBack(completing(step));
    bars->onShow();
}

Node* unframe(GuideEvent& step) {
    Scene* scene = Director::get().getRunningScene();
    auto* bars = scene ? scene->getChild<CutSceneBlackFrame>(blackFrame) : nullptr;
    if (!bars) return nullptr;
    bars->setHideCallBack(completing(step));
    bars->onHide();
    return bars;
}

// --- The town ---

void scroll(GuideEvent& step) {
    MainScene* town = shownTown();
    if (!town) return logError("MainSceneScrollContentLogic error");
    town->jumpToPercentBothDirection(step.getContentParam("percentX").asFloat(),
                                     step.getContentParam("percentY").asFloat());
    town->runAction(call(completing(step)));
}

}  // namespace

std::vector<ContentRow> stagings() {
    return {
        {6, "EmptyGuideContentLogic", act([](GuideEvent&) {})},
        {11, "MainSceneScrollContentLogic", act(scroll)},
        {13, "SketchMapGuideContentLogic", shown<UIGuideSketchMap>},
        {29, "CutSceneShowConversation", converse, endConversation},
        {76, "ConversationContentLogic", shown<CommonTalkForceGuide>},
        {77, "TeamNameTalkContentLogic", shown<TeamNameTalkForceGuide>},
        {78, "ShowBlackFrameContentLogic", act(frame)},
        {79, "HideBlackFrameContentLogic", unframe},
        {82, "ShowMainSceneUIContentLogic", act([](GuideEvent&) {
             if (MainScene* town = shownTown()) town->showMainSceneUI();
         })},
        {83, "HideMainSceneUIContentLogic", act([](GuideEvent&) {
             if (MainScene* town = shownTown()) town->hideMainSceneUI();
         })},
        {84, "EnableSwallowLayerContentLogic",
         act([](GuideEvent& step) { step.getOwnerBlock()->startSwallowLayer(); })},
        {85, "UnableSwallowLayerContentLogic", act([](GuideEvent& step) { step.getOwnerBlock()->stopSwallowLayer(); })},
    };
}

}  // namespace guide
