// How the chat shows a player: portrait, VIP and level.
#pragma once

#include "Classes/Template/AccountTemplate.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/Utils/portraits.h"

// An unknown portrait leaves the one that is shown.
inline void showPortrait(ImageView& portrait, int iconId) {
    if (const auto* icon = qd::getTemplate<qd::AccountIconTemplate>(iconId)) showFace(&portrait, icon->icon);
}

inline NumericLabel* addNumberAt(const Node& place, Node& parent, const DigitFont& font) {
    NumericLabel* label = addNumber(&parent, font, {0.5f, 0.5f}, -2);
    label->setPosition(place.getPosition());
    return label;
}

inline NumericLabel* addVipLabel(Node& place, Node& parent) { return addNumberAt(place, parent, digits::vipFont); }
inline NumericLabel* addLevelLabel(Node& place, Node& parent) { return addNumberAt(place, parent, digits::chatLevel); }

inline void showVip(NumericLabel& label, int vipLevel) {
    label.setVisible(vipLevel > 0);
    label.setString("vip" + std::to_string(vipLevel));
}
