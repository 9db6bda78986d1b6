#include "world/strategies.h"

#include <set>

#include "world/events.h"
#include "world/fighter/GeneralGameObject.h"
#include "world/instance/GameInstance.h"

namespace qd {

void reportUnknownStrategy(const std::string& name, const char* family, uint32_t record) {
    static std::set<std::pair<std::string, uint32_t>> reported;
    if (reported.emplace(family, record).second)
        ErrorLog("%s %u: no rule is named \"%s\"", family, record, name.c_str());
}

void InstanceLogic::onWinHandle(GameInstance* instance) const { emit(*instance, ev::onWinHandleEvent, *instance); }

void InstanceLogic::onFailHandle(GameInstance* instance) const { emit(*instance, ev::onFailHandleEvent, *instance); }

bool SpellLogic::canCastTo(const GeneralGameObject* target, const GameSpell*) const {
    return target && target->isActive();
}

bool EffectLogic::canCastTo(const GeneralGameObject* host, const GameEffect*) const { return host && host->isActive(); }

}  // namespace qd
