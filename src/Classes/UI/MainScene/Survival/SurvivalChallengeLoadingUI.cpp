#include "Classes/UI/MainScene/Survival/SurvivalChallengeLoadingUI.h"

#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Scene/LoadingSence.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/SurvivalChallengeTemplate.h"
#include "Classes/UI/MainScene/Survival/SurvivalChallengeMainUI.h"
#include "Classes/UI/MainScene/Survival/events.h"
#include "Classes/UI/events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/survival/AccountSurvival.h"
#include "account/survival/events.h"
#include "account/terms/ladder.h"
#include "net/SocketManager.h"
#include "net/socket_events.h"
#include "proto/survival_messages.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"

namespace {

constexpr int versusSkeleton = 109721;

qd::GameSurvivalChallenge& match() { return *account().survival().getChallenge(); }

template <class Template>
void showBody(ImageView* picture, unsigned tmplId) {
    const auto* fighter = qd::getTemplate<Template>(tmplId);
    picture->setVisible(fighter != nullptr);
    if (fighter) SpriteFactory::getInstance()->loadTexture(picture, fighter->bodyImage);
}

void showTeam(const Child<ImageView> (&pictures)[3], unsigned avatar, unsigned partner1, unsigned partner2) {
    showBody<qd::AvatarTemplate>(pictures[0], avatar);
    showBody<qd::PartnerTemplate>(pictures[1], partner1);
    showBody<qd::PartnerTemplate>(pictures[2], partner2);
}

std::string inPercent(int progress) { return std::to_string(progress) + "%"; }

}  // namespace

void SurvivalChallengeLoadingUI::initFields() {
    setResourcebarShowType(ResourcebarHidden);
    if (!project->getChildren().empty()) project->getChildren().front()->setVisible(false);
    myProgress->setString(inPercent(0));
    otherProgress->setString(inPercent(0));

    on(qd::ev::fightSocketSendHeaderCBConnectEvent, [] { net().startSurvalFight(); });
    on(qd::ev::survivalStartFightEvent, [this] { createInstance(); });
    on(ev::LoadingSenceLoadingOverEvent, [this](BattleStart& loaded) {
        battle = loaded;
        isReady = true;
    });
    on(qd::ev::survivalLoadingOtherInfoEvent, [this](int& percent) {
        qd::DebugLog("OtherInfo loadingPer = %d", percent);
        otherProgress->setString(inPercent(percent));
    });
    on(ev::survivalLoadingMyInfoEvent, [this](int& percent) {
        qd::DebugLog("MyInfo loadingPer = %d", percent);
        myProgress->setString(inPercent(percent));
    });
    on(qd::ev::survivalLoadingOverEvent, [this] { enterBattle(); });
    on(qd::ev::survivalEndBeforeEvent, [this](qd::SurvivalEndData& end) { onEndBefore(end); });

    on(ev::SocketDisConnectPassiveHandlerEvent, [this] { leave(); });
    on(ev::SocketConnectFailHandlerEvent, [this] { leave(); });
    on(qd::ev::MessageError, [this](qd::ServerMessage& refused) {
        if (refused.getOpCode() == qd::MessageStartSurvivalFight::op) leave();
    });
}

void SurvivalChallengeLoadingUI::onEnter() {
    KLWidget::onEnter();
    versus->setScale(5);
    versus->runAction(sequence(scaleTo(0.25f, 1), call([this] {
                                   rays->removeAllChildren();
                                   showSkeleton(rays, versusSkeleton, "start", "loop");
                               })));
    if (uiManager->getResourceBar()) uiManager->hideResourcebar();
}

