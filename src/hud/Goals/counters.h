// How far the player has come, for each kind of goal.
#pragma once

#include "hud/Goals/StageCountDownUI.h"

// The way through a stage, in per cent.
class SceneProgressUI : public Hud<SceneProgressUI> {
 public:
    void setAllProgress(float all);  // 0 hides it
    void addProgress(float step);
    void complete() { addProgress(total - progress); }

 private:
    void wire() override;
    void showProgress();

    Child<LoadingBar> bar{this, "LoadingBar_3"};
    Child<Node> numberPlace{this, "Text_123"};
    NumericLabel* number = nullptr;
    float total = 100;
    float progress = 0;
};

// A defence: the wave, how many got through, and the health of what is guarded. Each appears with its total.
class MonsterWaveUI : public Hud<MonsterWaveUI> {
 public:
    void setCurMonsterWave(int number) { wave->setString(std::to_string(number)); }
    void setMonsterWaveAll(int count);
    void setEscapeNumAll(int count);
    bool countsEscapes() const { return allowedEscapes > 0; }
    void addEscapeNum();  // never more than are allowed: the field lives on behind a defeat
    void trackMonster(unsigned tmplId) { trackedTmplId = tmplId; }
    void setAllHp(int total);
    void setCurHp(int hp);

 private:
    void wire() override;
    const qd::GameMonster* ifTracked(const qd::GameObject*) const;

    Child<Node> wavePanel{this, "Image_1"};
    Child<Text> wave{wavePanel, "Text_CurMonsterWave"};
    Child<Text> waves{wavePanel, "Text_MonsterWaveAll"};
    Child<Node> escapePanel{this, "Image_2"};
    Child<Text> escaped{escapePanel, "Text_EscapeNum"};
    Child<Text> escapesAllowed{escapePanel, "Text_EscapeNumAll"};
    Child<Node> hpPanel{this, "Image_3"};
    Child<LoadingBar> hpBar{hpPanel, "LoadingBar_7"};
    Child<Text> hpPercent{hpPanel, "Text_curHpPer"};
    int escapedCount = 0;
    int allowedEscapes = 0;
    int totalHp = 0;
    unsigned trackedTmplId = 0;
};

// A hunt: whom, how many of how many, and the time if there is a limit.
class KillMonsterUI : public Screen<KillMonsterUI, CountDownWidget> {
 public:
    void setMonsterName(Str text) { name->setString(text); }
    void setMonsterCount(int count) { target->setString("/" + std::to_string(count)); }
    void setCount(int count) { killed->setString(std::to_string(count)); }
    void showTimeView() { timePanel->setVisible(true); }
    void setSumTime(int seconds) override { time->setString(std::to_string(seconds) + "s"); }

 private:
    void wire() override;

    Child<Text> name{this, "Image_2/collectMonsterName"};
    Child<Text> target{this, "Image_2/collectSum"};
    Child<Text> killed{this, "Image_2/collectedCount"};
    Child<Node> timePanel{this, "Image_6"};
    Child<Text> time{timePanel, "leftTime"};
};

// A salvage: what, how many of how many, and the time if there is a limit.
class CollectInstanceTipsUI : public Screen<CollectInstanceTipsUI, CountDownWidget> {
 public:
    void setDropItemName(Str text) { name->setString(text); }
    void setTargetCollectCount(int count);
    void setSumTime(int seconds) override;  // less than 0: no limit

 private:
    void wire() override;

    Child<Text> name{this, "collectItemName"};
    Child<Text> target{this, "collectSum"};
    Child<Text> collected{this, "collectedCount"};
    Child<Text> time{this, "leftTime"};
    Child<Node> timeParts[3]{{this, "label"}, {this, "Image_6"}, {this, "Image_7"}};
    int targetCount = 0;
};
