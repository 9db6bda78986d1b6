#include "Classes/UI/MainScene/Weapon/WeaponItem0.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/MainScene/Growth/answers.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/MainScene/Partner/events.h"
#include "Classes/UI/MainScene/Weapon/WeaponSheet.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/upgrade.h"
#include "guide/GuideEvent.h"
#include "world/avatar/GameAvatar.h"

namespace {

// Without a weapon, as the workshop hands it over.
qd::AttributeMap valuesOf(const qd::WeaponTemplate& gun, const qd::GameWeapon* owned) {
    if (owned) return attributesAt(*owned->getTemplate(), owned->getRank(), owned->getLevel(), owned->getStar());
    return attributesAt(gun, gun.initRank, gun.initLevel, gun.weaponStar);
}

std::string namesOfBearers(const qd::GameWeapon& weapon) {
    std::string names;
    for (const qd::GameAvatar* hero : bearersOf(weapon))
        names += (names.empty() ? "" : ", ") + hero->getTemplate()->name;
    return names;
}

}  // namespace

qd::GameWeapon* WeaponItem0::owned() const { return account().getGameWeaponByTmplId(tmplId); }

qd::GameWeapon* WeaponItem0::secondWeapon() const {
    const qd::GameAvatar* hero = account().getGameAvatar(heroId);
    return hero ? hero->getGeneralWeapon() : nullptr;
}

std::pair<float, float> WeaponItem0::valueOf(const qd::GameWeapon* weapon, Str attribute) const {
    const auto values = valuesOf(*qd::getTemplate<qd::WeaponTemplate>(tmplId), weapon);
    const auto found = values.find(attributeIdOf(attribute));
    return found == values.end() ? std::pair(0.f, 0.f) : found->second;
}

void WeaponItem0::refreshData(uint32_t weaponTmplId, uint64_t hero) {
    const auto* row = qd::getTemplate<qd::WeaponTemplate>(weaponTmplId);
    if (!row) return;
    tmplId = weaponTmplId;
    heroId = hero;
    const qd::GameWeapon* weapon = owned();
    nameText->setString(row->name);
    stars->setStar(weapon ? weapon->getStar() : row->weaponStar);
    carriedMark->setVisible(weapon && weapon == secondWeapon());
    setWeaponIcon(*row);
    setDamage(*row);
    setEffects(*row);
    setAttr();
    setCompose(*row);
    setGrey(card, !weapon);
}

void WeaponItem0::setWeaponIcon(const qd::WeaponTemplate& row) {
    const int rank = owned() ? owned()->getRank() : 1;
    const auto* looks = qd::getTemplate<qd::WeaponRankTemplate>(rank);
    icon->setFrame(looks ? looks->iconFrame : "");
    icon->setIcon(row.rankInfoMap.contains(rank) ? row.rankInfoMap.at(rank).icon : "");
    icon->setrank(looks && owned() ? looks->icon : "");
}

void WeaponItem0::setDamage(const qd::WeaponTemplate& row) {
    if (const auto* type = qd::getTemplate<qd::DamageTypeTemplate>(row.damageType)) {
        showPicture(damageTypeIcon, type->icon);
        damageName->setString(type->name);
    }
    const auto [least, most] = valueOf(owned(), "damage");
    damageText->setString(format("%d-%d", {int(least), int(most)}));
    bulletText->setString(format(" x%d", {int(valueOf(owned(), "ballNumber").first)}));
    placeBehind(bulletText, damageText, 0);
    showDamageASecond(row);
}

// With what it brings to somebody who carries another gun.
void WeaponItem0::showDamageASecond(const qd::WeaponTemplate& row) {
    const qd::GameAvatar* hero = account().getGameAvatar(heroId);
    const auto now = [hero](const qd::GameWeapon& gun) {
        return WeaponSheet::of(gun, hero ? hero : shooterOf(gun)).perSecond;
    };
    const int own =
        owned() ? now(*owned()) : damageASecond(row, valuesOf(row, nullptr), account().getCurrentGameAvatar());
    const qd::GameWeapon* rival = secondWeapon();
    const int more = rival ? own - now(*rival) : 0;
    secondText->setString(std::to_string(own));
    moreASecond->setString(more ? format(more > 0 ? "+%d" : "%d", {more}) : "");
    moreASecond->setTextColor(more > 0 ? Color4{25, 141, 39, 255} : Color4{220, 0, 0, 255});
    placeBehind(moreASecond, secondText, 6);
}

