#pragma once

#include <functional>
#include <list>
#include <map>
#include <string>

#include "frame/Accounts.h"
#include "pier/stakes.h"

namespace qd {
struct SurvivalSpellObj;
}

namespace server {

// Brings two players together, passes on how each is doing, and decides who has held the pier. Who finds nobody for a
// while meets one of the townsfolk. Matches live in memory; stakes and results are the town's.
class Arena {
 public:
    using Peer = int;  // the number of a connection

    // The way back to the players.
    struct Wire {
        std::function<void(Peer, int op, int err, const Json& keys)> say;
        std::function<void(Peer)> hangUp;
        std::string address;
        int port = 0;
    };

    Arena(Town& town, Accounts& accounts);
    Arena(const Arena&) = delete;

    void answer(Peer peer, int op, const Json& keys);
    void lose(Peer peer);  // a connection that is gone
    void passTime();       // now and then
    void close();          // everybody is sent home
    bool knows(Peer peer) const { return speakers.contains(peer); }
    bool isBusy() const { return !waiting.empty() || !matches.empty(); }

    Wire wire;

 private:
    static constexpr Peer nobody = 0;

    // Who said so at a line's beginning, and in which session.
    struct Speaker {
        std::string account, session;
    };

    struct Waiting {
        Contender contender;
        Peer peer = nobody;
        int64_t since = 0;
    };

    // As its game tells it, in hit points.
    struct Condition {
        double hero = 0, wholeHero = 0;
        double base = 0, wholeBase = 0;
        double monsters = 0;
        bool hadBase = false;  // it comes a little after the battle's beginning

        bool hasFallen() const { return (wholeHero > 0 && hero <= 0) || (hadBase && base <= 0); }
        bool isBetterThan(const Condition& other) const;
    };

    // What somebody has spent on skills for the other side, and when each is ready again.
    struct Casting {
        int64_t spent = 0;
        std::map<int, int64_t> readyAt;  // seconds into the battle

        bool pay(const qd::SurvivalSpellObj& skill, int64_t passed);  // false: too early
    };

    struct Side {
        Contender contender;
        Peer peer = nobody;
        int loaded = 0;  // per cent
        int64_t heardAt = 0;
        Condition condition{};
        Casting casting{};
    };

    struct Match {
        int64_t id = 0;
        Side sides[2];  // a made-up opponent is the second
        int64_t made = 0;
        int64_t watchedAt = made;
        int64_t begun = 0, ended = 0;         // 0: not yet
        Json result{};                        // null: there was none
        int64_t fallsAfter = 0, shownAt = 0;  // the made-up opponent
        int elites = 0;                       // that it has sent
    };

    struct Place {
        Match* match = nullptr;
        int side = 0;
        Side& mine() const { return match->sides[side]; }
        Side& other() const { return match->sides[1 - side]; }
    };

    // The operations.
    void act(Peer peer, int op, const Json& keys);
    std::string accountOf(Peer peer);  // refused when the session has ended
    void logIn(Peer peer, const Ask& ask);
    void look(Peer peer, const std::string& account, const Ask& ask);
    void cancel(Peer peer, const std::string& account);
    void begin(Peer peer, const Ask& ask);
    void load(Peer peer, const Ask& ask);
    void fight(Peer peer, const Ask& ask, const Json& keys);
    void beat(Peer peer, const Ask& ask);

    void leaveQueue(std::list<Waiting>::iterator place);
    void tellVigour(Peer peer, const std::string& account);
    void bringTogether(const Contender& first, Peer firstPeer, const Contender& second, Peer secondPeer);

    Place placeOf(const std::string& account);  // in the last match
    Place placeIn(Peer peer, const Ask& ask);   // refused unless the request names this very player's match
    void tell(const Side& to, const Condition& condition, const qd::SurvivalSpellObj* skill);
    void openBattle(Match& match);
    void watch(Match& match);
    void playOn(Match& match);
    void end(Match& match, int winner, int how);
    void callOff(Match& match);
    void tellResult(const Match& match, Peer peer);
    void sendHome(Peer peer);

    Town& town;
    Accounts& accounts;
    std::map<Peer, Speaker> speakers;
    std::list<Waiting> waiting;
    std::map<int64_t, Match> matches;
};

}  // namespace server
