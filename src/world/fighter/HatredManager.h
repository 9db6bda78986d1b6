// Whom a fighter fights, prefers and is attacked by: lists of object ids. An id may outlive
// its object, so readers look it up in the world and skip what is gone.
#pragma once

#include <unordered_map>
#include <vector>

#include "core/RefObject.h"
#include "world/types.h"

namespace qd {

class GeneralGameObject;

// Ids with a weight, heaviest first; of equal weights the earlier arrival goes first.
class WeightedIds {
 public:
    void add(Id id, int amount);
    void set(Id id, int value);
    int get(Id id) const;
    bool has(Id id) const { return entries.count(id) != 0; }
    bool remove(Id id);
    void clear();
    size_t size() const { return entries.size(); }
    const std::vector<Id>& ids() const;  // valid until the next change

 private:
    struct Entry {
        int value = 0;
        uint64_t arrival = 0;
    };

    std::unordered_map<Id, Entry> entries;
    uint64_t arrivals = 0;
    mutable std::vector<Id> order;  // made when it is asked for: a fight changes weights all the time
    mutable bool isInOrder = true;
};

// The threat list of one fighter, or of a group of monsters that share their anger.
class HatredManager : public RefObject {
 public:
    static Ref<HatredManager> create() { return Ref<HatredManager>::adopt(new HatredManager); }

    // False for an inactive object, one that joins no threat list, or an amount of 0.
    bool addHatred(const GeneralGameObject* object, int amount);
    bool addHatredByScale(const GeneralGameObject* object, float scale);
    bool changeHatred(const GeneralGameObject* object, int value);
    bool changeHatredByScale(const GeneralGameObject* object, float scale);
    int getHatred(Id id) const { return list.get(id); }
    bool checkInHatred(const GeneralGameObject* object) const;
    bool clearHatred(const GeneralGameObject* object);
    bool clearHatredWithGid(Id id) { return list.remove(id); }
    void clearHatreds() { list.clear(); }
    const std::vector<Id>& ids() const { return list.ids(); }
    size_t size() const { return list.size(); }

    // --- Kept for other callers ---
    void getHatredList(std::vector<Id>& ids) const;

 private:
    WeightedIds list;
};

// Whom a fighter likes to aim at, threat apart.
class FavoriteManager : public RefObject {
 public:
    static Ref<FavoriteManager> create() { return Ref<FavoriteManager>::adopt(new FavoriteManager); }

    bool addFavorite(const GeneralGameObject* object, int amount);
    int getFavorite(Id id) const { return list.get(id); }
    bool clearFavorite(const GeneralGameObject* object);
    void clearFavorites() { list.clear(); }

    // --- Kept for other callers ---
    bool cheakInFavorite(const GeneralGameObject* object) const;
    void getFavoriteList(std::vector<Id>& ids) const;

 private:
    WeightedIds list;
};

// Who is attacking a fighter right now, in the order of arrival.
class AttackerManager : public RefObject {
 public:
    static Ref<AttackerManager> create() { return Ref<AttackerManager>::adopt(new AttackerManager); }

    bool addAttacker(const GeneralGameObject* object);
    bool clearAttacker(const GeneralGameObject* object);
    void clearAttackers() { attackers.clear(); }
    // The attacker that stands nearest, 0 when there is none left; forgets those that are gone.
    Id getAttacker(const GamePosition& position);
    void getAttackerList(std::vector<Id>& ids) const;

 private:
    std::vector<Id> attackers;
};

}  // namespace qd
