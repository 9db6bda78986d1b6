#pragma once

#include "Classes/Object/Spell/Chain/ChainView.h"

// A beam from the caster to a target. It strikes at each "interval" and keeps an effect on both ends, until its "time"
// is over, one of them dies, or "ChannelObjectEnd" names the caster.
class ChannelObject : public ChainView {
 public:
    static ChannelObject* create(qd::GameAction* step) { return make<ChannelObject>(step); }
    using ChainView::ChainView;

    void run(qd::GeneralGameObject* target);

 private:
    void advance(float dt) override { autoDrawAnimation(dt); }
    void autoDrawAnimation(float dt);
    void tidy() override;

    qd::Id targetId = 0;
    qd::Id casterEffect = 0;
    qd::Id targetEffect = 0;
    float sinceStrike = 0;
};
