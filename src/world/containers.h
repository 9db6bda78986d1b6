// The named containers of battle objects. They are templates only so that a header can
// hold one without knowing its members' class; everyone uses the names at the end.
#pragma once

#include <algorithm>

#include "world/IdContainer.h"

namespace qd {

// A declaration is enough for the aliases at the end. The bodies that call members of T, such as
// getTmplId, are compiled when they are used, so the code that calls them needs the full class.
class GameAvatar;
class GameBullet;
class GameEffect;
class GameMonster;
class GamePartner;
class GameScene;
class GameSpell;
class GameSpellThrowObject;

template <class T>
class AvatarContainer {
    IdContainer<T> all;

 public:
    // The result of add is passed on as it is, so the caller has to look at it to learn whether
    // the object went in.
    bool addGameAvatar(T* object) { return all.add(object); }
    bool removeGameAvatar(Id id) { return all.remove(id); }
    T* getGameAvatar(Id id) const { return all.get(id); }
    std::vector<Ref<T>> getGameAvatarList() const { return all.list(); }
    // keep is called with a T* and answers whether that object belongs in the result, as the
    // partner lists below do with their lambdas.
    std::vector<Ref<T>> getGameAvatarList(auto keep) const { return all.list(keep); }
    void forEachGameAvatar(auto each) const { all.forEach(each); }
    void clearGameAvatars() { all.clear(); }
};

template <class T>
class PartnerContainer {
    IdContainer<T> all;

 public:
    bool addGamePartner(T* object) { return all.add(object); }
    bool removeGamePartner(Id id) { return all.remove(id); }
    T* getGamePartner(Id id) const { return all.get(id); }
    std::vector<Ref<T>> getGamePartnerList() const { return all.list(); }
    std::vector<Ref<T>> getGamePartnerList(auto keep) const { return all.list(keep); }
    void forEachGamePartner(auto each) const { all.forEach(each); }
    void clearGamePartners() { all.clear(); }

    // Searches by template id, not by the object id that getGamePartner takes. Several partners
    // could share a template id, and the caller still gets a single one, or null when none
    // matches.
    T* findGamePartner(uint32_t tmplId) const {
        return all.find([&](T* partner) { return partner->getTmplId() == tmplId; });
    }
    // The search starts from 0, so an empty container gives 0, and levels 3, 7 and 5 give 7. A
    // caller can't tell an empty container from one whose partners are all at level 0.
    int getMaxLevelGamePartner() const {
        int highest = 0;
        all.forEach([&](T* partner) { highest = std::max(highest, partner->getLevel()); });
        return highest;
    }
    // The match is exact, and the vector is built anew on each call, so a partner that changes
    // state later stays in a list already handed out.
    std::vector<Ref<T>> getGamePartnerListByBattleState(int state) const {
        return all.list([&](T* partner) { return partner->getPartnerBattleState() == state; });
    }
    // Attackers are the partners in battle state 1 and assistants those in state 2. Code that sets
    // the state has to use the same two numbers.
    std::vector<Ref<T>> getAttackListGamePartner() const { return getGamePartnerListByBattleState(1); }
    std::vector<Ref<T>> getAssistListGamePartner() const { return getGamePartnerListByBattleState(2); }
    // Takes every state but 0, so it covers the attack and assist lists together. A partner in
    // state 3 would appear here and in neither of those two.
    std::vector<Ref<T>> getBattleGamePartner() const {
        return all.list([](T* partner) { return partner->getPartnerBattleState() != 0; });
    }
};

template <class T>
class MonsterContainer {
    IdContainer<T> all;

 public:
    bool addGameMonster(T* object) { return all.add(object); }
    bool removeGameMonster(Id id) { return all.remove(id); }
    T* getGameMonster(Id id) const { return all.get(id); }
    std::vector<Ref<T>> getGameMonsterList() const { return all.list(); }
    std::vector<Ref<T>> getGameMonsterList(auto keep) const { return all.list(keep); }
    void forEachGameMonster(auto each) const { all.forEach(each); }
    void clearGameMonsters() { all.clear(); }
};

template <class T>
class BulletContainer {
    // Bullets and thrown objects pass true as the second argument of IdContainer, while the other
    // containers here leave it at its default. The two kinds of container are therefore different
    // types, even for the same T.
    IdContainer<T, true> all;

 public:
    bool addGameBullet(T* object) { return all.add(object); }
    bool removeGameBullet(Id id) { return all.remove(id); }
    T* getGameBullet(Id id) const { return all.get(id); }
    std::vector<Ref<T>> getGameBulletList() const { return all.list(); }
    std::vector<Ref<T>> getGameBulletList(auto keep) const { return all.list(keep); }
    void forEachGameBullet(auto each) const { all.forEach(each); }
    void clearGameBulletContainer() { all.clear(); }
};

template <class T>
class SpellThrowObjectContainer {
    IdContainer<T, true> all;

