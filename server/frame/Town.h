#pragma once

#include <functional>
#include <mutex>

#include "frame/Feature.h"

namespace server {

// The game's rules at work on a store, one transaction at a time, for whichever thread asks. It knows no wire and no
// password.
class Town {
 public:
    // Throws Refused when the store cannot be opened.
    explicit Town(const std::string& folder, std::string giftsFile = "server/newcomer.json");

    // The whole reply to a request of a player; for a refusal its "err" is below 0. A number above 0 that comes again
    // gets the reply that it got before.
    Json answer(const std::string& accountId, const Json& request, int64_t number = 0);

    // Does something as a player, outside any request. What is thrown undoes it, and goes on to the caller.
    void act(const std::string& accountId, const std::function<void(Turn&)>& work);
    void transact(const std::function<void(Store&)>& work);  // inside another, it is part of that one

    std::string addPlayer(const std::string& name);  // the account; a name that is taken gets a number
    void found();                                    // gives the store what it lacks of townsfolk and features
    void keepCopy();                                 // of the store as it is now

    // To keep others out between two transactions.
    void lock() { mutex.lock(); }
    void unlock() { mutex.unlock(); }

    std::string mishap();

 private:
    Json play(const std::string& accountId, const Json& request, int64_t number, const Operation& operation);

    std::recursive_mutex mutex;
    Store store;
    const std::string giftsFile;
    int depth = 0;  // of transactions
};

int opOf(const Json& request);  // 0 when it names none

// The reply that tells what `work` gives, or why it was refused.
Json replyOf(int op, const std::function<Json()>& work);

}  // namespace server
