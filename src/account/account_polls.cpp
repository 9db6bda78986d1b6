// The account's polls: when to ask the server again.
#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "account/AccountPolls.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/names.h"
#include "account/reply_times.h"
#include "core/clock.h"
#include "core/log.h"
#include "proto/replies.h"

namespace qd {
namespace {

// Until the server's time of the next recovery, or a whole interval when that is past.
int64_t delayUntil(int64_t dueSeconds, int64_t interval) {
    if (dueSeconds == 0) return 0;
    const int64_t left = calendarSeconds(dueSeconds) - serverSeconds();
    return (left < 0 ? interval : left) * 1000;
}

constexpr int64_t rechargeIntervalMs = 5000;
constexpr int rechargeTries = 10;

}  // namespace

void GameAccount::updateEnergy(bool now) {
    if (now || getEnergy() >= uint64_t(getEnergyMax())) polls->energyRecoverTime = 0;
    if (!now && getEnergy() >= uint64_t(getEnergyMax())) return;
    polls->energy.arm(FrequencyServerEnergyMessage::create(getId(), 0),
                      delayUntil(polls->energyRecoverTime, tmpl->energyRecoveryInterval));
}

void GameAccount::updateVigour(bool now) {
    const bool isFull = getFinance(FinanceName::vigour) >= uint64_t(getVigourMax());
    if (now || isFull) polls->vigourRecoverTime = 0;
    if (!now && isFull) return;
    polls->vigour.arm(FrequencyServerVigourMessage::create(getId(), 0),
                      delayUntil(polls->vigourRecoverTime, tmpl->vigourRecoveryInterval));
}

void GameAccount::updateMail(bool now) {
    polls->mail.arm(FrequencyServerMailMessage::create(getId(), 0), now ? 0 : tmpl->mailGetInterval * 1000);
}

void GameAccount::updateChatMsg(bool now) {
    polls->chatMsg.arm(FrequencyServerChatMsgMessage::create(getId(), 0), now ? 0 : tmpl->chatMsgInterval * 1000);
}

void GameAccount::updateRevolvingLantern(bool now) {
    polls->revolvingLantern.arm(FrequencyGetRevolvingLantrenMessage::create(getId(), 0),
                                now ? 0 : tmpl->chatMsgInterval * 1000);
}

void GameAccount::updateRecharge(bool restart) {
    int& tries = polls->rechargeQueryCount;
    if (restart) tries = 0;
    if (tries > rechargeTries) {
        DebugLog("rechargeQueryCount more than %d interval = %d!!!!!!!!!!", rechargeTries, int(rechargeIntervalMs));
        tries = 0;
        return;
    }
    ++tries;
    polls->recharge.arm(FrequencyServerRechargeMessage::create(getId(), 0), rechargeIntervalMs);
}

void GameAccount::updateBattleHeartbeat(bool stop) {
    polls->battleHeartbeat.cancel();
    if (stop) return;
    polls->battleHeartbeat.arm(FrequencyBattleHeartbeatMessage::create(getId(), 0),
                               int64_t(GameWorld::getInstance()->heartbeatInterval) * 1000);
}

void GameAccount::followTime(int64_t sleptMs) {
    constexpr int64_t longSleepMs = 600'000;
    constexpr int64_t afterServer = 2;    // seconds, so that its day has turned when it is asked
    if (sleptMs > 0) updateEnergy(true);  // the answer brings the time
    const int64_t day =
        dayNumber(serverSeconds() - afterServer, ServerConfigTemplate::getInstance()->resetGameTimeHourByDay);
    const int64_t before = std::exchange(today, day);
    const bool hasTurned = before != 0 && day > before;
    if (hasTurned) beginDay();
    if (hasTurned || sleptMs > longSleepMs) emit(*this, ev::NewDay);
}

void GameAccount::cancelUpdateEnergy() { polls->energy.cancel(); }
void GameAccount::cancelUpdateVigour() { polls->vigour.cancel(); }
void GameAccount::cancelUpdateMail() { polls->mail.cancel(); }
void GameAccount::cancelUpdateChatMsg() { polls->chatMsg.cancel(); }
void GameAccount::cancelUpdateRevolvingLantern() { polls->revolvingLantern.cancel(); }
void GameAccount::cancelUpdateRecharge() {
    polls->recharge.cancel();
    polls->rechargeQueryCount = 0;
}

// A poll is due: the main scene hears the event and asks the server.

static void handle_FrequencyServerEnergy(GameAccount& account, FrequencyServerEnergyMessage&) {
    account.getPolls().energy.fired();
    emit(account, ev::frequencyServerEnergy);
}

static void handle_FrequencyServerVigour(GameAccount& account, FrequencyServerVigourMessage&) {
    account.getPolls().vigour.fired();
    emit(account, ev::frequencyServerVigour);
}

static void handle_FrequencyServerMail(GameAccount& account, FrequencyServerMailMessage&) {
    account.getPolls().mail.fired();
    emit(account, ev::frequencyServerMail);
}

static void handle_FrequencyServerChatMsg(GameAccount& account, FrequencyServerChatMsgMessage&) {
    account.getPolls().chatMsg.fired();
    emit(account, ev::frequencyServerChatMsg);
}

static void handle_FrequencyServerRevolvingLantern(GameAccount& account, FrequencyGetRevolvingLantrenMessage&) {
    account.getPolls().revolvingLantern.fired();
    emit(account, ev::frequencyGetRevolvingLantren);
}

static void handle_FrequencyServerRecharge(GameAccount& account, FrequencyServerRechargeMessage&) {
    account.getPolls().recharge.fired();
    emit(account, ev::frequencyServerRechargeMsg);
}

static void handle_FrequencyBattleHeartbeat(GameAccount& account, FrequencyBattleHeartbeatMessage&) {
    account.getPolls().battleHeartbeat.fired();
    GameWorld::getInstance()->addHeartbeatCount();
    account.updateBattleHeartbeat(false);
    emit(account, ev::frequencyBattleHeartbeat);
}

void addPollReplies(Replies& replies) {
    replies.on(handle_FrequencyServerEnergy);
    replies.on(handle_FrequencyServerVigour);
    replies.on(handle_FrequencyServerMail);
    replies.on(handle_FrequencyServerChatMsg);
    replies.on(handle_FrequencyServerRevolvingLantern);
    replies.on(handle_FrequencyServerRecharge);
    replies.on(handle_FrequencyBattleHeartbeat);
}

}  // namespace qd
