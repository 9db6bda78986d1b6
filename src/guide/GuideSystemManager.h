#pragma once

#include <map>
#include <vector>

#include "core/event.h"
#include "engine/engine.h"

class GuideBlock;

namespace ev {
inline constexpr qd::Ev<qd::None> townIsFree{"townIsFree"};  // a lesson may begin there
}

// The guide for newcomers. "template/tpl_guide.json" holds its lessons as templates of blocks of steps. The templates
// run side by side, each one block at a time, and the server keeps how far the player has come in each. The town has
// one lesson at a time: of all whose moment has come, the first in the file.
class GuideSystemManager {
 public:
    using Value = engine::Value;
    static constexpr int mainScreen = 1;  // the slot that the town's lessons take

    static GuideSystemManager* getInstance();

    // --- The login ---
    void clear();                                                        // ends all lessons and forgets the player
    void initProcess(int tmplId, int step, int index, bool isComplete);  // once a template
    void loadTemplate();                                                 // without what is learnt
    void run();
    // A lesson has sent the player straight into its stage.
    bool isPushIntoInstance() const { return pushIntoInstance; }
    void setPushIntoInstance(bool on) { pushIntoInstance = on; }
    // The lesson is over with that battle, whether it was decided or left.
    void endsWithBattle(GuideBlock*);

    // --- Its blocks ---
    void nextBlock(int tmplId);
    void recordProcess(int tmplId, int step);
    const Value& getCurrentGuideBlockData(int tmplId) const;  // the next one; null when there is none

    // Two lessons never guide in the same area of the screen.
    bool isOccupy(int slot) const;
    void setOccupy(int slot, bool taken);

    int getRank(int tmplId) const;  // its place in the file
    // Nothing but the map has been open for some seconds.
    bool isHintWelcome() const { return !hasPassedHint && secondsFree >= 4; }

    const Value& getVisitorRule() const { return visitorRule; }  // whom the lessons spare

    bool isLearnt(int tmplId, int index) const;
    bool isNewPlace(const std::string& door) const;  // open, and not yet visited; a door goes by its red dot's name
    std::vector<engine::Ref<GuideBlock>> getRunningBlocks() const;

    bool hasPassedHint = false;  // since he came home or logged in: no other comes by itself
    bool isOff = false;          // for rehearsals that begin past the guide

 private:
    struct GuideProcessInfo {
        int tmplId = 0;
        int step = 0;
        int index = 0;
        bool isComplete = false;
    };

    void begin(int tmplId, int savedStepIndex);
    void onTownEntered();
    void watchTown();
    void lookAtTown();
    void findLostLesson(bool isTownBare);

    std::vector<int> fileOrder;
    std::map<int, std::vector<Value>> templates;  // the next block last
    Value visitorRule;
    std::map<int, GuideProcessInfo> progress;
    std::map<int, engine::Ref<GuideBlock>> _curGuideBlockMap;
    std::map<int, bool> occupied;
    bool pushIntoInstance = false;
    engine::Weak<GuideBlock> battleLesson;
    engine::Weak<engine::Node> watch;
    float secondsFree = 0;
    float secondsLost = 0;
    int timesLost = 0;  // lostLesson
    engine::Weak<GuideBlock> lostLesson;
    engine::Listeners listeners;
};
