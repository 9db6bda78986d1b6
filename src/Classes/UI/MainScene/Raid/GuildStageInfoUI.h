#pragma once

#include <optional>

#include "Classes/UI/Screen.h"
#include "account/raids/GameGuildChapter.h"

class NumericLabel;

// A raid's boss: what it is, how far it is worn down, what may be won, and who is about to fight it. One member at a
// time may; "Fight" claims the stage, then leads to the team.
class GuildStageInfoUI : public Screen<GuildStageInfoUI> {
 public:
    void initWithGuildStage(const qd::GameGuildStage&);
    // The server's answer to a claim, while this is open: the player's own goes on to the team.
    void onClaimed(const qd::GameGuildStage&);

    void initFields() override;
    void refresh() override;
    void onEnter() override;
    void onExit() override;
    void update(float) override;

 private:
    void showProgress(const qd::GameGuildChapter&, const qd::GameGuildStage&);
    void showButton(const qd::GameGuildChapter&, const qd::GameGuildStage&);
    void showHolder(const qd::GameGuildStage&);
    void fight();
    void enterAvatarChooseUI(const qd::GameGuildStage&);

    Child<Widget> backdrop{this, "panelShader"};
    Child<Button> closeButton{this, "btnClose"};
    Child<Text> title{this, "txtTitle"};
    Child<Text> titleShadow{this, "txtTitle_Shadow"};
    Child<ImageView> picture{this, "imgLogo"};
    Child<Text> description{this, "txtDesc"};
    Child<LoadingBar> progress{this, "progress"};
    Child<Node> progressPlace{this, "txtProgress"};
    Child<Text> dropsCaption{this, "dropsCaption"};
    Child<Node> drops{this, "dropItems"};
    Child<Node> holder{this, "prepare"};
    Child<ImageView> holderIcon{holder, "imgIcon"};
    Child<Node> holderLevelPlace{holder, "txtLevel"};
    Child<Text> holderName{holder, "txtName"};
    Child<Text> holderTime{holder, "isNext"};
    Child<Button> fightButton{this, "btnFight"};
    Child<Text> recommendedPower{this, "lbRecommendFight"};
    NumericLabel* percent = nullptr;
    NumericLabel* holderLevel = nullptr;

    std::optional<qd::GameGuildStage> shown;  // which one; the guild has the present state
};

// What a raid's battle has brought.
class GuildStageEndUI : public Screen<GuildStageEndUI> {
 public:
    void initWithBattleData(const qd::MessageEndGuildStage&);

    void initFields() override;

 private:
    Child<Node> rays{this, "rays"};
    Child<Node> wonRibbon{this, "ribbonWon"};
    Child<Text> title{this, "title"};
    Child<LoadingBar> progress{this, "progress"};
    Child<Text> added{this, "txtProgressAdd"};
    Child<Text> damage{this, "txtDamage"};
    Child<Text> money{this, "txtMoney"};
    Child<ImageView> moneyIcon{this, "imgMoney"};
    Child<Button> goOn{this, "btnContinue"};
    Child<Node> dropsCaption{this, "lbItem"};
    Child<Node> drops{this, "dropItems"};
};
