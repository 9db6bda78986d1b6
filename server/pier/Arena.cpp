#include "pier/Arena.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "Classes/Template/SurvivalChallengeTemplate.h"
#include "account/names.h"
#include "base/log.h"
#include "frame/dice.h"
#include "proto/counter_messages.h"
#include "proto/survival_messages.h"

namespace server {

using namespace qd;

namespace {

// All in seconds.
constexpr int faceToFace = 3;       // that rivals see each other at least
constexpr int patience = 15;        // until a made-up opponent comes
constexpr int longestSilence = 30;  // of somebody in a match
constexpr int longestLoading = 60;
constexpr int longestMatch = 130;  // the two minutes of the stage, and the way in
constexpr int remembered = 60;     // a match that is over, for who comes late
constexpr int beatInterval = 10;
constexpr int showInterval = 5;         // of a made-up opponent
constexpr int eliteTimes[] = {40, 80};  // when it sends one
constexpr int firstFall = 60, earliestFall = 70, latestFall = 120;

constexpr int wholeLoad = 100;
constexpr int fastestGain = 150;  // of energy, a second: a little more than all who come are worth
constexpr int leeway = 3;         // seconds that a message may be late

double amountOf(const Json& keys, const char* key) {
    const auto found = keys.find(key);
    require(found != keys.end() && found->is_number() && std::isfinite(found->get<double>()), Refused::nonsense);
    return std::clamp(found->get<double>(), 0.0, 1e15);
}

// Those that work on the other side.
const SurvivalSpellObj* findSentSkill(auto fits) {
    for (const SurvivalSpellObj& skill : pierRules().externSkillVec)
        if (!skill.isLocalSpell && !skill.logicType.empty() && fits(skill)) return &skill;
    return nullptr;
}

const SurvivalSpellObj* sentSkill(const Json& keys) {
    const auto named = keys.find("skillTplId");
    require(named != keys.end() && named->is_number(), Refused::nonsense);
    return findSentSkill([&](const SurvivalSpellObj& skill) { return *named == skill.tmplId; });
}

// What time brings must not end the server; the player is told by other ways.
bool tryTo(const std::function<void()>& work) {
    try {
        work();
        return true;
    } catch (const Refused& refused) {
        base::logError("the pier can't book a match: %d", refused.error);
    } catch (const std::exception& problem) {
        base::logError("the pier can't book a match: %s", problem.what());
    }
    return false;
}

}  // namespace

Arena::Arena(Town& town, Accounts& accounts) : town(town), accounts(accounts) {
    tryTo([&] { town.act("", returnAllStakes); });  // on a full disk they come back later
}

bool Arena::Condition::isBetterThan(const Condition& other) const {
    const auto share = [](double left, double whole) { return whole > 0 ? std::min(left / whole, 1.0) : 0; };
    const auto rank = [&](const Condition& one) {
        return std::tuple(share(one.base, one.wholeBase), share(one.hero, one.wholeHero), -one.monsters);
    };
    return rank(*this) >= rank(other);
}

// Its energy is the most that the time may have brought: nobody tells the pier of kills.
bool Arena::Casting::pay(const SurvivalSpellObj& skill, int64_t passed) {
    int64_t& ready = readyAt[skill.tmplId];
    if (passed + leeway < ready || spent + skill.cost > (passed + leeway) * fastestGain) return false;
    spent += skill.cost;
    ready = std::max(ready, passed) + skill.rePowerTime / 1000;
    return true;
}

void Arena::answer(Peer peer, int op, const Json& keys) {
    const Json outcome = replyOf(op, [&]() -> Json {
        act(peer, op, keys);
        return {};
    });
    if (outcome["err"] != 0) wire.say(peer, op, outcome["err"], Json::object());
}

void Arena::act(Peer peer, int op, const Json& keys) {
    const Ask ask(keys);
    if (op == MessageSurvivalLoginConn::op) return logIn(peer, ask);
    if (op == MessageStartSurvivalFight::op) return begin(peer, ask);
    const std::string account = accountOf(peer);
    switch (op) {
        case MessageSurvivalCostModel::op:
            return look(peer, account, ask);
        case MessageSurvivalCacelMatch::op:
            return cancel(peer, account);
        case MessageSurvivalLoadingInfo::op:
            return load(peer, ask);
        case MessageSurvivalSynchronous::op:
            return fight(peer, ask, keys);
        case MessageSurvivalHeartbeat::op:
            return beat(peer, ask);
    }
    throw Refused{Refused::unknown};
}

std::string Arena::accountOf(Peer peer) {
    const Speaker* speaker = seek(speakers, peer);
    require(speaker && accounts.isInGame(speaker->account, speaker->session), Refused::loginAgain);
    return speaker->account;
}

// --- Finding somebody ---

void Arena::logIn(Peer peer, const Ask& ask) {
    const std::string session = ask.text("httpSid", 100);
    const std::string account = accounts.accountOf(ask.text("passportId", 100), session);
    const Place last = placeOf(account);
    const Peer playing = last.match && !last.match->ended ? last.mine().peer : nobody;
    for (const auto& [other, speaker] : speakers) {  // each has one line, beside that of a match
        if (speaker.account != account || other == peer || other == playing) continue;
        wire.hangUp(other);
        const auto place = std::ranges::find(waiting, other, &Waiting::peer);
        if (place != waiting.end()) leaveQueue(place);
    }
    speakers[peer] = {account, session};
    wire.say(peer, MessageSurvivalLoginConn::op, 0, Json::object());
}

void Arena::look(Peer peer, const std::string& account, const Ask& ask) {
    const Place last = placeOf(account);
    const bool isWaiting = std::ranges::any_of(
        waiting, [&](const Waiting& one) { return one.contender.account == account; });  // here or elsewhere
    require(!isWaiting && (!last.match || last.match->ended), Refused::notNow);

    Waiting mine{.peer = peer, .since = now()};
    Json balances;
    town.act(account, [&](Turn& turn) {
        mine.contender = takeStake(turn, ask);
        balances = balancesAtThePier(turn.me);
    });
    wire.say(peer, MessageSurvivalCostModel::op, 0,
             {{"costTplId", mine.contender.costModel}, {"financeData", balances}});
    tellVigour(peer, account);

    const auto other = std::ranges::find(waiting, mine.contender.costModel,
                                         [](const Waiting& one) { return one.contender.costModel; });
    if (other == waiting.end()) return waiting.push_back(mine);
    const Waiting first = *other;
    waiting.erase(other);
    bringTogether(first.contender, first.peer, mine.contender, mine.peer);
}

void Arena::cancel(Peer peer, const std::string& account) {
    const Place last = placeOf(account);
    if (last.match && !last.match->ended) return;  // too late: the opponent is on the way
    Json balances;
    town.act(account, [&](Turn& turn) {
        returnStake(turn.me);
        balances = balancesAtThePier(turn.me);
    });
    waiting.remove_if([&](const Waiting& one) { return one.contender.account == account; });
    tellVigour(peer, account);
    wire.say(peer, MessageSurvivalCacelMatch::op, 0, {{"financeData", balances}});
}

void Arena::leaveQueue(std::list<Waiting>::iterator place) {
    const std::string account = place->contender.account;
    waiting.erase(place);
    tryTo([&] { town.act(account, [](Turn& turn) { returnStake(turn.me); }); });
}

void Arena::tellVigour(Peer peer, const std::string& account) {
    Json told;
    town.act(account, [&](Turn& turn) {
        told = {{"vigour", turn.me.money(FinanceName::vigour)}, {"next", turn.me.nextRecovery(FinanceName::vigour)}};
    });
    wire.say(peer, MessageVigour::op, 0, told);
}

void Arena::bringTogether(const Contender& first, Peer firstPeer, const Contender& second, Peer secondPeer) {
    Match match{.sides = {{.contender = first, .heardAt = now()}, {.contender = second, .heardAt = now()}},
                .made = now()};
    town.transact([&](Store& store) { match.id = store.next("match"); });
    if (second.isMadeUp) match.fallsAfter = first.isFirstMatch ? firstFall : randomBetween(earliestFall, latestFall);
    const auto& stages = pierRules().SurvivalStage;
    const int stage = stages.at(randomBetween(0, int(stages.size()) - 1)).tmplId;
    const auto call = [&](Peer peer, const Contender& opponent) {
        if (peer == nobody) return;
        wire.say(peer, MessageSurvivalStart::op, 0,
                 {{"costTplId", opponent.costModel},
                  {"ip", wire.address},
                  {"port", wire.port},
                  {"stageId", stage},
                  {"matchId", match.id},
                  {"oppInfo",
                   {{"name", opponent.name},
                    {"level", opponent.level},
                    {"avatarTmplId", opponent.team[0]},
                    {"partnerOneTmplId", opponent.team[1]},
                    {"partnerTwoTmplId", opponent.team[2]}}}});
    };
    call(firstPeer, second);
    call(secondPeer, first);
    matches[match.id] = match;
}

// --- A match ---

Arena::Place Arena::placeOf(const std::string& account) {
    for (auto& [id, match] : std::views::reverse(matches))
        for (const int side : {0, 1})
            if (match.sides[side].contender.account == account && !match.sides[side].contender.isMadeUp)
                return {&match, side};
    return {};
}

Arena::Place Arena::placeIn(Peer peer, const Ask& ask) {
    Match* match = seek(matches, ask.bigNumber("matchId", 1, INT64_MAX));
    for (const int side : {0, 1})
        if (match && match->sides[side].peer == peer) return {match, side};
    throw Refused{Refused::noSuchThing};
}

void Arena::begin(Peer peer, const Ask& ask) {
    const std::string account = ask.id("accountId"), session = ask.text("httpSid", 100);
    require(accounts.isInGame(account, session), Refused::loginAgain);
    speakers[peer] = {account, session};
    const Place place = placeOf(account);
    require(place.match, Refused::noSuchThing);
    place.mine().peer = peer;
    place.mine().heardAt = now();
    if (place.match->ended) return tellResult(*place.match, peer);
    wire.say(peer, MessageStartSurvivalFight::op, 0, {{"startCount", 0}, {"interval", beatInterval}});
}

void Arena::load(Peer peer, const Ask& ask) {
    const Place place = placeIn(peer, ask);
    Side& mine = place.mine();
    Side& other = place.other();
    mine.loaded = std::max(mine.loaded, ask.number("loadingPer", 0, wholeLoad));
    mine.heardAt = now();
    if (other.contender.isMadeUp) other.loaded = mine.loaded;
    wire.say(peer, MessageSurvivalLoadingInfo::op, 0, {{"loadingPer", other.loaded}});
    if (other.peer != nobody) wire.say(other.peer, MessageSurvivalLoadingInfo::op, 0, {{"loadingPer", mine.loaded}});
}

void Arena::openBattle(Match& match) {
    match.begun = now();
    for (const Side& side : match.sides)
        if (side.peer != nobody) wire.say(side.peer, MessageSurvivalLoadingOver::op, 0, Json::object());
}

void Arena::fight(Peer peer, const Ask& ask, const Json& keys) {
    const Place place = placeIn(peer, ask);
    Side& mine = place.mine();
    Condition& condition = mine.condition;
    mine.heardAt = now();
    condition = {.hero = amountOf(keys, "avatarRemaingHp"),
                 .wholeHero = amountOf(keys, "avatarAllHp"),
                 .base = amountOf(keys, "baseRemaingHp"),
                 .wholeBase = amountOf(keys, "baseAllHp"),
                 .monsters = amountOf(keys, "killedMonsterNum"),
                 .hadBase = condition.hadBase || amountOf(keys, "baseAllHp") > 0};
    const SurvivalSpellObj* skill = sentSkill(keys);
    if (!place.match->begun || place.match->ended) return;
    if (skill && !mine.casting.pay(*skill, now() - place.match->begun)) skill = nullptr;
    tell(place.other(), condition, skill);
    if (condition.hasFallen()) end(*place.match, 1 - place.side, SurvivalEndData::decided);
}

void Arena::beat(Peer peer, const Ask& ask) {
    ask.number("curCount", 0, INT32_MAX);
    for (auto& [id, match] : matches)
        for (Side& side : match.sides)
            if (side.peer == peer) side.heardAt = now();
    wire.say(peer, MessageSurvivalHeartbeat::op, 0, Json::object());
}

void Arena::tell(const Side& to, const Condition& condition, const SurvivalSpellObj* skill) {
    if (to.peer == nobody) return;
    wire.say(to.peer, MessageSurvivalSynchronous::op, 0,
             {{"avatarRemaingHp", condition.hero},
              {"avatarAllHp", condition.wholeHero},
              {"baseRemaingHp", condition.base},
              {"baseAllHp", condition.wholeBase},
              {"killedMonsterNum", condition.monsters},
              {"skillTplId", skill ? skill->tmplId : SurvavalSynchronousData::noSkill}});
}

// --- What time brings ---

void Arena::passTime() {
    for (Waiting& one : waiting) one.since = std::min(one.since, now());  // the clock may have been set back
    while (!waiting.empty() && now() - waiting.front().since >= patience) {
        const Waiting lonely = waiting.front();
        waiting.pop_front();
        const bool isServed = tryTo([&] {
            Contender opponent;
            town.act(lonely.contender.account, [&](Turn& turn) { opponent = madeUpContender(turn, lonely.contender); });
            bringTogether(lonely.contender, lonely.peer, opponent, nobody);
        });
        if (!isServed) sendHome(lonely.peer);
    }
    for (auto& [id, match] : matches)
        if (!match.ended) watch(match);
    std::erase_if(matches,
                  [](const auto& entry) { return entry.second.ended && now() - entry.second.ended > remembered; });
}

void Arena::watch(Match& match) {
    const int64_t unwatched = now() - std::exchange(match.watchedAt, now());
    if (unwatched < 0 || unwatched > longestSilence) return callOff(match);  // the computer slept, or its clock was set
    const bool isMadeUp = match.sides[1].contender.isMadeUp;
    const int silent = !isMadeUp && match.sides[1].heardAt < match.sides[0].heardAt ? 1 : 0;
    if (now() - match.sides[silent].heardAt > longestSilence)
        return end(match, 1 - silent, SurvivalEndData::opponentLeft);
    if (!match.begun) {
        const bool isLoaded[] = {match.sides[0].loaded == wholeLoad, match.sides[1].loaded == wholeLoad};
        if (isLoaded[0] && isLoaded[1] && now() - match.made >= faceToFace) return openBattle(match);
        if (now() - match.made <= longestLoading) return;
        if (isLoaded[0] == isLoaded[1]) return callOff(match);
        return end(match, isLoaded[0] ? 0 : 1, SurvivalEndData::opponentLeft);
    }
    if (isMadeUp) return playOn(match);
    if (now() - match.begun >= longestMatch)
        end(match, match.sides[0].condition.isBetterThan(match.sides[1].condition) ? 0 : 1, SurvivalEndData::decided);
}

// A made-up opponent scores steadily, sends an elite now and then, and falls at its time.
void Arena::playOn(Match& match) {
    constexpr double whole = 1000;
    const int64_t time = now();  // one for all that follows
    const int64_t passed = time - match.begun;
    const bool falls = passed >= match.fallsAfter;
    const bool sendsElite = !falls && match.elites < std::ssize(eliteTimes) && passed >= eliteTimes[match.elites];
    if (!falls && !sendsElite && time - match.shownAt < showInterval) return;
    match.elites += sendsElite;
    match.shownAt = time;
    const double left = falls ? 0 : whole * (match.fallsAfter - passed) / match.fallsAfter;
    const Condition condition{.hero = (whole + left) / 2,
                              .wholeHero = whole,
                              .base = left,
                              .wholeBase = whole,
                              .monsters = double(2 + passed % 4)};
    tell(match.sides[0], condition, sendsElite ? findSentSkill([](const auto&) { return true; }) : nullptr);
    if (falls) end(match, 0, SurvivalEndData::decided);
}

void Arena::end(Match& match, int winner, int how) {
    const bool isBooked = tryTo([&] {
        town.act(match.sides[0].contender.account, [&](Turn& turn) {
            for (const int side : {0, 1})
                if (!match.sides[side].contender.isMadeUp)
                    settleMatch(turn.player(match.sides[side].contender.account), match.id, side == winner);
        });
    });
    match.ended = now();
    if (isBooked) match.result = {{"type", how}, {"winnerId", match.sides[winner].contender.account}};
    for (const Side& side : match.sides) tellResult(match, side.peer);
}

// Nobody has won, and both have their stakes back.
void Arena::callOff(Match& match) {
    for (const Side& side : match.sides)
        if (!side.contender.isMadeUp)
            tryTo([&] { town.act(side.contender.account, [](Turn& turn) { returnStake(turn.me); }); });
    match.ended = now();
    for (const Side& side : match.sides) tellResult(match, side.peer);
}

void Arena::tellResult(const Match& match, Peer peer) {
    if (peer == nobody) return;
    if (match.result.is_null()) return sendHome(peer);
    wire.say(peer, MessageSurvivalEnd::op, 0, match.result);
}

void Arena::lose(Peer peer) {
    speakers.erase(peer);
    const auto place = std::ranges::find(waiting, peer, &Waiting::peer);
    if (place != waiting.end()) leaveQueue(place);
    for (auto& [id, match] : matches)
        for (const int side : {0, 1}) {
            if (match.sides[side].peer != peer) continue;
            match.sides[side].peer = nobody;
            if (!match.ended) end(match, 1 - side, SurvivalEndData::opponentLeft);
        }
}

void Arena::sendHome(Peer peer) {
    wire.say(peer, MessageSurvivalServerEnd::op, 0, {{"reason", "STR_SURVIVAL_CALLED_OFF"}});
    wire.hangUp(peer);
}

void Arena::close() {
    for (const Waiting& one : waiting) sendHome(one.peer);
    for (const auto& [id, match] : matches)
        for (const Side& side : match.sides)
            if (side.peer != nobody && !match.ended) sendHome(side.peer);
    waiting.clear();
    matches.clear();
    tryTo([&] { town.act("", returnAllStakes); });
}

}  // namespace server
