#include "Classes/Object/Shot/Bullet.h"

#include <cmath>
#include <unordered_map>

#include "Classes/Object/Avatar/Weapon.h"
#include "Classes/Object/Spell/SpellObject.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/listening.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/GameWeapon.h"
#include "world/combat/GameBullet.h"
#include "world/events.h"

namespace {

constexpr int flashOrder = 500;  // in front of all fighters and behind the numbers

// Whoever stands nearer hides a bullet, as he hides a fighter: so one sees in whose lane it flies.
int orderAt(const qd::GamePosition& place) { return static_cast<int>(-place.z); }

// Outlives the bullet's view.
class BulletExplosion : public OneShotObject {
 public:
    BulletExplosion(qd::GameBullet& bullet, const qd::WeaponTemplate& record, const qd::BulletEnd& end)
        : OneShotObject(record.bombResId), bullet(&bullet), record(record), alreadyHit(end.hitMonsterId) {
        setGamePosition({end.posX, end.posY, end.posZ});
        setReach(record.bombRadius);
    }

    void onAttack() override {
        const qd::GameAvatar* holder = bullet->getWeapon() ? bullet->getWeapon()->getHolder() : nullptr;
        if (!bullet->isActive() || !holder) return;
        for (const auto& enemy : qd::enemiesInCircle(*holder, getGamePosition3D(), record.bombRadius)) {
            if (!enemy->isActive() || enemy->getId() == alreadyHit) continue;
            auto* attack = new qd::BulletAttack(bullet, enemy);
            attack->setPlayEffect(true);
            attack->setEffectRatio(record.bombDamageRadio);
            qd::post(attack);
        }
    }

 private:
    void tidy() override { bullet->active = false; }

    Ref<qd::GameBullet> bullet;
    const qd::WeaponTemplate& record;
    qd::Id alreadyHit;
};

// One for all the bullets of a shot.
void showMuzzleFlash(const qd::WeaponTemplate& record, Vec2 at, Node& layer) {
    static Weak<Sprite> last;
    if (record.fireFlowIcon.empty() || (last && last->getOpacity() == 255 && last->getPosition() == at)) return;
    last = Sprite::create(record.fireFlowIcon);
    last->setPosition(at);
    last->setRotation(RandomFloat(0, 360));
    last->setScale(0.7f * record.fireFlowScale);
    layer.addChild(last, flashOrder);
    last->runAction(sequence(together(scaleTo(0.08f, 0.4f * record.fireFlowScale), fadeTo(0.08f, 200)), removeSelf()));
}

}  // namespace

// Hears the bullets' events once for all views, so that an event costs the same however many are in the air.
struct Bullet::Switchboard {
    static Switchboard& get() {
        static auto* only = new Switchboard;
        return *only;
    }

    Switchboard() {
        listen(listeners, qd::ev::BulletPosChanged, [this](qd::BulletMove& move) {
            if (Bullet* view = find(move.id)) view->onPositionChanged(move);
        });
        listen(listeners, qd::ev::BulletDestroy, [this](qd::Id& id) {
            if (Bullet* view = find(id)) view->onDestroy();
        });
        listen(listeners, qd::ev::BulletPause, [this](qd::IdFlag& paused) {
            if (Bullet* view = find(paused.id)) view->onPause(paused.on);
        });
        listen(listeners, qd::ev::BulletOverEffect, [this](qd::BulletEnd& end) {
            if (Bullet* view = find(end.gId)) view->explode(end);
        });
    }

    Bullet* find(qd::Id id) const {
        const auto found = views.find(id);
        return found == views.end() ? nullptr : found->second;
    }

    std::unordered_map<qd::Id, Bullet*> views;
    Listeners listeners;
};

Bullet* Bullet::create(qd::GameBullet* gameBullet, Vec2 startPoint, Node* layer, Weapon* weaponView) {
    const qd::GameWeapon* weapon = gameBullet ? gameBullet->getWeapon() : nullptr;
    if (!weapon || !layer) return nullptr;
    Ref<Bullet> view = cacheBullet.take();
    if (view && view->weaponId != weapon->getId()) {
        view = nullptr;
        cacheBullet.clean();
        cacheBulletShell.clean();
    }
    if (!view) view = make<Bullet>(weapon->getTemplate()->bulletResId);
    view->weaponId = weapon->getId();
    view->weaponView = weaponView;
    view->load(*gameBullet, startPoint, *layer);
    return view;
}

Bullet::Bullet(int skeletonId)
    : ControlAnimationObject(SkeletonResourceManager::getInstance()->getSkeletonResource(skeletonId)),
      shadow(Sprite::create("shadow.png")) {
    constexpr float length = 0.55f;
    shadow->setScale(length, length / 2);
    setAnchorPoint({0, 0.5f});
}

Bullet::~Bullet() { unsubscribeEvents(); }

