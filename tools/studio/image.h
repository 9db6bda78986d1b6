#pragma once

#include <cstdint>
#include <filesystem>
#include <vector>

// Pixels as cairo keeps them: premultiplied, 0xAARRGGBB.
struct Image {
    int width = 0;
    int height = 0;
    std::vector<uint32_t> pixels;

    Image() = default;
    Image(int width, int height) : width(width), height(height), pixels(size_t(width) * height) {}

    uint32_t& at(int x, int y) { return pixels[size_t(y) * width + x]; }
    uint32_t at(int x, int y) const { return pixels[size_t(y) * width + x]; }
};

// density: pixels a point; it is noted in the file, so that the game shows the picture in its right size.
void writePng(const std::filesystem::path& file, const Image& image, int density);

struct Spot {
    int x = 0;
    int y = 0;
};

// Places pictures side by side on one page, `gap` pixels apart, each with its edge
// repeated once, so that stretched ones don't blend with their neighbours.
struct Page {
    Image image;
    std::vector<Spot> spots;
};
Page packPage(const std::vector<Image>& pictures, int gap);
