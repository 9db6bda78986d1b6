/*
 * Opens the adventure pages, some as they come and some with an adventure under way. For the
 * latter setOut hands the account a made-up reply through its own handler, and the page is then
 * opened by name and given nothing directly.
 */
#include "Classes/Template/AdventureTemplate.h"
#include "Classes/UI/MainScene/Adventure/AdventurePageUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/adventure/AccountAdventure.h"
#include "app/workshop/samples/samples.h"

namespace {

constexpr uint32_t oldCanal = 1;

// Halfway there, or before its boss.
void setOut(bool atBoss) {
    const auto reply = qd::MessageGetAdventureInfo::create(qd::MessageType::reply);
    // Of the three monster stages the first is true either way. The other two follow atBoss, so it
    // is one of three for the choice of monsters and all three for the boss.
    reply->list = {{.adventureId = oldCanal,
                    .difficultyId = 1,
                    .bossStageId = 961,
                    .monsterStages = {{201, true}, {203, atBoss}, {204, atBoss}}}};
    account().adventure().handle_getAdventureInfo(*reply);
    account().adventure().setCountType(qd::AccountAdventure::openings, 1);
}

}  // namespace

// The comma finishes setOut before the page opens. The boss page waits 5 seconds for its picture
// instead of the usual 2.
Samples adventureSamples() {
    return {
        {"AdventurePageUI", [] { showScreen("AdventurePageUI"); }},
        {"AdventureDifficultyPageUI",
         [] {
             showFilled<AdventureDifficultyPageUI>(
                 [](auto& page) { page.refreashData(qd::getTemplate<qd::AdventureTemplate>(oldCanal)); });
         }},
        {"AdventureMonsterChoosePageUI", [] { setOut(false), showScreen("AdventureMonsterChoosePageUI"); }},
        {"AdventureBossPageUI", [] { setOut(true), showScreen("AdventureBossPageUI"); }, 5},
        {"AdventureSuccessUI", [] { showScreen("AdventureSuccessUI"); }},
    };
}
