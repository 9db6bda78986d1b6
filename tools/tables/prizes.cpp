/*
 * Searches the loaded templates for rewards that contradict what is asked, shown or written about
 * them. whatPrizesPromise fills ladders of power and reward from trials, tower and adventures, and
 * tests the adventures' guests and promised items on the way. Once the ladders are full it
 * compares their steps, then checks activities, tasks, funds, the first payment and the watch
 * book. Faults gather in one list that is handed from check to check. Instances and scenes must be
 * loaded as well, or isExpected finds no wave.
 */
#include "prizes.h"

#include <algorithm>
#include <map>
#include <set>

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/AdventureTemplate.h"
#include "Classes/Template/ElementInstanceTemplate.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/SceneTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/SummonMonsterTemplate.h"
#include "Classes/Template/TaskTemplate.h"

namespace {

using namespace qd;

// The one type of money that goldOf adds up; rewards in other money don't count on a ladder.
constexpr int gold = 1;

// A reward that doesn't exist is worth 0, and so falls behind any step that pays gold.
int goldOf(unsigned rewardId) {
    const auto* reward = getTemplate<ActivityRewardTemplate>(rewardId);
    int sum = 0;
    // The conditional makes a copy of the list, or an empty one, and the loop keeps it alive to
    // its end.
    for (const ActivityFinance& money : reward ? reward->financeList : std::vector<ActivityFinance>())
        if (money.type == gold) sum += money.value;
    return sum;
}

// Counts are dropped, because the caller only asks whether an item can be had at all.
std::set<int> itemsOf(unsigned rewardId) {
    std::set<int> items;
    const auto* reward = getTemplate<ActivityRewardTemplate>(rewardId);
    for (const ActivityItemTemplate& item : reward ? reward->itemList : std::vector<ActivityItemTemplate>())
        items.insert(item.itemId);
    return items;
}

// Finds steps that ask for more power and pay less gold. The map sorts by power, so steps may be
// added in any order, and several may share the same power.
class Ladder {
 public:
    explicit Ladder(std::string mode) : mode(std::move(mode)) {}
    void add(double power, int rewardId) { steps.insert({power, rewardId}); }

    // Gold of 50, 40 and 45 at power 100, 200 and 300 gives two faults, both against the first
    // step: a poorer step doesn't lower the best. Steps of equal power aren't held against each
    // other.
    void check(std::vector<std::string>& faults) const {
        int best = 0, bestReward = 0;
        double bestPower = 0;
        for (const auto& [power, rewardId] : steps) {
            if (power > bestPower && goldOf(rewardId) < best)
                faults.push_back(mode + ": reward " + std::to_string(rewardId) + " pays less than " +
                                 std::to_string(bestReward) + ", which asks for less power");
            // At equal gold the later step takes over, so the message names the latest of the best
            // rewards.
            if (goldOf(rewardId) < best) continue;
            best = goldOf(rewardId);
            bestReward = rewardId;
            bestPower = power;
        }
    }

