#pragma once

#include <string>

#include "engine/engine.h"

// The speech bubble over a fighter's head. It grows round its text.
class ChatPopo : public engine::Node {
 public:
    // The creator adds it to the parent; the words come with showConversation.
    static ChatPopo* create(engine::Node* parent, const std::string& text);
    bool init() override;

    void showConversation(const std::string& text);
    void hideConversation() { removeFromParent(); }
    void updatePosition(engine::Vec2 head);  // it leans away from the window's edge

 private:
    static constexpr float maxWidth = 800;

    engine::Ref<engine::NineSlice> background;
    engine::Ref<engine::Text> textLabel;
};
