#include "Classes/UI/Dialog/PromptUI.h"

#include "Classes/UI/MainSceneUIManager.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/ScrollBar.h"
#include "Classes/UI/events.h"
#include "Classes/Utils/UITools.h"
#include "engine/widgets/key_mark.h"

namespace {

constexpr float textMargin = 5;
constexpr float lowLetters = 2;  // reach so far below the last line
constexpr float tallest = 500;   // of the 540 units that every window has
constexpr Color3 textColour{63, 63, 63};

Vec2 middleOf(const Size& size) { return {size.width / 2, size.height / 2}; }

void showFunctionButtonsOfEmptyStack() {
    if (MainSceneUIManager::getInstance()->getRuningNodesCount() == 0) raise(ev::showFunctionButton);
}

}  // namespace

// --- Opening ---

void PromptUI::showMessage(Str content) { showWithCallback(content, {}); }

void PromptUI::showWithEventName(Str content, Str okEvent, Str cancelEvent) {
    showWithEventName(content, "", "", okEvent, cancelEvent);
}

void PromptUI::showWithEventName(Str content, Str okText, Str cancelText, Str okEvent, Str cancelEvent) {
    PromptUI* dialog = ask({content, okText, cancelText}, okEvent, cancelEvent);
    dialog->popInWindow();
    dialog->showNode();
}

void PromptUI::showWithEventNameAndTitle(Str content, Str okText, Str cancelText, Str okEvent, Str cancelEvent) {
    showWithEventName(content, okText, cancelText, okEvent, cancelEvent);
}

void PromptUI::showWithCallback(Str content, Fn<> ok) { showWithCallbackAndTitle(content, "", "", std::move(ok), {}); }

PromptUI* PromptUI::showWithCallback(Str content, Str okText, Str cancelText, Fn<> ok, Fn<> cancel) {
    PromptUI* dialog = createPromptUI(content, okText, cancelText, std::move(ok), std::move(cancel));
    dialog->showNode();
    return dialog;
}

void PromptUI::showWithCallbackAndTitle(Str content, Str okText, Str cancelText, Fn<> ok, Fn<> cancel) {
    showWithCallback(content, okText, cancelText, std::move(ok), std::move(cancel));
}

void PromptUI::showWithUI(Str content, Str okText, Str cancelText, Str okEvent, Str cancelEvent, KLWidget* parent) {
    PromptUI* dialog = ask({content, okText, cancelText}, okEvent, cancelEvent);
    const float parentScale = (parent->toWorld({1, 0}) - parent->toWorld({0, 0})).length();
    dialog->popIn(middleOf(parent->getContentSize()), ratio(2, parentScale));  // as large as on the window stack
    parent->addChild(dialog);
}

PromptUI* PromptUI::showWithCallbackInRunningScene(Str content, Str okText, Str cancelText, Fn<> ok, Fn<> cancel) {
    PromptUI* dialog = ask({content, okText, cancelText}, std::move(ok), std::move(cancel));
    dialog->popInWindow(4);
    if (Scene* scene = Director::get().getRunningScene()) scene->addChild(dialog);
    return dialog;
}

KLWidget* PromptUI::createWithCallback(Str content, Str okText, Str cancelText, Fn<> ok, Fn<> cancel) {
    return createPromptUI(content, okText, cancelText, std::move(ok), std::move(cancel));
}

PromptUI* PromptUI::createPromptUI(Str content, Str okText, Str cancelText, Fn<> ok, Fn<> cancel) {
    PromptUI* dialog = ask({content, okText, cancelText}, std::move(ok), std::move(cancel));
    dialog->popInWindow();
    return dialog;
}

PromptUI* PromptUI::createWithLayout() {
    PromptUI* dialog = Screen::createWithLayout();
    if (dialog) dialog->setName(className<PromptUI>);
    return dialog;
}

// Without captions the layout's own stay.
PromptUI* PromptUI::ask(const Texts& texts, Fn<> ok, Fn<> cancel) {
    auto* dialog = newWidget<PromptUI>();
    dialog->setContent(texts.content);
    if (!texts.ok.empty()) dialog->setOkText(texts.ok);
    if (!texts.cancel.empty()) dialog->setCancelText(texts.cancel);
    dialog->setOkCallBack(std::move(ok));
    dialog->setCancelCallBack(std::move(cancel));
    return dialog;
}

