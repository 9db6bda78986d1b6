// Listens to one run and tells it: waves, kills, who did the damage, how it ended.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/event.h"

namespace qd {

class BattleAttack;
class GameInstance;
struct MonsterMade;

class Report {
 public:
    Report();

    void close(const GameInstance& instance, bool isOver);  // before the run is taken apart
    void print() const;
    void printFighters() const;  // where everyone stood in a run that came to no end

    bool over = false;
    bool won = false;
    double seconds = 0;
    int stars = 0;
    int hits = 0;  // that hurt someone

 private:
    struct Moment {
        double seconds = 0;
        std::string what;
        std::map<std::string, int> wave;  // monsters by name
    };

    void note(std::string what);
    void noteMonster(const MonsterMade& made);
    void count(const BattleAttack& attack);

    base::Listeners listeners;
    std::vector<Moment> moments;
    std::map<std::string, int> kills;      // by name
    std::map<std::string, double> damage;  // by who or what did it
    std::vector<std::string> fighters;
    std::string failure;
    int monsters = 0;
    int shots = 0;
    double taken = 0;
    double health = 0;  // the avatar's share at the end
};

}  // namespace qd
