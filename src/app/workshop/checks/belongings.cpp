#include "app/workshop/checks/belongings.h"

#include <cmath>
#include <sstream>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/UI/MainScene/Hero/TeamMember.h"
#include "account/GameAccount.h"
#include "account/GameEquip.h"
#include "account/GameGene.h"
#include "account/GamePartnerWeapon.h"
#include "account/chips/AccountChips.h"
#include "account/errands/AccountErrands.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/BattleEntranceData.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr int chipPlaces = 6;
constexpr double trifle = 0.01;  // sums of fractions depend on their order

std::string numbered(const std::string& name, auto number) { return name + " " + std::to_string(number); }

void count(Belongings& all, const std::string& name, const qd::AttributeMap& attributes) {
    for (const auto& [id, value] : attributes) {
        all[numbered(name + " attribute", id)] = value.first;
        all[numbered(name + " attribute", id) + " to"] = value.second;
    }
}

// What it has in the town. A battle adds more, and tells each partner his place.
void countAttributes(Belongings& all, const std::string& name, const qd::GeneralGameObject& object) {
    for (const auto& [attribute, cell] : object.getRecord()->attributes()) {
        if (attribute == std::string_view("assistable")) continue;
        if (auto* range = qd::attributeAs<qd::RandomRangeAttrValue>(cell)) {
            all[name + " " + attribute] = range->current().low;
            all[name + " " + attribute + " to"] = range->current().high;
        } else {
            all[name + " " + attribute] = qd::attributeNumber(cell);
        }
    }
}

void countFighter(Belongings& all, const std::string& kind, const auto& fighter) {
    const std::string name = numbered(kind, fighter.getTmplId());
    all[name + " level"] = fighter.getLevel();
    all[name + " exp"] = double(fighter.getExp());
    all[name + " power"] = fighter.getPower();
}

void countStrength(Belongings& all, const std::string& kind, auto& fighter) {
    const std::string name = numbered(kind, fighter.getTmplId());
    all[name + " star"] = fighter.getStar();
    all[name + " power by the collection"] = fighter.getCollectPower();
    countAttributes(all, name, fighter);
    for (const auto& spell : fighter.getGameSpellList())
        all[numbered(name + " skill", spell->getTmplId())] = spell->getSpellLevel();
    const TeamMember member = *TeamMember::of(fighter.getId());
    all[name + " talisman"] = member.gene->getRank();
    for (uint32_t slot = 0; member.gene->getSlot(slot); ++slot)
        all[numbered(name + " talisman's slot", slot)] = member.gene->isFilled(slot);
    for (int position = 1; position <= TeamMember::places; ++position) {
        const auto piece = member.wornAt(position);
        if (!piece) continue;
        all[numbered(name + " garment", position) + " level"] = piece->level;
        all[numbered(name + " garment", position) + " rank"] = piece->rank;
    }
}

bool isLent(const qd::GameAccount& account, const qd::GamePartner& partner) {
    return std::ranges::any_of(account.getTemporaryPartners(),
                               [&](const auto& other) { return other->getId() == partner.getId(); });
}

void countTeam(Belongings& all, qd::GameAccount& account) {
    for (const auto& hero : account.getGameAvatarList()) {
        countStrength(all, "hero", *hero);
        const auto* second = hero->getGeneralWeapon();
        all[numbered("hero", hero->getTmplId()) + " second weapon"] = second ? second->getTmplId() : 0;
    }
    for (const auto& partner : account.getGamePartnerList()) {
        if (isLent(account, *partner)) continue;
        countStrength(all, "partner", *partner);
        const std::string name = numbered("partner", partner->getTmplId()) + " weapon";
        if (const auto* weapon = partner->getWeapon()) {
            all[name + " level"] = weapon->getLevel();
            all[name + " rank"] = weapon->getRank();
            all[name + " star"] = weapon->getStar();
            count(all, name, weapon->getAttrData());
        }
    }
    for (const auto& weapon : account.getGameWeaponList()) {
        const std::string name = numbered("weapon", weapon->getTmplId());
        all[name + " star"] = weapon->getStar();
        countAttributes(all, name, *weapon);
    }
    qd::AttributeMap collection;
    if (account.isOpenCollectSystem() == qd::UPGRADE_POSSIBLE)
        account.getCollectAttriList(collection);  // else nobody's
    count(all, "collection", collection);
}

void countFormations(Belongings& all, qd::GameAccount& account) {
    for (uint32_t number = 1; number <= 8; ++number) {
        const std::string name = numbered("formation", number);
        const qd::BattleFormation& formation = account.getBattleFormation(number);
        all[name + " chips"] = formation.chipGroupId;
        if (number == qd::storyFormation) continue;  // until one is chosen for it, a new login takes who fought last
        const auto* hero = account.getGameAvatar(formation.avatarId);
        all[name + " hero"] = hero ? hero->getTmplId() : 0;
        for (size_t slot = 0; slot < formation.partnerIds.size(); ++slot) {
            const auto* partner = account.getGamePartner(formation.partnerIds[slot]);
            if (partner) all[numbered(name + " partner", slot + 1)] = partner->getTmplId();
        }
    }
}

