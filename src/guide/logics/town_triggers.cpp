// Steps that begin in the town, as soon as the player could do something worth showing.
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/events.h"
#include "account/GameAccount.h"
#include "account/GameClothes.h"
#include "account/GameEquip.h"
#include "account/GameGene.h"
#include "account/chips/AccountChips.h"
#include "account/upgrade.h"
#include "core/GameObjectManager.h"
#include "guide/GuideSystemManager.h"
#include "guide/logics/town.h"
#include "guide/pieces/GuidePiece.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameSpell.h"
#include "world/partner/GamePartner.h"

namespace guide {
namespace {

using qd::GameAccount;
using qd::GameAvatar;

constexpr int slot = GuideSystemManager::mainScreen;

// Two lessons never guide in the town at once.
enum class Slot { takes, takesLater, ignores };  // later: only if it has had to wait

struct Chance {
    bool (*isThere)(const GameAccount&, Wait&);  // and tells the block what it has found
    Slot slot = Slot::takes;
    bool isMoney = false;  // then nothing but the map may lie over the town
};

bool isSlotFree(Wait& wait) {
    return wait.getBlock().getOccupyState() == slot || !GuideSystemManager::getInstance()->isOccupy(slot);
}

// A lesson may have waited for long, and the player has found out by himself meanwhile.
bool takeSlot(Wait& wait) {
    GuideBlock& block = wait.getBlock();
    if (block.getOccupyState() != slot && block.isGoalMet()) {
        block.autoSkip();
        return false;
    }
    block.setOccupyState(slot);
    GuideSystemManager::getInstance()->setOccupy(slot, true);
    return true;
}

// When a screen has loaded, or the map is on top again: "mainScene" and "StageChooseUI" are what counts.
void listenToTown(Wait& wait, std::function<bool(bool hasLoaded)> act) {
    wait.until(ev::widgetComplete, [act](const std::string& screen) {
        return (screen == "mainScene" || screen == "StageChooseUI") && act(true);
    });
    wait.until(ev::widgetGainFocus,
               [act](const std::string& screen) { return screen == "StageChooseUI" && act(false); });
    wait.untilTrue(ev::guideSlotIsFree, [act] { return isTownLoaded() && isOnlyMapOpen() && act(true); });
}

// Nobody is led there. It comes to whoever opens its page, "widgetName", or has stood "idle" for so many seconds in the
// town, or "onMap".
void offer(Wait& wait, const std::function<bool()>& seize) {
    wait.until(ev::widgetComplete, [&wait, seize](const std::string& screen) {
        if (screen.empty() || screen != wait["widgetName"].asText()) return false;
        GuidePiece::dropPassedHints();
        return seize();
    });
    wait.untilTrue(ev::guideSlotIsFree, [&wait, seize] {
        const bool isOnMap = MainSceneUIManager::getInstance()->getRuningNodesCount() != 0;
        return !wait["idle"].isNull() && isOnMap == wait["onMap"].asBool() &&
               GuideSystemManager::getInstance()->getSecondsIdle() >= wait.number("idle") && seize();
    });
}

std::function<void(Wait&)> when(bool (*isThere)(const GameAccount&, Wait&), Slot use = Slot::takes,
                                bool isMoney = false) {
    return [chance = Chance{isThere, use, isMoney}](Wait& wait) {
        const auto seize = [chance, &wait](bool takes) {
            const GameAccount* account = qd::getCurrentGameAccount();
            if (!account || (chance.slot != Slot::ignores && !isSlotFree(wait)) || !chance.isThere(*account, wait))
                return false;
            return !takes || takeSlot(wait);
        };
        if (!wait["idle"].isNull() || !wait["widgetName"].isNull()) {
            return offer(wait, [seize, &wait] { return isSlotFree(wait) && seize(true); });
        }
        const engine::Ref<GuideEvent> step = &wait.getStep();
        if (isTownLoaded() && isOnlyMapOpen() && seize(chance.slot == Slot::takes)) return wait.go();
        if (step->isOver()) return;
        listenToTown(wait, [chance, seize](bool hasLoaded) {
            const bool isRightPlace = chance.isMoney ? isOnlyMapOpen() : hasLoaded || isTownLoaded();
            return isRightPlace && seize(chance.slot != Slot::ignores);
        });
    };
}

// --- What the player could do ---

void tell(Wait& wait, const char* key, int64_t found) { wait.getBlock().setBloackParam(key, found); }

bool findHero(const GameAccount& account, Wait& wait, const std::function<bool(GameAvatar&)>& fits) {
    for (const auto& hero : account.getGameAvatarList()) {
        if (!fits(*hero)) continue;
        tell(wait, "AvatarTmplId", hero->getTmplId());
        return true;
    }
    return false;
}

bool findOwnWeapon(const GameAccount& account, Wait& wait, void (qd::GameWeapon::*check)(qd::WeaponError&) const) {
    return findHero(account, wait, [check](const GameAvatar& hero) {
        const qd::GameWeapon* weapon = hero.getPrivateWeapon();
        qd::WeaponError error;
        if (weapon) (weapon->*check)(error);
        return weapon && error.code == qd::WeaponError::possible;
    });
}

bool findClothes(const GameAccount& account, Wait& wait, int (qd::GameClothes::*check)() const) {
    constexpr int possible = 0;
    constexpr int composable = 10;
    return findHero(account, wait, [&](const GameAvatar& hero) {
        for (int position = 1; position <= 6; ++position) {
            const auto piece = qd::findObject<qd::GameClothes>(hero.getGameClothesByPosition(position));
            const int answer = piece ? (*piece.*check)() : -1;
            if (answer != possible && answer != composable) continue;
            tell(wait, "ClothesPos", position);
            return true;
        }
        return false;
    });
}

bool hasGoldAndMaterial(const GameAccount& account, Wait& wait) {
    const auto items = account.findGameItem(wait.number("itemTmpId"));
    const int stack = items.empty() ? 0 : items.front()->getStack();
    return stack >= wait.number("itemCount") && std::cmp_greater_equal(account.getGold(), wait.number("gold"));
}

bool canFillGene(const GameAccount& account, Wait& wait) {
    return findHero(account, wait, [&wait](const GameAvatar& hero) {
        const qd::GameGene* gene = hero.getGameGene();
        const auto* places = gene ? gene->getGeneTemplate() : nullptr;
        for (uint32_t i = 0; places && i < places->geneEquipList.size(); ++i) {
            if (gene->canEquip(i) != 0) continue;
            tell(wait, "GeneIndex", i);
            return true;
        }
        return false;
    });
}

bool canRaiseSpell(const GameAccount& account, Wait& wait) {
    return findHero(account, wait, [&wait](const GameAvatar& hero) {
        for (const int index : {1, 2}) {
            const qd::GameSpell* spell = hero.getGameSpellByIndex(index);
            if (!spell || !spell->canOperation()) continue;
            tell(wait, "SpellTmplId", spell->getTmplId());
            return true;
        }
        return false;
    });
}

bool canFeedPartner(const GameAccount& account, Wait& wait) {
    const qd::GamePartner* best = nullptr;
    for (const auto& partner : account.getGamePartnerList())
        if (partner->getLevel() < partner->getLevelLimit() && (!best || partner->getLevel() > best->getLevel()))
            best = partner;
    for (int key = 1; best && key <= 4; ++key) {
        const auto log = qd::tableValue(qd::ServerConfigTemplate::getInstance()->ExpSupplyItemIdDict, key);
        if (!log || account.findGameItem(static_cast<uint32_t>(*log)).empty()) continue;
        tell(wait, "PartnerTmplId", best->getTmplId());
        tell(wait, "ExpItemTmplId", *log);
        return true;
    }
    return false;
}

bool canCarryWeapon(const GameAccount& account, Wait& wait) {
    const auto heroes = account.getGameAvatarList();
    for (const auto& weapon : account.getGameWeaponList()) {
        if (heroes.empty() || weapon->getTemplate()->isPrivate || weapon->getAvatarCount() != 0) continue;
        tell(wait, "AvatarTmplId", heroes.front()->getTmplId());
        tell(wait, "WeaponTmplId", weapon->getTmplId());
        return true;
    }
    return false;
}

bool canFitChip(const GameAccount& account, Wait& wait) {
    qd::GameEquip* chip = nullptr;
    if (!account.chips().hasChipCanEquip(chip) || !chip) return false;
    tell(wait, "ChipPos", chip->getEquipPosition());
    return true;
}

// On the map the lesson goes on; on the bare town its steps for the map are left out.
void skipUnlessOnMap(Wait& wait) {
    const auto decide = [&wait](bool takes) {
        const bool isBare = MainSceneUIManager::getInstance()->getRuningNodesCount() == 0;
        if (!isTownLoaded() || !isOnlyMapOpen() || !isSlotFree(wait)) return false;
        if (takes && !takeSlot(wait)) return false;
        if (isBare) wait.getBlock().skipGuides(wait.number("skip"));
        return !isBare;
    };
    const engine::Ref<GuideEvent> step = &wait.getStep();
    if (decide(false)) return wait.go();
    if (!step->isOver()) listenToTown(wait, [decide](bool) { return decide(true); });
}

}  // namespace

std::vector<TriggerRow> townTriggers() {
    using A = const GameAccount&;
    constexpr bool isMoney = true;
    return {
        {8, "MainSceneShowGoldTriggerLogic",
         when([](A account, Wait& wait) { return std::cmp_greater_equal(account.getGold(), wait.number("gold")); },
              Slot::takes, isMoney)},
        {11, "MainSceneShowGoldMaterialTriggerLogic", when(hasGoldAndMaterial, Slot::ignores, isMoney)},
        {12, "MainSceneShowEnergyTriggerLogic",
         when([](A account, Wait& wait) { return std::cmp_greater_equal(account.getEnergy(), wait.number("energy")); },
              Slot::takes, isMoney),
         "MonsterDie"},
        {17, "MainSceneAvatarGeneCanUpRankTriggerLogic", when([](A account, Wait& wait) {
             return findHero(account, wait, [](const GameAvatar& hero) {
                 return hero.getGameGene() && hero.getGameGene()->canEquipAll();
             });
         })},
        {22, "SelectStageTriggerOrSkipLogic", skipUnlessOnMap},
        {24, "MainSceneAvatarPrivateWeaponUpRankTrigger",
         when([](A account, Wait& wait) { return findOwnWeapon(account, wait, &qd::GameWeapon::checkRankUp); })},
        {25, "MainSceneOrSelectClothesCanUpLevelTrigger",
         when([](A account, Wait& wait) { return findClothes(account, wait, &qd::GameClothes::isCanUpgradeLevel); })},
        {27, "MainSceneOrSelectHasTask",
         when([](A account, Wait&) { return account.isTaskCanOperation(1) || account.isTaskCanOperation(2); },
              Slot::ignores)},
        {28, "MainSceneOrSelectClothesCanUpRankTrigger",
         when([](A account, Wait& wait) { return findClothes(account, wait, &qd::GameClothes::isCanUpgradeStep); },
              Slot::ignores)},
        {29, "MainSceneOrSelectWeaponCanUpLevelTrigger",
         when([](A account, Wait& wait) { return findOwnWeapon(account, wait, &qd::GameWeapon::checkLevelUp); })},
        {30, "MainSceneHasChipCanEquipTrigger", when(canFitChip, Slot::takesLater)},
        {31, "MainSceneHasGeneCanEquipTrigger", when(canFillGene)},
        {32, "MainScenePartnerCanEatExpTrigger", when(canFeedPartner)},
        {33, "MainSceneAvatarUpSkillLevelTrigger", when(canRaiseSpell)},
        {34, "MainSceneAvatarUpStarTrigger", when([](A account, Wait& wait) {
             return findHero(account, wait, [](const GameAvatar& hero) { return hero.canUpStar() == 0; });
         })},
        {35, "MainSceneCommonWeaponCanEquipTrigger", when(canCarryWeapon)},
        {37, "MainSceneStoryTaskTrigger",
         when([](A account, Wait&) { return account.isTaskCanOperation(1); }, Slot::takes, isMoney)},
    };
}

}  // namespace guide
