#include "Classes/Utils/UITools.h"

#include <rapidjson/document.h>

#include <algorithm>
#include <cmath>

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/Utils/SpriteFactory.h"

using namespace engine;

// --- Later ---

void delayDo(Node* node, Fn<> callback, float delaySeconds, Str name) {
    Node* timer = make<Node>();
    timer->setName(name);
    node->addChild(timer);
    timer->runAction(sequence(delay(delaySeconds), call(std::move(callback)), removeSelf()));
}

void stopDelayDo(Node* node, Str name) {
    if (!node) return;
    while (Node* timer = node->getChildByName(name)) node->removeChild(timer);
}

void EachFrameAnAction::addAnAction(const Fn<>& action) {
    actions.push_back(action);
    scheduleUpdate();
}

void EachFrameAnAction::update(float) {
    if (actions.empty()) return unscheduleUpdate();
    const Fn<> next = std::move(actions.front());
    actions.pop_front();
    next();
}

// --- Nodes ---

namespace {

Node* seek(Node* root, const auto& test) {
    if (!root || test(*root)) return root;
    for (const auto& child : root->getChildren()) {
        if (Node* found = seek(child.get(), test)) return found;
    }
    return nullptr;
}

// The clip takes the icon's place; the icon goes into it.
void wrap(Node* icon, Node* stencil, const Size& size, Vec2 iconAnchor, Vec2 iconPosition) {
    const Ref<Node> kept = icon;
    const Ref<Node> parent = icon->getParent();
    if (!parent) return;
    const Vec2 scale(icon->getScaleX(), icon->getScaleY());
    icon->setScale(1);
    icon->removeFromParent();
    ClipNode* clip = createClippingNode(icon, stencil);
    clip->setScale(scale.x, scale.y);
    clip->setContentSize(size);
    clip->setPosition(icon->getPosition());
    clip->setAnchorPoint(icon->getAnchorPoint());
    icon->setAnchorPoint(iconAnchor);
    icon->setPosition(iconPosition);
    parent->addChild(clip);
}

}  // namespace

Node* KLUIHelper::seekNodeByName(Node* root, Str name) {
    return seek(root, [&](const Node& node) { return node.getName() == name; });
}

Node* KLUIHelper::seekNodeByTag(Node* root, int tag) {
    return seek(root, [&](const Node& node) { return node.getTag() == tag; });
}

void UITools::addNotice(Node* node, float xRatio, float yRatio) {
    if (node->getChildByName("noticeIcon")) return;
    Sprite* notice = SpriteFactory::getInstance()->createSprite(ResourceName::pictureTiXing);
    const Size size = node->getContentSize();
    notice->setName("noticeIcon");
    notice->setVisible(false);
    notice->setPosition(xRatio * size.width, yRatio * size.height);
    node->addChild(notice);
}

void UITools::fitScrollingText(ScrollView* view, Text* text) {
    const float width = view->getContentSize().width;
    text->setMaxWidth(width);
    view->setInnerContainerSize({width, text->getContentSize().height});
    text->setAnchorPoint({0, 1});
    text->setPosition(0, view->getInnerContainerSize().height);
}

void UITools::showStar(Node* node, int count) {
    if (count < 1) return;
    for (int i = 0; i < count; ++i) {
        Sprite* star = SpriteFactory::getInstance()->createSprite("ui/common/xingxing.png");
        star->setPosition((i - (count - 1) * 0.5f) * star->getContentSize().width, 0);
        node->addChild(star);
    }
    node->setScale(0.27f);
}

ClipNode* createClippingNode(Node* content, Node* stencil) {
    ClipNode* clip = ClipNode::create(stencil);
    clip->setName("clippingNode");
    clip->addChild(content);
    return clip;
}

DrawNode* getCircleNode(const Node* node) {
    const Size size = node->getContentSize();
    const float radius = std::min(size.width * node->getScaleX(), size.height * node->getScaleY()) / 2;
    std::vector<Vec2> corners;
    for (int degree = 0; degree < 360; ++degree) {
        const float angle = qd::degreesToRadians(static_cast<float>(degree));
        corners.push_back({radius * std::cos(angle) + radius, radius * std::sin(angle) + radius});
    }
    DrawNode* circle = make<DrawNode>();
    circle->addPolygon(corners, Color4(255, 0, 0));
    return circle;
}

void createCircleIcon(Node* icon) {
    const Size whole = icon->getContentSize();
    const Size size{whole.width - 15, whole.height - 15};
    icon->setContentSize(size);
    const Vec2 scale(icon->getScaleX(), icon->getScaleY());
    icon->setScale(1);  // the circle is measured unscaled
    DrawNode* circle = getCircleNode(icon);
    icon->setScale(scale.x, scale.y);
    wrap(icon, circle, size, {0.5f, 0.5f}, {size.width / 2, size.height / 2});
}

void createHexagonIcon(Node* icon) {
    const float x = icon->getScaleX();
    const float y = icon->getScaleY();
    DrawNode* badge = make<DrawNode>();
    badge->addPolygon({{-36 * x, 31 * y},
                       {-31 * x, 36 * y},
                       {15 * x, 36 * y},
                       {37 * x, 14 * y},
                       {37 * x, -33 * y},
                       {33 * x, -37 * y},
                       {-13 * x, -37 * y},
                       {-36 * x, -14 * y}},
                      Color4(255, 0, 0));
    const Size size = icon->getContentSize();
    Node* stencil = make<Node>();
    stencil->setContentSize(size);
    badge->setPosition(size.width / 2, size.height / 2);
    stencil->addChild(badge);
    wrap(icon, stencil, size, {0, 0}, {0, 0});
}

