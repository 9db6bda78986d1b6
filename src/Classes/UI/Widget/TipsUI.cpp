#include "Classes/UI/Widget/TipsUI.h"

#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "account/GameEquip.h"

namespace {

constexpr const char* tipsFont = ResourceName::fontWQYWMH;
constexpr Color3 qualityColors[] = {{255, 255, 255}, {40, 200, 40},  {0, 200, 255}, {210, 150, 250},
                                    {180, 70, 255},  {234, 112, 13}, {255, 255, 0}, {255, 0, 66}};
constexpr Color3 propertyColour{128, 255, 128};
const Vec2 firstPlace{15, -5};
constexpr float spellWidth = 280;
constexpr float shownScale = 2;
constexpr int zBackground = 1;
constexpr int zContent = 3;
constexpr int zInScene = 900000;

Color3 colourOf(int quality) {
    return qualityColors[quality >= 1 && quality <= std::ssize(qualityColors) ? quality - 1 : 0];
}

Text* textOf(Str words, float size, Color3 colour = {255, 255, 255}, float lineWidth = 0) {
    Text* text = Text::create(words, tipsFont, size, lineWidth);
    text->setTextColor(colour);
    return text;
}

// "+[3~7]", "+[5.0%]"
std::string rangeText(Str low, Str high) { return "+[" + low + (low == high ? "" : "~" + high) + "]"; }

// As near to the wish as lets something of this length lie within the window.
float middleWithin(float wish, float length, float window) {
    return std::min(std::max(wish, length / 2), window - length / 2);
}

}  // namespace

std::vector<TipsUI::Property> TipsUI::chipProperties(unsigned itemId) {
    using qd::GameEquip;
    std::vector<Property> lines;
    for (const auto& ranges : {GameEquip::getBaseAttrTemplate(itemId), GameEquip::getMainAttrTemplate(itemId)}) {
        for (const auto& [id, range] : ranges) {
            const auto* attribute = qd::getTemplate<qd::AttributeTemplate>(id);
            if (!attribute || range.first == 0) continue;
            lines.push_back({rangeText(getAttrValueString(id, range.first, range.first),
                                       getAttrValueString(id, range.second, range.second)),
                             attribute->name});
        }
    }
    if (const auto [fewest, most] = GameEquip::getRandomAttrCount(itemId); fewest > 0 && most > 0) {
        lines.push_back(
            {rangeText(std::to_string(fewest), std::to_string(most)), getUIString("STR_RANDOM_ATTR_COUNT")});
    }
    if (const auto* group = GameEquip::getChipGroupEffectTemplate(itemId); group && !group->name.empty()) {
        lines.push_back({"", group->name});
        for (const qd::GroupEffect& effect : group->effectList)
            lines.push_back({"", format(getUIString("UI_CHIP_CREW_GIVES"), {int(effect.count), effect.desc})});
    }
    return lines;
}

TipsUI* TipsUI::beside(Node* target, Kind kind) {
    auto* tips = make<TipsUI>();
    tips->targetNode = target;
    tips->kind = kind;
    return tips;
}

TipsUI* TipsUI::create(Node* target, Kind kind, const qd::MonsterTemplate* monster, int level) {
    TipsUI* tips = beside(target, kind);
    tips->monsterTemplate = monster;
    tips->monsterLevel = level;
    return tips;
}

TipsUI* TipsUI::create(Node* target, Kind kind, const qd::ItemTemplate* item) {
    TipsUI* tips = beside(target, kind);
    tips->itemTemplate = item;
    return tips;
}

TipsUI* TipsUI::create(Node* target, Kind kind, const qd::MoneyTemplate* money) {
    TipsUI* tips = beside(target, kind);
    tips->moneyTemplate = money;
    return tips;
}

TipsUI* TipsUI::create(Node* target, const qd::SpellTemplate* spell) {
    TipsUI* tips = beside(target, FrameWidget::item);
    tips->spellTemplate = spell;
    return tips;
}

void TipsUI::show() {
    const Ref<TipsUI> kept = this;  // the scene may be its only owner
    hide();
    if (!targetNode || !targetNode->getParent() || !targetNode->isOnStage()) {
        return checkFailed("Classes/UI/TipsUI", "drawTips", __LINE__, "the described node isn't on the stage");
    }
    if (drawTips()) addToFitNode();
}

void TipsUI::hide() {
    removeAllChildren();
    removeFromParent();
}

// --- What it says ---

TipsUI::Subject TipsUI::subject() const {
    Subject it;
    if (monsterTemplate) {
        const qd::MonsterTemplate& monster = *monsterTemplate;
        it.quality = frameQualityOf(monster);
        it.frame = FrameWidget::create(kind, it.quality, monster.icon);
        it.name = monster.name;
        it.description = monster.description;
        it.level = monsterLevel;
    } else if (moneyTemplate) {
        it.frame = FrameWidget::createItemFrame(it.quality, moneyTemplate->bigIcon);
        it.name = moneyTemplate->name;
        it.description = moneyTemplate->desc;
    } else if (itemTemplate) {
        const qd::ItemTemplate& item = *itemTemplate;
        const bool isChip = item.showType == qd::ITEM_SHOW_CHIPS;
        it.quality = item.quality;
        it.frame = FrameWidget::createItemFrame(item.tmplId);
        it.name = item.name;
        it.description = item.useDescription.empty() ? item.description : item.useDescription;
        it.level = isChip || item.showType == 5 ? item.requireLevel : item.level;
        if (isChip) it.properties = chipProperties(item.tmplId);
    }
    return it;
}