 public:
    bool addGameSpellThrowObject(T* object) { return all.add(object); }
    bool removeGameSpellThrowObject(Id id) { return all.remove(id); }
    T* getGameSpellThrowObject(Id id) const { return all.get(id); }
    std::vector<Ref<T>> getGameSpellThrowObjectList() const { return all.list(); }
    std::vector<Ref<T>> getGameSpellThrowObjectList(auto keep) const { return all.list(keep); }
    void forEachGameSpellThrowObject(auto each) const { all.forEach(each); }
    void clearGameSpellThrowObjectContainer() { all.clear(); }
};

template <class T>
class SceneContainer {
    IdContainer<T> all;

 public:
    bool addGameScene(T* object) { return all.add(object); }
    bool removeGameScene(Id id) { return all.remove(id); }
    T* getGameScene(Id id) const { return all.get(id); }
    std::vector<Ref<T>> getGameSceneList() const { return all.list(); }
    std::vector<Ref<T>> getGameSceneList(auto keep) const { return all.list(keep); }
    void forEachGameScene(auto each) const { all.forEach(each); }
    void clearGameScenes() { all.clear(); }
};

template <class T>
class SpellContainer {
    IdContainer<T> all;

 public:
    bool addGameSpell(T* object) { return all.add(object); }
    bool removeGameSpell(Id id) { return all.remove(id); }
    T* getGameSpell(Id id) const { return all.get(id); }
    std::vector<Ref<T>> getGameSpellList() const { return all.list(); }
    std::vector<Ref<T>> getGameSpellList(auto keep) const { return all.list(keep); }
    void forEachGameSpell(auto each) const { all.forEach(each); }
    void clearGameSpells() { all.clear(); }

    // Adds first and sets level and index only on success, so a refused spell keeps the values it
    // had. During the add itself the spell still carries its old level and index.
    bool addGameSpell(T* spell, int level, int index) {
        if (!addGameSpell(spell)) return false;
        spell->setSpellLevel(level);
        spell->index = index;
        return true;
    }
    T* findGameSpell(uint32_t tmplId) const {
        return all.find([&](T* spell) { return spell->getTmplId() == tmplId; });
    }
    // The index is the one given on adding, not a position in the container. Nothing here keeps
    // two spells from having the same index, and then just one of them is returned.
    T* getGameSpellByIndex(int index) const {
        return all.find([&](T* spell) { return spell->index == index; });
    }
    // True when a spell is ready that everyone may use.
    bool checkGameSpellCooldown() const {
        // Both conditions must hold for the same spell. One spell that is ready but not public,
        // next to a public one that is not ready, gives false, and so does an empty container.
        return all.find([](T* spell) { return spell->isCoolDown() && spell->isPublic(); }) != nullptr;
    }
    // A strict less-than, as std::sort requires: two spells with the same index count as equal,
    // and using <= would break the sort. Both pointers are read at once, so neither may be null.
    static bool sortGameSpell(const T* a, const T* b) { return a->index < b->index; }
};

template <class T>
class EffectContainer {
    IdContainer<T> all;

 public:
    bool addGameEffect(T* object) { return all.add(object); }
    bool removeGameEffect(Id id) { return all.remove(id); }
    T* getGameEffect(Id id) const { return all.get(id); }
    std::vector<Ref<T>> getGameEffectList() const { return all.list(); }
    std::vector<Ref<T>> getGameEffectList(auto keep) const { return all.list(keep); }
    void forEachGameEffect(auto each) const { all.forEach(each); }
    void clearGameEffects() { all.clear(); }

    // Lets every effect apply its changes again, after the attributes were reset.
    void updateEffects() {
        // Walks the vector returned by list, not the container itself. If updateTarget adds or
        // removes effects, the loop goes on undisturbed: an effect added meanwhile is not visited,
        // and one removed meanwhile still gets its turn.
        for (const auto& effect : all.list()) effect->updateTarget();
    }
};

using GameAvatarContainer = AvatarContainer<GameAvatar>;
using GamePartnerContainer = PartnerContainer<GamePartner>;
using GameMonsterContainer = MonsterContainer<GameMonster>;
using GameBulletContainer = BulletContainer<GameBullet>;
using GameSpellThrowObjectContainer = SpellThrowObjectContainer<GameSpellThrowObject>;
using GameSceneContainer = SceneContainer<GameScene>;
using GameSpellContainer = SpellContainer<GameSpell>;
using GameEffectContainer = EffectContainer<GameEffect>;

}  // namespace qd
