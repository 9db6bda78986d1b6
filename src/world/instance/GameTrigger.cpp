/*
 * Compares the ground position of each avatar given to checkTrigger with a fixed rectangle,
 * remembers the ids of those inside, and turns a change into an enter or exit event. Entering also
 * runs the template's enter events, each through the rule found for its logicType. Switching on,
 * off, pausing and resuming send an event only when the state really changes. The container at the
 * end finds triggers by object id and, through a second index, by their number in the data.
 */
#include "world/instance/GameTrigger.h"

#include "Classes/Template/SceneTemplate.h"
#include "core/Platform.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameScene.h"
#include "world/strategies.h"

namespace qd {

Ref<GameTrigger> GameTrigger::create(Id id, const TriggerTemplate* tmpl, GameScene* scene) {
    if (!tmpl) return nullptr;
    auto trigger = Ref<GameTrigger>::adopt(new GameTrigger(id, tmpl, scene));
    trigger->setEventContainer(Platform::getInstance()->createEventContainer());
    return trigger;
}

// The template's x and y are the centre of the rectangle: x 100 with width 40 gives an edge at 80.
GameTrigger::GameTrigger(Id id, const TriggerTemplate* tmpl, GameScene* scene)
    : GameObject(id),
      tmpl(tmpl),
      scene(scene),
      rect{tmpl->x - tmpl->width / 2, tmpl->y - tmpl->height / 2, tmpl->width, tmpl->height},
      enabled(tmpl->enable) {}

void GameTrigger::onClean() { scene = nullptr; }

uint16_t GameTrigger::getTriggerId() const { return tmpl->triggerId; }

void GameTrigger::onEnable() {
    if (enabled) return;
    // A listener may drop the last reference to this trigger, so one is held until the event has
    // been sent.
    Ref<GameTrigger> keep(this);
    enabled = true;
    emit(*this, ev::TriggerEnabled, *this);
}

void GameTrigger::onDisable() {
    if (!enabled) return;
    Ref<GameTrigger> keep(this);
    enabled = false;
    emit(*this, ev::TriggerDisabled, *this);
}

void GameTrigger::pause() {
    if (paused) return;
    Ref<GameTrigger> keep(this);
    paused = true;
    emit(*this, ev::TriggerPaused, *this);
}

void GameTrigger::resume() {
    if (!paused) return;
    Ref<GameTrigger> keep(this);
    paused = false;
    emit(*this, ev::TriggerResumed, *this);
}

// Forgets who is inside without sending exit events, so an avatar still standing there enters
// again at the next check.
void GameTrigger::reset() {
    Ref<GameTrigger> keep(this);
    avatarsIn.clear();
    enabled = tmpl->enable;
    entered = false;
    if (enabled) emit(*this, ev::TriggerEnabled, *this);
}

void GameTrigger::checkTrigger(GameAvatar* avatar) {
    if (!enabled) return;
    const GamePosition at = avatar->getGamePosition();
    // The rectangle lies on the ground, so its second axis is tested against z, the depth, not the
    // height.
    const bool inside = rect.contains({at.x, at.z});
    if (inside && !isAvatarIn(avatar->getId())) onEnter(avatar);
    if (!inside && isAvatarIn(avatar->getId())) onExit(avatar);
}

void GameTrigger::onEnter(GameAvatar* avatar) {
    Ref<GameTrigger> keep(this);
    entered = true;
    // The id goes in before any event is sent, so a check made from a listener does not enter a
    // second time.
    addAvatarId(avatar->getId());
    emit(*this, ev::EnterTrigger, {avatar->getId(), getTriggerId()});
    for (const auto& event : tmpl->enterEvents) onEvent(&event);
}

void GameTrigger::onExit(GameAvatar* avatar) {
    removeAvatarId(avatar->getId());
    emit(*this, ev::ExitTrigger, {avatar->getId(), getTriggerId()});
}

void GameTrigger::onEvent(const TriggerEvent* event) {
    if (const auto* rule = getStrategy<TriggerEventLogic>(event->logicType)) rule->onEvent(event, this);
}

const AnyValue& GameTrigger::getTriggerEventBaseParam(const std::string& name, const TriggerEvent* event) const {
    return paramOf(event->baseParams, name);
}

bool GameTriggerContainer::addGameTrigger(GameTrigger* trigger) {
    if (!all.add(trigger)) return false;
    // When two triggers share a number, the later one answers to it; the earlier is still found by
    // id.
    byNumber[trigger->getTriggerId()] = trigger->getId();
    return true;
}

bool GameTriggerContainer::removeGameTrigger(Id id) {
    std::erase_if(byNumber, [&](const auto& entry) { return entry.second == id; });
    return all.remove(id);
}

GameTrigger* GameTriggerContainer::getGameTriggerByTmplId(uint16_t triggerId) const {
    const auto found = byNumber.find(triggerId);
    return found == byNumber.end() ? nullptr : all.get(found->second);
}

void GameTriggerContainer::clearGameTriggers() {
    byNumber.clear();
    all.clear();
}

}  // namespace qd