void SurvivalChallengeLoadingUI::setData(Str opponentName, int opponentLevel, unsigned costTplId, unsigned templateId,
                                         unsigned survivalStageId) {
    stageId = survivalStageId;
    myName->setString(account().name);
    myLevel->setString(std::to_string(account().getLevel()));
    otherName->setString(opponentName);
    otherLevel->setString(std::to_string(opponentLevel));
    const auto* rules = qd::getTemplate<qd::SurvivalChallengeTemplate>(templateId);
    if (!rules) return;
    const auto phase = std::ranges::find(rules->phasePlaceVec, match().grade, &qd::PhasePlace::level);
    const auto stake = std::ranges::find(rules->fightCostModeVec, int(costTplId), &qd::FightCostMode::tmplId);
    if (stake == rules->fightCostModeVec.end()) return;
    const int forPhase = phase == rules->phasePlaceVec.end() ? 0 : phase->winGetScore;
    points->setString(std::to_string(qd::pointsWithinLimit(*rules, match().dailyScore, stake->winGetScore + forPhase)));
    reward->setString(std::to_string(stake->winGetCount));
    for (int i = 0; i < std::ssize(currencies); ++i) currencies[i]->setVisible(i == stake->financeType - 1);
}

void SurvivalChallengeLoadingUI::setImageData(unsigned avatarTmplId, unsigned partner1TmplId, unsigned partner2TmplId) {
    showTeam(mine, match().avatarTmplId, match().partnerTmplIds[0], match().partnerTmplIds[1]);
    showTeam(others, avatarTmplId, partner1TmplId, partner2TmplId);
}

void SurvivalChallengeLoadingUI::startConnect(Str host, int port) {
    SocketManager* connection = SocketManager::getInstance();
    connection->disConnect();
    connection->connect(host, port, qd::GameWorld::getInstance()->serverId, "1.0.0", SURVIVAL_FIGHT);
}

void SurvivalChallengeLoadingUI::createInstance() {
    qd::GameWorld& world = *qd::GameWorld::getInstance();
    qd::GameStage* stage = account().unlockStage(stageId);
    if (!stage) {
        logError("there is no stage %u for a match", stageId);
        return giveUp();
    }
    const qd::StageTemplate& record = *stage->getTemplate();
    int level = record.stageLevel;
    int dataLevel = record.monsterDictLevel;
    if (const auto* rules = match().getTemplate()) {
        const auto valueOf = [](int dict, int key) {
            return int16_t(qd::getCommonDictValueUtil(dict, key, true).getIntValue());
        };
        const int wave = valueOf(rules->initWaveDictId, account().getLevel());
        level = valueOf(rules->monsterWaveLevelDictId, wave);
        dataLevel = valueOf(rules->monsterWaveDataLevelDictId, wave);
    }
    instanceId = world.newId(qd::ObjectKind::Instance);
    world.createAndAddGameInstance(instanceId, record.plotInstanceTmplId, stage->getId(),
                                   account().getCurrentGameAvatar(), level, dataLevel, {}, true, false);
}

// --- Into the battle, or out of it ---

void SurvivalChallengeLoadingUI::enterBattle() { scheduleUpdate(); }

void SurvivalChallengeLoadingUI::update(float) {
    if (!isReady) return;
    unscheduleUpdate();
    Director::get().replaceScene(NextScene::battle(battle));
}

// The opponent has left. A battle that is on its way opens, and shows the result. One that was never begun doesn't; the
// pier tells of it.
void SurvivalChallengeLoadingUI::onEndBefore(const qd::SurvivalEndData& end) {
    if (instanceId != 0) {
        match().endData = end;
        match().isEndPending = true;
        return enterBattle();
    }
    giveUp();
    uiManager->closeNodeByName("StageAvatarChooseUI");  // it covers the pier, which asks once it is seen
}

// Nothing has begun: the player is back at the choice of a team, and may try again.
void SurvivalChallengeLoadingUI::giveUp() {
    SocketManager::getInstance()->disConnect();
    raise(ev::ReChoose);
    close();
}

void SurvivalChallengeLoadingUI::leave() {
    qd::GameWorld* world = qd::GameWorld::getInstance();
    if (instanceId == 0 || !world) return giveUp();
    world->destroyGameInstance(instanceId);  // or no other battle could begin
    world->removeGameObject(instanceId);
    uiManager->insertRecoveryNode(className<SurvivalChallengeMainUI>);
    LoadingSence::enterMainScene(world->accountId);
}
