#include "engine/drawing/draw.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <cstring>
#include <tuple>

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
varying vec2 vu;
void main() {
    tint = color;
    uv = texCoord;
    vu = texCoord.yx;
    gl_Position = transform * vec4(position, 0.0, 1.0);
})";

// A driver that draws in software has a quick way for upright rectangles. It asks for full precision, a result that is
// a plain variable, and coordinates that aren't taken as they come; older ones take whatever comes first for the tint.
const char* const newVertexLanguage = "#version 300 es\n#define attribute in\n#define varying out\n";
const char* const newLanguage =
    "#version 300 es\n#define varying in\n#define texture2D texture\nout highp vec4 result;";
const char* const oldLanguage = "#define result gl_FragColor\n";
const char* const givenToAll = R"(
precision highp float;
precision highp sampler2D;
varying vec4 tint;
varying vec2 vu;
uniform sampler2D picture;
uniform vec4 onlyTint;
)";
const char* const ownColours = "void main() { result = texture2D(picture, vu.yx); }";
const char* const oneTint = "void main() { result = texture2D(picture, vu.yx) * onlyTint; }";
const char* const manyTints = "void main() { result = texture2D(picture, vu.yx) * tint; }";
const char* const noPicture = "void main() { result = onlyTint; }";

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

// --- Outlines ---

using Outline = Area::Outline;

// Whether a triangle and a further corner are a parallelogram, its picture too.
bool isParallelogram(std::span<const Vertex> triangle, const Vertex& corner) {
    const Vec2 gap = triangle[0].at + triangle[2].at - triangle[1].at - corner.at;
    const Vec2 shift = triangle[0].uv + triangle[2].uv - triangle[1].uv - corner.uv;
    return triangle.size() == 3 && gap.length() < 0.01f && shift.length() < 1e-5f;
}

// Positive where the way from one point over the next to the third turns right.
float turnRight(Vec2 from, Vec2 over, Vec2 to) {
    return (over.y - from.y) * (to.x - from.x) - (over.x - from.x) * (to.y - from.y);
}

bool staysConvex(std::span<const Vertex> outline, const Vertex& corner) {
    const Vec2 first = outline[0].at;
    const Vec2 last = outline.back().at;
    const float turn = turnRight(first, outline[1].at, outline[2].at);
    return turn * turnRight(outline[outline.size() - 2].at, last, corner.at) >= 0 &&
           turn * turnRight(last, corner.at, first) >= 0 && turn * turnRight(corner.at, first, outline[1].at) >= 0;
}

Outline outlineOf(std::span<const Vertex> shape) {
    Outline outline;
    float area = 0;
    for (const Vertex& corner : shape) {
        if (!outline.empty()) area += turnRight(outline[0], outline.back(), corner.at);
        outline.push_back(corner.at);
    }
    if (area < 0) std::ranges::reverse(outline);
    return area == 0 ? Outline() : outline;
}

