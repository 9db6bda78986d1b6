#include "app/workshop/moves/Strip.h"

#include <SDL_image.h>

#include "engine/director.h"

Strip::Strip(std::string file) : file(std::move(file)), sheet(nullptr, SDL_FreeSurface) {}

void Strip::takePicture() {
    constexpr int columns = 4;
    constexpr Uint32 format = SDL_PIXELFORMAT_RGB888;
    if (taken == pictures || !engine::Director::get().saveFrame(file)) return;
    const Picture saved(IMG_Load(file.c_str()), SDL_FreeSurface);
    if (!saved) return;
    const Picture frame(SDL_ConvertSurfaceFormat(saved.get(), format, 0), SDL_FreeSurface);
    const int width = saved->w / 2;
    const int height = saved->h / 2;
    if (!sheet)
        sheet.reset(SDL_CreateRGBSurfaceWithFormat(0, columns * width, pictures / columns * height, 32, format));
    const SDL_Rect place{taken % columns * width, taken / columns * height, width, height};
    SDL_SoftStretchLinear(frame.get(), nullptr, sheet.get(), &place);
    ++taken;
}

bool Strip::save() const { return sheet && IMG_SavePNG(sheet.get(), file.c_str()) == 0; }