 private:
    std::string mode;
    std::multimap<double, int> steps;
};

// A guest that the server names comes only where a wave has a row for it.
bool isExpected(int stageId, unsigned monsterId) {
    // Follows the stage to its general instance, not the plot one, and on through scenes, sections
    // and waves. Where a link is missing the answer is no, which the caller reports.
    const auto* stage = getTemplate<StageTemplate>(stageId);
    const auto* run = stage ? getTemplate<InstanceTemplate>(stage->generalInstanceTmplId) : nullptr;
    for (const unsigned id : run ? run->scenes : std::vector<unsigned>())
        if (const auto* scene = getTemplate<SceneTemplate>(id))
            for (const auto& section : scene->sections)
                for (const SectionEvent& wave : section->heartbeatEvents)
                    for (const MonsterSequence& row : wave.monsterSequence)
                        if (row.isRandom && row.monsterTmplId == monsterId) return true;
    return false;
}

// Until the last walker of a defence can be there at all. Nobody waits for who comes to no end.
float leastSecondsOf(const InstanceTemplate& run) {
    // The way leads from an end's barracks to its spells, and from their variable to the record of
    // summoned waves. Whatever is missing on it adds no time.
    float seconds = 0;
    for (const auto& [id, end] : run.ends) {
        const auto* barracks = getTemplate<MonsterTemplate>(end.barracksMonsterId);
        for (const unsigned spellId : barracks ? barracks->spellTmpls : std::vector<unsigned>()) {
            const auto* spell = getTemplate<SpellTemplate>(spellId);
            const int record = spell ? spell->getVariable("sunmonMonsterTmplId").getIntValue() : 0;
            const auto* summoned = getTemplate<SummonMonsterTemplate>(record);
            if (!summoned || summoned->isLoop) continue;
            // Waves follow one another, so their times add up. Waiting 5 seconds and then 10 loops
            // at 2 seconds make 25; a next wave that waits 3 and has no loops brings the sum to
            // 28. Negative loops count as none.
            for (const SpawnsWave& wave : summoned->spawnWaves)
                seconds += float(wave.waittingTime) + float(wave.interval) * float(std::max(0, int(wave.loopTimes)));
        }
    }
    return seconds;
}

// Compares each bonus for speed with each stage of the activity. The return leaves both loops, so
// an activity gets one fault at most.
void checkSpeed(const ActivityTemplate& activity, std::vector<std::string>& faults) {
    constexpr float way = 15;  // seconds from the hatch to the first shots
    for (const ExtraRewardTemplate& bonus : activity.bonusList)
        for (const ActivityStageTemplate& entry : activity.stageList) {
            const auto* stage = getTemplate<StageTemplate>(entry.stageId);
            const auto* run = stage ? getTemplate<InstanceTemplate>(stage->generalInstanceTmplId) : nullptr;
            // If the last walker comes after 28 seconds, 43 are needed: a bonus for 40 seconds is
            // a fault, one for 43 isn't.
            if (run && bonus.logicType == "FinishTime" && float(bonus.param1) < leastSecondsOf(*run) + way)
                return faults.push_back(activity.name + " " + std::to_string(activity.tmplId) + " pays for " +
                                        std::to_string(bonus.param1) + " seconds, in which nobody can finish");
        }
}

// What a task has to say for what it counts; "": it isn't one of many.
std::string sentenceOf(const TaskTemplate& task) {
    // Puts the task's own parameter into the sentence, so "AccountLvlup" with level 5 has to read
    // "Reach account level 5."
    const auto number = [&task](const char* name) { return std::to_string(task.getParam(name)); };
    if (task.logicType == "AccountLvlup" && task.getParam("level") > 1)
        return "Reach account level " + number("level") + ".";
    if (task.logicType == "PartnerCount")
        return "Have " + number("count") + " partners. Who is missing stands last on their page.";
    if (task.logicType == "StageFinishStar" && task.getParam("star") == 3)
        return "Win it in the evening with three stars.";  // its name is the stage's
    return "";
}

void checkTasks(std::vector<std::string>& faults) {
    for (const auto& [id, task] : *TemplateManager<TaskTemplate>::getInstance()) {
        const std::string sentence = sentenceOf(*task);
        // The texts must agree to the letter, full stop included, so new wording has to change
        // here and in the table together.
        if (!sentence.empty() && task->description != sentence)
            faults.push_back("task " + std::to_string(id) + " says \"" + task->description + "\" for \"" + sentence +
                             "\"");
    }
}

// A fund's prizes must add up to its restitution and to income percent of its price.
void checkFunds(std::vector<std::string>& faults) {
    for (const auto& [id, fund] : *TemplateManager<InvestConfigTemplate>::getInstance()) {
        const auto* price = getTemplate<GoodsTemplate>(fund->goodsId);
        // Amounts of every kind of money are added alike. A prize that doesn't exist adds nothing,
        // and so shows up as too small a sum.
        uint64_t paid = 0;
        for (const unsigned prizeId : fund->prizeList)
            if (const auto* prize = getTemplate<InvestPrizeTemplate>(prizeId))
                for (const auto& [money, count] : prize->financeList) paid += count;
        // Multiplied out instead of divided, so that no rounding hides a difference. With a price
        // of 60 and an income of 500, paid must be 300, as 300 * 100 = 500 * 60. A fund without a
        // price is always a fault.
        if (paid != fund->restitution || !price || paid * 100 != uint64_t(fund->income) * price->moneyValue)
            faults.push_back("fund " + std::to_string(id) + " pays " + std::to_string(paid));
    }
}

// The gift for the first payment is shown piece by piece.
void checkFirstPayment(std::vector<std::string>& faults) {
    for (const auto& [id, gift] : *TemplateManager<FirstPayTemplate>::getInstance()) {
        const auto* reward = getTemplate<ActivityRewardTemplate>(gift->rewardTmplId);
        // Sums by item, so that two pieces of 5 equal one entry of 10. Comparing the maps then
        // covers items and counts in both directions.
        std::map<int, int> given, shown;
        for (const auto& item : reward ? reward->itemList : std::vector<ActivityItemTemplate>())
            given[item.itemId] += item.count;
        // Pieces with the id 0 are skipped, as they show no item.
        for (const auto& piece : gift->showRewardList)
            if (piece.tmplId) shown[piece.tmplId] += piece.count;
        if (given != shown) faults.push_back(gift->name + " doesn't bring what it shows");
    }
}

}  // namespace

