#include "Classes/UI/MainScene/Weapon/WeaponUI.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Growth/answers.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/MainScene/Weapon/WeaponSheet.h"
#include "Classes/UI/MainScene/Weapon/weapon_work.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/GameCollectBridge.h"
#include "account/events.h"
#include "account/names.h"
#include "account/terms/levels.h"
#include "account/upgrade.h"
#include "guide/GuideEvent.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"

namespace {

using Work = PartnerWeaponOperationType;

qd::WeaponError checkWork(const qd::GameWeapon& weapon, Work work) {
    qd::WeaponError error;
    if (work == Work::level) weapon.checkLevelUp(error);
    if (work == Work::rank) weapon.checkRankUp(error);
    if (work == Work::star) weapon.checkStarUp(error);
    return error;
}

UpdatePanel::Reach reachOf(const qd::GameWeapon& weapon, Work work) {
    return reachAfter(checkWork(weapon, work).code, qd::WeaponError::itemsComposable);
}

// By the collection, once it is open, each gun's growth helps all heroes a little.
float damageForHeroes(const qd::WeaponTemplate& row, int rank, int level, int star) {
    if (account().isOpenCollectSystem() != qd::UPGRADE_POSSIBLE) return 0;
    qd::GameCollectBridge collection;
    collection.calculateCollectAttrGroups(
        {{row.starCollectDict, star}, {row.rankCollectDict, rank}, {row.levelCollectDict, level}});
    const auto& shared = collection.getCollectAttrs();
    const auto damage = shared.find(uint16_t(attributeIdOf("damage")));
    return damage == shared.end() ? 0 : (damage->second.first + damage->second.second) / 2;
}

bool isDone(const qd::GameWeapon& weapon, Work work) {
    if (work == Work::level) return weapon.getLevel() >= weapon.getMaxLevel();
    return work == Work::rank ? weapon.getRank() >= weapon.getMaxRank() : weapon.getStar() >= weapon.getStarMax();
}

const char* heroFeatureOf(Work work) {
    using namespace qd::FunctionName;
    if (work == Work::star) return avatarWeaponStarUp;
    return work == Work::level ? weaponLvlup : weaponRankUp;
}

// Any hero may carry a second weapon, so the highest one's level counts.
const char* levelHint(const qd::GameWeapon& weapon) {
    return weapon.getTemplate()->avatars.empty() ? "UI_WEAPON_HELD_BY_HEROES" : "INFO_TIP_WEAPON_MAX_AVATAR_LEVEL";
}

std::string rankHint(const qd::GameWeapon& weapon) {
    const qd::GameAvatar* owner = weapon.getPrivateOwner();
    return noteOnLimit("UI_RANK_NEEDS", "STR_MAX_RANK", owner ? owner->getTemplate()->name : getUIString("UI_A_HERO"),
                       weapon.getRank(), [](int level) { return qd::weaponRankLimit(qd::FighterKind::hero, level); });
}

}  // namespace

void WeaponUI::initFields() {
    WeaponBench::initFields();
    on(qd::ev::WeaponLevelChanged, [this](qd::GameWeapon& raised) {
        if (&raised != weapon()) return;
        celebrateLevel();
        runAction(call([this] { refresh(); }));  // the collection grows with it, but a moment later
    });
    on(qd::ev::WeaponRankChanged, [this](qd::GameWeapon& raised) {
        if (&raised == weapon()) celebrateResult(Work::rank, weaponId);
    });
    on(qd::ev::WeaponStarChanged, [this](qd::GameWeapon& raised) {
        if (&raised == weapon()) celebrateResult(Work::star, weaponId);
    });
    on(qd::ev::EngineRefreshWeapons, [this] { followChangeOfWeapons(); });
}

qd::GameWeapon* WeaponUI::weapon() const { return account().getGameWeaponByGid(weaponId); }

void WeaponUI::refreshWeaponInfo(uint64_t id) {
    weaponId = id;
    refresh();
}

void WeaponUI::openWhereWorkWaits() {
    if (const qd::GameWeapon* shown = weapon())
        setOprationType(workThatWaits([shown](Work work) { return reachOf(*shown, work); }));
}

// A weapon that anybody still carries stays on the bench: the next tap must pay for the one that was seen.
void WeaponUI::followChangeOfWeapons() {
    const qd::GameWeapon* shown = weapon();
    if (shown && (shown->getPrivateOwner() || shown->getAvatarCount() > 0)) return refresh();
    const qd::GameAvatar* hero = account().getCurrentGameAvatar();
    const qd::GameWeapon* second = hero ? hero->getGeneralWeapon() : nullptr;
    second ? refreshWeaponInfo(second->getId()) : close();
}

