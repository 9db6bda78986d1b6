// How a step ends.
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/UI/MainScene/MainScene.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/UI/MainScene/main_scene_events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/GameClothes.h"
#include "account/GamePartnerEquip.h"
#include "account/GamePartnerWeapon.h"
#include "account/StageEndMsg.h"
#include "account/activities/events.h"
#include "account/adventure/events.h"
#include "account/bonuses/events.h"
#include "account/chips/events.h"
#include "account/draws/events.h"
#include "account/errands/events.h"
#include "account/events.h"
#include "account/guild/events.h"
#include "account/tower/events.h"
#include "account/trials/events.h"
#include "guide/logics/town.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameSpell.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"

namespace guide {
namespace {

int wanted(GuideEvent& step, const char* key) { return step.getCompleteParam(key).asInt(); }

template <class Payload>
std::function<void(Wait&)> on(qd::Ev<Payload> event) {
    return [event](Wait& wait) { wait.until(event); };
}

// --- Goals that may be met already ---

bool isScreenOpen(GuideEvent& step) {
    const KLWidget* screen = MainSceneUIManager::getInstance()->findNode(step.getCompleteParam("widgetName").asText());
    return screen && screen->isOnStage();
}

bool isTownBare(GuideEvent&) {
    const MainScene* town = shownTown();
    return town && town->isLoadComplete() && MainSceneUIManager::getInstance()->getRuningNodesCount() == 0;
}

bool isMenuOut(GuideEvent&) {
    const MainScene* town = shownTown();
    return town && town->getExpandedState() <= MainScene::expanding;
}

qd::GameAvatar* heroOf(GuideEvent& step) { return account().findGameAvatar(wanted(step, "avatarTmpId")); }

qd::GamePartner* partnerOf(GuideEvent& step) { return account().findGamePartner(wanted(step, "partnerTmpId")); }

bool isWeaponRaised(GuideEvent& step) {
    const qd::GameAvatar* hero = heroOf(step);
    return hero && hero->getPrivateWeapon() && hero->getPrivateWeapon()->getLevel() >= wanted(step, "weaponLevel");
}

bool isCoatRaised(GuideEvent& step) {
    const qd::GameAvatar* hero = heroOf(step);
    const qd::GameClothes* worn = hero ? hero->getGameClothes(wanted(step, "clothesTmpId")) : nullptr;
    return worn && std::cmp_greater_equal(worn->level, wanted(step, "clothesLevel"));
}

bool isPartnersWeaponRaised(GuideEvent& step) {
    const qd::GamePartner* partner = partnerOf(step);
    return partner && partner->getWeapon() && partner->getWeapon()->getLevel() >= wanted(step, "weaponLevel");
}

bool isPartnersGearRaised(GuideEvent& step) {
    const qd::GamePartner* partner = partnerOf(step);
    const qd::GamePartnerEquip* worn = partner ? partner->getEquipById(wanted(step, "equipTmpId")) : nullptr;
    return worn && worn->getLevel() >= wanted(step, "equipLevel");
}

// --- The hero in its place ---

Rect goalOf(GuideEvent& step) {
    const auto number = [&step](const char* key) { return step.getCompleteParam(key).asFloat(); };
    const Vec2 middle = ConvertFromWorldSpaceToGameSpace({number("offset_x"), number("offset_y")});
    const Size size{number("width"), number("height")};
    return {middle.x - size.width / 2, middle.y - size.height / 2, size.width, size.height};
}

bool isInPlace(GuideEvent& step) {
    const qd::GameAvatar* walker = heroOfBattle();
    return walker && goalOf(step).contains({walker->getGamePosition().x, walker->getGamePosition().z});
}

void waitForWalk(Wait& wait) {
    wait.until(qd::ev::UpdateGeneralGameObjectPosition, [goal = goalOf(wait.getStep())](const qd::IdPosition& moved) {
        const qd::GameAvatar* walker = heroOfBattle();
        return walker && moved.id == walker->getId() && goal.contains({moved.x, moved.z});
    });
}

// --- In a battle ---

void waitForDeath(Wait& wait) {
    wait.until(qd::ev::MonsterDie, [&wait](const qd::GameMonster& monster) {
        return std::cmp_equal(monster.getTmplId(), wait.number("monsterTmpId")) &&
               isInInstance(wait.number("instanceTmpId"));
    });
}

std::function<void(Wait&)> onCast(qd::Ev<qd::GameSpell> event) {
    return [event](Wait& wait) {
        wait.until(event, [&wait](const qd::GameSpell& spell) {
            return std::cmp_equal(spell.getTmplId(), wait.number("spellTmpId"));
        });
    };
}

}  // namespace

std::vector<CompleteRow> completeLogics() {
    return {
        {1, "EmptyGuideCompleteLogic", {}},
        {2, "EnterInstanceGuideCompleteLogic",
         [](Wait& wait) { wait.forNumber(ev::InstanceOnEnter, "instanceTmpId"); }},
        {3, "AvatarPosInRectGuideCompleteLogic", waitForWalk, isInPlace},
        {4, "SectionCustomCompleteLogic", [](Wait& wait) { wait.untilNamed("eventName", "cutSceneId"); }},
        {5, "GuideInstanceFinishCompleteLogic",
         [](Wait& wait) {
             wait.until(qd::ev::InstanceFinished, [&wait](const qd::GameInstance& instance) {
                 return std::cmp_equal(instance.getTemplate()->tmplId, wait.number("instanceTmpId"));
             });
         }},
        {6, "MainSceneUIShowCompleteLogic", [](Wait& wait) { wait.forScreen(ev::widgetEnter, "widgetName"); },
         isScreenOpen},
        {7, "DecidedByContentCompleteLogic", [](Wait&) {}},
        {8, "LoadingBeginEnterInstanceCompleteLogic", on(qd::ev::EnterInstance)},
        {9, "StageEndCompleteLogic",
         [](Wait& wait) {
             wait.until(qd::ev::stageEnd, [&wait](const qd::StageEndMsg& end) {
                 return end.reward.stageId == wait.number("stageTmpId");
             });
         }},
        {10, "ExitInstanceCompleteLogic", on(qd::ev::ExitInstance)},
        {11, "MainSceneOnSHowCompleteLogic",
         [](Wait& wait) {
             wait.until(ev::widgetComplete, [](const std::string& screen) { return screen == "mainScene"; });
         },
         isTownBare},
        {12, "MainSceneExpandPanelShowCompleteLogic", on(ev::showFunctionButtonWithAction), isMenuOut},
        {13, "RefreshUIAfterRecieveMessageCompleteLogic", [](Wait& wait) { wait.untilNamed("eventName"); }},
        {14, "MainSceneUIHideCompleteLogic", [](Wait& wait) { wait.forScreen(ev::widgetExit, "widgetName"); },
         [](GuideEvent& step) { return !isScreenOpen(step); }},
        {15, "AvatarSpellCastedCompleteLogic", onCast(ev::OnAvatarSkill)},
        {16, "StageChooseScrollInfoCompleteLogic", waitForMapPage},
        {17, "AvatarSpellUpOrUnlockCompleteLogic", on(qd::ev::SpellUpLevel)},
        {18, "AvatarPrivateWeaponCompleteLogic", on(qd::ev::WeaponLevelChanged), isWeaponRaised},
        {19, "AvatarClothesLevelCompleteLogic", on(qd::ev::onClothesUpgrade), isCoatRaised},
        {20, "PartnerWeaponLevelCompleteLogic", on(qd::ev::PartnerWeaponChange), isPartnersWeaponRaised},
        {21, "PartnerEquipLevelCompleteLogic", on(qd::ev::PartnerEquipChange), isPartnersGearRaised},
        {22, "EatExpCompleteLogic", on(qd::ev::updateItemUsePageUI)},
        {23, "MonsterDieCompleteLogic", waitForDeath, nullptr, "MonsterDie"},
        {24, "PartnerSkillCastedCompleteLogic", onCast(ev::onPartenerSkill)},
        {25, "AvatarGeneIndexHasEquipCompleteLogic", on(qd::ev::GeneChange)},
        {26, "AvatarQualityCompleteLogic", on(qd::ev::GeneChange)},
        {27, "AvatarStarCompleteLogic", on(qd::ev::AvatarUpStar)},
        {28, "LotteryBuyCompleteLogic", on(qd::ev::VendorBuySuccess)},
        {29, "SignInCompleteLogic", on(qd::ev::RefreashSignInRewardInfo)},
        {30, "WeaponUprankCompleteLogic", on(qd::ev::WeaponUprankSuccess)},
        {31, "EquipUpgradeCompleteLogic",
         [](Wait& wait) {
             wait.until(qd::ev::onClothesUpgrade);
             wait.until(qd::ev::PartnerEquipChange);
         }},
        {32, "AdventureInfoSuccessCompleteLogic", on(qd::ev::GetAdventureInfoSuccess)},
        {33, "AdventureTaskSuccessCompleteLogic", on(qd::ev::OpenAdventureSuccess)},
        {34, "WeaponComposeCompleteLogic", on(qd::ev::createWeapon)},
        {35, "DailyInstanceInfoCompleteLogic", on(qd::ev::showActCommonUI)},
        {36, "ActivityCompeteInfoCompleteLogic", on(qd::ev::onShowCompetitionActivityUI)},
        {37, "ActivityCompeteItemInfoCompleteLogic", on(qd::ev::showActCompetitionInfo)},
        {38, "ClimbInfoGetCompleteLogic", on(qd::ev::getClimbInfo)},
        {39, "GuideInfoGetCompleteLogic", on(qd::ev::GetMyGuildInfoFinished)},
        {40, "TrialInfoGetCompleteLogic", on(qd::ev::getElement)},
        {41, "ChipChangeCompleteLogic", on(qd::ev::equipChange)},
        {42, "PartnerTaskSuccessCompleteLogic", on(qd::ev::PartnerTaskUpdated)},
    };
}

}  // namespace guide
