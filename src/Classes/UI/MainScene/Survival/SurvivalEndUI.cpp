#include "Classes/UI/MainScene/Survival/SurvivalEndUI.h"

#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/SurvivalChallengeTemplate.h"
#include "Classes/UI/MainScene/Survival/SurvivalChallengeMainUI.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "account/names.h"
#include "account/survival/AccountSurvival.h"
#include "account/survival/events.h"
#include "account/terms/ladder.h"
#include "net/events.h"

namespace {

constexpr float starFade = 0.5f;
constexpr float badgeFade = 0.25f;

qd::GameSurvivalChallenge* standing() { return account().survival().getChallenge(); }

bool isUnchanged(const qd::SurvivalEndData& end) { return end.gradeBefore == end.grade && end.starBefore == end.star; }

std::string starNews(const qd::SurvivalEndData& end, const qd::SurvivalChallengeTemplate& rules) {
    const bool knowsBefore = end.gradeBefore != -1;
    if (end.isWin) {
        if (isUnchanged(end)) return getUIString("UI_PIER_HIGHEST");
        const bool isOnlyOne = end.gradeBefore == end.grade && end.star == end.starBefore + 1;
        return getUIString(isOnlyOne || end.winStreak < rules.continuousWinCount ? "STR_SURVIVAL_WIN_ONE"
                                                                                 : "STR_SURVIVAL_WIN_CONTINUOUS");
    }
    const bool hadNothingToLose = knowsBefore ? isUnchanged(end) : end.grade == 1 && end.star == 0;
    return hadNothingToLose ? "" : getUIString("STR_SURVIVAL_FAIL_ONE");
}

void lightUp(Node* node, float seconds) {
    node->setOpacity(0);
    node->setVisible(true);
    node->runAction(fadeTo(seconds, 255));
}

void goOut(Node* node, float seconds) { node->runAction(fadeTo(seconds, 0)); }

// Steps that are taken one after the other, each after its own wait.
struct Steps {
    void add(float wait, Fn<> act) {
        actions.push_back(delay(wait));
        actions.push_back(call(std::move(act)));
    }
    std::vector<Action> actions;
};

}  // namespace

void SurvivalEndUI::initFields() {
    const float lift = (Director::get().getWindowSize().height * 0.5f - 540) * 0.5f;
    setY(getY() + lift);
    tap(closeButton, [this] { close(); });
    on(qd::ev::SurvivalSettleMentSeeEvent, [this] {
        isArmed = true;
        if (isLive) net().survialBeforeRequest();  // so that the pier shows the new star and purse at once
    });
}

void SurvivalEndUI::onEnter() {
    KLWidget::onEnter();
    if (isInMainScene) uiManager->displayBelowResourcebar();
    runAction(call([] {
        if (standing()) net().survivalEndSee(standing()->matchId);
    }));
}

void SurvivalEndUI::onExit() {
    if (isInMainScene) uiManager->displayUpResourcebar();
    KLWidget::onExit();
}

void SurvivalEndUI::setData(const qd::SurvivalEndData& end, bool shownInMainScene) {
    isLive = end.resultReady;
    isInMainScene = shownInMainScene;
    level->setString(writtenLevel(end.grade));
    won->setVisible(end.isWin);
    lost->setVisible(!end.isWin);
    if (end.type == qd::SurvivalEndData::opponentLeft) headline->setString(getUIString("UI_PIER_RIVAL_LEFT"));
    if (end.isWin) showSkeleton(rays, feastLight, "stand", 0.5f);
    OptionManager::playSound(end.isWin ? "VICTORY" : "FAIL");
    const auto* rules = standing() ? standing()->getTemplate() : nullptr;
    if (!rules) return;
    phase.build(*rules);
    starText->setString(starNews(end, *rules));
    showPhase(end);
    showRewards(end);
}