void WeaponUI::refresh() {
    const qd::GameWeapon* shown = weapon();
    if (!shown) return;
    const WeaponSheet sheet = WeaponSheet::of(*shown);
    const auto* rank = qd::getTemplate<qd::WeaponRankTemplate>(sheet.rank);
    whatCounts->setString(getUIString(shown->getPrivateOwner() ? "UI_WEAPON_WITH_HERO" : "UI_WEAPON_NO_POWER"));
    const bool atMaximum = isDone(*shown, operation);
    const auto answer = checkWork(*shown, operation).code;
    const bool isHeld = answer == qd::WeaponError::levelReachedAvatar || answer == qd::WeaponError::rankHeldByAvatar;
    const bool canGrow = !atMaximum && !isHeld;
    showWeapon(sheet, rank ? rank->iconFrame : "", canGrow);
    showAttributes(attributeLines(*shown, sheet.damageTypeName, canGrow));
    if (canGrow)
        panel->showPrice(priceOf(*shown, operation));
    else if (atMaximum)
        panel->showMaximum();
    else
        panel->showHeld(operation == Work::rank ? rankHint(*shown) : getUIString(levelHint(*shown)));
    FunctionOpenPanelUI::coverWhileClosed(panel->getUpButton(), heroFeatureOf(operation));
    panel->refreshRedDot(reachOf(*shown, Work::level), reachOf(*shown, Work::rank), reachOf(*shown, Work::star));
}

std::vector<WeaponBench::AttributeLine> WeaponUI::attributeLines(const qd::GameWeapon& shown, Str damageName,
                                                                 bool canGrow) const {
    const auto step = [&](Work work) { return canGrow && work == operation ? 1 : 0; };
    const qd::WeaponTemplate& row = *shown.getTemplate();
    const int rank = shown.getRank() + step(Work::rank), level = shown.getLevel() + step(Work::level),
              star = shown.getStar() + step(Work::star);
    qd::AttributeMap now = attributesAt(row, shown.getRank(), shown.getLevel(), shown.getStar());
    qd::AttributeMap next = attributesAt(row, rank, level, star);
    const float gained = damageForHeroes(row, rank, level, star) -
                         damageForHeroes(row, shown.getRank(), shown.getLevel(), shown.getStar());
    const qd::GameAvatar* hero = account().getGameAvatar(heroId);
    if (!hero) hero = shooterOf(shown);
    const int damage = damageASecond(row, now, hero);
    const int more = damageASecond(row, next, hero, gained) - damage;
    std::vector<AttributeLine> lines{{getUIString("UI_DAMAGE_A_SECOND"), std::to_string(damage),
                                      canGrow && more > 0 ? " + " + std::to_string(more) : ""}};
    for (const auto& [id, value] : next) {
        if (std::abs(now[id].first) < 1e-6f && std::abs(value.first) < 1e-6f) continue;
        const qd::AttributeTemplate& attribute = attributeRow(id);
        const auto [text, gain] = valueAndGain(attribute, now[id], value);
        lines.push_back(
            {attribute.typeName == "damage" ? damageName : attribute.name, text, gain.empty() ? "" : " + " + gain});
    }
    return lines;
}

void WeaponUI::ask(Work work) const {
    const qd::GameWeapon* shown = weapon();
    if (!shown) return;
    const qd::WeaponError error = checkWork(*shown, work);
    switch (error.code) {
        case qd::WeaponError::possible:
            if (work == Work::level) return net().upgradeWeapon(shown->getStringId());
            if (work == Work::rank) return net().uprankWeapon(shown->getStringId());
            return net().upstarWeapon(shown->getStringId());
        case qd::WeaponError::levelReachedAvatar:
            return showHint(levelHint(*shown));
        case qd::WeaponError::rankHeldByAvatar:
            return SystemMessageUI::showText(rankHint(*shown));
        case qd::WeaponError::itemsShort:
            return showHint(work == Work::level ? "STR_NO_ENOUGH_PROP" : "STR_NO_ENOUGH_PROP_RANK");
        case qd::WeaponError::itemsComposable:
            return showHint("STR_CAN_COMPOUND");
        case qd::WeaponError::goldShort:
            return offerGoldFor(error.gold);
        case qd::WeaponError::superMoneyShort:
            PromptUI::showWithCallback(getUIString("ZHUANSHIBUZU"), getUIString("BUY"), getUIString("CANCEL"), {}, {});
            return;
        case qd::WeaponError::notOpen:
            return FunctionOpenPanelUI::showFuntionOpenTips(heroFeatureOf(work));
    }
}

void WeaponUI::guideLevelUpButton(GuideEvent* lesson) {
    ask(Work::level);
    lesson->onComplete();
}

void WeaponUI::guideEvolutionUp(GuideEvent* lesson) {
    ask(Work::rank);
    lesson->onComplete();
}

void WeaponUI::guideEvolutionTabClick(GuideEvent* lesson) {
    setOprationType(Work::rank);
    lesson->onComplete();
}
