#include "engine/drawing/draw.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <cstring>
#include <utility>

#include "base/files.h"
#include "base/log.h"
#include "engine/drawing/canvas.h"

namespace engine {
namespace {

enum Attribute { position, texCoord, color };

const char* const plainVertexShader = R"(
attribute vec2 position;
attribute vec2 texCoord;
attribute vec4 color;
uniform mat4 transform;
varying vec4 tint;
varying vec2 uv;
void main() {
    tint = color;
    uv = texCoord;
    gl_Position = transform * vec4(position, 0.0, 1.0);
})";

// A driver that draws in software has a quick way for upright rectangles, but only in full precision. There Mesa 22
// takes whatever comes first for the tint, so the tint does. Pictures in their own colours are quicker still.
const char* const builtInPrecision = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
#define FULL highp
#else
#define FULL mediump
#endif
precision FULL float;
varying vec4 tint;
varying vec2 uv;
uniform FULL sampler2D picture;
)";
const char* const tintedPicture = R"(
void main() {
    gl_FragColor = texture2D(picture, uv) * tint;
})";
const char* const ownColours = R"(
void main() {
    gl_FragColor = texture2D(picture, uv);
})";
const char* const noPicture = R"(
void main() {
    gl_FragColor = tint;
})";

constexpr size_t maxVertices = 65536;  // what 16-bit indices reach

// 0 when the source is refused; the reason is logged.
GLuint compile(GLenum kind, Str source, Str name) {
    const GLuint shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (good) return shader;
    char reason[400] = "";
    glGetShaderInfoLog(shader, sizeof reason, nullptr, reason);
    std::replace(reason, reason + sizeof reason, '\n', ' ');
    logError("%s: shader refused: %s", name.c_str(), reason);
    glDeleteShader(shader);
    return 0;
}

GLuint link(GLuint vertexShader, GLuint fragmentShader, Str name) {
    const GLuint program = glCreateProgram();
    glAttachShader(program, vertexShader);
    glAttachShader(program, fragmentShader);
    glBindAttribLocation(program, position, "position");
    glBindAttribLocation(program, texCoord, "texCoord");
    glBindAttribLocation(program, color, "color");
    glLinkProgram(program);
    GLint good = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &good);
    if (good) return program;
    logError("%s: the shaders don't fit each other", name.c_str());
    glDeleteProgram(program);
    return 0;
}

GLuint build(Str vertexSource, Str fragmentSource, Str vertexName, Str fragmentName) {
    const GLuint vertexShader = compile(GL_VERTEX_SHADER, vertexSource, vertexName);
    if (!vertexShader) return 0;
    const GLuint fragmentShader = compile(GL_FRAGMENT_SHADER, fragmentSource, fragmentName);
    const GLuint program = fragmentShader ? link(vertexShader, fragmentShader, fragmentName) : 0;
    glDeleteShader(vertexShader);
    glDeleteShader(fragmentShader);
    return program;
}

// --- Cutting convex outlines ---

using Outline = std::vector<Vertex>;

bool makesParallelogram(const Outline& triangle, const Vertex& corner) {
    if (triangle.size() != 3) return false;
    const Vec2 gap = triangle[0].at + triangle[2].at - triangle[1].at - corner.at;
    const Vec2 shift = triangle[0].uv + triangle[2].uv - triangle[1].uv - corner.uv;
    return gap.length() < 0.01f && shift.length() < 1e-5f;
}

Vertex between(const Vertex& from, const Vertex& to, float share) {
    const auto part = [share](uint8_t a, uint8_t b) { return static_cast<uint8_t>(a + (b - a) * share + 0.5f); };
    return {from.at + (to.at - from.at) * share,
            from.uv + (to.uv - from.uv) * share,
            {part(from.color.r, to.color.r), part(from.color.g, to.color.g), part(from.color.b, to.color.b),
             part(from.color.a, to.color.a)}};
}

// How far a point lies to the left of the way from one corner to the next.
float leftOf(Vec2 from, Vec2 to, Vec2 point) {
    return (to.x - from.x) * (point.y - from.y) - (to.y - from.y) * (point.x - from.x);
}

bool staysConvex(const Outline& outline, const Vertex& corner) {
    const Vec2 first = outline[0].at;
    const Vec2 last = outline.back().at;
    const float turn = leftOf(first, outline[1].at, outline[2].at);
    return turn * leftOf(outline[outline.size() - 2].at, last, corner.at) >= 0 &&
           turn * leftOf(last, corner.at, first) >= 0 && turn * leftOf(corner.at, first, outline[1].at) >= 0;
}

