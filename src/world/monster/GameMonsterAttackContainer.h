// The places round a fighter for those who attack it. Each kind of monster has its own; who
// finds none free roams until one is.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/RefObject.h"
#include "world/types.h"

namespace qd {

enum AttackRole { ROLE_NONE, ROLE_FREE, ROLE_ROAMER, ROLE_ATTACKER };  // ROLE_FREE takes no places

class GameMonsterAttackContainer : public RefObject {
 public:
    void addAttacker(const std::string& kind, Id id);
    void addRoamer(const std::string& kind, Id id);
    bool removeAttacker(const std::string& kind, Id id);
    bool removeRoamer(const std::string& kind, Id id);
    bool isAttackerFull(const std::string& kind, int limit) const;
    Id getRoamer(const std::string& kind) const;
    AttackRole addListFactor(const std::string& kind, Id id, int limit);
    // Frees a place; the roamer that got one, or 0.
    Id removeFromList(const std::string& kind, Id id, int limit);
    // Takes back the places of those for whom `isGone` holds, without giving them away.
    void forget(const std::string& kind, const std::function<bool(Id)>& isGone);
    void clearList();

 private:
    using Lists = std::map<std::string, std::vector<Id>>;
    static void add(Lists& lists, const std::string& kind, Id id);
    static bool remove(Lists& lists, const std::string& kind, Id id);

    Lists roamers;
    Lists attackers;
};

}  // namespace qd
