#pragma once
#include <memory>
#include <string>

#include "core/attribute.h"
#include "core/event.h"

namespace qd {

class GameMessage;

// The kinds of game objects. Peers know the numbers.
namespace ObjectKind {
enum : uint8_t {
    Passport = 2,
    Effect = 100,
    Spell = 101,
    Instance = 102,
    InstanceObjective = 103,
    Gene = 104,
    Weapon = 105,
    Scene = 106,
    Section = 107,
    Trigger = 108,
    Account = 109,
    PartnerEquip = 110,
    Item = 111,
    InstanceMilestone = 112,
    DropItem = 113,
    Stage = 114,
    Action = 115,
    Activity = 116,
    PartnerWeapon = 117,
    Clothes = 118,
    Coder = 119,
    StarEvaluation = 120,
    Goods = 121,
    Shop = 122,
    Mail = 123,
    InstanceFail = 124,
    Guild = 125,
    ClimbTower = 126,
    RankBoard = 127,
    ElementInstance = 128,
    ChatMsg = 129,
    GuildChapter = 130,
    SurvivalChallenge = 131,
    PartnerTask = 132,
    MallShelf = 133,
    Avatar = 200,
    Monster = 201,
    Pet = 202,
    Partner = 203,
    Bullet = 204,
    SpellThrowObject = 205,
};
}

// Everything the core simulates or keeps for the player. Objects know each other by id and look each other up when
// they need one another (GameObjectManager.h); nobody keeps a pointer across time.
class GameObject : public RefObject {
 public:
    Id getId() const { return id; }
    std::string getStringId() const { return getStringId(id); }
    virtual const char* getObjectTypeString() const;  // the kind's name, such as "GameItem"

    // The cell of a named attribute; null when the object has none of that name.
    virtual BaseValue* get(const char* name) const { return nullptr; }
    float getNumber(const char* name) const { return attributeNumber(get(name)); }  // 0 when there is none
    bool getFlag(const char* name) const { return attributeFlag(get(name)); }

    // 0 when handled, -1 when not.
    virtual int handleMessage(GameMessage* message) { return -1; }

    // Lets go of all other objects, before this one is dropped.
    virtual void onClean() {}

    // Hears an event until unwatched or destroyed; watching the same again replaces the callback. It hears everybody's
    // event of that name, whatever the target: that only says under whom the callback is filed.
    void watchTarget(GameObject* target, base::EventName name, const GameEventCallback& callback) {
        watcher.watchTarget(target, name, callback);
    }
    template <class Payload, class Handler>
    void watchTarget(GameObject* target, Ev<Payload> event, Handler handler) {
        watcher.watchTarget(target, event, hear(event, std::move(handler)));
    }
    // The same for what the target itself raises.
    template <class Payload, class Handler>
    void watchOnly(GameObject* target, Ev<Payload> event, Handler handler) {
        if (!target) return;
        const auto heard = [from = target->getId(), hears = hear(event, std::move(handler))](GameEvent* event) {
            if (event->emitter == from) hears(event);
        };
        watcher.watchTarget(target, event, heard);
    }
    void unwatchTarget(GameObject* target, base::EventName name) { watcher.unwatchTarget(target, name); }
    void unwatchAll() { watcher.clearWatchTargets(); }

    // Without a container an object is silent and can't be listened to; the world gives each new one its own.
    void setEventContainer(std::unique_ptr<GameEventContainer> container) { this->container = std::move(container); }
    Ref<GameEventListener> addEventListener(base::EventName name, const GameEventCallback& callback);
    void emitEvent(base::EventName name, void* data = nullptr, const std::type_info* type = nullptr);

    // An id is the kind (8 bits), the server (16) and a sequence number (40). Its text form, "GameAvatar-3-17",
    // is what peers send; it is empty for kinds without a name, and the empty text is id 0.
    static Id buildGameObjectId(uint8_t kind, uint16_t serverId, uint64_t sequence);
    static uint8_t extractType(Id id) { return id >> 56; }
    static uint16_t extractServerId(Id id) { return id >> 40; }
    static uint64_t extractSequence(Id id) { return id & 0xFF'FFFF'FFFF; }
    static std::string getStringId(Id id);
    static Id getObjectId(const std::string& text);

    // --- Kept for other callers ---
    void removeEventListener(GameEventListener* listener);

 protected:
    explicit GameObject(Id id) : id(id) {}

 private:
    const Id id;
    std::unique_ptr<GameEventContainer> container;
    GameEventWatcher watcher;
};

}  // namespace qd
