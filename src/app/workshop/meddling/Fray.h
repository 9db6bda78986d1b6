#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/workshop/moves/TestStreet.h"
#include "base/clock.h"

// One fight in the real scene that gets meddled with: the dice of its round, whoever stands there, and the player's
// keys. What happens and what is asked afterwards are tables below.
class Fray : public TestStreet {
 public:
    Fray(ManualFrames& clock, uint32_t seed) : TestStreet(clock), luck(seed) {}
    ~Fray() { leave(); }
    void leave();

    // --- Dice ---
    int below(int limit) { return int(luck.next() % uint32_t(limit)); }
    template <class Choices>
    auto& anyOf(Choices&& choices) {
        return choices[below(int(std::size(choices)))];
    }

    // --- The player's keys ---
    void hold(int key, bool down);
    void tap(int key, float seconds = 0.05f);
    void letGo();  // of all of them; a pause ends, too
    static bool holds(int key) { return Input::get().isKeyDown(key); }

    // --- Who is there. Null: nobody ---
    static bool goesOn();  // neither over nor gone
    static bool isPaused() { return scene().standstill().isEverythingHeld(); }
    std::vector<qd::Ref<qd::GameMonster>> foes() const;  // that live and can be hit
    qd::GameMonster* anyFoe();
    qd::Ref<qd::GameMonster> spawn(unsigned monsterTmplId, float before);  // her
    static void findGatling();                                             // and takes it
    qd::GamePartner* anyPartner();                                         // of the crew in the field

    // --- What was seen ---
    int shots = 0;                // of her guns
    double wounds = 0;            // that these dealt
    int blows = 0;                // hers that no gun dealt, and what she put on anybody
    std::map<qd::Id, int> casts;  // by creature or partner
    void listenToAll();
    std::string detail;                                  // of what isn't well
    std::map<qd::Id, std::map<std::string, int>> marks;  // what each of hers bore at the beginning

    qd::Ref<qd::GameMonster> creature;                      // the one that was drawn for the street
    std::vector<qd::Ref<qd::GameMonster>> helpers() const;  // whoever has come since

 private:
    base::Random luck;
    base::Listeners listeners;
};

// Something that may happen in a fight, at any moment when it is possible.
struct Happening {
    const char* name;
    std::function<bool(Fray&)> isPossible;
    std::function<void(Fray&)> happen;
};
const std::vector<Happening>& happenings();
void sheFalls(Fray&);  // one of them

// What must hold once all has come to rest. It may take its time and play for it.
struct Question {
    const char* complaint;
    bool (*isWell)(Fray&);
    bool isAskedOften = false;  // each time when something has happened, and not only in the end
};
const std::vector<Question>& questions();

std::map<std::string, int> marksOf(const AnimationObject& view, const qd::GeneralGameObject&);
bool comesToAnEnd(Fray&);  // with its page
