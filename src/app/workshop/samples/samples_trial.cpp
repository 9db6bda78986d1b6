/*
 * Shows the trial screens, the report of a sweep and the choice of a team for a tryout. The main
 * and the difficulty screen read trials that openTwoTrials() feeds to the account as a server
 * reply, so that call comes first. The sweep report gets its reply directly and leaves the account
 * as it is.
 */
#include "Classes/UI/MainScene/Formation/try_outs.h"
#include "Classes/UI/MainScene/Stage/SweepSuccessUI.h"
#include "Classes/UI/MainScene/Trial/TrialDifficultUI.h"
#include "Classes/UI/MainScene/Trial/TrialMainUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/trials/AccountTrials.h"
#include "app/workshop/samples/samples.h"
#include "proto/stage_messages.h"

namespace {

void openTwoTrials() {
    const auto reply = qd::MessageGetElementInstance::create(qd::MessageType::reply);
    reply->elementExercise = {{1, {1, 3}}, {2, {2, 1}}};
    account().trials().handle_getElementInstance(*reply);
}

void showPatrols() {
    const auto reply = qd::MessageSweepStage::create(qd::MessageType::reply);
    reply->rewards = {{6, 240, false, {{2001, 2}, {1011, 1}}}, {6, 260, false, {{2002, 1}}}};
    // The level before the sweep is set to the level the account has now, so the report sees no
    // difference between them.
    reply->accountLevelBefore = account().getLevel();
    showFilled<SweepSuccessUI>([reply](auto& report) { report.setData(*reply); });
}

}  // namespace

Samples trialSamples() {
    return {
        {"TrialMainUI", [] { openTwoTrials(), showScreen("TrialMainUI"); }},
        {"TrialDifficultUI",
         [] {
             openTwoTrials();
             showFilled<TrialDifficultUI>([](auto& trial) { trial.setData(1); });
         }},
        {"NotOpenTipsUI",
         [] {
             // The template is dereferenced at once, so an entry 3 must exist. It is not among the
             // two trials, 1 and 2, that openTwoTrials() opens.
             showFilled<NotOpenTipsUI>(
                 [](auto& tip) { tip.setData(*qd::getTemplate<qd::ElementStageGroupListTemplate>(3)); });
         }},
        {"SweepSuccessUI", showPatrols, 5},
        {"StageAvatarProbationChooseUI",
         [] { showFilled<StageAvatarProbationChooseUI>([](auto& team) { team.setAvatarTmplId(3); }); }},
    };
}
