#include "app/workshop/Steward.h"

#include <algorithm>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/MainScene/Growth/answers.h"
#include "Classes/UI/MainScene/Hero/TeamMember.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/listening.h"
#include "account/GameAccount.h"
#include "account/GameEquip.h"
#include "account/GameGene.h"
#include "account/GamePartnerWeapon.h"
#include "account/chips/AccountChips.h"
#include "account/draws/AccountDraws.h"
#include "account/events.h"
#include "account/mail/AccountMail.h"
#include "account/names.h"
#include "core/clock.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/BattleEntranceData.h"
#include "world/partner/GamePartner.h"

using namespace qd;

namespace {

constexpr float secondsToTap = 3;
constexpr int slotsOfOneCrew = 2;

bool isFree(const VendorTemplate& machine) {
    const AccountDraws& draws = account().draws();
    const int aDay = machine.dayFreeResetCount == -1 ? 1 : machine.dayFreeResetCount;
    return machine.dayFreeResetInterval != -1 && draws.getVendorCostCount(machine.tmplId) < aDay &&
           draws.getVendorCostDate(machine.tmplId) + machine.dayFreeResetInterval <= serverSeconds();
}

std::vector<Ref<GamePartner>> team() {
    const auto partners = account().getSelectedPartners();
    return {partners.begin(), partners.end()};
}

}  // namespace

Steward::Steward(ManualFrames& frames) : frames(frames) {
    listen(listeners, qd::ev::MessageError, [this] { isRefused = true; });
}

void Steward::ask(auto request) {
    request();
    ++asked;
    frames.pass(0.05f);
    frames.skip(secondsToTap);
}

// Collecting.

void Steward::collect() {
    claimTasks();
    for (const Id mail : account().mail().getGameMailList(GameMail::systemMail))
        if (account().mail().getGameMail(mail)->hasAttachments())
            ask([&] { net().getAttachment(GameObject::getStringId(mail)); });
    if (account().isOpenByFunctionName(FunctionName::vendor)) drawForFree();
}

// A line's next task may be finished too.
void Steward::claimTasks() {
    enum { story = 1, daily = 2, rewards = 3 };
    for (const uint8_t type : {story, daily, rewards}) {
        for (int before = -1; before != asked;) {
            before = asked;
            net().getTaskInfo(type);
            frames.pass(0.05f);
            for (const TaskTmp& task : account().getTaskList(type))
                if (task.status) ask([&] { net().getTaskReward(task.taskLineId); });
        }
    }
}

void Steward::drawForFree() {
    net().getVendorInfo();
    frames.pass(0.05f);
    for (const auto& [id, machine] : *TemplateManager<VendorTemplate>::getInstance())
        if (isFree(*machine)) ask([&] { net().getVendorBuy(machine->tmplId, false); });
}

// The team.

void Steward::formTeam() {
    openBags();
    callThoseWaiting();
    choosePartners();
    if (account().isOpenByFunctionName(FunctionName::generalWeapon)) chooseSecondWeapon();
    if (account().isOpenByFunctionName(FunctionName::chip)) fitChips();
}

void Steward::openBags() {
    for (const auto& item : account().getGameItemList())
        if (const std::string& use = item->getTemplate()->logicType; use == "OpenItemBox" || use == "AddFinanceNormal")
            ask([&] { net().useItem(account().getId(), item->getId(), uint16_t(item->getStack())); });
}

void Steward::callThoseWaiting() {
    const auto callWith = [this](uint32_t piece, Price price) {
        const int needed = price.items[piece];
        if (needed > 0 && account().getItemStack(piece) >= needed) ask([&] { usePieces(piece, needed); });
    };
    for (const auto& [id, hero] : *TemplateManager<AvatarTemplate>::getInstance())
        if (!account().findGameAvatar(id)) callWith(hero->starItemId, callingPrice(*hero));
    for (const auto& [id, partner] : *TemplateManager<PartnerTemplate>::getInstance())
        if (!account().findGamePartner(id)) callWith(partner->starItemId, callingPrice(*partner));
    for (const auto& [id, weapon] : *TemplateManager<WeaponTemplate>::getInstance())
        if (GameWeapon::isCanCompose(id) == WeaponError::possible)
            callWith(weapon->upstarConsumeItemId, weaponPrice(*weapon));
}

// The strongest.
void Steward::choosePartners() {
    auto partners = account().getGamePartnerList();
    std::ranges::stable_sort(partners, std::greater(), [](const auto& partner) { return partner->getPower(); });
    const bool hasTwoCrews = account().getLevel() >= ServerConfigTemplate::getInstance()->PartnerGroupExLevel;
    partners.resize(std::min<size_t>(partners.size(), hasTwoCrews ? 2 * slotsOfOneCrew : slotsOfOneCrew));
    std::vector<std::string> ids;
    for (const auto& partner : partners) ids.push_back(partner->getStringId());
    const GameAvatar& hero = *account().getCurrentGameAvatar();
    if (partners == team()) return;
    net().setBattleFormation(hero.getStringId(), ids, 0);
    ask([&] { net().exBattleFormation(qd::storyFormation, hero.getStringId(), ids, 0); });
}

