/*
 * Builds the folding menu of rankings: a big button for each group, and under the open one a small
 * button for each of its boards. A tap on a big button unfolds its group and picks the first
 * board; picking a board marks its button and sends the request for its ranking. curGroup is -1
 * when all are folded, while shownGroup still names the last open one, so the chosen board can be
 * described either way. Each change of folding lays everything out again.
 */
#include "Classes/UI/MainScene/Ranking/RankNavigationUI.h"

#include <algorithm>

#include "Classes/UI/KLWidget.h"
#include "Classes/UI/MainScene/Ranking/rank_boards.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/Utils/SpriteFactory.h"

using namespace ResourceName;

namespace {

constexpr float bigStep = 65, smallStep = 64;
constexpr Color3 plain{255, 255, 255}, chosen{255, 255, 0};

Button* makeTitledButton(Str title, const char* picture, const char* pressedPicture, Fn<> act) {
    SpriteFactory::getInstance()->addSpriteFrames(picture);
    SpriteFactory::getInstance()->addSpriteFrames(pressedPicture);
    Button* button = Button::create(picture, pressedPicture, pressedPicture);
    button->setTitleText(title);
    button->getTitle()->setFontName("fonts/bold.ttf");
    button->getTitle()->setFontSize(24);
    button->getTitle()->setTextColor(plain);
    button->getTitle()->setBox(button->getContentSize().width - 44);
    button->setTouchListener(KLWidget::tapHandler(std::move(act), 0.95f));
    return button;
}

}  // namespace

// Only the big buttons are made here; a group's small ones wait until it is first unfolded.
RankNavigationUI::RankNavigationUI() {
    for (const auto& [id, boards] : *qd::TemplateManager<qd::RankBoardTemplate>::getInstance()) createBigBtn(*boards);
}

void RankNavigationUI::createBigBtn(const qd::RankBoardTemplate& boards) {
    // The index is taken before push_back, so it equals the group's own position: the first button
    // gets 0. An index also stays right if groups moves its elements while growing.
    Button* button = makeTitledButton(boards.name, pictureBigBtnNormalIcon, pictureBigBtnSelectedIcon,
                                      [this, index = groups.size()] { toggle(index); });
    button->setName("bigBtn");
    button->setTag(int(boards.tmplId));
    addChild(button);
    groups.push_back({&boards, button});
}

// The container's height, 192 for three boards, is what relayout leaves free below the big button.
void RankNavigationUI::createSmallBtn(Group& group) {
    Node* container = group.smallContainer = make<Node>();
    const float height = smallStep * float(group.boards->boardList.size());
    container->setContentSize({100, height});
    addChild(container, -1);

    ImageView* halyard = SpriteFactory::getInstance()->createImageView(pictureRankBtnBgIcon);
    halyard->setNineSlice(true);
    halyard->setInsets({10, 10, 10, 10});
    halyard->setContentSize({180, height + 10});
    halyard->setAnchorPoint({0.5f, 1});
    // The first button's centre is at 0, so the top edge lies at 42, 10 above that button's step.
    // With three boards the picture is 202 high and ends at -160, the lower edge of the last step.
    halyard->setY(smallStep / 2 + 10);
    container->addChild(halyard, -1);

    float y = 0;
    for (const qd::BoardInfo& board : group.boards->boardList) {
        Button* button = makeTitledButton(board.name, pictureSmallBtnNormalIcon, pictureSmallBtnSelectedIcon, {});
        // Set only now, because the handler needs the button that makeTitledButton has returned.
        button->setTouchListener(KLWidget::tapHandler([this, button] { setCurBtn(button); }, 0.95f));
        button->setName("smallBtn");
        // The tag carries the board's code: setData and toggle find the button by it, and
        // setCurBtn requests the ranking with it.
        button->setTag(board.opCode);
        button->setY(y);
        container->addChild(button);
        y -= smallStep;
    }
}

// Until a view is set, relayout places the buttons but can't size or scroll anything.
void RankNavigationUI::setScroll(ScrollView* view) {
    scroll = view;
    view->addChild(this);
    relayout();
}

