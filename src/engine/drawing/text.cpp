/*
 * Lays a string out in lines and draws it as textured quads, one layer each for shadow, glow,
 * outline and letters. Setters that affect measuring go through refresh, which breaks the lines
 * again and sets the node's size; those that affect only looks or alignment just empty the layers.
 * The next draw picks a raster density for the current scale, rebuilds the layers if they are
 * empty or the fonts' generation has moved on, and batches the quads by texture. Inner holds the
 * state that all these steps share.
 */
#include "engine/drawing/text.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/director.h"
#include "engine/drawing/canvas.h"
#include "engine/drawing/font.h"

namespace engine {
namespace {

constexpr float smallestRaster = 6;     // pixels
constexpr float smallestShare = 0.65f;  // of its size, for a text that shrinks into its box
constexpr float widestOutline = 64;     // pixels
constexpr float largestRaster = 160;    // beyond, the letters' pictures are stretched

// Canvas pixels for each window point: 1920 pixels over 960 points give 2. Falls back to 1 while
// either width is 0, so callers can divide by it.
float pixelsPerPoint() {
    const float width = Director::get().getWindowSize().width;
    const float pixels = Canvas::get().getPicture().width;
    return width > 0 && pixels > 0 ? pixels / width : 1;
}

Color4 times(Color4 a, Color4 b) {
    // Adding 127 rounds to the nearest value, and 255 acts as exactly one: 255 times 128 stays
    // 128.
    auto product = [](int x, int y) { return static_cast<uint8_t>((x * y + 127) / 255); };
    return {product(a.r, b.r), product(a.g, b.g), product(a.b, b.b), product(a.a, b.a)};
}

Color4 premultiplied(Color4 color) { return engine::premultiplied({color.r, color.g, color.b}, color.a); }

}  // namespace

struct Text::Inner {
    std::string string;
    std::string fontName;
    Font* font = &Font::get("");
    float wantedSize = 20;
    float size = 20;  // smaller where the box asks for it
    float box = 0;
    Color4 color;
    float maxWidth = 0;
    Size area;
    Align align = Align::left;
    AlignV alignV = AlignV::top;
    bool breakAnywhere = false;

    Color4 outlineColor;
    int outline = 0;
    Color4 glow{0, 0, 0, 0};
    Color4 shadow{0, 0, 0, 0};
    Vec2 shadowOffset;
    int shadowBlur = 0;

    std::u32string letters;
    std::vector<TextLine> lines;

    // The letters' places, each on whole raster pixels from the text's lower left corner.
    struct Placed {
        Glyph glyph;
        Vec2 pen;
    };
    // One of the things drawn behind or as the letters.
    struct Layer {
        GlyphLook look;
        Color4 color;   // premultiplied
        Vec2 offset;    // points
        bool ownColor;  // the node's colour doesn't tint it
        std::vector<Placed> letters;
    };
    std::vector<Layer> layers;
    float raster = 0;  // pixels a point that they are drawn for
    float shown = 0;   // pixels a point in the latest frame
    int generation = 0;

    // Uses size, not wantedSize, so all measures follow a text that was shrunk into its box.
    float lineHeight() const { return font->getLineHeight() * size; }
    float textHeight() const { return lineHeight() * lines.size(); }

    float textWidth() const {
        float widest = 0;
        for (const TextLine& line : lines) widest = std::max(widest, line.width);
        return widest;
    }

    void fitIntoBox() {
        const float wanted = textWidth();
        if (box <= 0 || wanted <= box) return;
        // The factor 0.999 leaves a little room for rounding. At size 20, a text 200 wide in a box
        // of 150 gets 20 * 0.75 * 0.999 = 14.985. In a box of 100 the floor of 0.65 applies,
        // giving size 13, and the text is still too wide.
        size *= std::max(smallestShare, box / wanted * 0.999f);
        lines = breakLines(letters, *font, size, 0, false);
        while (textWidth() > box && lines.size() == 1 && letters.size() > 2) {
            // Two letters give way to one ellipsis, so each pass shortens the text by one:
            // "abcdef" becomes "abcd…", then "abc…". Only letters changes; string keeps the full
            // text for getString.
            letters.replace(letters.size() - 2, 2, U"…");
            lines = breakLines(letters, *font, size, 0, false);
        }
    }

