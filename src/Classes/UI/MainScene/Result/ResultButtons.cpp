#include "Classes/UI/MainScene/Result/ResultButtons.h"

#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/hands_at_rest.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/adventure/AccountAdventure.h"
#include "net/events.h"
#include "rules/modes/battle_course.h"
#include "world/GameWorld.h"
#include "world/strategies.h"

namespace {

// Where an adventure goes on; null after any other battle.
const char* nextAdventurePage(bool won) {
    const qd::AccountAdventure& adventures = account().adventure();
    if (!adventures.getAdventureStage()) return nullptr;
    if (won && adventures.getAdventureBossId(adventures.getCurrentAdventureId()) == 0) return "AdventureSuccessUI";
    return adventures.isMonsterStageComplete() ? "AdventureBossPageUI" : "AdventureMonsterChoosePageUI";
}

}  // namespace

void ResultButtons::wire() {
    qd::GameStage* stage = qd::foughtStage();
    replayButton->setVisible(stage && qd::kindOfBattle().canPlayAgain(*stage, won));
    screen->tap(replayButton, [this] { replay(); });
    screen->tap(returnButton, [this] { leave(); });
    riseLate();
}

// They stand where the fire button was, and the stars come first.
void ResultButtons::riseLate() {
    constexpr float afterStars = 1.2f;  // as long as a result is covered
    constexpr float below = 90;
    for (Button* button : std::initializer_list<Button*>{replayButton, returnButton})
        button->setY(button->getY() - below);
    onceHandsRest(screen, afterStars, [this] {
        for (Button* button : std::initializer_list<Button*>{replayButton, returnButton})
            button->runAction(moveBy(0.2f, {0, below}));
    });
}

void ResultButtons::replay() {
    const qd::GameStage* stage = qd::foughtStage();
    if (!stage) return;
    if (const char* lack = qd::lackForAnother(*stage, won))
        return PromptUI::showWithUI(getUIString(lack), getUIString("OK"), getUIString("CANCEL"), "", "", screen);
    LeaveRequest again{.ended = won, .cancelled = won};
    if (takeScreenAway()) raise(ev::Replay, &again);
}

// A loss is reported only now; of a win the server knows already.
void ResultButtons::leave() {
    LeaveRequest lost;
    if (!takeScreenAway()) return;
    if (const char* next = nextAdventurePage(won)) {
        MainSceneUIManager& pages = *MainSceneUIManager::getInstance();
        for (const char* passed : {"AdventureBossPageUI", "AdventureMonsterChoosePageUI"})
            pages.closeNodeByName(passed);
        pages.insertRecoveryNode(next);
    }
    raise(qd::ev::ExitInstance, won ? nullptr : &lost);
}

bool ResultButtons::takeScreenAway() {
    if (std::exchange(going, true)) return false;
    screen->close();
    return true;
}
