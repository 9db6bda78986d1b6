#include "Classes/UI/MainScene/Stage/StageChooseUI.h"

#include <algorithm>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/MainScene/Stage/StageMessageUI.h"
#include "Classes/UI/MainScene/main_scene_events.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "account/GameAccount.h"
#include "account/names.h"
#include "engine/widgets/key_mark.h"
#include "guide/GuideEvent.h"
#include "guide/pieces/GuidePiece.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr int pageTag = 1000;
constexpr float turnSeconds = 0.15f;
constexpr float tapSlack = 30;  // a finger that moved further was swiping

const std::vector<qd::StageInfo>& stagesOf(int chapterId, bool elite) {
    static const std::vector<qd::StageInfo> none;
    const auto* chapter = qd::getTemplate<qd::StageChapterTemplate>(chapterId);
    return !chapter ? none : elite ? chapter->eliteStageChapter : chapter->stageChapter;
}

bool isWon(int chapterId, bool elite) {
    const auto& stages = stagesOf(chapterId, elite);
    const auto isStageWon = [](const qd::StageInfo& stage) { return account().isStageFinished(stage.stageTmplId); };
    return !stages.empty() && std::ranges::all_of(stages, isStageWon);
}

bool isListed(int stageId, int chapterId, bool elite) {
    return std::ranges::count(stagesOf(chapterId, elite), stageId, &qd::StageInfo::stageTmplId) > 0;
}

// The stage whose win lights something on its chapter's map, where its "starX" and "starY" are; null: none does.
const qd::StageTemplate* beaconOf(int chapterId) {
    for (const qd::StageInfo& entry : stagesOf(chapterId, false))
        if (const auto* stage = qd::getTemplate<qd::StageTemplate>(entry.stageTmplId); stage && stage->starX)
            return stage;
    return nullptr;
}

// What the evenings have changed is told in the evening; what still shows after midnight, then, too.
std::string titleOf(const qd::StageChapterTemplate& chapter, bool elite) {
    const auto id = int(chapter.tmplId);
    const bool isQuiet = isWon(id, true);
    const bool hasNews = isQuiet || ((!elite || beaconOf(id)) && isWon(id, false));
    const std::string news = isQuiet ? "UI_CHAPTER_QUIET" : "UI_CHAPTER_WON_" + std::to_string(id);
    return chapter.name + " " + (hasNews ? getUIString(news) : chapter.desc);
}

// What a stage's note speaks of, unless that is a feature: the badge or plan that its first win brings before all else.
unsigned promisedItem(const qd::StageTemplate& stage) {
    const auto* prize = qd::getTemplate<qd::DropListTempLate>(stage.firstRewardTmplId);
    return prize && !prize->dropItemList.empty() ? prize->dropItemList.front().itemTmplId : 0;
}

// What a stage's note promises is read there until it has come.
bool hasNewsFor(const qd::GameAccount& reader, const qd::StageTemplate& stage) {
    for (const auto& [id, feature] : *qd::TemplateManager<qd::FunctionOpenTemplate>::getInstance())
        if (std::cmp_equal(feature->promisedAtStageId, stage.tmplId))
            return !reader.isOpenByFunctionName(feature->typeName);
    if (reader.isStageFinished(stage.tmplId)) return false;
    const unsigned item = promisedItem(stage);
    const auto isHere = [item](const auto& fighter) { return fighter->getTemplate()->starItemId == item; };
    const auto isBuilt = [item](const auto& weapon) {
        return std::cmp_equal(weapon->getTemplate()->upstarConsumeItemId, item);
    };
    return item == 0 || (std::ranges::none_of(reader.getGamePartnerList(), isHere) &&
                         std::ranges::none_of(reader.getGameAvatarList(), isHere) &&
                         std::ranges::none_of(reader.getGameWeaponList(), isBuilt));
}

// Null for an elite stage without one.
const qd::StageTemplate* normalStageOf(int chapterId, size_t eliteIndex) {
    const auto& ids = qd::getTemplate<qd::StageChapterTemplate>(chapterId)->generalStageTmplIds;
    return eliteIndex < ids.size() ? qd::getTemplate<qd::StageTemplate>(ids[eliteIndex]) : nullptr;
}

