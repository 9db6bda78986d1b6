#include "app/workshop/checks/screen_check.h"

#include <cstdio>
#include <set>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/UI/MainScene/Chat/BarrageLayer.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "app/workshop/checks/sight.h"
#include "app/workshop/samples/samples.h"

namespace {

constexpr float slack = 4;  // points
constexpr float fingerPoints = 2 * 48 - 1;
constexpr uint8_t hardlySeen = 100;

struct Ink {
    const Text* text;
    Rect place;
    size_t order;  // of drawing

    Vec2 middle() const { return {place.x + place.width / 2, place.y + place.height / 2}; }
    std::string name() const { return sight::pathOf(*text) + " \"" + text->getString().substr(0, 30) + "\""; }
};

Rect areaOf(const Node& node) {
    const Size size = node.getContentSize();
    return sight::inWorld(node, {0, 0, size.width, size.height});
}

bool sticksOut(const Rect& ink, const Rect& box) {
    return ink.x < box.x - slack || ink.x + ink.width > box.x + box.width + slack || ink.y < box.y - slack ||
           ink.y + ink.height > box.y + box.height + slack;
}

bool isPlate(const Node& node) {
    if (dynamic_cast<const Button*>(&node)) return node.getContentSize().width > 2 * node.getContentSize().height;
    const auto* image = dynamic_cast<const ImageView*>(&node);
    return (image && dynamic_cast<const NineSlice*>(image->getSprite())) || dynamic_cast<const NineSlice*>(&node);
}

// The list that it scrolls in, or the slit that it runs through.
const Node* clipperOf(const Node* node) {
    for (; node; node = node->getParent()) {
        const auto* panel = dynamic_cast<const Panel*>(node);
        if (dynamic_cast<const ScrollView*>(node) || (panel && panel->isClipping())) break;
    }
    return node;
}

class Inspection {
 public:
    std::vector<std::string> flaws;

    Inspection() {
        for (size_t order = 0; order < shown.size(); ++order) collectInk(order);
        for (const Ink& ink : inks) checkBox(ink);
        for (size_t first = 0; first < inks.size(); ++first)
            for (size_t second = first + 1; second < inks.size(); ++second) checkMeeting(inks[first], inks[second]);
        for (const Widget* widget : sight::touchables()) checkTouchArea(*widget);
    }

 private:
    void collectInk(size_t order) {
        const auto* text = dynamic_cast<const Text*>(shown[order]);
        if (!text || text->getString().empty() || text->getShownColor().a < hardlySeen) return;
        if (dynamic_cast<const BarrageLayer*>(text->getParent())) return;  // it floats over the page
        Rect own = text->getInk();
        const float lead = text->getFontSize() * 0.25f;  // a line is higher than its letters
        own.y += lead;
        own.height -= 2 * lead;
        const Ink ink{text, sight::inWorld(*text, own), order};
        if (ink.place.width > 0 && !text->isClippedAt(ink.middle()) && window.contains(ink.middle()))
            inks.push_back(ink);
    }

    void checkBox(const Ink& ink) {
        const Node* clipper = clipperOf(ink.text);
        const Vec2 half{ink.place.width / 2, 0};
        const bool isCut = ink.text->isClippedAt(ink.middle() - half) || ink.text->isClippedAt(ink.middle() + half);
        if (isCut && !dynamic_cast<const ScrollView*>(clipper)) return;  // on its way through a slit
        Rect box = clipper ? ink.place : window;
        for (size_t order = 0; order < ink.order; ++order) {
            const Node& node = *shown[order];
            const Rect area = isPlate(node) ? areaOf(node) : Rect{};
            if (area.contains(ink.middle()) && area.height >= ink.text->getFontSize() &&
                sight::isWithin(ink.text, *node.getParent()) && clipperOf(&node) == clipper)
                box = area;
        }
        if (sticksOut(ink.place, box) || (ink.text->getArea().height > 0 && sticksOut(ink.place, areaOf(*ink.text))))
            flaws.push_back(ink.name() + " leaves its box");
    }

    void checkMeeting(const Ink& behind, const Ink& front) {
        const Rect &a = behind.place, &b = front.place;
        const Vec2 low{std::max(a.x, b.x), std::max(a.y, b.y)};
        const Vec2 high{std::min(a.x + a.width, b.x + b.width), std::min(a.y + a.height, b.y + b.height)};
        if (high.x - low.x < slack || high.y - low.y < slack) return;
        if (behind.text->getString() == front.text->getString()) return;  // a shadow, or a glow
        const Vec2 meeting = (low + high) * 0.5f;
        for (size_t order = behind.order + 1; order < front.order; ++order) {
            const Node& between = *shown[order];
            if ((isPlate(between) || sight::takesTouches(between)) && areaOf(between).contains(meeting)) return;
        }
        flaws.push_back(behind.name() + " meets " + front.name());
    }

    void checkTouchArea(const Widget& widget) {
        const Rect area = sight::inWorld(widget, widget.getTouchArea());
        if (std::min(area.width, area.height) < fingerPoints && !dynamic_cast<const ScrollView*>(&widget))
            flaws.push_back(sight::pathOf(widget) + " is too small for a finger");
    }

    const Size size = Director::get().getWindowSize();
    const Rect window{0, 0, size.width, size.height};
    const std::vector<Node*> shown = sight::shownNodes();
    std::vector<Ink> inks;
};

void goToExtremes() {
    account().name = std::string(12, 'W');
    if (!account().guildName.empty()) account().guildName = account().name;
    for (const auto& [id, money] : *qd::TemplateManager<qd::MoneyTemplate>::getInstance()) {
        const bool recovers = money->typeName == "energy" || money->typeName == "vigour";
        account().setFinance(uint8_t(id), recovers ? 9999 : 999'999'999);
    }
    for (const auto& item : account().getGameItemList())
        if (item->getStack() > 1) item->setStack(9999);
}

}  // namespace

std::vector<std::string> findFlaws() { return Inspection().flaws; }

bool checkScreens(ManualFrames& frames, const std::string& prefix) {
    std::set<std::string> told;
    const auto tell = [&told](const std::string& sample, const std::string& flaw) {
        if (told.insert(flaw).second) std::printf("%s: %s\n", sample.c_str(), flaw.c_str());
    };
    for (const bool isExtreme : {false, true}) {
        for (const std::string& name : sampleNames(prefix)) {
            if (isExtreme) goToExtremes();
            frames.pass(showSample(name));
            const std::string sample = name + (isExtreme ? " (at its fullest)" : "");
            for (const std::string& flaw : findFlaws()) tell(sample, flaw);
            for (const std::string& error : takeErrors()) tell(sample, error);
            for (const std::string& picture : Textures::get().missing()) tell(sample, "nobody has drawn " + picture);
        }
    }
    return told.empty();
}
