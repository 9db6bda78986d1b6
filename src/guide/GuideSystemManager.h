#pragma once

// The tutorial's place in the game. There is none yet: it takes the player nowhere.
class GuideSystemManager {
 public:
    static GuideSystemManager* getInstance() {
        static GuideSystemManager only;
        return &only;
    }

    void initProcess(int /*block*/, int /*step*/, int /*secondStep*/, bool /*finished*/) {}
    void loadTemplate() {}
    void run() {}
    bool isPushIntoInstance() const { return false; }  // straight into a stage
};
