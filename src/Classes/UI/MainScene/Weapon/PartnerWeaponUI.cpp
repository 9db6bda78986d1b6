#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/PartnerWeaponTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Growth/answers.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/MainScene/Partner/PartnerManager.h"
#include "Classes/UI/MainScene/Weapon/WeaponSheet.h"
#include "Classes/UI/MainScene/Weapon/WeaponUI.h"
#include "Classes/UI/MainScene/Weapon/weapon_work.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/GamePartnerWeapon.h"
#include "account/events.h"
#include "account/names.h"
#include "account/terms/levels.h"
#include "world/partner/GamePartner.h"

namespace {

using Work = PartnerWeaponOperationType;

int checkWork(const qd::GamePartnerWeapon& weapon, Work work) {
    if (work == Work::level) return weapon.canUpLevel();
    return work == Work::rank ? weapon.canUpRank() : weapon.canUpStar();
}

UpdatePanel::Reach reachOf(const qd::GamePartnerWeapon& weapon, Work work) {
    return reachAfter(checkWork(weapon, work), qd::UPGRADE_COMPOSABLE);
}

bool isDone(const qd::GamePartner& partner, Work work) {
    const PartnerManager& roster = *PartnerManager::getInstance();
    const qd::GamePartnerWeapon& weapon = *partner.getWeapon();
    if (work == Work::level) return weapon.getLevel() >= int(roster.getEquipMaxLevel(*partner.getTemplate()));
    return work == Work::rank ? weapon.getRank() >= roster.getEquipMaxRank() : weapon.getStar() >= weapon.getStarMax();
}

const char* partnerFeatureOf(Work work) {
    using namespace qd::FunctionName;
    if (work == Work::star) return partnerWeaponStarUp;
    return work == Work::level ? partnerWeaponLvlup : partnerWeaponRankUp;
}

std::string rankHint(const qd::GamePartner& partner) {
    return noteOnLimit("UI_RANK_NEEDS", "STR_MAX_RANK", partner.getTemplate()->name, partner.getWeapon()->getRank(),
                       [](int level) { return qd::weaponRankLimit(qd::FighterKind::partner, level); });
}

}  // namespace

void PartnerWeaponUI::initFields() {
    WeaponBench::initFields();
    on(qd::ev::PartnerWeaponChange, [this] { operation == Work::level ? celebrateLevel() : refresh(); });
    on(qd::ev::PartnerWeaponRankUp, [this] { celebrateResult(Work::rank, partnerId); });
    on(qd::ev::PartnerWeaponStarUp, [this] { celebrateResult(Work::star, partnerId); });
}

void PartnerWeaponUI::showWeapon(uint64_t id) {
    partnerId = id;
    const qd::GamePartnerWeapon* weapon = weaponOfPartner(id);
    if (weapon) setOprationType(workThatWaits([weapon](Work work) { return reachOf(*weapon, work); }));
}

void PartnerWeaponUI::refresh() {
    const qd::GamePartnerWeapon* weapon = weaponOfPartner(partnerId);
    if (!weapon) return;
    const qd::GamePartner& partner = *account().getGamePartner(partnerId);
    const bool atMaximum = isDone(partner, operation);
    const int answer = checkWork(*weapon, operation);
    const bool isHeld = answer == qd::UPGRADE_LEVEL_AT_MAXIMUM || answer == qd::UPGRADE_RANK_AT_MAXIMUM;
    const bool canGrow = !atMaximum && !isHeld;
    WeaponBench::showWeapon(WeaponSheet::of(*weapon), qualityOfRank(weapon->getRank()).weaponFrame, canGrow);
    showAttributes(attributeLines(canGrow));
    if (canGrow)
        panel->showPrice(priceOf(*weapon, operation));
    else if (atMaximum)
        panel->showMaximum();
    else
        panel->showHeld(operation == Work::rank ? rankHint(partner) : getUIString("UI_WEAPON_HELD_BY_PARTNER"));
    FunctionOpenPanelUI::coverWhileClosed(panel->getUpButton(), partnerFeatureOf(operation));
    panel->refreshRedDot(reachOf(*weapon, Work::level), reachOf(*weapon, Work::rank), reachOf(*weapon, Work::star));
}

std::vector<WeaponBench::AttributeLine> PartnerWeaponUI::attributeLines(bool canGrow) const {
    const qd::GamePartnerWeapon& weapon = *weaponOfPartner(partnerId);
    const auto after = [&](Work work, int grade) { return canGrow && work == operation ? grade + 1 : grade; };
    const qd::AttributeMap& now = weapon.getAttrData();
    const qd::AttributeMap next = PartnerManager::getInstance()->getWeaponNextAttr(
        *weapon.getTemplate(), after(Work::rank, weapon.getRank()), after(Work::level, weapon.getLevel()),
        after(Work::star, weapon.getStar()));

    std::vector<AttributeLine> lines;
    for (const uint16_t id : weapon.getTemplate()->attrList) {
        if (!now.contains(id)) continue;
        const auto value = now.at(id);
        const auto nextValue = next.contains(id) ? next.at(id) : value;
        if (value.first == 0 && nextValue.first == 0) continue;
        const qd::AttributeTemplate& attribute = attributeRow(id);
        const auto [text, gain] = valueAndGain(attribute, value, nextValue);
        const std::string name =
            attribute.typeName == "damage" ? WeaponSheet::of(weapon).damageTypeName : attribute.name;
        lines.push_back({name, text, gain.empty() ? "" : " + " + gain});
    }
    return lines;
}

void PartnerWeaponUI::operate() {
    const qd::GamePartnerWeapon* weapon = weaponOfPartner(partnerId);
    if (!weapon) return;
    switch (checkWork(*weapon, operation)) {
        case qd::UPGRADE_POSSIBLE:
            if (operation == Work::level) return net().upgradePartnerWeapon(partnerId, weapon->getTmplId());
            if (operation == Work::rank) return net().uprankPartnerWeapon(partnerId, weapon->getTmplId());
            return net().upstarPartnerWeapon(partnerId, weapon->getTmplId());
        case qd::UPGRADE_GOLD_SHORT:
            return offerGoldFor(priceOf(*weapon, operation).gold);
        case qd::UPGRADE_ITEMS_SHORT:
            return showHint(operation == Work::level ? "STR_NO_ENOUGH_PROP" : "STR_NO_ENOUGH_PROP_RANK");
        case qd::UPGRADE_RANK_AT_MAXIMUM:
            return SystemMessageUI::showText(rankHint(*account().getGamePartner(partnerId)));
        case qd::UPGRADE_LEVEL_AT_MAXIMUM:
            return showHint("STR_LEVEL_LIMIT");
        case qd::UPGRADE_NOT_OPEN:
            return FunctionOpenPanelUI::showFuntionOpenTips(partnerFeatureOf(operation));
    }
}
