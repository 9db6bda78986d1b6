#include "Classes/Object/Shot/SpellThrowObject.h"

#include <cmath>

#include "Classes/Template/SpellTemplate.h"
#include "Classes/Utils/listening.h"
#include "world/GameWorld.h"
#include "world/events.h"

namespace {
enum ThrownBody { pictureBody = 1, skeletonBody };
}

void SpellThrowAnimation::onAttack() {
    if (auto* view = dynamic_cast<SpellThrowObject*>(getParent())) view->attackAround();
}

void SpellThrowAnimation::onFinished(const std::string&, int) {
    if (throwState != flying) destroy();
}

void SpellThrowAnimation::destroy() {
    setVisible(false);
    if (auto* view = dynamic_cast<SpellThrowObject*>(getParent())) view->endAfter(0.1f);
}

SpellThrowObject* SpellThrowObject::create(qd::GameSpellThrowObject* object, Node* layer) {
    return object && layer ? make<SpellThrowObject>(*object, *layer) : nullptr;
}

void SpellThrowObject::fastCreate(qd::GameSpell* spell, AnimationObject* view) {
    fastInit(spell, Cast(spell).caster(), view);
}

void SpellThrowObject::fastInit(qd::GameSpell* spell, qd::GeneralGameObject* owner, AnimationObject* view) {
    const auto tmplId = Cast(spell).findWhole("throwObjectId");
    if (!tmplId || !owner || !view || !fighterLayer()) return;
    const auto object = qd::GameWorld::getInstance()->createGameSpellThrowObject(*tmplId, spell);
    if (!object) return;
    qd::GameWorld::getInstance()->addGameObject(object);
    const Vec2 gun = view->getBonePosition("attachGunpoint");
    object->initParam({gun.x, gun.y - view->getY(), owner->getGamePosition().z}, owner->getOrientation(), 0);
    object->setScene(owner->getScene());
    fighterLayer()->addChild(create(object, fighterLayer()));
}

SpellThrowObject::SpellThrowObject(qd::GameSpellThrowObject& object, Node& layer)
    : objectId(object.getId()),
      record(*object.getTemplate()),
      spawnPoint(ConvertFromGameSpaceToWorldSpace(object.getStartPosition())) {
    cast = Cast(object.getSpell(), object.getAction());
    setPosition(spawnPoint);
    subscribeEvents();
    createThrowObject(layer);
    SpellThrowObject::setOrientation(object.getOrientation());
    scheduleUpdate();
}

SpellThrowObject::~SpellThrowObject() {
    if (const auto object = getGameObject()) object->clearScene();
    qd::GameObjectManager::getInstance()->removeGameObject(objectId);
}

void SpellThrowObject::subscribeEvents() {
    listen(listeners, qd::ev::SpellThrowObjectPosChanged, [this](qd::ThrowMove& move) {
        if (move.id == objectId) onPositionChanged(move);
    });
    listen(listeners, qd::ev::SpellThrowObjectPause, [this](qd::IdFlag& paused) {
        if (paused.id == objectId) onPause(paused.on);
    });
    const auto onOwn = [this](qd::Ev<qd::Id> event, Fn<> act) {
        listen(listeners, event, [this, act](qd::Id& id) {
            if (id == objectId) act();
        });
    };
    onOwn(qd::ev::SpellThrowObjectDestroy, [this] { destroy(); });
    onOwn(qd::ev::SpellThrowObjectHit, [this] { hit(); });
    onOwn(qd::ev::SpellThrowObjectExplosion, [this] { onExplosion(); });
}

void SpellThrowObject::createThrowObject(Node& layer) {
    const float scale = record.bulletScale > 0 ? record.bulletScale : 1;
    if (record.type == pictureBody) {
        imageSprite = Sprite::create(record.icon);
        imageSprite->setScale(scale);
        addChild(imageSprite);
    } else if (record.type == skeletonBody) {
        throwAnimation = make<SpellThrowAnimation>(record.resourceId, cast.getSpell());
        throwAnimation->start(record.move, true);
        throwAnimation->setScale(scale);
        addChild(throwAnimation);
    }
    const auto addTrail = [&](int number, const std::string& picture, float fade, float segment, float width) {
        if (picture.empty()) return;
        Streak* trail = takeAlong(Streak::create(fade, segment, width, {}, picture));
        trail->setPosition(spawnPoint);
        layer.addChild(trail, getLocalZOrder() - number);
        trails[number - 1] = trail;
    };
    addTrail(1, record.flowIcon1, record.flowTime1, record.flowSeq1, record.flowWidth1);
    addTrail(2, record.flowIcon2, record.flowTime2, record.flowSeq2, record.flowWidth2);
    if (record.showShadow) {
        shadowSprite = takeAlong(Sprite::create("shadow.png"));
        shadowSprite->setVisible(false);
        layer.addChild(shadowSprite, -1);
    }
    setVisible(false);
}

