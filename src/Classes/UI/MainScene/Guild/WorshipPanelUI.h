// Offerings: a member honours another with one, and gains energy; the other collects gold for it.
#pragma once

#include "Classes/Template/GuildTemplate.h"
#include "Classes/UI/MainScene/Guild/guild_widgets.h"
#include "Classes/UI/Popup.h"

// One kind of offering, with its price and what it gives.
class WorshipItemUI : public Screen<WorshipItemUI> {
 public:
    void setWorshipData(const qd::GuildWorship&, uint64_t member);
    void initFields() override;

 private:
    void offer() const;

    Child<Node> card{this, "bg1"};
    Child<Text> energy{card, "amount"};
    Child<Text> energyShadow{card, "energy"};
    Child<Node> freeLook{card, "free"};
    Child<Node> goldLook{card, "gold"};
    Child<Node> gemsLook{card, "superMoney"};
    Child<Text> price{this, "amount"};
    Child<Text> free{this, "txtFree"};
    Child<Sprite> moneyIcon{this, "icon"};
    Child<Widget> panel{this, "panel"};
    uint64_t memberId = 0;
    uint8_t type = 0;
};

// The three kinds, for one member.
class WorshipPanelUI : public Screen<WorshipPanelUI> {
 public:
    void setMember(uint64_t account);
    void initFields() override;
    void refresh() override;
    void onGainFocus() override;

 private:
    Child<Widget> backdrop{this, "panel"};
    Child<WorshipItemUI> items[3]{{this, "worshipItem0"}, {this, "worshipItem1"}, {this, "worshipItem2"}};
    uint64_t memberId = 0;
};

// How much energy an offering has brought.
class WorshipRewardConfirmUI : public Screen<WorshipRewardConfirmUI> {
 public:
    void setCount(uint32_t count) { this->count->setString(std::to_string(count)); }
    void initFields() override;

 private:
    Child<Widget> backdrop{this, "panel"};
    Child<Text> count{this, "count"};
    Child<Button> confirmButton{this, "btnConfirm"};
};

// The collecting box: what others have offered.
class WorshipRewardPanelUI : public Screen<WorshipRewardPanelUI> {
 public:
    void initFields() override;
    void refresh() override;

 private:
    Child<Widget> backdrop{this, "panel"};
    Child<Button> rewardButton{this, "btnReward"};
    Child<Node> mark{this, "tixing"};
    Child<Text> gold{this, "gold"};
    Child<Text> worshipCount{this, "worshipCount"};
};
