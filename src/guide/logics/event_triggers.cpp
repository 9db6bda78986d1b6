// When a step begins: at once, with an event, or never.
#include "Classes/Object/Avatar/Weapon.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/UI/MainScene/Formation/StageAvatarChooseUI.h"
#include "Classes/UI/MainScene/MainScene.h"
#include "Classes/UI/MainScene/Stage/StageMessageUI.h"
#include "Classes/UI/MainScene/main_scene_events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/GameGene.h"
#include "account/StageEndMsg.h"
#include "account/adventure/AccountAdventure.h"
#include "account/events.h"
#include "guide/logics/town.h"
#include "hud/BattleUILayer.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/instance/GameSection.h"
#include "world/monster/GameMonster.h"

namespace guide {
namespace {

// --- They look first, then they wait ---

bool isLoaded(const KLWidget* screen) { return screen && screen->isOnStage() && screen->isLoadComplete(); }

void whenScreenIsLoaded(Wait& wait) {
    const auto isThere = [&wait] {
        return isLoaded(MainSceneUIManager::getInstance()->findNode(wait["widgetName"].asText())) && isPageOf(wait) &&
               !isOthersPage(wait.getBlock().getBlockParam("AvatarTmplId").asInt());
    };
    isThere() ? wait.go() : wait.untilTrue(ev::widgetComplete, isThere);
}

void whenStageLooksDangerous(Wait& wait) {
    wait.until(ev::widgetComplete, [](const std::string& screen) {
        const auto* notice =
            dynamic_cast<StageMessageUI*>(MainSceneUIManager::getInstance()->findNode(className<StageMessageUI>));
        return notice && screen == className<StageMessageUI> && notice->isDangerous();
    });
}

void whenHudIsLoaded(Wait& wait) {
    BattleUILayer* hud = BattleField::running ? BattleField::running->getUILayer() : nullptr;
    if (isLoaded(dynamic_cast<KLWidget*>(KLUIHelper::seekNodeByName(hud, wait["widgetName"].asText()))))
        return wait.go();
    wait.forScreen(ev::widgetComplete, "widgetName");
}

void whenMenuIsOut(Wait& wait) {
    const MainScene* town = shownTown();
    if (town && town->getExpandedState() == MainScene::expanded) return wait.go();
    wait.until(ev::showFunctionButtonWithActionComplete);
}

// Whoever wins the stage only now doesn't need the lesson any more.
void whenStageIsWon(Wait& wait) {
    if (account().isStageFinished(wait.number("stageTmplId"))) return wait.go();
    wait.until(
        qd::ev::stageEnd,
        [&wait](const qd::StageEndMsg& end) { return end.reward.stageId == wait.number("stageTmplId"); },
        &GuideEvent::onComplete);
}

void whenSectionIsCleared(Wait& wait) {
    const auto sectionNow = [&wait]() -> const qd::GameSection* {
        const qd::GameScene* scene = BattleField::running ? BattleField::running->getCurrentGameScene() : nullptr;
        return scene ? scene->getGameSectionByTmplId(static_cast<uint16_t>(wait.number("sectionId"))) : nullptr;
    };
    if (const qd::GameSection* section = sectionNow(); section && section->getAliveMonsters() == 0) return wait.go();
    wait.until(qd::ev::MonsterDieBegin, [sectionNow](const qd::GameMonster& dying) {
        const qd::GameSection* section = sectionNow();
        return section && dying.sectionId == section->getId() && section->getAliveMonsters() == 1;
    });
}

void whenFeatureIsOpen(Wait& wait) {
    const auto isOpen = [&wait] {
        return account().isOpenByFunctionName(wait["functionName"].asText()) && account().getNewFunctionTmplId() == 0;
    };
    isOpen() ? wait.go() : wait.untilTrue(ev::newFunctionOpenEnd, isOpen);
}

// --- They decide ---

void skipIf(Wait& wait, bool isPointless) { isPointless ? wait.getBlock().skipGuides(wait.number("skip")) : wait.go(); }

void skipIfGeneIsFilled(Wait& wait) {
    const qd::GameAvatar* hero = account().findGameAvatar(wait.getBlock().getBlockParam("AvatarTmplId").asInt());
    skipIf(wait, hero && hero->getGameGene() && hero->getGameGene()->isFilled(wait.number("geneIndex")));
}

void skipIfOnAdventure(Wait& wait) { skipIf(wait, account().adventure().isOpenAdventure()); }

// Whoever has left the page already finds the lesson there the next time.
void skipIfPartnersAreListed(Wait& wait) {
    const auto decide = [&wait] {
        const auto* team =
            dynamic_cast<StageAvatarChooseUI*>(MainSceneUIManager::getInstance()->findNode("StageAvatarChooseUI"));
        if (team) skipIf(wait, team->getCurrentListType() != StageAvatarChooseUI::avatars);
        return team != nullptr;
    };
    if (decide()) return;
    wait.until(ev::widgetComplete, [decide](const std::string& screen) {
        if (screen == "StageAvatarChooseUI") decide();
        return false;
    });
}

}  // namespace

std::vector<TriggerRow> eventTriggers() {
    return {
        {1, "GuideTriggerConditionLogic", [](Wait& wait) { wait.go(); }},
        {2, "CutSceneTriggerConditionLogic", [](Wait& wait) { wait.untilNamed("eventName", "cutSceneId"); }},
        {3, "EnemyCreatedTriggerConditionLogic",
         [](Wait& wait) {
             wait.until(ev::enemyCreated, [&wait](const EnemyCreated& made) {
                 return made.instanceTmplId == wait.number("instanceTmpId") &&
                        made.monsterTmplId == wait.number("monsterTmpId");
             });
         }},
        {4, "EnterInstanceTriggerLogic", [](Wait& wait) { wait.forNumber(ev::InstanceOnEnter, "instanceTmplId"); }},
        {5, "FunctionUILoadCompleteTriggerLogic", whenScreenIsLoaded},
        {6, "InstanceFunctionUISHowTriggerLogic", whenHudIsLoaded},
        {7, "MainSceneExpandPanelShowTriggerLogic", whenMenuIsOut},
        {9, "StageFinishedTriggerLogic", whenStageIsWon},
        {10, "StageChooseScrollInfoTriggerLogic", waitForMapPage},
        {13, "MonsterDieTriggerLogic",
         [](Wait& wait) {
             wait.until(qd::ev::MonsterDie, [&wait](const qd::GameMonster& monster) {
                 return std::cmp_equal(monster.getTmplId(), wait.number("monsterTmpId")) &&
                        isInInstance(wait.number("instanceTmpId"));
             });
         },
         "MonsterDie"},
        {14, "DelayTimeTriggerLogic", [](Wait& wait) { wait.after(wait["duration"].asFloat()); }},
        {15, "SectionMonsterAllDeadTriggerLogic", whenSectionIsCleared},
        {16, "NewFunctionUnlockTriggerLogic", whenFeatureIsOpen},
        {18, "AvatarGeneEquipForUpRankTriggerLogic", skipIfGeneIsFilled},
        {19, "MainSceneUIHideTriggerLogic", [](Wait& wait) { wait.forScreen(ev::widgetExit, "widgetName"); }},
        {20, "AvatarChangeWeaponTriggerLogic",
         [](Wait& wait) {
             wait.until(ev::WeaponChanged, [&wait](const Weapon& drawn) {
                 const qd::GameWeapon* weapon = drawn.getGameWeapon();
                 return weapon && std::cmp_equal(weapon->getTmplId(), wait.number("weaponTmplId"));
             });
         }},
        {21, "CutSceneOverTriggerLogic", [](Wait& wait) { wait.until(qd::ev::onStopCutSceneOver); }},
        {23, "StageAvatarListCurrentOrSkipLogic", skipIfPartnersAreListed},
        {26, "AdventureIsTaskingSkip", skipIfOnAdventure},
        {36, "SceneStateEnteringEndTriggerLogic",
         [](Wait& wait) {
             wait.until(ev::enteringEnd, [&wait](const qd::GameInstance& instance) {
                 return std::cmp_equal(instance.getTemplate()->tmplId, wait.number("instanceTmplId"));
             });
         }},
        {38, "StageLooksDangerousTriggerLogic", whenStageLooksDangerous},
    };
}

}  // namespace guide
