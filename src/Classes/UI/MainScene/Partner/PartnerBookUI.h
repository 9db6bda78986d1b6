#pragma once

#include <vector>

#include "Classes/UI/MainScene/Partner/events.h"
#include "Classes/UI/Tabs.h"

class PartnerCardPanel;

// A row of sentry boxes with all heroes or all partners: those who can be summoned now, those who serve, and behind a
// signpost those who can't yet.
class PartnerBookUI : public Screen<PartnerBookUI>, private TableViewDataSource, private TableViewDelegate {
 public:
    void setBookKind(ev::BookMode);
    void setData(uint8_t filter);  // 0 all, 1 strength, 2 agility, 3 wits

    // --- The tutorial: the card, scrolled into view; null when the book has none ---
    PartnerCardPanel* getAvatarCardPanelByTmplId(int tmplId) { return findCard(ev::BookMode::avatars, tmplId); }
    PartnerCardPanel* getPartnerCardPanelByTmplId(int tmplId) { return findCard(ev::BookMode::partners, tmplId); }

    void initFields() override;
    void refresh() override;  // stays where it was scrolled to
    void onGainFocus() override;

 private:
    struct Entry {
        uint32_t tmplId = 0;
        uint64_t ownedId = 0;   // 0: not in the guard yet
        bool isLocked = false;  // nor can it be summoned
        bool operator==(const Entry&) const = default;
    };

    void listEntries();
    void showEntries();
    PartnerCardPanel* findCard(ev::BookMode, uint32_t tmplId);
    TableCell* makeCell() const;

    int numberOfCellsInTableView(TableView*) override;
    Size tableCellSizeForIndex(TableView*, int index) override;
    TableCell* tableCellAtIndex(TableView*, int index) override;
    void scrollViewDidScroll(ScrollView*) override;

    Child<Node> beam{this, "noAdjust_beam"};
    Child<Text> title{beam, "title"};
    Tabs filters{this,
                 {"noAdjust_menu/btnAll", "noAdjust_menu/btnStr", "noAdjust_menu/btnAgi", "noAdjust_menu/btnInte"}};
    Child<Node> tableBack{this, "tableViewBg"};
    Child<Node> leftArrow{this, "left"};
    Child<Node> rightArrow{this, "right"};
    TableView* table = nullptr;
    Node* barEnds = nullptr;

    ev::BookMode bookKind{};
    std::vector<Entry> entries;
    int firstLocked = 0;  // the signpost's cell
};
