/*
 * Shows the screens of the survival challenge, from the pier and the loading screen to the status
 * in battle and the result. The samples for the pier, the loading screen and the result first call
 * aMate(), which writes a fixed grade, star and team into the account's challenge. The status and
 * the result are added to the root node by hand at double scale, and the status gets its numbers
 * directly through its own calls.
 */
#include "Classes/Template/AccountTemplate.h"
#include "Classes/UI/MainScene/Survival/SurvivalChallengeLoadingUI.h"
#include "Classes/UI/MainScene/Survival/SurvivalChallengeMainUI.h"
#include "Classes/UI/MainScene/Survival/SurvivalEndUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/names.h"
#include "account/survival/AccountSurvival.h"
#include "app/workshop/samples/samples.h"
#include "hud/Survival/SurvivalFightStatusUI.h"

namespace {

// Changes the account's own challenge in place and returns a reference to it. Calling it again
// writes the same values, so samples can follow one another.
qd::GameSurvivalChallenge& aMate() {
    qd::GameSurvivalChallenge& challenge = *account().survival().getChallenge();
    challenge.grade = 3;
    challenge.star = 2;
    challenge.avatarTmplId = 1;
    challenge.partnerTmplIds[0] = 1;
    challenge.partnerTmplIds[1] = 2;
    return challenge;
}

void showPierOfAMate() {
    aMate();
    showFilled<SurvivalChallengeMainUI>([](auto& pier) { pier.setData(qd::GameAccount::getCurSurvivalTmplId()); });
}

void showRivals() {
    aMate();
    showFilled<SurvivalChallengeLoadingUI>([](auto& versus) {
        versus.setData("Dusky Gull", 34, 3, qd::GameAccount::getCurSurvivalTmplId(), 901);
        versus.setImageData(3, 5, 8);
    });
}

// The data comes by value, so the function can complete it without touching the caller's. A win
// brings 3 of the survival score and 36 of the super money, any other end 1 and 2. The money ids
// are looked up by type name instead of being written out here.
void showEnd(qd::SurvivalEndData end) {
    aMate();
    end.resultReady = true;
    end.financeList = {{qd::getMoneyTmplIdByTypeName(qd::FinanceName::survivalScore), end.isWin ? 3 : 1},
                       {qd::getMoneyTmplIdByTypeName(qd::FinanceName::superMoney), end.isWin ? 36 : 2}};
    auto* result = newWidget<SurvivalEndUI>();
    result->setAnchorPoint({0, 0});
    result->setScale(2);
    result->setData(end, false);
    MainSceneUIManager::getInstance()->getRootNode()->addChild(result);
}

void showStatus() {
    auto* status = newWidget<SurvivalFightStatusUI>();
    status->setScale(2);
    MainSceneUIManager::getInstance()->getRootNode()->addChild(status);
    status->chageNum(OPPONENT_HP, 840, false, 1200, false, true);
    status->chageNum(OPPONENT_BASE, 5200, false, 9000, false, true);
    // The monsters pass -1 where the other lines pass 1200, 9000 and 1000, and their last flag is
    // false too.
    status->chageNum(OPPONENT_MONSTERS, 7, false, -1, false, false);
    status->chageNum(OWN_ENERGY, 650, false, 1000, false, true);
    // Raised last, when the status is already in the scene and its numbers are set. An event sent
    // before the widget existed could not reach it.
    raise(ev::SurvivalCanCastSpell, SurvivalCast{true, 1});
}

}  // namespace

// The promoted sample goes from grade 3 with three stars to grade 4 with one. The lost one goes
// from grade 3 to grade 2.
Samples survivalSamples() {
    return {
        {"SurvivalChallengeLoadingUI", showRivals},
        {"SurvivalChallengeMainUI", showPierOfAMate},
        {"SurvivalChallengeMatchUI", [] { showScreen("SurvivalChallengeMatchUI"); }, 7},
        {"SurvivalEndUI", [] { showEnd({.grade = 3, .star = 3, .gradeBefore = 3, .starBefore = 2, .isWin = true}); }},
        {"SurvivalEndUI.left", [] { showEnd({.type = 1, .grade = 3, .star = 3, .gradeBefore = 3, .isWin = true}); }, 4},
        {"SurvivalEndUI.lost", [] { showEnd({.grade = 2, .star = 2, .gradeBefore = 3}); }, 4},
        {"SurvivalEndUI.promoted",
         [] { showEnd({.grade = 4, .star = 1, .gradeBefore = 3, .starBefore = 3, .winStreak = 3, .isWin = true}); }, 6},
        {"SurvivalFightStatusUI", showStatus},
    };
}
