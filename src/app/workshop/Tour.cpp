#include "app/workshop/Tour.h"

#include <cxxabi.h>

#include <cstdio>
#include <ranges>
#include <sstream>

using namespace engine;

namespace {

constexpr float secondsAfterTouch = 0.6f;  // pop-ups have sprung open by then

std::string classOf(Node& node) {
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(typeid(node).name(), nullptr, nullptr, nullptr), std::free);
    return name ? name.get() : "";
}

bool answersTo(Node& node, std::string_view name) {
    if (node.getName() == name || classOf(node) == name) return true;
    if (const auto* text = dynamic_cast<Text*>(&node)) return text->getString() == name;
    if (const auto* button = dynamic_cast<Button*>(&node)) return button->getTitleText() == name;
    return false;
}

Node* findWithin(Node& parent, std::string_view thing) {
    const size_t slash = thing.find('/');
    const auto children = parent.getChildren();
    for (Node* child : children | std::views::reverse) {
        if (!child->isVisible()) continue;
        if (Node* found = findWithin(*child, thing)) return found;
        if (!answersTo(*child, thing.substr(0, slash))) continue;
        if (slash == thing.npos) return child;
        if (Node* found = findWithin(*child, thing.substr(slash + 1))) return found;
    }
    return nullptr;
}

}  // namespace

Node* Tour::find(std::string_view thing) {
    Scene* scene = Director::get().getRunningScene();
    if (!scene) return nullptr;
    return answersTo(*scene, thing) ? scene : findWithin(*scene, thing);
}

bool Tour::play(const std::string& text) {
    std::istringstream lines(text);
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        ++number;
        if (line.empty() || line[0] == '#') continue;
        const size_t blank = line.find(' ');
        const std::string verb = line.substr(0, blank);
        if (step(verb, blank == line.npos ? "" : line.substr(blank + 1))) continue;
        logError("the tour is stuck at line %d: %s", number, line.c_str());
        shoot("stuck");
        return false;
    }
    return true;
}

bool Tour::playFile(const std::string& path) {
    const std::string text = Files::get().readText(path);
    if (text.empty()) logError("%s: no such tour", path.c_str());
    return !text.empty() && play(text);
}

bool Tour::step(const std::string& verb, const std::string& rest) {
    if (verb == "wait") return frames.passUntil([&] { return find(rest); });
    if (verb == "gone") return frames.passUntil([&] { return !find(rest); });
    if (verb == "tap") return tap(rest);
    if (verb == "swipe") return swipe(rest);
    if (verb == "shot") return shoot(rest);
    if (verb == "type") {
        Input::get().type(rest);
        return true;
    }
    if (verb == "pass") {
        frames.pass(std::strtof(rest.c_str(), nullptr));
        return true;
    }
    return false;
}

bool Tour::tap(const std::string& thing) {
    if (!step("wait", thing)) return false;
    const Node* node = find(thing);
    const Size size = node->getContentSize();
    const Vec2 middle = node->toWorld({size.width / 2, size.height / 2});
    Input::get().touch(TouchType::began, middle);
    frames.pass(0.05f);
    Input::get().touch(TouchType::ended, middle);
    frames.pass(secondsAfterTouch);
    return true;
}

bool Tour::swipe(const std::string& points) {
    Vec2 from;
    Vec2 to;
    if (std::sscanf(points.c_str(), "%f,%f %f,%f", &from.x, &from.y, &to.x, &to.y) != 4) return false;
    constexpr int moves = 20;
    Input::get().touch(TouchType::began, from);
    for (int move = 1; move <= moves; ++move) {
        frames.frame();
        Input::get().touch(TouchType::moved, from + (to - from) * (float(move) / moves));
    }
    frames.pass(0.5f);  // a resting finger throws nothing
    Input::get().touch(TouchType::ended, to);
    frames.pass(secondsAfterTouch);
    return true;
}

bool Tour::shoot(const std::string& name) {
    if (shotFolder.empty()) return true;
    if (++shots == 1) Files::get().createDirectory(shotFolder);
    const std::string file = shotFolder + "/" + (shots < 10 ? "0" : "") + std::to_string(shots) + "-" + name + ".png";
    if (!Director::get().saveFrame(file)) return false;
    std::printf("%s\n", file.c_str());
    return true;
}
