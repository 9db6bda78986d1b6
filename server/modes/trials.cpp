// The trials of the elements: each is open on some weekdays, for a few wins a day.
#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ElementInstanceTemplate.h"
#include "account/names.h"
#include "basics/stages.h"
#include "modes/prizes.h"
#include "proto/mode_messages.h"

namespace server {

using namespace qd;

namespace {

constexpr int allTrialStars = 3;

struct TrialRecord {
    DailyCount wins;
    std::map<uint32_t, int> stars;  // by stage
    std::map<uint32_t, int> starMarks;
    STORED(TrialRecord, wins, stars, starMarks)
};

struct Trials {
    static constexpr const char* kind = "trials";
    std::map<uint32_t, TrialRecord> groups;
    int runningGroup = 0;  // 0: no battle runs
    int runningIndex = 0;
    Reward spoils;
    std::map<uint32_t, Reward> ahead;  // what lies ready in the stages that are yet to be won
    STORED(Trials, groups, runningGroup, runningIndex, spoils, ahead)
};

const ElementInstanceConfigTemplate& trialRules() { return existing(getTemplate<ElementInstanceConfigTemplate>(1)); }

// The table's rows are the weekdays, from 1 for Monday.
std::vector<unsigned> openToday() {
    const int weekday = weekdayOf(today());
    const auto* open = getTemplate<ElementStageGroupOpenTimeTemplate>(weekday == 0 ? 7 : weekday);
    return open ? open->stageGroupList : std::vector<unsigned>{};
}

// One difficulty of one element, for one player.
struct Trial {
    Trial(Player& player, int groupId, int index)
        : player(player),
          groupId(groupId),
          stage(stageOf(groupId, index)),
          record(player.state<Trials>().groups[groupId]) {}

    static const ElementStage& stageOf(int groupId, int index) {
        const auto& stages = existing(getTemplate<ElementStageGroupListTemplate>(groupId)).stageList;
        require(index < std::ssize(stages), Refused::noSuchThing);
        return stages[index];
    }

    int triesLeft() const { return std::max(0, trialRules().battleCount - int(record.wins.get())); }

    void checkEntry(int times) const {
        player.requireOpen(FunctionName::elementInstance);
        require(std::ranges::count(openToday(), unsigned(groupId)), Refused::stageClosed);
        require(player.account.level >= stage.openLevel, Refused::levelTooLow);
        require(triesLeft() >= times, Refused::enoughForToday);
        require(player.money(FinanceName::energy) >= times * stage.costEnergy, Refused::notEnoughEnergy);
    }

    Reward drawSpoils() const {
        Reward spoils{.exp = stage.costEnergy * existing(getTemplate<AccountTemplate>(1)).expEnergyRate};
        addPrize(spoils, stage.rewardId);
        return spoils;
    }

    // Whoever begins again finds the same.
    const Reward& spoilsAhead() const {
        auto& ahead = player.state<Trials>().ahead;
        const Reward* known = seek(ahead, stage.stageId);
        return known ? *known : ahead[stage.stageId] = drawSpoils();
    }

    void recordWin(int star, int starMarks = 0) const {
        require(triesLeft() > 0, Refused::enoughForToday);
        player.pay(FinanceName::energy, stage.costEnergy);
        record.wins.add();
        int& best = record.stars[stage.stageId];
        int& marks = record.starMarks[stage.stageId];
        if (isBetterWin(star, best, marks)) marks = starMarks;
        best = std::max(best, star);
        player.did(Deed::trialWon, 1, stage.stageId);
    }

