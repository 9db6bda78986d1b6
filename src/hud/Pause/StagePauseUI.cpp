#include "hud/Pause/StagePauseUI.h"

#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/Utils/OptionManager.h"
#include "account/GameAccount.h"
#include "net/events.h"
#include "rules/modes/battle_course.h"
#include "world/GameWorld.h"
#include "world/instance/InstanceCondition.h"
#include "world/strategies.h"

void StagePauseUI::initFields() {
    tap(home, [this] { giveUp("UI_PAUSE_LEAVE", [this] { goHome(); }); });
    tap(music, [this] { toggleMusic(); });
    tap(effects, [this] { toggleEffects(); });
    tap(play, [this] { playOn(); });
    tap(again, [this] { replay(); });
}

// Asks first where something is lost by it.
void StagePauseUI::giveUp(const char* answer, Fn<> then) {
    const qd::GameStage* stage = qd::foughtStage();
    const bool isLost = stage && hud::instance() && !hud::instance()->isOver();
    std::string cost = isLost ? qd::kindOfBattle().costOfLeaving(*stage) : "";
    if (isLost && hud::instance()->getInstanceLogicType() == qd::RUN_GUIDE) cost = getUIString("STR_SKIP_GUIDE");
    if (cost.empty()) return then();
    Director::get().getRunningScene()->addChild(
        PromptUI::createPromptUI(cost, getUIString(answer), getUIString("CANCEL"), whileAlive(std::move(then)), {}));
}

void StagePauseUI::refresh() {
    showSound();
    showConditions();
    qd::GameStage* stage = qd::foughtStage();
    again->setVisible(stage && qd::kindOfBattle().canPlayAgain(*stage, false));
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
    const qd::GameInstance* run = hud::instance();
    if (!run || run->getStageTemplate()->starEvaluations.empty()) {  // there is nothing but winning
        constexpr float withoutStars = 204;
        conditions[0].hide();
        sheet->setContentSize({sheet->getContentSize().width, withoutStars});
        return title->setY(withoutStars);
    }
    for (const auto& star : run->getGameInstanceStarEvaluationList()) {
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
    qd::GameWorld::getInstance()->resumeMessage();
    raise(qd::ev::ExitInstance, LeaveRequest{.ended = false, .cancelled = true});
    removeFromParent();
}

void StagePauseUI::playOn() {
    removeFromParent();
    raise(ev::Resume);
}

void StagePauseUI::replay() {
    const qd::GameStage* stage = qd::foughtStage();
    if (!stage) return;
    if (const char* lack = qd::lackForAnother(*stage, false))
        return PromptUI::showWithUI(getUIString(lack), getUIString("OK"), getUIString("CANCEL"), "", "", this);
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
    progress->setString(qd::figuresOf(condition));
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
