#include "hud/Pause/StagePauseUI.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/Utils/OptionManager.h"
#include "account/GameAccount.h"
#include "account/names.h"
#include "net/events.h"
#include "world/GameWorld.h"
#include "world/instance/InstanceCondition.h"

using hud::isInAdventure, hud::isInRaid, hud::isInTower;

namespace {

qd::GameStage* pausedStage() {
    const qd::GameAccount* account = qd::getCurrentGameAccount();
    const qd::GameInstance* instance = hud::instance();
    if (!account || !instance || !instance->getStageTemplate()) return nullptr;
    return account->getGameStageByTmplId(instance->getStageTemplate()->tmplId);
}

// Until it is won, this run is still among the battles left today.
bool canPlayAgain() {
    qd::GameStage* stage = pausedStage();
    if (!stage || stage->actId != 0 || isInAdventure() || isInTower() || isInRaid()) return false;
    const qd::StageTemplate& rules = *stage->getTemplate();
    if (rules.count != -1 && stage->getCurCanBattleCount() <= !hud::instance()->isOver()) return false;
    return static_cast<unsigned>(rules.consumeResourceType) == qd::getMoneyTmplIdByTypeName(qd::FinanceName::energy);
}

// What it takes from the player to give this battle up; empty: nothing.
std::string costOfLeaving() {
    if (isInRaid()) return getUIString("UI_RAID_GIVE_UP");
    const std::string& entrance = qd::GameWorld::getInstance()->getBattleEntranceData().logicName;
    const bool isLostHere = entrance == "OrdinaryBattleEntranceLogic" || entrance == "ActivityBattleEntranceLogic";
    const qd::GameStage* stage = pausedStage();
    if (!isLostHere || !stage || hud::instance()->isOver()) return "";
    const qd::StageTemplate& rules = *stage->getTemplate();
    const auto money = static_cast<uint8_t>(rules.consumeResourceType);
    const auto owned = static_cast<int>(stage->getAccount()->getFinance(money));
    const int cost = std::min(rules.failConsumeResourceAmount, owned);
    const bool isVigour = money == qd::getMoneyTmplIdByTypeName(qd::FinanceName::vigour);
    return cost == 0
               ? ""
               : format(getUIString("UI_PAUSE_COSTS"), {cost, getUIString(isVigour ? "STR_VIGOUR" : "STR_ENERGY")});
}

// How far it is; empty for what isn't counted.
std::string progressOf(const qd::InstanceCondition& star) {
    const int seconds = star.param("costTime", 0);
    if (seconds > 0)
        return format(getUIString("UI_PAUSE_SECONDS"), {int(star.getOwnerInstance()->getPassTime() / 1000), seconds});
    if (const int hits = star.param("maxDoubleHit", 0))
        return format("%d/%d", {star.getVariable("maxDoubleHitCount").getIntValue(), hits});
    const int wanted = star.param("killCount", star.param("wounds", 0));
    return wanted > 1 ? format("%d/%d", {star.getVariable("count").getIntValue(), wanted}) : "";
}

}  // namespace

void StagePauseUI::initFields() {
    KLWidget::initFields();
    backdrop->setTouchEnabled(true);
    tap(home, [this] { giveUp("UI_PAUSE_LEAVE", [this] { goHome(); }); });
    tap(music, [this] { toggleMusic(); });
    tap(effects, [this] { toggleEffects(); });
    tap(play, [this] { playOn(); });
    tap(again, [this] { replay(); });
}

// Asks first where something is lost by it.
void StagePauseUI::giveUp(const char* answer, Fn<> then) {
    const std::string cost = costOfLeaving();
    if (cost.empty()) return then();
    Director::get().getRunningScene()->addChild(
        PromptUI::createPromptUI(cost, getUIString(answer), getUIString("CANCEL"), whileAlive(std::move(then)), {}));
}

void StagePauseUI::refresh() {
    showSound();
    showConditions();
    again->setVisible(canPlayAgain());
}

