#include "Classes/UI/MainScene/Survival/SurvivalChallengeMatchUI.h"

#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/UI/MainScene/Survival/SurvivalChallengeLoadingUI.h"
#include "Classes/UI/events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/survival/AccountSurvival.h"
#include "account/survival/events.h"
#include "core/clock.h"
#include "net/SocketManager.h"
#include "net/events.h"
#include "proto/survival_messages.h"

void SurvivalChallengeMatchUI::initFields() {
    setResourcebarShowType(ResourcebarHidden);
    timer->setString("00:00");
    schedule("time", [this](float) { updateTime(); }, {.interval = 1});
    boat->runAction(repeatForever(sequence(rotateTo(1.5f, 4), rotateTo(1.5f, -4))));
    tap(cancelButton, [] {
        if (const auto* challenge = account().survival().getChallenge())
            net().survivalCancelMatch(challenge->costModel);
    });

    on(qd::ev::survivalChallengeStartLinkEvent, [] {
        const auto* mine = account().survival().getChallenge();
        if (mine)
            net().setSurvivalCostModel(mine->costModel, mine->avatarTmplId, mine->partnerTmplIds[0],
                                       mine->partnerTmplIds[1]);
    });
    on(qd::ev::survivalChallengeMatchingSuccessEvent, [this](qd::MessageSurvivalStart& found) { handOver(found); });
    on(qd::ev::survivalCancelMatchEvent, [this] { leave(); });
    on(qd::ev::MessageError, [this](qd::ServerMessage& refused) {  // there is no search, then
        const int op = refused.getOpCode();
        if (op == qd::MessageSurvivalLoginConn::op || op == qd::MessageSurvivalCostModel::op) leave();
    });
    on(qd::ev::ShowNoNetwork, [this] { leave(); });
    on(ev::SocketDisConnectPassiveHandlerEvent, [this] { leave(); });
}

void SurvivalChallengeMatchUI::onEnter() {
    constexpr float secondsUntilCancel = 5;
    KLWidget::onEnter();
    qd::SetRecordTime(0);
    cancelButton->setVisible(false);
    cancelButton->runAction(sequence(delay(secondsUntilCancel), appear()));
    runAction(call([] { net().setSurvivalLoginConn(); }));
}

void SurvivalChallengeMatchUI::leave() {
    raise(ev::ReChoose);
    SocketManager::getInstance()->disConnect();
    close();
}

// The time in the background counts, too.
void SurvivalChallengeMatchUI::updateTime() {
    waitedSeconds += int(qd::GetRecordTime() / 1000) + 1;
    qd::SetRecordTime(0);
    timer->setString(minutesText(waitedSeconds));
}

void SurvivalChallengeMatchUI::handOver(const qd::MessageSurvivalStart& found) {
    close();
    auto* versus = dynamic_cast<SurvivalChallengeLoadingUI*>(uiManager->getNode(className<SurvivalChallengeLoadingUI>));
    auto* challenge = account().survival().getChallenge();
    if (!versus || !challenge) return;
    challenge->matchId = found.matchId;
    challenge->costModel = found.costTplId;
    challenge->opponentLevel = found.oppLevel;
    versus->setData(found.oppName, found.oppLevel, found.costTplId, qd::GameAccount::getCurSurvivalTmplId(),
                    found.stageId);
    versus->setImageData(found.oppAvatarTmplId, found.oppPartnerOneTmplId, found.oppPartnerTwoTmplId);
    versus->show();
    versus->startConnect(found.ip, found.port);
}
