#include "Classes/UI/MainScene/Errand/PartnerTaskMainUI.h"

#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/TaskTemplate.h"
#include "Classes/UI/MainScene/Errand/PartnerTaskInfoUI.h"
#include "Classes/UI/MainScene/Errand/PartnerTaskRewardUI.h"
#include "Classes/UI/MainScene/Tower/ClimbRuleUI.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/errands/AccountErrands.h"
#include "account/errands/events.h"
#include "engine/widgets/key_mark.h"

void PartnerTaskItem::initFields() {
    tap(startButton, [this] { openErrand(); });
    tap(rewardButton, [this] { openChests(); });
    refreshOn(qd::ev::PartnerTaskUpdated);
}

void PartnerTaskItem::initWithTask(const qd::GamePartnerTask* task) {
    chapterId = task ? task->getTmplId() : 0;
    refresh();
}

void PartnerTaskItem::onExit() {
    timeOver();
    KLWidget::onExit();
}

void PartnerTaskItem::refresh() {
    timeOver();
    const qd::GamePartnerTask* task = findErrand(chapterId);
    const bool isOpen = task && account().isStageFinished(task->getTemplate()->stageId);
    locked->setVisible(!isOpen);
    unlocked->setVisible(isOpen);
    if (!task) return showHints(getUIString("STR_PARTNERTASK_NO_OPEN"), "", "");
    if (!isOpen) {
        const auto* stage = qd::getTemplate<qd::StageTemplate>(task->getTemplate()->stageId);
        return showHints(getUIString("STR_PARTNERTASK_TXT1"), stage ? stage->name : "",
                         getUIString("STR_PARTNERTASK_TXT2"));
    }
    const qd::PartnerTaskData& errand = task->getTaskData();
    title->setString(task->getName());
    showPicture(rank, task->getQualityIcon());
    partnerCount->setString(std::to_string(errand.recommendPartnerList.size()));
    showErrandPay(pay, errand);
    updateTaskStatus(errand);
}

// In one row, in the middle.
void PartnerTaskItem::showHints(Str first, Str second, Str third) {
    constexpr float gap = 6;
    hints[0]->setString(first);
    hints[1]->setString(second);
    hints[2]->setString(third);
    float width = 2 * gap;
    for (const Text* hint : hints) width += hint->getContentSize().width;
    float x = (lockedSheet->getContentSize().width - width) / 2;
    for (Text* hint : hints) {
        hint->setX(x);
        x += hint->getContentSize().width + gap;
    }
}

void PartnerTaskItem::updateTaskStatus(const qd::PartnerTaskData& errand) {
    constexpr const char* captions[] = {"STR_PARTNERTASK_TXT3", "STR_PARTNERTASK_TXT4", "STR_PARTNERTASK_TXT5"};
    if (errand.status < qd::errandOffered || errand.status > qd::errandFinished) return;
    startButton->setVisible(errand.status == qd::errandOffered);
    KeyMark::putEnter(*startButton, account().errands().getPartnerTaskFinishedNum() == 0);  // else that comes first
    busyButton->setVisible(errand.status == qd::errandRunning);
    shade->setVisible(errand.status == qd::errandRunning);
    rewardButton->setVisible(errand.status == qd::errandFinished);
    timeLabel->setString(getUIString(captions[errand.status]));
    timeText->setVisible(errand.status != qd::errandFinished);
    timeText->setString(errand.status == qd::errandOffered ? hoursOfErrand(errand) : errandTimeLeft(0, true));
    if (errand.status == qd::errandRunning) countDown();
}

// At its end the server's word is awaited.
void PartnerTaskItem::countDown() {
    const qd::GamePartnerTask* task = findErrand(chapterId);
    if (!task || task->getSecondsLeft() < 1) return;
    timeText->setString(errandTimeLeft(task->getSecondsLeft(), true));
    timeText->runAction(sequence(delay(1), call([this] { countDown(); })));
}

void PartnerTaskItem::timeOver() { timeText->stopAllActions(); }

void PartnerTaskItem::openErrand() const {
    openScreen<PartnerTaskInfoUI>([id = chapterId](PartnerTaskInfoUI& screen) {
        screen.initWithTask(findErrand(id));
        screen.show();
    });
}

void PartnerTaskItem::openChests() const {
    openScreen<PartnerTaskRewardUI>([id = chapterId](PartnerTaskRewardUI& screen) {
        screen.initWithTask(findErrand(id));
        screen.show();
    });
}

// --- The list ---

void PartnerTaskMainUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    errands.fill = [](PartnerTaskItem& row, uint32_t chapterId) { row.initWithTask(findErrand(chapterId)); };
    tap(rulesButton, [] {
        if (const auto* rules = qd::errandRules()) ClimbRuleUI::open(rules->description);
    });
    refreshOn(qd::ev::PartnerTaskListUpdate);
}

void PartnerTaskMainUI::refresh() {
    std::vector<uint32_t> chapters;
    for (const auto& task : account().errands().getPartnerTasks()) chapters.push_back(task->getTmplId());
    errands.show(std::move(chapters));
}

PartnerTaskItem* PartnerTaskMainUI::getPartnerTaskItem(int index) const {
    const TableCell* cell = errands.view()->getCell(index);
    return cell ? cell->getChild<PartnerTaskItem>("row") : nullptr;
}
