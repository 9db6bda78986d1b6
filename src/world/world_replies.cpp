// Replies that concern the whole game: entering it, and the life of a battle.
#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "account/AccountPolls.h"
#include "account/GameAccount.h"
#include "account/StageEndMsg.h"
#include "account/events.h"
#include "account/login.h"
#include "account/names.h"
#include "account/reply_times.h"
#include "account/upgrade.h"
#include "core/clock.h"
#include "core/log.h"
#include "proto/GameInitMessage.h"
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

constexpr int stageNotOpen = -100;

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

void setDifficulty(GameInstance& instance, float ratio, int suppressTmplId, unsigned expected, int power) {
    instance.setHpDifficultRatio(ratio);
    instance.setDamageDifficultRatio(ratio);
    instance.setSuppressCorrectInfo(suppressTmplId, float(expected), float(power));
}

// As the activity or the chapter has it; elsewhere it stays as the data say.
void setDifficulty(GameInstance& instance, int stageId, uint32_t actId, int power) {
    if (actId) {
        if (const auto* activity = getTemplate<ActivityTemplate>(actId))
            for (const auto& stage : activity->stageList)
                if (stage.stageId == stageId)
                    return setDifficulty(instance, stage.difficultRatio, stage.suppressTmplId, stage.recommendFight,
                                         power);
        return;
    }
    for (const auto& [id, chapter] : *TemplateManager<StageChapterTemplate>::getInstance())
        for (const auto& stage : chapter->stageChapter)
            if (stage.stageTmplId == stageId)
                return setDifficulty(instance, chapter->difficultRatio, stage.suppressTmplId, stage.recommendFight,
                                     power);
}

// The screen that waits for the battle hears of it as of any request that failed.
void refuseStage(GameWorld& world, MessageGameInstance& reply) {
    ErrorLog("stage %u can't begin: it isn't open, its data are broken, or nobody fights", reply.stageId);
    emit(world, ev::MessageError, reply);
    emit(world, ev::ShowSysMsg, std::string(getErrorString(stageNotOpen)));
}

void handle_enterInstance(GameWorld& world, MessageGameInstance& reply) {
    if (world.getRunningInstance()) return DebugLog("repeat instance !!!!!!!!!!!!!!!!!!!!!!!");
    auto* account = getCurrentGameAccount();
    auto* stage = account ? account->getGameStageByTmplId(reply.stageId) : nullptr;
    auto* avatar = account ? account->getCurrentGameAvatar() : nullptr;
    if (!stage || !avatar) return refuseStage(world, reply);
    prepareStage(*stage, reply);
    if (!world.createAndAddGameInstance(world.newId(ObjectKind::Instance), stage->getTemplate()->plotInstanceTmplId,
                                        stage->getId(), avatar, reply.stageLevel, reply.monsterDictLevel,
                                        reply.limitKills, true, false))
        return refuseStage(world, reply);
    if (auto* instance = world.getRunningInstance())
        setDifficulty(*instance, int(reply.stageId), reply.actId, reply.power);
}

// It ends.

void growTeam(GameAccount& account, const StageEndReward& gain, StageEndMsg& end) {
    if (auto* avatar = account.getCurrentGameAvatar()) {
        end.avatarLevel = avatar->getLevel();
        end.avatarExp = avatar->getExp();
        if (avatar->canAddExp()) avatar->addExp(gain.exp);
        end.avatarLevelUp = avatar->getLevel() > end.avatarLevel;
    }
    for (int slot = 0; slot < 4; ++slot)
        if (auto* partner = account.getSelectedPartner(slot + 1)) {
            end.partners[slot] = {partner->getLevel(), partner->getExp()};
            partner->addExp(gain.exp);
        }
    end.accountLevel = account.getLevel();
    end.accountEnergy = int(account.getEnergy());
    if (gain.accountExp) account.addExp(gain.accountExp);
    end.accountLevelUp = account.getLevel() > end.accountLevel;
}

void takeSpoils(GameWorld& world, GameAccount& account, MessageGameInstanceEnd& reply, StageEndMsg& end) {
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
    world.setBattlePower(reply.powerList);
}

void recordWin(GameAccount& account, GameStage& stage, const MessageGameInstanceEnd& reply) {
    stage.star = std::max(stage.star, reply.reward.star);
    const int perDay = stage.getTemplate()->count;
    if (perDay != -1) stage.setCurCanBattleCount(std::max(0, perDay - int(reply.todayTimes)));
    stage.lastBattleTime = reply.createTime;
    ++stage.totalTimes;
    account.updateStageStatus();
    account.checkFunctionOpen(true);
}

