// Matches against another player.
#include "net/SocketManager.h"
#include "net/events.h"
#include "net/send.h"
#include "proto/survival_messages.h"

using namespace qd;

namespace {

template <class M, class Fill>
void sendToSurvival(bool wait, Fill fill) {
    const auto* world = GameWorld::getInstance();
    const auto message = M::create(MessageType::request, world ? world->accountId : 0);
    message->copySessionFields();
    fill(*message);
    SocketManager::getInstance()->sendMessage(*message, wait, true);
}

}  // namespace

void NetHandler::connectSurvival() {
    SocketManager* connection = SocketManager::getInstance();
    const auto* world = GameWorld::getInstance();
    if (connection->isConnected() || !world) return;
    raise(ev::ShowNetWait);
    connection->connect(world->socketUrl, world->socketPort, world->serverId, "1.0.0", SURVIVAL_MATCH);
}

void NetHandler::survialBeforeRequest() { send<MessageSurvivalBeforeRequest>({}); }

void NetHandler::survivalEndSee(int64_t matchId) {
    send<MessageSurvivalSettleMentSee>({}, [&](auto& m) { m.matchId = matchId; });
}

void NetHandler::setSurvivalLoginConn() {
    sendToSurvival<MessageSurvivalLoginConn>(true, [](auto&) {});
}

void NetHandler::setSurvivalCostModel(int costTplId, uint32_t avatarTmplId, uint32_t partnerOneTmplId,
                                      uint32_t partnerTwoTmplId) {
    sendToSurvival<MessageSurvivalCostModel>(true, [&](auto& m) {
        m.costTplId = costTplId;
        m.avatarTmplId = avatarTmplId;
        m.partnerOneTmplId = partnerOneTmplId;
        m.partnerTwoTmplId = partnerTwoTmplId;
    });
}

void NetHandler::survivalCancelMatch(int costTplId) {
    sendToSurvival<MessageSurvivalCacelMatch>(true, [&](auto& m) { m.costTplId = costTplId; });
}

void NetHandler::startSurvalFight() {
    sendToSurvival<MessageStartSurvivalFight>(true, [](auto&) {});
}

void NetHandler::survivalLoadingInfo(int loadingPer, int64_t matchId) {
    sendToSurvival<MessageSurvivalLoadingInfo>(true, [&](auto& m) {
        m.loadingPer = loadingPer;
        m.matchId = matchId;
    });
}

void NetHandler::sendPVPFightSynchronous(const SurvavalSynchronousData& data) {
    sendToSurvival<MessageSurvivalSynchronous>(false,
                                               [&](auto& m) { static_cast<SurvavalSynchronousData&>(m) = data; });
}

void NetHandler::survivalHeartbeat(int curCount) {
    sendToSurvival<MessageSurvivalHeartbeat>(false, [&](auto& m) { m.curCount = curCount; });
}
