#include "Classes/Object/CutScene/CutScene.h"

#include <algorithm>

#include "Classes/Object/CutScene/CutSceneBlackFrame.h"
#include "Classes/Object/CutScene/cut_scene_actions.h"
#include "Classes/Object/Talk/BossShow.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/SummonMonsterTemplate.h"
#include "Classes/Template/TemplateManager.h"
#include "Classes/UI/Widget/TalkConversation.h"
#include "Classes/Utils/UITools.h"
#include "world/events.h"

namespace {

constexpr int autoHideTag = 111;
constexpr float hurriedSpeed = 3;

ValueMap mapOf(const qd::Params& params) {
    ValueMap map;
    for (const auto& [key, value] : params) {
        if (!value.isNull()) map[key] = getValueFromBaseValue(value);
    }
    return map;
}

Value valueOf(const qd::CutSceneStep& step) {
    ValueMap map = mapOf(step.values);
    ValueList actions;
    for (const qd::Params& action : step.actions) actions.emplace_back(mapOf(action));
    map["character"] = ValueList(step.character.begin(), step.character.end());
    map["actions"] = actions;
    return map;
}

}  // namespace

CutScene* CutScene::create(const std::vector<qd::CutSceneStep>& script, int durationMs, bool swallowTouches,
                           int touchPriority) {
    return make<CutScene>(script, durationMs, swallowTouches, touchPriority);
}

CutScene::CutScene(const std::vector<qd::CutSceneStep>& script, int durationMs, bool swallowTouches, int touchPriority)
    : durationMs(durationMs), touchListener(make<TouchListener>()) {
    for (const qd::CutSceneStep& step : script) steps.push_back(valueOf(step));
    std::erase_if(steps, [](const Value& step) { return step["time"].isNull(); });
    std::ranges::stable_sort(steps, {},
                             [](const Value& step) { return std::pair(step["time"].asInt(), step["index"].asInt()); });

    touchListener->setSwallowTouches(swallowTouches);
    touchListener->onTouchBegan = [this](Touch&) { return onTouchBegan(); };
    touchListener->onTouchEnded = touchListener->onTouchCancelled = [this](Touch&) { onTouchEnded(); };
    Input::get().add(touchListener, touchPriority);
}

CutScene::~CutScene() {
    log("call ~CutScene()");
    Input::get().remove(touchListener);
}

void CutScene::update(float seconds) {
    if (held) return;
    const Ref<CutScene> kept = this;
    elapsedMs += static_cast<int>(seconds * 1000);
    while (!held && !steps.empty() && steps.front()["time"].asInt() <= elapsedMs) {
        const Value step = std::move(steps.front());
        steps.pop_front();
        runCutSceneAction(step);
    }
    if (!held && elapsedMs >= durationMs) raise(qd::ev::StopCutScene);
}

// --- The black bars ---

void CutScene::setControlState(bool playerKeepsControl) {
    controlState = playerKeepsControl;
    if (!controlState) showBlackFrame();
}

void CutScene::showBlackFrame() {
    if (!blackFrame) {
        blackFrame = CutSceneBlackFrame::createWithLayout();
        if (!blackFrame) return;
        blackFrame->setHideCallBack([this] { Node::removeFromParentAndCleanup(true); });
        addChild(blackFrame, 2);
    }
    blackFrame->onShow();
}

void CutScene::removeFromParentAndCleanup(bool cleanup) {
    Input::get().remove(touchListener);  // the bars still slide when the next finger fires
    if (conversation && conversation->isVisible()) hideConversation();
    if (controlState || !blackFrame || !isOnStage()) return Node::removeFromParentAndCleanup(cleanup);
    blackFrame->onHide();
}

void CutScene::onExit() {
    Node::onExit();
    setPlaySpeed(1);
}

// --- Who speaks ---

void CutScene::showConversation(Str name, Str words, Str picture, int direction) {
    if (!conversation) {
        conversation = newWidget<TalkConversation>();
        conversation->setScale(2);
        conversation->hangBelow(blackFrame ? blackFrame->getBarHeight() : 60);
        addChild(conversation, 1);
    }
    conversation->setData(name, words, picture, direction);
    conversation->setVisible(true);
    raise(ev::showConversation);
}

void CutScene::hideConversation() {
    if (!conversation) return;
    conversation->setVisible(false);
    raise(ev::hideConversation);
}

void CutScene::autoHideConversation(float seconds) {
    if (getActionByTag(autoHideTag)) return;
    const Action wait = sequence(delay(seconds), call([this] {
                                     if (!conversation || !conversation->isVisible()) return;
                                     hideConversation();
                                     goOn();
                                 }));
    wait->setTag(autoHideTag);
    runAction(wait);
}

void CutScene::showBossShow(int id) {
    const auto* boss = qd::getTemplate<qd::BossShowTemplate>(id);
    if (!boss) return;
    if (!bossShow) {
        bossShow = newWidget<BossShow>();
        bossShow->setScale(2);
        bossShow->centre();
        addChild(bossShow, 1);
    }
    bossShow->setBossShowData(boss);
    bossShow->setVisible(true);
}

void CutScene::hideBossShow() {
    if (bossShow) bossShow->setVisible(false);
}

// --- The player's finger ---

bool CutScene::onTouchBegan() {
    if (touching || !isOnStage()) return false;
    touching = true;
    if (!waitingForTap && !controlState) setPlaySpeed(hurriedSpeed);
    return true;
}

void CutScene::onTouchEnded() {
    touching = false;
    if (waitingForTap) {
        stopActionByTag(autoHideTag);
        hideConversation();
        goOn();
    }
    if (!controlState) setPlaySpeed(1);
}

void CutScene::setPlaySpeed(float speed) { raise(ev::onChangePlaySpeed, speed); }
