#include "Classes/UI/MainScene/Partner/PartnerBookUI.h"

#include <algorithm>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/MainScene/Partner/PartnerCardPanel.h"
#include "Classes/UI/MainScene/Partner/PartnerManager.h"
#include "Classes/UI/ResourceName.h"
#include "account/events.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace {

const Size bookCell{195, 386};
const Size signpostCell{65, 375};
constexpr int cardTag = 10001;
constexpr int mostCardsWithoutEnds = 6;

uint8_t mainAttributeOfFilter(uint8_t filter) {
    constexpr const char* names[] = {"str", "agi", "inte"};
    return filter == 0 ? 0 : attributeIdOf(names[filter - 1]);
}

}  // namespace

void PartnerBookUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    hangFromTop(beam);
    filters.tapped = [this](int filter) { setData(uint8_t(filter)); };
    table = TableView::create(this, tableBack->getContentSize());
    table->setDirection(Way::horizontal);
    table->setDelegate(this);
    tableBack->addChild(table);
    barEnds = addRailAbove(table);
    refreshOn(qd::ev::partnerChange, qd::ev::avatarChange);
}

void PartnerBookUI::onGainFocus() {
    KLWidget::onGainFocus();
    refresh();
}

void PartnerBookUI::setBookKind(ev::BookMode kind) {
    bookKind = kind;
    title->setString(getUIString(kind == ev::BookMode::avatars ? "UI_HEROES" : "UI_PARTNERS"));
    setData(filters.getOpen());
}

void PartnerBookUI::setData(uint8_t filter) {
    filters.open(filter);
    listEntries();
    showEntries();
}

void PartnerBookUI::showEntries() {
    table->reloadData();
    barEnds->setVisible(entries.size() > mostCardsWithoutEnds);
    scrollViewDidScroll(table);
}

// Whoever has outgrown another takes his place only when the page is opened anew.
void PartnerBookUI::refresh() {
    const Vec2 offset = table->getContentOffset();
    const std::vector<Entry> before = entries;
    listEntries();
    if (std::ranges::is_permutation(entries, before)) entries = before;
    showEntries();
    scrollRowTo(table, offset.x);
}

void PartnerBookUI::listEntries() {
    const PartnerManager& roster = *PartnerManager::getInstance();
    const uint8_t attribute = mainAttributeOfFilter(filters.getOpen());
    const auto list = [this](const auto& owned, const auto& summonable, const auto& locked) {
        for (const auto* row : summonable) entries.push_back({row->tmplId});
        for (const auto* fighter : owned) entries.push_back({fighter->getTmplId(), fighter->getId()});
        firstLocked = int(entries.size());
        for (const auto* row : locked) entries.push_back({row->tmplId, 0, true});
    };
    entries.clear();
    firstLocked = 0;
    if (bookKind == ev::BookMode::avatars) {
        list(roster.getAvatarInstList(attribute), roster.getAvatarBeckonTmplList(attribute),
             roster.getAvatarTmplList(attribute));
    } else if (bookKind == ev::BookMode::partners) {
        std::vector<qd::GamePartner*> owned;
        roster.getInstList(owned, attribute);
        list(owned, roster.getBeckonTmplList(attribute), roster.getTmplList(attribute));
    }
}

// --- The table ---

int PartnerBookUI::numberOfCellsInTableView(TableView*) {
    return int(entries.size()) + (firstLocked < std::ssize(entries) ? 1 : 0);
}

Size PartnerBookUI::tableCellSizeForIndex(TableView*, int index) {
    return index == firstLocked ? signpostCell : bookCell;
}

TableCell* PartnerBookUI::makeCell() const {
    TableCell* cell = make<TableCell>();
    auto* card = newWidget<PartnerCardPanel>();
    card->setPosition(bookCell.width / 2, bookCell.height / 2);
    cell->addChild(card, 0, cardTag);

    ImageView* signpost = ImageView::create(bookKind == ev::BookMode::avatars ? ResourceName::pictureAvatarBeckon
                                                                              : ResourceName::picturePartnerBeckon);
    signpost->setName("ImgNoBeckon");
    signpost->setPosition(signpostCell.width / 2, signpostCell.height / 2);
    cell->addChild(signpost);
    return cell;
}

TableCell* PartnerBookUI::tableCellAtIndex(TableView* view, int index) {
    TableCell* cell = view->takeFreeCell();
    if (!cell) cell = makeCell();
    auto* card = static_cast<PartnerCardPanel*>(cell->getChildByTag(cardTag));
    cell->getChild("ImgNoBeckon")->setVisible(index == firstLocked);
    card->setVisible(index != firstLocked);
    if (index == firstLocked) return cell;

    const Entry& entry = entries[index < firstLocked ? index : index - 1];
    if (entry.ownedId) {
        card->setData(entry.ownedId);
    } else if (bookKind == ev::BookMode::avatars) {
        card->setData(*qd::getTemplate<qd::AvatarTemplate>(entry.tmplId));
    } else {
        card->setData(*qd::getTemplate<qd::PartnerTemplate>(entry.tmplId));
    }
    return cell;
}

void PartnerBookUI::scrollViewDidScroll(ScrollView* view) {
    const float x = view->getContentOffset().x;
    leftArrow->setVisible(x < 0);
    rightArrow->setVisible(x > view->getContentSize().width - view->getInnerContainerSize().width);
}

PartnerCardPanel* PartnerBookUI::findCard(ev::BookMode kind, uint32_t tmplId) {
    const int place = int(std::ranges::find(entries, tmplId, &Entry::tmplId) - entries.begin());
    const int count = int(entries.size());
    if (kind != bookKind || place == count) return nullptr;

    const int fitting = int(table->getViewSize().width / bookCell.width);
    const bool isLocked = place >= firstLocked;
    float x = 0;
    if (place >= fitting) x = (count - place > fitting ? -place : fitting - count) * bookCell.width;
    if (isLocked && place >= fitting) x = (place == fitting ? 0 : x) - signpostCell.width;
    table->setContentOffset({x, 0});

    const TableCell* cell = table->getCell(isLocked ? place + 1 : place);
    return cell ? static_cast<PartnerCardPanel*>(cell->getChildByTag(cardTag)) : nullptr;
}
