#pragma once

#include "Classes/UI/MainScene/Stage/StageNode.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/UI/Tabs.h"
#include "Classes/UI/Widget/NumericLabel.h"

struct GuideEvent;
namespace qd {
class GameStage;
}

// The map of the stages, a page for each chapter, in its normal or its elite form. An arrow points at the next stage to
// win, or at the one that the map was aimed at; a tap on an open stage shows its notice.
class StageChooseUI : public Screen<StageChooseUI>, private TableViewDataSource, private TableViewDelegate {
 public:
    void setChoice(const StageChoice&);  // before show()
    void appointStage(int stageId);      // turns to its chapter and form
    int getCurChapterFinishPer() const;

    // --- The tutorial ---
    Widget* getEliteButton() const { return forms[1]; }
    StageNode* getStageNodeByTmplId(int stageId) const;  // null unless it is on the open page
    void guideStageNode(StageNode*, GuideEvent*);
    void guideEliteButton(GuideEvent*);

    void initFields() override;
    void onEnter() override;
    void onExit() override;
    void onGainFocus() override;
    TouchHandler onLocateTouchCallback(Str name) override;

 private:
    // Turning pages.
    void updateRecentlyStage(int chapter = -1);  // -1: the newest that the player's level allows
    void onScrollPage(int chapter, bool animated);
    void turnToNextChapter();
    void showForm(bool elite);
    void onSwipe(TouchType);
    int chapterAt(float offset) const;  // the nearest
    void refreashData();
    void showArrow(bool);

    // One page.
    Node* pageOf(int chapter) const;  // null while it is out of sight
    void loadOnePage(int chapter, Node* page);
    void refreashOnePage(int chapter, Node* page);
    void wireNode(StageNode*, StageNode::State);
    bool isPointedAt(int stageId, const qd::GameStage* target) const;
    void placeArrowOver(const Node*);
    void keepWordsClearOfArrow(const Node* page) const;
    void onSelectALevel(int stageId);

    int numberOfCellsInTableView(TableView*) override { return pageCount; }
    Size cellSizeForTable(TableView*) override { return pageArea->getContentSize(); }
    TableCell* tableCellAtIndex(TableView*, int index) override;
    void scrollViewDidScroll(ScrollView*) override;

    Child<ImageView> sea{this, "stage_image_bg"};
    Child<Node> pageArea{this, "stage_map"};
    Child<Node> arrow{this, "stage_arraw"};
    Child<Button> leftButton{this, "btnLeft"};
    Child<Button> rightButton{this, "btnRight"};
    Tabs forms{this, {"header/generalBtn", "header/eliteBtn"}};
    Child<Text> chapterTitles[2]{{this, "txtLevel"}, {this, "txtLevel_Copy"}};
    Child<LoadingBar> progressBar{this, "ProgressBar-di/ProgressBar-tiao"};
    Child<Node> progressGlow{this, "ProgressBar-di/ProgressBar-guang"};
    Child<Node> percentPlace{this, "txtPer"};
    NumericLabel* percent = nullptr;
    TableView* pages = nullptr;

    int curChapter = 1;
    int pageCount = 1;
    int maxChapter = 1;  // a swipe goes no further
    bool elite = false;
    int appointedStageId = -1;
    bool appointedElite = false;
    bool hideFunctionButtons = false;
    bool arrowShown = false;
    float arrowX = 0;  // in its page
    bool swiping = false;
    bool staysInChapter = false;  // back from a fight: only the story's next stage can open a new one
};
