#include "Classes/UI/MainScene/Weapon/WeaponLibraryUI.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/MainScene/Weapon/WeaponCardUI.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "world/events.h"

namespace {

constexpr size_t mostWeaponsWithoutEnds = 4;
constexpr float tabShiftForHero = 138;

bool isOfType(const qd::WeaponTemplate& weapon, unsigned type) {
    constexpr unsigned others = 5;  // from here on the types share a tab
    if (type == WeaponManager::privateType) return weapon.isPrivate;
    if (type == others) return weapon.weaponType >= others;
    return type == WeaponManager::anyType || weapon.weaponType == type;
}

bool canBeBuilt(const qd::WeaponTemplate* weapon) {
    return qd::GameWeapon::isCanCompose(weapon->tmplId) == qd::WeaponError::possible;
}

bool hasWeaponToBuild(unsigned type) {
    return std::ranges::any_of(WeaponManager::getInstance()->getListType(type), canBeBuilt);
}

}  // namespace

WeaponManager* WeaponManager::getInstance() {
    static WeaponManager only;
    return &only;
}

std::vector<const qd::WeaponTemplate*> WeaponManager::getListType(unsigned type) const {
    std::vector<const qd::WeaponTemplate*> list;
    for (const auto& [id, weapon] : *qd::TemplateManager<qd::WeaponTemplate>::getInstance()) {
        if (!weapon->isTemporary && isOfType(*weapon, type)) list.push_back(&*weapon);
    }
    std::ranges::sort(list, {}, &qd::WeaponTemplate::tmplId);
    return list;
}

std::vector<qd::GameWeapon*> WeaponManager::getGeneralWeapon(unsigned type) const {
    std::vector<qd::GameWeapon*> list;
    account().forEachGameWeapon([&](qd::GameWeapon* weapon) {
        const qd::WeaponTemplate& row = *weapon->getTemplate();
        if (!row.isPrivate && !weapon->isTemporary() && isOfType(row, type)) list.push_back(weapon);
    });
    std::ranges::sort(list, {}, &qd::GameWeapon::getTmplId);
    return list;
}

void WeaponLibraryUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    hangFromTop(beam);
    types.tapped = [this](int type) { setWeaponType(type); };
    barEnds = addRailAbove(cards.view());
    cards.rowPosition = {3, 3};
    cards.fill = [this](WeaponItem0& card, uint32_t tmplId) { card.refreshData(tmplId, heroId); };
    refreshOn(qd::ev::EngineRefreshWeapons);
    on(qd::ev::createWeapon, onCreateWeapon);
}

void WeaponLibraryUI::onGainFocus() {
    KLWidget::onGainFocus();
    refresh();
}

void WeaponLibraryUI::refreshData(uint64_t hero) {
    heroId = hero;
    title->setString(getUIString(heroId ? "UI_WEAPON_SECOND" : "UI_TITLE_WeaponLibraryUI"));
    cards.show({});
    refresh();
}

void WeaponLibraryUI::setWeaponType(int type) {
    types.open(type);
    cards.show({});
    refresh();
}

void WeaponLibraryUI::refresh() {
    const WeaponManager& armoury = *WeaponManager::getInstance();
    std::vector<uint32_t> list;
    if (heroId) {
        for (const auto* weapon : armoury.getGeneralWeapon(types.getOpen())) list.push_back(weapon->getTmplId());
    } else {
        auto weapons = armoury.getListType(types.getOpen());
        std::ranges::stable_partition(weapons, canBeBuilt);
        for (const auto* weapon : weapons) list.push_back(weapon->tmplId);
    }
    emptyNote->setVisible(list.empty());
    barEnds->setVisible(list.size() > mostWeaponsWithoutEnds);
    cards.show(std::move(list));
    refreshBtnState();
}

void WeaponLibraryUI::refreshBtnState() {
    for (unsigned type = WeaponManager::anyType; type <= WeaponManager::privateType; ++type)
        types.show(int(type), "mark", !heroId && hasWeaponToBuild(type));
    types[WeaponManager::privateType]->setVisible(!heroId);
    menu->setX(heroId ? tabShiftForHero : 0);
}

void WeaponLibraryUI::onCreateWeapon(const qd::GameWeapon& weapon) {
    const qd::WeaponCardResult built{.type = qd::WeaponCardResult::WEAPON,
                                     .weaponTmplId = int(weapon.getTmplId()),
                                     .weaponId = int(weapon.getTmplId()),
                                     .rank = uint16_t(weapon.getRank()),
                                     .level = uint16_t(weapon.getLevel()),
                                     .star = uint16_t(weapon.getStar())};
    openScreen<WeaponCardUI>([built](WeaponCardUI& card) {
        card.refreshCardInfo({built});
        card.show();
    });
}

WeaponItem0* WeaponLibraryUI::getEquipItem(int tmplId) const {
    for (WeaponItem0* card : cards.inSight()) {
        if (heroId && card->getTmplId() == uint32_t(tmplId)) return card;
    }
    return nullptr;
}
