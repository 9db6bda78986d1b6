#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Errand/PartnerTaskInfoUI.h"
#include "Classes/UI/MainScene/Errand/PartnerTaskMainUI.h"
#include "Classes/UI/MainScene/Errand/PartnerTaskRewardUI.h"
#include "Classes/UI/MainScene/Errand/events.h"
#include "Classes/UI/MainScene/MainScene.h"
#include "Classes/UI/MainScene/Router.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/errands/GamePartnerTask.h"
#include "account/errands/events.h"
#include "account/names.h"
#include "world/partner/GamePartner.h"

namespace {

void showErrandReward(qd::GamePartnerTask& task) {
    const qd::RewardData& reward = task.rewardData;
    TaskGetRewardData list{.title = getUIString("STR_PARTNERTASK_TXT10")};
    for (const uint32_t tmplId : task.getTaskData().taskPartnerList)
        if (auto* partner = account().findGamePartner(tmplId); partner && reward.exp != 0)
            list.partnerExp.emplace_back(partner, reward.exp);
    for (const qd::BuyRewardItemInfo& entry : reward.rewardItems)
        if (entry.item.stack != 0) list.items.emplace_back(entry.item.itemId, entry.item.stack);
    for (const auto& [tmplId, amount] : reward.finances)
        if (amount != 0) list.money.emplace_back(tmplId, amount);
    std::ranges::sort(list.money);

    if (!list.partnerExp.empty() || !list.items.empty() || !list.money.empty()) {
        auto* popup = newWidget<PartnerTaskGetRewardUI>();
        popup->initWithTaskData(list);
        popup->easeShow();
    }
    MainScene::dealOtherRewardData(&reward);
}

}  // namespace

void registerErrandScreens() {
    registerScreen<PartnerTaskGetRewardUI>("PartnerTaskGetRewardUI", "csd/partnerTask/getReward.csb");
    registerScreen<PartnerTaskInfoUI>("PartnerTaskInfoUI", "csd/partnerTask/taskDetail.csb");
    registerScreen<PartnerTaskItem>("PartnerTaskItem", "csd/partnerTask/taskItem.csb");
    registerScreen<PartnerTaskMainUI>("PartnerTaskMainUI", "csd/partnerTask/partnerTaskMain.csb");
    registerScreen<PartnerTaskPartnerItem>("PartnerTaskPartnerItem", "csd/partnerTask/partnerDetail.csb");
    registerScreen<PartnerTaskPossibleRewardUI>("PartnerTaskPossibleRewardUI", "csd/partnerTask/possibleReward.csb");
    registerScreen<PartnerTaskRewardUI>("PartnerTaskRewardUI", "csd/partnerTask/openChest.csb");
}

void routeErrand(Router on) {
    on(MsgName::enterPartnerTaskMainUI).needs(qd::FunctionName::partnerTask).run([] {
        net().getPartnerTaskList(true);
    });
    on(qd::ev::PartnerTaskListUpdate).open("PartnerTaskMainUI");
    on(qd::ev::PartnerTaskRewarded).run(showErrandReward);
}
