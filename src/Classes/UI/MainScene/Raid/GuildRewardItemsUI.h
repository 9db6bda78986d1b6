#pragma once

#include "Classes/UI/MainScene/Item/ItemButtonUI.h"
#include "Classes/UI/Rows.h"

class NumericLabel;
struct BootyQueue;

// A piece of the guild's booty. In a chapter's list a member queues for it; in the officers' it is given away.
class GuildRewardUIItem : public Screen<GuildRewardUIItem> {
 public:
    void initWithRewardItem(uint32_t chapterId, uint32_t itemId);
    void initWithRewardItem(uint32_t itemId) { initWithRewardItem(0, itemId); }

    void initFields() override;
    void refresh() override;

 private:
    void apply();

    Child<Text> name{this, "txtName"};
    Child<Text> count{this, "txtCount"};
    Child<ItemButtonUI> item{this, "item"};
    Child<Button> applyButton{this, "btnApply"};
    Child<Button> appliedButton{this, "btnApplyed"};
    Child<Button> infoButton{this, "btnInfo"};
    Child<Button> giveButton{this, "btnGive"};

    uint32_t chapterId = 0;  // 0: in the officers' list
    uint32_t itemId = 0;
};

// What a chapter's bosses may leave to the guild.
class GuildRewardItemsUI : public Screen<GuildRewardItemsUI> {
 public:
    void initWithChapter(uint32_t chapterId);

    void initFields() override;

 private:
    Child<Widget> backdrop{this, "panelShader"};
    Child<Button> closeButton{this, "btnClose"};
    Rows<GuildRewardUIItem, uint32_t> items{this, "panelItems", {556, 80}};

    uint32_t chapterId = 0;
};

// All that is in store, for the officers.
class GuildRewardDistributeUI : public Screen<GuildRewardDistributeUI> {
 public:
    void showStore();  // as the account knows it

    void initFields() override;
    void onEnter() override;

 private:
    Child<Widget> backdrop{this, "panelShader"};
    Child<Button> closeButton{this, "btnClose"};
    Child<Node> nothing{this, "empty"};
    Rows<GuildRewardUIItem, uint32_t> items{this, "panelItems", {470, 80}};
};

// One who waits.
class GuildRewardApplicantItem : public Screen<GuildRewardApplicantItem> {
 public:
    void initWithData(uint64_t accountId, int place);

    void initFields() override;

 private:
    Child<Text> level{this, "memberInfoItem/level"};
    Child<Text> name{this, "memberInfoItem/name"};
    Child<Node> placeNode{this, "txtIndex"};
    NumericLabel* place = nullptr;
};

// The queue for one piece.
class GuildRewardApplicantsUI : public Screen<GuildRewardApplicantsUI> {
 public:
    void initWithItem(const BootyQueue&);

    void initFields() override;
    void refresh() override;

 private:
    void withdraw();

    Child<Widget> backdrop{this, "panelShader"};
    Child<Button> closeButton{this, "btnClose"};
    Child<ItemButtonUI> item{this, "item"};
    Child<Text> stack{this, "txtItemNum"};
    Child<Text> ownPlace{this, "txtIndex"};
    Child<Button> withdrawButton{this, "btnApply"};
    Rows<GuildRewardApplicantItem, std::pair<uint64_t, int>> applicants{this, "panel", {455, 63}};

    uint32_t chapterId = 0;
    uint32_t itemId = 0;
};
