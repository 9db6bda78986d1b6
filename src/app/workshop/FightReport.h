#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "app/workshop/BattleWatch.h"
#include "base/event.h"
#include "world/types.h"

namespace qd {
class BattleAttack;
class GameScene;
}  // namespace qd

// What the fights of a stage depended on: who dealt the damage, how many shots creatures took, what hit the hero, and
// how they stood, also under the controls. It hears all battles while it lives.
class FightReport {
 public:
    FightReport();
    void frame(float seconds);  // looks at the field
    void add(const BattleWatch::Outcome&);
    void print(int stage, const std::string& player) const;  // one line

 private:
    struct Hits {
        double damage = 0;
        int count = 0;
    };
    struct Kind {
        Hits shots;
        double health = 0;  // of those that were hit
        int hits = 0;
    };

    struct Boss {
        double seconds = 0;  // on the field
        double lost = 0;     // shares of its health
    };

    struct Move {
        float worst = 0;  // a share of the hero's health
        int blows = 0;
    };

    void hearWound(qd::BattleAttack&);
    void printMoves() const;
    void watchControls(const qd::GameScene&, float seconds);

    std::map<std::string, Hits> dealt;  // by who
    std::map<std::string, Kind> kinds;  // of creatures
    std::map<std::string, Boss> bosses;
    std::map<std::string, Move> bossMoves;             // that hit the hero
    std::vector<std::map<std::string, int>> casts{1};  // of bosses, by move; a map for each run
    std::vector<float> shots;  // on the commonest creature; neither critical nor in a run of hits
    std::vector<BattleWatch::Outcome> runs;
    std::pair<float, float> page{0, 0};  // what the weapon's page says
    int blows = 0;                       // on the hero
    float worstBlow = 0;                 // of the present run
    double worstBlows = 0;
    float alone = 0, longestAlone = 0;  // seconds without a creature in sight
    int frames = 0, together = 0, heaped = 0, flanked = 0;
    std::map<std::pair<qd::Id, std::string>, float> covered;  // since when, by fighter and control
    std::pair<float, std::string> longestCovered;
    base::Listeners listeners;
};
