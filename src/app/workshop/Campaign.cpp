#include "app/workshop/Campaign.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "Classes/Scene/LoadingSence.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/listening.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "app/workshop/FightReport.h"
#include "app/workshop/PracticeBattle.h"
#include "app/workshop/ScriptedPlayer.h"
#include "app/workshop/stage_strength.h"
#include "app/workshop/stage_trials.h"
#include "engine/engine.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/BattleEntranceData.h"
#include "world/partner/GamePartner.h"
#include "world/strategies.h"

using namespace engine;

namespace {

constexpr const char* ordinaryEntrance = "OrdinaryBattleEntranceLogic";
constexpr int mostTries = 10;
constexpr float secondsToReadResult = 4;
constexpr int secondsForEnergy = 300;

constexpr const char* lineFormat = "%-5s %-20s %5s %9s %5s %7s %6s %6s %6s  %s\n";

std::set<std::string> possessions() {
    std::set<std::string> names;
    for (const auto& [id, feature] : *qd::TemplateManager<qd::FunctionOpenTemplate>::getInstance())
        if (account().isOpenByFunctionName(feature->typeName)) names.insert(feature->name);
    for (const auto& hero : account().getGameAvatarList()) names.insert(hero->getTemplate()->name);
    for (const auto& partner : account().getGamePartnerList()) names.insert(partner->getTemplate()->name);
    for (const auto& weapon : account().getGameWeaponList()) names.insert(weapon->getTemplate()->name);
    return names;
}

}  // namespace

Campaign::Campaign(ManualFrames& frames, Rules rules)
    : frames(frames), rules(rules), steward(frames), begin(Clock::get().wallMs()), entranceName(ordinaryEntrance) {
    openPracticeEntrance();
    NextScene::lobby = [this](const SceneConfig&) {
        isInTown = true;
        return make<Scene>();
    };
    listen(listeners, qd::ev::EnterInstance, [this](qd::Id& run) {
        const auto& stage = *qd::GameWorld::getInstance()->getRunningInstance()->getStageTemplate();
        LoadingSence::enterInstance(stage.tmplId, stage.plotInstanceTmplId, run,
                                    account().getCurrentGameAvatar()->getId(), entranceName);
    });
}

bool Campaign::play() {
    std::printf(lineFormat, "stage", "", "level", "power", "tries", "seconds", "health", "energy", "minute",
                "opens, joins");
    known = possessions();
    account().switchBattleFormation(qd::storyFormation);  // with its chips, as the team's page does
    constexpr int firstEvening = 3, lastBlock = 6;
    net().saveGuideStep(firstEvening, lastBlock, 0, true, 0);  // whoever plays on is led by the hand no more
    int chapters = 0;
    for (const auto& [id, chapter] : *qd::TemplateManager<qd::StageChapterTemplate>::getInstance()) {
        for (const qd::StageInfo& place : chapter->stageChapter) {
            if (!rules.elsewhere.empty() && int(account().getLevel()) >= rules.level) break;
            if (account().isStageFinished(place.stageTmplId)) continue;  // of an account that was kept
            if (!pass(*qd::getTemplate<qd::StageTemplate>(place.stageTmplId)) || !takeErrors().empty()) return false;
        }
        if (++chapters == rules.chapters) break;
    }
    if (!rules.elsewhere.empty()) playBeyondStory();
    tryElsewhere();
    return takeErrors().empty();
}

// Whoever knows the whole story walks its last street again.
void Campaign::playBeyondStory() {
    const auto& chapters = *qd::TemplateManager<qd::StageChapterTemplate>::getInstance();
    const auto last = std::ranges::max_element(chapters, {}, [](const auto& chapter) { return chapter.first; });
    const uint32_t street = last->second->stageChapter.at(last->second->stageChapter.size() - 2).stageTmplId;
    while (std::cmp_less(account().getLevel(), rules.level)) {
        fight(street);
        lookAfterTeam();
    }
}

// Who loses trains where he has won, and tries again.
bool Campaign::pass(const qd::StageTemplate& stage) {
    if (!rules.player.empty() && rules.elsewhere.empty()) tryOut(stage.tmplId, rules.player);
    for (int tries = 1; tries <= mostTries; ++tries) {
        const bool isWon = fight(stage.tmplId);
        if (!isWon && stage.frontLockStageId) fight(stage.frontLockStageId);
        lookAfterTeam();
        if (!isWon) continue;
        print(stage, tries);
        return true;
    }
    std::printf("%u %s: lost %d times\n", stage.tmplId, stage.name.c_str(), mostTries);
    return false;
}

