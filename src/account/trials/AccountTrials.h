#pragma once

#include "account/AccountFeature.h"
#include "account/trials/GameElementInstance.h"

namespace qd {

// The trials of the elements.
class AccountTrials : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
    static void addReplies(Replies& replies);

    GameElementInstance& getElementInstance();
    void beginDay() override { getElementInstance().beginDay(); }

    void handle_getElementInstance(MessageGetElementInstance& reply) { getElementInstance().getElementInstance(reply); }
    void handle_startElementInstance(MessageStartElementInstance& reply) {
        getElementInstance().startElementInstance(reply);
    }
    void handle_endElementInstance(MessageEndElementInstance& reply) { getElementInstance().endElementInstance(reply); }
    void handle_sweepElementInstance(MessageSweepElementInstance& reply) {
        getElementInstance().sweepElementInstance(reply);
    }

 private:
    Ref<GameElementInstance> trials;
};

}  // namespace qd
