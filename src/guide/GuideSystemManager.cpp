#include "guide/GuideSystemManager.h"

#include <rapidjson/document.h>
#include <rapidjson/error/en.h>

#include <algorithm>

#include "Classes/UI/MainScene/MainScene.h"
#include "Classes/UI/events.h"
#include "Classes/Utils/UITools.h"
#include "core/log.h"
#include "guide/GuideBlock.h"
#include "guide/logics/town.h"
#include "guide/pieces/GuidePiece.h"
#include "world/events.h"

using namespace engine;

namespace {

constexpr float secondsBetweenLooks = 0.2f;

}  // namespace

GuideSystemManager* GuideSystemManager::getInstance() {
    static auto* only = new GuideSystemManager;  // a lesson may be under way when the program ends
    return only;
}

// --- The login ---

void GuideSystemManager::clear() {
    listeners.clear();
    for (const auto& [tmplId, block] : std::exchange(_curGuideBlockMap, {})) block->abandon();
    fileOrder.clear();
    templates.clear();
    progress.clear();
    occupied.clear();
    pushIntoInstance = false;
}

void GuideSystemManager::initProcess(int tmplId, int step, int index, bool isComplete) {
    progress.try_emplace(tmplId, GuideProcessInfo{tmplId, step, index, isComplete});
}

void GuideSystemManager::loadTemplate() {
    rapidjson::Document document;
    const std::string text = Files::get().readText("template/tpl_guide.json");
    document.Parse<rapidjson::kParseIterativeFlag>(text.c_str());
    if (document.HasParseError())
        return logError("GuideSystemManager loadTemplate load failed: %s",
                        rapidjson::GetParseError_En(document.GetParseError()));
    const Value file = jsonValueToValue(document);
    for (const Value& entry : file.asList()) {
        if (entry["tmplId"].kind() != Value::integer)
            return logError("GuideSystemManager::loadTemplate() tmplId error ");
        if (entry["contents"].kind() != Value::list)
            return logError("GuideSystemManager::loadTemplate() contents error ");
        if (!entry["visitors"].isNull()) visitorRule = entry["visitors"];
        const int tmplId = entry["tmplId"].asInt();
        std::vector<Value> blocks = GuideBlock::inOrder(entry["contents"]);
        while (!blocks.empty() && isLearnt(tmplId, blocks.back()["_index"].asInt())) blocks.pop_back();
        if (blocks.empty())
            qd::DebugLog("contentsVector is empty");
        else if (templates.try_emplace(tmplId, std::move(blocks)).second)
            fileOrder.push_back(tmplId);
    }
}

bool GuideSystemManager::isLearnt(int tmplId, int index) const {
    const auto known = progress.find(tmplId);
    if (known == progress.end()) return false;
    return index < known->second.step || (index == known->second.step && known->second.isComplete);
}

void GuideSystemManager::run() {
    if (isOff) return;
    listeners.clear();
    watchTown();
    listeners.on<std::string>(ev::widgetEnter, [this](std::string* screen) {
        if (screen && *screen == "mainScene") onTownEntered();
    });
    for (const int tmplId : fileOrder) {
        const Value& next = getCurrentGuideBlockData(tmplId);
        if (next.isNull()) continue;
        if (const auto running = _curGuideBlockMap.find(tmplId); running != _curGuideBlockMap.end()) {
            if (running->second->getIndex() == next["_index"].asInt()) return;
            logError("run error, can't match");
        }
        const auto known = progress.find(tmplId);
        begin(tmplId, known != progress.end() && !known->second.isComplete ? known->second.index : -1);
    }
}

// --- Its blocks ---

void GuideSystemManager::begin(int tmplId, int savedStepIndex) {
    const Ref<GuideBlock> block = GuideBlock::create(tmplId, getCurrentGuideBlockData(tmplId), savedStepIndex);
    _curGuideBlockMap[tmplId] = block;
    block->run();
}

void GuideSystemManager::nextBlock(int tmplId) {
    const Value& next = getCurrentGuideBlockData(tmplId);
    if (next.isNull()) return;
    if (_curGuideBlockMap.contains(tmplId))
        return logError("block tmpId %d index:%d is running, something must be wrong", tmplId, next["_index"].asInt());
    if (!battleLesson || battleLesson->getTmplId() == tmplId) pushIntoInstance = false;
    begin(tmplId, -1);
}

