#include "Classes/UI/Widget/count_tag.h"

#include <algorithm>
#include <cmath>

#include "Classes/Utils/SpriteFactory.h"

using namespace engine;

namespace {

constexpr float tagHeight = 22;
constexpr float tagMargin = 4;
constexpr float widestCount = 64;                                                  // a longer one is squeezed
constexpr Color3 countColours[] = {{71, 71, 71}, {216, 22, 22}, {255, 255, 255}};  // by tone

}  // namespace

void showCountTag(Text* text, Str number, CountTone tone) {
    text->setArea({});
    text->setString(number);
    text->setTextColor(countColours[static_cast<int>(tone)]);
    const float width = std::max(tagHeight - 2 * tagMargin, std::ceil(text->getContentSize().width) + 1);
    const float squeeze = std::min(1.0f, widestCount / width);
    text->setArea({width, tagHeight});
    text->setAlignment(Align::centre, AlignV::centre);
    text->setScaleX(squeeze);

    ImageView* tag = SpriteFactory::getInstance()->createImageView(
        tone == CountTone::money ? "ui/slot/count-tag-money.png" : "ui/slot/count-tag.png");
    tag->setInsets({8, 0, 8, 0});
    tag->setContentSize({width * squeeze + 2 * tagMargin, tagHeight});
    tag->setScaleX(1 / squeeze);
    tag->setPosition(width / 2, tagHeight / 2);
    text->removeAllChildren();
    text->addChild(tag, -1);
}
