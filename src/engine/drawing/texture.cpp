#include "engine/drawing/texture.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>
#include <SDL_image.h>
#include <zlib.h>

#include <algorithm>
#include <bit>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>
#include <unordered_map>

#include "base/files.h"
#include "base/log.h"
#include "base/scheduler.h"
#include "base/seek.h"
#include "engine/drawing/canvas.h"

namespace engine {
namespace {

constexpr float largestStandIn = 2048;  // pixels a side, whatever a layout asks for

struct Pixels {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> bgra;  // premultiplied, the upper row first
    int density = 1;            // pixels a point

    Size size() const { return {static_cast<float>(width) / density, static_cast<float>(height) / density}; }
};

// A PNG file is a signature and a row of chunks: length, type, data, sum.
constexpr size_t firstChunk = 8;
constexpr size_t chunkFrame = 12;

uint32_t numberAt(const std::vector<uint8_t>& png, size_t at) {
    return uint32_t{png[at]} << 24 | uint32_t{png[at + 1]} << 16 | uint32_t{png[at + 2]} << 8 | png[at + 3];
}

std::string_view wordAt(const std::vector<uint8_t>& png, size_t at) {
    return {reinterpret_cast<const char*>(&png[at]), 4};
}

bool isPng(const std::vector<uint8_t>& file) { return file.size() >= 4 && wordAt(file, 0) == "\x89PNG"; }

// Asked first, for the picture library goes on reading for ever where a file ends too early.
bool isDamagedPng(const std::vector<uint8_t>& file) {
    if (!isPng(file)) return false;
    for (size_t chunk = firstChunk; chunk + chunkFrame <= file.size();) {
        const size_t length = numberAt(file, chunk);
        if (length > file.size() - chunk - chunkFrame) return true;
        if (crc32_z(0, &file[chunk + 4], length + 4) != numberAt(file, chunk + 8 + length)) return true;
        if (wordAt(file, chunk + 4) == "IEND") return false;
        chunk += length + chunkFrame;
    }
    return true;
}

// PNG files may note their resolution: 72 dots an inch are one pixel a point, 144 are two.
int densityOf(const std::vector<uint8_t>& png) {
    for (size_t chunk = firstChunk; chunk + 17 <= png.size(); chunk += numberAt(png, chunk) + chunkFrame) {
        const std::string_view type = wordAt(png, chunk + 4);
        if (type == "pHYs") return std::clamp(static_cast<int>(numberAt(png, chunk + 8) * 0.0254 / 72 + 0.5), 1, 4);
        if (type == "IDAT") break;
    }
    return 1;
}

void premultiply(std::vector<uint8_t>& colours) {
    for (size_t i = 0; i + 3 < colours.size(); i += 4) {
        const unsigned alpha = colours[i + 3];
        if (alpha == 255) continue;
        for (size_t channel = i; channel < i + 3; ++channel) colours[channel] = (colours[channel] * alpha + 127) / 255;
    }
}

// From red first to blue first, or back.
std::vector<uint8_t> turned(const uint8_t* colours, int width, int height) {
    std::vector<uint8_t> other(colours, colours + static_cast<size_t>(width) * height * 4);
    for (size_t i = 0; i < other.size(); i += 4) std::swap(other[i], other[i + 2]);
    return other;
}

enum class Colours { now, whenDrawn };

// While no frame is shown the size is enough; the colours are read when a picture of the game is wanted.
Colours coloursFor(const Canvas& canvas) {
    return canvas.isOpen() && !canvas.onlyForPictures ? Colours::now : Colours::whenDrawn;
}

// Allowed from any thread.
std::optional<Pixels> decode(Str path, Colours colours = Colours::now) {
    const std::vector<uint8_t> file = Files::get().readBytes(path);
    if (file.empty()) return {};
    if (isDamagedPng(file)) {
        logOnce("picture " + path, "%s: not a picture: cut off or damaged", path.c_str());
        return {};
    }
    if (colours == Colours::whenDrawn && isPng(file) && wordAt(file, firstChunk + 4) == "IHDR") {
        constexpr size_t header = firstChunk + 8;
        return Pixels{int(numberAt(file, header)), int(numberAt(file, header + 4)), {}, densityOf(file)};
    }
    [[maybe_unused]] static const int readers = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);
    SDL_Surface* raw = IMG_Load_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1);
    const bool converts = raw && raw->format->format != SDL_PIXELFORMAT_BGRA32;
    SDL_Surface* picture = converts ? SDL_ConvertSurfaceFormat(raw, SDL_PIXELFORMAT_BGRA32, 0) : raw;
    if (converts) SDL_FreeSurface(raw);
    if (!picture) {
        logOnce("picture " + path, "%s: not a picture: %s", path.c_str(), SDL_GetError());
        return {};
    }
    Pixels pixels{picture->w, picture->h, {}, densityOf(file)};
    const size_t rowBytes = static_cast<size_t>(picture->w) * 4;
    pixels.bgra.reserve(rowBytes * picture->h);
    for (int y = 0; y < picture->h; ++y) {
        const auto* row = static_cast<const uint8_t*>(picture->pixels) + static_cast<size_t>(y) * picture->pitch;
        pixels.bgra.insert(pixels.bgra.end(), row, row + rowBytes);
    }
    SDL_FreeSurface(picture);
    premultiply(pixels.bgra);
    return pixels;
}

