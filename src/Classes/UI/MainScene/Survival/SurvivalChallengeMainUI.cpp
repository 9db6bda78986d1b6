#include "Classes/UI/MainScene/Survival/SurvivalChallengeMainUI.h"

#include <ctime>

#include "Classes/Scene/LoadingSence.h"
#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/SurvivalChallengeTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/ResourceBar/ResourceBarUI.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/UI/MainScene/Survival/SurvivalChallengeLoadingUI.h"
#include "Classes/UI/MainScene/Tower/ClimbRuleUI.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/names.h"
#include "account/survival/AccountSurvival.h"
#include "account/terms/ladder.h"
#include "core/GameObjectManager.h"
#include "core/clock.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/BattleEntranceData.h"
#include "world/instance/GameInstance.h"

namespace {

// Closed in the first two seconds of a window and in its last one: what is asked for then may arrive outside.
bool isOpenAt(const qd::TimePhase& window, const tm& time) {
    const bool isJustOpening = time.tm_hour == window.startTime && time.tm_min == 0 && time.tm_sec < 2;
    const bool isJustClosing = time.tm_hour == window.endTime - 1 && time.tm_min == 59 && time.tm_sec >= 59;
    return window.startTime <= time.tm_hour && time.tm_hour < window.endTime && !isJustOpening && !isJustClosing;
}

const qd::GoodsTemplate* priceOf(const qd::FightCostMode& mode) {
    return qd::getTemplate<qd::GoodsTemplate>(mode.costGoodsId);
}

}  // namespace

// --- A stake ---

void SurvivalModeComponentUI::mark(bool isChosen, bool isUnable) {
    chosenMark->setVisible(isChosen);
    unableMark->setVisible(isUnable);
}

void SurvivalModeComponentUI::setData(const qd::FightCostMode& mode, int winPoints) {
    const qd::GoodsTemplate* price = priceOf(mode);
    reward->setString(std::to_string(mode.winGetCount));
    points->setString(std::to_string(winPoints));
    cost->setString(std::to_string(price ? price->moneyValue : 0));
    showFinanceImage(mode.financeType, mode.tmplId);
}

void SurvivalModeComponentUI::showFinanceImage(unsigned moneyTmplId, unsigned modeId) {
    const auto* money = qd::getTemplate<qd::MoneyTemplate>(moneyTmplId);
    const auto showIf = [modeId](bool isShown, const Child<Node>(&pictures)[4]) {
        for (Node* picture : pictures) picture->setVisible(isShown);
        if (isShown) pictures[modeId % 2 == 1 ? 3 : 2]->setVisible(false);
    };
    showIf(money && money->typeName == qd::FinanceName::gold, coins);
    showIf(money && money->typeName == qd::FinanceName::superMoney, diamonds);
}

// --- The screen ---

void SurvivalChallengeMainUI::initFields() {
    setResourcebarShowType(ResourcebarAbove);
    for (int i = 0; i < std::ssize(modes); ++i) {
        modes[i]->setCallback([this](Widget* sender, TouchType type) { onTouchButton(sender, type); });
        modes[i]->setButtonTag(i + 1);
    }
    spareName->setVisible(false);
    spareNamePicture->setVisible(false);
    templateId = qd::GameAccount::getCurSurvivalTmplId();
    if (rules()) phase.build(*rules());
    if (const auto* challenge = account().survival().getChallenge()) chosenMode = challenge->costModel;
    freshData(chosenMode);

    tap(startButton, [this] { start(); });
    tap(ruleButton, [this] {
        if (rules()) ClimbRuleUI::open(rules()->desc);
    });
    tap(shopButton, [this] {
        if (rules()) net().getTraderInfo(rules()->shopTmplId);
    });
    on(qd::ev::EnterInstance, [this](qd::Id& instanceId) { enterLoading(instanceId); });
    on(ev::ReChoose, [this] {  // a search that broke off has given the stake back
        onceSeen([] {
            net().survialBeforeRequest();
            net().getVigour();
        });
    });
}

void SurvivalChallengeMainUI::onEnter() {
    KLWidget::onEnter();
    if (isFirstEntry) runAction(call([] { net().survialBeforeRequest(); }));
}

void SurvivalChallengeMainUI::onExit() {
    ResourceBarUI::showVigourInTown(false);
    KLWidget::onExit();
}

void SurvivalChallengeMainUI::onGainFocus() {
    KLWidget::onGainFocus();
    ResourceBarUI::showVigourInTown(true);
}