void Bullet::load(qd::GameBullet& bullet, Vec2 point, Node& layer) {
    const qd::WeaponTemplate& record = *bullet.getWeapon()->getTemplate();
    id = bullet.getId();
    gameBullet = &bullet;
    setMass(bullet.mass);
    speed = bullet.getWeapon()->getBulletSpeed();
    flightAnimation = bullet.getShootSection() ? bullet.getShootSection()->flyAction : record.bulletFlyAction;
    bullet.active = false;
    exploding = false;
    startPoint = point;
    setPosition(point);
    setRotation(0);
    setVisible(true);
    if (BattleField* field = BattleField::running)
        Landscape::zoomNode(this, field->landscape().getScaleInScene(bullet.getGamePosition().z, 0.1f));

    const auto addStreak = [&](const std::string& picture, float fade, float width, int behind) -> Streak* {
        if (picture.empty()) return nullptr;
        Streak* streak = Streak::create(fade, -1, width, {}, picture);
        streak->setPosition(point);
        layer.addChild(streak, orderAt(bullet.getGamePosition()) - behind);
        return streak;
    };
    streaks[0] = addStreak(record.bulletFlowIcon1, 0.1f, 4, 1);
    streaks[1] = addStreak(record.bulletFlowIcon2, 0, 5, 2);
    layer.addChild(this, orderAt(bullet.getGamePosition()));
    shadow->setPosition(ConvertFromGameSpaceToWorldSpace(groundOf(bullet.getGamePosition())));
    shadow->setVisible(true);
    if (Node* ground = groundLayer()) ground->addChild(shadow);
    showMuzzleFlash(record, point, layer);
    subscribeEvents();
}

void Bullet::subscribeEvents() { Switchboard::get().views[id] = this; }

void Bullet::unsubscribeEvents() {
    if (Switchboard::get().find(id) == this) Switchboard::get().views.erase(id);
}

void Bullet::setConfig(bool turns, float degrees) {
    rotates = turns;
    scatterAngle = degrees;
}

void Bullet::setOrientation(qd::GameOrientation facing) {
    BaseGameObject::setOrientation(facing);
    faceAsOriented();
}

void Bullet::hideMotionStreak() {
    for (Streak* streak : streaks)
        if (streak) streak->setVisible(false);
}

void Bullet::fly() {
    if (!gameBullet) return;
    gameBullet->active = true;
    getSkeleton().time = 0;  // a pooled view begins like a new one
    if (hasAnimation(flightAnimation)) {
        setAnimation(0, flightAnimation, true);
    } else {
        logOnce("bullet " + flightAnimation, "bullet: no animation \"%s\"", flightAnimation.c_str());
    }
    scheduleUpdate();
}

void Bullet::onPositionChanged(const qd::BulletMove& move) {
    setPosition(ConvertFromGameSpaceToWorldSpace(move.at));
    for (Streak* streak : streaks)
        if (streak) streak->setPosition(getPosition());  // it ends there in the same frame
    setLocalZOrder(orderAt(move.at));
    shadow->setPosition(ConvertFromGameSpaceToWorldSpace(groundOf(move.at)));
    if (BattleField* field = BattleField::running)
        Landscape::zoomNode(this, field->landscape().getScaleInScene(move.at.z, 0.1f));
    if (!rotates) return;
    const Vec2 flown = getPosition() - startPoint;
    setRotation(-qd::radiansToDegrees(std::atan2(flown.y, std::abs(flown.x))) * getOrientation());
}

void Bullet::onPause(bool paused) {
    paused ? pause() : resume();
    setVisible(!paused);
    shadow->setVisible(!paused);
}

void Bullet::explode(const qd::BulletEnd& end) {
    if (!gameBullet->getWeapon() || !groundLayer()) return;
    const qd::WeaponTemplate& record = *gameBullet->getWeapon()->getTemplate();
    if (!record.bombResId) return;
    exploding = true;
    auto* explosion = make<BulletExplosion>(*gameBullet, record, end);
    groundLayer()->addChild(explosion);
    explosion->startOrEnd(record.bombAction);
}

void Bullet::onDestroy() {
    const Ref<Bullet> kept = this;
    destroy();
    if (!BattleField::running) return removeFromParent();
    BattleField::running->views().removeBullet(static_cast<int>(id));
    cacheBullet.setElement(this);
}

void Bullet::destroy() {
    unsubscribeEvents();
    if (gameBullet && !exploding) gameBullet->active = false;
    unscheduleUpdate();
    setVisible(false);
    for (Streak* streak : streaks)
        if (streak) streak->removeFromParent();
    shadow->removeFromParent();
    gameBullet = nullptr;
}

bool Bullet::isActive() const { return gameBullet && gameBullet->isActive(); }
float Bullet::getDamage() const { return weaponView ? weaponView->getDamage() : 0; }
float Bullet::getCriticalRate() const { return weaponView ? weaponView->getCriticalRate() : 0; }
float Bullet::getCriticalDamageRate() const { return weaponView ? weaponView->getCriticalDamageRate() : 0; }

qd::GamePosition Bullet::getGameBoxWorldPosition() {
    const Vec2 point = toWorldFromAnchor(getGameBoxPosition() * ratio(1, std::abs(getScaleX())));
    return {point.x, point.y, getFloatHeight()};
}