    // Where a line's pen starts, in points.
    Vec2 lineStart(size_t index, Size content) const {
        // Free space is negative when the text is larger than the content, so centred text then
        // sticks out equally on both sides.
        const float freeX = content.width - lines[index].width;
        const float freeY = content.height - textHeight();
        const float x = align == Align::left ? 0 : align == Align::centre ? freeX / 2 : freeX;
        const float top = content.height - (alignV == AlignV::top ? 0 : alignV == AlignV::centre ? freeY / 2 : freeY);
        // The pen sits on the baseline, one ascent below the line's top. For two lines of height
        // 24 centred in 100, the first line's top is 100 - 52 / 2 = 74.
        return {x, top - lineHeight() * index - font->getAscent() * size};
    }

    // Letters are drawn for the size they have on the screen, but not anew for every step of a running zoom.
    void chooseRaster(float scale) {
        const bool steady = scale == shown;
        shown = scale;
        // Clamps the letter height in pixels, then turns it back into pixels per point. Size 20 at
        // scale 2 gives 2; at scale 10 the height of 200 is cut to 160, which gives 8.
        const float wanted = std::clamp(size * scale, smallestRaster, largestRaster) / size;
        // While the scale is changing, the old raster serves as long as it is within a factor of
        // two. Once two frames have the same scale, the exact raster is chosen.
        if (wanted == raster || (!steady && raster > 0 && wanted < raster * 2 && raster < wanted * 2)) return;
        raster = wanted;
        layers.clear();
    }

    void addLayer(float outlinePoints, int blurPixels, Color4 layerColor, Vec2 offset, bool ownColor, Size content) {
        // Sizes go to the font as whole quarters of a raster pixel: 20 points at raster 2 become
        // 160.
        const auto quarters = [this](float points) { return static_cast<int>(std::lround(points * raster * 4)); };
        outlinePoints = std::min(outlinePoints, widestOutline / raster);
        Layer layer{
            {quarters(size), quarters(outlinePoints), blurPixels}, premultiplied(layerColor), offset, ownColor, {}};
        for (size_t i = 0; i < lines.size(); ++i) {
            const Vec2 start = lineStart(i, content);
            float x = start.x;
            for (size_t k = lines[i].begin; k < lines[i].end; ++k) {
                const Glyph& glyph = font->glyph(letters[k], layer.look);
                // A glyph without a texture adds no quad but still moves the pen.
                if (glyph.texture) {
                    // Only the stored pen is rounded. The running x stays exact, so rounding
                    // errors don't add up along the line.
                    layer.letters.push_back({glyph, {std::round(x * raster), std::round(start.y * raster)}});
                }
                x += font->advance(letters[k]) * size;
            }
        }
        layers.push_back(std::move(layer));
    }