void SurvivalEndUI::showPhase(const qd::SurvivalEndData& end) {
    if (end.gradeBefore == -1 || isUnchanged(end)) return phase.show(end.grade, end.star);
    actionPhaseLevel(end.grade, end.star, end.gradeBefore, end.starBefore);
}

void SurvivalEndUI::actionPhaseLevel(int newPhase, int newStars, int oldPhase, int oldStars) {
    phase.show(oldPhase, oldStars);
    const std::vector<Node*> before = phase.starsOf(oldPhase);
    const std::vector<Node*> after = phase.starsOf(newPhase);
    newStars = std::min<int>(newStars, after.size());
    const auto changeBadge = [this, newPhase, oldPhase] {
        if (Node* old = phase.badgeOf(oldPhase)) goOut(old, badgeFade);
        if (Node* next = phase.badgeOf(newPhase)) lightUp(next, badgeFade);
        phase.hideStars();
    };
    Steps steps;
    if (newPhase == oldPhase) {
        for (int star = std::min<int>(oldStars, before.size()); star > newStars; --star)
            goOut(before[star - 1], starFade);
        for (int star = oldStars, step = 0; star < newStars; ++star, ++step)
            steps.add(step * 0.5f, [node = before[star]] { lightUp(node, starFade); });
    } else if (oldPhase < newPhase) {
        int lit = 0;
        for (int star = std::max(0, oldStars - 1); star < std::ssize(before); ++star, ++lit)
            steps.add(lit * 0.75f, [node = before[star]] { lightUp(node, starFade); });
        steps.add(lit * 0.5f, changeBadge);
        for (int star = 0; star < newStars; ++star)
            steps.add((lit + star) * 0.5f, [node = after[star]] { lightUp(node, starFade); });
    } else {
        steps.add(0, [changeBadge, after] {
            changeBadge();
            for (Node* star : after) star->setVisible(true);
        });
        for (int star = int(after.size()), step = 0; star > newStars; --star, ++step)
            steps.add(step * 0.5f, [node = after[star - 1]] { goOut(node, starFade); });
    }
    if (!steps.actions.empty()) runAction(sequence(steps.actions));
}

void SurvivalEndUI::showRewards(const qd::SurvivalEndData& end) {
    int64_t score = 0;
    qd::FinanceInfo currency;
    for (const qd::FinanceInfo& won : end.financeList) {
        if (won.moneyTmplId == qd::getMoneyTmplIdByTypeName(qd::FinanceName::survivalScore))
            score = won.value;
        else
            currency = won;
    }
    coin->setVisible(currency.moneyTmplId == qd::getMoneyTmplIdByTypeName(qd::FinanceName::gold));
    diamond->setVisible(currency.moneyTmplId == qd::getMoneyTmplIdByTypeName(qd::FinanceName::superMoney));
    reward->setString(std::to_string(currency.value));
    rewardNode->setVisible(currency.value != 0);
    if (currency.value == 0) pointNode->setPosition(rewardNode->getPosition());
    pointNode->setVisible(score != 0);

    // A result that is told later has been counted already.
    const auto pays = [](int64_t points) {
        return qd::pointsWithinLimit(*standing()->getTemplate(), standing()->dailyScore, int(points));
    };
    points->setString(std::to_string(end.resultReady ? pays(score) : score));
    if (pays(1) > 0) return;
    Text* enough = Text::create(getUIString("STR_SURVIVAL_SCORE_MAX"));
    enough->copyStyle(starText);
    enough->setPosition(pointNode->getPosition());
    addChild(enough);
    pointNode->setVisible(false);
}

void SurvivalEndUI::close() {
    if (!std::exchange(isArmed, false)) return;
    setVisible(false);
    if (!isLive) return removeFromParent();
    runAction(sequence(delay(0.5f), call([this] {
                           uiManager->insertRecoveryNode(className<SurvivalChallengeMainUI>);
                           if (BattleField::running)
                               BattleField::running->standstill().setPauseLevel(Standstill::everythingPaused);
                           raise(qd::ev::ExitInstance);
                       })));
}