void StagePauseUI::showSound() {
    const bool musicOn = OptionManager::isBackgroundMusicEnabled();
    const bool effectsOn = OptionManager::getEffectsVolume() > 0;
    musicText->setString(getUIString(musicOn ? "STR_OPEN_BACKGROUND_MUSIC" : "STR_CLOSE_BACKGROUND_MUSIC"));
    musicOff->setVisible(!musicOn);
    effectsText->setString(getUIString(effectsOn ? "STR_OPEN_EFFECTS_MUSIC" : "STR_CLOSE_EFFECTS_MUSIC"));
    effectsOff->setVisible(!effectsOn);
}

void StagePauseUI::showConditions() {
    conditions[0].star->setOpacity(0);
    conditions[1].hide();
    conditions[2].hide();
    if (isInTower() || isInRaid()) return conditions[0].hide();
    if (!hud::givesStars()) return;  // there is nothing but winning
    for (const auto& star : hud::instance()->getGameInstanceStarEvaluationList()) {
        const int row = star->getStarEvaluationTemplate()->index;
        if (row >= 0 && row < std::ssize(conditions)) conditions[row].show(*star);
    }
}

// The music itself waits until the battle goes on.
void StagePauseUI::toggleMusic() {
    OptionManager::isBackgroundMusicEnabled() ? OptionManager::stopBackgroundMusic(true)
                                              : OptionManager::resumeBackgroundMusic(false);
    showSound();
}

void StagePauseUI::toggleEffects() {
    OptionManager::setEffectsVolume(OptionManager::getEffectsVolume() > 0 ? 0 : 1);
    showSound();
}

void StagePauseUI::goHome() {
    const Ref<Node> kept = this;
    uiManager->hideAll();
    qd::GameWorld::getInstance()->resumeMessage();
    raise(qd::ev::ExitInstance, LeaveRequest{.ended = false, .cancelled = true});
    removeFromParent();
}

void StagePauseUI::playOn() {
    removeFromParent();
    raise(ev::Resume);
}

void StagePauseUI::replay() {
    const qd::GameStage* stage = pausedStage();
    if (!stage) return;
    const qd::StageTemplate& rules = *stage->getTemplate();
    const int needed = rules.failConsumeResourceAmount + rules.consumeResourceAmount;  // this run's end, and the next
    if (std::cmp_less(stage->getAccount()->getEnergy(), needed)) {
        return PromptUI::showWithUI(getUIString("STAGE_TIP_ENERGY_NO_ENOUGH"), getUIString("OK"), getUIString("CANCEL"),
                                    "", "", this);
    }
    giveUp("UI_PAUSE_AGAIN", [this] {
        removeFromParent();
        raise(ev::Replay, LeaveRequest{.ended = false, .cancelled = true});
    });
}

// --- One star ---

StagePauseUI::Condition::Condition(KLWidget* screen, int row)
    : text(screen, format("txtCondition%d", {row})),
      progress(screen, format("progress%d", {row})),
      star(screen, format("xingxing%d", {row})),
      socket(screen, format("xingxingkong%d", {row})),
      possible(screen, format("shadeContidion%d", {row})),
      impossible(screen, format("shadeContidion%d", {row + 3})) {}

void StagePauseUI::Condition::show(const qd::GameInstanceStarEvaluation& condition) const {
    const bool lost = condition.isImpossibleFinish();
    text->setString(condition.getStarEvaluationTemplate()->evaluatName);
    progress->setString(lost || condition.isFinished() ? "" : progressOf(condition));
    text->setTextColor(lost ? Color4{185, 185, 185} : Color4{});
    for (Node* part : std::initializer_list<Node*>{text, progress, star, socket}) part->setVisible(true);
    star->setOpacity(condition.isFinished() ? 255 : 0);  // an empty socket until it is won
    possible->setVisible(!lost);
    impossible->setVisible(lost);
}

void StagePauseUI::Condition::hide() const {
    for (Node* part : std::initializer_list<Node*>{text, progress, star, socket, possible, impossible})
        part->setVisible(false);
}
