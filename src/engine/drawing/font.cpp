#include "engine/drawing/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>

#include "base/files.h"
#include "base/log.h"
#include "base/scheduler.h"

namespace engine {
namespace {

constexpr int pageSize = 1024;
constexpr size_t mostPages = 8;        // then all are emptied: whatever is still shown is drawn again
constexpr float boldness = 1 / 28.0f;  // how much a letter is thickened where a font has no heavy cut, in font sizes
const std::string boldFont = "fonts/bold.ttf";

// Searched in this order; the first that is there is the built-in font, the others fill its gaps.
const char* const builtInFonts[] = {
    "fonts/builtin.ttf",
    "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc",
    "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf",
};

FT_Library library() {
    static FT_Library one = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return one;
}

// Textures that letters are drawn into, row by row.
class GlyphPages {
 public:
    static GlyphPages& get() {
        static auto* only = new GlyphPages;
        return *only;
    }

    int generation = 1;

    void put(const std::vector<uint8_t>& coverage, int width, int height, Glyph& glyph) {
        if (width >= pageSize || height >= pageSize) return;
        if (x + width + 1 > pageSize) nextRow();
        if (pages.empty() || y + height + 1 > pageSize) nextPage();
        std::vector<uint8_t> rgba(coverage.size() * 4, 255);
        for (size_t i = 0; i < coverage.size(); ++i) rgba[i * 4 + 3] = coverage[i];
        Texture* page = pages.back();
        Textures::get().paint(page, x, y, width, height, rgba.data());
        glyph.texture = page;
        glyph.uv = {float(x) / pageSize, float(y) / pageSize, float(width) / pageSize, float(height) / pageSize};
        x += width + 1;
        rowHeight = std::max(rowHeight, height);
    }

 private:
    void empty() {
        for (const Ref<Texture>& page : pages) Textures::get().remove(page->key);
        pages.clear();
        ++generation;
    }

    void nextRow() {
        x = 0;
        y += rowHeight + 1;
        rowHeight = 0;
    }

    void nextPage() {
        const std::vector<uint8_t> blank(size_t{pageSize} * pageSize * 4, 0);
        const std::string key = "glyphs " + std::to_string(generation) + "." + std::to_string(pages.size());
        pages.emplace_back(Textures::get().add(key, pageSize, pageSize, blank.data()));
        x = y = rowHeight = 0;
        // Between frames, for what is being drawn still needs its letters.
        if (pages.size() == mostPages) runOnMainThread([this] { empty(); });
    }

    std::vector<Ref<Texture>> pages;
    int x = 0, y = 0, rowHeight = 0;
};

// Three runs of a box filter come close to a soft round blur.
void blur(std::vector<uint8_t>& coverage, int width, int height, int radius) {
    std::vector<uint8_t> line;
    auto run = [&](int start, int step, int length) {
        line.resize(length);
        for (int pass = 0; pass < 3; ++pass) {
            for (int i = 0; i < length; ++i) line[i] = coverage[start + i * step];
            int sum = 0;
            const int reach = std::max(1, radius / 2);
            for (int i = -reach; i < length; ++i) {
                if (i + reach < length) sum += line[i + reach];
                if (i - reach - 1 >= 0) sum -= line[i - reach - 1];
                if (i >= 0) coverage[start + i * step] = static_cast<uint8_t>(sum / (2 * reach + 1));
            }
        }
    };
    for (int row = 0; row < height; ++row) run(row * width, 1, width);
    for (int column = 0; column < width; ++column) run(column, width, height);
}

bool isChinese(char32_t letter) { return letter >= 0x2E80; }

// Marks that belong to the letter before them.
bool mayNotBeginLine(char32_t letter) {
    return std::u32string_view(U"、。，．！？；：）」』】》〉”’…·,.!?;:)]}%").find(letter) != std::u32string_view::npos;
}

bool mayNotEndLine(char32_t letter) {
    return std::u32string_view(U"（「『【《〈“‘([{").find(letter) != std::u32string_view::npos;
}

bool mayBreakBetween(char32_t before, char32_t after) {
    if (mayNotBeginLine(after) || mayNotEndLine(before)) return false;
    return before == U' ' || isChinese(before) || isChinese(after);
}

}  // namespace

std::u32string toLetters(std::string_view utf8) {
    std::u32string letters;
    letters.reserve(utf8.size());
    for (size_t i = 0; i < utf8.size();) {
        const unsigned char first = utf8[i++];
        const int more = first < 0x80                    ? 0
                         : first >= 0xF0 && first < 0xF8 ? 3
                         : first >= 0xE0                 ? 2
                         : first >= 0xC2                 ? 1
                                                         : -1;
        char32_t letter = more == 0 ? first : more < 0 || first >= 0xF8 ? 0xFFFD : first & (0x3F >> more);
        if (letter == 0xFFFD) {
            letters += letter;
            continue;
        }
        for (int k = 0; k < more; ++k) {
            if (i >= utf8.size() || (utf8[i] & 0xC0) != 0x80) {
                letter = 0xFFFD;
                break;
            }
            letter = letter << 6 | (utf8[i++] & 0x3F);
        }
        letters += letter < 0x110000 ? letter : 0xFFFD;
    }
    return letters;
}

std::string toUtf8(std::u32string_view letters) {
    std::string text;
    for (char32_t letter : letters) {
        const int more = letter < 0x80 ? 0 : letter < 0x800 ? 1 : letter < 0x10000 ? 2 : 3;
        constexpr unsigned char lead[] = {0, 0xC0, 0xE0, 0xF0};
        text += static_cast<char>(lead[more] | letter >> (6 * more));
        for (int i = more - 1; i >= 0; --i) text += static_cast<char>(0x80 | (letter >> (6 * i) & 0x3F));
    }
    return text;
}

// A font file as FreeType reads it; the bytes stay for as long as it is used.
struct Font::Face {
    std::vector<uint8_t> bytes;
    FT_Face face = nullptr;
    bool heavy = false;

