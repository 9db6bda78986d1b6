#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/engine.h"
#include "guide/GuideEvent.h"

class GuideBlockCompleteLogic;

// One lesson: steps that teach one thing, one after the other. It is what the server remembers as learnt.
class GuideBlock : public engine::Object {
 public:
    using Value = engine::Value;
    static constexpr int noSlot = -1;
    static constexpr const char* swallowLayerName = "guideSwallowLayer";

    // The step that the server knows of; -1: none.
    static engine::Ref<GuideBlock> create(int tmplId, const Value& block, int savedStepIndex);
    GuideBlock(int tmplId, const Value& block, int savedStepIndex);
    ~GuideBlock() override;

    void run();         // skips itself when its goal is met
    void startAgain();  // from its first step, or done when that has taught it: as after a new start of the game
    void abandon();     // neither learnt nor reported
    void putOff();      // its hint has been read, and something else was pressed
    void nextGuide();   // the current step has completed
    void skipGuides(int further);  // drops the current step and so many more
    void autoSkip() { skip(1); }
    void manualSkip() { skip(2); }
    void errorSkip() { skip(3); }

    int getTmplId() const { return tmplId; }
    int getIndex() const { return block["_index"].asInt(); }
    int getStepIndex() const { return currentIndex; }
    bool isGoalMet();    // there is nothing to teach
    bool isDue() const;  // "stageTmplId" is won and "functionName" open, where it names them
    // It introduces the place behind that door, by the name of its red dot, and the place is open.
    bool isAbout(const std::string& door) const { return isDue() && block["door"].asText() == door; }
    bool comesByItself() const { return savedStepIndex < 0; }  // else only on its own page

    // Keeps every touch from the screens, until 0.3 seconds after it is stopped. The end of the block stops it.
    void startSwallowLayer();
    void stopSwallowLayer();

    // The area of the screen that it guides in (GuideSystemManager::isOccupy), or noSlot.
    void setOccupyState(int slot) { occupied = slot; }
    int getOccupyState() const { return occupied; }

    const Value& getCompleteParam(const std::string& key) const { return block["blockCompleteLogicParam"][key]; }
    // What a trigger has found for the steps that follow, such as the weapon that can be raised.
    const Value& getBlockParam(const std::string& key) const;
    void setBloackParam(const std::string& key, Value value) { found[key] = std::move(value); }

    // By "_index", the highest first, so that the last is the next one. Those without stand in front.
    static std::vector<Value> inOrder(const Value& rows);

    // --- Kept for other callers ---
    bool isKeyEventFinish() const { return keyEventFinished; }

 private:
    void beginStep();
    bool leaveStep();  // true when the player has learnt the lesson with it
    void dropStep();
    void finish();
    void skip(int kind);
    void makeWay();
    void freeSlot();
    void report(bool isComplete, int kind) const;

    const int tmplId;
    const Value block;
    int savedStepIndex;
    const bool debug;
    std::vector<Value> steps;
    std::unique_ptr<GuideBlockCompleteLogic> goal;
    engine::Ref<GuideEvent> current;
    int currentIndex = 0;
    bool keyEventFinished = false;
    bool ended = false;
    int occupied = noSlot;
    std::map<std::string, Value> found;
    engine::Weak<engine::Node> swallowLayer;
};
