#include "Classes/UI/MainScene/Survival/PhaseBadge.h"

#include "Classes/Template/SurvivalChallengeTemplate.h"
#include "Classes/Utils/SpriteFactory.h"

PhaseBadge::PhaseBadge(KLWidget* screen, Str starName)
    : frame(screen, "NodeLevelFrame"),
      stars{{screen, starName + "1"},
            {screen, starName + "2"},
            {screen, starName + "3"},
            {screen, starName + "4"},
            {screen, starName + "5"}} {}

void PhaseBadge::build(const qd::SurvivalChallengeTemplate& rules) {
    if (!badges.empty()) return;
    for (const qd::PhasePlace& phase : rules.phasePlaceVec) {
        ImageView* badge = SpriteFactory::getInstance()->createImageView(phase.picName);
        badge->setVisible(false);
        frame->addChild(badge);
        badges.push_back(badge);
        positions.push_back(phase.starPosVec);
    }
}

void PhaseBadge::show(int phase, int count) {
    for (ImageView* badge : badges) badge->setVisible(false);
    hideStars();
    if (Node* badge = badgeOf(phase)) badge->setVisible(true);
    const std::vector<Node*> earned = starsOf(phase);
    for (int i = 0; i < std::min<int>(count, earned.size()); ++i) earned[i]->setVisible(true);
}

void PhaseBadge::hideStars() {
    for (ImageView* star : stars) star->setVisible(false);
}

Node* PhaseBadge::badgeOf(int phase) const {
    return phase >= 1 && phase <= std::ssize(badges) ? badges[phase - 1] : nullptr;
}

std::vector<Node*> PhaseBadge::starsOf(int phase) const {
    std::vector<Node*> ofPhase;
    if (!badgeOf(phase)) return ofPhase;
    for (const int position : positions[phase - 1])
        if (position >= 1 && position <= std::ssize(stars)) ofPhase.push_back(stars[position - 1]);
    return ofPhase;
}
