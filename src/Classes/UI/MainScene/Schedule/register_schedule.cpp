#include "Classes/UI/MainScene/Router.h"
#include "Classes/UI/MainScene/Schedule/ActivityInfoUI.h"
#include "Classes/UI/MainScene/Schedule/ExchangeItemsUI.h"
#include "Classes/UI/MainScene/Schedule/LimitActivityUI.h"
#include "Classes/UI/MainScene/Schedule/NormalActivityUI.h"
#include "Classes/UI/MainScene/Schedule/ScoreActivityRankUI.h"
#include "Classes/UI/MainScene/Schedule/ScoreActivityUI.h"
#include "Classes/UI/MainScene/Schedule/events.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/schedules/AccountSchedules.h"
#include "account/schedules/events.h"
#include "proto/schedule_messages.h"

namespace {

using qd::LimitActivityScheduleStatus;

const LimitActivityScheduleStatus* scheduleOf(uint32_t id) { return account().schedules().getScheduleStatusById(id); }

void openSchedules(int kind) {
    openScreen<LimitActivityUI>([kind](LimitActivityUI& screen) {
        screen.setLimitActivityType(kind);
        screen.show();
    });
}

// The pages stand within the list's screen, and stay there until they are needed again.
template <class Page>
void embed(const LimitActivityShowInfo& wanted, int tag, void (*fill)(Page&, const LimitActivityScheduleStatus&)) {
    const auto show = [wanted, fill](Page& page) {
        const auto* schedule = scheduleOf(wanted.scheduleId);
        if (!schedule) return;
        fill(page, *schedule);
        page.setVisible(true);
    };
    const auto standing = [wanted, tag] {
        return wanted.container ? dynamic_cast<Page*>(wanted.container->getChildByTag(tag)) : nullptr;
    };
    if (Page* page = standing()) return show(*page);
    const auto place = [wanted, tag, standing, show](Page& made) {
        if (!wanted.container) return;
        if (Page* page = standing()) return show(*page);
        made.setPosition(0, 0);
        made.setScale(1);
        made.setTag(tag);
        wanted.container->addChild(&made);
        show(made);
    };
    openScreen<Page>(place, false);
}

void fillScorePage(ScoreActivityUI& page, const LimitActivityScheduleStatus& schedule) {
    page.setLimitActivityScheduleStatus(&schedule);
}

void fillTextPage(NormalActivityUI& page, const LimitActivityScheduleStatus& schedule) {
    const auto* activity = schedule.getActTmpl();
    const auto* dates = schedule.getLimitActivityScheduleTmpl();
    if (!activity) return;
    page.setTitle(activity->name);
    if (dates) page.setTime(dates->startTime, dates->endTime);
    page.setDesc(activity->description);
}

void askForRanking(uint32_t scheduleId) {
    const auto* schedule = scheduleOf(scheduleId);
    const auto* activity = schedule ? schedule->getActTmpl() : nullptr;
    if (!activity) return;
    if (activity->isRank)
        net().getLimitActivityRank(scheduleId);
    else if (activity->allServer)
        net().getCrossServersRank(scheduleId);
}

bool fillRanking(ScoreActivityRankUI& screen, const qd::ScheduleRanking& ranking) {
    const auto* schedule = scheduleOf(ranking.scheduleId);
    if (!schedule) return false;
    screen.setLimitActivityScheduleStatus(schedule);
    screen.setRankData(ranking.myRank, ranking.myScore, ranking.updateTime, ranking.rankList, ranking.canReceived);
    return true;
}

}  // namespace

void registerScheduleScreens() {
    registerScreen<ActivityInfoUI>("ActivityInfoUI", "csd/limitActivity/ActivityInfo.csb");
    registerScreen<ExchangeItemsUI>("ExchangeItemsUI", "csd/limitActivity/ExchangeItems.csb");
    registerScreen<LimitActivityItemUI>("LimitActivityItemUI", "csd/limitActivity/ActivityPanel.csb");
    registerScreen<LimitActivityUI>("LimitActivityUI", "csd/limitActivity/Activity.csb");
    registerScreen<NormalActivityUI>("NormalActivityUI", "csd/limitActivity/NomalActivity.csb");
    registerScreen<ScoreActivityRankItemUI>("ScoreActivityRankItemUI", "csd/limitActivity/RankItem.csb");
    registerScreen<ScoreActivityRankRewardUI>("ScoreActivityRankRewardUI", "csd/limitActivity/RankReward.csb");
    registerScreen<ScoreActivityRankUI>("ScoreActivityRankUI", "csd/limitActivity/RankUI.csb");
    registerScreen<ScoreActivityRewardUI>("ScoreActivityRewardUI", "csd/limitActivity/ScoreActivityReward.csb");
    registerScreen<ScoreActivityUI>("ScoreActivityUI", "csd/limitActivity/ScoreActivity.csb");
}

void routeSchedule(Router on) {
    on(ev::enterOpenServerUI).run([] { openSchedules(LimitActivityScheduleStatus::openServer); });
    on(ev::enterLimitActivityUI).run([] { openSchedules(LimitActivityScheduleStatus::dated); });
    on(ev::EnterScoreLimitActivity).run([](LimitActivityShowInfo& wanted) { embed(wanted, 1001, fillScorePage); });
    on(ev::EnterLimitActivityDoubleReward).run([](LimitActivityShowInfo& wanted) {
        embed(wanted, 1002, fillTextPage);
    });
    on(MsgName::enterExchangeItemsUI).open<ExchangeItemsUI>(&ExchangeItemsUI::setSchedule);
    on(MsgName::enterScoreActivityRankUI).run([](uint32_t& scheduleId) { askForRanking(scheduleId); });
    on(qd::ev::GetLimitActivityGetRankFinished).open<ScoreActivityRankUI>(fillRanking);
    on(qd::ev::GetCrossServersRankFinished).open<ScoreActivityRankUI>(fillRanking);
}
