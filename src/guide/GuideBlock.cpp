#include "guide/GuideBlock.h"

#include <algorithm>

#include "Classes/Scene/Config.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "guide/GuideLogicCreator.h"
#include "guide/GuideSystemManager.h"
#include "net/NetHandler.h"

using namespace engine;

namespace {

constexpr int swallowZ = 999;
constexpr float swallowsOnFor = 0.3f;
constexpr float longestSwallow = 10;  // whatever the lesson waits for: then the player may go on

GuideSystemManager& manager() { return *GuideSystemManager::getInstance(); }

// Whoever has called still stands in one of its functions.
template <class T>
void releaseLater(Ref<T>& object) {
    if (!object) return;
    object->retain();
    object->autorelease();
    object = nullptr;
}

// Whoever was lifted to such a level without the lamps that lead there looks round by himself.
bool isVisitor() {
    const Value& rule = manager().getVisitorRule();
    const auto* account = qd::getCurrentGameAccount();  // lessons are also drawn without a player
    return account && !rule.isNull() && account->getLevel() >= rule["level"].asInt() &&
           !account->isStageFinished(rule["withoutStageId"].asInt());
}

}  // namespace

std::vector<Value> GuideBlock::inOrder(const Value& rows) {
    std::vector<Value> sorted = rows.asList();
    const auto comesLater = [](const Value& one, const Value& other) {
        if (one["_index"].isNull() || other["_index"].isNull())
            return one["_index"].isNull() && !other["_index"].isNull();
        return one["_index"].asInt() > other["_index"].asInt();
    };
    std::ranges::stable_sort(sorted, comesLater);
    return sorted;
}

Ref<GuideBlock> GuideBlock::create(int tmplId, const Value& block, int savedStepIndex) {
    return Ref<GuideBlock>::adopt(new GuideBlock(tmplId, block, savedStepIndex));
}

GuideBlock::GuideBlock(int tmplId, const Value& block, int savedStepIndex)
    : tmplId(tmplId),
      block(block),
      savedStepIndex(savedStepIndex),
      debug(!block["debug"].isNull()),
      steps(inOrder(block["contents"])),
      goal(GuideLogicCreator::generalGuideBlockCompleteLogic(block["blockCompleteLogic"].asInt())) {
    if (steps.empty()) logError("GuideBlock create error");
    if (!goal)
        logError("lesson %d/%d: there is no blockCompleteLogic %d", tmplId, getIndex(),
                 block["blockCompleteLogic"].asInt());
}

GuideBlock::~GuideBlock() {
    if (swallowLayer) swallowLayer->removeFromParent();
}

const Value& GuideBlock::getBlockParam(const std::string& key) const {
    static const Value none;
    const auto param = found.find(key);
    return param == found.end() ? none : param->second;
}

bool GuideBlock::isDue() const {
    const Value& stage = block["stageTmplId"];
    const Value& feature = block["functionName"];
    return (stage.isNull() || account().isStageFinished(stage.asInt())) &&
           (feature.isNull() || account().isOpenByFunctionName(feature.asText()));
}

bool GuideBlock::isGoalMet() {
    const bool isForHim = !isVisitor() || block["visitors"].asBool();
    return !isForHim || (goal && goal->init(this));
}

// --- Its steps ---

void GuideBlock::run() {
    const Ref<GuideBlock> kept = this;
    if (isGoalMet()) return autoSkip();
    if (!steps.empty()) return beginStep();
    keyEventFinished = true;  // there was nothing to learn
    finish();
}

void GuideBlock::startAgain() {
    if (ended) return;
    const Ref<GuideBlock> kept = this;
    dropStep();
    if (keyEventFinished) return finish();
    stopSwallowLayer();
    freeSlot();
    found.clear();
    steps = inOrder(block["contents"]);
    run();
}

void GuideBlock::beginStep() {
    current = GuideEvent::create(steps.back());
    currentIndex = current->getIndex();
    const Ref<GuideEvent> step = current;
    step->init(*this);
}

bool GuideBlock::leaveStep() {
    const bool learnt = current && current->isKeyEvent() && !keyEventFinished;
    if (learnt) {
        keyEventFinished = true;
        report(true, 0);
    }
    dropStep();
    return learnt;
}

void GuideBlock::dropStep() {
    if (current) current->tearDown();
    releaseLater(current);
}

void GuideBlock::abandon() {
    ended = true;
    dropStep();
    stopSwallowLayer();
}

void GuideBlock::putOff() {
    if (ended || !current) return;
    manager().hasPassedHint = true;
    if (current->isKeyEvent() || keyEventFinished) return autoSkip();
    if (std::exchange(savedStepIndex, currentIndex) < 0) report(false, 0);
    startAgain();
}

void GuideBlock::nextGuide() {
    if (ended) return;
    const Ref<GuideBlock> kept = this;
    const bool learnt = leaveStep();
    steps.pop_back();
    if (steps.empty()) return finish();
    if (Config::getInstance()->openGuideIndexRecord && currentIndex > savedStepIndex && !learnt)
        net().saveGuideStep(tmplId, getIndex(), currentIndex, keyEventFinished, 0);
    beginStep();
}

void GuideBlock::skipGuides(int further) {
    if (ended) return;
    const Ref<GuideBlock> kept = this;
    leaveStep();
    for (int dropped = 0; dropped <= further && !steps.empty(); ++dropped) steps.pop_back();
    steps.empty() ? finish() : beginStep();
}

// --- Its end ---

void GuideBlock::finish() {
    ended = true;
    manager().recordProcess(tmplId, getIndex());
    if (!keyEventFinished) report(true, 0);
    makeWay();
}

void GuideBlock::skip(int kind) {
    if (ended) return;
    const Ref<GuideBlock> kept = this;
    report(true, kind);
    dropStep();
    keyEventFinished = true;
    finish();
}

void GuideBlock::makeWay() {
    stopSwallowLayer();
    freeSlot();
    manager().nextBlock(tmplId);
}

void GuideBlock::freeSlot() {
    if (occupied != noSlot) manager().setOccupy(std::exchange(occupied, noSlot), false);
}

void GuideBlock::report(bool isComplete, int kind) const {
    if (!debug) net().saveGuideStep(tmplId, getIndex(), currentIndex, isComplete, kind);
}

// --- The swallow layer ---

void GuideBlock::startSwallowLayer() {
    Scene* scene = Director::get().getRunningScene();
    if (swallowLayer || !scene) return;
    Panel* layer = make<Panel>();
    layer->setName(swallowLayerName);
    layer->setContentSize(Director::get().getWindowSize());
    layer->setTouchEnabled(true);
    layer->runAction(sequence(delay(longestSwallow), removeSelf()));
    scene->addChild(layer, swallowZ);
    swallowLayer = layer;
}

void GuideBlock::stopSwallowLayer() {
    if (swallowLayer) swallowLayer->runAction(sequence(delay(swallowsOnFor), removeSelf()));
    swallowLayer = nullptr;
}