// With 0 the first group that has boards is opened; a code in no group falls back to the first
// group. If no button has the code, the group's first board is taken.
void RankNavigationUI::setData(int op) {
    if (groups.empty()) return;
    const auto lists = [op](const Group& group) {
        const auto& boards = group.boards->boardList;
        return op == 0 ? !boards.empty() : std::ranges::count(boards, op, &qd::BoardInfo::opCode) > 0;
    };
    const auto found = std::ranges::find_if(groups, lists);
    // Unfolding comes before the search for a button, since it creates the smallContainer used
    // below.
    unfold(found == groups.end() ? 0 : int(found - groups.begin()));
    const Group& group = groups[curGroup];
    if (group.boards->boardList.empty()) return;
    Node* button = group.smallContainer->getChildByTag(op);
    if (!button) button = group.smallContainer->getChildByTag(group.boards->boardList[0].opCode);
    setCurBtn(dynamic_cast<Button*>(button));
}

// Looks in shownGroup because curGroup may be -1. If the chosen board isn't in that group, its
// first board is described; the static empty one keeps the returned reference valid when there are
// no boards.
const qd::BoardInfo& RankNavigationUI::getBoardInfo() const {
    static const qd::BoardInfo none;
    if (groups.empty() || groups[shownGroup].boards->boardList.empty()) return none;
    const auto& boards = groups[shownGroup].boards->boardList;
    const auto found = std::ranges::find(boards, curBoard, &qd::BoardInfo::opCode);
    return found == boards.end() ? boards[0] : *found;
}

// A tap on the open group folds it and leaves the chosen board as it is.
void RankNavigationUI::toggle(size_t index) {
    if (curGroup == int(index)) return unfold(-1);
    unfold(int(index));
    const Group& group = groups[index];
    if (!group.boards->boardList.empty())
        setCurBtn(dynamic_cast<Button*>(group.smallContainer->getChildByTag(group.boards->boardList[0].opCode)));
}

// With -1 no group matches, so every container that exists is hidden and every title turns plain.
void RankNavigationUI::unfold(int index) {
    curGroup = index;
    for (int i = 0; i < int(groups.size()); ++i) {
        Group& group = groups[i];
        if (i == index && !group.smallContainer) createSmallBtn(group);
        if (group.smallContainer) group.smallContainer->setVisible(i == index);
        group.button->getTitle()->setTextColor(i == index ? chosen : plain);
    }
    if (index >= 0) shownGroup = index;
    relayout();
}

// The button already chosen is ignored, so reopening its group doesn't request the same ranking
// again.
void RankNavigationUI::setCurBtn(Button* button) {
    if (!button || button == curSmallBtn) return;
    if (curSmallBtn) curSmallBtn->getTitle()->setTextColor(plain);
    button->getTitle()->setTextColor(chosen);
    curSmallBtn = button;
    getRank(button->getTag());
}

void RankNavigationUI::getRank(int op) {
    // Set before the request, so that getBoardInfo already describes the new board when the answer
    // comes.
    curBoard = op;
    if (const RankBoard* board = findRankBoard(op))
        (net().*board->request)();
    else
        logError("no get rank :%d", op);
}

// Hangs the groups one below the other, and moves the open one into sight.
void RankNavigationUI::relayout() {
    // y runs downwards from 0. If the first group is open with three boards, its container is at
    // -64.5 and the next big button at -257, that is 192 for the boards and 65 for the step.
    float y = 0;
    for (int i = 0; i < int(groups.size()); ++i) {
        groups[i].button->setY(y);
        if (i == curGroup) {
            groups[i].smallContainer->setY(y - (bigStep + smallStep) / 2);
            y -= groups[i].smallContainer->getContentSize().height;
        }
        y -= bigStep;
    }
    if (!scroll) return;
    const Size view = scroll->getContentSize();
    // y is now minus the total height. The inner size is at least the view's, so a short menu
    // still hangs from the top.
    const float inner = std::max(-y, view.height);
    scroll->setInnerContainerSize({view.width, inner});
    setPosition(view.width / 2, inner - bigStep / 2);
    // A button at -130 with an inner height of 600 and a view of 400 gives 130 / 200, or 65
    // percent; the cap holds for buttons near the end. The test of the heights also keeps the
    // divisor above zero.
    if (inner > view.height && curGroup >= 0)
        scroll->scrollToPercent(0, std::min(100.0f, -groups[curGroup].button->getY() / (inner - view.height) * 100),
                                0.1f);
}
