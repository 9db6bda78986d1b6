#include "Classes/UI/Widget/RichTextUI.h"

#include <cstdlib>

#include "Classes/Utils/UITools.h"
#include "core/text.h"

// --- Reading ---

RichTextXmlParse* RichTextXmlParse::parserWithFile(Str markup, Color3 colour, float fontSize) {
    auto* parser = make<RichTextXmlParse>();
    return parser->initHXmlParse(markup, colour, fontSize) ? parser : nullptr;
}

bool RichTextXmlParse::initHXmlParse(Str markup, Color3 colour, float fontSize) {
    plain.color = colour;
    plain.fontSize = fontSize;
    current = plain;
    return parseXml(markup, *this);
}

void RichTextXmlParse::startElement(const char* name, const char** attributes) {
    if (depth++ > 0) return;
    if (std::string_view(name) == "image") current.type = RichElementData::image;
    if (std::string_view(name) == "button") current.type = RichElementData::button;
    for (; *attributes; attributes += 2) apply(attributes[0], attributes[1]);
}

void RichTextXmlParse::apply(std::string_view attribute, const char* value) {
    const auto number = [value] { return std::strtol(value, nullptr, 10); };
    if (attribute == "color") current.color = getColorFromInt(qd::transformColorForInt(value));
    if (attribute == "opacity") current.opacity = static_cast<uint8_t>(number());
    if (attribute == "fontSize") current.fontSize = static_cast<float>(number());
    if (attribute == "fontName") current.fontName = value;
}

void RichTextXmlParse::endElement(const char*) {
    if (--depth == 0) current = plain;
}

void RichTextXmlParse::textHandler(const char* text, int length) {
    std::string_view rest(text, length);
    for (size_t end = rest.find('\n'); end != rest.npos; end = rest.find('\n')) {
        if (end > 0) append(rest.substr(0, end));
        elements.emplace_back().type = RichElementData::newLine;
        rest.remove_prefix(end + 1);
    }
    append(rest);
}

void RichTextXmlParse::append(std::string_view text) { elements.emplace_back(current).text = text; }

// --- Showing ---

RichTextUI* RichTextUI::create(const Size& size, bool ignoreSize) {
    auto* node = make<RichTextUI>();
    node->size = size;
    node->ignoreSize = ignoreSize;
    node->setContentSize(size);
    node->setAnchorPoint({0.5f, 0.5f});
    return node;
}

float RichTextUI::getHeight(Str text, float fontSize, float width) {
    RichTextUI* trial = create({width, 0}, false);
    trial->setContentData(text, {255, 255, 255}, fontSize);
    return trial->getContentSize().height;
}

std::string RichTextUI::escape(std::string_view text) {
    std::string escaped;
    for (const char letter : text) {
        escaped += letter == '<' ? "&lt;" : letter == '>' ? "&gt;" : letter == '&' ? "&amp;" : std::string(1, letter);
    }
    return escaped;
}

void RichTextUI::setContentData(Str text, Color3 colour, float fontSize) {
    markup = text;
    if (richText) removeChild(richText);
    richText = make<RichText>();
    richText->setOneLine(ignoreSize);
    if (!ignoreSize) richText->setContentSize(size);
    parser(colour, fontSize);
    refresh();

    const Size shown = richText->getContentSize();
    setContentSize(shown);
    richText->setAnchorPoint({0.5f, 0.5f});
    richText->setPosition(shown.width / 2, shown.height / 2);
    addChild(richText);
}

void RichTextUI::parser(Color3 colour, float fontSize) {
    const RichTextXmlParse* parsed = RichTextXmlParse::parserWithFile(markup, colour, fontSize);
    if (!parsed) parsed = RichTextXmlParse::parserWithFile(escape(markup), colour, fontSize);
    elements = parsed->getElements();
}

void RichTextUI::refresh() {
    for (int tag = 0; const RichElementData& element : elements) {
        switch (element.type) {
            case RichElementData::font:
            case RichElementData::button:  // reads like any other words
                richText->addText(tag, element.color, element.opacity, element.text, element.fontName,
                                  element.fontSize);
                break;
            case RichElementData::image:
                richText->addImage(tag, element.opacity, element.text);
                break;
            case RichElementData::newLine:
                richText->addNewLine(tag);
                break;
        }
        ++tag;
    }
    richText->layOut();
}
