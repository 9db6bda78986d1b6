/*
 * Lays a short text out in the middle of a box and adds one quad per visible letter to the batch.
 * The size is found by breaking the text into lines at ever smaller sizes; the text is then broken
 * once more at the chosen size and drawn line by line from the top.
 */
#include "engine/drawing/label.h"

#include "engine/drawing/font.h"

namespace engine {
namespace {

constexpr int rasterSize = 20;  // one for all labels; they are scaled from it

// "ui/common/star.png" is known as "star".
std::u32string shortName(Str picture) {
    // Without a slash rfind gives npos, and adding 1 wraps to 0, so the whole name is taken.
    const size_t start = picture.rfind('/') + 1;
    const std::string file = picture.substr(start);
    return toLetters(file.substr(0, file.rfind('.')));
}

// The largest size at which the text fits into the box.
float fittingSize(std::u32string_view text, Font& font, Size box) {
    // Tries 24, 22 and so on down to 10. Size 8 is the fallback and is not measured, so a long
    // text may then overrun the box.
    for (float size = 24; size > 8; size -= 2) {
        const auto lines = breakLines(text, font, size, box.width, true);
        if (static_cast<float>(lines.size()) * size * font.getLineHeight() <= box.height) return size;
    }
    return 8;
}

}  // namespace

void drawLabel(Batch& batch, Str picture, const Transform& world, Size box, Color4 shown) {
    if (box.width < 8 || box.height < 8) return;
    Font& font = Font::get("");
    const std::u32string text = shortName(picture);
    const float size = fittingSize(text, font, box);
    const float points = size / rasterSize;  // of a raster pixel
    const auto lines = breakLines(text, font, size, box.width, true);
    const float lineHeight = size * font.getLineHeight();
    // The base line of the first line, with y growing upwards. In a box 40 high, two lines at size
    // 10 and line height 1.2 take 24, so their top is at 32; an ascent of 0.8 puts the base line
    // at 24.
    float y = (box.height + lineHeight * static_cast<float>(lines.size())) / 2 - size * font.getAscent();

    for (const TextLine& line : lines) {
        float x = (box.width - line.width) / 2;
        for (size_t i = line.begin; i < line.end; ++i) {
            // The look counts in quarters of a pixel, hence times four.
            const Glyph& glyph = font.glyph(text[i], {rasterSize * 4, 0, 0});
            const Vec2 low = Vec2(x, y) + glyph.corner * points;
            const Vec2 high = low + Vec2(glyph.size.width, glyph.size.height) * points;
            const float right = glyph.uv.x + glyph.uv.width;
            const float lower = glyph.uv.y + glyph.uv.height;
            if (glyph.texture) {
                // Texture coordinates count from the top, so the low corners take the greater one.
                batch.addQuad(glyph.texture, {{world.apply(low), {glyph.uv.x, lower}, shown},
                                              {world.apply({low.x, high.y}), {glyph.uv.x, glyph.uv.y}, shown},
                                              {world.apply(high), {right, glyph.uv.y}, shown},
                                              {world.apply({high.x, low.y}), {right, lower}, shown}});
            }
            x += font.advance(text[i]) * size;
        }
        y -= lineHeight;
    }
}

}  // namespace engine
