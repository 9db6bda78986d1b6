#include <algorithm>

#include "engine/drawing/font.h"
#include "engine/drawing/text.h"

namespace engine {
namespace {

// Places one element after the other and begins a new row where one is full.
struct Flow {
    std::vector<Ref<Node>> row;
    std::vector<std::pair<std::vector<Ref<Node>>, float /*height*/>> rows;
    float x = 0;
    float widest = 0;

    void add(Node* node) {
        const Rect box = node->getBoundingBox();
        node->setAnchorPoint({0, 0});
        node->setX(x);
        x += box.width;
        widest = std::max(widest, x);
        row.push_back(node);
    }

    void endRow(float emptyHeight) {
        float height = row.empty() ? emptyHeight : 0;
        for (Node* node : row) height = std::max(height, node->getBoundingBox().height);
        rows.emplace_back(std::move(row), height);
        row.clear();
        x = 0;
    }

    float height() const {
        float sum = 0;
        for (const auto& [nodes, height] : rows) sum += height;
        return sum;
    }
};

}  // namespace

void RichText::addText(int tag, Color3 color, uint8_t opacity, Str text, Str font, float size) {
    elements.push_back({Element::text, tag, color, opacity, text, font, size});
}

void RichText::addImage(int tag, uint8_t opacity, Str file) {
    elements.push_back({Element::image, tag, {}, opacity, file, "", 0});
}

void RichText::addNewLine(int tag) { elements.push_back({Element::newLine, tag, {}, 255, "", "", 0}); }

void RichText::setOneLine(bool natural) { oneLine = natural; }

void RichText::layOut() {
    removeAllChildren();
    const float width = oneLine ? 0 : getContentSize().width;
    Flow flow;
    float lineHeight = 0;  // of the latest text, for rows without anything

    for (const Element& element : elements) {
        if (element.kind == Element::newLine) {
            flow.endRow(lineHeight);
            continue;
        }
        if (element.kind == Element::image) {
            Sprite* picture = Sprite::create(element.string);
            picture->setOpacity(element.opacity);
            picture->setTag(element.tag);
            if (width > 0 && flow.x > 0 && flow.x + picture->getContentSize().width > width) flow.endRow(lineHeight);
            flow.add(picture);
            continue;
        }
        Font& font = Font::get(element.font);
        const std::u32string letters = toLetters(element.string);
        const std::vector<TextLine> lines = breakLines(letters, font, element.size, width, false, flow.x);
        lineHeight = font.getLineHeight() * element.size;
        for (size_t i = 0; i < lines.size(); ++i) {
            if (i > 0) flow.endRow(lineHeight);
            if (lines[i].begin == lines[i].end) continue;
            const std::u32string part = letters.substr(lines[i].begin, lines[i].end - lines[i].begin);
            Text* text = Text::create(toUtf8(part), element.font, element.size);
            text->setTextColor(element.color);
            text->setOpacity(element.opacity);
            text->setTag(element.tag);
            flow.add(text);
        }
    }
    if (!flow.row.empty()) flow.endRow(lineHeight);

    float y = flow.height();
    setContentSize({width > 0 ? width : flow.widest, y});
    for (const auto& [nodes, height] : flow.rows) {
        y -= height;
        for (Node* node : nodes) {
            node->setY(y);
            addChild(node);
        }
    }
}

}  // namespace engine