void Campaign::tryElsewhere() {
    std::vector<std::string> players{"idle", "rooted", "auto", "decent"};
    if (!rules.player.empty()) players = {rules.player};
    for (const std::string& player : players) {
        climbers = Climbers(rules.trials);
        for (const uint32_t stage : rules.elsewhere) tryOut(stage, player);
    }
}

void Campaign::tryOut(uint32_t stageId, const std::string& player) {
    FightReport report;
    const qd::GameAvatar& hero = *account().getCurrentGameAvatar();
    unsigned advised = 0;
    const int64_t before = Clock::get().wallMs();
    const bool isFloor = isInTower(stageId);
    if (isFloor && climbers.haveFallen())
        return void(std::printf("%u %s: nobody got so far\n", stageId, player.c_str()));
    entranceName = practiceEntrance;
    for (int run = 0; run < rules.trials; ++run) {
        BattleWatch battle;
        battle.automatic = ScriptedPlayer(player).isAutomatic();
        if (isFloor && !climbers.begin(run, rules.difficulty)) continue;
        enter(stageId, rules.seed + 1000 + run);
        advised = strengthOf(stageId, rules.difficulty ? rules.difficulty : hero.getLevel()).expectedPower;
        if (!playReported(frames, battle, report, player))
            std::printf("%u is stuck: %s\n", stageId, battle.describeField().c_str());
        leave(battle.outcome());
        if (isFloor) climbers.end(run, battle.outcome());
    }
    entranceName = ordinaryEntrance;
    waited += float(Clock::get().wallMs() - before) / 1000;
    std::printf("power %ld of %u: ", std::lround(hero.getPower()), advised);
    report.print(int(stageId), player);
}

void Campaign::enter(uint32_t stageId, uint32_t seed) {
    Random::get().seed(seed);
    const qd::BattleEntranceData entrance{.logicName = entranceName, .stageId = stageId};
    qd::GameWorld::getInstance()->setBattleEntranceData(entrance);
    if (entranceName == practiceEntrance) return beginPractice(stageId, rules.difficulty);
    qd::getStrategy<qd::BattleEntranceLogic>(entranceName)->enterInstance(entrance);
}

void Campaign::leave(const BattleWatch::Outcome& end) {
    frames.passUntil([&] { return end.shown; });
    frames.pass(secondsToReadResult);
    LeaveRequest lost;
    isInTown = false;
    raise(qd::ev::ExitInstance, end.won ? nullptr : &lost);
    frames.passUntil([this] { return isInTown; });
}

bool Campaign::fight(uint32_t stageId) {
    waitForEnergy(qd::getTemplate<qd::StageTemplate>(stageId)->consumeResourceAmount);
    BattleWatch battle;
    battle.automatic = true;
    enter(stageId, rules.seed + ++fights);
    if (!playUntilDecided(frames, battle)) logError("stage %u is stuck: %s", stageId, battle.describeField().c_str());
    fought = battle.outcome();
    leave(battle.outcome());
    return fought.won;
}

void Campaign::lookAfterTeam() {
    steward.collect();
    steward.formTeam();
    if (!rules.isIdle) steward.raiseTeam();
}

void Campaign::waitForEnergy(int amount) {
    const auto hasEnough = [&] { return std::cmp_greater_equal(account().getEnergy(), amount); };
    net().getEnergy();
    frames.pass(0.05f);
    if (hasEnough()) return;
    const float seconds = secondsForEnergy * float(amount - int(account().getEnergy()));
    std::printf("waits %.0f minutes for energy\n", seconds / 60);
    frames.skip(seconds);
    frames.pass(1);  // it notices the time that has passed before it asks again
    waited += seconds;
    waitForEnergy(amount);
}

void Campaign::print(const qd::StageTemplate& stage, int tries) {
    const std::set<std::string> now = possessions();
    std::string news;
    for (const std::string& name : now)
        if (!known.contains(name)) news += (news.empty() ? "" : ", ") + name;
    known = now;
    const double minute = double(Clock::get().wallMs() - begin) / 60'000 - waited / 60;
    const auto number = [](double amount) { return std::to_string(std::lround(amount)); };
    const std::string power = number(account().getCurrentGameAvatar()->getPower()) + "/" +
                              number(strengthOf(stage.tmplId, 0).expectedPower);  // that the map advises
    std::printf(lineFormat, number(stage.tmplId).c_str(), stage.name.c_str(), number(account().getLevel()).c_str(),
                power.c_str(), number(tries).c_str(), number(fought.seconds).c_str(),
                number(100 * fought.health).c_str(), number(double(account().getEnergy())).c_str(),
                number(minute).c_str(), news.c_str());
    std::fflush(stdout);
}
