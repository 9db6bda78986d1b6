#pragma once

#include <map>
#include <optional>
#include <set>

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Enemy/Enemy.h"
#include "Classes/Scene/Battle/BattleFieldScene.h"
#include "app/workshop/ManualFrames.h"
#include "app/workshop/PracticeBattle.h"

void leaveNoLoot(uint32_t stage);  // from now on its creatures drop nothing

// The real scene on an empty street, where one move after another can be tried out. The team has three dummies before
// it that neither move nor strike back; a monster has the hero, who doesn't either.
class TestStreet {
 public:
    enum class Side { hero, partner, monster };
    struct Move {
        Side side;
        uint32_t owner;
        uint32_t spell;
        float distance = 0;  // of a monster from the hero
    };
    // Its caster hurts, holds and marks (with an effect) its enemies; it heals and strengthens itself and its friends.
    enum Deed { hurts = 1, holds = 2, marks = 4, heals = 8, strengthens = 16, summons = 32, moves = 64, dies = 128 };

    explicit TestStreet(ManualFrames& clock) : clock(clock) {}  // the game must be launched before the first meeting

    bool meet(qd::Lineup team);
    bool face(uint32_t monster, float distance);  // it stands until it is provoked; in the last one's battle, if any
    void leave();

    bool prepare(const Move&);     // by meeting or facing
    bool provoke(uint32_t spell);  // as its caster would come to it; false when it doesn't

    bool within(float seconds, const std::function<bool()>& done);  // false when it hasn't come true in time
    void pass(float seconds);

    void slay(qd::GameMonster&);
    void slayHelpers();
    bool isCasterAtEase() const;  // or gone
    bool isQuiet() const;         // nothing of the move is on the field, and nobody is held or hidden
    int deeds() const;

    static BattleFieldScene& scene() { return *BattleFieldScene::getRuningInstance(); }
    static qd::GameAvatar& hero() { return *scene().getGameAvatar(); }
    static Avatar& heroView() { return *scene().views().avatarView(); }
    AnimationObject* casterView() const;
    Enemy* foeView() const { return foe ? scene().views().getEnemy(foe->getId()) : nullptr; }

    std::vector<qd::Ref<qd::GameMonster>> dummies;  // the nearest first
    qd::Ref<qd::GameMonster> foe;
    qd::Ref<qd::GeneralGameObject> caster;
    std::map<Deed, std::set<std::string>> doneTo;  // the names of those it was done to
    Fn<> eachFrame = [] {};

 private:
    struct Watched {
        qd::Ref<qd::GeneralGameObject> fighter;
        std::string name;
        size_t effects;
        float health;
        qd::GamePosition place;
    };

    bool enter(qd::Lineup team);
    void sweep();
    void beginWatch();
    void watch();
    void holdBack();
    qd::GamePartner* partner() const;

    ManualFrames& clock;
    std::optional<PracticeBattle> battle;
    base::Listeners ears;
    std::vector<Watched> watched;
    qd::GameSpell* wanted = nullptr;  // of the partner
    size_t quietNodes = 0;            // without a foe
};