void GuideSystemManager::recordProcess(int tmplId, int step) {
    progress[tmplId] = {tmplId, step, 0, true};
    const auto blocks = templates.find(tmplId);
    if (blocks == templates.end()) return logError("recordProcess error!!!! tmpId:%d can't find", tmplId);
    if (!blocks->second.empty() && blocks->second.back()["_index"].asInt() == step)
        blocks->second.pop_back();
    else
        logError("recordProcess error!!!! index:%d can match", step);

    const auto running = _curGuideBlockMap.find(tmplId);
    if (running == _curGuideBlockMap.end())
        return logError("recordProcess error _curGuideBlockMap can't find tmpId : %d", tmplId);
    if (running->second->getIndex() != step)
        return logError("recordProcess error! _curGuideBlockMap can't match index :%d", step);
    running->second->retain();
    running->second->autorelease();  // it still has to say goodbye
    _curGuideBlockMap.erase(running);
}

const Value& GuideSystemManager::getCurrentGuideBlockData(int tmplId) const {
    static const Value none;
    const auto blocks = templates.find(tmplId);
    if (blocks == templates.end()) logError("getCurrentGuideBlockData error! tmpId:%d not find", tmplId);
    return blocks == templates.end() || blocks->second.empty() ? none : blocks->second.back();
}

bool GuideSystemManager::isNewPlace(const std::string& door) const {
    return std::ranges::any_of(_curGuideBlockMap,
                               [&door](const auto& running) { return running.second->isAbout(door); });
}

std::vector<Ref<GuideBlock>> GuideSystemManager::getRunningBlocks() const {
    std::vector<Ref<GuideBlock>> blocks;
    for (const auto& [tmplId, block] : _curGuideBlockMap) blocks.push_back(block);
    return blocks;
}

bool GuideSystemManager::isOccupy(int slot) const {
    const auto found = occupied.find(slot);
    return found != occupied.end() && found->second;
}

void GuideSystemManager::setOccupy(int slot, bool taken) {
    occupied[slot] = taken;
    secondsFree = 0;
}

int GuideSystemManager::getRank(int tmplId) const {
    return static_cast<int>(std::ranges::find(fileOrder, tmplId) - fileOrder.begin());
}

// --- Scenes that come and go ---

void GuideSystemManager::endsWithBattle(GuideBlock* block) {
    battleLesson = block;
    listeners.add(qd::ev::InstanceFinished, [this](Event&) {
        if (const Ref<GuideBlock> lesson = battleLesson.get()) lesson->autoSkip();
    });
}

// Whatever a lesson had on the screen has gone with the scene before.
void GuideSystemManager::onTownEntered() {
    watchTown();
    for (const auto& block : getRunningBlocks())
        block.get() == battleLesson ? block->manualSkip() : block->startAgain();
}

// Lessons begin, and go on, where nothing but the map lies over the town. No event tells of every way back there.
void GuideSystemManager::watchTown() {
    Scene* scene = Director::get().getRunningScene();
    if (watch) watch->removeFromParent();
    if (!scene) return;
    Node* node = make<Node>();
    node->runAction(repeatForever(sequence(delay(secondsBetweenLooks), call([this] { lookAtTown(); }))));
    scene->addChild(node);
    watch = node;
    secondsLost = 0;
    secondsFree = 0;
    hasPassedHint = false;
}

void GuideSystemManager::lookAtTown() {
    const bool isBare = guide::isTownLoaded() && guide::isOnlyMapOpen();
    findLostLesson(isBare);
    const bool isFree = isBare && !guide::isCovered();
    secondsFree = isFree ? secondsFree + secondsBetweenLooks : 0;
    if (isFree) raise(ev::townIsFree);
}

// A request that was refused, or a screen that didn't open, leaves a lesson with nothing to show.
void GuideSystemManager::findLostLesson(bool isTownBare) {
    constexpr float patience = 6;
    constexpr int mostTimes = 3;
    const bool isLed = std::ranges::any_of(GuidePiece::onStage(), &GuidePiece::leadsOn);
    secondsLost = isLed || !isTownBare || !isOccupy(mainScreen) ? 0 : secondsLost + secondsBetweenLooks;
    if (secondsLost < patience) return;
    secondsLost = 0;
    for (const auto& block : getRunningBlocks()) {
        if (block->getOccupyState() != mainScreen) continue;
        if (lostLesson != block) timesLost = 0;
        lostLesson = block.get();
        ++timesLost > mostTimes ? block->manualSkip() : block->startAgain();
    }
}
