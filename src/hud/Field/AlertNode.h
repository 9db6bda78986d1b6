#pragma once

#include "hud/HudWidget.h"

// The place where a jumping boss will land. While the hero carries a lamp post it offers to plant it there.
class AlertNode : public Node {
 public:
    static AlertNode* create(qd::Id bossId) { return make<AlertNode>(bossId); }
    explicit AlertNode(qd::Id bossId);
    ~AlertNode() override;

    void showLampButton();
    void onUseLamp();

 private:
    void makeLampButton();
    void plantLamp(BattleField&);
    void nameItsKey();

    qd::Id bossId;
    Ref<Button> lampButton;  // beside this node, and with it on and off the stage
    Listeners listeners;
};