void Steward::chooseSecondWeapon() {
    const GameAvatar& hero = *account().getCurrentGameAvatar();
    const GameWeapon* best = hero.getGeneralWeapon();
    for (const auto& weapon : account().getGameWeaponList())
        if (!weapon->getTemplate()->isPrivate && (!best || weapon->getStar() > best->getStar())) best = weapon;
    if (best != hero.getGeneralWeapon()) ask([&] { net().exGeneralWeapon(best->getId(), hero.getId()); });
}

void Steward::fitChips() {
    for (const auto& chip : account().getGameItmeList(ITEM_CHIP)) {
        const int position = account().chips().getChip(chip->getId())->getEquipPosition();
        const auto* worn = account().chips().getGameEquipByPosition(0, position);
        if (chip->getRequireLevel() <= account().getLevel() && (!worn || worn->getQuality() < chip->getQuality()))
            ask([&] { net().equip(chip->getId(), 0); });
    }
}

// Raising.

void Steward::raiseTeam() {
    if (account().isOpenByFunctionName(FunctionName::addExp)) readLogs();
    while (!isRefused && raiseAllOnce()) {
    }
}

// Whoever is behind learns first.
void Steward::readLogs() {
    for (const auto& log : account().getGameItemList()) {
        if (log->getTemplate()->logicType != "ExpSupplyLogic") continue;
        while (log->getStack() > 0) {
            std::vector<GeneralGameObject*> pupils{account().getCurrentGameAvatar()};
            std::ranges::copy(team(), std::back_inserter(pupils));
            std::erase_if(pupils, [&](const auto* pupil) { return !log->canUse(pupil->getId(), 1); });
            if (pupils.empty()) break;
            const auto* last = *std::ranges::min_element(pupils, {}, &GeneralGameObject::getLevel);
            ask([&] { net().useItem(last->getId(), log->getId(), 1); });
        }
    }
}

// One step of all that can grow, the hero's things first. False when nothing can.
bool Steward::raiseAllOnce() {
    const int before = asked;
    const GameAvatar& hero = *account().getCurrentGameAvatar();
    for (GameWeapon* weapon : {hero.getPrivateWeapon(), hero.getGeneralWeapon()})
        if (weapon) raiseWeapon(*weapon);
    raiseFighter(hero.getId());
    for (const auto& partner : team()) {
        raiseWeapon(*partner);
        raiseFighter(partner->getId());
    }
    return asked > before;
}

void Steward::raiseWeapon(const GameWeapon& weapon) {
    const std::string id = weapon.getStringId();
    const auto can = [&](void (GameWeapon::*check)(WeaponError&) const) {
        WeaponError error;
        (weapon.*check)(error);
        return error.code == WeaponError::possible;
    };
    const bool costsGems = weaponLevelPrice(*weapon.getTemplate(), weapon.getLevel()).gems > 0;
    if (can(&GameWeapon::checkLevelUp) && !costsGems) ask([&] { net().upgradeWeapon(id); });
    if (can(&GameWeapon::checkRankUp)) ask([&] { net().uprankWeapon(id); });
    if (can(&GameWeapon::checkStarUp)) ask([&] { net().upstarWeapon(id); });
}

void Steward::raiseWeapon(const GamePartner& partner) {
    const GamePartnerWeapon* weapon = partner.getWeapon();
    if (!weapon) return;
    const uint32_t row = weapon->getTmplId();
    if (weapon->canUpLevel() == UPGRADE_POSSIBLE) ask([&] { net().upgradePartnerWeapon(partner.getId(), row); });
    if (weapon->canUpRank() == UPGRADE_POSSIBLE) ask([&] { net().uprankPartnerWeapon(partner.getId(), row); });
    if (weapon->canUpStar() == UPGRADE_POSSIBLE) ask([&] { net().upstarPartnerWeapon(partner.getId(), row); });
}

void Steward::raiseFighter(Id id) {
    const TeamMember member = *TeamMember::of(id);
    const bool isHero = member.avatar;
    for (uint32_t place = 0; member.gene->getSlot(place); ++place)
        if (member.gene->canEquip(place) == UPGRADE_POSSIBLE)
            ask([&] { net().addGeneEquip(id, place, member.gene->getSlot(place)->geneEquipId); });
    if (member.gene->getRank() < member.gene->getMaxRank() && member.gene->canUpRank() == UPGRADE_POSSIBLE)
        ask([&] { net().upGeneRank(id); });
    for (int position = 1; position <= TeamMember::places; ++position) {
        if (const auto piece = member.wornAt(position); piece && piece->checkLevel() == UPGRADE_POSSIBLE)
            ask([&, row = piece->row->tmplId] {
                isHero ? net().avatarUpgradeClothes(id, row) : net().upgradePartnerEquip(id, row);
            });
        if (const auto piece = member.wornAt(position); piece && piece->checkRank() == UPGRADE_POSSIBLE)
            ask([&, row = piece->row->tmplId] {
                isHero ? net().avatarUpstepClothes(id, row) : net().uprankPartnerEquip(id, row);
            });
    }
    for (const auto& spell : member.object->getGameSpellList())
        if (spell->canOperation()) ask([&] { net().upgradeAvatarSpell(id, spell->getTmplId()); });
    if (member.visit([](auto& fighter) { return fighter.canUpStar(); }) == UPGRADE_POSSIBLE)
        ask([&] { isHero ? net().upAvatarStar(id) : net().upPartnerStar(id); });
}
