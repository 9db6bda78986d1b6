#pragma once

#include <cstdlib>
#include <span>

#include "engine/drawing/area.h"
#include "engine/drawing/texture.h"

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
    friend class Batch;
    Program();
    static Ref<Program> builtIn(const char* body);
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
class Batch {
 public:
    // Without a texture the triangles are white. The uniforms are copied.
    void add(Texture*, std::span<const Vertex>, std::span<const uint16_t> triangles, Blend = Blend::normal,
             Program* = nullptr, std::span<const Uniform> = {});
    // Four corners, in the order lower left, upper left, upper right, lower right.
    void addQuad(Texture*, const Vertex (&corners)[4], Blend = Blend::normal, Program* = nullptr,
                 std::span<const Uniform> = {});
    // The corners of a convex shape, in their order.
    void addShape(Texture*, std::span<const Vertex>, Blend = Blend::normal, Program* = nullptr,
                  std::span<const Uniform> = {});
    // What of another one lies within an area.
    void addWithin(const Area&, const Batch& other);

    bool isEmpty() const { return indices.size() == 0; }
    // What the collected triangles cover.
    Area covered() const;
    bool covers(Vec2 point) const { return covered().contains(point); }
    // How many calls the collected triangles need.
    int getCallCount() const { return static_cast<int>(calls.size()); }

    // Draws what was collected, with the world's lower left corner at (0, 0), and is empty again.
    void flush(Size world);
    void clear();

 private:
    // A vector that doesn't fill new room before it is written to: tens of thousands of points a frame go through here.
    template <class T>
    class Buffer {
     public:
        T* grow(size_t count) {
            if (used + count > room) enlarge(used + count);
            used += count;
            return data.get() + used - count;
        }
        const T& operator[](size_t i) const { return data[i]; }
        size_t size() const { return used; }
        void clear() { used = 0; }

     private:
        void enlarge(size_t wanted);
        struct Free {
            void operator()(T* memory) const { std::free(memory); }
        };
        std::unique_ptr<T[], Free> data;
        size_t used = 0;
        size_t room = 0;
    };

    // What one call to the drawing context draws.
    struct Call {
        Ref<Texture> texture;
        Ref<Program> program;
        std::vector<Uniform> uniforms;
        size_t firstVertex = 0;
        size_t firstIndex = 0;
    };

    size_t makeRoom(Texture*, Program*, std::span<const Uniform>, size_t count);
    void light(std::span<Vertex> added, Blend);
    size_t endOf(const Call&) const;
    void eachShape(const Call&, bool (*fits)(std::span<const Vertex>, const Vertex& corner), const auto& use) const;
    bool hasOneColour(const Call&) const;
    void use(const Call&, Size world) const;
    void draw(const Call&) const;

    Buffer<Vertex> vertices;
    Buffer<uint16_t> indices;
    std::vector<Call> calls;
};

}  // namespace engine
