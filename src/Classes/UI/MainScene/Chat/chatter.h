// How the chat shows a player: portrait, VIP and level.
#pragma once

#include "Classes/Template/AccountTemplate.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/Utils/SpriteFactory.h"

// An unknown portrait leaves the one that is shown.
inline void showPortrait(ImageView& portrait, int iconId) {
    if (const auto* icon = qd::getTemplate<qd::AccountIconTemplate>(iconId))
        SpriteFactory::getInstance()->loadTexture(&portrait, icon->icon);
}

inline NumericLabel* addNumber(const DigitFont& font, Node& place, Node& parent) {
    auto* label = make<NumericLabel>(Align::centre, &font, "1", -2.f);
    label->setAnchorPoint({0.5f, 0.5f});
    label->setPosition(place.getPosition());
    parent.addChild(label);
    return label;
}

inline NumericLabel* addVipLabel(Node& place, Node& parent) { return addNumber(digits::vipFont, place, parent); }
inline NumericLabel* addLevelLabel(Node& place, Node& parent) { return addNumber(digits::chatLevel, place, parent); }

inline void showVip(NumericLabel& label, int vipLevel) {
    label.setVisible(vipLevel > 0);
    label.setString("vip" + std::to_string(vipLevel));
}
