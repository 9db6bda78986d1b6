#pragma once

#include <map>
#include <string>
#include <vector>

#include "world/types.h"

namespace engine {
struct Node;
}
namespace qd {
class GameAvatar;
class GameMonster;
class GameScene;
}  // namespace qd

// Plays a battle through the keys and buttons, like one kind of player. Each walks on once the way is clear.
class ScriptedPlayer {
 public:
    // "idle" does nothing while there are enemies, "rooted" shoots from where she stands, "decent" lines up, keeps her
    // distance, leaves the ground where a blow will land, goes where it is safe, plants lamp posts, and uses skills.
    // "auto" or nothing: the game fights by itself.
    explicit ScriptedPlayer(const std::string& name);
    ~ScriptedPlayer() { letGo(); }
    static bool isKnown(const std::string& name) { return kinds.contains(name); }
    bool isAutomatic() const { return kind == automatic; }
    void frame(float seconds);

 private:
    enum Kind { automatic, idle, rooted, decent };
    static const std::map<std::string, Kind> kinds;
    struct Danger {
        qd::Id from = 0;
        qd::GamePosition at;
        float reachX = 0, reachZ = 0;
        float age = 0;
    };

    // What the ground shows: a place that will be struck, or the only one that won't.
    struct Mark {
        const void* picture;
        qd::GamePosition at;
        float reachX = 0, reachZ = 0;
        bool isSafe = false;
        float age = 0;
        bool holds(float x, float z) const;
    };

    void hold(int key, bool down);
    void steer(float x, float z);
    void letGo();
    void walkOn(const qd::GameAvatar&, const qd::GameScene&);
    void fight(qd::GameAvatar&, qd::GameScene&, const std::vector<qd::GameMonster*>& enemies);
    void aim(const std::vector<qd::GameMonster*>& enemies);
    void runInto(const qd::GameAvatar&, qd::GameScene&);
    void watchForBlows(const qd::GameAvatar&, const std::vector<qd::GameMonster*>& enemies, float seconds);
    void readGround(float seconds);
    void readMarks(const engine::Node& parent, std::vector<Mark>& found);
    bool stepAside(const qd::GameAvatar&, const qd::GameScene&);
    void useSkills(qd::GameAvatar&, size_t enemies);

    Kind kind;
    std::vector<Danger> dangers;
    std::vector<Mark> marks;
    bool isLampOffered = false;
    float untilTurn = 0;
    float untilSkill = 0;
    float elapsed = 0;
};