void SpellThrowObject::setOrientation(qd::GameOrientation facing) {
    BaseGameObject::setOrientation(facing);
    if (imageSprite) {
        imageSprite->setAnchorPoint({facing == 1 ? 0.f : 1.f, 0.5f});
        imageSprite->setMirrored(facing == 1);
    }
    if (throwAnimation) throwAnimation->setOrientation(facing);
}

void SpellThrowObject::advance(float) {
    if (!getGameObject()) destroy();
}

void SpellThrowObject::onPositionChanged(const qd::ThrowMove& move) {
    const auto object = getGameObject();
    if (!object) return destroy();
    setVisible(true);
    setLocalZOrder(static_cast<int>(-move.at.z));
    setPosition(ConvertFromGameSpaceToWorldSpace(move.at));
    for (int i = 0; i < 2; ++i) {
        if (!trails[i]) continue;
        trails[i]->setPosition(getPosition());
        trails[i]->setLocalZOrder(getLocalZOrder() - 1 - i);
    }
    float scale = 1;
    if (BattleField* field = BattleField::running)
        scale = object->tracking ? field->landscape().getScaleInScene(move.at.z * 0.8f, 0.2f)
                                 : field->landscape().getScaleInScene(move.at.z, 0.1f);
    Landscape::zoomNode(this, scale);
    if (shadowSprite) {
        shadowSprite->setVisible(true);
        shadowSprite->setPosition(move.at.x, move.at.z * (object->tracking ? 0.6f : 1) * groundFactor);
        shadowSprite->setLocalZOrder(getLocalZOrder() - 3);
        Landscape::zoomNode(shadowSprite, scale);
    }
    turn(*object, move.angle);
}

void SpellThrowObject::turn(const qd::GameSpellThrowObject& object, float flightAngle) {
    if (turnAlongPath && !object.tracking) {
        const Vec2 flown = getPosition() - spawnPoint;
        setRotation(-qd::radiansToDegrees(std::atan2(flown.y, std::abs(flown.x))) * getOrientation());
    }
    if (object.faceFlightAngle) {
        setOrientation(object.getOrientation());
        setRotation(-qd::radiansToDegrees(std::atan(std::tan(qd::degreesToRadians(flightAngle)) * groundFactor)));
    }
    if (record.getParam("autoRotation").getBoolValue()) {
        const qd::AnyValue& speed = record.getParam("rotationSpeed");
        const float degrees = speed.valueType() == qd::value_t::Double ? speed.getFloatValue() : 20;
        setRotation(getRotation() + degrees * object.getOrientation());
    }
}

void SpellThrowObject::onPause(bool paused) {
    paused ? pause() : resume();
    setVisible(!paused);
}

void SpellThrowObject::hit() { endWith(SpellThrowAnimation::hit, record.hit); }

void SpellThrowObject::onExplosion() {
    const auto object = getGameObject();
    if (object && record.getParam("yZeroExplosion").getBoolValue())
        setPosition(ConvertFromGameSpaceToWorldSpace(object->getGamePosition()));
    explosion();
}

// A blast lies flat on the ground and is as wide as it hurts, however its shell flew.
void SpellThrowObject::explosion() {
    setRotation(0);
    if (throwAnimation) throwAnimation->setReach(ratio(record.explosionRadius, getScaleY()));
    endWith(SpellThrowAnimation::exploding, record.explosion);
}

void SpellThrowObject::endWith(SpellThrowAnimation::ThrowState state, const std::string& animation) {
    if (!throwAnimation || animation.empty()) return destroy();
    setVisible(true);
    if (shadowSprite) shadowSprite->setVisible(false);
    throwAnimation->throwState = state;
    if (!throwAnimation->start(animation)) destroy();
}

void SpellThrowObject::attackAround() {
    const auto object = getGameObject();
    if (!object) return;
    for (const auto& enemy : cast.enemiesAround(object->getGamePosition(), record.explosionRadius))
        object->attackTarget(enemy, true);
}