// What of the outline lies to the left of a straight line, or with a side of -1 to its right.
Outline halfOf(Outline outline, Vec2 from, Vec2 to, float side) {
    if (std::ranges::all_of(outline, [&](const Vertex& corner) { return side * leftOf(from, to, corner.at) >= 0; }))
        return outline;
    Outline half;
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vertex& here = outline[i];
        const Vertex& next = outline[(i + 1) % outline.size()];
        const float depth = side * leftOf(from, to, here.at);
        const float nextDepth = side * leftOf(from, to, next.at);
        if (depth >= 0) half.push_back(here);
        // Always seen from the corner that stays, so that an upright rectangle stays exactly one.
        if (depth > 0 && nextDepth < 0) half.push_back(between(here, next, depth / (depth - nextDepth)));
        if (depth < 0 && nextDepth > 0) half.push_back(between(next, here, nextDepth / (nextDepth - depth)));
    }
    if (half.size() < 3) half.clear();
    return half;
}

// The parts of an outline that lie within any of the shapes, or those that lie in none.
std::vector<Outline> piecesOf(Outline outline, const std::vector<Outline>& shapes, bool outside) {
    std::vector<Outline> within;
    std::vector<Outline> rest = {std::move(outline)};
    for (const Outline& shape : shapes) {
        const float side = leftOf(shape[0].at, shape[1].at, shape[2].at) < 0 ? -1 : 1;
        const bool needsRest = outside || &shape != &shapes.back();
        std::vector<Outline> left;
        for (Outline& piece : rest) {
            for (size_t i = 0; i < shape.size() && !piece.empty(); ++i) {
                const Vec2 from = shape[i].at;
                const Vec2 to = shape[(i + 1) % shape.size()].at;
                if (Outline beyond = needsRest ? halfOf(piece, from, to, -side) : Outline(); !beyond.empty())
                    left.push_back(std::move(beyond));
                piece = halfOf(std::move(piece), from, to, side);
            }
            if (!piece.empty()) within.push_back(std::move(piece));
        }
        rest = std::move(left);
    }
    return outside ? rest : within;
}

bool drawsInSoftware() {
    static const bool answer = std::strstr(reinterpret_cast<const char*>(glGetString(GL_RENDERER)), "llvmpipe");
    return answer;
}

// Whether the triangles are anything but upright rectangles, each of two.
bool leans(const Vertex* vertices, std::span<const uint16_t> triangles) {
    if (triangles.size() % 6 != 0) return true;
    const auto isUpright = [](Vec2 from, Vec2 to) { return from.x == to.x || from.y == to.y; };
    for (size_t i = 0; i < triangles.size(); i += 6) {
        const Vec2 middle = vertices[triangles[i + 1]].at;
        if (!isUpright(vertices[triangles[i]].at, middle) || !isUpright(middle, vertices[triangles[i + 2]].at))
            return true;
    }
    return false;
}

// In software, what leans slows down all that is drawn around it between the same two flushes.
void keepApart(bool leaning) {
    static bool leant = false;
    if (std::exchange(leant, leaning) != leaning) glFlush();
}

Batch window(Size world) {
    const Vertex corners[4] = {{{0, 0}, {}, {}},
                               {{0, world.height}, {}, {}},
                               {{world.width, world.height}, {}, {}},
                               {{world.width, 0}, {}, {}}};
    Batch whole;
    whole.addQuad(nullptr, corners);
    return whole;
}

bool same(std::span<const Uniform> a, std::span<const Uniform> b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](const Uniform& x, const Uniform& y) { return x.name == y.name && x.value == y.value; });
}

}  // namespace

struct Program::Inner {
    std::string vertexName;
    std::string fragmentName;
    std::string vertexSource;
    std::string fragmentSource;
    GLuint program = 0;
    int context = 0;  // the one it was built in
};

Program::Program() : inner(std::make_unique<Inner>()) {}

Program::~Program() {
    if (inner->program && inner->context == Canvas::get().contextNumber()) glDeleteProgram(inner->program);
}

Program* Program::create(Str vertexFile, Str fragmentFile) {
    const Ref<Program> program = Ref<Program>::adopt(new Program);
    Inner& inner = *program->inner;
    inner.vertexName = vertexFile;
    inner.fragmentName = fragmentFile;
    inner.vertexSource = vertexFile.empty() ? plainVertexShader : Files::get().readText(vertexFile);
    inner.fragmentSource = Files::get().readText(fragmentFile);
    if (inner.vertexSource.empty()) logError("%s: no such shader", vertexFile.c_str());
    if (inner.fragmentSource.empty()) logError("%s: no such shader", fragmentFile.c_str());
    program->retain();
    program->autorelease();
    return program;
}

