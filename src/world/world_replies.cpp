// Replies that concern the whole game: entering it, and the life of a battle.
#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "account/AccountPolls.h"
#include "account/GameAccount.h"
#include "account/StageEndMsg.h"
#include "account/activities/AccountActivities.h"
#include "account/battles.h"
#include "account/events.h"
#include "account/login.h"
#include "account/names.h"
#include "account/reply_times.h"
#include "account/shops/AccountShops.h"
#include "account/upgrade.h"
#include "core/clock.h"
#include "proto/MessageGameInit.h"
#include "proto/counter_messages.h"
#include "proto/login_messages.h"
#include "proto/profile_messages.h"
#include "proto/replies.h"
#include "proto/stage_messages.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace qd {
namespace {

void handle_login(GameWorld& world, MessageLogin& reply) {
    world.passportId = reply.passportId;
    world.sid = reply.sid;
    world.serverId = uint16_t(reply.svrId);
    emit(world, ev::login);
}

// A battle begins.

void prepareStage(GameStage& stage, MessageGameInstance& reply) {
    stage.cleanupDropItems();
    for (const ItemCounts& box : {reply.finishBoxItems, reply.firstBoxItems, reply.highBoxItems})
        stage.addBoxDropItems(box);
    stage.setInstanceDropGolds(reply.goldCopy);
    stage.setInstanceDropItemList(std::move(reply.dropItems));
    stage.setFleeMonsterList(std::move(reply.fleeMonsters));
    stage.randomMonsterTmplId = reply.randomMonsterTmplId;
    stage.actId = reply.actId;
    stage.actType = reply.actType;
}

void handle_enterInstance(GameAccount& account, MessageGameInstance& reply) {
    auto* stage = account.getGameStageByTmplId(reply.stageId);
    if (stage && !GameWorld::getInstance()->getRunningInstance()) prepareStage(*stage, reply);
    if (auto* instance = beginBattle(reply, stage, reply.stageLevel, reply.monsterDictLevel, reply.limitKills))
        setDifficulty(*instance, difficultyOf(int(reply.stageId), reply.actId), reply.power);
}

// It ends.

void takeSpoils(GameAccount& account, MessageGameInstanceEnd& reply, StageEndMsg& end) {
    account.dealRewardItem(reply.rewardData);
    reply.reward.weaponCards = reply.rewardData.weaponCards;
    for (const BuyRewardItemInfo& entry : reply.rewardData.rewardItems) {
        reply.reward.items.push_back(entry.item);
        if (entry.avatar)
            reply.reward.newAvatars.push_back(*entry.avatar);
        else if (entry.partner)
            reply.reward.newPartners.push_back(*entry.partner);
    }
    growTeam(account, reply.reward, end);
    account.addFinance(reply.reward.finances);
    GameWorld::getInstance()->setBattlePower(reply.powerList);
}

void recordWin(GameAccount& account, GameStage& stage, const MessageGameInstanceEnd& reply) {
    stage.star = std::max(stage.star, reply.reward.star);
    stage.starMarks = reply.reward.starMarks;
    const int perDay = stage.getTemplate()->count;
    if (perDay != -1) stage.setCurCanBattleCount(std::max(0, perDay - int(reply.todayTimes)), reply.createTime);
    stage.lastBattleTime = reply.createTime;
    if (++stage.totalTimes == 1) {  // there may be letters and news about it
        account.updateMail(true);
        account.updateRevolvingLantern(true);
    }
    account.updateStageStatus();
    account.checkFunctionOpen(true);
}

void handle_InstanceEnd(GameAccount& account, MessageGameInstanceEnd& reply) {
    StageEndMsg end{.won = reply.isWin};
    if (reply.isWin) {
        account.activities().countPlay(reply.actId);
        takeSpoils(account, reply, end);
    }
    if (auto* stage = account.getGameStageByTmplId(reply.reward.stageId)) {
        const auto cost = unsigned(stage->getTemplate()->consumeResourceType);
        if (cost == getMoneyTmplIdByTypeName(FinanceName::energy)) account.updateEnergy(true);
        if (cost == getMoneyTmplIdByTypeName(FinanceName::vigour)) account.updateVigour(true);
        if (reply.isWin) recordWin(account, *stage, reply);
    }
    if (!reply.isWin) return;
    end.reward = reply.reward;
    emit(account, ev::stageEnd, end);
}

// It is settled without a fight.

void handle_sweepStage(GameAccount& account, MessageSweepStage& reply) {
    if (reply.traderId != 0) account.shops().addShop(reply.traderId);
    account.addGameItem(reply.rewardItems, true);
    auto* stage = account.getGameStageByTmplId(reply.stageId);
    int64_t exp = 0;
    for (const SweepStageReward& pass : reply.rewards) {
        if (pass.isExtra) continue;
        exp += std::max(0, pass.exp);
        account.setGold(account.getGold() + pass.gold);
        if (!stage) continue;
        stage->setCurCanBattleCount(std::max(0, stage->getCurCanBattleCount() - 1));
        ++stage->totalTimes;
        account.setEnergy(left(account.getEnergy(), stage->getTemplate()->consumeResourceAmount));
    }
    reply.energyBefore = account.getEnergy();
    reply.accountLevelBefore = account.getLevel();
    account.addExp(exp);
    reply.energyAfter = account.getEnergy();
    account.updateEnergy(true);

    const auto* ticket = getTemplate<GoodsTemplate>(ServerConfigTemplate::getInstance()->costPassStagGoodsId);
    if (!ticket || uint64_t(account.getItemStack(ticket->itemId)) != reply.stack)
        account.consumeGameItem(reply.consumeItemsRemain);
    if (reply.superMoney.isTold && reply.superMoney.amount >= 0) account.setSuperMoney(reply.superMoney.amount);
    emit(account, ev::sweepStageOverEvent, reply);
}

// Counters.

// One that has come through a sleep of the computer, which no frame has noticed yet, tells an old time: it is asked
// again.
void handle_energy(GameAccount& account, MessageEnergy& reply) {
    const int64_t sleptMs = catchUpServerTime();
    if (reply.sysTime != -1) SetServerTime(calendarSeconds(reply.sysTime) * 1000);
    account.setEnergy(reply.energy);
    account.updateVitMax();
    account.getPolls().energyRecoverTime = reply.next;
    account.updateEnergy(false);
    if (sleptMs > 0) account.followTime(sleptMs);
}

void handle_vigour(GameAccount& account, MessageVigour& reply) {
    account.setFinance(FinanceName::vigour, reply.vigour);
    emit(account, ev::EventAccountVigourChanged);
    account.getPolls().vigourRecoverTime = reply.next;
    account.updateVigour(false);
}

void handle_costFinace(GameAccount& account, MessageCostFinace& reply) {
    if (reply.currentNum.isTold) account.setFinance(reply.type, reply.currentNum.amount);
    if (reply.superMoney.isTold) account.setSuperMoney(reply.superMoney.amount);
    account.setFinanceCostCount(reply.type, {uint32_t(reply.costCount), uint64_t(reply.costDate)});
    emit(account, ev::costFinaceFinished, reply);
}

void handle_costStageCount(GameAccount& account, MessageStageCostCount& reply) {
    auto* stage = account.getGameStageByTmplId(reply.stageId);
    if (!stage) return;
    stage->setCostCount(reply.costCount, serverSeconds());
    stage->setCurCanBattleCount(stage->getTemplate()->count);
    if (reply.superMoney.isTold) account.setSuperMoney(reply.superMoney.amount);
    emit(account, ev::costStageCountOver);
}

void handle_giftExchange(GameAccount& account, MessageGiftExchange& reply) {
    account.addGameItem(reply.items, true);
    account.addFinance(reply.finance);
    if (reply.superMoney > 0) account.setSuperMoney(account.getSuperMoney() + reply.superMoney);
    emit(account, ev::activityBetakeysCallBackEvent, 0);

    RewardData gift{.superMoney = reply.superMoney, .finances = reply.finance};
    for (const ItemTmp& item : reply.items) gift.rewardItems.push_back({.item = item});
    emit(account, ev::GetRewardUnityMessage, gift);
    const bool isTask = gift.rewardItems.empty() && gift.finances.empty() && gift.superMoney == 0;
    if (isTask) emit(account, ev::ShowSysMsg, std::string(getUIString("STR_GET_PACKAGE_OK")));
}

}  // namespace

void addWorldReplies(Replies& replies) {
    replies.read<MessagePlatformLogin, MessageFightHeartBeat>();
    replies.on(handle_login);
    replies.on(handle_gameInit);
    replies.on(handle_enterInstance);
    replies.on(handle_InstanceEnd);
    replies.on(handle_sweepStage);
    replies.on(handle_energy);
    replies.on(handle_vigour);
    replies.on(handle_costFinace);
    replies.on(handle_costStageCount);
    replies.on(handle_giftExchange);
}

}  // namespace qd
