/*
 * Turns the login snapshot into a live account inside the world. The clocks are set first, then a
 * former account's objects are cleared away and the new account is registered before it is filled.
 * Numbers, belongings, stages, fighters, tasks and profile follow, and the features load after
 * them. The gameInit event goes out near the end, when its listeners can find all of that in
 * place.
 */
#include "account/login.h"

#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/reply_times.h"
#include "core/clock.h"
#include "core/log.h"
#include "proto/MessageGameInit.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace qd {
namespace {

void setClocks(const MessageGameInit& snapshot) {
    // This call takes the raw sysTime, while the two below take calendar seconds turned into
    // milliseconds.
    setDeltaServerTime(int64_t(snapshot.sysTime));
    SetServerTime(calendarSeconds(snapshot.sysTime) * 1000);
    setOpenServerTime(calendarSeconds(snapshot.openServerTime) * 1000);
}

void fillNumbers(GameAccount& account, const MessageGameInit& snapshot) {
    // Keeps what follows the last dash: "a-b-17" gives "17". Without a dash, rfind returns npos,
    // adding 1 wraps it to 0, and the whole id is kept.
    account.shortId = snapshot.gId.substr(snapshot.gId.rfind('-') + 1);
    account.name = snapshot.name;
    account.setExp(snapshot.exp);
    account.setLevel(snapshot.level);
    account.updateVitMax();
    account.setVipLevel(snapshot.vipLevel);
    account.vipPoints = snapshot.vipPoints;
    account.setSuperMoney(snapshot.superMoney);
    account.setFinance(snapshot.finance);
    account.expandTimes = snapshot.expandTimes;
    for (const auto& [type, bought] : snapshot.cost) account.setFinanceCostCount(uint8_t(type), bought);
}

void fillProfile(GameAccount& account, const MessageGameInit& snapshot) {
    account.setUpNameStatus(snapshot.upNameStatus);
    account.setUpNameTime(snapshot.upNameTime);
    account.setFaceNow(snapshot.faceNow);
    account.guildId = snapshot.guildId;
    account.guildName = snapshot.guildName;
    account.isOpenBarrage = snapshot.isOpenBarrage;
    account.setFirstPayStatus(snapshot.firstPayStatus);
    account.setSignInStatus(snapshot.dailySignTip);
    for (const SystemNoticeTmp& notice : snapshot.systemNotice) account.addSystemNotice(notice);
    account.addRevolvingLanternList(snapshot.revolvingLantern);
}

void fillStages(GameAccount& account, const MessageGameInit& snapshot) {
    account.initStage();
    for (const StageProgressTmp& progress : snapshot.stages) {
        GameStage* stage = account.unlockStage(progress.stageId);
        // A record whose stage cannot be unlocked is dropped, and the remaining ones still load.
        if (!stage) continue;
        const int perDay = stage->getTemplate()->count;
        // A count of -1 leaves the stage's remaining battles untouched. Otherwise 5 a day with 2
        // fought leaves 3, and 5 with 7 fought leaves 0 rather than -2.
        if (perDay != -1) stage->setCurCanBattleCount(std::max(0, perDay - progress.todayTimes));
        stage->setCostCount(int(progress.costCount), int64_t(progress.costCountDate));
        stage->totalTimes = progress.totalTimes;
        stage->star = progress.star;
        stage->starMarks = progress.starMarks;
    }
    // Runs once after the loop, when the stars and totals of all records are in.
    account.updateStageStatus();
}

// The formation that stages are fought in.
BattleFormation fillFighters(GameAccount& account, const MessageGameInit& snapshot) {
    BattleFormation formation;
    // Every avatar is created, but only one with status 1 enters the formation; if several had it,
    // the last would stay.
    for (const AvatarTmp& record : snapshot.avatars)
        if (const auto* avatar = account.createGameAvatar(record); avatar && record.status == 1)
            formation.avatarId = avatar->getId();
    for (const PartnerTmp& record : snapshot.partners) {
        auto* partner = account.createGamePartner(record);
        // Position 0 means that the partner is owned but does not fight: it has been created by
        // now and is only kept out of the formation.
        if (!partner || record.position == 0) continue;
        account.setSelectedPartener(partner, record.position);
        formation.partnerIds.push_back(partner->getId());
    }
    return formation;
}

void fillSurvival(GameAccount& account, const MessageGameInit& snapshot) {
    auto* challenge = account.createGameSurvivalChallenge(GameAccount::getCurSurvivalTmplId());
    // Without a challenge object there is nowhere to put the season's figures, so they are passed
    // over and the login goes on.
    if (!challenge) return;
    challenge->grade = snapshot.grade;
    challenge->star = snapshot.star;
    challenge->winStreak = snapshot.winStreak;
    challenge->season = snapshot.season;
    challenge->dailyScore = snapshot.dailyScore;
}

}  // namespace

void handle_gameInit(GameWorld& world, MessageGameInit& snapshot) {
    // Checked before anything is touched, so a failure here leaves the clocks, the world and a
    // former account as they were.
    const auto* rules = getTemplate<AccountTemplate>(1);
    if (!rules) return ErrorLog("no account without its rules");
    setClocks(snapshot);
    const Id id = GameObject::getObjectId(snapshot.gId);
    if (getCurrentGameAccount()) world.removeAllGameObject();  // or its timers and fighters would go on answering
    world.accountId = id;
    const auto account = GameAccount::create(id, "sFrom", "passport", rules);
    world.addGameObject(account);  // the town may stand already, and reads it with each number
    // Has to come before loadFeatures(), since a mail copies the account's name when it is added.
    fillNumbers(*account, snapshot);
    world.functionLimits = snapshot.functionLimits;

    for (const WeaponTmp& weapon : snapshot.weapons) account->createGameWeapon(weapon);
    account->addGameItem(snapshot.items, false);
    fillSurvival(*account, snapshot);
    fillStages(*account, snapshot);
    // Formation 1 is first built from the fighters' own records; a saved formation with the number
    // 1 replaces it two lines further down.
    account->setBattleFormation(1, fillFighters(*account, snapshot));
    account->checkFunctionOpen(false);
    for (const auto& [number, saved] : snapshot.fightFormation) account->setBattleFormation(number, saved);
    for (const TaskTmp& task : snapshot.tasks) account->addTask(task);
    fillProfile(*account, snapshot);
    account->loadFeatures(snapshot);

    if (account->isOpenCollectSystem() == UPGRADE_POSSIBLE) account->calculateCollectAttrGroups(true);
    emit(*account, ev::gameInit, snapshot);
    // Set after the event, unlike the rest of the snapshot, so a listener of gameInit should not
    // count on it.
    account->setCollectPower(snapshot.collectPower);
}

}  // namespace qd
