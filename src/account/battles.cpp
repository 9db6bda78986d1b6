/*
 * Does the work that battle replies have in common: it makes the instance, finds and applies the
 * difficulty of a place, and hands out experience at the end. The instance is made for the current
 * account's hero, whereas the rest works on what it is given. Both ways of growing a team use the
 * same three helpers in a different order, and each helper notes the old standing in the
 * StageEndMsg before it adds anything.
 */
#include "account/battles.h"

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "core/log.h"
#include "proto/replies.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace qd {

GameInstance* beginBattle(ServerMessage& reply, GameStage* stage, int stageLevel, int monsterDictLevel,
                          const std::vector<LimitKill>& limitKills) {
    GameWorld& world = *GameWorld::getInstance();
    // A repeated start is only logged. The running battle goes on and no error event is emitted,
    // unlike the failures below.
    if (world.getRunningInstance()) {
        DebugLog("repeat instance !!!!!!!!!!!!!!!!!!!!!!!");
        return nullptr;
    }
    auto* account = getCurrentGameAccount();
    auto* avatar = account ? account->getCurrentGameAvatar() : nullptr;
    // Stage and hero are tested first because the arguments of the call already dereference the
    // stage. The call's result only tells success; the instance itself is then fetched from the
    // world.
    if (stage && avatar &&
        world.createAndAddGameInstance(world.newId(ObjectKind::Instance), stage->getTemplate()->plotInstanceTmplId,
                                       stage->getId(), avatar, stageLevel, monsterDictLevel, limitKills, true, false))
        return world.getRunningInstance();
    // The stage may be what is missing, so the log falls back to 0 for its id.
    ErrorLog("stage %u can't begin: it isn't open, its data are broken, or nobody fights",
             stage ? stage->getTemplate()->tmplId : 0);
    // The first event hands on the reply itself, the second a text for the player, which is the
    // same for every cause.
    emit(world, ev::MessageError, reply);
    emit(world, ev::ShowSysMsg, std::string(getErrorString(ErrorRow::stageClosed)));
    return nullptr;
}

void setDifficulty(GameInstance& instance, const Difficulty& place, int power) {
    // One ratio serves for both hit points and damage.
    instance.setHpDifficultRatio(place.ratio);
    instance.setDamageDifficultRatio(place.ratio);
    instance.setSuppressCorrectInfo(place.suppressTmplId, float(place.expectedPower), float(power));
}

Difficulty difficultyOf(int stageId, uint32_t actId) {
    // An activity id confines the search to that activity. A stage it doesn't list gets the
    // defaults, ratio 1 and no expected power, and the chapters aren't consulted.
    if (actId) {
        if (const auto* activity = getTemplate<ActivityTemplate>(actId))
            for (const auto& stage : activity->stageList)
                if (stage.stageId == stageId)
                    return {stage.difficultRatio, int(stage.suppressTmplId), stage.recommendFight};
        return {};
    }
    for (const auto& [id, chapter] : *TemplateManager<StageChapterTemplate>::getInstance()) {
        for (const StageInfo& stage : chapter->stageChapter)
            if (stage.stageTmplId == stageId)
                return {chapter->difficultRatio, stage.suppressTmplId, stage.recommendFight};
        // Elite stages take only the advised power from the chapter's data: a recommendFight of
        // 5000 gives ratio 1, suppressTmplId 0 and expectedPower 5000, whatever ratio the chapter
        // has.
        for (const StageInfo& stage : chapter->eliteStageChapter)
            if (stage.stageTmplId == stageId) return {.expectedPower = stage.recommendFight};
    }
    return {};
}

static void growHero(GameAccount& account, const StageEndReward& gain, StageEndMsg& end) {
    auto* avatar = account.getCurrentGameAvatar();
    // Without a hero the hero's fields in end stay as they were.
    if (!avatar) return;
    end.avatarLevel = avatar->getLevel();
    end.avatarExp = avatar->getExp();
    if (gain.exp && avatar->canAddExp()) avatar->addExp(gain.exp);
    end.avatarLevelUp = avatar->getLevel() > end.avatarLevel;
}

// A try-out gives no experience: a fighter who was full at his limit must not rise by it, as the server isn't asked.
static void growPartners(GameAccount& account, const StageEndReward& gain, StageEndMsg& end) {
    // The message counts partners from 0 and the account from 1, so partners[0] belongs to
    // selected partner 1. An empty place leaves its entry untouched.
    for (int slot = 0; slot < 4; ++slot)
        if (auto* partner = account.getSelectedPartner(slot + 1)) {
            end.partners[slot] = {partner->getLevel(), partner->getExp()};
            if (gain.exp) partner->addExp(gain.exp);
        }
}

static void growAccount(GameAccount& account, const StageEndReward& gain, StageEndMsg& end) {
    end.accountLevel = account.getLevel();
    // Energy is read on both sides of addExp, so that a change made by it shows in the message.
    end.accountEnergy = int(account.getEnergy());
    if (gain.accountExp) account.addExp(gain.accountExp);
    end.energyAfter = int(account.getEnergy());
    end.accountLevelUp = account.getLevel() > end.accountLevel;
}

void growTeam(GameAccount& account, const StageEndReward& gain, StageEndMsg& end) {
    growHero(account, gain, end);
    // The partners grow while the account still has its old level; a level it gains from this
    // battle comes too late for them.
    growPartners(account, gain, end);
    growAccount(account, gain, end);
}

void growTeamInTrial(GameAccount& account, const StageEndReward& gain, StageEndMsg& end) {
    growHero(account, gain, end);
    growAccount(account, gain, end);
    growPartners(account, gain, end);
}

}  // namespace qd
