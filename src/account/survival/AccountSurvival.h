#pragma once

#include "account/AccountFeature.h"
#include "account/GameSurvivalChallenge.h"

namespace qd {

// The matches against other players.
class AccountSurvival : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
    static void addReplies(Replies& replies);

    void beginDay() override;
    GameSurvivalChallenge* getChallenge() const;  // the current one; null without its record
};

}  // namespace qd