    void build(Color4 shown, Size content) {
        // Noted before any glyph is fetched, so if the generation moves on during the build, the
        // next draw notices and builds again.
        generation = Font::getGeneration();
        layers.clear();
        if (shadow.a) {
            // The blur is kept between 0 and 24 raster pixels. The shadow also takes the outline's
            // width, so that it matches the outlined letters.
            const int blur = std::min(24, static_cast<int>(std::lround(std::max(0, shadowBlur) * raster)));
            addLayer(outline, blur, shadow, shadowOffset, true, content);
        }
        if (glow.a) {
            // The glow reaches a tenth of the size beyond the outline: 2 points at size 20, which
            // at raster 2 is a blur of 4 pixels.
            const float reach = size / 10;
            addLayer(outline + reach, std::max(1, static_cast<int>(std::lround(reach * raster))), glow, {}, true,
                     content);
        }
        if (outline > 0) addLayer(outline, 0, outlineColor, {}, true, content);
        // Comes last because draw goes through the layers in order, from back to front. This is
        // the one layer that the node's colour tints.
        addLayer(0, 0, shown, {}, false, content);
    }
};

Text* Text::create(Str string, Str font, float size, float maxWidth) {
    Text* made = make<Text>();
    made->text->fontName = font;
    made->text->font = &Font::get(font);
    made->text->wantedSize = std::max(1.0f, size);
    made->text->maxWidth = maxWidth;
    // The fields above are set directly, so this single refresh lays the text out with all of
    // them.
    made->setString(string);
    return made;
}

Text::Text() : text(std::make_unique<Inner>()) { refresh(); }

Text::~Text() = default;

std::string Text::shownString() const { return text->string; }
Color4 Text::shownColor() const { return text->color; }

void Text::refresh() {
    text->letters = toLetters(shownString());
    // Starts again from the wanted size, since fitIntoBox multiplies size and repeated refreshes
    // would otherwise shrink the text further and further.
    text->size = text->wantedSize;
    // A box overrides the area's width, which overrides maxWidth. With a box the lines are broken
    // at width 0, and fitIntoBox deals with the excess.
    const float width = text->box > 0 ? 0 : text->area.width > 0 ? text->area.width : text->maxWidth;
    text->lines = breakLines(text->letters, *text->font, text->size, width, text->breakAnywhere);
    text->fitIntoBox();
    text->layers.clear();
    // Calls the base class on purpose: Text::setContentSize leads to setArea and back here without
    // end. A side of the area that is 0 or less takes the measured text instead.
    Node::setContentSize({text->area.width > 0 ? text->area.width : text->textWidth(),
                          text->area.height > 0 ? text->area.height : text->textHeight()});
}

void Text::setString(Str string) {
    text->string = string;
    refresh();
}

std::string Text::getString() const { return text->string; }

void Text::setFontName(Str name) {
    text->fontName = name;
    text->font = &Font::get(name);
    refresh();
}

std::string Text::getFontName() const { return text->fontName; }

void Text::setFontSize(float size) {
    text->wantedSize = std::max(1.0f, size);
    refresh();
}

float Text::getFontSize() const { return text->wantedSize; }

void Text::setTextColor(Color4 color) {
    text->color = color;
    // The text colour is baked into the layers, so they have to be built again, but the lines stay
    // valid.
    text->layers.clear();
}

Color4 Text::getTextColor() const { return text->color; }

void Text::setMaxWidth(float width) {
    text->maxWidth = width;
    refresh();
}

void Text::setArea(Size area) {
    text->area = area;
    refresh();
}

Size Text::getArea() const { return text->area; }

void Text::setBox(float width) {
    // Stores the new width in any case and lays out again only if it differs.
    if (std::exchange(text->box, width) != width) refresh();
}

Rect Text::getInk() const {
    if (text->lines.empty()) return {};
    const auto widest = std::ranges::max_element(text->lines, {}, &TextLine::width);
    // The widest line has the least free space, so under each alignment no other line starts
    // further left.
    const float left = text->lineStart(widest - text->lines.begin(), getContentSize()).x;
    const float top = text->lineStart(0, getContentSize()).y + text->font->getAscent() * text->size;
    return {left, top - text->textHeight(), widest->width, text->textHeight()};
}

// A size given from outside becomes the area, so its width also decides where lines break.
void Text::setContentSize(const Size& size) { setArea(size); }

void Text::setAlignment(Align align, AlignV alignV) {
    text->align = align;
    text->alignV = alignV;
    text->layers.clear();
}

void Text::setBreakAnywhere(bool anywhere) {
    text->breakAnywhere = anywhere;
    refresh();
}

void Text::setOutline(Color4 color, int width) {
    text->outlineColor = color;
    text->outline = std::max(0, width);
    text->layers.clear();
}

void Text::setGlow(Color4 color) {
    text->glow = color;
    text->layers.clear();
}

void Text::setShadow(Color4 color, Vec2 offset, int blur) {
    text->shadow = color;
    text->shadowOffset = offset;
    text->shadowBlur = blur;
    text->layers.clear();
}

// Takes over font, colours, alignment and effects. The string, box, area and maxWidth stay this
// text's own.
void Text::copyStyle(const Text* other) {
    const Inner& from = *other->text;
    text->fontName = from.fontName;
    text->font = from.font;
    text->wantedSize = from.wantedSize;
    text->color = from.color;
    text->align = from.align;
    text->alignV = from.alignV;
    text->breakAnywhere = from.breakAnywhere;
    text->outlineColor = from.outlineColor;
    text->outline = from.outline;
    text->glow = from.glow;
    text->shadow = from.shadow;
    text->shadowOffset = from.shadowOffset;
    text->shadowBlur = from.shadowBlur;
    refresh();
}

float Text::widthOf(char32_t letter) const { return text->font->advance(letter) * text->size; }

// Gives a rectangle of width 0 and one line's height at the end of the last line. Needs at least
// one line.
Rect Text::placeBehindText() const {
    const size_t last = text->lines.size() - 1;
    const Vec2 start = text->lineStart(last, getContentSize());
    const float bottom = start.y + text->font->getAscent() * text->size - text->lineHeight();
    return {start.x + text->lines[last].width, bottom, 0, text->lineHeight()};
}

void Text::draw(Batch& batch) {
    const Transform& world = getWorldTransform();
    // The root of the determinant's absolute value is the mean scale of both axes, whatever the
    // rotation or mirroring. A scale of 0 ends the drawing below.
    const float scale = std::sqrt(std::abs(world.a * world.d - world.b * world.c)) * pixelsPerPoint();
    if (scale <= 0 || text->letters.empty()) return;
    text->chooseRaster(scale);
    if (text->layers.empty() || text->generation != Font::getGeneration()) text->build(shownColor(), getContentSize());

    // An upright text begins on a whole pixel, so that its letters are sharp.
    Vec2 shift;
    if (world.b == 0 && world.c == 0 && text->raster == text->shown) {
        const float pixel = 1 / pixelsPerPoint();
        // With half a point per pixel, a world x of 10.3 rounds to 10.5, so the shift is 0.2. It
        // is added after the world transform, equally for each letter.
        shift = {std::round(world.x / pixel) * pixel - world.x, std::round(world.y / pixel) * pixel - world.y};
    }
    const float points = 1 / text->raster;  // of a raster pixel
    const Color4 shown = getShownColor();
    // Layers with their own colour follow only the node's opacity. As their colours are
    // premultiplied, alpha has to scale all four channels.
    const Color4 opacity{shown.a, shown.a, shown.a, shown.a};

    // Static, so the buffers' memory is reused between calls. Each layer ends with a flush and
    // leaves them empty.
    static std::vector<Vertex> vertices;
    static std::vector<uint16_t> triangles;
    for (const Inner::Layer& layer : text->layers) {
        const Color4 color = times(layer.color, layer.ownColor ? opacity : shown);
        Texture* texture = nullptr;
        auto flush = [&] {
            if (!vertices.empty()) batch.add(texture, vertices, triangles, Blend::normal, getProgram());
            vertices.clear();
            triangles.clear();
        };
        for (const auto& [glyph, pen] : layer.letters) {
            // Must run before texture is reassigned, because flush draws the collected quads with
            // the old one. The limit keeps indices within 16 bits: at most 60004 vertices gather.
            if (glyph.texture != texture || vertices.size() > 60000) flush();
            texture = glyph.texture;
            // Pen and corner are in raster pixels and are scaled to points; the layer's offset is
            // in points already.
            const Vec2 low = (pen + glyph.corner) * points + layer.offset;
            const Vec2 high = low + Vec2{glyph.size.width, glyph.size.height} * points;
            const Rect& uv = glyph.uv;
            const auto first = static_cast<uint16_t>(vertices.size());
            vertices.push_back({world.apply(low) + shift, {uv.x, uv.y + uv.height}, color});
            vertices.push_back({world.apply({low.x, high.y}) + shift, {uv.x, uv.y}, color});
            vertices.push_back({world.apply(high) + shift, {uv.x + uv.width, uv.y}, color});
            vertices.push_back({world.apply({high.x, low.y}) + shift, {uv.x + uv.width, uv.y + uv.height}, color});
            for (int corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(static_cast<uint16_t>(first + corner));
        }
        flush();
    }
}

}  // namespace engine
