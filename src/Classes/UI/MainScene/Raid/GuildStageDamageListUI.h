#pragma once

#include "Classes/UI/Rows.h"
#include "Classes/UI/Widget/AccountInfoUI.h"
#include "proto/guild_messages.h"
#include "proto/raid_messages.h"

class NumericLabel;

// A member of the guild: in the ranking with the damage done, elsewhere alone.
class GuildStageDamageItem : public Screen<GuildStageDamageItem> {
 public:
    void setDataWithRankItem(const qd::GameGuildRankItem&, float percent);      // of what the best has done
    void setDataWithGuildMember(const qd::GuildMember&, int placeInQueue = 0);  // 0: in none

    void initFields() override;

 private:
    Child<Node> rankPlace{this, "rankNum"};
    Child<AccountInfoUI> user{this, "nodeUser"};
    Child<Node> barBack{this, "progressBg"};
    Child<LoadingBar> bar{this, "progress"};
    Child<Text> damage{this, "txtDamage"};
    NumericLabel* rank = nullptr;
};

// Who has hurt a chapter's bosses most.
class GuildStageDamageListUI : public Screen<GuildStageDamageListUI> {
 public:
    void initWithChapter(uint32_t chapterId);

    void initFields() override;

 private:
    void askServer(bool wait);
    void showPlaces();

    Child<Widget> backdrop{this, "panelShader"};
    Child<Button> closeButton{this, "btnClose"};
    Child<Node> nobody{this, "empty"};
    Rows<GuildStageDamageItem, qd::GameGuildRankItem> places{this, "panelDamage", {475, 62}};

    uint32_t chapterId = 0;
};

// To whom a piece of booty goes: the members, those who were here last on top.
class GuildMemberListUI : public Screen<GuildMemberListUI> {
 public:
    void setItem(uint32_t id) { itemId = id; }

    void initFields() override;
    void refresh() override;

 private:
    void offer(const qd::GuildMember&);

    Child<Widget> backdrop{this, "panelShader"};
    Child<Button> closeButton{this, "btnClose"};
    Rows<GuildStageDamageItem, qd::GuildMember> members{this, "panelItems", {475, 62}};

    uint32_t itemId = 0;
};
