#pragma once

namespace qd {

class GameAccount;
class Replies;
struct MessageGameInit;

// What the account keeps for one feature. Each has a folder of its own and is reached by its name, as in
// account().mail(), so that only those who use a feature see its header. It is made anew when the account is cleaned.
class AccountFeature {
 public:
    explicit AccountFeature(GameAccount& account) : account(account) {}
    AccountFeature(const AccountFeature&) = delete;
    virtual ~AccountFeature() = default;

    // Its share of the login snapshot. Items, stages and fighters stand already.
    virtual void load(const MessageGameInit&) {}
    // When the town's day turns: what counts by the day is at its start again.
    virtual void beginDay() {}
    // Before the account lets go of everything.
    virtual void onClean() {}

 protected:
    GameAccount& account;
};

}  // namespace qd