// --- Drawing ---

Size TipsUI::put(Node* element, Vec2 anchor) {
    element->setAnchorPoint(anchor);
    element->setPosition(cursor);
    addChild(element, zContent);
    return element->getContentSize();
}

bool TipsUI::drawTips() {
    cursor = firstPlace;
    if (spellTemplate) {
        drawDescription(spellTemplate->description, spellWidth - 40);
        drawBackground(spellWidth);
        return true;
    }
    const Subject it = subject();
    if (!it.frame) return false;
    float width = drawHead(it);
    for (const Property& property : it.properties) drawProperty(property);
    for (const auto& element : getChildren()) {  // a short name must not leave a long line outside
        const Rect box = element->getBoundingBox();
        width = std::max(width, box.x + box.width + firstPlace.x);
    }
    cursor.y -= 5;
    drawDescription(it.description, width - 60);
    drawBackground(width);
    return true;
}

float TipsUI::drawHead(const Subject& it) {
    it.frame->setTouchListener(nullptr);
    const Size frame = put(it.frame);
    cursor = cursor + Vec2{frame.width + 10, -10};

    const Vec2 namePlace = cursor;
    const Size name = put(textOf(it.name, 18, colourOf(it.quality)));
    cursor = cursor + Vec2{name.width + 10, -name.height};
    if (monsterTemplate) drawDamageTypes();
    const float width = cursor.x + (monsterTemplate ? 100 : 140);

    float bottom = firstPlace.y - frame.height;
    if (!moneyTemplate) {
        cursor = namePlace - Vec2{0, name.height + 20};
        const bool hasLevel = it.level != 0;  // few things have one
        const Size level = put(textOf(hasLevel ? writtenLevel(it.level) : "", 18));
        bottom = std::min(bottom, cursor.y - level.height);
        if (hasLevel) cursor.x += level.width + 10;
        if (itemTemplate) drawPrice(level.height);
    }
    cursor = {firstPlace.x, bottom};
    return width;
}

void TipsUI::drawProperty(const Property& property) {
    if (!property.value.empty()) cursor.x += put(textOf(property.value, 20, propertyColour)).width + 6;
    const float lineWidth = property.value.empty() ? spellWidth : 0;  // a sentence goes on below
    cursor = {firstPlace.x, cursor.y - put(textOf(property.name, 20, propertyColour, lineWidth)).height};
}

void TipsUI::drawDamageTypes() {
    constexpr float scale = 0.25f;
    for (const unsigned id : monsterTemplate->showMonsTypeList) {
        const auto* type = qd::getTemplate<qd::DamageTypeTemplate>(id);
        if (!type) continue;
        ImageView* icon = SpriteFactory::getInstance()->createImageView(type->icon);
        icon->setScale(scale);
        cursor.x += put(icon, {0, 0}).width * scale;
    }
}

void TipsUI::drawPrice(float lineHeight) {
    if (itemTemplate->price == 0) {
        Text* noDeal = textOf(getUIString("STR_NO_DEAL"), 18, {255, 0, 0});
        noDeal->setOutline(Color3{255, 235, 230}, 1);  // red alone is lost on the dark ground
        put(noDeal);
        return;
    }
    cursor.x += 10;
    cursor = cursor + Vec2{put(textOf(getUIString("UI_BAG_SELLS_FOR"), 18)).width + 6, -lineHeight};
    cursor.x += put(SpriteFactory::getInstance()->createImageView("ui/mark/jinbi.png"), {0, 0}).width;
    put(textOf(std::to_string(itemTemplate->price), 18), {0, 0});
}

void TipsUI::drawDescription(Str text, float lineWidth) {
    Text* description = Text::create(text, tipsFont, 20, lineWidth);
    description->setBreakAnywhere(true);
    cursor.y -= put(description).height + 10;
}

void TipsUI::drawBackground(float width) {
    const Size size{width, -cursor.y};
    ImageView* background = SpriteFactory::getInstance()->createImageView("ui/frame/gunskuang1.png");
    background->setInsets({16, 16, 16, 16});
    background->setContentSize(size);
    background->setAnchorPoint({0, 1});
    addChild(background, zBackground);
    for (const auto& child : getChildren()) child->setY(child->getY() + size.height);
    setContentSize(size);
}

// --- Placing ---

// Above the target; where there is no room, below it; else at the side that has more room.
void TipsUI::addToFitNode() {
    const Size window = Director::get().getWindowSize();
    const Size shown{getContentSize().width * shownScale, getContentSize().height * shownScale};
    const Size size = targetNode->getContentSize();
    const Vec2 low = targetNode->toWorld({0, 0});
    const Vec2 high = targetNode->toWorld({size.width, size.height});
    const Vec2 middle = (low + high) * 0.5f;
    const float x = middleWithin(middle.x, shown.width, window.width);

    if (high.y + shown.height <= window.height) {
        setAnchorPoint({0.5f, 0});
        setPosition(x, high.y);
    } else if (low.y - shown.height >= 0) {
        setAnchorPoint({0.5f, 1});
        setPosition(x, low.y);
    } else {
        const bool toTheRight = middle.x < window.width / 2;
        setAnchorPoint({toTheRight ? 0.0f : 1.0f, 0.5f});
        setPosition(toTheRight ? high.x : low.x, middleWithin(middle.y, shown.height, window.height));
    }
    setScale(shownScale);
    Director::get().getRunningScene()->addChild(this, zInScene);
}
