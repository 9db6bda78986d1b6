#include "pier/stakes.h"

#include <algorithm>

#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/SurvivalChallengeTemplate.h"
#include "account/names.h"
#include "account/terms/ladder.h"
#include "proto/survival_messages.h"

namespace server {

using namespace qd;

namespace {

constexpr int tooTired = 500;
constexpr int season = 1;

struct Watch {
    static constexpr const char* kind = "watch";
    int grade = 1;
    int star = 0;
    int winStreak = 0;
    DailyCount score;
    int64_t lastMatchId = 0;
    int lastMatchCostId = 0;
    int64_t lastConfirmMatchId = 0;
    STORED(Watch, grade, star, winStreak, score, lastMatchId, lastMatchCostId, lastConfirmMatchId)
};

struct Stake {
    int costModel = 1;
    std::string currency;
    int64_t amount = 0;
    int64_t vigour = 0;
    STORED(Stake, costModel, currency, amount, vigour)
};

struct Stakes {
    static constexpr const char* kind = "stakes";
    std::map<std::string, Stake> byAccount;
    STORED(Stakes, byAccount)
};

Json standingOf(Player& player) {
    const Watch& watch = player.state<Watch>();
    return {{"grade", watch.grade},
            {"star", watch.star},
            {"season", season},
            {"winStreak", watch.winStreak},
            {"dailyScore", watch.score.get()}};
}

void tellStanding(Player& player, Json& data) { data["survival"] = standingOf(player); }

Json visitPier(Turn& turn, Ask) {
    turn.me.requireOpen(FunctionName::survival);
    const Watch& watch = turn.me.state<Watch>();
    const Json last = {{"lastMatchId", watch.lastMatchId},
                       {"lastMatchCostId", watch.lastMatchCostId},
                       {"lastConfirmMatchId", watch.lastConfirmMatchId}};
    return {{"dest", toTheWorld},
            {"survival", with(standingOf(turn.me), last)},
            {"financeData", balancesAtThePier(turn.me)}};
}

Json seeResult(Turn& turn, Ask ask) {
    Watch& watch = turn.me.state<Watch>();
    const int64_t seen = ask.bigNumber("matchId", 0, watch.lastMatchId);
    watch.lastConfirmMatchId = std::max(watch.lastConfirmMatchId, seen);
    return {{"dest", toTheWorld}};
}

bool isOpenNow(const SurvivalChallengeTemplate& rules) {
    return std::ranges::any_of(rules.timePhaseVec, [hour = hourOf(now())](const TimePhase& open) {
        return open.startTime <= hour && hour < open.endTime;
    });
}

uint32_t ownPartner(Player& player, Ask ask, const char* key) {
    const int kind = ask.number(key, 0, INT32_MAX);
    return kind == 0 ? 0 : existing(player.partnerOfKind(kind)).partnerId;
}

}  // namespace

const SurvivalChallengeTemplate& pierRules() { return existing(getTemplate<SurvivalChallengeTemplate>(1)); }

Json balancesAtThePier(Player& player) {
    return {player.money(FinanceName::gold), player.money(FinanceName::superMoney),
            player.money(FinanceName::survivalScore)};
}

Contender takeStake(Turn& turn, Ask ask) {
    Player& me = turn.me;
    const SurvivalChallengeTemplate& rules = pierRules();
    me.requireOpen(FunctionName::survival);
    require(me.account.level >= rules.minLevel, Refused::levelTooLow);
    require(isOpenNow(rules), Refused::notNow);
    returnStake(me);  // of a match that could not be booked

    const int costModel = ask.number("costTplId", 1, INT32_MAX);
    const auto& price = existing(getTemplate<GoodsTemplate>(existing(stakeOf(rules, costModel)).costGoodsId));
    const Stake stake{costModel, currencyName(price.moneyType), price.moneyValue, rules.consumeVigour};
    require(me.money(FinanceName::vigour) >= stake.vigour, tooTired);
    me.setAside(FinanceName::vigour, stake.vigour);
    me.setAside(stake.currency, stake.amount);
    turn.doc<Stakes>().byAccount[me.id] = stake;

    const uint32_t hero = existing(me.heroOfKind(ask.number("avatarTmplId", 1, INT32_MAX))).tplId;
    return {.account = me.id,
            .name = me.account.name,
            .level = me.account.level,
            .costModel = costModel,
            .team = {hero, ownPartner(me, ask, "partnerOneTmplId"), ownPartner(me, ask, "partnerTwoTmplId")},
            .isFirstMatch = me.state<Watch>().lastMatchId == 0};
}

void returnStake(Player& player) {
    const auto taken = player.turn.doc<Stakes>().byAccount.extract(player.id);
    if (!taken) return;
    player.earn(taken.mapped().currency, taken.mapped().amount);
    player.earn(FinanceName::vigour, taken.mapped().vigour);
}

void returnAllStakes(Turn& turn) {
    const auto open = turn.doc<Stakes>().byAccount;
    for (const auto& [account, stake] : open) returnStake(turn.player(account));
}

void settleMatch(Player& player, int64_t matchId, bool isWin) {
    const Stake* found = seek(player.turn.doc<Stakes>().byAccount, player.id);
    if (!found) return;
    const Stake stake = *found;
    returnStake(player);
    player.pay(stake.currency, stake.amount);  // now it is spent
    player.pay(FinanceName::vigour, stake.vigour);

    const SurvivalChallengeTemplate& rules = pierRules();
    Watch& watch = player.state<Watch>();
    const LadderPlace place = placeAfterMatch(rules, {watch.grade, watch.star, watch.winStreak}, isWin);
    const MatchPrize prize = matchPrize(rules, stake.costModel, place.grade, isWin);
    const int score = pointsWithinLimit(rules, watch.score.get(), prize.score);
    if (prize.amount > 0) player.earn(currencyName(prize.currency), prize.amount);
    player.earn(FinanceName::survivalScore, score);
    watch.score.add(score);
    watch.grade = place.grade;
    watch.star = place.star;
    watch.winStreak = place.winStreak;
    watch.lastMatchId = matchId;
    watch.lastMatchCostId = stake.costModel;
    player.did(Deed::pierHeld);
}

Contender madeUpContender(Turn& turn, const Contender& against) {
    const auto distance = [&](const std::string& person) {
        return std::abs(turn.doc<Account>(person).level - against.level);
    };
    Player& person = turn.player(*std::ranges::min_element(turn.townsfolk(), {}, distance));
    Contender contender{.account = person.id,
                        .name = person.account.name,
                        .level = person.account.level,
                        .costModel = against.costModel,
                        .team = {person.currentHero().tplId},
                        .isMadeUp = true};
    const auto partners = person.fightingPartners();
    for (size_t i = 0; i < 2 && i < partners.size(); ++i) contender.team[i + 1] = partners[i]->partnerId;
    return contender;
}

Feature pierFeature() {
    return {.name = "pier",
            .operations = {answer<MessageSurvivalBeforeRequest>(visitPier),
                           answer<MessageSurvivalSettleMentSee>(seeResult)},
            .snapshot = tellStanding};
}

}  // namespace server
