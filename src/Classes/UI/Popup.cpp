#include "Classes/UI/Popup.h"

namespace {

constexpr float openSeconds = 0.2f;
constexpr float closeSeconds = 0.12f;

}  // namespace

Popup::Popup(KLWidget* screen, Str path, float closed, float open) : screen(screen), closed(closed), open(open) {
    screen->atBind([this, path] { body = path.empty() ? this->screen : this->screen->getChild(path); });
    screen->atEnter([this] {
        closing = false;
        if (!body) return;
        body->setScale(this->closed);
        body->runAction(backOut(scaleTo(openSeconds, this->open)));
    });
}

void Popup::close() {
    closeWith([screen = screen] { screen->close(); });
}

void Popup::closeWith(Fn<> finish) {
    if (closing) return;
    closing = true;
    if (!body) return finish();
    body->runAction(sequence(backIn(scaleTo(closeSeconds, closed)), call(std::move(finish))));
}

void Popup::closeBy(Widget* button, Widget* backdrop) {
    const auto leave = [this] { close(); };
    screen->tap(button, leave);
    screen->tap(backdrop, leave, 1);
    if (auto* card = dynamic_cast<Widget*>(body)) card->setTouchEnabled(true);  // its taps don't reach the backdrop
}
