#include <algorithm>

#include "base/clock.h"
#include "engine/drawing/font.h"
#include "engine/drawing/text.h"

namespace engine {
namespace {

constexpr int beforeAllOthers = -10000;
constexpr int64_t caretBlinkNs = 500'000'000;

Weak<TextField> openField;

}  // namespace

TextField* TextField::create(Str hint, Str font, float size) {
    TextField* field = make<TextField>();
    field->setFontName(font);
    field->setFontSize(size);
    field->setHint(hint, field->hintColor);
    return field;
}

TextField::TextField() {
    setTouchEnabled(true);
    setAlignment(Align::left, AlignV::centre);
}

TextField::~TextField() { Input::get().endTyping(this); }

void TextField::setHint(Str text, Color4 color) {
    hint = text;
    hintColor = color;
    refresh();
}

void TextField::setPassword(bool hidden) {
    password = hidden;
    refresh();
}

void TextField::setMaxLength(int letters) { maxLength = letters; }

bool TextField::isTyping() const { return openField == this; }

void TextField::setTyping(bool typing) {
    if (typing == isTyping()) return;
    const Ref<TextField> self(this);
    if (!typing) {
        openField = nullptr;
        Input::get().endTyping(this);
        Input::get().remove(elsewhere);
        elsewhere = nullptr;
        refresh();
        tellEditorListener(closed);
        return;
    }
    if (openField) openField->setTyping(false);
    openField = this;
    Input::get().setTypingListener(this, [this](Str typed) { take(typed); });
    elsewhere = Ref<TouchListener>::adopt(new TouchListener);
    elsewhere->onTouchBegan = [this](Touch& touch) {
        if (!isTouchedAt(touch.now)) setTyping(false);
        return false;
    };
    Input::get().add(elsewhere, beforeAllOthers);
    refresh();
    tellEditorListener(opened);
}

void TextField::onExit() {
    setTyping(false);
    Text::onExit();
}

void TextField::onWidgetTouch(TouchType type) {
    if (type == TouchType::ended) setTyping(true);
}

void TextField::take(Str typed) {
    if (typed == "\t") {
        const Ref<TextField> self(this);
        setTyping(false);
        return tellEditorListener(tabbed);
    }
    std::u32string letters = toLetters(getString());
    if (typed == "\b") {
        if (letters.empty()) return;
        letters.pop_back();
        setString(toUtf8(letters));
        return tellEditorListener(deleted);
    }
    letters += toLetters(typed);
    if (maxLength > 0 && letters.size() > static_cast<size_t>(maxLength)) letters.resize(maxLength);
    setString(toUtf8(letters));
    tellEditorListener(inserted);
}

// All of it where the field is high enough for several lines. Else one line that fits: the end while typing, else the
// beginning.
std::string TextField::shownString() const {
    std::u32string letters = toLetters(getString().empty() ? hint : getString());
    if (password && !getString().empty()) letters.assign(letters.size(), U'•');
    constexpr float highInLetters = 4;
    if (getArea().width <= 0 || getArea().height > highInLetters * getFontSize()) return toUtf8(letters);

    const bool showEnd = isTyping() && !getString().empty();
    if (showEnd) std::reverse(letters.begin(), letters.end());
    float width = 0;
    size_t count = 0;
    for (; count < letters.size(); ++count) {
        width += widthOf(letters[count]);
        if (width > getArea().width) break;
    }
    letters.resize(count);
    if (showEnd) std::reverse(letters.begin(), letters.end());
    return toUtf8(letters);
}

Color4 TextField::shownColor() const { return getString().empty() ? hintColor : getTextColor(); }

void TextField::draw(Batch& batch) {
    Text::draw(batch);
    if (!isTyping() || Clock::get().steadyNs() / caretBlinkNs % 2) return;
    Rect caret = placeBehindText();
    if (getString().empty()) caret.x = 0;
    const float width = getFontSize() / 12;
    const Transform& world = getWorldTransform();
    const Color4 color = premultiplied({getTextColor().r, getTextColor().g, getTextColor().b}, getShownColor().a);
    const Vertex corners[4] = {{world.apply({caret.x, caret.y}), {}, color},
                               {world.apply({caret.x, caret.y + caret.height}), {}, color},
                               {world.apply({caret.x + width, caret.y + caret.height}), {}, color},
                               {world.apply({caret.x + width, caret.y}), {}, color}};
    batch.addQuad(nullptr, corners);
}

}  // namespace engine
