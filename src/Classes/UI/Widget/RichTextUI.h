#pragma once

#include <string>
#include <vector>

#include "Classes/UI/ResourceName.h"
#include "engine/engine.h"

using namespace engine;

// A piece of a rich text that has one look.
struct RichElementData {
    enum Type { font, image, button, newLine };

    Type type = font;
    uint8_t opacity = 255;
    float fontSize = 24;
    std::string text;  // of an image its file
    std::string fontName = ResourceName::fontWQYWMH;
    Color3 color{255, 255, 255};
};

// Reads mark-up into a flat list. Elements within elements keep the look of the outer one.
//
//     Gain <font color='#FF0000' fontSize='30' opacity='200' fontName='…'>100</font> <image>kit/gold.png</image>
class RichTextXmlParse : public Object, private XmlHandler {
 public:
    static RichTextXmlParse* parserWithFile(Str markup, Color3, float fontSize);  // null: not well formed
    const std::vector<RichElementData>& getElements() const { return elements; }

 private:
    bool initHXmlParse(Str markup, Color3, float fontSize);
    void startElement(const char* name, const char** attributes) override;
    void endElement(const char* name) override;
    void textHandler(const char* text, int length) override;
    void apply(std::string_view attribute, const char* value);
    void append(std::string_view text);

    RichElementData plain;  // the look outside of all elements
    RichElementData current;
    int depth = 0;
    std::vector<RichElementData> elements;
};

// A text of mixed colours, sizes and pictures. It takes the size of what it shows; its anchor is its middle.
class RichTextUI : public Node {
 public:
    // Wraps at the size's width, unless it is to ignore the size.
    static RichTextUI* create(const Size&, bool ignoreSize);
    static float getHeight(Str text, float fontSize, float width);
    // For what players have written, before it goes into mark-up.
    static std::string escape(std::string_view text);

    // Mark-up or plain text. Mark-up that can't be read is shown as it stands.
    void setContentData(Str text, Color3, float fontSize);
    void setIgnoreSize(bool ignore) { ignoreSize = ignore; }  // for the next text

    // --- Kept for other callers ---
    Size getVirtualRendererSize() const { return richText ? richText->getContentSize() : Size{}; }

 private:
    void parser(Color3, float fontSize);
    void refresh();

    RichText* richText = nullptr;
    Size size;
    bool ignoreSize = false;
    std::string markup;
    std::vector<RichElementData> elements;
};
