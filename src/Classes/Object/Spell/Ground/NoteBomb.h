#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// A bomb with a fuse: it appears, waits two seconds, swells, and its spell acts where it lies.
class NoteBomb : public SpellObject {
 public:
    // Hidden until show().
    static NoteBomb* create(int skeletonId, qd::GameAction*, const std::string& enterAni, const std::string& normalAni,
                            const std::string& readyAni, const std::string& bangAni);
    using SpellObject::SpellObject;

    void show();
    void explosion();

    std::string soundEffect;

 private:
    enum State { entering = 1, waiting, ready, bang };
    void onFinished(const std::string&, int) override;
    void goOff();

    std::string enterAni;
    std::string normalAni;
    std::string readyAni;
    std::string bangAni;
    State state = entering;
};
