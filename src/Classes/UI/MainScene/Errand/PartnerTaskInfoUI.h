#pragma once

#include "Classes/UI/MainScene/Errand/ErrandPay.h"
#include "Classes/UI/MainScene/Formation/HeadButton.h"
#include "Classes/UI/Rows.h"

class NumericLabel;
struct GuideEvent;

// A partner who might go: resting, chosen, or away on another errand.
class PartnerTaskPartnerItem : public Screen<PartnerTaskPartnerItem> {
 public:
    void initWithGamePartner(const qd::GamePartner*);
    void updateTaskStatus(bool chosen);
    uint64_t getPartnerId() const { return head->getFighterId(); }
    bool isSelected() const { return selected; }  // or away

    void initFields() override;

 private:
    Child<HeadButton> head{this, "partner"};
    Child<Node> chosenMark{this, "img-chosen"};
    Child<Node> busyMark{this, "img-busy"};
    Child<Text> nameText{this, "text-partner-name"};
    Child<Text> strengthText{this, "text-power-number"};
    Child<Text> statusText{this, "text-status"};
    Child<Text> busyTime{this, "text-busy-time"};
    Child<Node> shade{this, "panel-grey"};

    bool selected = false;
};

// One errand that is on offer: who is to go, what it pays, and how lucky they will be. For money it is swapped for
// another. It closes when the errand has begun.
class PartnerTaskInfoUI : public Screen<PartnerTaskInfoUI> {
 public:
    void initWithTask(const qd::GamePartnerTask*);

    // --- The tutorial ---
    uint32_t getChapterId() const { return chapterId; }
    Button* getStartButton() const { return startButton; }
    Text* getRecommondText() const { return recommendLabel; }
    PartnerTaskPartnerItem* getPartnerItem(int partnerTmplId);  // scrolls to it; null for a stranger
    void guidePartnerItemClick(PartnerTaskPartnerItem*, GuideEvent*);
    void guideStartButtonClick(GuideEvent*) { start(); }

    void initFields() override;
    void onEnter() override;

 private:
    HeadButton* slotWith(uint64_t partnerId) const;  // 0: the first empty one
    void toggle(uint64_t partnerId);
    void emptySlot(HeadButton&);
    void updateSelectedPartner();
    void showChoiceInRows();
    void onTaskUpdated(const qd::GamePartnerTask&);
    void start();
    void offerAnother();
    void showPossibleRewards() const;

    Rows<PartnerTaskPartnerItem> partners{this, "partnerList", {333, 108}};
    Child<Text> title{this, "text-title"};
    Child<ImageView> rank{this, "img-rank"};
    Child<Text> timeText{this, "text-time-number"};
    Child<Text> strengthText{this, "text-power-number"};
    Child<Text> recommendLabel{this, "text-partnerRecommend"};
    Child<Text> names[3]{{this, "text-partner-name1"}, {this, "text-partner-name2"}, {this, "text-partner-name3"}};
    Child<HeadButton> slots[3]{{this, "partner1"}, {this, "partner2"}, {this, "partner3"}};
    Child<Node> plusMarks[3]{{this, "imgPlus1"}, {this, "imgPlus2"}, {this, "imgPlus3"}};
    Child<Widget> luckPanel{this, "Panel_MF"};
    Child<Node> luckHolder{luckPanel, "radio"};
    Child<Button> refreshButton{this, "btn-refresh"};
    Child<Button> startButton{this, "btn-start"};
    ErrandPay pay[4]{{this, "img-exp", "text-x-exp", "text-exp"},
                     {this, "img-gold", "text-x-gold", "text-gold"},
                     {this, "img-diamond", "text-x-diamond", "text-diamond"},
                     {this, "img-basicChest", "text-x-basicChest", "text-basicChest"}};

    NumericLabel* rateLabel = nullptr;
    uint32_t chapterId = 0;
    size_t slotCount = 0;
};
