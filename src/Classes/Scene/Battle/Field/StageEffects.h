#pragma once

#include <map>
#include <string>

#include "Classes/Scene/Battle/BattleField.h"
#include "world/battle_stage.h"

// The skeletons that rules show, on a fighter or on the field. A rule that waits for one is answered even when it is
// missing.
class StageEffects {
 public:
    explicit StageEffects(BattleField& field) : field(field) {}

    void show(const qd::EffectShow&);
    void end(qd::Id on, const std::string& name);  // it plays its end, if it has one, and goes

 private:
    class Shown;

    BattleField& field;
    std::map<std::pair<qd::Id, std::string>, engine::Weak<Shown>> named;
};
