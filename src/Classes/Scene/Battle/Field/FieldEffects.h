#pragma once

#include <map>
#include <string>

#include "Classes/Scene/Battle/BattleField.h"
#include "world/battle_view.h"

struct SectionAttackMsg;

namespace qd {
struct CreateSpineMsg;
struct ShowSpineInWindowMsg;
}  // namespace qd

// The skeletons that rules, sections and cut scenes show, on a fighter, on the field or on the window. A rule that
// waits for one is answered even when it is missing.
class FieldEffects {
 public:
    explicit FieldEffects(BattleField& field) : field(field) {}

    void show(const qd::EffectShow&);
    void end(qd::Id on, const std::string& name);  // it plays its end, if it has one, and goes

    void onSectionAttack(const SectionAttackMsg&);  // what a section sends down
    void onCreateSpine(const qd::CreateSpineMsg&);  // it walks to and fro on a layer of the field
    void onShowSpineInWindow(const qd::ShowSpineInWindowMsg&);

 private:
    class Shown;

    engine::SkeletonNode* warningNodeOf(const SectionAttackMsg&);
    void runSectionAttack(const SectionAttackMsg&);

    BattleField& field;
    std::map<std::pair<qd::Id, std::string>, engine::Weak<Shown>> named;
};