// Decodes pictures beside the main thread, several at a time.
class Decoder {
 public:
    using Done = std::function<void(std::optional<Pixels>)>;

    static Decoder& get() {
        static auto* only = new Decoder;
        return *only;
    }

    void add(Str path, Colours colours, Done done) {
        std::lock_guard lock(mutex);
        jobs.push_back({path, colours, std::move(done)});
        changed.notify_all();
    }

    void waitUntilIdle() {
        std::unique_lock lock(mutex);
        changed.wait(lock, [this] { return jobs.empty() && busy == 0; });
    }

 private:
    struct Job {
        std::string path;
        Colours colours;
        Done done;
    };

    Decoder() {
        for (int i = 0; i < 3; ++i) std::thread([this] { work(); }).detach();
    }

    void work() {
        std::unique_lock lock(mutex);
        while (true) {
            changed.wait(lock, [this] { return !jobs.empty(); });
            const Job job = std::move(jobs.front());
            jobs.pop_front();
            ++busy;
            lock.unlock();
            job.done(decode(job.path, job.colours));
            lock.lock();
            --busy;
            changed.notify_all();
        }
    }

    std::mutex mutex;
    std::condition_variable changed;
    std::deque<Job> jobs;
    int busy = 0;
};

Pixels standInBox(Str name, Size size) {
    const size_t hash = std::hash<std::string>()(name);
    const uint8_t fill[3] = {static_cast<uint8_t>(90 + hash % 80), static_cast<uint8_t>(90 + hash / 80 % 80),
                             static_cast<uint8_t>(90 + hash / 6400 % 80)};
    const auto side = [](float length) { return static_cast<int>(length >= 1 ? std::min(length, largestStandIn) : 1); };
    Pixels box{side(size.width), side(size.height), {}};
    for (int y = 0; y < box.height; ++y) {
        for (int x = 0; x < box.width; ++x) {
            const bool edge = x == 0 || y == 0 || x == box.width - 1 || y == box.height - 1;
            for (const uint8_t channel : fill) box.bgra.push_back(edge ? 230 : channel);
            box.bgra.push_back(255);
        }
    }
    return box;
}

// Hands pixels to the driver with blue first, as windows have them: one that draws in software has quick ways only for
// these. The few that don't know them get red first.
void hand(const uint8_t* bgra, int width, int height, const auto& take) {
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    if (SDL_GL_ExtensionSupported("GL_EXT_texture_format_BGRA8888")) return take(GL_BGRA_EXT, bgra);
    take(GL_RGBA, turned(bgra, width, height).data());
}

}  // namespace

struct Texture::Inner {
    std::vector<uint8_t> bgra;  // kept when no file has it
    bool fromFile = false;
    GLuint name = 0;
    int context = 0;  // the one that knows the name
    bool keepsSmallerCopies = false;
    bool canBeHalved = false;

    void upload(int width, int height, const uint8_t* pixels) {
        const bool isNew = context != Canvas::get().contextNumber();
        if (isNew) glGenTextures(1, &name);
        context = Canvas::get().contextNumber();
        glBindTexture(GL_TEXTURE_2D, name);
        hand(pixels, width, height, [&](GLenum order, const uint8_t* given) {
            glTexImage2D(GL_TEXTURE_2D, 0, GLint(order), width, height, 0, order, GL_UNSIGNED_BYTE, given);
        });
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        canBeHalved = std::has_single_bit(unsigned(width)) && std::has_single_bit(unsigned(height));
        if (keepsSmallerCopies) makeSmallerCopies();
    }

    void makeSmallerCopies() {
        if (!canBeHalved) return;
        glBindTexture(GL_TEXTURE_2D, name);
        glGenerateMipmap(GL_TEXTURE_2D);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
    }
};

Texture::Texture() : inner(std::make_unique<Inner>()) {}

Texture::~Texture() {
    if (inner->name && inner->context == Canvas::get().contextNumber()) glDeleteTextures(1, &inner->name);
}

void Texture::keepSmallerCopies() {
    if (inner->keepsSmallerCopies) return;
    inner->keepsSmallerCopies = true;
    if (inner->name && inner->context == Canvas::get().contextNumber()) inner->makeSmallerCopies();
}

unsigned Texture::handle() {
    const int context = Canvas::get().contextNumber();
    if (context == 0) return 0;
    if (inner->context == context) return inner->name;
    if (!inner->fromFile) {
        inner->upload(static_cast<int>(pixels.width), static_cast<int>(pixels.height), inner->bgra.data());
    } else if (const auto again = decode(key); again && again->size() == pixels) {
        inner->upload(again->width, again->height, again->bgra.data());
    } else {
        inner->upload(1, 1, std::vector<uint8_t>(4, 255).data());
    }
    return inner->name;
}