StageNode::State stateOf(const qd::StageTemplate& stage, const qd::StageTemplate* normalStage) {
    const qd::GameStage* record = account().getGameStageByTmplId(stage.tmplId);
    const bool isLamp = stage.isLamp();
    if (normalStage && !account().isStageFinished(normalStage->tmplId)) return StageNode::normalStageFirst;
    if (account().getLevel() < stage.minLevel) return StageNode::levelTooLow;
    if (!record) return isLamp ? StageNode::lampUnreached : StageNode::unreached;
    return isLamp && record->isFinished() ? StageNode::lampWon : StageNode::open;
}

std::string whyClosed(const qd::StageTemplate& stage, StageNode::State state) {
    const bool isReached = account().getGameStageByTmplId(stage.tmplId) != nullptr;
    if (state == StageNode::levelTooLow && isReached)
        return format(getUIString("UI_STAGE_FROM_LEVEL"), {int{stage.minLevel}});
    if (state == StageNode::normalStageFirst) return getUIString("STR_STAGE_LOCK_GENER_NO_OPEN");
    return getUIString(state == StageNode::lampWon ? "UI_STAGE_LAMP_WON" : "UI_STAGE_UNREACHED");
}

// A stage that could be won there now, and never was. Before the chapter is won, only one that the player has outgrown.
bool waitsAfterMidnight(int chapterId) {
    const bool isChapterWon = isWon(chapterId, false);
    const auto& stages = stagesOf(chapterId, true);
    for (size_t i = 0; i < stages.size(); ++i) {
        const auto* stage = qd::getTemplate<qd::StageTemplate>(stages[i].stageTmplId);
        const bool canBeWon = stage && stateOf(*stage, normalStageOf(chapterId, i)) == StageNode::open;
        const bool isDue = canBeWon && (isChapterWon || account().getLevel() >= stage->stageLevel);
        if (isDue && !account().isStageFinished(stage->tmplId)) return true;
    }
    return false;
}

// The map stays aimed at a stage when the one behind it is won already, or out of reach.
bool keepsAim(const qd::StageTemplate& aim) {
    const qd::GameStage* next = account().getGameStageByTmplId(aim.lockStageId);
    return next && (next->isFinished() || account().getLevel() < next->getTemplate()->minLevel);
}

}  // namespace

void StageChooseUI::initFields() {
    pages = TableView::create(this, pageArea->getContentSize());
    pages->setDirection(Way::horizontal);
    pages->setTopDown(true);
    pages->setBounce(false);
    pages->setDelegate(this);
    pages->setTouchListener([this](Widget*, TouchType type) { onSwipe(type); });
    pageArea->addChild(pages);

    percent = addNumber(percentPlace, digits::stageProgressChars);

    forms.tapped = [this](int form) { showForm(form == 1); };
    setResourcebarShowType(ResourcebarAbove);
    on(ev::AppointStageId, [this](int stageId) { appointStage(stageId); });
}

Widget::TouchHandler StageChooseUI::onLocateTouchCallback(Str name) {
    if (name == "onTouchBtnLeft") return tapHandler([this] { onScrollPage(std::max(1, curChapter - 1), true); });
    if (name == "onTouchBtnRight") return tapHandler([this] { turnToNextChapter(); });
    return {};
}

void StageChooseUI::setChoice(const StageChoice& choice) {
    appointedStageId = choice.stageId;
    hideFunctionButtons = choice.hideFunctionButtons;
}

void StageChooseUI::onEnter() {
    KLWidget::onEnter();
    appointedStageId < 0 ? updateRecentlyStage(staysInChapter ? curChapter : -1) : appointStage(appointedStageId);
}

void StageChooseUI::onGainFocus() {
    KLWidget::onGainFocus();
    refreashData();  // what lay over it may have brought a level
    if (hideFunctionButtons) raise(ev::hideFunctionButtonWithAction);
    std::string name = getName();
    raise(ev::widgetGainFocus, &name);
}

