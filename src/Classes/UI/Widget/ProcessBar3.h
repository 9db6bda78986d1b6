#pragma once

#include <vector>

#include "Classes/UI/ResourceName.h"
#include "engine/engine.h"

using namespace engine;

class NumericLabel;

// What the bars of three pieces share: a track and fillings whose ends keep their shape at any fraction.
class ThreePieceBar : public Node {
 public:
    using Pictures = ResourceName::BarPictures;

 protected:
    // A sprite, and the part of its picture that it shows when full.
    struct Piece {
        Sprite* sprite = nullptr;
        Rect whole;

        void show(float share) const;
    };
    struct Pieces {
        Piece left;
        Piece middle;
        Piece right;
    };

    Pieces addTrack(const Pictures&, float width);  // first
    Pieces addFilling(const Pictures&, uint8_t opacity = 255);
    void clip(const Pieces& filling, float fraction) const;

 private:
    Pieces addPieces(const Pictures&, uint8_t opacity);

    Size leftEnd;
    float middleWidth = 0;
    float leftShare = 0;  // of the left end in the bar's width; the right end counts the same
};

// A bar that starts empty. Counted in segments, it shows the part of the value that lies in the current one.
class ProcessBar3 : public ThreePieceBar {
 public:
    static ProcessBar3* create(const Pictures& background, const Pictures& fill, float width, int segments = 1);

    void setPercentage(float fraction);  // 0 … 1

    // --- Kept for other callers ---
    // Another picture of the same size for a piece of the background or the fill: left, middle, right.
    void setBL(Str picture) { repaint(track.left, picture); }
    void setBM(Str picture) { repaint(track.middle, picture); }
    void setBR(Str picture) { repaint(track.right, picture); }
    void setFL(Str picture) { repaint(filling.left, picture); }
    void setFM(Str picture) { repaint(filling.middle, picture); }
    void setFR(Str picture) { repaint(filling.right, picture); }

 private:
    void repaint(Piece&, Str picture);

    Pieces track;
    Pieces filling;
    int segments = 1;
    float shown = 0;  // of the current segment
};

// A large value, like a boss's health, in layers of different colours that empty one after the other. A pale trail
// follows late, and a number tells how many layers lie below. It starts full. Made with make<ProcessBar3M>(…).
class ProcessBar3M : public ThreePieceBar {
 public:
    ProcessBar3M(int style, int background, float width, int layerCount);

    void setPercentage(float fraction);  // 0 … 1, of all layers

 private:
    struct Layer {
        Pieces trail;
        Pieces solid;
    };
    void backgroudPercent(float fraction, int layer);

    std::vector<Layer> layers;
    NumericLabel* layerLabel = nullptr;  // with more than one layer
    int top = 0;                         // the layer that is being emptied
};

// A plain bar whose fill is stretched from the left.
class ProcessScale9SpriteBar : public Node {
 public:
    static ProcessScale9SpriteBar* create(Str fill, Str background, const Size&);

    void setPercentage(float fraction);  // 0 … 1

 private:
    NineSlice* fill = nullptr;
};