struct Textures::Inner {
    std::unordered_map<std::string, Ref<Texture>> textures;
    std::unordered_map<std::string, std::vector<Fn<Texture*>>> waiting;
    std::unordered_map<std::string, Ref<Texture>> standIns;
    std::vector<std::string> missing;

    Texture* keep(Str key, Pixels pixels, bool fromFile) {
        Ref<Texture>& place = textures[key];
        if (!place) place = Ref<Texture>::adopt(new Texture);
        fill(*place, key, std::move(pixels), fromFile);
        return place;
    }

    static void fill(Texture& texture, Str key, Pixels pixels, bool fromFile) {
        texture.key = key;
        texture.pixels = pixels.size();
        texture.inner->fromFile = fromFile;
        if (Canvas::get().isOpen() && !pixels.bgra.empty())
            texture.inner->upload(pixels.width, pixels.height, pixels.bgra.data());
        texture.inner->bgra = fromFile ? std::vector<uint8_t>() : std::move(pixels.bgra);
    }

    void answer(Str path, std::optional<Pixels> pixels) {
        const auto handlers = waiting.extract(path);
        Ref<Texture> texture = textures.contains(path) ? textures[path].get() : nullptr;
        if (!texture && pixels) texture = keep(path, std::move(*pixels), true);
        for (const auto& handler : handlers.mapped()) handler(texture);
    }
};

Textures::Textures() : inner(std::make_unique<Inner>()) {}
Textures::~Textures() = default;

Textures& Textures::get() {
    static auto* only = new Textures;
    return *only;
}

Texture* Textures::load(Str path) {
    if (Texture* known = find(path)) return known;
    std::optional<Pixels> pixels = decode(path, coloursFor(Canvas::get()));
    return pixels ? inner->keep(path, std::move(*pixels), true) : nullptr;
}

Texture* Textures::find(Str key) const { return base::seek(inner->textures, key); }

void Textures::loadAsync(Str path, Fn<Texture*> done) {
    if (Texture* known = find(path)) return done(known);
    auto& handlers = inner->waiting[path];
    handlers.push_back(std::move(done));
    if (handlers.size() > 1) return;
    Decoder::get().add(path, coloursFor(Canvas::get()), [this, path](std::optional<Pixels> pixels) {
        runOnMainThread([this, path, pixels = std::move(pixels)] { inner->answer(path, pixels); });
    });
}

void Textures::waitForDecoding() { Decoder::get().waitUntilIdle(); }

Texture* Textures::add(Str key, int width, int height, const uint8_t* rgba) {
    Pixels pixels{width, height, turned(rgba, width, height)};
    premultiply(pixels.bgra);
    return inner->keep(key, std::move(pixels), false);
}

void Textures::paint(Texture* texture, int x, int y, int width, int height, const uint8_t* rgba) {
    std::vector<uint8_t> part = turned(rgba, width, height);
    premultiply(part);
    Texture::Inner& whole = *texture->inner;
    const int rowLength = static_cast<int>(texture->pixels.width);
    if (whole.bgra.empty() || x < 0 || y < 0 || x + width > rowLength || y + height > texture->pixels.height) return;
    const size_t rowBytes = static_cast<size_t>(width) * 4;
    for (int row = 0; row < height; ++row) {
        std::copy_n(&part[row * rowBytes], rowBytes, &whole.bgra[(static_cast<size_t>(y + row) * rowLength + x) * 4]);
    }
    if (whole.context == 0 || whole.context != Canvas::get().contextNumber()) return;
    glBindTexture(GL_TEXTURE_2D, whole.name);
    hand(part.data(), width, height, [&](GLenum order, const uint8_t* given) {
        glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, order, GL_UNSIGNED_BYTE, given);
    });
}

Texture* Textures::white() {
    static const Ref<Texture> texture = [] {
        Ref<Texture> made = Ref<Texture>::adopt(new Texture);
        Inner::fill(*made, "white", {1, 1, std::vector<uint8_t>(4, 255)}, false);
        return made;
    }();
    return texture;
}

Texture* Textures::standIn(Str name, Size size) {
    Ref<Texture>& place = inner->standIns[name];
    if (!place) {
        // A broken one was named when it was read.
        if (!Files::get().exists(name)) logError("%s: no such picture", name.c_str());
        inner->missing.push_back(name);
        place = Ref<Texture>::adopt(new Texture);
        place->standIn = true;
        Inner::fill(*place, name, standInBox(name, size), false);
    }
    return place;
}

bool Textures::hasStandIn(Str name) const { return inner->standIns.contains(name); }

const std::vector<std::string>& Textures::missing() const { return inner->missing; }

void Textures::remove(Str key) { inner->textures.erase(key); }

void Textures::removeUnused() {
    std::erase_if(inner->textures, [](const auto& entry) { return entry.second->refCount() == 1; });
}

}  // namespace engine