unsigned Program::handle() {
    const int context = Canvas::get().contextNumber();
    if (inner->context == context) return inner->program;
    inner->context = context;
    inner->program = 0;
    if (context != 0 && !inner->vertexSource.empty() && !inner->fragmentSource.empty()) {
        inner->program = build(inner->vertexSource, inner->fragmentSource, inner->vertexName, inner->fragmentName);
    }
    return inner->program;
}

Ref<Program> Program::builtIn(const char* body) {
    const Ref<Program> made = Ref<Program>::adopt(new Program);
    made->inner->vertexName = made->inner->fragmentName = "built-in shader";
    made->inner->vertexSource = plainVertexShader;
    made->inner->fragmentSource = std::string(builtInPrecision) + body;
    return made;
}

int Program::locate(Str uniform) { return handle() ? glGetUniformLocation(handle(), uniform.c_str()) : -1; }

Color4 premultiplied(Color3 color, uint8_t opacity) {
    if (opacity == 255) return color;
    const auto part = [opacity](uint8_t channel) { return static_cast<uint8_t>((channel * opacity + 127) / 255); };
    return {part(color.r), part(color.g), part(color.b), opacity};
}

template <class T>
void Batch::Buffer<T>::enlarge(size_t wanted) {
    static_assert(std::is_trivially_copyable_v<T>);
    room = std::max({wanted, room * 2, size_t{1024}});
    void* const moved = std::realloc(static_cast<void*>(data.get()), room * sizeof(T));
    if (!moved) throw std::bad_alloc();
    (void)data.release();
    data.reset(static_cast<T*>(moved));
}

// What the indices of the next points start from; begins a new call when the last one can't take them.
size_t Batch::makeRoom(Texture* texture, Program* program, std::span<const Uniform> uniforms, size_t count) {
    if (!calls.empty()) {
        const Call& last = calls.back();
        const size_t first = vertices.size() - last.firstVertex;
        if (last.texture == texture && last.program == program && first + count <= maxVertices &&
            (!program || same(last.uniforms, uniforms))) {
            return first;
        }
    }
    calls.push_back({texture, program, {uniforms.begin(), uniforms.end()}, vertices.size(), indices.size()});
    return 0;
}

// Premultiplied colours without alpha add to what is there.
void Batch::light(std::span<Vertex> added, Blend blend) {
    if (blend != Blend::additive) return;
    for (Vertex& point : added) point.color.a = 0;
}

void Batch::add(Texture* texture, std::span<const Vertex> points, std::span<const uint16_t> triangles, Blend blend,
                Program* program, std::span<const Uniform> uniforms) {
    if (triangles.size() < 3 || points.size() > maxVertices) return;
    const size_t first = makeRoom(texture, program, uniforms, points.size());
    Vertex* const added = vertices.grow(points.size());
    std::copy(points.begin(), points.end(), added);
    light({added, points.size()}, blend);
    uint16_t* corner = indices.grow(triangles.size());
    for (const uint16_t index : triangles) *corner++ = static_cast<uint16_t>(first + index);
}

void Batch::addQuad(Texture* texture, const Vertex (&corners)[4], Blend blend, Program* program,
                    std::span<const Uniform> uniforms) {
    const auto first = static_cast<uint16_t>(makeRoom(texture, program, uniforms, 4));
    Vertex* const added = vertices.grow(4);
    std::memcpy(static_cast<void*>(added), corners, sizeof corners);
    light({added, 4}, blend);
    uint16_t* const index = indices.grow(6);
    index[0] = index[3] = first;
    index[1] = first + 1;
    index[2] = index[4] = first + 2;
    index[5] = first + 3;
}

std::vector<Batch::Outline> Batch::outlinesOf(size_t call, bool (*fits)(const Outline&, const Vertex&)) const {
    std::vector<Outline> outlines;
    const size_t end = endOf(call);
    for (size_t i = calls[call].firstIndex; i + 2 < end; i += 3) {
        const auto corner = [&](size_t place) { return vertices[calls[call].firstVertex + indices[i + place]]; };
        const bool goesOn =
            i > calls[call].firstIndex && indices[i] == indices[i - 3] && indices[i + 1] == indices[i - 1];
        if (goesOn && fits(outlines.back(), corner(2))) {
            outlines.back().push_back(corner(2));
        } else {
            outlines.push_back({corner(0), corner(1), corner(2)});
        }
    }
    return outlines;
}

