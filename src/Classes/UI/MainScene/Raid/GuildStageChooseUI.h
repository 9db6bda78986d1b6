#pragma once

#include "Classes/UI/Rows.h"

class NumericLabel;
namespace qd {
class GameGuildChapter;
class GameGuildStage;
}  // namespace qd

// A chapter in the list: how far it is, and what it brings to be done in time. It draws itself anew when the server
// tells of it.
class GuildChapterItem : public Screen<GuildChapterItem> {
 public:
    void initWithChapter(uint32_t chapterId);

    void initFields() override;
    void refresh() override;

 private:
    void showBonus(const qd::GameGuildChapter&);

    Child<ImageView> plate{this, "imgBg1"};
    Child<Text> title{this, "txtTitle"};
    Child<Node> bonus{this, "bonus"};
    Child<Text> time{bonus, "txtTime"};
    Child<ImageView> moneyIcon{bonus, "imgMoney"};
    Child<Text> money{bonus, "txtMoney"};
    Child<LoadingBar> progress{this, "progress"};
    Child<Node> progressPlace{this, "txtProgress"};
    Child<Text> closed{this, "txtNoActive"};
    Child<Text> terms{this, "terms"};  // of one that is closed
    Child<Node> shade{this, "panelShader"};
    NumericLabel* percent = nullptr;

    uint32_t chapterId = 0;
};

// A stage on the chapter's map, with the damage done to the one that is being fought for.
class GuildStageItem : public Screen<GuildStageItem> {
 public:
    void initWithGuildStage(const qd::GameGuildStage&);

 private:
    Child<Button> active{this, "imgActive"};
    Child<Button> inactive{this, "imgNoActive"};
    Child<Node> barBack{this, "imgProgressBg"};
    Child<LoadingBar> bar{this, "progress"};
};

// The guild's raids: the chapters on the left, the chosen one's map on the right.
class GuildStageChooseUI : public Screen<GuildStageChooseUI> {
 public:
    void initFields() override;
    void refresh() override;
    void onEnter() override;
    void update(float) override;

 private:
    void askServer(bool wait);
    void select(uint32_t chapterId);
    void chooseChapter();
    void showChapter();
    void showStages(qd::GameGuildChapter&);
    void showState(const qd::GameGuildChapter&);

    Child<Widget> backdrop{this, "panelShader"};
    Child<Button> closeButton{this, "btnClose"};
    Child<Text> title{this, "txtTitle"};
    Child<Text> titleShadow{this, "txtTitleShadow"};
    Child<Node> moreAbove{this, "imgUp"};
    Child<Node> moreBelow{this, "imgDown"};
    Child<ImageView> map{this, "spriteLine"};
    Child<Node> stages{this, "panelStages/stages"};
    Child<Node> arrow{this, "panelStages/imgArrow"};
    Child<Button> rules{this, "btnRule"};
    Child<Button> open{this, "btnReset"};
    Child<Text> openCaption{open, "txtReset"};
    Child<Button> damage{this, "btnDamage"};
    Child<Button> booty{this, "btnReward"};
    Child<Node> battlesCaption{this, "lbRemainTimes"};
    Child<Text> battles{this, "txtRemainTimes"};
    Child<Node> timeCaption{this, "lbRemainTime"};
    Child<Text> time{this, "txtRemainTime"};
    Child<Text> over{this, "txtOver"};
    Rows<GuildChapterItem, uint32_t> chapters{this, "panelChapter", {355, 100}};
    std::vector<GuildStageItem*> stageItems;  // of the chapter on the map
    uint32_t mapped = 0;                      // which that is

    static uint32_t chosen;  // for the next time, too; of a guild that was left it means as little as none
};

// Asks before the guild's funds open a chapter, or begin it anew.
class GuildOpenChapterConfirmUI : public Screen<GuildOpenChapterConfirmUI> {
 public:
    void setData(uint32_t chapterId);

    void initFields() override;

 private:
    Child<Widget> backdrop{this, "panelShader"};
    Child<Button> cancel{this, "btnCancel"};
    Child<Button> confirm{this, "btnConfirm"};
    Child<Node> opening{this, "panelOpen"};
    Child<Text> openingPrice{opening, "txt4"};
    Child<Text> openingFunds{opening, "txt7"};
    Child<Node> anew{this, "panelReset"};
    Child<Text> progress{anew, "txt3"};
    Child<Text> anewPrice{anew, "txt5"};
    Child<Text> anewFunds{anew, "txt8"};

    uint32_t chapterId = 0;
};

class GuildStageRuleTipsUI : public Screen<GuildStageRuleTipsUI> {
 public:
    void initFields() override;

 private:
    Child<Widget> backdrop{this, "panelShader"};
    Child<Button> closeButton{this, "btnClose"};
    Child<ScrollView> view{this, "scroll"};
    Child<Text> text{view, "txtContent"};
};
