/*
 * Opens the errand screens on tasks of the sample account. sampleErrand overwrites the task of a
 * chapter with made-up data in the wanted status and answers it, and the screens are given that
 * task or, like the main one, are opened by name after the tasks are set. The changed task stays
 * in the account, so each sample sets the status it needs.
 */
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Errand/PartnerTaskInfoUI.h"
#include "Classes/UI/MainScene/Errand/PartnerTaskMainUI.h"
#include "Classes/UI/MainScene/Errand/PartnerTaskRewardUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/errands/GamePartnerTask.h"
#include "app/workshop/samples/samples.h"
#include "core/clock.h"
#include "world/partner/GamePartner.h"

namespace {

// The chapter must have a task already, since what findErrand answers is used without a check.
const qd::GamePartnerTask* sampleErrand(uint32_t chapterId, qd::ErrandStatus status) {
    // The server's clock is in milliseconds and the times of a task in seconds. The finish lies
    // 5000 of them ahead, or 1 h 23 min 20 s, in any status.
    const auto now = int64_t(qd::GetCurrentServerTime()) / 1000;
    qd::GamePartnerTask* task = findErrand(chapterId);
    task->setTaskData({.baseChestNum = 3,
                       .extraChestNum = 4,
                       .chapterId = chapterId,
                       .quality = 4,
                       .taskNameId = int(chapterId) * 10 + 3,
                       .status = status,
                       .resetTime = now,
                       .finishTime = now + 5000,
                       .period = 8 * 3600,
                       .gold = 2250,
                       .superMoney = 15,
                       .exp = 450,
                       .recommendPartnerList = {1, 2, 3}});
    return task;
}

// Screen and status are template arguments, which makes each pair a function without parameters
// for the list. The task is filled inside the opener, just before the screen takes it.
template <class S, qd::ErrandStatus status>
void showSampleErrand() {
    openScreen<S>([](S& screen) {
        screen.initWithTask(sampleErrand(1, status));
        screen.show();
    });
}

// Two chapters in different statuses, so that the main screen has one of each to show.
void showSampleErrands() {
    sampleErrand(1, qd::errandRunning);
    sampleErrand(2, qd::errandOffered);
    showScreen("PartnerTaskMainUI");
}

void showSampleErrandReward() {
    // This one is made and shown by hand, without openScreen, and gets its data before easeShow
    // brings it in.
    auto* popup = newWidget<PartnerTaskGetRewardUI>();
    popup->initWithTaskData({.title = getUIString("STR_PARTNERTASK_TXT10"),
                             .partnerExp = {{account().findGamePartner(1), 60}},
                             .money = {{1, 300}, {2, 2}},
                             .items = {{2001, 3}, {3001, 1}}});
    popup->easeShow();
}

// Has the signature that place wants for its fill, so it can be passed by name. The account must
// own partner 1.
void fillSampleErrandPartner(PartnerTaskPartnerItem& row) {
    row.initWithGamePartner(account().findGamePartner(1));
    row.updateTaskStatus(true);
}

}  // namespace

Samples errandSamples() {
    return {
        {"PartnerTaskGetRewardUI", showSampleErrandReward},
        {"PartnerTaskInfoUI", showSampleErrand<PartnerTaskInfoUI, qd::errandOffered>},
        {"PartnerTaskItem",
         [] { place<PartnerTaskItem>([](auto& row) { row.initWithTask(sampleErrand(1, qd::errandFinished)); }); }},
        {"PartnerTaskMainUI", showSampleErrands},
        {"PartnerTaskPartnerItem", [] { place<PartnerTaskPartnerItem>(fillSampleErrandPartner); }},
        {"PartnerTaskPossibleRewardUI", showSampleErrand<PartnerTaskPossibleRewardUI, qd::errandOffered>},
        {"PartnerTaskRewardUI", showSampleErrand<PartnerTaskRewardUI, qd::errandFinished>},
    };
}
