#pragma once

#include "Classes/Scene/NextScene.h"
#include "Classes/UI/Screen.h"

namespace qd {
struct SurvivalEndData;
}

// Two players face each other while both load. It connects to the server of the match, has the battle made, and opens
// it when everybody is there.
class SurvivalChallengeLoadingUI : public Screen<SurvivalChallengeLoadingUI> {
 public:
    void initFields() override;
    void onEnter() override;
    void update(float dt) override;

    void setData(Str opponentName, int opponentLevel, unsigned costTplId, unsigned templateId, unsigned stageId);
    void setImageData(unsigned avatarTmplId, unsigned partner1TmplId, unsigned partner2TmplId);  // the opponent's
    void startConnect(Str host, int port);

 private:
    void createInstance();
    void enterBattle();
    void onEndBefore(const qd::SurvivalEndData&);
    void giveUp();
    void leave();

    Child<Node> project{this, "ProjectNode_1"};
    Child<Text> myName{this, "txtPlayer1"};
    Child<Text> otherName{this, "txtPlayer2"};
    Child<Text> myProgress{this, "LoadingProgressMy"};
    Child<Text> otherProgress{this, "LoadingProgressOther"};
    Child<Text> myLevel{this, "heitiao/txtPlayer1Level"};
    Child<Text> otherLevel{this, "heitiao/txtPlayer2Level"};
    Child<Node> currencies[2]{{this, "heitiao/coin"}, {this, "heitiao/diamond"}};
    Child<Text> points{this, "heitiao/txtRewardAmount_Copy_Copy"};
    Child<Text> reward{this, "heitiao/txtRewardAmount"};
    Child<ImageView> mine[3]{{this, "player1_1"}, {this, "player1_2"}, {this, "player1_3"}};
    Child<ImageView> others[3]{{this, "player2_1"}, {this, "player2_2"}, {this, "player2_3"}};
    Child<Node> rays{this, "spineNode"};
    Child<Node> versus{this, "ImageVS"};

    unsigned stageId = 0;
    uint64_t instanceId = 0;  // once the fight has begun
    bool isReady = false;     // all is loaded
    BattleStart battle;
};
