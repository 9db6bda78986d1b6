// The named containers of battle objects. They are templates only so that a header can
// hold one without knowing its members' class; everyone uses the names at the end.
#pragma once

#include <algorithm>

#include "world/IdContainer.h"

namespace qd {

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
    IdContainer<T> all_;

 public:
    bool addGameAvatar(T* object) { return all_.add(object); }
    bool removeGameAvatar(Id id) { return all_.remove(id); }
    T* getGameAvatar(Id id) const { return all_.get(id); }
    std::vector<Ref<T>> getGameAvatarList() const { return all_.list(); }
    template <class Keep>
    std::vector<Ref<T>> getGameAvatarList(Keep keep) const {
        return all_.list(keep);
    }
    template <class Each>
    void forEachGameAvatar(Each each) const {
        all_.forEach(each);
    }
    void clearGameAvatars() { all_.clear(); }
};

template <class T>
class PartnerContainer {
    IdContainer<T> all_;

 public:
    bool addGamePartner(T* object) { return all_.add(object); }
    bool removeGamePartner(Id id) { return all_.remove(id); }
    T* getGamePartner(Id id) const { return all_.get(id); }
    std::vector<Ref<T>> getGamePartnerList() const { return all_.list(); }
    template <class Keep>
    std::vector<Ref<T>> getGamePartnerList(Keep keep) const {
        return all_.list(keep);
    }
    template <class Each>
    void forEachGamePartner(Each each) const {
        all_.forEach(each);
    }
    void clearGamePartners() { all_.clear(); }

    T* findGamePartner(uint32_t tmplId) const {
        return all_.find([&](T* partner) { return partner->getTmplId() == tmplId; });
    }
    int getMaxLevelGamePartner() const {
        int highest = 0;
        all_.forEach([&](T* partner) { highest = std::max(highest, partner->getLevel()); });
        return highest;
    }
    std::vector<Ref<T>> getGamePartnerListByBattleState(int state) const {
        return all_.list([&](T* partner) { return partner->getPartnerBattleState() == state; });
    }
    std::vector<Ref<T>> getAttackListGamePartner() const { return getGamePartnerListByBattleState(1); }
    std::vector<Ref<T>> getAssistListGamePartner() const { return getGamePartnerListByBattleState(2); }
    std::vector<Ref<T>> getBattleGamePartner() const {
        return all_.list([](T* partner) { return partner->getPartnerBattleState() != 0; });
    }
};

template <class T>
class MonsterContainer {
    IdContainer<T> all_;

 public:
    bool addGameMonster(T* object) { return all_.add(object); }
    bool removeGameMonster(Id id) { return all_.remove(id); }
    T* getGameMonster(Id id) const { return all_.get(id); }
    std::vector<Ref<T>> getGameMonsterList() const { return all_.list(); }
    template <class Keep>
    std::vector<Ref<T>> getGameMonsterList(Keep keep) const {
        return all_.list(keep);
    }
    template <class Each>
    void forEachGameMonster(Each each) const {
        all_.forEach(each);
    }
    void clearGameMonsters() { all_.clear(); }
};

template <class T>
class BulletContainer {
    IdContainer<T, true> all_;

 public:
    bool addGameBullet(T* object) { return all_.add(object); }
    bool removeGameBullet(Id id) { return all_.remove(id); }
    T* getGameBullet(Id id) const { return all_.get(id); }
    std::vector<Ref<T>> getGameBulletList() const { return all_.list(); }
    template <class Keep>
    std::vector<Ref<T>> getGameBulletList(Keep keep) const {
        return all_.list(keep);
    }
    template <class Each>
    void forEachGameBullet(Each each) const {
        all_.forEach(each);
    }
    void clearGameBulletContainer() { all_.clear(); }
};

template <class T>
class SpellThrowObjectContainer {
    IdContainer<T, true> all_;

 public:
    bool addGameSpellThrowObject(T* object) { return all_.add(object); }
    bool removeGameSpellThrowObject(Id id) { return all_.remove(id); }
    T* getGameSpellThrowObject(Id id) const { return all_.get(id); }
    std::vector<Ref<T>> getGameSpellThrowObjectList() const { return all_.list(); }
    template <class Keep>
    std::vector<Ref<T>> getGameSpellThrowObjectList(Keep keep) const {
        return all_.list(keep);
    }
    template <class Each>
    void forEachGameSpellThrowObject(Each each) const {
        all_.forEach(each);
    }
    void clearGameSpellThrowObjectContainer() { all_.clear(); }
};

template <class T>
class SceneContainer {
    IdContainer<T> all_;

 public:
    bool addGameScene(T* object) { return all_.add(object); }
    bool removeGameScene(Id id) { return all_.remove(id); }
    T* getGameScene(Id id) const { return all_.get(id); }
    std::vector<Ref<T>> getGameSceneList() const { return all_.list(); }
    template <class Keep>
    std::vector<Ref<T>> getGameSceneList(Keep keep) const {
        return all_.list(keep);
    }
    template <class Each>
    void forEachGameScene(Each each) const {
        all_.forEach(each);
    }
    void clearGameScenes() { all_.clear(); }
};

template <class T>
class SpellContainer {
    IdContainer<T> all_;

 public:
    bool addGameSpell(T* object) { return all_.add(object); }
    bool removeGameSpell(Id id) { return all_.remove(id); }
    T* getGameSpell(Id id) const { return all_.get(id); }
    std::vector<Ref<T>> getGameSpellList() const { return all_.list(); }
    template <class Keep>
    std::vector<Ref<T>> getGameSpellList(Keep keep) const {
        return all_.list(keep);
    }
    template <class Each>
    void forEachGameSpell(Each each) const {
        all_.forEach(each);
    }
    void clearGameSpells() { all_.clear(); }

    bool addGameSpell(T* spell, int level, int index) {
        if (!addGameSpell(spell)) return false;
        spell->setSpellLevel(level);
        spell->index = index;
        return true;
    }
    T* findGameSpell(uint32_t tmplId) const {
        return all_.find([&](T* spell) { return spell->getTmplId() == tmplId; });
    }
    T* getGameSpellByIndex(int index) const {
        return all_.find([&](T* spell) { return spell->index == index; });
    }
    // True when a spell is ready that everyone may use.
    bool checkGameSpellCooldown() const {
        return all_.find([](T* spell) { return spell->isCoolDown() && spell->isPublic(); }) != nullptr;
    }
    static bool sortGameSpell(const T* a, const T* b) { return a->index < b->index; }
};

template <class T>
class EffectContainer {
    IdContainer<T> all_;

 public:
    bool addGameEffect(T* object) { return all_.add(object); }
    bool removeGameEffect(Id id) { return all_.remove(id); }
    T* getGameEffect(Id id) const { return all_.get(id); }
    std::vector<Ref<T>> getGameEffectList() const { return all_.list(); }
    template <class Keep>
    std::vector<Ref<T>> getGameEffectList(Keep keep) const {
        return all_.list(keep);
    }
    template <class Each>
    void forEachGameEffect(Each each) const {
        all_.forEach(each);
    }
    void clearGameEffects() { all_.clear(); }

    // Lets every effect apply its changes again, after the attributes were reset.
    void updateEffects() {
        for (const auto& effect : all_.list()) effect->updateTarget();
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
