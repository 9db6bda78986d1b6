#include <algorithm>
#include <sstream>

#include "base/files.h"
#include "base/log.h"
#include "engine/drawing/font.h"
#include "engine/drawing/text.h"

namespace engine {

struct BitmapFont {
    struct Letter {
        Rect part;   // pixels from the picture's upper left
        Vec2 shift;  // from the pen and the line's upper edge, y down
        float advance = 0;
    };
    Ref<Texture> texture;
    float lineHeight = 0;
    std::map<char32_t, Letter> letters;

    static std::shared_ptr<const BitmapFont> get(Str file);

 private:
    bool read(Str file);
};

// Lines of: picture "file.png" · line height · char code x y w h dx dy advance
bool BitmapFont::read(Str file) {
    std::istringstream text(Files::get().readText(file));
    std::string line;
    while (std::getline(text, line)) {
        std::istringstream words(line);
        std::string word;
        words >> word;
        if (word == "picture") {
            const size_t from = line.find('"');
            const size_t to = line.rfind('"');
            if (from == to) return false;
            const std::string name = line.substr(from + 1, to - from - 1);
            const std::string beside = file.substr(0, file.rfind('/') + 1) + name;
            texture = Textures::get().load(Files::get().exists(beside) ? beside : name);
        } else if (word == "line") {
            words >> lineHeight;
        } else if (word == "char") {
            uint32_t code = 0;
            Letter letter;
            words >> code >> letter.part.x >> letter.part.y >> letter.part.width >> letter.part.height >>
                letter.shift.x >> letter.shift.y >> letter.advance;
            if (!words) return false;
            letters[code] = letter;
        } else if (!word.empty()) {
            return false;
        }
    }
    return texture && lineHeight > 0 && !letters.empty();
}

std::shared_ptr<const BitmapFont> BitmapFont::get(Str file) {
    static std::map<std::string, std::shared_ptr<const BitmapFont>, std::less<>> fonts;
    const auto known = fonts.find(file);
    if (known != fonts.end()) return known->second;
    auto font = std::make_shared<BitmapFont>();
    if (!font->read(file)) {
        logError("%s: not a bitmap font; the built-in one stands in", file.c_str());
        font = nullptr;
    }
    return fonts[file] = font;
}

BitmapText* BitmapText::create(Str text, Str fontFile) {
    BitmapText* made = make<BitmapText>();
    made->string = text;
    made->setFontFile(fontFile);
    return made;
}

void BitmapText::setFontFile(Str file) {
    font = BitmapFont::get(file);
    refresh();
}

void BitmapText::setString(Str text) {
    string = text;
    refresh();
}

std::string BitmapText::getString() const { return string; }

void BitmapText::refresh() {
    if (standIn) standIn->removeFromParent();
    standIn = nullptr;
    if (!font) {
        standIn = Text::create(string);
        standIn->setAnchorPoint({0, 0});
        addChild(standIn);
        return setContentSize(standIn->getContentSize());
    }
    Size size{0, font->lineHeight};
    float x = 0;
    for (char32_t code : toLetters(string)) {
        if (code == U'\n') {
            size.height += font->lineHeight;
            x = 0;
        }
        const auto letter = font->letters.find(code);
        if (letter != font->letters.end()) x += letter->second.advance;
        size.width = std::max(size.width, x);
    }
    setContentSize(size);
}

void BitmapText::draw(Batch& batch) {
    if (!font) return;
    const Transform& world = getWorldTransform();
    const Color4 color = getShownColor();
    const Size picture = font->texture->pixels;
    float x = 0;
    float top = getContentSize().height;
    for (char32_t code : toLetters(string)) {
        if (code == U'\n') {
            x = 0;
            top -= font->lineHeight;
        }
        const auto found = font->letters.find(code);
        if (found == font->letters.end()) continue;
        const auto& [part, shift, advance] = found->second;
        const float left = x + shift.x;
        const float high = top - shift.y;
        const float u = part.x / picture.width, u2 = (part.x + part.width) / picture.width;
        const float v = part.y / picture.height, v2 = (part.y + part.height) / picture.height;
        const Vertex corners[4] = {{world.apply({left, high - part.height}), {u, v2}, color},
                                   {world.apply({left, high}), {u, v}, color},
                                   {world.apply({left + part.width, high}), {u2, v}, color},
                                   {world.apply({left + part.width, high - part.height}), {u2, v2}, color}};
        batch.addQuad(font->texture, corners, Blend::normal, getProgram());
        x += advance;
    }
}

}  // namespace engine
