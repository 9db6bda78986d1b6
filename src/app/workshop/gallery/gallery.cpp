#include "app/workshop/gallery/gallery.h"

#include <algorithm>

#include "app/workshop/gallery/gallery_parts.h"

using namespace engine;
using namespace gallery;

namespace {

const GalleryPage pages[] = {
    {"actions", "Nodes and actions", fillActions}, {"widgets", "Widgets", fillWidgets},
    {"lists", "Lists that scroll", fillLists},     {"texts", "Texts", fillTexts},
    {"clipping", "Clipping", fillClipping},        {"particles", "Particles", fillParticles},
    {"figures", "Figures", fillFigures},
};
const int pageCount = static_cast<int>(std::size(pages));

int indexOf(const std::string& name) {
    const auto found =
        std::find_if(std::begin(pages), std::end(pages), [&](const auto& page) { return name == page.name; });
    return static_cast<int>(found - std::begin(pages));
}

}  // namespace

std::vector<std::string> Gallery::pageNames() {
    std::vector<std::string> names;
    for (const GalleryPage& page : pages) names.emplace_back(page.name);
    return names;
}

bool Gallery::hasPage(const std::string& name) { return indexOf(name) < pageCount; }

Gallery* Gallery::create(const std::string& page) {
    auto* gallery = make<Gallery>();
    gallery->build();
    gallery->show(page.empty() ? 0 : indexOf(page));
    return gallery;
}

void Gallery::build() {
    const Size size = getContentSize();
    addChild(ColorLayer::create({31, 111, 107}));
    screen = make<Node>();
    screen->setScale(2);
    screen->setPosition(0, (size.height - 1080) / 2);
    addChild(screen);

    plate(screen, "kit/panel.png", {20, 16, 920, 440}, {24, 24, 24, 28});
    plate(screen, "kit/title.png", {330, 484, 300, 40}, {20, 0, 20, 0});
    title = label(screen, "", {480, 504}, 22, foam, "bold");
    count = label(screen, "", {850, 504}, 16, foam, "bold");

    for (int way : {-1, 1}) {
        Button* turn = Button::create("kit/button-back-normal.png", "kit/button-back-pressed.png");
        turn->setPosition(way < 0 ? 60 : 910, 504);
        turn->setScaleX(static_cast<float>(-way));
        turn->setClickListener([this, way](Widget*) { show(current + way); });
        screen->addChild(turn);
    }
    const auto keys = Ref<KeyListener>::adopt(new KeyListener);
    keys->onKeyPressed = [this](int key) {
        if (key == keyLeft) show(current - 1);
        if (key == keyRight) show(current + 1);
        if (key == keyQuit || key == keyBack) Director::get().end();
    };
    Input::get().add(keys, this);
}

void Gallery::show(int page) {
    current = (page + pageCount) % pageCount;
    title->setString(pages[current].title);
    count->setString(std::to_string(current + 1) + " / " + std::to_string(pageCount));
    if (content) content->removeFromParent();
    content = make<Node>();
    content->setPosition(20, 16);
    screen->addChild(content);
    pages[current].fill(content);
}
