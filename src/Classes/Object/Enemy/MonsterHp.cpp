#include "Classes/Object/Enemy/MonsterHp.h"

#include <algorithm>

#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/Utils/SpriteFactory.h"

using namespace engine;

namespace {

constexpr float lagSeconds = 0.4f;
constexpr int lagOpacity = 128;

// More bars than colours repeat the last colour.
const std::string& colourOf(const std::vector<std::string>& colours, int bar) {
    return colours[std::clamp(bar, 0, int(colours.size()) - 1)];
}

const std::vector<std::string>& styleOf(const ResourceName::PictureLists& styles, int style) {
    return styles[style >= 0 && style < int(styles.size()) ? style : 0];
}

void showShare(Sprite& bar, Rect whole, float share) {
    whole.width *= share;
    bar.setTextureRect(whole);
}

}  // namespace

MonsterHp::Level MonsterHp::levelOf(float ratio, int barCount) {
    constexpr float nothing = 0.00001f;
    const float unit = 1.f / barCount;
    float rest = ratio >= nothing ? std::min(ratio, 1.f) : 0;
    int count = 0;
    for (; rest - unit > nothing; rest -= unit) ++count;
    return {count, rest * barCount};
}

void MonsterHp::setPictures(const std::string& back, const std::string& lag, const std::string& front) {
    const auto replace = [this](Sprite*& bar, const std::string& picture) {
        if (bar) bar->removeFromParent();
        bar = SpriteFactory::getInstance()->createSprite(picture);
        bar->setAnchorPoint({0, 0});
        addChild(bar, -1);
    };
    replace(background, back);
    replace(lagBar, lag);
    replace(frontBar, front);
    lagRect = lagBar->getTextureRect();
    frontRect = frontBar->getTextureRect();
    setContentSize(background->getContentSize());
}

void MonsterHp::fill(float share) {
    showShare(*frontBar, frontRect, share);
    lagBar->runAction(sequence(delay(lagSeconds), call([this, share] { showShare(*lagBar, lagRect, share); })));
}

void BossHp3::setMaxHpCount(int bars) {
    maxHpCount = std::max(1, bars);
    level.count = maxHpCount - 1;
}

void BossHp3::initSprite() {
    const auto& colours = ResourceName::g_bossHpLayerPictures;
    const std::string& current = colourOf(colours, level.count + 1);
    setPictures(colourOf(colours, level.count), current, current);
    background->setTag(level.count);
    background->setVisible(level.count > 0);
    lagBar->setOpacity(lagOpacity);
}

void BossHp3::updateHp(float ratio) {
    level = levelOf(ratio, maxHpCount);
    if (!background || background->getTag() != level.count) initSprite();
    fill(level.percent);
}

BossHp2::BossHp2(int style, int bars)
    : style(style), barCount(std::max(1, bars)), countLabel(make<NumericLabel>(Align::right, &digits::bosseliteHp)) {
    if (bars < 1) base::log("BossHp2: %d bars", bars);
    addChild(countLabel);
    showBars(barCount - 1);
    countLabel->setAnchorPoint({1, 0.5f});
    countLabel->setPosition(getContentSize().width - 60, getContentSize().height / 2);
}

void BossHp2::showBars(int behind) {
    count = behind;
    const auto& fores = styleOf(ResourceName::pictureBossHPFores, style);
    const auto& lags = styleOf(ResourceName::pictureBossHPForeEffects, style);
    setPictures(colourOf(fores, count), colourOf(lags, count + 1), colourOf(fores, count + 1));
    lagBar->setOpacity(lagOpacity);
    countLabel->setString(count < 1 ? "" : "x" + std::to_string(count));
}

void BossHp2::updateHp(float ratio) {
    const Level level = levelOf(ratio, barCount);
    if (level.count != count) showBars(level.count);
    fill(level.percent);
}

EliteHp3::EliteHp3(int style) {
    const auto& pictures = styleOf(ResourceName::pictureEliteHpBar3, style);
    setPictures(pictures[0], pictures[1], pictures[2]);
}
