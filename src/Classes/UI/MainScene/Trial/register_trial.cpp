#include "Classes/UI/MainScene/Route.h"
#include "Classes/UI/MainScene/Trial/events.h"
#include "account/names.h"
#include "account/trials/events.h"

namespace {

void closeTrials() {
    MainSceneUIManager::getInstance()->hideNodeByName("TrialMainUI");
    MainSceneUIManager::getInstance()->hideNodeByName("TrialDifficultUI");
}

}  // namespace

void registerTrialScreens() {}

void routeTrial(Router on) {
    on(ev::TryoutAvatar).open("StageAvatarProbationChooseUI");
    on(ev::TryoutWeapon).open("StageAvatarProbationWeaponChooseUI");
    on(ev::EventHomeBaseEntrancePage).needs(qd::FunctionName::elementInstance).skipTo(qd::ev::getElement);
    on(qd::ev::getElement).open("TrialMainUI");
    on(ev::hideTrial).run(closeTrials);
}
