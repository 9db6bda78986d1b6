#pragma once

#include "engine/engine.h"

// Covers the scene while the game waits: no touch gets through. There is one, whatever it waits for.
class NetWaitingUI : public engine::Node {
 public:
    static NetWaitingUI* getInstance();

    static void showUI();  // for the server; seen only after half a second
    static void showLoadingUI();
    static void hideUI();
    void showText();

    NetWaitingUI();

 private:
    void cover(const char* textKey);

    engine::ImageView* waitBackground = nullptr;
    engine::Text* waitText = nullptr;
    engine::Sprite* gear = nullptr;
};