void SurvivalChallengeMainUI::setData(unsigned tmplId) {
    templateId = tmplId;
    isFirstEntry = false;
    refresh();
}

const qd::SurvivalChallengeTemplate* SurvivalChallengeMainUI::rules() const {
    return qd::getTemplate<qd::SurvivalChallengeTemplate>(templateId);
}

void SurvivalChallengeMainUI::refresh() {
    const auto* challenge = account().survival().getChallenge();
    if (!rules() || !challenge) return;
    vigourPrice->setString(std::to_string(rules()->consumeVigour));
    level->setString(writtenLevel(challenge->grade));
    phase.show(challenge->grade, challenge->star);
    const auto place = std::ranges::find(rules()->phasePlaceVec, challenge->grade, &qd::PhasePlace::level);
    const bool hasPlace = place != rules()->phasePlaceVec.end();
    const int phaseScore = hasPlace ? place->winGetScore : 0;
    const auto pays = [&](int points) { return qd::pointsWithinLimit(*rules(), challenge->dailyScore, points); };
    levelPoints->setString(std::to_string(hasPlace ? pays(phaseScore) : 1));

    const auto& offered = rules()->fightCostModeVec;
    for (int i = 0; i < std::ssize(modes); ++i) {
        modes[i]->setVisible(i < std::ssize(offered));
        if (i < std::ssize(offered)) modes[i]->setData(offered[i], pays(phaseScore + offered[i].winGetScore));
    }
}

void SurvivalChallengeMainUI::freshData(int mode) {
    for (SurvivalModeComponentUI* component : modes) component->normal();
    modes[mode - 1]->choose();
}

void SurvivalChallengeMainUI::onTouchButton(Widget* sender, TouchType type) {
    if (!sender->isVisible() || type == TouchType::moved) return;
    sender->setScale(type == TouchType::began ? 0.9f : 1);
    if (type != TouchType::ended) return;
    chosenMode = sender->getTag();
    freshData(chosenMode);
}

bool SurvivalChallengeMainUI::isEnter() const {
    const auto refuse = [](Str text) {
        SystemMessageUI::showText(text);
        return false;
    };
    if (account().getLevel() < rules()->minLevel)
        return refuse(format(getUIString("ACTIVITY_LEVEL_TIP"), {rules()->minLevel}));

    const time_t now = qd::serverSeconds();
    tm local{};
    const auto isOpen = [&local](const qd::TimePhase& window) { return isOpenAt(window, local); };
    if (localtime_r(&now, &local) && std::ranges::none_of(rules()->timePhaseVec, isOpen))
        return refuse(getUIString("STR_SURVIVAL_TIME_TIP"));

    const qd::GoodsTemplate* price = priceOf(rules()->fightCostModeVec.at(chosenMode - 1));
    if (price && account().getFinance(uint8_t(price->moneyType)) < uint64_t(price->moneyValue)) {
        const bool isGold = unsigned(price->moneyType) == qd::getMoneyTmplIdByTypeName(qd::FinanceName::gold);
        const std::string currency = getUIString(isGold ? "STR_GOLD" : "STR_RECHARGE_CURRENCY_NAME");
        return refuse(format(getUIString("STR_SURVIVAL_FINANCE_NO"), {currency}));
    }
    return true;
}

void SurvivalChallengeMainUI::start() {
    auto* challenge = account().survival().getChallenge();
    if (!rules() || !challenge || !isEnter()) return;
    challenge->costModel = chosenMode;
    raise(MsgName::showStageAvartarChooseUI, qd::BattleEntranceData{.logicName = "SurvivalChallengeBattleEntranceLogic",
                                                                    .formationType = qd::survivalFormation});
}

// The versus screen stays over the loading.
void SurvivalChallengeMainUI::enterLoading(qd::Id instanceId) {
    const auto instance = qd::findObject<qd::GameInstance>(instanceId);
    const Ref<KLWidget> versus = uiManager->findNode(className<SurvivalChallengeLoadingUI>);
    if (!instance || !versus) return;
    uiManager->hideAll();
    LoadingSence* loading = LoadingSence::enterInstance(
        instance->getStageTemplate()->tmplId, instance->getTemplate()->tmplId, instanceId,
        account().getCurrentGameAvatar()->getId(), "SurvivalChallengeBattleEntranceLogic", false);
    versus->removeFromParent();
    loading->addChild(versus, 1);
}