void handle_InstanceEnd(GameWorld& world, MessageGameInstanceEnd& reply) {
    auto* account = getCurrentGameAccount();
    if (!account) return;
    StageEndMsg end{.won = reply.isWin};
    if (reply.isWin) takeSpoils(world, *account, reply, end);
    if (auto* stage = account->getGameStageByTmplId(reply.reward.stageId)) {
        const auto cost = unsigned(stage->getTemplate()->consumeResourceType);
        if (cost == getMoneyTmplIdByTypeName(FinanceName::energy)) account->updateEnergy(true);
        if (cost == getMoneyTmplIdByTypeName(FinanceName::vigour)) account->updateVigour(true);
        if (reply.isWin) recordWin(*account, *stage, reply);
    }
    if (!reply.isWin) return;
    end.reward = reply.reward;
    emit(*account, ev::stageEnd, end);
}

// It is settled without a fight.

void handle_sweepStage(GameWorld& world, MessageSweepStage& reply) {
    auto* account = getCurrentGameAccount();
    if (!account) return;
    account->addGameItem(reply.rewardItems, true);
    auto* stage = account->getGameStageByTmplId(reply.stageId);
    int64_t exp = 0;
    for (const SweepStageReward& pass : reply.rewards) {
        if (pass.isExtra) continue;
        exp += std::max(0, pass.exp);
        account->setGold(account->getGold() + pass.gold);
        if (!stage) continue;
        stage->setCurCanBattleCount(std::max(0, stage->getCurCanBattleCount() - 1));
        ++stage->totalTimes;
        account->setEnergy(left(account->getEnergy(), stage->getTemplate()->consumeResourceAmount));
    }
    reply.energyBefore = account->getEnergy();
    reply.accountLevelBefore = account->getLevel();
    account->addExp(exp);
    reply.energyAfter = account->getEnergy();
    account->updateEnergy(true);

    const auto* ticket = getTemplate<GoodsTemplate>(ServerConfigTemplate::getInstance()->costPassStagGoodsId);
    if (!ticket || uint64_t(account->getItemStack(ticket->itemId)) != reply.stack)
        account->consumeGameItem(reply.consumeItemsRemain);
    if (reply.superMoney.isTold && reply.superMoney.amount >= 0) account->setSuperMoney(reply.superMoney.amount);
    emit(world, ev::sweepStageOverEvent, reply);
}

// Counters.

void handle_energy(GameWorld&, MessageEnergy& reply) {
    if (reply.sysTime != -1) SetServerTime(calendarSeconds(reply.sysTime) * 1000);
    auto* account = getCurrentGameAccount();
    if (!account) return;
    account->setEnergy(reply.energy);
    account->updateVitMax();
    account->getPolls().energyRecoverTime = reply.next;
    account->updateEnergy(false);
}

void handle_vigour(GameWorld&, MessageVigour& reply) {
    auto* account = getCurrentGameAccount();
    if (!account) return;
    account->setFinance(FinanceName::vigour, reply.vigour);
    emit(*account, ev::EventAccountVigourChanged);
    account->getPolls().vigourRecoverTime = reply.next;
    account->updateVigour(false);
}

void handle_costFinace(GameWorld& world, MessageCostFinace& reply) {
    auto* account = getCurrentGameAccount();
    if (!account) return;
    if (reply.currentNum.isTold) account->setFinance(reply.type, reply.currentNum.amount);
    if (reply.superMoney.isTold) account->setSuperMoney(reply.superMoney.amount);
    account->setFinanceCostCount(reply.type, {uint32_t(reply.costCount), uint64_t(reply.costDate)});
    emit(world, ev::costFinaceFinished, reply);
}

void handle_costStageCount(GameWorld& world, MessageStageCostCount& reply) {
    auto* account = getCurrentGameAccount();
    auto* stage = account ? account->getGameStageByTmplId(reply.stageId) : nullptr;
    if (!stage) return;
    stage->setCostCount(reply.costCount, GetCurrentServerTime() / 1000);
    stage->setCurCanBattleCount(stage->getTemplate()->count);
    if (reply.superMoney.isTold) account->setSuperMoney(reply.superMoney.amount);
    emit(world, ev::costStageCountOver);
}

void handle_giftExchange(GameWorld&, MessageGiftExchange& reply) {
    auto* account = getCurrentGameAccount();
    if (!account) return;
    account->addGameItem(reply.items, true);
    account->addFinance(reply.finance);
    if (reply.superMoney > 0) account->setSuperMoney(account->getSuperMoney() + reply.superMoney);
    emit(*account, ev::activityBetakeysCallBackEvent, 0);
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
