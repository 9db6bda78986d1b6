#include "account/activities/AccountActivities.h"

#include "account/GameAccount.h"
#include "account/activities/events.h"
#include "base/seek.h"
#include "proto/replies.h"
#include "world/GameWorld.h"

namespace qd {

void AccountActivities::onClean() {
    for (const auto& [tmplId, activity] : byTemplate) GameWorld::getInstance()->removeGameObject(activity->getId());
    byTemplate.clear();
}

GameActivity* AccountActivities::getGameActivityByTmplId(uint32_t tmplId) const {
    return base::seek(byTemplate, tmplId);
}

GameActivity* AccountActivities::createActivity(uint32_t tmplId) {
    if (GameActivity* known = getGameActivityByTmplId(tmplId)) return known;
    GameWorld& world = *GameWorld::getInstance();
    const auto activity = GameActivity::create(world.newId(ObjectKind::Activity), tmplId);
    if (!activity) return nullptr;
    world.addGameObject(activity);
    return byTemplate[tmplId] = activity;
}

void AccountActivities::countPlay(uint32_t tmplId) {
    if (GameActivity* activity = getGameActivityByTmplId(tmplId)) activity->countPlay();
}

void AccountActivities::noteEnds(const std::vector<ActZone>& zones) {
    for (const ActZone& zone : zones)
        if (GameActivity* activity = createActivity(zone.actId)) activity->endTime = zone.endTime;
}

void AccountActivities::handle_getActZone(MessageActZone& reply) {
    noteEnds(reply.list);
    emit(account, ev::onShowActivityUI, reply.list);
}

void AccountActivities::handle_getActCompetitionInfo(MessageActCompetition& reply) {
    noteEnds(reply.list);
    emit(account, ev::onShowCompetitionActivityUI, reply);
}

void AccountActivities::handle_getActMyInfo(MessageActMyInfo& reply) {
    GameActivity* contest = createActivity(reply.actId);
    if (!contest) return;
    contest->score = reply.score;
    contest->ranking = reply.ranking;
    contest->prizes = reply.prizes;
    emit(account, ev::showActCompetitionInfo, reply);
}

void AccountActivities::handle_getActBoard(MessageActBoard& reply) {
    if (GameActivity* contest = createActivity(reply.actId))
        for (const ActBoard& row : reply.data) contest->pushBoard(row);
    emit(account, ev::onShowBoardUI);
}

void AccountActivities::handle_actExtraInfo(MessageActExtraInfo& reply) {
    for (const ActExtraInfo& info : reply.list)
        if (GameActivity* activity = createActivity(info.actId)) activity->setTimes(info.times, info.updateTime);
    emit(account, ev::showActCommonUI, reply);
}

void AccountActivities::handle_actScoreRewardInfo(MessageActScoreRewardInfo& reply) {
    emit(account, ev::showActScoreReward, reply.list);
}

void AccountActivities::handle_actGetScoreReward(MessageActGetScoreReward& reply) {
    account.addGameItem(reply.items, true);
    account.addFinance(reply.finances);
    emit(account, ev::showGetActScoreRewardOK, reply.rewardId);
}

void AccountActivities::addReplies(Replies& replies) {
    replies.on(&AccountActivities::handle_getActZone);
    replies.on(&AccountActivities::handle_getActCompetitionInfo);
    replies.on(&AccountActivities::handle_getActMyInfo);
    replies.on(&AccountActivities::handle_getActBoard);
    replies.on(&AccountActivities::handle_actExtraInfo);
    replies.on(&AccountActivities::handle_actScoreRewardInfo);
    replies.on(&AccountActivities::handle_actGetScoreReward);
}

}  // namespace qd
