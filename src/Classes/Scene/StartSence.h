#pragma once

#include "engine/engine.h"

using namespace engine;

// The first scene: the start picture, the advice to rest now and then, once in an installation the start video, and on
// to the update.
class StartSence : public Scene {
 public:
    bool init() override;
    static void videoOver();  // leaves for the update

 private:
    Sprite* showPicture(const std::string& file, Fn<> then);
    void showHealthAdvice();
    void decideVideo();
    void playVideo();

    Listeners listeners;
    bool isVideoOver = false;
};
