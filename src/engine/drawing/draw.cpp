#include "engine/drawing/draw.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <cstring>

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
varying vec2 uv;
varying vec4 tint;
void main() {
    uv = texCoord;
    tint = color;
    gl_Position = transform * vec4(position, 0.0, 1.0);
})";

const char* const plainFragmentShader = R"(
precision mediump float;
varying vec2 uv;
varying vec4 tint;
uniform sampler2D picture;
void main() {
    gl_FragColor = texture2D(picture, uv) * tint;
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

Ref<Program> Program::builtIn() {
    const Ref<Program> made = Ref<Program>::adopt(new Program);
    made->inner->vertexName = made->inner->fragmentName = "built-in shader";
    made->inner->vertexSource = plainVertexShader;
    made->inner->fragmentSource = plainFragmentShader;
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

bool Batch::covers(Vec2 point) const {
    for (size_t c = 0; c < calls.size(); ++c) {
        const Call& call = calls[c];
        const size_t end = c + 1 < calls.size() ? calls[c + 1].firstIndex : indices.size();
        for (size_t i = call.firstIndex; i + 2 < end; i += 3) {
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

void Batch::use(const Call& call, Size world) const {
    static const Ref<Program> plain = Program::builtIn();
    Program* program = call.program && call.program->handle() ? call.program : plain;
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
        glBindBuffer(GL_ARRAY_BUFFER, 0);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
        for (const Attribute attribute : {position, texCoord, color}) glEnableVertexAttribArray(attribute);
        glEnable(GL_BLEND);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        for (size_t i = 0; i < calls.size(); ++i) {
            use(calls[i], world);
            draw(calls[i], i + 1 < calls.size() ? calls[i + 1].firstIndex : indices.size());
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
