#include "frame/Town.h"

#include <algorithm>
#include <cstdlib>

#include "base/files.h"
#include "base/log.h"
#include "player/newcomer.h"
#include "player/townsfolk.h"
#include "proto/op_names.h"

namespace server {
namespace {

constexpr int repliesKept = 16;  // for each player

// Of older ones only the number is left until the next login. What was done is not done again: the game has to log in
// anew, which tells it how things stand.
Json storedReply(Store& store, const std::string& accountId, int64_t number) {
    const auto rows =
        store.database().run("SELECT json FROM reply WHERE account = ? AND number = ?", {accountId, number});
    require(rows.empty() || !rows[0][0].empty(), Refused::loginAgain);
    return rows.empty() ? Json() : Json::parse(rows[0][0]);
}

void keepReply(Store& store, const std::string& accountId, int64_t number, const Json& reply) {
    store.database().run("INSERT INTO reply VALUES(?, ?, ?)", {accountId, number, reply.dump()});
    store.database().run(
        "UPDATE reply SET json = '' WHERE rowid ="
        " (SELECT rowid FROM reply NOT INDEXED WHERE account = ? ORDER BY rowid DESC LIMIT 1 OFFSET ?)",
        {accountId, repliesKept});
}

// To the minute only: most polls change nothing.
void noteVisit(Account& account) {
    constexpr int64_t secondsAMinute = 60;
    if (std::abs(now() - account.loginTime) >= secondsAMinute) account.loginTime = now();
}

}  // namespace

const Operation* findOperation(int op) {
    static const auto all = [] {
        std::map<int, Operation> byOp;
        for (const Feature& feature : features())
            for (const Operation& operation : feature.operations) byOp.try_emplace(operation.op, operation);
        return byOp;
    }();
    return seek(all, op);
}

int opOf(const Json& request) {
    const auto op = request.find("op");
    return op != request.end() && op->is_number_integer() && *op >= 0 && *op <= INT32_MAX ? op->get<int>() : 0;
}

Json replyOf(int op, const std::function<Json()>& work) {
    try {
        return with({{"err", 0}, {"op", op}}, work());
    } catch (const Refused& refused) {
        return {{"err", -refused.error}, {"op", op}};
    } catch (const std::exception& problem) {
        base::logError("request %s: %s", qd::opCodeLogName(op).c_str(), problem.what());
        return {{"err", -Refused::unknown}, {"op", op}};
    }
}

Town::Town(const std::string& folder, std::string giftsFile) : store(folder), giftsFile(std::move(giftsFile)) {}

void Town::keepCopy() {
    std::lock_guard lock(mutex);
    store.keepCopy();
}

std::string Town::mishap() {
    std::lock_guard lock(mutex);
    return store.mishap();
}

void Town::transact(const std::function<void(Store&)>& work) {
    std::lock_guard lock(mutex);
    if (depth > 0) return work(store);
    ++depth;
    try {
        store.database().run("BEGIN");
        work(store);
        store.database().run("COMMIT");
    } catch (...) {
        store.database().rollBack();
        --depth;
        throw;
    }
    --depth;
    store.keepCopyInTime();
}

void Town::act(const std::string& accountId, const std::function<void(Turn&)>& work) {
    transact([&](Store& store) {
        Turn turn(store, accountId);
        work(turn);
        turn.save();
    });
}

void Town::found() {
    std::string first;
    act("", [&](Turn& turn) {
        Founding& founding = turn.doc<Founding>();
        if (founding.townsfolk.empty()) founding = {.time = now(), .townsfolk = makeTownsfolk(turn)};
        // The clock is wrong now, or was then: only until it is past the founding again does another day stand for it.
        if (now() >= founding.time)
            founding.earlier = 0;
        else if (founding.earlier == 0 || founding.earlier > now())
            founding.earlier = now();
        first = founding.townsfolk.at(0);
    });
    act(first, [](Turn& turn) {
        auto& founded = turn.doc<Founding>().features;
        for (const Feature& feature : features()) {
            if (!feature.found || std::ranges::count(founded, feature.name)) continue;
            feature.found(turn);
            founded.push_back(feature.name);
        }
    });
}

std::string Town::addPlayer(const std::string& name) {
    std::string accountId;
    transact([&](Store& store) {
        found();
        accountId = newAccountId(store);
        const Json gifts = Json::parse(base::Files::get().readText(giftsFile));
        act(accountId, [&](Turn& turn) { makeNewcomer(turn.me, name, gifts); });
    });
    return accountId;
}

Json Town::answer(const std::string& accountId, const Json& request, int64_t number) {
    const int op = opOf(request);
    return replyOf(op, [&] {
        const Operation* operation = findOperation(op);
        require(operation, Refused::unknown);
        return play(accountId, request, number, *operation);
    });
}

// A request that has changed nothing may as well be answered anew: its reply isn't kept.
Json Town::play(const std::string& accountId, const Json& request, int64_t number, const Operation& operation) {
    const Ask ask(request);
    const bool isKept = number > 0 && !operation.isAnsweredAnew;
    Json reply;
    try {
        transact([&](Store& store) {
            if (isKept) reply = storedReply(store, accountId, number);
            if (!reply.is_null()) return;
            const int64_t before = store.database().rowsWritten();
            act(accountId, [&](Turn& turn) {
                turn.requestNumber = number;
                noteVisit(turn.me.account);
                reply = with({{"dest", ask.has("dest") ? ask.id("dest") : ""}}, operation.answer(turn, ask));
            });
            if (isKept && store.database().rowsWritten() != before) keepReply(store, accountId, number, reply);
        });
    } catch (const Refused& refused) {
        if (refused.error != Refused::cannotSave || !operation.onlyTells || reply.is_null()) throw;
    }
    return reply;
}

}  // namespace server
