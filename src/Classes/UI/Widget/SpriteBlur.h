#pragma once

#include "engine/engine.h"

using namespace engine;

// A picture drawn out of focus.
class SpriteBlur : public Sprite {
 public:
    static SpriteBlur* create(Str file);  // null when the picture can't be loaded
    bool initWithTexture(Texture*, const Rect&) override;

    void setBlurRadius(float);

    // --- Kept for other callers ---
    void setBlurSampleNum(float);

 private:
    void initGLProgram();

    float blurRadius = 0;
    Listeners listeners;
};