PromptUI* PromptUI::ask(const Texts& texts, Str okEvent, Str cancelEvent) {
    PromptUI* dialog = ask(texts, Fn<>{}, Fn<>{});
    dialog->setOkEvent(okEvent);
    dialog->setCancelEvent(cancelEvent);
    return dialog;
}

// From half its size; a dialog twice as large takes twice as long.
void PromptUI::popIn(Vec2 middle, float size) {
    setAnchorPoint({0.5f, 0.5f});
    setPosition(middle);
    setScale(size / 2);
    runAction(backOut(scaleTo(0.1f * size, size)));
}

void PromptUI::popInWindow(float size) {
    const Size window = Director::get().getWindowSize();
    const auto largest = static_cast<float>(ratio(window.height, outerPanel->getContentSize().height));
    popIn(middleOf(window), largest > 0 ? std::min(size, largest) : size);
}

// --- The dialog ---

void PromptUI::initFields() {
    okButton->setLocalZOrder(10);
    cancelButton->setLocalZOrder(10);

    const Size panel = contentPanel->getContentSize();
    contentLabel = Text::create("", ResourceName::fontWQYWMH, 20);
    contentLabel->setBreakAnywhere(true);
    contentLabel->setTextColor(textColour);
    contentView = make<ScrollView>();
    contentView->setBounce(false);
    contentView->setPosition(20, textMargin);
    contentView->setContentSize({panel.width - 30, panel.height - 2 * textMargin});
    contentView->addChild(contentLabel);
    contentPanel->addChild(contentView);

    tap(okButton, [this] { answer(okCallback, okEvent); });
    tap(cancelButton, [this] { answer(cancelCallback, cancelEvent); });
    setResourcebarShowType(ResourcebarBelow);
}

void PromptUI::setContent(Str text) {
    contentLabel->setString(text);
    contentLabel->setMaxWidth(contentView->getContentSize().width);
    const float missing = contentLabel->getContentSize().height + lowLetters - contentView->getContentSize().height;
    const float room = tallest - outerPanel->getContentSize().height;
    if (missing > 0) growBy(std::min(missing, room));
    UITools::fitScrollingText(contentView, contentLabel);
    if (missing > room) addScrollBar();

    // The lines begin at the left, but as a whole they stand in the middle.
    const float textMiddle = contentView->getX() + contentLabel->getContentSize().width / 2;
    contentPanel->setX(outerPanel->getX() + contentPanel->getContentSize().width / 2 - textMiddle);
}

void PromptUI::growBy(float height) {
    for (Node* part : std::initializer_list<Node*>{outerPanel, contentPanel, contentView}) {
        part->setContentSize({part->getContentSize().width, part->getContentSize().height + height});
    }
    setY(getY() - height / 2);
}

void PromptUI::addScrollBar() {
    using namespace ResourceName;
    if (scrollBar) return;
    scrollBar = ScrollBar::create(pictureScrollBarBg2, pictureScrollBar2, contentView, ScrollBar::vertical);
    scrollBar->setPosition(contentPanel->getContentSize().width + 4, contentPanel->getContentSize().height / 2);
    contentPanel->addChild(scrollBar);
}

void PromptUI::answer(Fn<>& callback, Str event) {
    if (std::exchange(answered, true)) return;
    const Ref<PromptUI> kept = this;
    close();
    if (callback) callback();
    if (!event.empty()) Events::get().dispatch(event);
    showFunctionButtonsOfEmptyStack();
}

void PromptUI::guideOkButtonClick(GuideEvent*) {
    okButton->setScale(1);
    answer(okCallback, okEvent);
}

void PromptUI::leaveCancelToFingers() { KeyMark::put(*cancelButton, {}); }

void PromptUI::onEnter() {
    KLWidget::onEnter();
    if (!okCallback && okEvent.empty()) KeyMark::put(*cancelButton, {keyBack});  // it only tells something
    showFunctionButtonsOfEmptyStack();
}

// Another screen over an open question takes it back.
void PromptUI::onLoseFocus() { hideOther(this); }
