#pragma once

#include "Classes/UI/MainScene/Survival/PhaseBadge.h"

namespace qd {
struct FightCostMode;
}

// A stake: what it costs, and what a win brings.
class SurvivalModeComponentUI : public Screen<SurvivalModeComponentUI> {
 public:
    void setData(const qd::FightCostMode&, int winPoints);
    void setCallback(TouchHandler handler) { panel->setTouchListener(std::move(handler)); }
    void setButtonTag(int tag) { panel->setTag(tag); }

    void normal() { mark(false, false); }
    void choose() { mark(true, false); }
    void unable() { mark(false, true); }

 private:
    void mark(bool isChosen, bool isUnable);
    void showFinanceImage(unsigned moneyTmplId, unsigned modeId);

    Child<Widget> panel{this, "panel"};
    Child<Node> chosenMark{panel, "choose"};
    Child<Node> unableMark{panel, "unable"};
    Child<Text> reward{panel, "txtRewardAmount"};
    Child<Text> points{panel, "txtPointsAmount"};
    Child<Text> cost{panel, "txtCostAmount"};
    // Beside the reward, beside the price, and what an odd and an even mode show of it.
    Child<Node> coins[4]{
        {panel, "ImageCoinReward"}, {panel, "ImageCoin"}, {panel, "ImageModeCoin"}, {panel, "ImageModeCoin2"}};
    Child<Node> diamonds[4]{{panel, "ImageDiamondReward"},
                            {panel, "ImageDiamond"},
                            {panel, "ImageModeDiamond"},
                            {panel, "ImageModeDiamond2"}};
};

// The pier: the player's phase and stars, the stakes, and the way to a match against another player.
class SurvivalChallengeMainUI : public Screen<SurvivalChallengeMainUI> {
 public:
    void initFields() override;
    void refresh() override;
    void onEnter() override;
    void onExit() override;
    void onGainFocus() override;
    void setData(unsigned templateId);  // the server has told how the player stands

 private:
    void freshData(int mode);
    void onTouchButton(Widget* sender, TouchType type);
    bool isEnter() const;  // else the player is told why not
    void start();
    void enterLoading(qd::Id instanceId);
    const qd::SurvivalChallengeTemplate* rules() const;

    Child<SurvivalModeComponentUI> modes[4]{{this, "mode1"}, {this, "mode2"}, {this, "mode3"}, {this, "mode4"}};
    PhaseBadge phase{this, "star"};
    Child<Node> spareName{this, "TextName"};
    Child<Node> spareNamePicture{this, "ImageName"};
    Child<Text> levelPoints{this, "baitiao1/txtLevelPoints"};
    Child<Text> level{this, "txtLevelPoints_Copy"};
    Child<Text> vigourPrice{this, "vigourPrice/amount"};
    Child<Button> startButton{this, "GameStartBtn"};
    Child<Button> ruleButton{this, "RuleBtn"};
    Child<Button> shopButton{this, "ShopBtn"};
    unsigned templateId = 0;
    int chosenMode = 1;
    bool isFirstEntry = true;
};