    Player& player;
    const int groupId;
    const ElementStage& stage;
    TrialRecord& record;
};

Trial askedTrial(Turn& turn, Ask ask) {
    return {turn.me, ask.number("stageGroupId", 1, INT32_MAX), ask.number("index", 0, INT32_MAX)};
}

// The operations.

Json getElementInstance(Turn& turn, Ask) {
    turn.me.requireOpen(FunctionName::elementInstance);
    Json groups = Json::array();
    for (const unsigned groupId : openToday()) {
        const TrialRecord* known = seek(turn.me.state<Trials>().groups, groupId);
        const TrialRecord record = known ? *known : TrialRecord{};
        Json stars = Json::object(), marks = Json::object();
        for (const auto& [stageId, star] : record.stars) stars[std::to_string(stageId)] = star;
        for (const auto& [stageId, met] : record.starMarks) marks[std::to_string(stageId)] = met;
        groups.push_back({{"stageGroupId", groupId},
                          {"count", std::max<int64_t>(0, trialRules().battleCount - record.wins.get())},
                          {"stageStar", stars},
                          {"starMarks", marks}});
    }
    return {{"elementExercise", groups}};
}

Json startElementInstance(Turn& turn, Ask ask) {
    const Trial trial = askedTrial(turn, ask);
    trial.checkEntry(1);
    Trials& trials = turn.me.state<Trials>();
    trials.runningGroup = trial.groupId;
    trials.runningIndex = ask.number("index", 0, INT32_MAX);
    trials.spoils = trial.spoilsAhead();
    return {{"stageGroupId", trial.groupId},        {"stageId", trial.stage.stageId},
            {"stageLevel", trial.stage.stageLevel}, {"monsterDictLevel", trial.stage.monsterDictLevel},
            {"power", turn.me.currentHero().power}, {"items", toList(trials.spoils.items)}};
}

// A lost one costs neither energy nor a try.
Json endElementInstance(Turn& turn, Ask ask) {
    Trials& trials = turn.me.state<Trials>();
    const int star = ask.number("star", 0, allTrialStars);
    require(trials.runningGroup != 0, Refused::stageClosed);
    const Trial trial(turn.me, std::exchange(trials.runningGroup, 0), trials.runningIndex);
    Reward spoils = std::exchange(trials.spoils, {});
    if (!ask.flag("isWin")) return {{"isWin", false}};

    trial.recordWin(star, ask.numberOr("starMarks", 0, allStarMarks, 0));
    trials.ahead.erase(trial.stage.stageId);
    const int exp = existing(getTemplate<StageTemplate>(trial.stage.stageId)).rewardAllExp;
    const int64_t accountExp = std::exchange(spoils.exp, 0);
    const Json powers = growFighters(turn.me, exp, accountExp);
    const Json stars = {{std::to_string(trial.stage.stageId), star}};
    return {{"isWin", true},
            {"exp", exp},
            {"powerList", powers},
            {"accountExp", accountExp},
            {"reward", givePrize(turn.me, spoils)},
            {"stageGroup",
             {{"stageGroupId", trial.groupId},
              {"count", trial.triesLeft()},
              {"stageStar", stars},
              {"starMarks", trial.record.starMarks[trial.stage.stageId]}}}};
}

Json sweepElementInstance(Turn& turn, Ask ask) {
    const Trial trial = askedTrial(turn, ask);
    const int count = ask.number("count", 1, trialRules().battleCount);
    trial.checkEntry(count);
    require(turn.me.account.level >= trialRules().sweepLevel, Refused::levelTooLow);
    require(trial.record.stars[trial.stage.stageId] >= allTrialStars, Refused::stageClosed);
    const Json paid = payPatrols(turn.me, count, ask.flag("isCost"));
    Json passes = Json::array();
    for (int i = 0; i < count; ++i) {
        const Reward spoils = trial.drawSpoils();
        trial.recordWin(allTrialStars);
        passes.push_back(with(givePrize(turn.me, spoils), {{"accountExp", spoils.exp}}));
    }
    return {{"superMoney", turn.me.money(FinanceName::superMoney)},
            {"consumeItemsRemain", paid["consumeItemsRemain"]},
            {"reward", passes},
            {"extraReward", Json::array()},
            {"stageGroup", {{"stageGroupId", trial.groupId}, {"count", trial.triesLeft()}}}};
}

}  // namespace

Feature trialsFeature() {
    return {.name = "trials",
            .operations = {tell<MessageGetElementInstance>(getElementInstance),
                           answer<MessageStartElementInstance>(startElementInstance),
                           answer<MessageEndElementInstance>(endElementInstance),
                           answer<MessageSweepElementInstance>(sweepElementInstance)}};
}

}  // namespace server
