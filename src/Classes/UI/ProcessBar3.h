#pragma once

#include <string>

#include "engine/engine.h"

using namespace engine;

// A bar of three pieces whose ends keep their shape at any fraction. Counted in segments, it shows the part of the
// value that lies in the current one.
class ProcessBar3 : public Node {
 public:
    struct Pictures {
        std::string left;
        std::string middle;
        std::string right;
    };
    static ProcessBar3* create(const Pictures& background, const Pictures& fill, float width, int segments = 1);

    void setPercentage(float fraction);  // 0 … 1

 private:
    // One piece of the filling, and the part of the picture that it shows when full.
    struct Fill {
        Sprite* sprite = nullptr;
        Rect whole;

        void show(float share);
    };

    void build(const Pictures& background, const Pictures& fill, float width);

    Fill left;
    Fill middle;
    Fill right;
    float leftShare = 0;  // of the left end in the bar's width; the right end counts the same
    int segments = 1;
};
