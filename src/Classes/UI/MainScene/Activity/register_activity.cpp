
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Activity/ActivityChooseUI.h"
#include "Classes/UI/MainScene/Activity/ActivityCommonUI.h"
#include "Classes/UI/MainScene/Activity/ActivityCompetitionChooseUI.h"
#include "Classes/UI/MainScene/Activity/ActivityCompetitionUI.h"
#include "Classes/UI/MainScene/Activity/CompetitionChooseUI.h"
#include "Classes/UI/MainScene/Activity/CompetitionRankUI.h"
#include "Classes/UI/MainScene/Activity/DailyChooseUI.h"
#include "Classes/UI/MainScene/Activity/competition_rewards.h"
#include "Classes/UI/MainScene/Activity/count_down.h"
#include "Classes/UI/MainScene/Activity/events.h"
#include "Classes/UI/MainScene/Router.h"
#include "account/activities/GameActivity.h"
#include "account/activities/events.h"
#include "account/names.h"
#include "net/NetHandler.h"

namespace {

void hangPosters(DailyChooseUI& street, const qd::MessageActExtraInfo&) {
    std::vector<uint32_t> ids;
    for (const auto& [id, activity] : *qd::TemplateManager<qd::ActivityTemplate>::getInstance())
        if (activity->isDaily() && activity->weekday == gameWeekday()) ids.push_back(id);
    street.setData(ids);
}

void chooseCompetition(const qd::MessageActCompetition& running) {
    MainSceneUIManager& stack = *MainSceneUIManager::getInstance();
    if (auto* open = dynamic_cast<CompetitionChooseUI*>(stack.findNode(className<CompetitionChooseUI>)))
        return open->setData(running.list);
    if (running.list.empty()) return SystemMessageUI::showText(getUIString("INFO_TIP_COMPETION_EMPTY"));
    if (running.list.size() == 1) {
        const uint32_t only = running.list.front().actId;
        if (qd::getTemplate<qd::ActivityTemplate>(only)) net().getActMyInfo(only);
        return;
    }
    openScreen<CompetitionChooseUI>([zones = running.list](CompetitionChooseUI& list) {
        list.setData(zones);
        list.show();
    });
}

void showCompetition(ActivityCompetitionUI& page, const qd::MessageActMyInfo& standing) {
    page.setData(standing.actId, standing.partnerId);
}

void showBoard(CompetitionRankUI& board, qd::GameActivity& contest) {
    board.setData(contest);
    board.UpdateView();
}

}  // namespace

void registerActivityScreens() {
    registerScreen<ActivityChooseUI>("ActivityChooseUI", "csd/activity/ActivityChoose.csb");
    registerScreen<ActivityCommonUI>("ActivityCommonUI", "csd/activity/NomalStart.csb");
    registerScreen<ActivityCompetitionChooseUI>("ActivityCompetitionChooseUI", "csd/activity/CompetitionStart.csb");
    registerScreen<ActivityCompetitionUI>("ActivityCompetitionUI", "csd/activity/Competition.csb");
    registerScreen<CompetitionAccRewardUI>("CompetitionAccRewardUI", "csd/activity/CompetitionAccReward.csb");
    registerScreen<CompetitionChoosePanelUI>("CompetitionChoosePanelUI", "csd/activity/CompetitionChoosePanel.csb");
    registerScreen<CompetitionChooseUI>("CompetitionChooseUI", "csd/activity/CompetitionChoose.csb");
    registerScreen<CompetitionRankItemUI>("CompetitionRankItemUI", "csd/activity/CompetitionRankItem.csb");
    registerScreen<CompetitionRankRewardUI>("CompetitionRankRewardUI", "csd/activity/CompetitionRankReward.csb");
    registerScreen<CompetitionRankUI>("CompetitionRankUI", "csd/activity/CompetitionRank.csb");
    registerScreen<DailyChooseUI>("DailyChooseUI", "csd/activity/DailyChoose.csb");
    registerScreen<DifficultyButtonUI>("DifficultyButtonUI", "csd/activity/NomalDifficultyButton.csb");
    registerScreen<DifficultyPanelUI>("DifficultyPanelUI", "csd/activity/DifficultyPanel.csb");
    registerScreen<RankRewardPanelUI>("RankRewardPanelUI", "csd/activity/RankRewardPanel.csb");
    registerScreen<RewardPanelUI>("RewardPanelUI", "csd/activity/RewardPanel.csb");
}

void routeActivity(Router on) {
    on(MsgName::enterCommonActivityPage).run([] { net().getActExtraInfo(); });
    on(qd::ev::showActCommonUI).inPlace().open<DailyChooseUI>(hangPosters);
    on(MsgName::enterCompetitionActivityPage).needs(qd::FunctionName::competition).run([] {
        net().getActCompetition();
    });
    on(qd::ev::onShowCompetitionActivityUI).run(chooseCompetition);
    on(qd::ev::showActCompetitionInfo).inPlace().open<ActivityCompetitionUI>(showCompetition);
    on(ev::EventCompetitionRankEntrancePage).open<CompetitionRankUI>(showBoard);
    on(ev::EventCompetitionRankRewardUIPage).open(&CompetitionRankRewardUI::setData);
}
