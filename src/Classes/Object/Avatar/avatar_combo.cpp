// A run of hits climbs through four levels, and falls back when the hits stop.
#include <algorithm>

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Scene/Battle/battle_events.h"

namespace {

struct ComboDict {
    int addPerHit;
    int reducePerTick;
    int maxPoints;
    float damageRatio;
    const char* picture;
};

constexpr ComboDict combo_dict[] = {
    {8, 10, 100, 0, ""},
    {8, 25, 250, 0.1f, "ui/buttons/damage10.png"},
    {8, 45, 450, 0.25f, "ui/buttons/damage20.png"},
    {8, 45, 450, 0.5f, "ui/buttons/damage50.png"},
};

constexpr int comboSkeleton = 3006;
constexpr float comboReduceDelay = 1;  // seconds after the last hit
constexpr float comboReduceInterval = 0.5f;
const char* const comboReduceTimer = "reduceCombo";

}  // namespace

void Avatar::addCombo() {
    const ComboDict& entry = combo_dict[comboLevel];
    comboPoints += entry.addPerHit;
    if (comboLevel + 1 < std::ssize(combo_dict) && comboPoints >= entry.maxPoints)
        addAniEffect(comboSkeleton, "combo0" + std::to_string(++comboLevel));
    comboPoints = std::min(comboPoints, combo_dict[comboLevel].maxPoints);
    startReduceCombo();
    onUpdateCombo();
}

void Avatar::startReduceCombo() {
    unschedule(comboReduceTimer);
    schedule(comboReduceTimer, [this](float) { reduceCombo(); },
             {comboReduceInterval, Every::forever, comboReduceDelay});
}

void Avatar::reduceCombo() {
    comboPoints -= combo_dict[comboLevel].reducePerTick;
    if (comboPoints < 1) clearCombo();
    onUpdateCombo();
}

void Avatar::clearCombo() {
    comboPoints = 0;
    comboLevel = 0;
    unschedule(comboReduceTimer);
}

void Avatar::onUpdateCombo() {
    gameAvatar->comboDamage = getDamageRatio();
    const float percent = static_cast<float>(comboPoints) / static_cast<float>(combo_dict[comboLevel].maxPoints);
    raise(ev::onUpdateCombo, ComboMsg{comboPoints, comboLevel, percent, comboReduceDelay});
}

float Avatar::getDamageRatio() const { return combo_dict[comboLevel].damageRatio; }
