/*
 * Keeps the threat, favourite and attacker lists of a fighter as bare ids. WeightedIds does the
 * work for the first two: a map holds weight and arrival, and a sorted vector is rebuilt from it
 * when somebody asks after a change. The managers in front of it decide which objects may enter.
 * Attackers have no weight, so they stay in a plain vector, which is purged of vanished objects
 * while the nearest is sought.
 */
#include "world/fighter/HatredManager.h"

#include <algorithm>

#include "world/GameWorld.h"
#include "world/fighter/GeneralGameObject.h"

namespace qd {

void WeightedIds::add(Id id, int amount) {
    auto [entry, isNew] = entries.try_emplace(id);
    // The arrival is given once and kept while the id stays. Who is removed and comes back queues
    // behind its equals.
    if (isNew) entry->second.arrival = ++arrivals;
    entry->second.value += amount;
    isInOrder = false;
}

void WeightedIds::set(Id id, int value) {
    const auto entry = entries.find(id);
    // Changes known ids only; it never brings one in.
    if (entry == entries.end()) return;
    entry->second.value = value;
    isInOrder = false;
}

int WeightedIds::get(Id id) const {
    const auto entry = entries.find(id);
    return entry == entries.end() ? 0 : entry->second.value;
}

bool WeightedIds::remove(Id id) {
    if (!entries.erase(id)) return false;
    // Taking one out leaves the others in their order, so no new sorting is needed.
    std::erase(order, id);
    return true;
}

void WeightedIds::clear() {
    entries.clear();
    order.clear();
    isInOrder = true;
}

const std::vector<Id>& WeightedIds::ids() const {
    if (isInOrder) return order;
    std::vector<std::pair<Id, Entry>> sorted(entries.begin(), entries.end());
    std::sort(sorted.begin(), sorted.end(), [](const auto& a, const auto& b) {
        if (a.second.value != b.second.value) return a.second.value > b.second.value;
        // Arrivals are unique, so the order is definite. Weights 5, 9, 5 in order of arrival give
        // the second, the first, the third.
        return a.second.arrival < b.second.arrival;
    });
    order.clear();
    for (const auto& [id, entry] : sorted) order.push_back(id);
    isInOrder = true;
    return order;
}

bool HatredManager::addHatred(const GeneralGameObject* object, int amount) {
    if (!object || !object->isActive() || amount == 0 || !object->isJoinHateList()) return false;
    list.add(object->getId(), amount);
    return true;
}

bool HatredManager::addHatredByScale(const GeneralGameObject* object, float scale) {
    // Adds a share of what is there: 40 with a scale of 0.5 becomes 60. A share that truncates to
    // 0 is refused by addHatred. The check comes first because it also catches null.
    return checkInHatred(object) && addHatred(object, int(getHatred(object->getId()) * scale));
}

bool HatredManager::changeHatred(const GeneralGameObject* object, int value) {
    if (!object || !object->isActive() || value == 0) return false;
    list.set(object->getId(), value);
    return true;
}

// Also of who is down: that is when it falls.
bool HatredManager::changeHatredByScale(const GeneralGameObject* object, float scale) {
    if (!checkInHatred(object)) return false;
    // Replaces instead of adding: 40 with a scale of 0.25 becomes 10. A scale of 0 leaves the id
    // in the list with weight 0.
    list.set(object->getId(), int(getHatred(object->getId()) * scale));
    return true;
}

bool HatredManager::checkInHatred(const GeneralGameObject* object) const { return object && list.has(object->getId()); }

bool HatredManager::clearHatred(const GeneralGameObject* object) { return object && list.remove(object->getId()); }

void HatredManager::getHatredList(std::vector<Id>& ids) const {
    // Appends, so what the caller already has in the vector stays in front.
    ids.insert(ids.end(), list.ids().begin(), list.ids().end());
}

bool FavoriteManager::addFavorite(const GeneralGameObject* object, int amount) {
    if (!object || !object->isActive() || amount == 0) return false;
    list.add(object->getId(), amount);
    return true;
}

bool FavoriteManager::cheakInFavorite(const GeneralGameObject* object) const {
    return object && list.has(object->getId());
}

bool FavoriteManager::clearFavorite(const GeneralGameObject* object) { return object && list.remove(object->getId()); }

void FavoriteManager::getFavoriteList(std::vector<Id>& ids) const {
    ids.insert(ids.end(), list.ids().begin(), list.ids().end());
}

bool AttackerManager::addAttacker(const GeneralGameObject* object) {
    if (!object || !object->isActive()) return false;
    // Each id is held once, at the place of its first arrival.
    if (std::find(attackers.begin(), attackers.end(), object->getId()) != attackers.end()) return false;
    attackers.push_back(object->getId());
    return true;
}

bool AttackerManager::clearAttacker(const GeneralGameObject* object) {
    return object && std::erase(attackers, object->getId()) > 0;
}

Id AttackerManager::getAttacker(const GamePosition& position) {
    Id nearest = 0;
    float nearestSquare = 0;
    // One pass does both jobs: the predicate drops ids the world no longer knows and measures the
    // rest.
    std::erase_if(attackers, [&](Id id) {
        const auto* attacker = GameWorld::getInstance()->getGeneralGameObject(id);
        if (!attacker) return true;
        const auto& at = attacker->getGamePosition();
        float dx = at.x - position.x;
        float dz = at.z - position.z;
        float square = dx * dx + dz * dz;
        // An id of 0 stands for none found yet. The comparison is strict, so of two equally near
        // the earlier arrival wins.
        if (!nearest || square < nearestSquare) {
            nearest = id;
            nearestSquare = square;
        }
        return false;
    });
    return nearest;
}

void AttackerManager::getAttackerList(std::vector<Id>& ids) const {
    ids.insert(ids.end(), attackers.begin(), attackers.end());
}

}  // namespace qd
