#include "app/workshop/gallery/gallery_parts.h"

using namespace engine;

namespace gallery {

Sprite* picture(Node* parent, const std::string& name, Vec2 at) {
    Sprite* sprite = Sprite::create(name);
    sprite->setPosition(at);
    parent->addChild(sprite);
    return sprite;
}

ImageView* plate(Node* parent, const std::string& name, Rect place, Insets borders) {
    ImageView* image = ImageView::create(name);
    image->setInsets(borders);
    image->setContentSize({place.width, place.height});
    image->setAnchorPoint({0, 0});
    image->setPosition(place.x, place.y);
    parent->addChild(image);
    return image;
}

Text* label(Node* parent, const std::string& text, Vec2 at, float size, Color3 color, const std::string& font) {
    Text* made = Text::create(text, font, size);
    made->setTextColor(color);
    made->setPosition(at);
    parent->addChild(made);
    return made;
}

Button* button(Node* parent, const std::string& kind, const std::string& text, Rect place) {
    const std::string name = "kit/button-" + kind;
    Button* made = Button::create(name + "-normal.png", name + "-pressed.png", name + "-disabled.png");
    made->setInsets({16, 0, 16, 0});
    made->setContentSize({place.width, place.height});
    made->setPosition(place.x + place.width / 2, place.y + place.height / 2);
    made->getTitle()->setFontName("bold");
    made->getTitle()->setFontSize(16);
    made->getTitle()->setTextColor(kind == "primary" ? ink : foam);
    made->setTitleText(text);
    parent->addChild(made);
    return made;
}

}  // namespace gallery
