#include "Classes/UI/MainScene/Formation/try_outs.h"
#include "Classes/UI/MainScene/Router.h"
#include "Classes/UI/MainScene/Trial/TrialDifficultUI.h"
#include "Classes/UI/MainScene/Trial/TrialMainUI.h"
#include "Classes/UI/MainScene/Trial/events.h"
#include "account/names.h"
#include "account/trials/events.h"
#include "net/NetHandler.h"

namespace {

void closeTrials() {
    MainSceneUIManager::getInstance()->closeNodeByName("TrialDifficultUI");
    MainSceneUIManager::getInstance()->closeNodeByName("TrialMainUI");
}

}  // namespace

void registerTrialScreens() {
    registerScreen<NotOpenTipsUI>("NotOpenTipsUI", "csd/trial/NotOpenTips.csb");
    registerScreen<StageAvatarProbationChooseUI>("StageAvatarProbationChooseUI",
                                                 "csd/stage/partnerchooseTryAvatar.csb");
    registerScreen<StageAvatarProbationWeaponChooseUI>("StageAvatarProbationWeaponChooseUI",
                                                       "csd/stage/partnerchooseTryWeapon.csb");
    registerScreen<TrialDiffcultyPanel>("TrialDiffcultyPanel", "csd/trial/TrialDiffcultyPanel.csb");
    registerScreen<TrialDifficultUI>("TrialDifficultUI", "csd/trial/TrialDifficultUI.csb");
    registerScreen<TrialMainUI>("TrialMainUI", "csd/trial/TrialMainUI.csb");
    registerScreen<TrialPanel>("TrialPanel", "csd/trial/TrialPanel.csb");
}

void routeTrial(Router on) {
    on(ev::TryoutAvatar).open(&StageAvatarProbationChooseUI::setAvatarTmplId);
    on(ev::TryoutWeapon).open(&StageAvatarProbationWeaponChooseUI::setWeaponTmplId);
    on(ev::EventHomeBaseEntrancePage).needs(qd::FunctionName::elementInstance).run([] { net().getElementInstance(); });
    on(qd::ev::getElement).inPlace().open("TrialMainUI");
    on(ev::hideTrial).run(closeTrials);
}
