// The player's name and portrait, the statistics, and what the operators announce.
#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/reply_times.h"
#include "core/clock.h"
#include "proto/guide_messages.h"
#include "proto/notice_messages.h"
#include "proto/profile_messages.h"
#include "proto/replies.h"
#include "proto/task_messages.h"

namespace qd {

int64_t GameAccount::getUpNameCdLeft() const {
    constexpr uint64_t secondsADay = 86400;
    const uint64_t end = calendarSeconds(upNameTime) + ServerConfigTemplate::getInstance()->upNameCDTime * secondsADay;
    return int64_t(end) - serverSeconds();
}

void GameAccount::setFaceNow(uint32_t faceId) {
    if (faceId == faceNow) return;
    faceNow = faceId;
    emit(*this, ev::AccountIconHasChanged);
}

std::string GameAccount::getIcon() const {
    const auto* face = qd::getTemplate<AccountIconTemplate>(faceNow);
    return face ? face->icon : "";
}

void GameAccount::setFirstPayStatus(uint8_t status) {
    if (firstPayStatus == firstPayCollected || firstPayStatus == status) return;
    firstPayStatus = status;
    emit(*this, ev::FirstPayStatusChanged);
}

static void handle_updateName(GameAccount& account, MessageUpdateName& reply) {
    if (account.getSuperMoney() >= reply.costMoney) account.setSuperMoney(account.getSuperMoney() - reply.costMoney);
    account.name = reply.name;
    account.setUpNameStatus(0);
    account.setUpNameTime(reply.upNameTime);
    emit(account, ev::ChangeNameSuccess);
}

static void handle_getRandomName(GameAccount& account, MessageGetRandomName& reply) {
    emit(account, ev::GetRandomAccountName, reply.name);
}

static void handle_accountIconList(GameAccount& account, MessageAccountIconList& reply) {
    for (const auto& icon : reply.list) {
        account.insertUnLockFaceId(icon.faceId);
        if (icon.choose) account.setFaceNow(icon.faceId);
    }
    emit(account, ev::GetAccountIconListSuccess);
}

static void handle_changeAccountIcon(GameAccount& account, MessageChangeAccountIcon& reply) {
    account.setFaceNow(reply.faceId);
}

// The settings have flipped the account's flag already.
static void handle_barrage_switch(GameAccount&, MessageBarrageSwitch&) {}

static void handle_statistics_get(GameAccount& account, MessageStatisticsInfo& reply) {
    account.setStatisticsInfo(reply.info);
    emit(account, ev::GetStatisticsFinished, reply);
}

static void handle_getRevolvingLantern(GameAccount& account, MessageRevolvingLantern& reply) {
    account.addRevolvingLanternList(reply.revolvingLantern);
    account.updateRevolvingLantern(false);
    emit(account, ev::GetRevolvingLanternFinished);
}

void addProfileReplies(Replies& replies) {
    replies.on(handle_updateName);
    replies.on(handle_getRandomName);
    replies.on(handle_accountIconList);
    replies.on(handle_changeAccountIcon);
    replies.on(handle_barrage_switch);
    replies.on(handle_statistics_get);
    replies.read<SaveGuideStepMessage>();
    replies.on(handle_getRevolvingLantern);
}

}  // namespace qd
