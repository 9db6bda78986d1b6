#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/drawing/texture.h"

namespace engine {

std::u32string toLetters(std::string_view utf8);
std::string toUtf8(std::u32string_view letters);

// A letter as a part of a texture, placed from the pen's position on the base line. All in raster pixels.
struct Glyph {
    Texture* texture = nullptr;  // null: nothing to draw, as for a blank
    Rect uv;                     // 0…1, from the upper left
    Vec2 corner;                 // lower left
    Size size;
};

// How a letter is drawn into the glyph textures.
struct GlyphLook {
    int size = 0;     // quarters of a pixel
    int outline = 0;  // grown by so many quarters of a pixel
    int blur = 0;     // pixels
    bool operator==(const GlyphLook&) const = default;
};

// One font file, with the built-in font behind it for letters that it lacks. Measures are in shares of the font size.
class Font {
 public:
    // "" is the built-in font, "bold" its heavier cut, all else a file. A missing or broken file is logged once, and
    // the built-in font stands in.
    static Font& get(Str name);

    float getAscent() const { return ascent; }  // base line to upper edge
    float getLineHeight() const { return lineHeight; }
    float advance(char32_t letter);
    const Glyph& glyph(char32_t letter, GlyphLook look);

    // Changes when textures were emptied: glyphs taken before are void.
    static int getGeneration();

    ~Font();

 private:
    struct Face;
    struct Key {
        char32_t letter;
        GlyphLook look;
        bool operator==(const Key&) const = default;
    };
    struct KeyHash {
        size_t operator()(const Key&) const;
    };
    Font() = default;
    const Face* faceFor(char32_t letter, unsigned& index) const;
    bool isThickened(const Face*) const;
    void draw(char32_t letter, GlyphLook look, Glyph& glyph) const;

    std::vector<std::shared_ptr<Face>> faces;  // the first that has a letter draws it
    bool bold = false;                         // then faces without a heavy cut are thickened
    float ascent = 0.8f;
    float lineHeight = 1.2f;
    std::unordered_map<char32_t, float> advances;
    std::unordered_map<Key, Glyph, KeyHash> glyphs;
    int generation = 0;
};

struct TextLine {
    size_t begin = 0;  // letters
    size_t end = 0;    // without the blank it was broken at
    float width = 0;
};

// Breaks at blanks and between Chinese letters, and inside a word when it is wider than a whole line or anywhere is
// set. The first line has less room by what stands before it. Width 0: breaks only at line ends.
std::vector<TextLine> breakLines(std::u32string_view text, Font& font, float size, float width, bool anywhere = false,
                                 float before = 0);

}  // namespace engine
