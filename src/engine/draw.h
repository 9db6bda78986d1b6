#pragma once

#include <span>

#include "engine/texture.h"

namespace engine {

enum class Blend { normal, additive };

// A shader program of the game. The files know the attributes position, texCoord and color (premultiplied), and the
// uniforms transform and picture; the result is premultiplied too. One that can't be built is logged once, and what
// uses it is drawn normally.
struct Program : Object {
    // Without a vertex file the built-in one is used; it hands on "varying vec2 uv" and "varying vec4 tint".
    static Program* create(Str vertexFile, Str fragmentFile);
    ~Program() override;

    // The drawing context's name for it; 0 when it has none.
    unsigned handle();
    // Where the program keeps a uniform; -1 when it has none of that name.
    int locate(Str uniform);

 private:
    friend struct Batch;
    Program();
    struct Inner;
    std::unique_ptr<Inner> inner;
};

// A value that one node hands to its program.
struct Uniform {
    std::string name;
    Vec2 value;
    bool pair = false;  // vec2, else float
};

struct Vertex {
    Vec2 at;       // world points
    Vec2 uv;       // 0…1 from the picture's upper left
    Color4 color;  // premultiplied
};

Color4 premultiplied(Color3 color, uint8_t opacity);

// Collects triangles and hands them to the drawing context in as few calls as their order allows.
struct Batch {
    Batch();
    ~Batch();

    // Without a texture the triangles are white. The uniforms are copied.
    void add(Texture*, std::span<const Vertex>, std::span<const uint16_t> triangles, Blend = Blend::normal,
             Program* = nullptr, std::span<const Uniform> = {});
    // Four corners, in the order lower left, upper left, upper right, lower right.
    void addQuad(Texture*, const Vertex (&corners)[4], Blend = Blend::normal, Program* = nullptr,
                 std::span<const Uniform> = {});

    bool isEmpty() const;
    // Whether one of the collected triangles covers the point.
    bool covers(Vec2) const;
    // How many calls the collected triangles need.
    int getCallCount() const;

    // Draws what was collected, with the world's lower left corner at (0, 0), and is empty again.
    void flush(Size world);
    void clear();

 private:
    struct Inner;
    std::unique_ptr<Inner> inner;
};

}  // namespace engine
