#include "engine/drawing/canvas.h"

#include <GLES2/gl2.h>
#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <cmath>

#include "base/log.h"

namespace engine {
namespace {

// The driver stays loaded when a window closes, until another kind of surface is asked for.
bool startVideo(Surface surface) {
    static Surface started = Surface::none;
    if (started == surface) return true;
    if (started != Surface::none) SDL_QuitSubSystem(SDL_INIT_VIDEO);
    if (surface == Surface::offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    started = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 ? surface : Surface::none;
    return started == surface;
}

void askForBits(const Application& wanted) {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_RED_SIZE, wanted.red);
    SDL_GL_SetAttribute(SDL_GL_GREEN_SIZE, wanted.green);
    SDL_GL_SetAttribute(SDL_GL_BLUE_SIZE, wanted.blue);
    SDL_GL_SetAttribute(SDL_GL_ALPHA_SIZE, wanted.alpha);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 0);
}

}  // namespace

Canvas& Canvas::get() {
    static auto* only = new Canvas;
    return *only;
}

bool Canvas::open(Surface surface, Str title, int width, int height, const Application& wanted) {
    close();
    if (surface == Surface::none) return false;
    if (!startVideo(surface)) {
        logError("No drawing: %s", SDL_GetError());
        return false;
    }
    askForBits(wanted);
    Uint32 flags = SDL_WINDOW_OPENGL;
    if (surface == Surface::window) flags |= SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
    if (window) context = SDL_GL_CreateContext(window);
    if (!context) {
        logError("No drawing: %s", SDL_GetError());
        close();
        return false;
    }
    ++number;
    shape = getPixels();
    SDL_GL_SetSwapInterval(surface == Surface::window ? 1 : 0);
    return true;
}

void Canvas::close() {
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    context = nullptr;
    window = nullptr;
    shape = {};
}

Size Canvas::getPixels() const {
    int width = 0;
    int height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    return {static_cast<float>(width), static_cast<float>(height)};
}

Rect Canvas::getPicture() const {
    if (!isOpen()) return {};
    const Size pixels = getPixels();
    const float scale = std::min(pixels.width / shape.width, pixels.height / shape.height);
    const float width = std::round(shape.width * scale);
    const float height = std::round(shape.height * scale);
    return {std::floor((pixels.width - width) / 2), std::floor((pixels.height - height) / 2), width, height};
}

Vec2 Canvas::toPicture(Vec2 share) const {
    const Size pixels = getPixels();
    const Rect picture = getPicture();
    return {(share.x * pixels.width - picture.x) / picture.width,
            ((1 - share.y) * pixels.height - picture.y) / picture.height};
}

void Canvas::beginFrame() {
    const Rect picture = getPicture();
    glViewport(static_cast<int>(picture.x), static_cast<int>(picture.y), static_cast<int>(picture.width),
               static_cast<int>(picture.height));
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Canvas::show() { SDL_GL_SwapWindow(window); }

bool Canvas::savePicture(Str pngFile) const {
    if (!isOpen()) return false;
    const Rect shown = getPicture();
    const int width = static_cast<int>(shown.width);
    const int height = static_cast<int>(shown.height);
    std::vector<uint8_t> pixels(static_cast<size_t>(width) * height * 4);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(static_cast<int>(shown.x), static_cast<int>(shown.y), width, height, GL_RGBA, GL_UNSIGNED_BYTE,
                 pixels.data());

    SDL_Surface* picture = SDL_CreateRGBSurfaceWithFormat(0, width, height, 24, SDL_PIXELFORMAT_RGB24);
    if (!picture) return false;
    for (int y = 0; y < height; ++y) {
        const uint8_t* from = &pixels[static_cast<size_t>(height - 1 - y) * width * 4];
        uint8_t* to = static_cast<uint8_t*>(picture->pixels) + static_cast<size_t>(y) * picture->pitch;
        for (int x = 0; x < width; ++x, from += 4, to += 3) std::copy_n(from, 3, to);
    }
    const bool saved = IMG_SavePNG(picture, pngFile.c_str()) == 0;
    if (!saved) logError("%s: can't be written: %s", pngFile.c_str(), IMG_GetError());
    SDL_FreeSurface(picture);
    return saved;
}

}  // namespace engine
