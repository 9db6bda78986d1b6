/*
 * Runs an effect from the cast to its end. castTo() puts it on a holder and activates it, messages
 * queued in the world bring it back after the delay and for its beats, and finish(), dispel() and
 * cancel() share one way out through end(). What the effect does lies in its EffectLogic, called
 * through hooks that do nothing without a holder. At most one message is pending, and its id is
 * cleared on delivery so that a spent message isn't cancelled later.
 */
#include "world/combat/GameEffect.h"

#include <algorithm>

#include "Classes/Template/EffectTemplate.h"
#include "core/GameMessage.h"
#include "core/Platform.h"
#include "core/clock.h"
#include "world/GameWorld.h"
#include "world/events.h"
#include "world/fighter/GeneralGameObject.h"
#include "world/strategies.h"

namespace qd {

Ref<GameEffect> GameEffect::create(Id id, uint32_t tmplId, GeneralGameObject* caster, int duration) {
    const auto* tmpl = qd::getTemplate<EffectTemplate>(tmplId);
    if (!caster || !tmpl) return {};
    const auto* logic = findStrategy<EffectLogic>(tmpl->logicType, "effect", tmplId);
    if (!logic) return {};
    auto effect = Ref<GameEffect>::adopt(new GameEffect(id, tmpl, logic, caster, duration));
    effect->setEventContainer(Platform::getInstance()->createEventContainer());
    return effect;
}

GameEffect::GameEffect(Id id, const EffectTemplate* tmpl, const EffectLogic* logic, GeneralGameObject* caster,
                       int duration)
    : GameObject(id),
      startTime(GetBattleTime()),
      duration(duration ? duration : tmpl->duration),
      tmpl(tmpl),
      logic(logic),
      caster(caster),
      casterKept(caster) {}

GameEffect::~GameEffect() = default;

void GameEffect::onClean() {
    holder = nullptr;
    caster = nullptr;
    casterKept = nullptr;
}

uint32_t GameEffect::getTmplId() const { return tmpl->tmplId; }
int GameEffect::getEffectType() const { return tmpl->type; }
int GameEffect::getGroupId() const { return tmpl->groupId; }
bool GameEffect::isShownInBattle() const { return tmpl->showBattleScene; }

bool GameEffect::castTo(GeneralGameObject* target) {
    if (!target) return false;
    const Superposition answer = target->handleEffectSuperposition(this);
    // False covers stacking too: the target has dealt with the cast, but this object is not added.
    if (answer == EFFECT_STACKED || answer == EFFECT_REFUSED) return false;
    bool isShakenOff = false;
    if (duration > 0 && tmpl->isControlDebuff) {
        const float reduction = target->getNumber("controlDebuffDurationReduce");
        // With a reduction of 0.25, 4000 ms become 3000; a reduction of 1 or more gives 0.
        duration = std::max(0, static_cast<int>(duration * (1 - reduction)));
        // An effect cut to 0 is still loaded and activated before it is finished, so that its rule
        // and the listeners see a complete run.
        isShakenOff = duration == 0;
    }
    if (!target->addGameEffect(this)) return false;
    holder = target;
    if (caster == target) casterKept = nullptr;
    onLoaded();
    activate();
    if (isShakenOff) finish();
    return holder && holder->getGameEffect(getId()) == this;  // its own rule may have ended it
}

// One message at a time: a beat may restart its own effect.
void GameEffect::queue(GameMessage* message, int64_t delayMs) {
    auto* world = GameWorld::getInstance();
    if (pendingMessageId) world->cancelMessage(pendingMessageId);
    pendingMessageId = world->enqueueMessage(message, delayMs);
}

void GameEffect::activate() {
    if (!holder) return;
    // The delay is in seconds and holds back only the beats; onActivated() runs at once, and the
    // wait uses up part of the duration.
    if (delay != 0) {
        queue(DelayMessage::create(getId(), getId()), static_cast<int64_t>(delay * 1000));
    } else {
        startNextHeartbeat();
    }
    onActivated();
    announce(ev::GameEffectActivated);
}

uint64_t GameEffect::getEndTime() const { return duration == endless ? ~uint64_t{0} : startTime + duration; }
bool GameEffect::isOver() const {
    return duration != endless && static_cast<uint64_t>(GetBattleTime()) >= getEndTime();
}

// In a limited effect, a template interval of -1 puts the single message at the end, where
// handle_Heartbeat() finishes without a beat. Other intervals are capped by the duration: 8000 in
// an effect of 5000 ms gives 5000, so that it still gets one beat.
int64_t GameEffect::getInterval() const {
    if (duration == endless) return tmpl->interval;
    const int64_t timeLeft = static_cast<int64_t>(getEndTime()) - GetBattleTime();
    return std::min<int64_t>(tmpl->interval == -1 ? timeLeft : tmpl->interval, duration);
}

void GameEffect::startNextHeartbeat() {
    const int64_t interval = getInterval();
    if (!heartBeatEnable || !holder || interval <= 0) return;
    if (duration == endless || static_cast<uint64_t>(GetBattleTime()) <= getEndTime()) {
        queue(HeartbeatMessage::create(getId(), getId()), interval);
    } else {
        finishAndRemove();
    }
}

void GameEffect::finishAndRemove() {
    // Only the call that really took the effect off its holder removes the object.
    if (finish()) GameWorld::getInstance()->removeGameObject(getId());
}

int GameEffect::handleMessage(GameMessage* message) {
    static const auto table = [] {
        MessageHandlingLogic<GameEffect> handlers;
        handlers.registerHandler(HeartbeatMessage::Type, &GameEffect::handle_Heartbeat);
        handlers.registerHandler(DelayMessage::Type, &GameEffect::handle_Delay);
        return handlers;
    }();
    return table.handleMessage(this, message);
}

int GameEffect::handle_Delay(GameMessage*) {
    if (!holder) return -1;
    pendingMessageId = 0;
    if (duration > 0 && isOver()) {
        finishAndRemove();  // the wait was longer than its life
    } else {
        startNextHeartbeat();
    }
    return 0;
}

int GameEffect::handle_Heartbeat(GameMessage*) {
    if (!holder) return -1;
    pendingMessageId = 0;
    if (!isOver()) {
        heartbeat();
        // If the beat ended the effect, stopHeartbeat() has switched heartBeatEnable off and this
        // queues nothing.
        startNextHeartbeat();
        return 0;
    }
    // The beat that was due at the very end still counts.
    const int64_t interval = getInterval();
    // With an interval of 1000 and a duration of 3000 from time 0, the message at 3000 finds the
    // effect over, but 3000 is below 4000 and the third beat runs. With -1 in the template the
    // interval is 0 or less by now, so the test fails.
    if (interval != -1 && GetBattleTime() < static_cast<int64_t>(getEndTime()) + interval) heartbeat();
    finishAndRemove();
    return 0;
}

void GameEffect::announce(Ev<GameEffect> event) {
    if (!holder) return;
    holder->onEffectsChanged();
    emit(*holder, event, *this);
}

bool GameEffect::finish() { return end(&GameEffect::onFinished, ev::GameEffectFinished); }
bool GameEffect::dispel() { return end(&GameEffect::onDispelled, ev::GameEffectDispelled); }
bool GameEffect::cancel() { return end(&GameEffect::onCancelled, ev::GameEffectCancelled); }

bool GameEffect::end(void (GameEffect::*hook)(), Ev<GameEffect> announcement) {
    Ref<GameEffect> keep(this);
    // Leaving the list comes first: a hook that tries to end the effect again finds it gone and
    // gets false. The holder stays set, so that the hook and the announcement still reach it.
    if (!holder || !holder->removeGameEffect(getId())) return false;
    (this->*hook)();
    clear();
    announce(announcement);
    return true;
}

void GameEffect::stopHeartbeat() {
    if (pendingMessageId) GameWorld::getInstance()->cancelMessage(pendingMessageId);
    pendingMessageId = 0;
    heartBeatEnable = false;
}

void GameEffect::clear() {
    stopHeartbeat();
    onUnloaded();
    unwatchAll();
}

// Starts the life over with the same duration: 5000 ms begun at 0 and reset at 3000 end at 8000.
// stopHeartbeat() also cancels a pending delay, so the beats restart without it; it switches them
// off as well, hence the flag is set again.
void GameEffect::onReset() {
    Ref<GameEffect> keep(this);
    startTime = GetBattleTime();
    stopHeartbeat();
    heartBeatEnable = true;
    startNextHeartbeat();
    if (!holder) return;
    logic->onReset(holder, this);
    announce(ev::GameEffectChanged);
}

void GameEffect::setStackNum(int count) {
    // A count above the template's limit is ignored, not cut down: with a limit of 3, asking for 5
    // changes nothing.
    if (tmpl->stack >= count) stackNum = count;
}

float GameEffect::calPower() const { return logic->calPower(holder, const_cast<GameEffect*>(this)); }
bool GameEffect::canCastTo(const GeneralGameObject* target) const { return logic->canCastTo(target, this); }

void GameEffect::onLoaded() {
    stackNum = 1;
    if (holder) logic->onLoaded(holder, this);
}

void GameEffect::heartbeat() {
    if (holder) logic->heartbeat(holder, this);
}
void GameEffect::updateTarget() {
    if (holder) logic->updateTarget(holder, this);
}
void GameEffect::onUnloaded() {
    if (holder) logic->onUnloaded(holder, this);
}
void GameEffect::onActivated() {
    if (holder) logic->onActivated(holder, this);
}
void GameEffect::onFinished() {
    if (holder) logic->onFinished(holder, this);
}
void GameEffect::onDispelled() {
    if (holder) logic->onDispelled(holder, this);
}
void GameEffect::onCancelled() {
    if (holder) logic->onCancelled(holder, this);
}

// Null for a given effect means that it is out of the world again, even when the target stacked
// the cast; don't rely on the passed pointer after that.
GameEffect* castAndRegister(GameEffect* effect, GeneralGameObject* target) {
    if (!effect) return nullptr;
    auto* world = GameWorld::getInstance();
    world->addGameObject(effect);  // first: its rule may be asked for it by id
    if (effect->castTo(target)) return effect;
    world->removeGameObject(effect->getId());
    return nullptr;
}

void receiveHolo(GeneralGameObject& receiver, const Holo& holo) {
    auto* world = GameWorld::getInstance();
    auto* host = world->getGeneralGameObject(holo.hostId);
    if (!host || !world->getGameObject(holo.effectId)) return;
    const auto effect = world->createGameEffect(world->newId(ObjectKind::Effect), holo.effectTmplId, host);
    if (!effect) return;
    // Both variables are set before the cast, because the rule may read them while the effect is
    // loaded.
    effect->setVariable("holoEffectInfoTmplId", static_cast<int>(holo.infoTmplId));
    effect->setVariable("castEffectId", holo.effectId);
    castAndRegister(effect, &receiver);
}

}  // namespace qd