void Batch::cut(const Batch& shapes, bool inverted) {
    std::vector<Outline> edges;
    for (size_t i = 0; i < shapes.calls.size(); ++i) {
        std::ranges::move(shapes.outlinesOf(i, staysConvex), std::back_inserter(edges));
    }
    Batch whole;
    std::swap(whole, *this);
    std::vector<uint16_t> triangles;
    for (size_t i = 0; i < whole.calls.size(); ++i) {
        const Call& call = whole.calls[i];
        for (Outline& outline : whole.outlinesOf(i, makesParallelogram)) {
            for (const Outline& piece : piecesOf(std::move(outline), edges, inverted)) {
                triangles.clear();
                for (uint16_t corner = 2; corner < piece.size(); ++corner)
                    triangles.insert(triangles.end(), {0, static_cast<uint16_t>(corner - 1), corner});
                add(call.texture, piece, triangles, Blend::normal, call.program, call.uniforms);
            }
        }
    }
}

bool Batch::covers(Vec2 point) const {
    for (size_t c = 0; c < calls.size(); ++c) {
        const Call& call = calls[c];
        for (size_t i = call.firstIndex; i + 2 < endOf(c); i += 3) {
            int left = 0;
            int right = 0;
            for (size_t side = 0; side < 3; ++side) {
                const Vec2 a = vertices[call.firstVertex + indices[i + side]].at;
                const Vec2 b = vertices[call.firstVertex + indices[i + (side + 1) % 3]].at;
                const float turn = (b.x - a.x) * (point.y - a.y) - (b.y - a.y) * (point.x - a.x);
                left += turn >= 0;
                right += turn <= 0;
            }
            // Flat triangles cover nothing.
            if ((left == 3) != (right == 3)) return true;
        }
    }
    return false;
}

size_t Batch::endOf(size_t call) const { return call + 1 < calls.size() ? calls[call + 1].firstIndex : indices.size(); }

// Whether its pictures show their own colours.
bool Batch::isWhite(const Call& call) const {
    const size_t next = &call - calls.data() + 1;
    const size_t end = next < calls.size() ? calls[next].firstVertex : vertices.size();
    for (size_t i = call.firstVertex; i < end; ++i) {
        if (vertices[i].color != Color4{}) return false;
    }
    return true;
}

void Batch::use(const Call& call, Size world) const {
    static const Ref<Program> tinted = Program::builtIn(tintedPicture);
    static const Ref<Program> untinted = Program::builtIn(ownColours);
    static const Ref<Program> plain = Program::builtIn(noPicture);
    Program* program = !call.texture ? plain : isWhite(call) ? untinted : tinted;
    if (call.program && call.program->handle()) program = call.program;
    glUseProgram(program->handle());

    // From points, origin lower left, to -1 … 1.
    const float transform[16] = {2 / world.width, 0, 0, 0, 0, 2 / world.height, 0, 0, 0, 0, 1, 0, -1, -1, 0, 1};
    glUniformMatrix4fv(program->locate("transform"), 1, GL_FALSE, transform);
    glUniform1i(program->locate("picture"), 0);
    for (const Uniform& uniform : call.uniforms) {
        if (uniform.pair) {
            glUniform2f(program->locate(uniform.name), uniform.value.x, uniform.value.y);
        } else {
            glUniform1f(program->locate(uniform.name), uniform.value.x);
        }
    }
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, (call.texture ? call.texture.get() : Textures::get().white())->handle());
}

void Batch::draw(const Call& call, size_t endIndex) const {
    const Vertex* first = &vertices[call.firstVertex];
    glVertexAttribPointer(position, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), &first->at);
    glVertexAttribPointer(texCoord, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), &first->uv);
    glVertexAttribPointer(color, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), &first->color);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(endIndex - call.firstIndex), GL_UNSIGNED_SHORT,
                   &indices[call.firstIndex]);
}

void Batch::flush(Size world) {
    if (!isEmpty() && Canvas::get().isOpen()) {
        // A rectangle that reaches far beyond the window is none any more to such a driver.
        if (drawsInSoftware()) cut(window(world), false);
        glBindBuffer(GL_ARRAY_BUFFER, 0);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
        for (const Attribute attribute : {position, texCoord, color}) glEnableVertexAttribArray(attribute);
        glEnable(GL_BLEND);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        for (size_t i = 0; i < calls.size(); ++i) {
            const size_t first = calls[i].firstIndex;
            if (drawsInSoftware())
                keepApart(leans(&vertices[calls[i].firstVertex], {&indices[first], endOf(i) - first}));
            use(calls[i], world);
            draw(calls[i], endOf(i));
        }
    }
    clear();
}

void Batch::clear() {
    vertices.clear();
    indices.clear();
    calls.clear();
}

}  // namespace engine