// A point of a shape whose first three corners tell its colours. Seen from the middle one, so that what an upright
// rectangle shows stays upright, too.
Vertex pointOf(std::span<const Vertex> shape, Vec2 at) {
    const auto& [first, middle, last] = std::tie(shape[0], shape[1], shape[2]);
    const float whole = turnRight(middle.at, first.at, last.at);
    const float toFirst = turnRight(middle.at, at, last.at) / whole;
    const float toLast = turnRight(middle.at, first.at, at) / whole;
    const auto mix = [&](float a, float b, float c) { return b + (a - b) * toFirst + (c - b) * toLast; };
    const auto part = [&](uint8_t a, uint8_t b, uint8_t c) {
        return static_cast<uint8_t>(std::clamp(mix(a, b, c) + 0.5f, 0.0f, 255.0f));
    };
    return {at,
            {mix(first.uv.x, middle.uv.x, last.uv.x), mix(first.uv.y, middle.uv.y, last.uv.y)},
            {part(first.color.r, middle.color.r, last.color.r), part(first.color.g, middle.color.g, last.color.g),
             part(first.color.b, middle.color.b, last.color.b), part(first.color.a, middle.color.a, last.color.a)}};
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
    const bool isNew = std::strstr(reinterpret_cast<const char*>(glGetString(GL_VERSION)), "OpenGL ES 3");
    const Ref<Program> made = Ref<Program>::adopt(new Program);
    made->inner->vertexName = made->inner->fragmentName = "built-in shader";
    made->inner->vertexSource = (isNew ? newVertexLanguage : "") + std::string(plainVertexShader);
    made->inner->fragmentSource = (isNew ? newLanguage : oldLanguage) + std::string(givenToAll) + body;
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

void Batch::addShape(Texture* texture, std::span<const Vertex> corners, Blend blend, Program* program,
                     std::span<const Uniform> uniforms) {
    std::vector<uint16_t> triangles;
    for (uint16_t i = 2; i < corners.size(); ++i) {
        for (const int corner : {0, i - 1, int{i}}) triangles.push_back(static_cast<uint16_t>(corner));
    }
    add(texture, corners, triangles, blend, program, uniforms);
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

// Triangles around a common corner are one shape as long as the next corner fits. Flat ones are left out.
void Batch::eachShape(const Call& call, bool (*fits)(std::span<const Vertex>, const Vertex&), const auto& use) const {
    std::vector<Vertex> shape;
    const auto finish = [&] {
        if (const Outline outline = outlineOf(shape); !outline.empty()) use(shape, outline);
    };
    for (size_t i = call.firstIndex; i + 2 < endOf(call); i += 3) {
        const auto corner = [&](size_t place) { return vertices[call.firstVertex + indices[i + place]]; };
        const bool goesOn = !shape.empty() && indices[i] == indices[i - 3] && indices[i + 1] == indices[i - 1];
        if (!goesOn || !fits(shape, corner(2))) {
            finish();
            shape = {corner(0), corner(1)};
        }
        shape.push_back(corner(2));
    }
    finish();
}

Area Batch::covered() const {
    Area area;
    for (const Call& call : calls) {
        eachShape(call, staysConvex, [&](const auto&, const Outline& outline) { area.add(outline); });
    }
    return area;
}

void Batch::addWithin(const Area& area, const Batch& other) {
    std::vector<Vertex> points;
    for (const Call& call : other.calls) {
        other.eachShape(call, isParallelogram, [&](const auto& shape, const Outline& outline) {
            for (const Outline& part : area.parts) {
                points.clear();
                for (const Vec2 at : Area::common(outline, part)) points.push_back(pointOf(shape, at));
                addShape(call.texture, points, Blend::normal, call.program, call.uniforms);
            }
        });
    }
}

size_t Batch::endOf(const Call& call) const {
    return &call == &calls.back() ? indices.size() : (&call + 1)->firstIndex;
}

bool Batch::hasOneColour(const Call& call) const {
    const auto colourAt = [&](size_t index) { return vertices[call.firstVertex + indices[index]].color; };
    for (size_t i = call.firstIndex; i < endOf(call); ++i) {
        if (colourAt(i) != colourAt(call.firstIndex)) return false;
    }
    return true;
}

void Batch::use(const Call& call, Size world) const {
    static const Ref<Program> own = Program::builtIn(ownColours);
    static const Ref<Program> toned = Program::builtIn(oneTint);
    static const Ref<Program> tinted = Program::builtIn(manyTints);
    static const Ref<Program> plain = Program::builtIn(noPicture);
    const Color4 tint = vertices[call.firstVertex + indices[call.firstIndex]].color;
    Program* program = !hasOneColour(call) ? tinted : !call.texture ? plain : tint == Color4{} ? own : toned;
    if (call.program && call.program->handle()) program = call.program;
    glUseProgram(program->handle());

    // From points, origin lower left, to -1 … 1.
    const float transform[16] = {2 / world.width, 0, 0, 0, 0, 2 / world.height, 0, 0, 0, 0, 1, 0, -1, -1, 0, 1};
    glUniformMatrix4fv(program->locate("transform"), 1, GL_FALSE, transform);
    glUniform1i(program->locate("picture"), 0);
    glUniform4f(program->locate("onlyTint"), tint.r / 255.0f, tint.g / 255.0f, tint.b / 255.0f, tint.a / 255.0f);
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

void Batch::draw(const Call& call) const {
    const Vertex* first = &vertices[call.firstVertex];
    glVertexAttribPointer(position, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), &first->at);
    glVertexAttribPointer(texCoord, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), &first->uv);
    glVertexAttribPointer(color, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), &first->color);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(endOf(call) - call.firstIndex), GL_UNSIGNED_SHORT,
                   &indices[call.firstIndex]);
}

void Batch::flush(Size world) {
    if (!isEmpty() && Canvas::get().isOpen()) {
        glBindBuffer(GL_ARRAY_BUFFER, 0);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
        for (const Attribute attribute : {position, texCoord, color}) glEnableVertexAttribArray(attribute);
        glEnable(GL_BLEND);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        for (const Call& call : calls) {
            use(call, world);
            draw(call);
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
