/*
 * Keeps three lists of object ids: hatred and favorites, each ordered by a weight, and attackers
 * in order of arrival, from which the nearest can be asked. The two weighted lists share
 * WeightedIds, which holds the weights by id and the order in a separate list; both must name the
 * same ids, and a change of weight sorts again. Since the lists hold ids and not objects, an id
 * can outlast its object; getAttacker looks its ids up and drops those that are gone.
 */
#include "world/HatredManager.h"

#include <algorithm>

#include "world/GameWorld.h"
#include "world/GeneralGameObject.h"

namespace qd {

void WeightedIds::add(Id id, int amount) {
    auto [entry, isNew] = values.try_emplace(id, 0);
    entry->second += amount;
    if (isNew) order.push_back(id);
    sort();
}

// An id that is not in the list stays out, so setting a weight can't bring in a new object.
void WeightedIds::set(Id id, int value) {
    auto entry = values.find(id);
    if (entry == values.end()) return;
    entry->second = value;
    sort();
}

int WeightedIds::get(Id id) const {
    auto entry = values.find(id);
    return entry == values.end() ? 0 : entry->second;
}

bool WeightedIds::remove(Id id) {
    if (!values.erase(id)) return false;
    std::erase(order, id);
    return true;
}

void WeightedIds::clear() {
    values.clear();
    order.clear();
}

void WeightedIds::sort() {
    // Heaviest first. The stable sort leaves equal weights in the order they had, so a new id goes
    // behind its equals.
    std::stable_sort(order.begin(), order.end(), [this](Id a, Id b) { return get(a) > get(b); });
}

bool HatredManager::addHatred(const GeneralGameObject* object, int amount) {
    if (!object || !object->isActive() || amount == 0 || !object->isJoinHateList()) return false;
    list.add(object->getId(), amount);
    return true;
}

// Adds a share of the present hatred on top of it: 100 with scale 0.5 becomes 150. The share is
// cut to a whole number, and addHatred refuses a share of 0, as 1 with scale 0.5 gives.
bool HatredManager::addHatredByScale(const GeneralGameObject* object, float scale) {
    return checkInHatred(object) && addHatred(object, int(getHatred(object->getId()) * scale));
}

bool HatredManager::changeHatred(const GeneralGameObject* object, int value) {
    if (!object || !object->isActive() || value == 0) return false;
    list.set(object->getId(), value);
    return true;
}

// Puts the scaled value in place of the old one: 100 with scale 0.5 becomes 50. A result cut to 0
// is refused, and the old weight stays.
bool HatredManager::changeHatredByScale(const GeneralGameObject* object, float scale) {
    return checkInHatred(object) && changeHatred(object, int(getHatred(object->getId()) * scale));
}

bool HatredManager::checkInHatred(const GeneralGameObject* object) const { return object && list.has(object->getId()); }

bool HatredManager::clearHatred(const GeneralGameObject* object) { return object && list.remove(object->getId()); }

void HatredManager::getHatredList(std::vector<Id>& ids) const {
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
    if (std::find(attackers.begin(), attackers.end(), object->getId()) != attackers.end()) return false;
    attackers.push_back(object->getId());
    return true;
}

bool AttackerManager::clearAttacker(const GeneralGameObject* object) {
    return object && std::erase(attackers, object->getId()) > 0;
}

// One walk both drops the ids without an object and finds the nearest of the rest. Distances stay
// squared and leave out height: from the origin, an attacker at x 3, z 4 gives 25 and wins over
// one at x 6, z 0 with 36. The answer is 0 when nobody is left.
Id AttackerManager::getAttacker(const GamePosition& position) {
    Id nearest = 0;
    float nearestSquare = 0;
    std::erase_if(attackers, [&](Id id) {
        const auto* attacker = GameWorld::getInstance()->getGeneralGameObject(id);
        if (!attacker) return true;
        const auto& at = attacker->getGamePosition();
        float dx = at.x - position.x, dz = at.z - position.z;
        float square = dx * dx + dz * dz;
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