std::vector<std::string> whatPrizesPromise() {
    std::vector<std::string> faults;
    // Each mode has a ladder of its own, so a boss's gold is never measured against that of an
    // ordinary adventure stage.
    Ladder trials("trials"), tower("tower"), adventures("adventures"), bosses("adventures' bosses");
    for (const auto& [id, group] : *TemplateManager<ElementStageGroupListTemplate>::getInstance())
        for (const ElementStage& stage : group->stageList) trials.add(stage.recommendFight, stage.rewardId);
    for (const auto& [id, climb] : *TemplateManager<ClimbStageTemplate>::getInstance())
        for (const ClimbStage& floor : climb->stageList) tower.add(floor.recommendFight, floor.rewardId);

    for (const auto& [id, adventure] : *TemplateManager<AdventureTemplate>::getInstance()) {
        // Gathers the items of all difficulties, from monster stages and bosses, so the promises
        // can only be compared after the loop over them.
        std::set<int> paid;
        for (const unsigned difficultyId : adventure->difficultyList) {
            const auto* difficulty = getTemplate<AdventureDifficultyTemplate>(difficultyId);
            if (!difficulty) continue;
            paid.merge(itemsOf(difficulty->monsterRewardId));
            // These stages share the one reward of their difficulty, while each boss below brings
            // its own.
            for (const StageWeight& stage : difficulty->monsterStageList) {
                adventures.add(stage.recommendFight, difficulty->monsterRewardId);
                // A rate of 0 means that no guest comes, so no row is needed for one.
                if (difficulty->randomRate && !isExpected(stage.stageId, difficulty->randomMonsterId))
                    faults.push_back(adventure->name + ": no wave of stage " + std::to_string(stage.stageId) +
                                     " has a row for the guest " + std::to_string(difficulty->randomMonsterId));
            }
            for (const StageWeight& boss : difficulty->bossStageList) {
                bosses.add(boss.recommendFight, boss.bossRewardId);
                paid.merge(itemsOf(boss.bossRewardId));
            }
        }
        for (const AdventureDrop& promised : adventure->dropTableList)
            if (!paid.contains(int(promised.tmplId)))
                faults.push_back(adventure->name + " promises item " + std::to_string(promised.tmplId) +
                                 ", which none of its rewards holds");
    }
    // Has to wait until all adventures are in, because steps of different adventures are compared
    // with each other.
    for (const Ladder* mode : {&trials, &tower, &adventures, &bosses}) mode->check(faults);

    for (const auto& [id, activity] : *TemplateManager<ActivityTemplate>::getInstance()) checkSpeed(*activity, faults);
    checkTasks(faults);
    checkFunds(faults);
    checkFirstPayment(faults);
    // A stamp may hold an item or money. One with both is reported, since the money would be
    // promised in vain.
    for (const auto& [id, book] : *TemplateManager<SignInTemplate>::getInstance())
        for (const auto& [day, stamp] : book->rewardList)
            if (stamp.itemId && stamp.financeCount)
                faults.push_back("day " + std::to_string(stamp.signCount) + " of the watch book pays its item only");
    return faults;
}
