#include "Classes/UI/Dialog/NoticeUI.h"

#include <algorithm>

#include "Classes/UI/Widget/ScrollBar.h"

namespace {

constexpr float seconds = 0.2f;
constexpr float textSize = 25;
constexpr Color3 noticeColour{63, 63, 63};

}  // namespace

void NoticeUI::show(Notices notices) {
    Scene* scene = Director::get().getRunningScene();
    if (notices.empty() || !scene) return;
    setTextArr(std::move(notices));
    auto* board = newWidget<NoticeUI>();
    const Size visible = Director::get().getVisibleSize();
    board->setPosition(visible.width / 2, visible.height / 2);
    scene->addChild(board);
    board->fadeShow();
}

void NoticeUI::setTextArr(Notices notices) {
    noticeTextArr = std::move(notices);
    index = 0;
}

void NoticeUI::initFields() {
    text = RichTextUI::create({scroll->getContentSize().width, 0}, false);
    text->setAnchorPoint({0, 0});
    scroll->addChild(text);
    ScrollBar::addWithin(sheet, scroll);
    tap(next, 0.95f, [this] { fadeShow(); });
}

void NoticeUI::fadeShow() {
    next->setTouchEnabled(false);  // while the board moves: a double tap skips no notice
    if (index >= noticeTextArr.size()) {
        noticeTextArr.clear();
        runAction(sequence(backIn(scaleTo(seconds, 0.5f)), removeSelf()));
        return;
    }
    const auto [heading, content] = noticeTextArr[index++];
    setScale(1);
    runAction(sequence(backOut(scaleTo(seconds, 2)), call([this] { next->setTouchEnabled(true); })));
    setData(heading, content);
}

void NoticeUI::setData(Str heading, Str content) {
    title->setString(heading);
    text->setContentData(content, noticeColour, textSize);
    const Size view = scroll->getContentSize();
    const float height = text->getContentSize().height;
    scroll->setInnerContainerSize({view.width, std::max(view.height, height)});
    text->setPosition(0, std::max(0.0f, view.height - height));
}