void StageChooseUI::onExit() {
    KLWidget::onExit();
    const auto* aim = qd::getTemplate<qd::StageTemplate>(appointedStageId);
    if (aim && !keepsAim(*aim)) appointedStageId = -1;
}

// --- Turning pages ---

void StageChooseUI::appointStage(int stageId) {
    appointedStageId = stageId;
    if (const qd::GameStage* stage = account().getGameStageByTmplId(stageId)) {
        curChapter = stage->getTemplate()->tmpChapterTmplId;
    }
    if (isListed(stageId, curChapter, true)) elite = true;
    if (isListed(stageId, curChapter, false)) elite = false;
    appointedElite = elite;
    updateRecentlyStage(curChapter);
}

void StageChooseUI::updateRecentlyStage(int chapter) {
    const qd::GameStage* newest = account().getRecentlyUnlockGameStage(elite);
    pageCount = newest ? newest->getTemplate()->tmpChapterTmplId : curChapter;
    maxChapter = account().getRecentlyUnlockSelectChapterId(elite, account().getLevel());
    pages->reloadData();
    onScrollPage(chapter == -1 ? maxChapter : chapter, false);
}

void StageChooseUI::onScrollPage(int chapter, bool animated) {
    curChapter = chapter;
    const Vec2 offset{-(chapter - 1) * pageArea->getContentSize().width, 0};
    showArrow(false);
    pages->setContentOffset(offset, animated);
    refreashData();
    const auto arrive = [this, offset] {
        pages->setContentOffset(offset);
        showArrow(arrowShown);
    };
    arrow->runAction(sequence(delay(turnSeconds), call(arrive)));

    MapPage page{elite, chapter};
    raise(ev::StageChooseUIScrollToPage, &page);
}

// Where the guide leads by the hand, nothing else answers, and nothing else is pointed at.
void StageChooseUI::showArrow(bool shown) {
    arrow->stopAllActions();
    arrow->setVisible(shown);
    const auto giveWay = [this] { arrow->setVisible(!GuidePiece::isLeadingByHand()); };
    if (shown) arrow->runAction(repeatForever(sequence(call(giveWay), moveBy(0.5f, {0, 20}), moveBy(0.5f, {0, -20}))));
}

void StageChooseUI::turnToNextChapter() {
    const auto& next = stagesOf(curChapter + 1, false);
    const auto* first = next.empty() ? nullptr : qd::getTemplate<qd::StageTemplate>(next[0].stageTmplId);
    if (first && first->minLevel > account().getLevel()) {
        const std::string& hint = getUIString("STR_STAGE_NEXT_CHAPTER_LEVEL_LIMIT");
        return SystemMessageUI::showText(format(hint, {int{first->minLevel}}));
    }
    onScrollPage(std::min(pageCount, curChapter + 1), true);
}

void StageChooseUI::showForm(bool toElite) {
    if (toElite && !account().isOpenByFunctionName(qd::FunctionName::eliteStage)) {
        return FunctionOpenPanelUI::showFuntionOpenTips(qd::FunctionName::eliteStage);
    }
    if (std::exchange(elite, toElite) != toElite) updateRecentlyStage();
}

// A flick turns to the next chapter, however short it was: it counts eightfold, up to half a page.
void StageChooseUI::onSwipe(TouchType type) {
    swiping = type == TouchType::began || type == TouchType::moved;
    if (swiping) return showArrow(false);
    const float x = pages->getContentOffset().x;
    const float half = pageArea->getContentSize().width / 2;
    const int next = chapterAt(x + std::clamp(8 * (pages->getGoal().x - x), -half, half));
    onScrollPage(std::min(next, std::max(maxChapter, curChapter)), true);
}

int StageChooseUI::chapterAt(float offset) const {
    return 1 + int(std::lround(ratio(-offset, pageArea->getContentSize().width)));
}

