#include "Classes/UI/MainScene/Formation/try_outs.h"

#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"

// Only the server knows a fighter's power.
void TryOutTeamUI::initFields() {
    StageAvatarChooseUI::initFields();
    for (Node* word : powerWords) word->setVisible(false);
}

void TryOutTeamUI::saveAndEnter() {
    entranceData.avatarId = chosenAvatar;
    entranceData.partnerIds.assign(slotPartners.begin(), slotPartners.end());
    std::erase(entranceData.partnerIds, 0);
    delayClick();
    enterBattle();
}

// --- A hero ---

void StageAvatarProbationChooseUI::onEnter() {
    qd::GameAvatar* model = account().getGameAvatar(account().getBattleFormation(qd::storyFormation).avatarId);
    const qd::GameAvatar* lent =
        model ? account().createProbationGameAvatar(*model, entranceData.probationAvatarTmplId) : nullptr;
    entranceData.logicName = "ProbationAvatarBattleEntranceLogic";
    entranceData.stageId = qd::ServerConfigTemplate::getInstance()->probationAvatarStageId;
    entranceData.avatarId = lent ? lent->getId() : 0;
    StageAvatarChooseUI::onEnter();
}

void StageAvatarProbationChooseUI::onExit() {
    StageAvatarChooseUI::onExit();
    auto* world = qd::GameWorld::getInstance();
    if (world && !world->getRunningInstance()) world->destroyTemporaryGameAvatar(entranceData.avatarId);
}

void StageAvatarProbationChooseUI::switchTeam() { account().switchProbationAvatarBattleGroup(); }

// --- A weapon ---

void StageAvatarProbationWeaponChooseUI::onEnter() {
    constexpr uint32_t weaponTryOut = 14;
    entranceData.logicName = "ProbationWeaponBattleEntranceLogic";
    entranceData.stageId = qd::ServerConfigTemplate::getInstance()->probationWeaponStageId;
    entranceData.formationType = weaponTryOut;
    StageAvatarChooseUI::onEnter();
}

void StageAvatarProbationWeaponChooseUI::switchTeam() { account().switchProbationWeaponBattleGroup(); }