static std::string twoDigits(int64_t number) { return (number < 10 ? "0" : "") + std::to_string(number); }

std::string clockText(int64_t seconds) { return twoDigits(seconds / 3600) + ":" + minutesText(seconds % 3600); }

std::string minutesText(int64_t seconds) { return twoDigits(seconds / 60) + ":" + twoDigits(seconds % 60); }

void setStandardLabelString(Text* shadow, Text* label, Str text) {
    label->setString(text);
    shadow->setString(text);
    label->setTextColor(Color3{255, 255, 255});
    shadow->setTextColor(Color3{0, 0, 0});
    shadow->setPosition(label->getX(), label->getY() - 2);
}

Sprite* createSequenceFrameAnimation(Str folder, int first, int last, float scale, float speed) {
    const std::string pattern = folder + "/%05d.png";
    const auto frames = FrameAnimation::create(pattern.c_str(), first, last, speed / 30, true);
    Sprite* sprite = make<Sprite>();
    if (!frames->frames.empty()) sprite->setFrame(frames->frames.front());
    sprite->setScale(scale);
    sprite->userObject = animate(frames);
    return sprite;
}

// --- Numbers, colours, values ---

std::string number2EnglishFormat(long long number, char separator) {
    std::string text = std::to_string(number);
    const int start = number < 0 ? 1 : 0;
    for (int at = static_cast<int>(text.size()) - 3; at > start; at -= 3) text.insert(at, 1, separator);
    return text;
}

int RandomInt(int low, int high) {
    static Random random;
    return low + static_cast<int>(static_cast<int64_t>(random.next()) * (int64_t{high} - low + 1) >> 31);
}

float RandomFloat(float low, float high) {
    static Random random;
    return low + (high - low) * random.unit();
}

Color3 getColorFromInt(int rgb) {
    return {static_cast<uint8_t>(rgb >> 16), static_cast<uint8_t>(rgb >> 8), static_cast<uint8_t>(rgb)};
}

void replaceSpecificCharStr(Str source, std::string& target, char from, char to) {
    target = source;
    std::ranges::replace(target, from, to);
}

Value getValueFromBaseValue(const qd::AnyValue& value) {
    switch (value.valueType()) {
        case qd::value_t::Bool:
            return value.getBoolValue();
        case qd::value_t::Int:
            return value.getIntValue();
        case qd::value_t::Float:
        case qd::value_t::Double:
            return value.getDoubleValue();
        case qd::value_t::String:
            return value.getStringValue();
        default:
            return "";
    }
}

Value jsonValueToValue(const rapidjson::Value& json) {
    if (json.IsBool()) return json.GetBool();
    if (json.IsInt()) return json.GetInt();
    if (json.IsNumber()) return json.GetDouble();
    if (json.IsString()) return json.GetString();
    if (json.IsArray()) {
        ValueList list;
        for (const auto& element : json.GetArray()) list.push_back(jsonValueToValue(element));
        return list;
    }
    if (json.IsObject()) {
        ValueMap map;
        for (const auto& [key, member] : json.GetObject()) map.emplace(key.GetString(), jsonValueToValue(member));
        return map;
    }
    return "";
}

bool isRangeAttribute(const qd::AttributeTemplate& row) { return row.effectAttrType == "RandomRangeAttrValue"; }

ValueAndGain valueAndGain(const qd::AttributeTemplate& attribute, std::pair<float, float> now,
                          std::pair<float, float> next) {
    const bool isWhole = attribute.showType == "int", isDuration = attribute.typeName == "reloadTime";
    const auto written = [&](float value) {
        const double number = value * (attribute.isPercent ? 100.0 : 1.0) / (isDuration ? 1000 : 1);
        return isWhole ? qd::wholePart(number) : qd::wholePart(number * 10) / 10.0;
    };
    const auto text = [&](double least, double most) {
        const auto number = [&](double part) {
            return writtenValue(part, attribute.isPercent ? "%" : isDuration ? "s" : "", isWhole);
        };
        return isRangeAttribute(attribute) && least != most ? number(least) + "~" + number(most) : number(least);
    };
    const double least = written(now.first), most = written(now.second);
    const double more = written(next.first) - least, moreAtMost = written(next.second) - most;
    const bool grows = more != 0 || (isRangeAttribute(attribute) && moreAtMost != 0);
    return {text(least, most), grows ? text(more, moreAtMost) : ""};
}

std::string getAttrValueString(unsigned attrId, float low, float high) {
    const auto* attribute = qd::getTemplate<qd::AttributeTemplate>(attrId);
    return attribute ? valueAndGain(*attribute, {low, high}, {low, high}).value : "";
}

std::string writtenValue(double value, const char* unit, bool isWhole) {
    return (isWhole ? format("%.0f", {value}) : format("%.1f", {qd::wholePart(value * 10) / 10.0})) + unit;
}

std::string writtenLevel(int level) { return "Lv." + std::to_string(level); }

std::string writtenRanks(int first, int last) {
    return std::to_string(first) + (first == last ? "" : "-" + std::to_string(last));
}

// --- Game space on the screen ---

Vec2 ConvertFromGameSpaceToWorldSpace(Vec2 ground) { return {ground.x, ground.y * groundFactor}; }

Vec2 ConvertFromGameSpaceToWorldSpace(const qd::GamePosition& place) {
    return {place.x, place.y + place.z * groundFactor};
}

Vec2 ConvertFromWorldSpaceToGameSpace(Vec2 screen) { return {screen.x, screen.y / groundFactor}; }

qd::GamePosition ConvertPositionToGameSpace(const qd::GamePosition& screen) {
    return {screen.x, screen.z, (screen.y - screen.z) / groundFactor};
}
