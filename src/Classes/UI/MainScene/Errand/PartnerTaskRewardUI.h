// What an errand may bring, its chests, and what was in them.
#pragma once

#include "Classes/UI/Popup.h"
#include "Classes/UI/Screen.h"

namespace qd {
class GameAvatar;
class GamePartner;
class GamePartnerTask;
}  // namespace qd

// What may lie in the plain and in the rich chests. Any tap beside the things closes it.
class PartnerTaskPossibleRewardUI : public Screen<PartnerTaskPossibleRewardUI> {
 public:
    void initWithTask(const qd::GamePartnerTask*);
    void initFields() override;

 private:
    Popup body{this, "body"};
    Child<Widget> backdrop{this, "panelShader"};
    Child<Node> plainRow{this, "body/baseDropNode"};
    Child<Node> richRow{this, "body/extraDropNode"};

    uint32_t chapterId = 0;
};

// The chests that the partners have brought, and the button that opens them all.
class PartnerTaskRewardUI : public Screen<PartnerTaskRewardUI> {
 public:
    void initWithTask(const qd::GamePartnerTask*);
    void initFields() override;
    void onEnter() override;

 private:
    void layOutChests(const char* stem, int most, int count, int apart);

    Child<Widget> backdrop{this, "panelShader"};
    Child<Node> ribbon{this, "ribbon"};
    Child<Node> light{this, "light"};
    Child<Node> stage{this, "bgSpine"};
    Child<Button> openButton{this, "btn-open"};

    uint32_t chapterId = 0;
};

struct TaskGetRewardData {
    std::string title;
    std::vector<std::pair<qd::GameAvatar*, uint64_t>> avatarExp;
    std::vector<std::pair<qd::GamePartner*, uint64_t>> partnerExp;
    std::vector<std::pair<uint32_t /*money template*/, uint64_t>> money;
    std::vector<std::pair<uint32_t /*item template*/, uint16_t>> items;
};

// Experience, money and items, one below the other. It is filled, then shown with easeShow().
class PartnerTaskGetRewardUI : public Screen<PartnerTaskGetRewardUI> {
 public:
    void initWithTaskData(const TaskGetRewardData&);
    void easeShow();
    void easeHide();

    void initFields() override;

 private:
    Child<Widget> backdrop{this, "PanelBg"};
    Child<Node> rays{this, "rays"};
    Child<Text> title{this, "txt-title"};
    Child<Node> listFrame{this, "img-grey"};
    Child<ScrollView> list{this, "scroll"};
    Child<Button> okButton{this, "btnOK"};
    bool closing = false;
};