// Under a finger, the nearest page is the open one; else the one that has come to stand.
void StageChooseUI::scrollViewDidScroll(ScrollView*) {
    const float width = pageArea->getContentSize().width;
    const float x = pages->getContentOffset().x;
    arrow->setX(arrowX + x + (curChapter - 1) * width);
    const int nearest = chapterAt(x);
    if (!swiping && std::abs(x + (nearest - 1) * width) > 0.5f) return;
    const float furthest = -(std::max(maxChapter, curChapter) - 1) * width;
    if (x < furthest) return pages->setContentOffset({furthest, 0});
    if (std::exchange(curChapter, nearest) != nearest) refreashData();
}

int StageChooseUI::getCurChapterFinishPer() const {
    const auto& stages = stagesOf(curChapter, elite);
    const auto won = std::ranges::count_if(
        stages, [](const qd::StageInfo& stage) { return account().isStageFinished(stage.stageTmplId); });
    return stages.empty() ? 100 : static_cast<int>(100 * won / std::ssize(stages));
}

void StageChooseUI::refreashData() {
    if (Node* page = pageOf(curChapter)) refreashOnePage(curChapter, page);
    leftButton->setVisible(curChapter != 1);
    rightButton->setVisible(curChapter < pageCount);
    const int finished = getCurChapterFinishPer();
    const auto* chapter = qd::getTemplate<qd::StageChapterTemplate>(curChapter);
    for (Text* title : chapterTitles) title->setString(chapter ? titleOf(*chapter, elite) : "");
    progressBar->setPercent(finished);
    progressGlow->setVisible(finished >= 5 && finished <= 95);
    progressGlow->setX(progressBar->getX() + progressBar->getContentSize().width * finished / 100);
    percent->setString(std::to_string(finished) + "%");

    sea->setPicture(elite ? ResourceName::pictureStageEliteBg : ResourceName::pictureStageNormalBg);
    forms.open(elite);
    const bool hasElite = account().isOpenByFunctionName(qd::FunctionName::eliteStage);
    const auto waits = [](const auto& entry) { return waitsAfterMidnight(int(entry.first)); };
    forms.show(1, "lock", !hasElite);
    forms.show(1, "news",
               hasElite && !elite &&
                   std::ranges::any_of(*qd::TemplateManager<qd::StageChapterTemplate>::getInstance(), waits));
}

// --- One page ---

TableCell* StageChooseUI::tableCellAtIndex(TableView*, int index) {
    TableCell* cell = pages->takeFreeCell();
    if (!cell) cell = make<TableCell>();
    cell->removeAllChildren();
    Node* page = make<Node>();
    page->setContentSize(pageArea->getContentSize());
    cell->addChild(page, 0, pageTag);
    loadOnePage(index + 1, page);
    refreashOnePage(index + 1, page);
    return cell;
}

Node* StageChooseUI::pageOf(int chapter) const {
    const TableCell* cell = pages->getCell(chapter - 1);
    return cell ? cell->getChildByTag(pageTag) : nullptr;
}

void StageChooseUI::loadOnePage(int chapterId, Node* page) {
    const auto* chapter = qd::getTemplate<qd::StageChapterTemplate>(chapterId);
    if (!chapter) return logError("the map has no chapter %d", chapterId);
    ImageView* route = SpriteFactory::getInstance()->createImageView(chapter->routeResName);
    route->setPosition(0.5f * page->getContentSize().width, 0.56f * page->getContentSize().height);
    page->addChild(route);
    if (const auto* beacon = beaconOf(chapterId); beacon && account().isStageFinished(beacon->tmplId)) {
        ImageView* light = SpriteFactory::getInstance()->createImageView("ui/chart/lighthouse-light.png");
        light->setPosition(beacon->starX / 2, beacon->starY / 2);
        page->addChild(light);
    }

    for (int number = 0; const qd::StageInfo& entry : stagesOf(chapterId, elite)) {
        ++number;
        const auto* stage = qd::getTemplate<qd::StageTemplate>(entry.stageTmplId);
        if (!stage) continue;
        StageNode* node = StageNode::create();
        node->setName(format(elite ? "elite%d-%d" : "%d-%d", {stage->tmpChapterTmplId, number}));
        node->setAnchorPoint({0.5f, 0.5f});
        node->setPosition(stage->posX / 2, stage->posY / 2);
        node->setSwallowTouches(false);
        page->addChild(node, 0, entry.stageTmplId);
    }
}

