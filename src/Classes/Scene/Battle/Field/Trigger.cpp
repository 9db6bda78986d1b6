#include "Classes/Scene/Battle/Field/Trigger.h"

#include "Classes/Template/SceneTemplate.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/UITools.h"
#include "core/GameObjectManager.h"
#include "world/instance/GameTrigger.h"

Trigger::Trigger(qd::Id id, engine::Node* layer) : id(id) {
    const qd::GameTrigger* trigger = getGameTrigger();
    const qd::TriggerTemplate* record = trigger ? trigger->getTemplate() : nullptr;
    if (record && record->resourceId > 0) mark = createSkeleton(record->resourceId);
    if (!mark) return;
    mark->setAnimation(0, record->animation, true);
    mark->setPosition(ConvertFromGameSpaceToWorldSpace(engine::Vec2(record->x, record->y)));
    layer->addChild(mark);
    reset();
}

Trigger::~Trigger() {
    if (mark) mark->removeFromParent();
}

qd::GameTrigger* Trigger::getGameTrigger() const { return qd::findObject<qd::GameTrigger>(id); }

void Trigger::onEnable() {
    if (!mark) return;
    mark->setVisible(true);
    mark->resume();
}

void Trigger::onDisable() {
    if (!mark) return;
    mark->pause();
    mark->setVisible(false);
}

void Trigger::pause() {
    paused = true;
    if (mark) mark->pause();
}

void Trigger::resume() {
    paused = false;
    if (mark) mark->resume();
}

void Trigger::reset() {
    const qd::GameTrigger* trigger = getGameTrigger();
    trigger && trigger->isEnabled() ? onEnable() : onDisable();
}
