// Adventures: a few stages drawn by lot, and then their boss. Some may be begun each day; one that is open stays so.
#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AdventureTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "account/adventure/AccountAdventure.h"
#include "account/names.h"
#include "basics/stages.h"
#include "frame/dice.h"
#include "modes/prizes.h"
#include "schedules/schedules.h"

namespace server {

using namespace qd;

namespace {

constexpr int mostCountTypes = 100;

// A player has one run at most. Only openings outlives it; close sets the other fields back.
struct Adventures {
    static constexpr const char* kind = "adventures";
    uint32_t adventure = 0;  // that is open; 0: none
    uint32_t difficulty = 0;
    uint32_t bossStage = 0;
    std::map<uint32_t, bool> stages;  // whether each is cleared
    int64_t opened = 0;
    DailyCount openings;
    uint32_t fighting = 0;  // the stage of the running battle
    Reward spoils;
    std::map<uint32_t, Reward> ahead;  // what lies ready in the stages that are yet to be won
    std::map<uint32_t, bool> guests;   // whether one waits there, for each that was begun
    STORED(Adventures, adventure, difficulty, bossStage, stages, opened, openings, fighting, spoils, ahead, guests)
};

// A difficulty that the game has no more gives way to the adventure's first. Null: there is no such adventure.
const AdventureDifficultyTemplate* findRules(const Adventures& run) {
    // The stored ids may be of rows that the tables no longer have. Null makes getAdventureInfo
    // list nothing and lets openAdventure begin anew, so a vanished adventure doesn't block the
    // player.
    const auto* adventure = getTemplate<AdventureTemplate>(run.adventure);
    if (!adventure || adventure->difficultyList.empty()) return nullptr;
    const auto* chosen = getTemplate<AdventureDifficultyTemplate>(run.difficulty);
    return chosen ? chosen : getTemplate<AdventureDifficultyTemplate>(adventure->difficultyList.front());
}

const AdventureDifficultyTemplate& rulesOf(const Adventures& run) { return existing(findRules(run)); }

// With no stages at all this is true as well, so a run whose draw gave none goes straight to the
// boss.
bool isAtBoss(const Adventures& run) {
    return std::ranges::all_of(run.stages, [](const auto& stage) { return stage.second; });
}

Json describe(const Adventures& run) {
    Json stages = Json::array();
    for (const auto& [id, clear] : run.stages) stages.push_back({{"stageId", id}, {"clear", clear}});
    // The difficulty is told from the rules in force, not from the stored id, so the client sees
    // the one that findRules fell back to.
    return {{"adventureId", run.adventure},
            {"difficultyId", rulesOf(run).tmplId},
            {"bossStageId", run.bossStage},
            {"updateTime", run.opened},
            {"monsterStageList", stages}};
}

Json countOf(const Adventures& run) {
    return {{"type", uint32_t(AccountAdventure::openings)}, {"count", run.openings.get()}, {"updateTime", now()}};
}

// The operations on a running adventure come through here. The request must name the one that is
// open; 0 is refused even when nothing is open, since it stands for none.
Adventures& openRun(Turn& turn, Ask ask) {
    Adventures& run = turn.me.state<Adventures>();
    require(run.adventure != 0 && ask.number("adventureId", 0, INT32_MAX) == int(run.adventure), Refused::notNow);
    return run;
}

// The price depends on progress: the monsters' until the last stage is cleared, then the boss's.
// It must be asked before a win is entered into stages.
int energyFor(const Adventures& run) {
    return int(isAtBoss(run) ? rulesOf(run).bossEnergy : rulesOf(run).monsterEnergy);
}

Reward drawSpoils(const Adventures& run) {
    const auto& rules = rulesOf(run);
    // Account experience goes by the energy spent: 6 energy at a rate of 10 make 60.
    Reward spoils{.exp = energyFor(run) * existing(getTemplate<AccountTemplate>(1)).expEnergyRate};
    const auto boss = std::ranges::find(rules.bossStageList, int(run.bossStage), &StageWeight::stageId);
    // The boss has a prize of its own. If its stage has left the difficulty's list, the monsters'
    // prize takes its place.
    addPrize(spoils, isAtBoss(run) && boss != rules.bossStageList.end() ? boss->bossRewardId : rules.monsterRewardId);
    return spoils;
}

// Whoever begins again finds the same.
const Reward& spoilsAhead(Adventures& run, uint32_t stageId) {
    // The spoils are drawn once for a stage and kept until it is won, so leaving a battle and
    // beginning it again can't draw better ones.
    const Reward* known = seek(run.ahead, stageId);
    return known ? *known : run.ahead[stageId] = drawSpoils(run);
}

Json begin(Turn& turn, Adventures& run, uint32_t stageId) {
    // Energy is only checked here. endAdventure takes it, so a battle that isn't won costs
    // nothing.
    require(turn.me.money(FinanceName::energy) >= energyFor(run), Refused::notEnoughEnergy);
    run.fighting = stageId;
    run.spoils = spoilsAhead(run, stageId);
    // Only the copy for this battle is doubled. If 100 gold lies ahead, spoils holds 200 and ahead
    // still 100, so beginning again gives 200 and not 400.
    if (isDoubled(DoubleRewardType::adventure)) run.spoils.money[FinanceName::gold] *= 2;
    Json finance = Json::array();
    for (const auto& [currency, amount] : run.spoils.money) finance.push_back(toldMoney(currency, amount));
    return {{"adventureId", run.adventure},
            {"power", turn.me.currentHero().power},
            {"stageLevel", rulesOf(run).stageLevel},
            {"monsterDictLevel", rulesOf(run).stageLevel},
            {"reward", {{"item", toList(run.spoils.items)}, {"finance", finance}}},
            {"limitKill", Json::array()},
            {"monsterList", Json::array()}};
}

// Keeping the openings means that closing a run doesn't give back the day's opening.
void close(Adventures& run) { run = {.openings = run.openings}; }

// --- The operations ---

Json getAdventureInfo(Turn& turn, Ask) {
    turn.me.requireOpen(FunctionName::adventure);
    const Adventures& run = turn.me.state<Adventures>();
    Json list = Json::array();
    if (findRules(run)) list.push_back(describe(run));
    return {{"list", list}};
}

Json getTypeCount(Turn& turn, Ask ask) {
    const int type = ask.number("type", 1, mostCountTypes);
    if (type == AccountAdventure::openings) return countOf(turn.me.state<Adventures>());
    // No other type is counted, so the rest are answered with 0.
    return {{"type", type}, {"count", 0}, {"updateTime", now()}};
}

Json openAdventure(Turn& turn, Ask ask) {
    turn.me.requireOpen(FunctionName::adventure);
    const auto& adventure = ask.row<AdventureTemplate>("adventureId");
    const auto& rules = ask.row<AdventureDifficultyTemplate>("difficultyId");
    // Both ids come from the request, and each may exist without belonging to the other.
    require(std::ranges::count(adventure.difficultyList, rules.tmplId), Refused::noSuchThing);
    require(turn.me.account.level >= std::max(adventure.level, rules.level), Refused::levelTooLow);
    Adventures& run = turn.me.state<Adventures>();
    // A run that still has rules must be won or closed first.
    require(!findRules(run), Refused::notNow);
    require(run.openings.get() < ServerConfigTemplate::getInstance()->adventureCount, Refused::enoughForToday);

    close(run);  // of one that is gone something may be left
    run.openings.add();
    run.adventure = adventure.tmplId;
    run.difficulty = rules.tmplId;
    run.opened = now();
    run.bossStage = existing(drawByWeight(rules.bossStageList)).stageId;
    run.stages.clear();
    // A copy, because drawn stages are struck from it and the table must stay whole.
    std::vector<StageWeight> left = rules.monsterStageList;
    while (std::ssize(run.stages) < AccountAdventure::stagesBeforeBoss && !left.empty()) {
        const int drawn = existing(drawByWeight(left)).stageId;
        run.stages[drawn] = false;
        // Striking out the drawn stage keeps the next draw from hitting it again, which would add
        // nothing to the map. A list with fewer stages than wanted gives a shorter run, as the
        // loop ends when none are left.
        std::erase_if(left, [drawn](const StageWeight& stage) { return stage.stageId == drawn; });
    }
    return with(describe(run), countOf(run));
}

Json closeAdventure(Turn& turn, Ask ask) {
    Adventures& run = openRun(turn, ask);
    // Taken before close, which sets it to 0.
    const uint32_t closed = run.adventure;
    close(run);
    return {{"adventureId", closed}};
}

Json monsterAdventure(Turn& turn, Ask ask) {
    Adventures& run = openRun(turn, ask);
    const uint32_t stageId = ask.number("stageId", 1, INT32_MAX);
    // A cleared stage can't be fought again for more spoils.
    require(!existing(seek(run.stages, stageId)), Refused::notNow);
    const Json begun = with(begin(turn, run, stageId), {{"stageId", stageId}});
    const auto& rules = rulesOf(run);
    // With a rate of 30, rolls of 1 to 30 bring the guest; 0 never does and 100 always.
    const bool comes = randomBetween(1, 100) <= int(rules.randomRate);
    // The dice are thrown at each beginning, but try_emplace keeps the first result for the stage.
    // Beginning again can neither call a guest nor send one away, and endAdventure relies on the
    // same entry.
    if (!run.guests.try_emplace(stageId, comes).first->second) return begun;
    const Json guest = {{"monsterId", rules.randomMonsterId}, {"reward", toList({{rules.randomItemId, 1}})}};
    return with(begun, {{"random", guest}});
}

Json bossAdventure(Turn& turn, Ask ask) {
    Adventures& run = openRun(turn, ask);
    require(isAtBoss(run), Refused::notNow);
    return begin(turn, run, run.bossStage);
}

// Only wins are told.
Json endAdventure(Turn& turn, Ask ask) {
    Adventures& run = openRun(turn, ask);
    // Taking the stage out at once lets a begun battle be won only once: a second message finds 0
    // and is refused.
    const uint32_t stageId = std::exchange(run.fighting, 0);
    require(stageId != 0, Refused::stageClosed);
    const auto& rules = rulesOf(run);
    const uint32_t adventure = run.adventure;
    const bool wasBoss = stageId == run.bossStage;
    // Moved out before close can wipe it, as are the adventure's id and whether this was the boss.
    Reward spoils = std::exchange(run.spoils, {});
    Drops guests;  // nobody wins without having met them
    // Bosses are begun without a guest, so their entry is false.
    if (run.guests[stageId]) guests[rules.randomItemId] = 1;
    for (const auto& [item, count] : guests) spoils.items[item] += count;
    run.ahead.erase(stageId);
    // Must come before the stage is marked as cleared. After the last monster stage energyFor
    // would otherwise name the boss's price.
    turn.me.pay(FinanceName::energy, energyFor(run));
    if (wasBoss)
        close(run);
    else
        run.stages[stageId] = true;

    // This experience is for the fighters; the account's is in the spoils.
    const int64_t exp = wasBoss ? rules.bossExp : rules.monsterExp;
    const Json powers = growFighters(turn.me, exp);
    if (wasBoss) turn.did(Deed::adventureWon, 1, adventure);
    return with(givePrize(turn.me, spoils), {{"adventureId", adventure},
                                             {"exp", exp},
                                             {"accountExp", spoils.exp},
                                             {"randomItems", toList(guests)},
                                             {"powerList", powers}});
}

}  // namespace

Feature adventuresFeature() {
    return {.name = "adventures",
            .operations = {tell<MessageGetAdventureInfo>(getAdventureInfo), tell<MessageGetTypeCount>(getTypeCount),
                           answer<MessageOpenAdventure>(openAdventure), answer<MessageCloseAdventure>(closeAdventure),
                           answer<MessageMonsterAdventure>(monsterAdventure),
                           answer<MessageBossAdventure>(bossAdventure), answer<MessageAdventureEnd>(endAdventure)}};
}

}  // namespace server
