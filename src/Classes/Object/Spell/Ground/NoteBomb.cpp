#include "Classes/Object/Spell/Ground/NoteBomb.h"

#include "Classes/Utils/OptionManager.h"

NoteBomb* NoteBomb::create(int skeletonId, qd::GameAction* step, const std::string& enterAni,
                           const std::string& normalAni, const std::string& readyAni, const std::string& bangAni) {
    auto* bomb = make<NoteBomb>(skeletonId, step);
    bomb->enterAni = enterAni;
    bomb->normalAni = normalAni;
    bomb->readyAni = readyAni;
    bomb->bangAni = bangAni;
    bomb->setReach(bomb->cast.param("bombRange").getFloatValue());
    bomb->setVisible(false);
    return bomb;
}

void NoteBomb::show() {
    setVisible(true);
    if (!soundEffect.empty()) OptionManager::playEffect(soundEffect.c_str());
    startOrEnd(enterAni);
}

void NoteBomb::explosion() {
    state = ready;
    startOrEnd(readyAni);
}

void NoteBomb::onFinished(const std::string&, int) {
    if (state == entering) {
        state = waiting;
        start(normalAni, true);
        after(2, [this] { explosion(); });
    } else if (state == ready) {
        goOff();
    } else if (state == bang) {
        setVisible(false);
        endAfter(0.1f);
    }
}

void NoteBomb::goOff() {
    state = bang;
    if (qd::GameAction* step = cast.getStep()) {
        const qd::GamePosition place = groundUnder(getPosition());
        step->setVariable("bombX", double(place.x));
        step->setVariable("bombZ", double(place.z));
        cast.actOn(nullptr);
        for (const char* name : {"bombX", "bombY", "bombZ"}) step->removeVariable(name);
    }
    startOrEnd(bangAni);
}