void StageChooseUI::refreashOnePage(int chapter, Node* page) {
    const bool aimed = appointedStageId >= 0 && appointedElite == elite;
    const qd::GameStage* target =
        aimed ? account().getGameStageByTmplId(appointedStageId) : account().getRecentlyUnlockGameStage(elite, chapter);
    if (chapter == curChapter) arrowShown = false;

    const auto& stages = stagesOf(chapter, elite);
    for (size_t i = 0; i < stages.size(); ++i) {
        const int stageId = stages[i].stageTmplId;
        auto* node = dynamic_cast<StageNode*>(page->getChildByTag(stageId));
        if (!node) continue;
        const qd::StageTemplate* normalStage = elite ? normalStageOf(chapter, i) : nullptr;
        if (elite && !normalStage) return;

        const qd::StageTemplate& stage = *qd::getTemplate<qd::StageTemplate>(stageId);
        const qd::GameStage* record = account().getGameStageByTmplId(stageId);
        const StageNode::State state = stateOf(stage, normalStage);
        node->refresh(stage, record ? record->star : 0, state, hasNewsFor(account(), stage));
        wireNode(node, state);
        const bool isNext = isPointedAt(stageId, target);
        KeyMark::putEnter(*node, isNext);
        if (chapter == curChapter && isNext) placeArrowOver(node);
    }
    if (chapter == curChapter && arrowShown) keepWordsClearOfArrow(page);
}

void StageChooseUI::wireNode(StageNode* node, StageNode::State state) {
    tap(node, [this, node, state] {
        if ((node->touch.now - node->touch.start).length() > tapSlack) return;
        if (state == StageNode::open) return onSelectALevel(node->getTag());
        SystemMessageUI::showText(whyClosed(*qd::getTemplate<qd::StageTemplate>(node->getTag()), state));
    });
    node->setTouchEnabled(true);
}

bool StageChooseUI::isPointedAt(int stageId, const qd::GameStage* target) const {
    const qd::GameStage* record = account().getGameStageByTmplId(stageId);
    if (record != target) return false;
    if (!record) return stageId == appointedStageId;
    return !record->isFinished() || (stageId == appointedStageId && appointedElite == elite);
}

void StageChooseUI::placeArrowOver(const Node* node) {
    const float top = node->getY() + node->getContentSize().height * (1 - node->getAnchorPoint().y);
    arrowX = node->getX() - 10;
    arrow->setPosition(arrowX, pageArea->getY() + top);
    arrowShown = true;
}

void StageChooseUI::keepWordsClearOfArrow(const Node* page) const {
    constexpr Rect swing{-14, -4, 48, 72};
    const Vec2 at = arrow->getPosition() - Vec2{0, pageArea->getY()};
    for (const auto& child : page->getChildren())
        if (auto* node = dynamic_cast<StageNode*>(&*child))
            node->keepWordsClearOf({at.x + swing.x, at.y + swing.y, swing.width, swing.height});
}

void StageChooseUI::onSelectALevel(int stageId) {
    staysInChapter = elite || account().isStageFinished(stageId);
    if (stageId != appointedStageId) appointedStageId = -1;  // the player has an aim of his own
    openScreen<StageMessageUI>([chapter = curChapter, stageId, elite = elite](StageMessageUI& notice) {
        notice.setChapterAndStage(chapter, stageId, elite);
        notice.show();
    });
}

// --- The tutorial ---

StageNode* StageChooseUI::getStageNodeByTmplId(int stageId) const {
    const Node* page = pageOf(curChapter);
    return page ? dynamic_cast<StageNode*>(page->getChildByTag(stageId)) : nullptr;
}

void StageChooseUI::guideStageNode(StageNode* node, GuideEvent* step) {
    if (node) onSelectALevel(node->getTag());
    step->onComplete();
}

void StageChooseUI::guideEliteButton(GuideEvent* step) {
    showForm(true);
    step->onComplete();
}
