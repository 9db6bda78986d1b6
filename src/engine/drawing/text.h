#pragma once

#include "engine/widgets/widget.h"

namespace engine {

enum class Align { left, centre, right };
enum class AlignV { top, centre, bottom };

// A text of one style. Its content size is right after every call: as large as the text, or the
// area that was set. Fonts are files; "" is the built-in font, "bold" its heavier cut.
struct Text : Widget {
    static Text* create(Str text = "", Str font = "", float size = 20, float maxWidth = 0);
    Text();
    ~Text() override;

    void setString(Str);
    std::string getString() const;
    void setFontName(Str);
    std::string getFontName() const;
    void setFontSize(float);
    float getFontSize() const;
    void setTextColor(Color4);
    Color4 getTextColor() const;
    // Lines break before they grow wider than this; 0: only where the text says so.
    void setMaxWidth(float);
    // Wraps and aligns within this area; {0, 0}: none. Without a height it is as high as the text.
    void setArea(Size);
    Size getArea() const;
    // A text that is wider shrinks; if that isn't enough it ends in "…". 0: no box.
    void setBox(float width);
    Rect getInk() const;  // where its lines lie, in its own space
    void setAlignment(Align, AlignV = AlignV::top);
    void setBreakAnywhere(bool);         // also inside words
    void setOutline(Color4, int width);  // 0: none
    void setGlow(Color4);
    void setShadow(Color4, Vec2 offset, int blur = 0);
    void copyStyle(const Text*);  // font, size, colours and effects; not the string, not the place

    void setContentSize(const Size&) override;  // the same as setArea
    void draw(Batch&) override;

 protected:
    // What is laid out and drawn in place of the string, and in which colour.
    virtual std::string shownString() const;
    virtual Color4 shownColor() const;
    // Lays the text out anew.
    void refresh();
    float widthOf(char32_t letter) const;
    // Behind the last letter, a line high.
    Rect placeBehindText() const;

 private:
    struct Inner;
    std::unique_ptr<Inner> text;
};

struct BitmapFont;

// Letters cut from one picture, as a font file lists them. A missing font is replaced by the built-in one.
struct BitmapText : Widget {
    static BitmapText* create(Str text = "", Str fontFile = "");

    void setFontFile(Str);
    void setString(Str);
    std::string getString() const;

    void draw(Batch&) override;

 private:
    void refresh();

    std::string string;
    std::shared_ptr<const BitmapFont> font;
    Ref<Text> standIn;
};

// A line that the player types into after a tap on it.
struct TextField : Text {
    // For the editor listener. The tab key closes the field first.
    enum Event { opened, closed, inserted, deleted, tabbed };

    static TextField* create(Str hint = "", Str font = "", float size = 20);
    TextField();
    ~TextField() override;

    void setHint(Str, Color4 = {});  // shown while nothing is typed
    Str getHint() const { return hint; }
    void setPassword(bool);          // shows a dot for each letter
    void setMaxLength(int letters);  // 0: any
    // Opens the field for typing, or ends it; one field is open at a time.
    void setTyping(bool);
    bool isTyping() const;

    void draw(Batch&) override;
    void onExit() override;

 protected:
    void onWidgetTouch(TouchType) override;
    bool isForFingers() const override { return true; }
    std::string shownString() const override;
    Color4 shownColor() const override;

 private:
    void take(Str typed);

    std::string hint;
    Color4 hintColor{128, 128, 128, 255};
    int maxLength = 0;
    bool password = false;
    Ref<TouchListener> elsewhere;  // ends typing; only there while the field is open
};

// Texts of several styles and pictures in one flow.
struct RichText : Node {
    void addText(int tag, Color3, uint8_t opacity, Str text, Str font, float size);
    void addImage(int tag, uint8_t opacity, Str file);
    void addNewLine(int tag);
    // Natural size, in place of wrapping at the content width.
    void setOneLine(bool);
    // Places the elements and sets the content size.
    void layOut();

 private:
    struct Element {
        enum Kind { text, image, newLine } kind;
        int tag;
        Color3 color;
        uint8_t opacity;
        std::string string;  // the text, or the picture's file
        std::string font;
        float size;
    };
    std::vector<Element> elements;
    bool oneLine = false;
};

}  // namespace engine
