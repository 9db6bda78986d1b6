/*
 * Handles the replies of matches between players and announces them as events on the account or
 * the world. The current challenge record carries grade, stars, streak and stake from one reply to
 * the next. When a match ends, the new place and the prize are worked out here for display, but
 * the record stays as it was; it changes once MessageSurvivalBeforeRequest brings the server's
 * figures. Balances, too, come from the server and are never raised by a prize computed here.
 */
#include "account/survival/AccountSurvival.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/SurvivalChallengeTemplate.h"
#include "account/GameAccount.h"
#include "account/names.h"
#include "account/survival/events.h"
#include "account/terms/ladder.h"
#include "proto/replies.h"
#include "proto/survival_messages.h"
#include "world/GameWorld.h"
#include "world/events.h"

namespace qd {

GameSurvivalChallenge* AccountSurvival::getChallenge() const {
    return account.createGameSurvivalChallenge(GameAccount::getCurSurvivalTmplId());
}

void AccountSurvival::beginDay() {
    if (GameSurvivalChallenge* challenge = getChallenge()) challenge->dailyScore = 0;
}

// --- Replies ---

static void bookBalances(GameAccount& account, const std::vector<FinanceInfo>& balances) {
    // These are whole balances that replace the old ones, not amounts to add.
    for (const FinanceInfo& balance : balances) account.setFinance(uint8_t(balance.moneyTmplId), balance.value);
}

// What the last match gave, by the stake and the grade reached.
static void listPrize(SurvivalEndData& end, const SurvivalChallengeTemplate& rules, int costModel) {
    // Reads end.grade and end.isWin, so callers must set both first.
    const MatchPrize prize = matchPrize(rules, costModel, end.grade, end.isWin);
    // Replaces the list with two entries, the score and the stake's currency. An unknown stake
    // leaves the second with currency 0 and amount 0.
    end.financeList = {{getMoneyTmplIdByTypeName(FinanceName::survivalScore), prize.score},
                       {prize.currency, prize.amount}};
}

static void handle_survivalCostModel(GameAccount& account, MessageSurvivalCostModel& reply) {
    // Remembered because handle_survivalEnd needs the stake to work out the prize.
    if (auto* challenge = account.survival().getChallenge()) challenge->costModel = reply.costTplId;
    bookBalances(account, reply.financeList);
}

static void handle_survivalStartFight(GameWorld& world, MessageStartSurvivalFight& reply) {
    // Started before the event, so listeners find the heartbeat already set up.
    world.startBattleHeartbeat(reply.startCount, reply.interval);
    emit(world, ev::survivalStartFightEvent, reply);
}

static void handle_survivalEnd(GameAccount& account, MessageSurvivalEnd& reply) {
    SurvivalEndData& end = reply.endData;
    // Being named the winner isn't enough: an end of any type other than these two counts as not
    // won.
    end.isWin = GameObject::getObjectId(end.winnerId) == account.getId() &&
                (end.type == SurvivalEndData::decided || end.type == SurvivalEndData::opponentLeft);
    if (const auto* challenge = account.survival().getChallenge()) {
        const SurvivalChallengeTemplate& rules = *challenge->getTemplate();
        // Reckoned on a copy of the stored place, so a repeated reply gives the same result and
        // doesn't move the player twice.
        const LadderPlace place =
            placeAfterMatch(rules, {challenge->grade, challenge->star, challenge->winStreak}, end.isWin);
        end.gradeBefore = challenge->grade;
        end.starBefore = challenge->star;
        end.grade = place.grade;
        end.star = place.star;
        end.winStreak = place.winStreak;
        // Comes after the new grade is set, as the prize goes by the grade reached and not by the
        // one before.
        listPrize(end, rules, challenge->costModel);
        end.resultReady = true;
    }
    // All three go out even without a challenge record; then only isWin has been worked out here.
    emit(account, ev::survivalEndBeforeEvent, end);
    emit(account, ev::survivalGameInstanceEndEvent, end.isWin);
    emit(account, ev::survivalEndEvent, end);
}

static void handle_survivalCancelMatch(GameAccount& account, MessageSurvivalCacelMatch& reply) {
    // Booked first, so that listeners to the event see the new balances.
    bookBalances(account, reply.financeList);
    emit(account, ev::survivalCancelMatchEvent);
}

static void handle_survivalBeforeRequest(GameAccount& account, MessageSurvivalBeforeRequest& reply) {
    SurvivalEndData& last = reply.endData;
    bookBalances(account, last.financeList);
    // The list arrives holding balances and is reused below for the prize. Without clearing,
    // balances would pass for a prize when there was no last match.
    last.financeList.clear();
    last.resultReady = false;
    // Grades start at 1, so -1 can't be mistaken for a real one.
    last.gradeBefore = -1;
    auto* challenge = account.survival().getChallenge();
    if (challenge && reply.hasSurvival) {
        challenge->grade = last.grade;
        challenge->star = last.star;
        challenge->winStreak = last.winStreak;
        challenge->season = last.season;
        challenge->dailyScore = last.dailyScore;
        // A defeat sets the streak to 0, so a streak above 0 means the last match was won.
        // listPrize relies on this being set.
        last.isWin = last.winStreak > 0;
        // Stakes are numbered from 1; a cost id of 0 leaves the list empty.
        if (last.lastMatchCostId > 0) listPrize(last, *challenge->getTemplate(), last.lastMatchCostId);
        // A last match 12 that was won, with 11 the last confirmed, is still to be shown; once 12
        // is confirmed it isn't.
        reply.hasUnseenVictory = last.isWin && last.lastMatchId > last.lastConfirmMatchId;
        if (reply.hasUnseenVictory) challenge->matchId = last.lastMatchId;  // it is this one that will be confirmed
    }
    emit(account, ev::SurvivalBeforeRequestEvent, reply);
}

static void handle_survivalLoadingInfo(GameWorld& world, MessageSurvivalLoadingInfo& reply) {
    emit(world, ev::survivalLoadingOtherInfoEvent, reply.loadingPer);
}

void AccountSurvival::addReplies(Replies& replies) {
    // Messages registered with say have no handler here and are tied straight to an event.
    replies.say<MessageSurvivalLoginConn>(ev::survivalChallengeStartLinkEvent);
    replies.on(handle_survivalCostModel);
    replies.say<MessageSurvivalStart>(ev::survivalChallengeMatchingSuccessEvent);
    replies.on(handle_survivalStartFight);
    replies.say<MessageSurvivalSynchronous>(ev::survivalSynchronousEvent);
    replies.on(handle_survivalEnd);
    replies.on(handle_survivalCancelMatch);
    replies.on(handle_survivalBeforeRequest);
    replies.say<MessageSurvivalSettleMentSee>(ev::SurvivalSettleMentSeeEvent);
    replies.on(handle_survivalLoadingInfo);
    replies.say<MessageSurvivalLoadingOver>(ev::survivalLoadingOverEvent);
    replies.read<MessageSurvivalHeartbeat>();
    replies.say<MessageSurvivalServerEnd>(ev::SurvivalServerEndEvent);
}

}  // namespace qd
