#include <algorithm>

#include "base/files.h"
#include "engine/drawing/particle.h"
#include "engine/widgets/key_mark.h"
#include "engine/widgets/layout.h"

namespace engine {
namespace {

const Value& option(const LayoutNode& node, std::string_view key) {
    static const Value none;
    const auto found = node.own.find(key);
    return found == node.own.end() ? none : found->second;
}

// An unnamed or missing picture becomes a box of the right size with the node's name on it.
std::string pictureOf(const LayoutNode& node, std::string_view key = "pic") {
    const Value& named = option(node, key);
    if (key != "pic") return named.asText();
    const std::string name = named.isNull() ? node.name : named.asText();
    Textures& textures = Textures::get();
    if (name.empty() || textures.hasStandIn(name) || SpriteFrames::get().find(name)) return name;
    if (!textures.find(name) && !Files::get().exists(name)) {
        textures.standIn(name, node.size == Size{} ? Size{48, 48} : node.size);
    }
    return name;
}

std::optional<Insets> slicesOf(const LayoutNode& node) {
    const ValueList& borders = option(node, "slice").asList();
    if (borders.size() != 4) return {};
    return Insets{borders[0].asFloat(), borders[1].asFloat(), borders[2].asFloat(), borders[3].asFloat()};
}

void styleText(Text* text, const LayoutNode& node) {
    if (const Value& face = option(node, "face"); !face.isNull()) text->setFontName(face.asText());
    if (const Value& size = option(node, "font"); !size.isNull()) text->setFontSize(size.asFloat());
    if (const ValueList& rgbw = option(node, "outline").asList(); rgbw.size() == 4) {
        const auto part = [&](int i) { return static_cast<uint8_t>(rgbw[i].asInt()); };
        text->setOutline({part(0), part(1), part(2)}, rgbw[3].asInt());
    }
    if (const Value& box = option(node, "box"); !box.isNull()) text->setBox(box.asFloat());
    const std::string align = option(node, "align").asText();
    if (!align.empty()) {
        text->setAlignment(align == "left"     ? Align::left
                           : align == "centre" ? Align::centre
                                               : Align::right,
                           AlignV::centre);
    }
}

void styleScroll(ScrollView* view, const LayoutNode& node) {
    const std::string way = option(node, "dir").asText();
    if (!way.empty()) {
        view->setDirection(way == "vertical" ? Way::vertical : way == "horizontal" ? Way::horizontal : Way::both);
    }
    view->setContentSize(node.size);
    if (const ValueList& inner = option(node, "inner").asList(); inner.size() == 2) {
        view->setInnerContainerSize({inner[0].asFloat(), inner[1].asFloat()});
    }
}

void styleBackground(Panel* panel, const LayoutNode& node) {
    const ValueList& rgba = option(node, "bg").asList();
    if (rgba.size() != 4) return;
    const auto part = [&](int i) { return static_cast<uint8_t>(std::clamp(rgba[i].asInt(), 0, 255)); };
    panel->setBackground({part(0), part(1), part(2)}, part(3));
}

// --- One function a kind ---

Node* makeSprite(const LayoutNode& node) { return Sprite::create(pictureOf(node)); }

Node* makeParticles(const LayoutNode& node) { return ParticleSystem::create(option(node, "file").asText()); }

Node* makeButton(const LayoutNode& node) {
    Button* button = Button::create(pictureOf(node), pictureOf(node, "pressed"), pictureOf(node, "disabled"));
    if (const auto slices = slicesOf(node)) button->setInsets(*slices);
    styleText(button->getTitle(), node);
    button->setTitleText(option(node, "text").asText());
    return button;
}

// "pressed" is the picture with the mark.
Node* makeCheckBox(const LayoutNode& node) { return CheckBox::create(pictureOf(node), pictureOf(node, "pressed")); }

Node* makeImage(const LayoutNode& node) {
    ImageView* image = ImageView::create(pictureOf(node));
    if (const auto slices = slicesOf(node)) image->setInsets(*slices);
    return image;
}

Node* makeText(const LayoutNode& node) {
    Text* text = Text::create(option(node, "text").asText());
    styleText(text, node);
    return text;
}

Node* makeBitmapText(const LayoutNode& node) {
    return BitmapText::create(option(node, "text").asText(), option(node, "file").asText());
}

Node* makeField(const LayoutNode& node) {
    TextField* field = TextField::create(option(node, "hint").asText());
    styleText(field, node);
    field->setPassword(option(node, "password").asBool());
    field->setString(option(node, "text").asText());
    return field;
}

Node* makeBar(const LayoutNode& node) {
    LoadingBar* bar = LoadingBar::create(pictureOf(node));
    if (const auto slices = slicesOf(node)) bar->setInsets(*slices);
    if (const Value& percent = option(node, "pct"); !percent.isNull()) bar->setPercent(percent.asFloat());
    return bar;
}

template <class Kind>
Node* makePanel(const LayoutNode& node) {
    Kind* panel = make<Kind>();
    styleBackground(panel, node);
    if constexpr (std::is_base_of_v<ScrollView, Kind>) styleScroll(panel, node);
    return panel;
}

template <class Kind>
Node* makePlain(const LayoutNode&) {
    return make<Kind>();
}

struct KindReader : NodeReader {
    Node* (*create)(const LayoutNode&);
    explicit KindReader(Node* (*create)(const LayoutNode&)) : create(create) {}

