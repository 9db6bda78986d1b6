/*
 * Runs a gun whose strength comes from the regular weapon the avatar held when it was made. The
 * constructor settles which weapon that is, then modifyAttrs rewrites a copy of its attributes and
 * hands them to calAttr. Firing follows the base class, except that an ammunition cap of -1 skips
 * the bullet checks.
 */
#include "world/avatar/GameTemporaryWeapon.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/GameAccount.h"
#include "core/Platform.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/AttackData.h"
#include "world/events.h"

namespace qd {

namespace {

uint16_t idOfAttribute(const std::string& typeName) {
    const auto* attribute = getAttrTmplIdByTypeName(typeName);
    return attribute ? attribute->tmplId : 0;
}

float valueAt(int groupId, int key, uint16_t attribute) {
    const auto* group = getTemplate<AttrGroupDictTemplate>(groupId);
    if (!group) return 0;
    const auto& values = group->getAttrList(key);
    const auto found = values.find(attribute);
    return found == values.end() ? 0 : found->second.first;
}

}  // namespace

Ref<GameTemporaryWeapon> GameTemporaryWeapon::create(Id id, uint32_t weaponTmplId, GameAccount* account) {
    const auto* tmpl = qd::getTemplate<WeaponTemplate>(weaponTmplId);
    if (!id || !account || !tmpl) return {};
    auto weapon = Ref<GameTemporaryWeapon>::adopt(new GameTemporaryWeapon(id, tmpl, account));
    weapon->setEventContainer(Platform::getInstance()->createEventContainer());
    return weapon;
}

GameTemporaryWeapon::GameTemporaryWeapon(Id id, const WeaponTemplate* tmpl, GameAccount* account)
    : GameWeapon(id, tmpl, account, nullptr) {
    if (const auto* avatar = account->getCurrentGameAvatar()) sourceWeapon = avatar->getCurrentWeapon();
    // If the avatar already holds a lent gun, that gun's source is taken instead, so loans don't
    // build on each other.
    if (const auto* borrowed = dynamic_cast<GameTemporaryWeapon*>(sourceWeapon.get()))
        sourceWeapon = borrowed->getSourceWeapon();
    // Virtual calls made while the base is being constructed can't reach this override. It runs
    // here, after sourceWeapon is settled, because it reads it.
    GameTemporaryWeapon::initBaseValues();
}

void GameTemporaryWeapon::initBaseValues() {
    data->bulletRecover->setValue(tmpl->bulletRecover);
    data->bulletSpeed->setBaseValue(tmpl->bulletSpeed);
    data->bulletRange->setBaseValue(tmpl->bulletRange);
    if (sourceWeapon) attributes = sourceWeapon->getAttributes();
}

void GameTemporaryWeapon::modifyAttrs(int64_t ms, float magazineCap, float damageRatio) {
    duration = ms;
    // Copied because the map is shared with the source. With a template factor of 1, damage 100
    // lent at 1.5 is 150, and a second call at 1.5 still gives 150.
    AttributeMap values = *(sourceWeapon ? sourceWeapon->getAttributes() : attributes);  // lent anew, it is no stronger
    // Changes both numbers of a pair, but adds nothing for an attribute the source lacks.
    const auto change = [&](uint16_t id, auto value) {
        if (const auto found = values.find(id); found != values.end())
            found->second = {value(found->second.first), value(found->second.second)};
    };
    if (sourceWeapon) damageRatio *= sourceWeapon->getTemplate()->temporaryDamageRadio;
    change(idOfAttribute("damage"), [&](float damage) { return damage * damageRatio; });
    change(idOfAttribute("ammunitionCap"), [&](float) { return magazineCap; });
    const uint16_t ballNumber = idOfAttribute("ballNumber");
    // Read from the lent gun's own tables at the source's level and rank: 3 for the level plus 2
    // for the rank gives 5.
    const float balls = sourceWeapon ? valueAt(tmpl->levelAttrDictId, sourceWeapon->getLevel(), ballNumber) +
                                           valueAt(tmpl->rankAttrDict, sourceWeapon->getRank(), ballNumber)
                                     : 0;
    change(ballNumber, [&](float) { return balls; });
    calAttr(values);
    attributes = std::make_shared<AttributeMap>(std::move(values));
}

bool GameTemporaryWeapon::isEndless() const { return data->ammunitionCap->value() == -1; }

void GameTemporaryWeapon::startFire() {
    if (!isEndless() && bulletCount < 1) {
        stopFire();
        return announce(ev::WeaponStartFire, STEP_AFTER, RESULT_NO_BULLETS);
    }
    announce(ev::WeaponStartFire, STEP_BEFORE);
    setRunning(true);
    setState(WEAPON_ATTACK);
    announce(ev::WeaponStartFire, STEP_AFTER);
}

bool GameTemporaryWeapon::fire() {
    if (!holder) return false;
    if (holder->getFlag("needBullet")) {
        if (isEndless())
            setBulletCount(-1);
        else if (!takeBullets())
            return refuseShot();
    }
    // Unlike the base class, this reports success only when the bullet makers leave a result of 0.
    return shoot() == 0;
}

}  // namespace qd
