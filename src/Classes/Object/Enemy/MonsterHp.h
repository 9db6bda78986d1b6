// The health bars of elites and bosses. The front bar shrinks at once, a paler one follows a moment later, and where
// several bars lie on each other the next colour shows behind.
#pragma once

#include "engine/engine.h"

class NumericLabel;

class MonsterHp : public engine::Node {
 public:
    virtual void updateHp(float ratio) = 0;  // 1 is full

 protected:
    // Which of several bars a ratio ends in.
    struct Level {
        int count = 0;      // bars left behind it
        float percent = 1;  // of its own, 0 … 1
    };
    static Level levelOf(float ratio, int barCount);

    void setPictures(const std::string& background, const std::string& lag, const std::string& front);
    void fill(float share);

    engine::Sprite* background = nullptr;
    engine::Sprite* lagBar = nullptr;

 private:
    engine::Sprite* frontBar = nullptr;
    engine::Rect lagRect;
    engine::Rect frontRect;
};

class BossHp3 : public MonsterHp {
 public:
    void setMaxHpCount(int bars);
    int backupHpCount() const { return level.count; }
    float getPercent() const { return level.percent; }
    void initSprite();
    void updateHp(float ratio) override;

 private:
    int maxHpCount = 1;
    Level level;
};

// With the number of the bars that are left.
class BossHp2 : public MonsterHp {
 public:
    BossHp2(int style, int barCount);
    void updateHp(float ratio) override;

 private:
    void showBars(int behind);

    const int style;
    const int barCount;
    int count = 0;
    NumericLabel* countLabel;
};

class EliteHp3 : public MonsterHp {
 public:
    explicit EliteHp3(int style);
    void updateHp(float ratio) override { fill(ratio); }
};
