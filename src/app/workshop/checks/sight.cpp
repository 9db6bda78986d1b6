#include "app/workshop/checks/sight.h"

#include <cxxabi.h>

#include <algorithm>
#include <map>
#include <ranges>
#include <typeindex>

using namespace engine;

namespace sight {

const std::string& classOf(const Node& node) {
    static std::map<std::type_index, std::string> names;
    std::string& known = names[typeid(node)];
    if (known.empty()) {
        const std::unique_ptr<char, void (*)(void*)> name(
            abi::__cxa_demangle(typeid(node).name(), nullptr, nullptr, nullptr), std::free);
        known = name ? name.get() : "?";
    }
    return known;
}

namespace {

std::string ownTextOf(const Node& node) {
    if (const auto* text = dynamic_cast<const Text*>(&node)) return text->getString();
    if (const auto* text = dynamic_cast<const BitmapText*>(&node)) return text->getString();
    if (const auto* button = dynamic_cast<const Button*>(&node)) return button->getTitleText();
    return "";
}

bool answersTo(const Node& node, std::string_view name) {
    return node.getName() == name || classOf(node) == name || ownTextOf(node) == name;
}

Node* findWithin(const Node& parent, std::string_view thing) {
    const size_t slash = thing.find('/');
    const auto children = parent.getChildren();
    for (Node* child : children | std::views::reverse) {
        if (!child->isVisible()) continue;
        if (Node* found = findWithin(*child, thing)) return found;
        if (ownTextOf(*child) == thing) return child;  // also with a slash in it
        if (!answersTo(*child, thing.substr(0, slash))) continue;
        if (slash == thing.npos) return child;
        if (Node* found = findWithin(*child, thing.substr(slash + 1))) return found;
    }
    return nullptr;
}

}  // namespace

Node* find(std::string_view thing) {
    Scene* scene = Director::get().getRunningScene();
    if (!scene || thing.empty()) return nullptr;
    return answersTo(*scene, thing) ? scene : findWithin(*scene, thing);
}

std::string pathOf(const Node& node) {
    std::string path;
    int named = 0;
    for (const Node* each = &node; each && named < 4; each = each->getParent()) {
        const bool isStock = classOf(*each).starts_with("engine::");
        const std::string name = isStock ? std::string(each->getName()) : classOf(*each);
        if (name.empty()) continue;
        path = path.empty() ? name : name + "/" + path;
        ++named;
    }
    return path;
}

std::string textsOf(const Node& node) {
    std::string texts = ownTextOf(node);
    for (const Node* child : node.getChildren()) {
        const std::string more = child->isVisible() ? textsOf(*child) : "";
        texts += (texts.empty() || more.empty() ? "" : " ") + more;
    }
    return texts;
}

std::vector<Widget*> touchables() {
    std::vector<Node*> shown = shownNodes();
    std::erase_if(shown, [](const Node* node) { return !takesTouches(*node); });
    std::vector<Widget*> open;
    for (Node* node : shown) {
        auto* widget = static_cast<Widget*>(node);
        const Vec2 middle = middleOf(*node);
        if (isInWindow(middle) && widget->isTouchedAt(middle) && !coverOf(*node, middle, shown)) open.push_back(widget);
    }
    return open;
}

}  // namespace sight
