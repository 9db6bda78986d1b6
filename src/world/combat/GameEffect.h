// One buff or debuff on one fighter. The effect keeps the time: start, ticks, end and
// stacking; what it does to the fighter is its rule's business.
#pragma once

#include <memory>

#include "core/GameObject.h"
#include "core/VariableContainer.h"
#include "core/attribute_map.h"
#include "core/event.h"
#include "world/containers.h"
#include "world/events.h"

namespace qd {

class EffectLogic;
class GeneralGameObject;
struct EffectTemplate;

constexpr int STATIC_EFFECT = 3;  // "type": stacks with everything and outlives the battle

class GameEffect : public GameObject, public VariableContainer {
 public:
    static constexpr int endless = -1;

    // Null without a caster, the record, or the rule that the record names. duration 0: the record's.
    static Ref<GameEffect> create(Id id, uint32_t tmplId, GeneralGameObject* caster, int duration = 0);
    ~GameEffect() override;

    const EffectTemplate* getTemplate() const { return tmpl; }
    uint32_t getTmplId() const;
    int getEffectType() const;
    int getGroupId() const;
    bool isShownInBattle() const;
    GeneralGameObject* getCaster() const { return caster; }
    GeneralGameObject* getHolder() const { return holder; }  // null until it is cast

    // Puts the effect on a fighter; false when it was merged into an older one or refused.
    bool castTo(GeneralGameObject* target);
    void activate();
    // Each ends the effect once: true when it was on its holder and has now left it.
    bool finish();
    bool cancel();
    void onReset();

    int getStackNum() const { return stackNum; }
    void setStackNum(int count);
    void setHeartBeatEnable(bool on) { heartBeatEnable = on; }
    void stopHeartbeat();
    void clear();
    void startNextHeartbeat();
    int getDuration() const { return duration; }
    uint64_t getEndTime() const;  // all bits set for an endless effect
    int64_t getInterval() const;
    float calPower() const;

    bool canCastTo(const GeneralGameObject* target) const;
    void heartbeat();
    void updateTarget();
    void onLoaded();
    void onUnloaded();
    void onActivated();
    void onFinished();
    void onDispelled();
    void onCancelled();

    void onClean() override;
    BaseValue* get(const char* name) const override { return nullptr; }
    int handleMessage(GameMessage* message) override;
    const char* getObjectTypeString() const override { return "GameEffect"; }
    int handle_Heartbeat(GameMessage* message);
    int handle_Delay(GameMessage* message);

    Ref<RefObject> memory;    // what its rule remembers beyond plain values
    float delay = 0;          // seconds between activation and the first heartbeat
    uint32_t infoTmplId = 0;  // of the buff that it is; 0: of none
    // The values that equipment, weapons and collections give, shared with whoever made them.
    std::shared_ptr<const AttributeMap> attributes;

    // --- Kept for other callers ---
    bool dispel();
    bool isCancelable() const { return false; }
    bool isDispelable() const { return false; }

 private:
    GameEffect(Id id, const EffectTemplate* tmpl, const EffectLogic* logic, GeneralGameObject* caster, int duration);
    void announce(Ev<GameEffect> event);
    bool end(void (GameEffect::*hook)(), Ev<GameEffect> announcement);
    void finishAndRemove();
    bool isOver() const;
    void queue(GameMessage* message, int64_t delayMs);

    uint64_t pendingMessageId = 0;
    bool heartBeatEnable = true;
    uint64_t startTime;
    int duration;  // ms
    int stackNum = 1;
    const EffectTemplate* tmpl;
    const EffectLogic* logic;
    Weak<GeneralGameObject> caster;
    Ref<GeneralGameObject> casterKept;  // a vanished caster's poison still bites; none while it is the holder
    Weak<GeneralGameObject> holder;
};

// What tells a fighter that its attributes must be computed anew.
inline constexpr Ev<GameEffect> effectEvents[] = {ev::GameEffectActivated, ev::GameEffectChanged,
                                                  ev::GameEffectFinished, ev::GameEffectCancelled,
                                                  ev::GameEffectDispelled};

// Puts a new effect on a fighter and registers it; null when it was merged or refused.
GameEffect* castAndRegister(GameEffect* effect, GeneralGameObject* target);

// An aura spreads to a fighter: "AddHolo" named it.
void receiveHolo(GeneralGameObject& receiver, const Holo& holo);

}  // namespace qd