void WeaponItem0::setEffects(const qd::WeaponTemplate& row) {
    auto effect = row.effects.begin();
    for (SpellButton* socket : effects) {
        socket->button->setTouchEnabled(false);
        socket->setVisible(effect != row.effects.end());
        if (socket->isVisible()) showPicture(socket->icon, (effect++)->second.icon);
    }
}

void WeaponItem0::setAttr() {
    const qd::GameWeapon* rival = secondWeapon() == owned() ? nullptr : secondWeapon();
    for (int index = 0; const char* attribute : {"ammunitionCap", "reloadTime", "criticalRatio"}) {
        const unsigned id = attributeIdOf(attribute);
        const float value = valueOf(owned(), attribute).first;
        const float more = rival ? value - valueOf(rival, attribute).first : 0;
        rows[index++]->setData(attributeRow(id).name, getAttrValueString(id, value, value),
                               more == 0 ? "" : getAttrValueString(id, std::abs(more), std::abs(more)), more > 0,
                               id == attributeIdOf("reloadTime"));
    }
    rows[2]->setVisible(valueOf(owned(), "criticalRatio").first > 0);
}

// --- What can be done ---

void WeaponItem0::setCompose(const qd::WeaponTemplate& row) {
    button->setVisible(false);
    pieces->setVisible(false);
    unlockText->setVisible(false);
    if (owned()) {
        heroId ? offerChange() : sayWhoCarries(*owned());
    } else if (row.avatars.empty()) {
        offerBuilding(row);
    } else if (const auto* bearer = qd::getTemplate<qd::AvatarTemplate>(row.avatars.front())) {
        say(format(getUIString("STR_WEAPON_UNLOCK"), {bearer->name}));
    }
}

void WeaponItem0::say(Str text) {
    unlockText->setVisible(true);
    unlockText->setString(text);
}

void WeaponItem0::sayWhoCarries(const qd::GameWeapon& weapon) {
    const std::string bearers = namesOfBearers(weapon);
    say(bearers.empty() ? getUIString("UI_WEAPON_IN_RACK") : format(getUIString("UI_WEAPON_CARRIED"), {bearers}));
}

void WeaponItem0::offer(Str caption, Fn<> act) {
    button->setVisible(true);
    buttonCaption->setString(caption);
    tap(button, std::move(act));
}

void WeaponItem0::offerChange() {
    if (owned() == secondWeapon())
        return offer(getUIString("STR_WEAPON_UNEQUIP"), [this] { net().exGeneralWeapon(0, heroId); });
    offer(getUIString(secondWeapon() ? "STR_WEAPON_CHANGE" : "STR_WEAPON_BTN_EQUIP"),
          [this, id = owned()->getId()] { net().exGeneralWeapon(id, heroId); });
}

void WeaponItem0::offerBuilding(const qd::WeaponTemplate& row) {
    const uint32_t plan = row.upstarConsumeItemId;
    const int needed = qd::weaponPrice(row).items[plan];
    const int inBag = account().getItemStack(plan);
    if (inBag >= needed)
        return offer(format(getUIString("STR_WEAPON_COMPOSE"), {needed}), [plan, needed] { usePieces(plan, needed); });
    pieces->setVisible(true);
    pieceCount->setString(format("%d/%d", {inBag, needed}));
    pieceBar->setPercent(percentOf(inBag, needed));
    tap(sourceButton, [source = ItemSource{uint16_t(needed), plan, tmplId, ItemSource::weapon}] {
        raise(ev::ApproachOfAchievingAndDescription, ItemSource{source});
    });
}

Button* WeaponItem0::getEquipWeaponButton() const {
    if (!heroId || !owned() || owned() == secondWeapon()) return nullptr;
    return button;
}

bool WeaponItem0::guideEquipWeaponClick(GuideEvent* lesson) {
    if (!heroId || !owned()) return false;
    net().exGeneralWeapon(owned()->getId(), heroId);
    lesson->onComplete();
    return true;
}