void countChips(Belongings& all, qd::GameAccount& account) {
    for (int group = 0; group < qd::chipGroupCount; ++group) {
        const std::string name = numbered("chips", group);
        qd::AttributeMap main, base, extra;
        account.chips().getChipGroupBaseAttrList(base, group);
        account.chips().getChipGroupMainAttrList(main, group);
        account.chips().getChipGroupExtraAttrList(extra, group);
        count(all, name + " base", base);
        count(all, name + " main", main);
        count(all, name + " extra", extra);
        for (int position = 1; position <= chipPlaces; ++position)
            if (const auto* chip = account.chips().getGameEquipByPosition(group, position))
                all[numbered(name + " place", position)] = chip->getTemplate()->tmplId;
        const auto* hero = account.getGameAvatar(account.chips().getChipGroupDefaultAvatar(group));
        all[name + " hero"] = hero ? hero->getTmplId() : 0;
    }
    for (const auto& item : account.getGameItemList()) {
        const auto* chip = dynamic_cast<const qd::GameEquip*>(item.get());
        if (!chip) continue;
        const std::string name = "chip " + chip->getStringId();
        count(all, name + " main", chip->getMainAttrs());
        count(all, name + " extra", chip->getExtraAttrs());
        all[name + " base"] = chip->getBaseAttrValue().first;
    }
}

void countDay(Belongings& all, qd::GameAccount& account) {
    for (const auto& [id, money] : *qd::TemplateManager<qd::MoneyTemplate>::getInstance())
        all[money->typeName + " bought today"] = account.getFinanceCostCount(money->typeName);
    for (const auto& partner : account.getGamePartnerList())
        all[numbered("partner", partner->getTmplId()) + " away for chapter"] =
            account.errands().getPartnerTaskId(partner->getTmplId());
    account.forEachGameStage([&](qd::GameStage* stage) {
        const std::string name = numbered("stage", stage->getTmplId());
        all[name + " battles today"] = stage->getCurCanBattleCount();
        all[name + " battles bought today"] = stage->getCostCount();
    });
}

}  // namespace

Belongings countBelongings() {
    qd::GameAccount* account = qd::getCurrentGameAccount();
    if (!account) return {};
    Belongings all = {{"level", account->getLevel()}, {"exp", account->getExp()}, {"vip", account->getVipLevel()}};
    for (const auto& [id, money] : *qd::TemplateManager<qd::MoneyTemplate>::getInstance())
        all[money->typeName] = double(account->getFinance(uint8_t(id)));
    for (const auto& item : account->getGameItemList())
        all[numbered("item", item->getTemplate()->tmplId)] += item->getStack();
    for (const auto& hero : account->getGameAvatarList()) countFighter(all, "hero", *hero);
    for (const auto& partner : account->getGamePartnerList())
        if (!isLent(*account, *partner)) countFighter(all, "partner", *partner);
    for (const auto& weapon : account->getGameWeaponList()) {
        const std::string name = numbered("weapon", weapon->getTmplId());
        all[name + " level"] += weapon->getLevel();
        all[name + " rank"] += weapon->getRank();
    }
    account->forEachGameStage([&](qd::GameStage* stage) {
        const std::string name = numbered("stage", stage->getTmplId());
        all[name + " stars"] = stage->star;
        all[name + " wins"] = double(stage->totalTimes);
    });
    return all;
}

Belongings countEverything() {
    Belongings all = countBelongings();
    qd::GameAccount* account = qd::getCurrentGameAccount();
    if (!account) return all;
    all["vip points"] = account->vipPoints;
    all["most energy"] = account->getEnergyMax();
    all["portrait"] = account->getFaceNow();
    all["signed in today"] = account->getSignInStatus();
    all["first payment"] = account->getFirstPayStatus();
    all["room for chips"] = account->getChipCapacity();
    for (const auto& [id, feature] : *qd::TemplateManager<qd::FunctionOpenTemplate>::getInstance())
        all[feature->typeName] = account->isOpenByFunctionName(feature->typeName);
    countTeam(all, *account);
    countFormations(all, *account);
    countChips(all, *account);
    countDay(all, *account);
    return all;
}

std::string describeDifferences(const Belongings& believed, const Belongings& told) {
    std::map<std::string, std::pair<double, double>> both;
    for (const auto& [name, amount] : believed) both[name].first = amount;
    for (const auto& [name, amount] : told) both[name].second = amount;
    std::string lines;
    for (const auto& [name, amounts] : both) {
        const auto [here, there] = amounts;
        if (std::abs(here - there) < trifle || ((name == "energy" || name == "vigour") && there > here)) continue;
        std::ostringstream line;
        line << "\n  " << name << ": " << here << " here, " << there << " on the server";
        lines += line.str();
    }
    return lines;
}
