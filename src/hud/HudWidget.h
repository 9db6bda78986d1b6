#pragma once

#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/UI/Screen.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "hud/events.h"

// The base of the HUD's widgets: children of one layout that follow the battle by its events. They have no place on
// the window stack, and the tutorial doesn't hear them come and go.
class HudWidget : public KLWidget {
 public:
    void lift() override {}
    void initFields() final;  // wires it, once; at the latest when it enters the stage
    void onEnter() override;
    void onExit() override;

 protected:
    virtual void wire() {}
    // Its timers stand still from "TimePause" to "Resume".
    void pauseWithBattle();

 private:
    bool wired = false;
};

template <class T>
using Hud = Screen<T, HudWidget>;

// Each is null where there is none, as when a widget is looked at outside a battle.
namespace hud {

qd::GameAvatar* avatar();
qd::GameInstance* instance();
qd::GamePartner* partnerAt(int location);
qd::GamePartner* activePartner(int n);  // 0 or 1 of the group in the field

int partnerGroup();
int secondsLeft();  // of the battle's time limit

// An empty number of picture letters in a node of the layout.
NumericLabel* addDigits(Node* holder, const DigitFont&, Vec2 anchor, float margin = -2);
// The same where a hidden node of the layout stands.
NumericLabel* digitsInPlaceOf(Node* placeholder, const DigitFont&, float margin = -2);
// Shows a part of a sprite's picture, which no longer shows itself.
ProgressTimer* addSweep(Node* holder, Sprite*, Vec2 at, int z = 0);
void addLoopingSkeleton(Node* holder, int skeletonId);
// What is pressed while the hero can't, as during a skill, a blow or a talk, is kept and follows as soon as she can.
void inTurn(Node* button, Fn<> act);
// Whether a finger lies on a node's picture.
bool covers(const Node&, const Touch&);

}  // namespace hud
