#include "Classes/UI/MainScene/Growth/looks.h"

#include <algorithm>

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Partner/PartnerManager.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/ScrollBar.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "account/GameAccount.h"

void showPicture(ImageView* view, Str picture) { SpriteFactory::getInstance()->loadTexture(view, picture); }

const qd::PartnerQualityTemplate& qualityRow(unsigned quality) {
    static const qd::PartnerQualityTemplate plain{.r = 255, .g = 255, .b = 255};
    const auto* row = qd::getTemplate<qd::PartnerQualityTemplate>(quality);
    return row ? *row : plain;
}

const qd::PartnerQualityTemplate& qualityOfRank(unsigned rank) {
    return qualityRow(PartnerManager::getInstance()->getQuailtyByRank(rank));
}

void showInQuality(Text* label, Str text, const qd::PartnerQualityTemplate& quality) {
    label->setString(text);
    label->setTextColor({quality.r, quality.g, quality.b, 255});
    label->setOutline({quality.outlineR, quality.outlineG, quality.outlineB, 255}, 1);
}

void placeBehind(Node* node, const Node* before, float gap) {
    const float width = before->getContentSize().width * before->getScaleX();
    node->setX(before->getX() + width * (1 - before->getAnchorPoint().x) + gap);
}

void pulse(Node* node) {
    constexpr int pulseTag = 7102;
    if (node->getActionByTag(pulseTag).get()) return;
    const float size = node->getScale();
    node->setScale(1.4f * size);
    node->runAction(backOut(scaleTo(0.3f, size)))->setTag(pulseTag);
}

void colourPrice(Text* price, uint64_t gold) {
    price->setTextColor(account().getGold() < gold ? Color4{166, 0, 0, 255} : Color4{79, 79, 79, 255});
}

void showReady(Widget* button, bool isReady) {
    button->setColor(isReady ? Color3{255, 255, 255} : Color3{190, 190, 190});
}

void chooseTab(Widget* tab, bool chosen) {
    tab->setTouchEnabled(!chosen);
    tab->setHighlighted(chosen);
}

void chooseTab(Widget* tab, Node* caption, Node* chosenCaption, bool chosen) {
    chooseTab(tab, chosen);
    chosenCaption->setVisible(chosen);
    caption->setPosition(chosenCaption->getX() - (chosen ? 0 : 10), chosenCaption->getY());
}

void hangFromTop(Node* beam) { beam->setY(Director::get().getWindowSize().height / 2); }

Node* addRailAbove(ScrollView* row) {
    const Size size = row->getContentSize();
    ScrollBar* bar =
        ScrollBar::create(ResourceName::pictureScrollBarBg, ResourceName::pictureScrollBar, row, ScrollBar::horizontal);
    bar->setPosition(size.width / 2, size.height + 10);
    bar->setScale(-0.5f, 1);
    Node* ends = make<Node>();
    for (const float side : {-1.0f, 1.0f}) {
        ImageView* knob = SpriteFactory::getInstance()->createImageView(ResourceName::pictureScrollBarIcon);
        knob->setPosition(bar->getX() + side * (size.width / 4 + knob->getContentSize().width / 2), bar->getY());
        ends->addChild(knob);
    }
    row->getParent()->addChild(bar);
    row->getParent()->addChild(ends);
    return ends;
}

void scrollRowTo(ScrollView* row, float x) {
    const float farthest = std::min(0.0f, row->getContentSize().width - row->getInnerContainerSize().width);
    row->setContentOffset({std::clamp(x, farthest, 0.0f), 0});
}

const qd::AttributeTemplate& attributeRow(unsigned id) {
    static const qd::AttributeTemplate unknown;
    const auto* row = qd::getTemplate<qd::AttributeTemplate>(id);
    return row ? *row : unknown;
}

unsigned attributeIdOf(Str typeName) {
    for (const auto& [id, row] : *qd::TemplateManager<qd::AttributeTemplate>::getInstance()) {
        if (row->typeName == typeName) return id;
    }
    return 0;
}

std::string noteOnLimit(Str nextKey, Str topKey, Str bearer, int grade, const std::function<int(int)>& limitAt) {
    const int highest = qd::ServerConfigTemplate::getInstance()->accountLevelLimit;
    for (int level = 1; level <= highest; ++level) {
        if (limitAt(level) > grade) return format(getUIString(nextKey), {bearer, level});
    }
    return getUIString(topKey);
}

std::string noteOnFullExperience(int level, int levelLimit) {
    if (level < levelLimit) return getUIString("UI_EXP_READ");
    return getUIString(account().getUpgradeExp() ? "UI_EXP_HELD" : "STR_MAX_LEVEL");  // 0 at the account's highest
}
