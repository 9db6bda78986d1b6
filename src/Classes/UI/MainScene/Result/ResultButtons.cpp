#include "Classes/UI/MainScene/Result/ResultButtons.h"

#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/hands_at_rest.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/adventure/AccountAdventure.h"
#include "account/names.h"
#include "account/tower/AccountTower.h"
#include "net/events.h"
#include "world/GameWorld.h"

namespace {

bool costs(const qd::StageTemplate& stage, const char* currency) {
    return std::cmp_equal(stage.consumeResourceType, qd::getMoneyTmplIdByTypeName(currency));
}

// Its tries are counted by the trial, and its result is told in another way.
bool isTrial() { return qd::GameWorld::getInstance()->getBattleEntranceData().stageGroupId != 0; }

// Where an adventure goes on; null after any other battle.
const char* nextAdventurePage(bool won) {
    const qd::AccountAdventure& adventures = account().adventure();
    if (!adventures.getAdventureStage()) return nullptr;
    if (won && adventures.getAdventureBossId(adventures.getCurrentAdventureId()) == 0) return "AdventureSuccessUI";
    return adventures.isMonsterStageComplete() ? "AdventureBossPageUI" : "AdventureMonsterChoosePageUI";
}

}  // namespace

qd::GameStage* ResultButtons::foughtStage() {
    const qd::GameWorld& world = *qd::GameWorld::getInstance();
    const qd::GameInstance* battle = world.getRunningInstance();
    return account().getGameStageByTmplId(battle ? battle->getStageTemplate()->tmplId
                                                 : world.getBattleEntranceData().stageId);
}

void ResultButtons::wire() {
    qd::GameStage* stage = foughtStage();
    replayButton->setVisible(stage && mayReplay(*stage));
    screen->tap(replayButton, [this] { replay(); });
    screen->tap(returnButton, [this] { leave(); });
    riseLate();
}

// They stand where the fire button was, and the stars come first.
void ResultButtons::riseLate() {
    constexpr float afterStars = 1.2f;
    constexpr float below = 90;
    for (Button* button : std::initializer_list<Button*>{replayButton, returnButton}) {
        button->setTouchEnabled(false);
        button->setY(button->getY() - below);
    }
    onceHandsRest(screen, afterStars, [this] {
        for (Button* button : std::initializer_list<Button*>{replayButton, returnButton})
            button->runAction(sequence(moveBy(0.2f, {0, below}), call([button] { button->setTouchEnabled(true); })));
    });
}

bool ResultButtons::mayReplay(qd::GameStage& stage) const {
    const qd::StageTemplate& rules = *stage.getTemplate();
    if (account().tower().inBattle() || isTrial() || account().getAdventureStage()) return false;
    if (stage.actId != 0 || (rules.count != -1 && stage.getCurCanBattleCount() < 2)) return false;
    return costs(rules, qd::FinanceName::energy) || (won && costs(rules, qd::FinanceName::vigour));
}

void ResultButtons::replay() {
    const qd::GameStage* stage = foughtStage();
    if (!stage) return;
    const qd::StageTemplate& rules = *stage->getTemplate();
    const int forLoss = won ? 0 : rules.failConsumeResourceAmount;  // it is booked before the next run begins
    if (std::cmp_less(account().getFinance(static_cast<uint8_t>(rules.consumeResourceType)),
                      forLoss + rules.consumeResourceAmount)) {
        const char* lack =
            costs(rules, qd::FinanceName::energy) ? "STAGE_TIP_ENERGY_NO_ENOUGH" : "STAGE_TIP_VIGOUR_NO_ENOUGH";
        return PromptUI::showWithUI(getUIString(lack), getUIString("OK"), getUIString("CANCEL"), "", "", screen);
    }
    LeaveRequest again{.ended = won, .cancelled = won};
    if (takeScreenAway()) raise(ev::Replay, &again);
}

// A loss is reported only now; of a win the server knows already.
void ResultButtons::leave() {
    LeaveRequest lost;
    if (!takeScreenAway()) return;
    if (const char* next = nextAdventurePage(won)) MainSceneUIManager::getInstance()->insertRecoveryNode(next);
    raise(qd::ev::ExitInstance, won ? nullptr : &lost);
}

bool ResultButtons::takeScreenAway() {
    if (std::exchange(going, true)) return false;
    screen->close();
    return true;
}
