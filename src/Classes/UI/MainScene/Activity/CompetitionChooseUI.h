#pragma once

#include "Classes/UI/Rows.h"
#include "proto/activity_messages.h"

struct GuideEvent;

// A running competition, with the time until it ends. Then it is over, turns grey and takes no tap.
class CompetitionChoosePanelUI : public Screen<CompetitionChoosePanelUI> {
 public:
    void setActZone(const qd::ActZone&);
    Button* getButton() const { return enterButton; }
    void guideButton(GuideEvent*);

    void initFields() override;
    void onEnter() override;
    void update(float dt) override;

 private:
    void choose() const;
    void setOver(bool isOver);

    Child<ImageView> panel{this, "Image_3"};
    Child<Text> name{panel, "Text_1"};
    Child<Text> nameShadow{panel, "Text_1_Copy"};
    Child<Text> endsLabel{panel, "ends"};
    Child<Text> timeText{panel, "Text_3_Copy"};
    Child<ImageView> picture{panel, "Image_5"};
    Child<Button> enterButton{panel, "Button_2"};
    qd::ActZone zone;
    bool wasOver = false;
};

// The competitions of the day.
class CompetitionChooseUI : public Screen<CompetitionChooseUI> {
 public:
    void setData(const std::vector<qd::ActZone>& running);
    CompetitionChoosePanelUI* getItemByIndex(int index) const;  // null when it isn't in sight

    void initFields() override;
    void refresh() override;
    void onExit() override;
    void onGainFocus() override;

 private:
    Rows<CompetitionChoosePanelUI, qd::ActZone> panels{this, "Panel_2", {775, 220}};
    std::vector<qd::ActZone> zones;
};
