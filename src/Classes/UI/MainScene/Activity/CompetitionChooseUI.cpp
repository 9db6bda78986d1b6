#include "Classes/UI/MainScene/Activity/CompetitionChooseUI.h"

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Activity/count_down.h"
#include "Classes/UI/MainScene/ResourceBar/ResourceBarUI.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "core/clock.h"

// --- One of them ---

void CompetitionChoosePanelUI::initFields() {
    panel->setTouchEnabled(true);
    panel->setSwallowTouches(false);
    for (Widget* part : std::initializer_list<Widget*>{panel, enterButton}) tap(part, [this] { choose(); });
}

void CompetitionChoosePanelUI::onEnter() {
    KLWidget::onEnter();
    scheduleUpdate();
}

void CompetitionChoosePanelUI::setActZone(const qd::ActZone& shown) {
    zone = shown;
    if (const auto* contest = qd::getTemplate<qd::ActivityTemplate>(zone.actId)) {
        name->setString(contest->name);
        nameShadow->setString(contest->name);
        showPicture(picture, contest->competitionBGImage);
    }
    update(0);
    scheduleUpdate();
}

void CompetitionChoosePanelUI::setOver(bool isOver) {
    wasOver = isOver;
    panel->setTouchEnabled(!isOver);
    enterButton->setEnabled(!isOver);
    setGrey(panel, isOver);
    endsLabel->setVisible(!isOver);
}

void CompetitionChoosePanelUI::update(float) {
    const int64_t left = zone.endTime - qd::serverSeconds();
    const bool isOver = left < 0;
    timeText->setString(isOver ? getUIString("UI_COMPETITION_OVER") : remainingTime(left));
    if (isOver != wasOver) setOver(isOver);
    if (isOver) unscheduleUpdate();
}

void CompetitionChoosePanelUI::choose() const {
    if (qd::getTemplate<qd::ActivityTemplate>(zone.actId)) net().getActMyInfo(zone.actId);
}

void CompetitionChoosePanelUI::guideButton(GuideEvent*) { choose(); }

// --- All ---

void CompetitionChooseUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    panels.fill = &CompetitionChoosePanelUI::setActZone;
}

void CompetitionChooseUI::setData(const std::vector<qd::ActZone>& running) {
    zones = running;
    refresh();
}

void CompetitionChooseUI::refresh() { panels.show(zones); }

CompetitionChoosePanelUI* CompetitionChooseUI::getItemByIndex(int index) const {
    const TableCell* cell = panels.view()->getCell(index);
    return cell ? cell->getChild<CompetitionChoosePanelUI>("row") : nullptr;
}

void CompetitionChooseUI::onExit() {
    ResourceBarUI::showVigourInTown(false);
    KLWidget::onExit();
}

void CompetitionChooseUI::onGainFocus() {
    KLWidget::onGainFocus();
    ResourceBarUI::showVigourInTown(true);
}
