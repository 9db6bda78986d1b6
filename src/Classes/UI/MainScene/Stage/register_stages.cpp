#include "Classes/UI/MainScene/Stage/register_stages.h"

#include "Classes/Scene/Battle/BattleScreens.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/MainScene/Formation/StageAvatarChooseUI.h"
#include "Classes/UI/MainScene/Partner/NewPartnerUI.h"
#include "Classes/UI/MainScene/Result/LostUI.h"
#include "Classes/UI/MainScene/Result/StageLvlupUI.h"
#include "Classes/UI/MainScene/Result/WinUI.h"
#include "Classes/UI/MainScene/Result/result_screens.h"
#include "Classes/UI/MainScene/Stage/StageChooseUI.h"
#include "Classes/UI/MainScene/Stage/StageMessageUI.h"
#include "Classes/UI/MainScene/Stage/SweepSuccessUI.h"
#include "Classes/UI/MainScene/Stage/purchases.h"
#include "Classes/UI/MainScene/Weapon/WeaponCardUI.h"
#include "Classes/UI/MainScene/panel_events.h"

namespace {

// There is one map: where it lies open already, it comes to the front.
void openMap(const StageChoice* wanted) {
    const StageChoice choice = wanted ? *wanted : StageChoice{};
    if (auto* open =
            dynamic_cast<StageChooseUI*>(MainSceneUIManager::getInstance()->findNode(className<StageChooseUI>))) {
        open->setChoice(choice);
        MainSceneUIManager::getInstance()->adjustZordershow(open);
        return open->appointStage(choice.stageId);  // as it left its old place, it may have forgotten its aim
    }
    const auto aim = [choice](KLWidget& map) {
        static_cast<StageChooseUI&>(map).setChoice(choice);
        return true;
    };
    routing::open(className<StageChooseUI>, routing::Opening::fresh, aim);
}

}  // namespace

void registerStageScreens() {
    registerScreen<HeadButton>("HeadButton", "csd/editorcommon/HeadButton.csb");
    registerScreen<HeadRowUI>("HeadRowUI", "csd/stage/HeadRow.csb");
    registerScreen<LostUI>("LostUI", "csd/stage/StageFailure.csb");
    registerScreen<NewPartnerUI>("NewPartnerUI", "csd/partner/NewPartner.csb");
    registerScreen<StageAvatarChooseUI>("StageAvatarChooseUI", "csd/stage/partnerchoose.csb");
    registerScreen<StageChooseUI>("StageChooseUI", "csd/stage/StageChoose.csb");
    registerScreen<StageLvlupUI>("StageLvlupUI", "csd/stage/StageLvlup.csb");
    registerScreen<StageMessageUI>("StageMessageUI", "csd/stage/StageMessage.csb");
    registerScreen<SweepRewardUI>("SweepRewardUI", "csd/stage/SweepReward.csb");
    registerScreen<SweepSuccessPanelUI>("SweepSuccessPanelUI", "csd/stage/SweepSuccessPanel.csb");
    registerScreen<SweepSuccessUI>("SweepSuccessUI", "csd/stage/SweepSuccess.csb");
    registerScreen<WeaponCardUI>("WeaponCardUI", "csd/weapon/NewWeapon.csb");
    registerScreen<WinUI>("WinUI", "csd/stage/StageWin.csb");
    BattleScreens::stageResult = showStageResult;
    BattleScreens::lost = showLoss;
}

void routeStages(Router on) {
    on(MsgName::enterChooseLevelPage).run(openMap);
    on(MsgName::showStageAvartarChooseUI).open(&StageAvatarChooseUI::setBattleEntranceData);
    on(ev::enterBuyEnergyPage).run(offerEnergy);
    on(ev::enterBuyVigourPage).run(offerVigour);
    on(ev::enterBuyStageCountPage).run(offerStageCount);
    on(ev::sweepCountNoEnoughEvent).run([] { PromptUI::showMessage(getUIString("STR_STAGE_SWEEP_COUNT_NO_ENOUGH")); });
    on(ev::sweepItemCountNoEnoughEvent).run(offerPatrol);
}
