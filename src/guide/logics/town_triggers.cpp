// Steps that begin in the town, as soon as the player could do something worth showing.
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/events.h"
#include "Classes/UI/player.h"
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

// --- How a step comes to its turn ---

// Two lessons never guide in the town at once. This one may have waited for long, and the player has found out by
// himself meanwhile.
bool takeTown(Wait& wait) {
    constexpr int slot = GuideSystemManager::mainScreen;
    GuideSystemManager& guide = *GuideSystemManager::getInstance();
    GuideBlock& block = wait.getBlock();
    const bool isMine = block.getOccupyState() == slot;
    if (!isMine && guide.isOccupy(slot)) return false;
    if (!isMine && block.isGoalMet()) {
        block.autoSkip();
        return false;
    }
    block.setOccupyState(slot);
    guide.setOccupy(slot, true);
    return true;
}

// --- What the player could do ---

void tell(Wait& wait, const char* key, int64_t found) { wait.getBlock().setBloackParam(key, found); }

bool findHero(const GameAccount& account, Wait& wait, const std::function<bool(GameAvatar&)>& fits) {
    for (const auto& hero : account.getGameAvatarList()) {
        if (isOthersPage(hero->getTmplId()) || !fits(*hero)) continue;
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

int64_t findLog(const GameAccount& account) {
    for (int key = 1; key <= 4; ++key) {
        const auto log = qd::tableValue(qd::ServerConfigTemplate::getInstance()->ExpSupplyItemIdDict, key);
        if (log && !account.findGameItem(static_cast<uint32_t>(*log)).empty()) return *log;
    }
    return 0;
}

bool canFeedPartner(const GameAccount& account, Wait& wait) {
    const qd::GamePartner* best = nullptr;
    for (const auto& partner : account.getGamePartnerList())
        if (partner->getLevel() < partner->getLevelLimit() && (!best || partner->getLevel() > best->getLevel()))
            best = partner;
    const int64_t log = findLog(account);
    if (!best || log == 0) return false;
    tell(wait, "PartnerTmplId", best->getTmplId());
    tell(wait, "ExpItemTmplId", log);
    return true;
}

bool canCarryWeapon(const GameAccount& account, Wait& wait) {
    for (const auto& weapon : account.getGameWeaponList()) {
        if (weapon->getTemplate()->isPrivate || weapon->getAvatarCount() != 0) continue;
        tell(wait, "WeaponTmplId", weapon->getTmplId());
        return findHero(account, wait, [](const GameAvatar&) { return true; });
    }
    return false;
}

bool canFitChip(const GameAccount& account, Wait& wait) {
    qd::GameEquip* chip = nullptr;
    if (!account.chips().hasChipCanEquip(chip) || !chip) return false;
    tell(wait, "ChipPos", chip->getEquipPosition());
    return true;
}

// The account has risen without them, and logs lie in the bag.
bool areHeroesFarBehind(const GameAccount& account, Wait& wait) {
    return account.getLevel() >= wait.number("accountLevel") &&
           2 * account.getGameAvatarMaxLevel() < account.getLevel() && findLog(account);
}

// "partnerTmplId" or "avatarTmplId" speaks up; in a crowd nobody does.
bool canCallFighter(const GameAccount& account, Wait& wait) {
    constexpr int crowd = 3;
    const auto isPartner = [&](const auto& row) { return account.isGamePartnerCanCompose(row.first); };
    const auto isHero = [&](const auto& row) { return account.isGameAvatarCanUnlock(row.first); };
    return std::ranges::count_if(*qd::TemplateManager<qd::PartnerTemplate>::getInstance(), isPartner) +
                   std::ranges::count_if(*qd::TemplateManager<qd::AvatarTemplate>::getInstance(), isHero) <
               crowd &&
           (account.isGamePartnerCanCompose(wait.number("partnerTmplId")) ||
            account.isGameAvatarCanUnlock(wait.number("avatarTmplId")));
}

bool hasTask(const GameAccount& account, Wait&) {
    return account.isTaskCanOperation(1) || account.isTaskCanOperation(2);
}

// --- The chances ---

struct Chance {
    int type;
    const char* name;
    bool (*isThere)(const GameAccount&, Wait&);  // and tells the block what it has found
    const char* farewell = nullptr;
};

const std::vector<Chance>& chances() {
    using A = const GameAccount&;
    static const std::vector<Chance> all{
        {8, "MainSceneShowGoldTriggerLogic",
         [](A account, Wait& wait) { return std::cmp_greater_equal(account.getGold(), wait.number("gold")); }},
        {11, "MainSceneShowGoldMaterialTriggerLogic", hasGoldAndMaterial},
        {12, "MainSceneShowEnergyTriggerLogic",
         [](A account, Wait& wait) { return std::cmp_greater_equal(account.getEnergy(), wait.number("energy")); },
         "MonsterDie"},
        {17, "MainSceneAvatarGeneCanUpRankTriggerLogic",
         [](A account, Wait& wait) {
             return findHero(account, wait, [](const GameAvatar& hero) {
                 return hero.getGameGene() && hero.getGameGene()->canEquipAll();
             });
         }},
        {24, "MainSceneAvatarPrivateWeaponUpRankTrigger",
         [](A account, Wait& wait) { return findOwnWeapon(account, wait, &qd::GameWeapon::checkRankUp); }},
        {25, "MainSceneOrSelectClothesCanUpLevelTrigger",
         [](A account, Wait& wait) { return findClothes(account, wait, &qd::GameClothes::isCanUpgradeLevel); }},
        {27, "MainSceneOrSelectHasTask", hasTask},
        {28, "MainSceneOrSelectClothesCanUpRankTrigger",
         [](A account, Wait& wait) { return findClothes(account, wait, &qd::GameClothes::isCanUpgradeStep); }},
        {29, "MainSceneOrSelectWeaponCanUpLevelTrigger",
         [](A account, Wait& wait) { return findOwnWeapon(account, wait, &qd::GameWeapon::checkLevelUp); }},
        {30, "MainSceneHasChipCanEquipTrigger", canFitChip},
        {31, "MainSceneHasGeneCanEquipTrigger", canFillGene},
        {32, "MainScenePartnerCanEatExpTrigger", canFeedPartner},
        {33, "MainSceneAvatarUpSkillLevelTrigger", canRaiseSpell},
        {34, "MainSceneAvatarUpStarTrigger",
         [](A account, Wait& wait) {
             return findHero(account, wait, [](const GameAvatar& hero) { return hero.canUpStar() == 0; });
         }},
        {35, "MainSceneCommonWeaponCanEquipTrigger", canCarryWeapon},
        {37, "MainSceneStoryTaskTrigger", [](A account, Wait&) { return account.isTaskCanOperation(1); }},
        {40, "FighterCanBeCalledTrigger", canCallFighter},
        {41, "HeroesFarBehindTrigger", areHeroesFarBehind},
    };
    return all;
}

// On a page of its own, the hint that the page has come over makes way.
bool begins(const Chance* chance, Wait& wait, const Node* page = nullptr) {
    if (!wait.getBlock().isDue() || (chance && !chance->isThere(account(), wait))) return false;
    if (page) GuidePiece::dropPassedHints(*page);
    return takeTown(wait);
}

bool isMapOpen() { return MainSceneUIManager::getInstance()->getRuningNodesCount() != 0; }

// Nobody is led to it. It comes to whoever opens its page, "widgetName", and if it is "idle", to whoever has
// stood for a while in the town or on the map, or only in one of them ("onMap"). "chance" is the number of one above.
void offer(Wait& wait) {
    const int asked = wait.number("chance");
    const auto found = std::ranges::find(chances(), asked, &Chance::type);
    const Chance* chance = found == chances().end() ? nullptr : &*found;
    if (asked != 0 && !chance)
        return qd::ErrorLog("the guide offers something on chance %d, which there is not", asked);
    wait.until(ev::widgetComplete, [&wait, chance](const std::string& screen) {
        return !screen.empty() && screen == wait["widgetName"].asText() && isPageOf(wait) &&
               begins(chance, wait, MainSceneUIManager::getInstance()->findNode(screen));
    });
    if (!wait["idle"].asBool()) return;
    wait.untilTrue(ev::townIsFree, [&wait, chance] {
        const bool isInPlace = wait["onMap"].isNull() || wait["onMap"].asBool() == isMapOpen();
        return isInPlace && wait.getBlock().comesByItself() && GuideSystemManager::getInstance()->isHintWelcome() &&
               begins(chance, wait);
    });
}

// On the map the lesson goes on; on the bare town its steps for the map are left out.
void skipUnlessOnMap(Wait& wait) {
    wait.untilTrue(ev::townIsFree, [&wait] {
        if (!begins(nullptr, wait)) return false;
        const bool isOnMap = isMapOpen();
        if (!isOnMap) wait.getBlock().skipGuides(wait.number("skip"));
        return isOnMap;
    });
}

}  // namespace

std::vector<TriggerRow> townTriggers() {
    std::vector<TriggerRow> rows{
        {22, "SelectStageTriggerOrSkipLogic", skipUnlessOnMap},
        {39, "OfferTriggerLogic", offer},
    };
    for (const Chance& chance : chances()) {
        const auto lead = [&chance](Wait& wait) {
            wait.untilTrue(ev::townIsFree, [&chance, &wait] { return begins(&chance, wait); });
        };
        rows.push_back({chance.type, chance.name, lead, chance.farewell});
    }
    return rows;
}

}  // namespace guide
