/*
 * Packs pictures onto one page and writes images as PNG. packPage chooses a width, lays the
 * pictures out in rows and has place copy each with its repeated edge; writePng turns rows from
 * premultiplied to straight colour on their way to libpng. Spots come back in the order of the
 * pictures given, whatever order the packing used.
 */
#include "image.h"

#include <png.h>

#include <algorithm>
#include <cstdio>
#include <memory>
#include <numeric>
#include <stdexcept>

namespace {

constexpr int inchesPerMetre = 39;
constexpr int baseResolution = 72;

std::vector<uint8_t> straightRow(const Image& image, int y) {
    std::vector<uint8_t> row(size_t(image.width) * 4);
    for (int x = 0; x < image.width; ++x) {
        const uint32_t pixel = image.at(x, y);
        const unsigned alpha = pixel >> 24;
        uint8_t* out = &row[size_t(x) * 4];
        for (int channel = 0; channel < 3; ++channel) {
            const unsigned value = pixel >> (16 - 8 * channel) & 255;
            // Undoes the premultiplying with rounding: alpha 128 and value 64 give (16320 + 64) /
            // 128 = 128. Alpha 0 would divide by zero, and a value above its alpha would overflow
            // the byte.
            out[channel] = alpha ? std::min(255u, (value * 255 + alpha / 2) / alpha) : 0;
        }
        out[3] = alpha;
    }
    return row;
}

// Runs one pixel past each side and clamps back inside, so the spot needs a free pixel all round
// and neighbours need two between them, or one border overwrites the other.
void place(Image& page, const Image& picture, Spot spot) {
    for (int y = -1; y <= picture.height; ++y) {
        for (int x = -1; x <= picture.width; ++x) {
            page.at(spot.x + x, spot.y + y) =
                picture.at(std::clamp(x, 0, picture.width - 1), std::clamp(y, 0, picture.height - 1));
        }
    }
}

}  // namespace

void writePng(const std::filesystem::path& file, const Image& image, int density) {
    std::filesystem::create_directories(file.parent_path());
    std::unique_ptr<FILE, int (*)(FILE*)> out(std::fopen(file.c_str(), "wb"), std::fclose);
    if (!out) throw std::runtime_error("cannot write " + file.string());

    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    png_init_io(png, out.get());
    png_set_compression_level(png, 2);
    png_set_filter(png, PNG_FILTER_TYPE_BASE, PNG_FILTER_SUB);  // quick, and flat colours pack well with it
    png_set_IHDR(png, info, image.width, image.height, 8, PNG_COLOR_TYPE_RGBA, PNG_INTERLACE_NONE,
                 PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    // pHYs counts whole pixels per metre: density 1 gives 72 * 39 = 2808.
    const unsigned resolution = density * baseResolution * inchesPerMetre;
    png_set_pHYs(png, info, resolution, resolution, PNG_RESOLUTION_METER);
    png_write_info(png, info);
    for (int y = 0; y < image.height; ++y) png_write_row(png, straightRow(image, y).data());
    png_write_end(png, info);
    png_destroy_write_struct(&png, &info);
}

Page packPage(const std::vector<Image>& pictures, int gap) {
    std::vector<size_t> order(pictures.size());
    std::iota(order.begin(), order.end(), 0);
    // Pictures of like height share a row, which wastes less of it; equal ones keep their order.
    std::stable_sort(order.begin(), order.end(),
                     [&](size_t a, size_t b) { return pictures[a].height > pictures[b].height; });

    double area = 0;
    int widest = 0;
    for (const Image& picture : pictures) {
        area += double(picture.width + gap) * (picture.height + gap);
        widest = std::max(widest, picture.width + 2 * gap);
    }
    // A guess from the area, doubled until the widest picture also fits with a gap on both sides.
    // Four of 60x60 with gap 4 get 128, yet just one fits in a row, as 68 + 60 + 4 > 128; the
    // height then grows to 260 to hold them.
    int width = 64;
    while (width < widest || double(width) * width < area) width *= 2;

    Page page;
    page.spots.resize(pictures.size());
    int x = gap, y = gap, rowHeight = 0;
    for (size_t index : order) {
        const Image& picture = pictures[index];
        if (x + picture.width + gap > width) {
            x = gap;
            y += rowHeight + gap;
            rowHeight = 0;
        }
        page.spots[index] = {x, y};
        x += picture.width + gap;
        rowHeight = std::max(rowHeight, picture.height);
    }
    page.image = Image(width, (y + rowHeight + gap + 3) / 4 * 4);
    for (size_t index = 0; index < pictures.size(); ++index) {
        // A picture without width has no edge to repeat: clamp would get -1 as its upper bound.
        if (pictures[index].width) place(page.image, pictures[index], page.spots[index]);
    }
    return page;
}
