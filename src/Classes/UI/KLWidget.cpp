#include "Classes/UI/KLWidget.h"

#include <algorithm>
#include <limits>

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainSceneUIManager.h"
#include "Classes/UI/events.h"
#include "Classes/Utils/OptionManager.h"
#include "account/events.h"

namespace {

constexpr Size pageSize{960, 540};  // a page's layout, which is shown twice as large

bool isPageFrame(const Node& child) { return child.describe() == "Background"; }

bool staysInPlace(const Node& child) { return isPageFrame(child) || child.getName().starts_with("noAdjust_"); }

}  // namespace

KLWidget::KLWidget() : uiManager(MainSceneUIManager::getInstance()) {}

KLWidget::~KLWidget() {
    listeners.clear();
    removeAllChildren();
}

void KLWidget::lift() {
    if (getContentSize() != pageSize) return;
    lifted = (Director::get().getWindowSize().height * 0.5f - pageSize.height) * 0.5f;
    for (const auto& child : getChildren()) {
        if (!staysInPlace(*child)) child->setY(child->getY() + lifted);
    }
}

void KLWidget::tap(Widget* button, float pressedScale, Fn<> act) {
    button->setTouchListener(tapHandler(std::move(act), pressedScale));
}

void KLWidget::tapStepwise(Widget* button, Fn<> act) {
    tap(button, std::move(act));
    button->isStepwise = true;
}

Widget::TouchHandler KLWidget::tapHandler(Fn<> act, float pressedScale) {
    return [act = std::move(act), pressedScale](Widget* touched, TouchType type) {
        if (type == TouchType::moved) return;
        touched->setScale(type == TouchType::began ? pressedScale : 1);
        if (type == TouchType::ended) act();
    };
}

void KLWidget::press(Widget* widget, Fn<> act) {
    widget->setTouchListener([act = std::move(act)](Widget*, TouchType type) {
        if (type == TouchType::began) act();
    });
}

void KLWidget::onceSeen(Fn<> ask) { isVisible() ? ask() : void(unasked = std::move(ask)); }

void KLWidget::setVisible(bool on) {
    Widget::setVisible(on);
    if (on && unasked && isOnStage()) std::exchange(unasked, {})();
}

void KLWidget::centre() {
    const Size window = Director::get().getWindowSize();
    setAnchorPoint({0.5f, 0.5f});
    setPosition(window.width / 2, window.height / 2 - lifted * getScale());
}

// --- The window stack ---

// Without its layout a screen would have no button that closes it.
void KLWidget::show() {
    if (!layoutMissing) uiManager->show(this);
}

void KLWidget::replaceShow() {
    if (!layoutMissing) uiManager->replaceShow(this);
}

void KLWidget::hide() {
    if (uiManager->isCachKLWidget(this)) {
        uiManager->hideOutermostLayer();
    } else if (getParent()) {
        runAction(removeSelf());
    }
}

void KLWidget::hideOther(KLWidget* screen) { uiManager->hide(screen); }

void KLWidget::close() {
    retain();
    autorelease();  // its own handlers can finish
    uiManager->isCachKLWidget(this) ? hideOther(this) : hide();
}

void KLWidget::endAtNextPress() {
    stopListening();
    const auto fingers = Ref<TouchListener>::adopt(new TouchListener);
    fingers->setSwallowTouches(true);
    fingers->onTouchBegan = [page = Weak<KLWidget>(this), ear = fingers.get()](Touch&) {
        Input::get().remove(ear);
        const bool isOpen = page && page->getParent();
        if (isOpen) page->uiManager->hideFrom(page);
        return isOpen;
    };
    Input::get().add(fingers, std::numeric_limits<int>::min());
}

bool KLWidget::isPage() const {
    return std::ranges::any_of(getChildren(), [](const auto& child) { return isPageFrame(*child); });
}

void KLWidget::onGainFocus() { applyResourcebarShowType(); }

void KLWidget::applyResourcebarShowType() {
    switch (resourcebarShowType) {
        case ResourcebarAbove:
            return uiManager->displayUpResourcebar();
        case ResourcebarBelow:
            return uiManager->displayBelowResourcebar();
        case ResourcebarHidden:
            return uiManager->hideResourcebar();
        case ResourcebarUntouched:
            return;
    }
}

// --- The stage ---

void KLWidget::onEnter() {
    Widget::onEnter();
    OptionManager::playSound(describe().c_str());
    applyResourcebarShowType();
    for (const Fn<>& act : entering) act();
    refresh();
    runAction(call([this] {
        tell(ev::widgetEnter.name);
        sendLoadCompleteEvent();
    }));
}

void KLWidget::onExit() {
    Widget::onExit();
    listeners.clear();
    tell(ev::widgetExit.name);
}

void KLWidget::sendLoadCompleteEvent() {
    setLoadComplete(true);
    tell(ev::widgetComplete.name);
}

void KLWidget::tell(const char* eventName) {
    std::string name = getName();
    Events::get().dispatch(eventName, &name);
}

void KLWidget::bindMembers() {
    for (const Fn<>& bind : std::exchange(binding, {})) bind();
}

void KLWidget::doWithoutLayout() {
    layoutMissing = true;
    bindMembers();
    initFields();
    std::string message = getUIString("UI_SCREEN_BROKEN");
    raise(qd::ev::ShowSysMsg, &message);
}

void KLWidget::addCustomEventListener(Str eventName, Fn<Event&> listener) {
    listeners.add(eventName, std::move(listener));
}