    ~Face() {
        if (face) FT_Done_Face(face);
    }

    static std::shared_ptr<Face> load(Str path) {
        auto made = std::make_shared<Face>();
        made->bytes = Files::get().readBytes(path);
        if (made->bytes.empty()) return nullptr;
        const auto size = static_cast<FT_Long>(made->bytes.size());
        if (FT_New_Memory_Face(library(), made->bytes.data(), size, 0, &made->face)) return nullptr;
        return FT_IS_SCALABLE(made->face) ? made : nullptr;
    }

    static const std::vector<std::shared_ptr<Face>>& builtIn() {
        static const auto faces = [] {
            std::vector<std::shared_ptr<Face>> found;
            for (const char* path : builtInFonts) {
                if (auto face = load(path)) found.push_back(face);
            }
            if (found.empty()) logError("no font found: install fonts-wqy-microhei");
            return found;
        }();
        return faces;
    }
};

Font::~Font() = default;

Font& Font::get(Str name) {
    static auto& fonts = *new std::map<std::string, std::unique_ptr<Font>>;
    std::unique_ptr<Font>& font = fonts[name];
    if (font) return *font;

    font.reset(new Font);
    font->bold = name == "bold";
    if (!name.empty()) {
        if (auto face = Face::load(font->bold ? boldFont : name)) {
            face->heavy = font->bold;
            font->faces.push_back(face);
        } else if (!font->bold) {
            logError("%s: not a font; the built-in one stands in", name.c_str());
        }
    }
    for (const auto& face : Face::builtIn()) font->faces.push_back(face);
    if (!font->faces.empty()) {
        const FT_Face face = font->faces[0]->face;
        const float em = std::max<float>(1, face->units_per_EM);
        font->ascent = face->ascender / em;
        font->lineHeight = (face->ascender - face->descender) / em;
    }
    return *font;
}

int Font::getGeneration() { return GlyphPages::get().generation; }

const Font::Face* Font::faceFor(char32_t letter, unsigned& index) const {
    for (const auto& face : faces) {
        index = FT_Get_Char_Index(face->face, letter);
        if (index) return face.get();
    }
    index = 0;
    return faces.empty() ? nullptr : faces[0].get();
}

bool Font::isThickened(const Face* face) const { return bold && !face->heavy; }

float Font::advance(char32_t letter) {
    const auto known = advances.find(letter);
    if (known != advances.end()) return known->second;

    if (letter < U' ') return advances[letter] = 0;
    float width = 0.5f;
    unsigned index = 0;
    if (const Face* face = faceFor(letter, index)) {
        if (!FT_Load_Glyph(face->face, index, FT_LOAD_NO_SCALE)) {
            width = float(face->face->glyph->metrics.horiAdvance) / std::max<float>(1, face->face->units_per_EM);
        }
        if (isThickened(face)) width += boldness;
    }
    return advances[letter] = width;
}

size_t Font::KeyHash::operator()(const Key& key) const {
    const size_t look = size_t(key.look.size) << 20 ^ size_t(key.look.outline) << 10 ^ size_t(key.look.blur);
    return (look << 21 ^ key.letter) * 0x9E3779B97F4A7C15ull;
}

const Glyph& Font::glyph(char32_t letter, GlyphLook look) {
    if (generation != GlyphPages::get().generation) {
        glyphs.clear();
        generation = GlyphPages::get().generation;
    }
    auto [entry, isNew] = glyphs.try_emplace({letter, look});
    if (isNew) draw(letter, look, entry->second);
    return entry->second;
}

void Font::draw(char32_t letter, GlyphLook look, Glyph& result) const {
    if (letter <= U' ') return;
    unsigned index = 0;
    const Face* face = faceFor(letter, index);
    if (!face || FT_Set_Char_Size(face->face, 0, look.size * 16, 72, 72)) return;
    if (FT_Load_Glyph(face->face, index, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT)) return;
    if (face->face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return;
    if (isThickened(face)) FT_Outline_Embolden(&face->face->glyph->outline, std::lround(look.size * 16 * boldness));

    FT_Glyph drawn = nullptr;
    if (FT_Get_Glyph(face->face->glyph, &drawn)) return;
    if (look.outline > 0) {
        FT_Stroker stroker = nullptr;
        FT_Stroker_New(library(), &stroker);
        FT_Stroker_Set(stroker, look.outline * 16, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&drawn, stroker, false, true);
        FT_Stroker_Done(stroker);
    }
    if (!FT_Glyph_To_Bitmap(&drawn, FT_RENDER_MODE_NORMAL, nullptr, true)) {
        const auto* picture = reinterpret_cast<FT_BitmapGlyph>(drawn);
        const FT_Bitmap& bitmap = picture->bitmap;
        const int margin = look.blur * 2;
        const int width = static_cast<int>(bitmap.width) + 2 * margin;
        const int height = static_cast<int>(bitmap.rows) + 2 * margin;
        if (bitmap.width && bitmap.rows) {
            std::vector<uint8_t> coverage(size_t(width) * height, 0);
            for (unsigned row = 0; row < bitmap.rows; ++row) {
                const uint8_t* from = bitmap.buffer + static_cast<ptrdiff_t>(row) * bitmap.pitch;
                std::copy_n(from, bitmap.width, coverage.begin() + (row + margin) * width + margin);
            }
            if (look.blur > 0) blur(coverage, width, height, look.blur);
            result.corner = {float(picture->left - margin), float(picture->top + margin - height)};
            result.size = {float(width), float(height)};
            GlyphPages::get().put(coverage, width, height, result);
        }
    }
    FT_Done_Glyph(drawn);
}

std::vector<TextLine> breakLines(std::u32string_view text, Font& font, float size, float width, bool anywhere,
                                 float before) {
    const float whole = width > 0 ? width : std::numeric_limits<float>::infinity();
    std::vector<TextLine> lines;
    float room = whole - before;
    for (size_t begin = 0;;) {
        size_t end = begin;
        size_t lastBreak = begin;
        float used = 0;
        float usedAtBreak = 0;
        bool full = false;
        for (; end < text.size() && text[end] != U'\n'; ++end) {
            if (end > begin && mayBreakBetween(text[end - 1], text[end])) {
                lastBreak = end;
                usedAtBreak = used;
            }
            const float advance = font.advance(text[end]) * size;
            full = text[end] != U' ' && used + advance > room + 0.01f;
            if (full) break;
            used += advance;
        }
        if (full) {
            // Even where that is allowed, a word is only cut when it would leave half a line empty.
            if (anywhere && usedAtBreak < room / 2) lastBreak = end;
            if (lastBreak > begin)
                end = lastBreak;
            else if (room < whole)
                end = begin;  // the word has more room on the next line
            else
                end = std::max(end, begin + 1);
        }

        TextLine line{begin, end, 0};
        while (full && line.end > begin && text[line.end - 1] == U' ') --line.end;
        for (size_t i = begin; i < line.end; ++i) line.width += font.advance(text[i]) * size;
        lines.push_back(line);

        if (end == text.size()) return lines;
        begin = full ? end : end + 1;
        room = whole;
    }
}

}  // namespace engine
