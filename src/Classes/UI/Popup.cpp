#include "Classes/UI/Popup.h"

namespace {

constexpr float openSeconds = 0.2f;
constexpr float closeSeconds = 0.12f;

// Its buttons don't answer any more while it shrinks.
void coverFor(float seconds, Node* body) {
    Panel* cover = make<Panel>();
    cover->setContentSize(body->getContentSize());
    cover->setTouchEnabled(true);
    cover->runAction(sequence(delay(seconds), removeSelf()));
    body->addChild(cover);
}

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
    coverFor(closeSeconds, body);
    body->runAction(sequence(backIn(scaleTo(closeSeconds, closed)), call(std::move(finish))));
}

void Popup::closeBy(Widget* button, Widget* backdrop) {
    const auto closeOnceOpen = [this] {
        if (!body || !body->hasActions()) close();  // or the second half of a double tap would undo the first
    };
    screen->tap(button, [this] { close(); });
    screen->tap(backdrop, 1, closeOnceOpen);
    if (auto* card = dynamic_cast<Widget*>(body)) card->setTouchEnabled(true);  // its taps don't reach the backdrop
}
