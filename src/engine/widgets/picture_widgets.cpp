#include <algorithm>

#include "engine/drawing/text.h"
#include "engine/widgets/widget.h"

namespace engine {
namespace {

constexpr Color3 pressedTint{205, 205, 205};
constexpr uint8_t disabledOpacity = 120;
constexpr float keyTravel = 0.1f;  // of a button's height

Color3 times(Color3 a, Color3 b) {
    return {static_cast<uint8_t>(a.r * b.r / 255), static_cast<uint8_t>(a.g * b.g / 255),
            static_cast<uint8_t>(a.b * b.b / 255)};
}

Size naturalSize(Str picture) { return SpriteFrames::get().picture(picture)->sourceSize; }

}  // namespace

// --- ImageView ---

ImageView* ImageView::create(Str picture) {
    ImageView* made = make<ImageView>();
    made->setPicture(picture);
    return made;
}

ImageView::ImageView() { show(Sprite::create()); }

void ImageView::show(Ref<Sprite> next) {
    if (sprite) removePart(sprite);
    sprite = next;
    sprite->setAnchorPoint({0, 0});
    sprite->setColor(getColor());
    sprite->setProgram(getProgram());
    addPart(sprite);
    fit();
}

void ImageView::setPicture(Str name) {
    picture = name;
    sprite->setPicture(name);
    fit();
}

void ImageView::setNineSlice(bool on) {
    const bool isSliced = dynamic_cast<NineSlice*>(sprite.get());
    if (on == isSliced) return;
    show(on ? NineSlice::create(picture, insets) : Sprite::create(picture));
}

void ImageView::setInsets(Insets borders) {
    insets = borders;
    setNineSlice(true);
    static_cast<NineSlice*>(sprite.get())->setInsets(borders);
}

Sprite* ImageView::getSprite() const { return sprite; }

// Without a size of its own the widget is as large as its picture.
void ImageView::fit() {
    if (sized)
        sprite->setContentSize(getContentSize());
    else
        Node::setContentSize(sprite->getContentSize());
}

void ImageView::setContentSize(const Size& size) {
    sized = true;
    Node::setContentSize(size);
    fit();
}

void ImageView::setColor(Color3 color) {
    Node::setColor(color);
    sprite->setColor(color);
}

void ImageView::setProgram(Program* program) {
    Node::setProgram(program);
    sprite->setProgram(program);
}

// --- Button ---

Button* Button::create(Str normal, Str pressed, Str disabled) {
    Button* made = make<Button>();
    made->setPictures(normal, pressed, disabled);
    return made;
}

Button::Button() : picture(ImageView::create()), title(Text::create()) {
    picture->setAnchorPoint({0, 0});
    addPart(picture);
    addPart(title);
    setTouchEnabled(true);
}

void Button::setPictures(Str normalName, Str pressedName, Str disabledName) {
    normal = normalName;
    pressed = pressedName;
    disabled = disabledName;
    if (!sized) Node::setContentSize(naturalSize(normal));
    fit();
}

void Button::setInsets(Insets insets) { picture->setInsets(insets); }

void Button::onWidgetState() {
    const Str own = !isEnabled() ? disabled : isPressed() ? pressed : normal;
    picture->setPicture(own.empty() ? normal : own);
    const bool asNormal = own.empty() || own == normal;
    picture->setColor(asNormal && isEnabled() && isPressed() ? times(getColor(), pressedTint) : getColor());
    picture->setOpacity(asNormal && !isEnabled() ? disabledOpacity : 255);
    title->setOpacity(isEnabled() ? 255 : disabledOpacity);
    if (pressed.empty() || pressed == normal) return;
    // With a picture for each state the button is a key: its title rides on the face, which sinks under the finger.
    const float lift = !isEnabled() ? 0 : isPressed() ? -keyTravel / 2 : keyTravel / 2;
    title->setY(getContentSize().height * (0.5f + lift));
}

Text* Button::getTitle() const { return title; }

void Button::setTitleText(Str text) { title->setString(text); }

std::string Button::getTitleText() const { return title->getString(); }

void Button::fit() {
    const Size size = getContentSize();
    picture->setContentSize(size);
    title->setPosition(size.width / 2, size.height / 2);
    if (sized) title->setBox(size.width * 0.9f);
    onWidgetState();
}

void Button::setContentSize(const Size& size) {
    sized = true;
    Node::setContentSize(size);
    fit();
}

void Button::setColor(Color3 color) {
    Node::setColor(color);
    onWidgetState();
}

void Button::setProgram(Program* program) { picture->setProgram(program); }

// --- CheckBox ---

CheckBox* CheckBox::create(Str off, Str on) {
    CheckBox* made = make<CheckBox>();
    made->setPictures(off, on);
    return made;
}

CheckBox::CheckBox() : picture(ImageView::create()) {
    picture->setAnchorPoint({0, 0});
    addPart(picture);
    setTouchEnabled(true);
}

void CheckBox::setPictures(Str offName, Str onName) {
    off = offName;
    on = onName;
    if (!sized) Node::setContentSize(naturalSize(off));
    onWidgetState();
    picture->setContentSize(getContentSize());
}

void CheckBox::setSelected(bool selected) {
    chosen = selected;
    onWidgetState();
}

bool CheckBox::isSelected() const { return chosen; }

void CheckBox::onWidgetTouch(TouchType type) {
    if (type != TouchType::ended) return;
    setSelected(!chosen);
    if (const auto changed = onChanged) changed(this, chosen);
    tellEditorListener(chosen ? selected : unselected);
}

void CheckBox::onWidgetState() {
    picture->setPicture(chosen ? on : off);
    picture->setColor(isPressed() ? times(getColor(), pressedTint) : getColor());
    picture->setOpacity(isEnabled() ? 255 : disabledOpacity);
}

void CheckBox::setContentSize(const Size& size) {
    sized = true;
    Node::setContentSize(size);
    picture->setContentSize(size);
}

void CheckBox::setColor(Color3 color) {
    Node::setColor(color);
    onWidgetState();
}

// --- LoadingBar ---

LoadingBar* LoadingBar::create(Str picture) {
    LoadingBar* made = make<LoadingBar>();
    made->setPicture(picture);
    return made;
}

LoadingBar::LoadingBar() { rebuild(); }

void LoadingBar::setPicture(Str name) {
    picture = name;
    rebuild();
}

void LoadingBar::setInsets(Insets borders) {
    insets = borders;
    rebuild();
}

void LoadingBar::rebuild() {
    removePart(bar);
    removePart(filling);
    bar = nullptr;
    filling = nullptr;
    Sprite* sprite = nullptr;
    if (insets) {
        filling = NineSlice::create(picture, *insets);
        sprite = filling;
        addPart(filling);
    } else {
        sprite = Sprite::create(picture);
        bar = ProgressTimer::create(sprite);
        bar->setKind(ProgressTimer::bar);
        bar->setBarRate({1, 0});
        addPart(bar);
    }
    if (!sized) Node::setContentSize(sprite->getContentSize());
    setColor(getColor());
    setProgram(getProgram());
    fit();
}

void LoadingBar::fit() {
    const Size size = getContentSize();
    if (filling) {
        const float ends = insets->left + insets->right;
        const float width = percent > 0 ? std::max(ends, size.width * percent / 100) : 0;
        filling->setVisible(percent > 0);
        filling->setAnchorPoint({0, 0});
        filling->setContentSize({width, size.height});
        filling->setPosition(fromRight ? size.width - width : 0, 0);
        return;
    }
    bar->getSprite()->setContentSize(size);
    bar->setContentSize(size);
    bar->setAnchorPoint({0, 0});
    bar->setMidpoint({fromRight ? 1.0f : 0.0f, 0.5f});
    bar->setPercentage(percent);
}

void LoadingBar::setPercent(float value) {
    percent = std::clamp(value, 0.0f, 100.0f);
    fit();
}

float LoadingBar::getPercent() const { return percent; }

void LoadingBar::setFromRight(bool right) {
    fromRight = right;
    fit();
}

void LoadingBar::setContentSize(const Size& size) {
    sized = true;
    Node::setContentSize(size);
    fit();
}

void LoadingBar::setColor(Color3 color) {
    Node::setColor(color);
    if (bar) bar->setColor(color);
    if (filling) filling->setColor(color);
}

void LoadingBar::setProgram(Program* program) {
    Node::setProgram(program);
    if (filling) filling->setProgram(program);
    if (bar) bar->setProgram(program);
}

}  // namespace engine
