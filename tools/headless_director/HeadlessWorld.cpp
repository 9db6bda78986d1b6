/*
 * Sets up the program's global clock, files and rules, then runs battles in a world it owns. The
 * constructor must come first, then recruit(), start() and play(), since each relies on what the
 * one before left behind. Account and avatar are kept as ids and looked up anew at each use, so a
 * removed one comes back as null rather than dangling.
 */
#include "headless_director/HeadlessWorld.h"

#include <limits>

#include "Classes/Template/loaders.h"
#include "account/GameAccount.h"
#include "account/battles.h"
#include "base/files.h"
#include "core/Platform.h"
#include "rules/automatic/auto_fight.h"
#include "rules/registration.h"
#include "world/EngineGameWorld.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/GameInstance.h"

namespace qd {

HeadlessWorld::HeadlessWorld(std::vector<std::string> folders, uint32_t number) {
    base::Clock::set(&clock);
    base::Files::get().setSearchPaths(std::move(folders));
    registerAllRules();
    if (!GameWorld::getInstance()) loadTexts();
    EnginePlatform::initializeInstance(1, InitializeGameWorld);
    programsWorld = GameWorld::getInstance();
    seed(number);
}

HeadlessWorld::~HeadlessWorld() {
    finish();
    dismiss();
    // ownWorld is destroyed after this body ends, so the global pointer has to leave it here, once
    // dismiss() has emptied it.
    GameWorld::setInstance(programsWorld);
    base::Clock::set(nullptr);
}

void HeadlessWorld::seed(uint32_t number) { base::Random::get().seed(number); }

GameAccount* HeadlessWorld::account() const { return findObject<GameAccount>(player); }
GameAvatar* HeadlessWorld::avatar() const { return findObject<GameAvatar>(hero); }

void HeadlessWorld::dismiss() {
    GameWorld::getInstance()->removeAllGameObject();
    GameWorld::getInstance()->accountId = player = hero = 0;
}

GameAvatar* HeadlessWorld::recruit(const Lineup& lineup) {
    finish();
    dismiss();
    ownWorld = freshWorld(programsWorld->serverId);
    GameAvatar* avatar = recruitLineup(lineup);
    player = ownWorld->accountId;
    hero = avatar ? avatar->getId() : 0;
    return avatar;
}

bool HeadlessWorld::start(uint32_t stageTmplId) {
    finish();
    director = std::make_unique<HeadlessDirector>(clock);
    // A refusal leaves a director that has entered nothing; the next finish() closes it.
    if (!avatar() || !account()->unlockStage(stageTmplId) || !GameWorld::getInstance()->enterStoryInstance(stageTmplId))
        return false;
    GameInstance& run = *GameWorld::getInstance()->getRunningInstance();
    constexpr int enough = std::numeric_limits<int>::max();  // a team made to order is as strong as the stage expects
    setDifficulty(run, difficultyOf(int(stageTmplId), 0), enough);
    director->enter(run.getId(), avatar());
    return true;
}

void HeadlessWorld::fightAlone() {
    if (!avatar()->blackBoard) giveAutomaticFighting(*avatar());
    avatar()->setAutoFight(true);
}

bool HeadlessWorld::play(int seconds, int frameMs) {
    // Whole frames are played, so the time can run slightly over: 1 second at 16 ms takes 63
    // steps, or 1008 ms. frameMs must be positive, and start() must have made the director.
    for (int ms = 0; ms < seconds * 1000 && !director->isOver(); ms += frameMs) director->step(frameMs);
    return director->isOver();
}

void HeadlessWorld::finish() {
    if (!director) return;
    director->close();
    director.reset();
}

}  // namespace qd
