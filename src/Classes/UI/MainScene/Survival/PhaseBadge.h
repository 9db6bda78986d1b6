#pragma once

#include <vector>

#include "Classes/UI/Screen.h"

namespace qd {
struct SurvivalChallengeTemplate;
}

// The badge of a phase with the stars around it, on a screen whose layout has a node for the badges and five stars.
// Phases and stars are numbered from 1.
class PhaseBadge {
 public:
    PhaseBadge(KLWidget* screen, Str starName);

    void build(const qd::SurvivalChallengeTemplate&);  // once; later calls do nothing
    void show(int phase, int stars);
    void hideStars();

    Node* badgeOf(int phase) const;               // null when there is no such phase
    std::vector<Node*> starsOf(int phase) const;  // in the order in which they are earned

 private:
    Child<Node> frame;
    Child<ImageView> stars[5];
    std::vector<ImageView*> badges;
    std::vector<std::vector<int>> positions;
};
