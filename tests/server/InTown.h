// The server by itself, with the sample game's tables: no wire, no client.
#pragma once

#include <gmock/gmock.h>

#include <optional>

#include "base/clock.h"
#include "frame/Town.h"

namespace server {

// Two players of the sample account (content/server/veteran.json), on a Wednesday morning.
class InTown : public testing::Test {
 public:
    InTown();
    ~InTown() override;

    // The reply to a request of `me`. In its keys "$hero", "$partner", "$weapon" and "$2001" stand for the ids of the
    // current hero, the first fighting partner, the hero's weapon and that stack of the bag; "$other" for the other
    // account.
    Json ask(int op, const std::string& keys = "{}");
    Json askAs(const std::string& accountId, int op, const std::string& keys = "{}");
    int refusal(int op, const std::string& keys = "{}") { return -ask(op, keys)["err"].get<int>(); }  // 0: none

    void act(const std::function<void(Turn&)>& work) { town->act(me, work); }
    int64_t money(const char* currency);
    int count(uint32_t itemId);
    int win(int stageId);  // the refusal, if any
    void passHours(double hours) { clock.advance(hours * secondsAnHour); }

    std::string stored();
    Json request(const std::string& accountId, int op, const std::string& keys);

    const std::string folder;
    std::vector<Json> heard;  // what `me` has been answered, but for logins
    base::ManualClock clock;
    std::optional<Town> town;
    std::string me, other;
};

// A request that `me` may make. Each of its keys is spoilt in turn: missing, mistyped, negative, huge, or naming what
// is another player's. The server must refuse, and leave the store as it was. A feature lists its own in its own file:
//
//     INSTANTIATE_TEST_SUITE_P(Mail, Spoilt, testing::Values(Good{246, R"({"mailId": "$hero"})"}, …));
struct Good {
    int op = 0;
    std::string keys = "{}";
    std::set<std::string> lenient;          // keys that may be missing, or may have such a value: those need no refusal
    std::function<void(InTown&)> before;    // what the request needs first
    std::function<Json(InTown&)> moreKeys;  // those that are known only then
};
void PrintTo(const Good& good, std::ostream* out);

class Spoilt : public InTown, public testing::WithParamInterface<Good> {};

// The answer to a good request, spoilt in the same way on its way to the game, which must bear it (replies_test.cpp).
void spoilReplyTo(InTown& town, const Json& request, const std::string& area);

}  // namespace server