    Node* createNodeFromOptions(const LayoutNode& options) override {
        Node* node = create(options);
        setPropsFromOptions(node, options);
        return node;
    }
};

constexpr std::pair<const char*, Node* (*)(const LayoutNode&)> kinds[] = {
    {"node", makePlain<Node>},
    {"single", makePlain<Node>},
    {"map", makePlain<Node>},
    {"sprite", makeSprite},
    {"particle", makeParticles},
    {"button", makeButton},
    {"check", makeCheckBox},
    {"image", makeImage},
    {"text", makeText},
    {"atlas", makeText},
    {"bitmap", makeBitmapText},
    {"field", makeField},
    {"bar", makeBar},
    {"slider", makeBar},
    {"panel", makePanel<Panel>},
    {"scroll", makePanel<ScrollView>},
    {"page", makePanel<PageView>},
    {"list", makePanel<ListView>},
};

// Where there are letters, the colour is theirs.
void colour(Node* node, Color3 color) {
    if (auto* button = dynamic_cast<Button*>(node)) {
        button->getTitle()->setTextColor(color);
    } else if (auto* text = dynamic_cast<Text*>(node)) {
        text->setTextColor(color);
    } else {
        node->setColor(color);
    }
}

void markKeys(Node& node, const ValueList& named) {
    std::vector<int> keys;
    for (const Value& key : named) keys.push_back(key.asInt());
    KeyMark::put(node, std::move(keys));
}

}  // namespace

ValueMap NodeReader::createOptions(const Value& editorForm) { return editorForm.asMap(); }

Node* NodeReader::createNodeFromOptions(const LayoutNode& options) {
    Node* node = make<Node>();
    setPropsFromOptions(node, options);
    return node;
}

// Sets only what the line says, so that a node of a nested layout keeps the rest.
void NodeReader::setPropsFromOptions(Node* node, const LayoutNode& options) {
    if (!options.name.empty()) node->setName(options.name);
    if (options.anchor) node->setAnchorPoint(*options.anchor);
    node->setPosition(options.position);
    if (options.size != Size{}) node->setContentSize(options.size);
    if (options.scale != Vec2{1, 1}) node->setScale(options.scale.x, options.scale.y);
    if (options.rotation != 0) node->setRotation(options.rotation);
    if (options.z != 0) node->setLocalZOrder(options.z);
    if (options.tag != -1) node->setTag(options.tag);
    if (!options.visible) node->setVisible(false);
    if (options.opacity != 255) node->setOpacity(options.opacity);
    if (options.color != Color3{}) colour(node, options.color);
    if (const Value& keys = option(options, "keys"); !keys.isNull()) markKeys(*node, keys.asList());
    auto* widget = dynamic_cast<Widget*>(node);
    if (!widget) return;
    if (!option(options, "cover").isNull()) widget->setTouchEnabled(true);
    if (options.off) widget->setTouchEnabled(false);
    if (options.through) widget->setSwallowTouches(false);
    widget->callbackType = options.callbackType;
    widget->callbackName = options.callbackName;
}

ObjectFactory& ObjectFactory::get() {
    static ObjectFactory only;
    return only;
}

void ObjectFactory::registerClass(Str name, std::function<Object*()> creator) { creators[name] = std::move(creator); }

Object* ObjectFactory::createObject(Str name) {
    const auto found = creators.find(name);
    return found == creators.end() ? nullptr : found->second();
}

void registerStockReaders() {
    for (const auto& [kind, create] : kinds) {
        const auto reader = Ref<NodeReader>::adopt(new KindReader(create));
        ObjectFactory::get().registerClass(std::string(kind) + "Reader", [reader] { return reader.get(); });
    }
}

}  // namespace engine
