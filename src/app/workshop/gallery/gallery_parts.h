#pragma once

#include "engine/engine.h"

// What several pages are made of.
namespace gallery {

inline const engine::Color3 ink{27, 31, 59};
inline const engine::Color3 foam{238, 244, 242};
inline const engine::Color3 hint{66, 83, 130};

engine::Sprite* picture(engine::Node* parent, const std::string& name, engine::Vec2 at);
// Stretched to the size; the borders keep theirs.
engine::ImageView* plate(engine::Node* parent, const std::string& name, engine::Rect place, engine::Insets borders);
engine::Text* label(engine::Node* parent, const std::string& text, engine::Vec2 at, float size = 14,
                    engine::Color3 color = ink, const std::string& font = "");
// "primary" or "secondary"
engine::Button* button(engine::Node* parent, const std::string& kind, const std::string& text, engine::Rect place);

}  // namespace gallery
