#pragma once

#include "hud/HudWidget.h"

// Two partners with their health and lives. A tap on the group that waits sends it into the field.
class PartnerBattleGroupUI : public Hud<PartnerBattleGroupUI> {
 public:
    void refreashData();                        // hides when the group is empty
    void switchAnotherGroup();                  // it has left the field, and counts down until it may return
    void setCanTouch() { setTouchable(true); }  // if it is the one that waits
    void setCantTouch() { setTouchable(false); }

 private:
    struct Slot {
        Slot(KLWidget* panel, const std::string& number);
        void show(const qd::GamePartner*) const;
        void showHp(const qd::GamePartner&) const;
        void showLives(const qd::GamePartner&) const;
        void showRecovery(const qd::GamePartner&) const;
        void centre(bool alone) const;

        Child<Node> frame;
        Child<ImageView> head;
        Child<Node> death;
        Child<Node> track;
        Child<Node> flag;
        Child<LoadingBar> bar;
        NumericLabel* lives = nullptr;
        float homeX = 0;
    };

    void wire() override;
    void refresh() override { refreashData(); }
    void hearPartners();
    void setTouchable(bool);
    qd::GamePartner* partnerIn(int slot) const { return hud::partnerAt(2 * group + slot); }
    const Slot* slotOf(qd::Id partner) const;

    Child<Widget> clickNode{this, "clickNode"};
    Child<Node> coolDown{this, "cooldownNode"};
    Child<Node> coolDownPlace{coolDown, "Node_2"};
    Child<Node> letterPlate{this, "letterPlate"};
    Child<Node> letterA{this, "Text-Azu"};
    Child<Node> letterB{this, "Text-Bzu"};
    Slot slots[2]{{this, "1"}, {this, "2"}};
    NumericLabel* secondsLeft = nullptr;
    Node* callHint = nullptr;  // beside it, since whoever waits is half faded
    int group = 0;
};
