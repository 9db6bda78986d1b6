#pragma once

#include <vector>

#include "engine/node.h"

namespace engine {

// A picture. It takes the picture's size; another content size stretches it.
struct Sprite : Node {
    Sprite();
    ~Sprite() override;
    // The sheet frame of that name, else the file.
    static Sprite* create(Str picture = "");
    static Sprite* create(Texture*, const Rect&);
    // Every factory ends here.
    virtual bool initWithTexture(Texture*, const Rect&);

    // A stand-in for a missing picture keeps the size that the sprite has.
    void setPicture(Str);
    void setTexture(Texture*);  // all of it
    Texture* getTexture() const;
    void setFrame(SpriteFrame*);
    SpriteFrame* getFrame() const;
    void setMirrored(bool);
    bool isMirrored() const;
    void setBlend(Blend);

    // The part in pixels from the texture's upper left. The node gets its size, or keeps its own and shows the part
    // from the left.
    void setTextureRect(const Rect&, bool keepSize = false);
    Rect getTextureRect() const;

    // Handed to the node's program.
    void setUniform(Str name, float);
    void setUniform(Str name, Vec2);

    void setContentSize(const Size&) override;
    void draw(Batch&) override;

 protected:
    friend struct ProgressTimer;
    // A point of the picture as shares of its size from the lower left: where it lies in the node, and in the texture.
    Vertex pointAt(Vec2 share) const;
    // Draws points of this node's space.
    void addTriangles(Batch&, std::span<Vertex> points, std::span<const uint16_t> triangles) const;

 private:
    Vertex shown[4];             // in the world, as last drawn
    Texture* texture = nullptr;  // the frame's
    Blend blend = Blend::normal;
    std::vector<Uniform> uniforms;
    bool mirrored = false;
    Ref<SpriteFrame> frame;
    Vertex corners[4];  // in the node's space

    void place();
    void setUniform(Uniform);
};

struct Insets {
    float left = 0;
    float top = 0;
    float right = 0;
    float bottom = 0;
};

// A picture whose corners keep their size when the content size changes.
struct NineSlice : Sprite {
    static NineSlice* create(Str picture, Insets);
    // The middle stretches; the part in pixels from the picture's upper left, the middle from the part's.
    static NineSlice* create(Str picture, const Rect& part, const Rect& middle);
    void setInsets(Insets);

    void draw(Batch&) override;

 private:
    Insets insets;
};

// Shows its children only where its stencil's tree draws something now. A stencil that draws nothing doesn't clip.
struct ClipNode : Node {
    static ClipNode* create(Node* stencil);
    ~ClipNode() override;
    void setInverted(bool);

 protected:
    bool clipsChildren() const override;
    void drawClip(Batch&) override;
    bool isClipInverted() const override;

 private:
    Ref<Node> stencil;
    bool inverted = false;
};

// Plain shapes in the node's own space.
struct DrawNode : Node {
    void addPolygon(const std::vector<Vec2>& convex, Color4 fill, float outline = 0, Color4 = {});
    void clear();

    void draw(Batch&) override;

 private:
    struct Shape {
        std::vector<Vec2> corners;  // convex
        Color4 color;
    };
    void addBorder(const std::vector<Vec2>& corners, float width, Color4);
    std::vector<Shape> shapes;
};

// Shows a part of a sprite's picture, by per cent: clockwise from the top, or a bar that grows from the midpoint along
// the axes of rate 1. Reversed, it runs the other way.
struct ProgressTimer : Node {
    static ProgressTimer* create(Sprite*);
    Sprite* getSprite() const;

    enum Kind { radial, bar };
    void setKind(Kind);
    void setReversed(bool);
    void setMidpoint(Vec2);
    void setBarRate(Vec2);
    void setPercentage(float);  // 0 … 100, clamped
    float getPercentage() const;

    void draw(Batch&) override;

 private:
    std::vector<Vec2> shownBar() const;
    std::vector<Vec2> shownSector() const;

    Ref<Sprite> sprite;
    Kind kind = radial;
    bool reversed = false;
    Vec2 midpoint{0.5f, 0.5f};
    Vec2 barRate{1, 1};
    float percentage = 0;
};

// A trail behind the node's position that fades. Times and segments of 0 or less are legal.
struct Streak : Node {
    static Streak* create(float fadeSeconds, float minSegment, float width, Color3, Str picture);
    void reset();
    void setBlend(Blend);

    void update(float dt) override;
    void draw(Batch&) override;

 private:
    struct Point {
        Vec2 at;  // in the parent's space
        float age = 0;
    };
    std::vector<Point> points;  // oldest first
    float fadeSeconds = 0;
    float minSegment = 0;
    float width = 0;
    Ref<SpriteFrame> picture;
    Blend blend = Blend::normal;
};

// Moves each layer by its share of the node's own movement. With P the node's position and s its scale a layer stands
// at P·ratio + s·offset.
struct ParallaxNode : Node {
    void addLayer(Node*, int z, Vec2 ratio, Vec2 offset);
    // A change shows in the next frame. An unknown layer gives an offset that nobody reads.
    Vec2& offsetOf(Node*);

    void removeChild(Node*, bool cleanup = true) override;

 protected:
    void placeChanged() override;
    void beforeDrawing() override;

 private:
    struct Share {
        Node* node;
        Vec2 ratio;
        Vec2 offset;
    };
    void placeLayers();
    std::vector<Share> shares;
};

}  // namespace engine
