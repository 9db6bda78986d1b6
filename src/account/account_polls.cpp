// The account's polls: when to ask the server again.
#include "Classes/Template/AccountTemplate.h"
#include "account/AccountPolls.h"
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
    const int64_t left = calendarSeconds(dueSeconds) - GetCurrentServerTime() / 1000;
    return (left < 0 ? interval : left) * 1000;
}

constexpr int64_t rechargeIntervalMs = 5000;
constexpr int rechargeTries = 10;

}  // namespace

void GameAccount::updateEnergy(bool now) {
    if (now || getEnergy() >= uint64_t(getEnergyMax())) polls_->energyRecoverTime = 0;
    if (!now && getEnergy() >= uint64_t(getEnergyMax())) return;
    polls_->energy.arm(FrequencyServerEnergyMessage::create(getId(), 0),
                       delayUntil(polls_->energyRecoverTime, template_->energyRecoveryInterval));
}

void GameAccount::updateVigour(bool now) {
    const bool isFull = getFinance(FinanceName::vigour) >= uint64_t(getVigourMax());
    if (now || isFull) polls_->vigourRecoverTime = 0;
    if (!now && isFull) return;
    polls_->vigour.arm(FrequencyServerVigourMessage::create(getId(), 0),
                       delayUntil(polls_->vigourRecoverTime, template_->vigourRecoveryInterval));
}

void GameAccount::updateMail(bool now) {
    polls_->mail.arm(FrequencyServerMailMessage::create(getId(), 0), now ? 0 : template_->mailGetInterval * 1000);
}

void GameAccount::updateChatMsg(bool now) {
    polls_->chatMsg.arm(FrequencyServerChatMsgMessage::create(getId(), 0), now ? 0 : template_->chatMsgInterval * 1000);
}

void GameAccount::updateRevolvingLantern(bool now) {
    polls_->revolvingLantern.arm(FrequencyGetRevolvingLantrenMessage::create(getId(), 0),
                                 now ? 0 : template_->chatMsgInterval * 1000);
}

void GameAccount::updateRecharge(bool restart) {
    int& tries = polls_->rechargeQueryCount;
    if (restart) tries = 0;
    if (tries > rechargeTries) {
        DebugLog("rechargeQueryCount more than %d interval = %d!!!!!!!!!!", rechargeTries, int(rechargeIntervalMs));
        tries = 0;
        return;
    }
    ++tries;
    polls_->recharge.arm(FrequencyServerRechargeMessage::create(getId(), 0), rechargeIntervalMs);
}

void GameAccount::updateBattleHeartbeat(bool stop) {
    polls_->battleHeartbeat.cancel();
    if (stop) return;
    polls_->battleHeartbeat.arm(FrequencyBattleHeartbeatMessage::create(getId(), 0),
                                int64_t(GameWorld::getInstance()->heartbeatInterval) * 1000);
}

void GameAccount::cancelUpdateEnergy() { polls_->energy.cancel(); }
void GameAccount::cancelUpdateVigour() { polls_->vigour.cancel(); }
void GameAccount::cancelUpdateMail() { polls_->mail.cancel(); }
void GameAccount::cancelUpdateChatMsg() { polls_->chatMsg.cancel(); }
void GameAccount::cancelUpdateRevolvingLantern() { polls_->revolvingLantern.cancel(); }
void GameAccount::cancelUpdateRecharge() {
    polls_->recharge.cancel();
    polls_->rechargeQueryCount = 0;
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
