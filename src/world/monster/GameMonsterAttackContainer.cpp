#include "world/monster/GameMonsterAttackContainer.h"

#include <algorithm>

#include "core/random.h"

namespace qd {

void GameMonsterAttackContainer::add(Lists& lists, const std::string& kind, Id id) {
    if (id) lists[kind].push_back(id);
}

bool GameMonsterAttackContainer::remove(Lists& lists, const std::string& kind, Id id) {
    auto& list = lists[kind];
    const auto found = std::find(list.begin(), list.end(), id);
    if (found == list.end()) return false;
    list.erase(found);
    return true;
}

void GameMonsterAttackContainer::addAttacker(const std::string& kind, Id id) { add(attackers, kind, id); }
void GameMonsterAttackContainer::addRoamer(const std::string& kind, Id id) { add(roamers, kind, id); }
bool GameMonsterAttackContainer::removeAttacker(const std::string& kind, Id id) { return remove(attackers, kind, id); }
bool GameMonsterAttackContainer::removeRoamer(const std::string& kind, Id id) { return remove(roamers, kind, id); }

bool GameMonsterAttackContainer::isAttackerFull(const std::string& kind, int limit) const {
    const auto found = attackers.find(kind);
    if (found == attackers.end() || found->second.empty()) return false;
    return static_cast<int>(found->second.size()) >= limit;
}

Id GameMonsterAttackContainer::getRoamer(const std::string& kind) const {
    const auto found = roamers.find(kind);
    if (found == roamers.end() || found->second.empty()) return 0;
    return found->second[random_between(0, static_cast<int>(found->second.size()) - 1)];
}

AttackRole GameMonsterAttackContainer::addListFactor(const std::string& kind, Id id, int limit) {
    if (isAttackerFull(kind, limit)) {
        addRoamer(kind, id);
        return ROLE_ROAMER;
    }
    addAttacker(kind, id);
    return ROLE_ATTACKER;
}

Id GameMonsterAttackContainer::removeFromList(const std::string& kind, Id id, int limit) {
    if (!removeAttacker(kind, id)) removeRoamer(kind, id);
    if (isAttackerFull(kind, limit)) return 0;
    const Id promoted = getRoamer(kind);
    if (promoted && removeRoamer(kind, promoted)) addAttacker(kind, promoted);
    return promoted;
}

void GameMonsterAttackContainer::forget(const std::string& kind, const std::function<bool(Id)>& isGone) {
    std::erase_if(attackers[kind], isGone);
    std::erase_if(roamers[kind], isGone);
}

void GameMonsterAttackContainer::clearList() {
    roamers.clear();
    attackers.clear();
}

}  // namespace qd
