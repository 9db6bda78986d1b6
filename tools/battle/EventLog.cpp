#include "EventLog.h"

#include <cstdio>
#include <map>
#include <set>
#include <typeindex>

#include "world/avatar/GameAvatar.h"
#include "world/avatar/GameWeapon.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameEffect.h"
#include "world/combat/GameSpell.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {

std::string number(double value) {
    char text[32];
    std::snprintf(text, sizeof text, "%.6g", value);
    return text;
}

std::string name(Id id) {
    const std::string text = GameObject::getStringId(id);
    return text.empty() ? std::to_string(id) : text;
}

// What a line tells of each payload; of any other only that it came.
std::string describe(const std::string& text) { return text; }
std::string describe(const Id& id) { return name(id); }
std::string describe(const int& value) { return number(value); }
std::string describe(const float& value) { return number(value); }
std::string describe(const bool& value) { return number(value); }
std::string describe(const GameObject& it) { return it.getStringId(); }
std::string describe(const BattleAttack& attack) {
    const auto side = [](const GeneralGameObject* fighter) { return fighter ? fighter->getStringId() : "nobody"; };
    return side(attack.getOwner()) + " on " + side(attack.getTarget()) + ", damage " + number(attack.getRealDamage()) +
           (attack.isCritical() ? ", critical" : "") + (attack.isKilled() ? ", killed" : "");
}
std::string describe(const GameAvatar& it) { return it.getStringId() + ", state " + number(it.getAvatarState()); }
std::string describe(const GameMonster& it) { return it.getStringId() + ", state " + number(it.getMonsterState()); }
std::string describe(const GamePartner& it) { return it.getStringId() + ", state " + number(it.getPartnerState()); }
std::string describe(const GameWeapon& it) { return it.getStringId() + ", state " + number(it.getState()); }
std::string describe(const HpChanged& hp) { return name(hp.gId) + " " + number(hp.hpChanged); }
std::string describe(const IdAmount& data) { return name(data.id) + " " + number(data.amount); }
std::string describe(const IdInt& data) { return name(data.id) + " " + number(data.value); }
std::string describe(const IdFlag& data) { return name(data.id) + (data.on ? " on" : " off"); }
std::string describe(const MonsterMade& made) { return name(made.monsterId) + ", event " + number(made.eventId); }
std::string describe(const SectionRef& section) { return number(section.sceneId) + "/" + number(section.sectionId); }
std::string describe(const TriggerRef& trigger) { return number(trigger.triggerId); }
std::string describe(const BulletEnd& end) { return name(end.gId) + " at " + name(end.hitMonsterId); }
std::string describe(const DropAt& drop) { return name(drop.id); }
std::string describe(const Casting& casting) { return name(casting.spellId) + " on " + name(casting.targetId); }
std::string describe(const WeaponStep& step) { return "phase " + number(step.phase) + ", " + number(step.result); }

using Tellers = std::map<std::type_index, std::string (*)(const void*)>;

template <class... Payload>
Tellers tellersOf() {
    return {{typeid(Payload*), [](const void* data) { return describe(*static_cast<const Payload*>(data)); }}...};
}

// These come in every frame.
bool isTooFrequent(const std::string& event) {
    static const std::set<std::string> names = {ev::BulletPosChanged.name,
                                                ev::LocalHeartbeat.name,
                                                ev::SpellThrowObjectPosChanged.name,
                                                ev::UpdateOrientation.name,
                                                ev::getCurrentScreenRect.name,
                                                ev::UpdateAvatarForPartnerFollowPosition.name,
                                                ev::weaponReloading.name,
                                                ev::UpdateGeneralGameObjectPosition.name};
    return names.contains(event);
}

}  // namespace

EventLog::EventLog(const Write& write) {
    const auto tellers =
        tellersOf<std::string, Id, int, float, bool, BattleAttack, GameAvatar, GameMonster, GamePartner, GameWeapon,
                  GameEffect, GameInstance, GameSpell, GeneralGameObject, HpChanged, IdAmount, IdInt, IdFlag,
                  MonsterMade, SectionRef, TriggerRef, BulletEnd, DropAt, Casting, WeaponStep>();
    base::Events::get().watch([write, tellers](const base::Event& event) {
        if (isTooFrequent(event.getName())) return;
        const auto teller = event.getData() && event.getType() ? tellers.find(*event.getType()) : tellers.end();
        write(event.getName().c_str(), teller == tellers.end() ? "" : teller->second(event.getData()));
    });
}

EventLog::~EventLog() { base::Events::get().watch({}); }

}  // namespace qd
