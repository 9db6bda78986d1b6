#pragma once

#include "engine/director.h"

struct SDL_Window;

namespace engine {

// The window or the memory that is drawn to, with its drawing context. For the layer's own use.
class Canvas {
 public:
    static Canvas& get();

    bool open(Surface, Str title, int width, int height, const Application&);
    void close();
    bool isOpen() const { return context != nullptr; }
    // Grows with each new context, so that everything kept in an older one is made again. 0: there is none.
    int contextNumber() const { return isOpen() ? number : 0; }

    // The size it was opened with. When the player changes the window, the picture keeps this shape.
    Size getShape() const { return shape; }
    // Where the picture lies in the window now, in pixels from the lower left.
    Rect getPicture() const;
    // From a share of the window's size, from the upper left, to one of the picture's, from the lower left.
    Vec2 toPicture(Vec2 share) const;
    SDL_Window* getWindow() const { return window; }

    // Frames are drawn only for pictures that are saved: time then passes much faster.
    bool onlyForPictures = false;

    void beginFrame();
    void show();
    bool savePicture(Str pngFile) const;

 private:
    SDL_Window* window = nullptr;
    void* context = nullptr;
    int number = 0;
    Size shape;
    Size getPixels() const;
};

}  // namespace engine
