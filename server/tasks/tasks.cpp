// Tasks. Each line shows one at a time; how far it has come is worked out from what the player has and has done.
#include "tasks/tasks.h"

#include <algorithm>
#include <ranges>

#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/TaskTemplate.h"
#include "account/names.h"
#include "frame/Feature.h"
#include "guild/guild.h"
#include "proto/task_messages.h"

namespace server {

using namespace qd;

namespace {

// A line's "type". Those of the last two begin anew each day, and count that day's deeds only.
constexpr int storyTasks = 1, dailyTasks = 2, dailyRewards = 3;
constexpr int openedByLevel = 1;  // its "triggerType"; any other line must be handed over

struct TaskBook {
    static constexpr const char* kind = "tasks";
    std::map<uint32_t, int64_t> claimedOn;  // the day, by task; it matters to daily ones only
    std::set<int> handedOver;               // lines
    std::map<int, DailyCount> claimed;      // in a store of version 1: so many of a line's first
    STORED(TaskBook, claimedOn, handedOver, claimed)
};

struct TaskProgress {
    int64_t current = 0;
    int64_t target = 1;

    bool isFinished() const { return current >= target; }
};

struct OpenTask {
    const TasksLineTemplate& line;
    const TaskTemplate& task;
    TaskProgress progress;
};

bool holdsMonthCard(Player& player, const TaskTemplate& task) {
    const int64_t* end = seek(player.account.monthCards, unsigned(task.getParam("tmplId")));
    return end && *end > now();
}

int64_t howManyReach(const auto& fighters, int Fighter::* grade, int least) {
    return std::ranges::count_if(fighters, [&](const auto& entry) { return entry.second.*grade >= least; });
}

int64_t clothesOfRank(Player& player, int least) {
    int64_t pieces = 0;
    for (const auto& [gId, hero] : player.team().heroes)
        pieces += std::ranges::count_if(hero.clothes, [&](const Gear& piece) { return piece.rank >= least; });
    return pieces;
}

TaskProgress progressOf(Player& player, const TaskTemplate& task, bool isDaily) {
    const auto param = [&](const char* name) { return task.getParam(name); };
    const auto done = [&](Deed deed) { return isDaily ? player.tally(deed).today.get() : player.tally(deed).ever; };
    const std::string& logic = task.logicType;
    const int count = param("count");

    if (logic == "StageFinish") return {player.hasWon(param("stageId"))};
    if (logic == "StageFinishStar") {
        const StageRecord* record = seek(player.state<Progress>().stages, uint32_t(param("stageId")));
        return {record ? record->star : 0, param("star")};
    }
    if (logic == "StageFinishCount") {
        constexpr int ordinary = 1, elite = 2;
        const int type = param("type");
        return {(type != elite) * done(Deed::stageWon) + (type != ordinary) * done(Deed::eliteStageWon), count};
    }
    if (logic == "ActFinishCount")
        return {done(Deed::cashOfficePlayed) + done(Deed::trainingYardPlayed) + done(Deed::competitionPlayed), count};
    if (logic == "SpellLvlupCount") return {done(Deed::spellUpgraded), count};
    if (logic == "BuyGoodsCount") return {done(Deed::goodsBought), count};
    if (logic == "StatisticExceed") return {done(Deed(param("statisticType"))), param("value")};

    if (logic == "AccountLvlup") return {player.account.level, param("level")};
    if (logic == "PartnerCount") return {int64_t(player.team().partners.size()), count};
    if (logic == "AvatarLevelCount")
        return {howManyReach(player.team().heroes, &Fighter::level, param("level")), count};
    if (logic == "AvatarRankCount")
        return {howManyReach(player.team().heroes, &Fighter::geneRank, param("rank")), count};
    if (logic == "PartnerLevelCount")
        return {howManyReach(player.team().partners, &Fighter::level, param("level")), count};
    if (logic == "ClothesRankCount") return {clothesOfRank(player, param("rank")), count};

    if (logic == "ReceiveEnergy") return {hourOf(now()) >= param("fromHour") && hourOf(now()) < param("untilHour")};
    if (logic == "MonthCardReward") return {holdsMonthCard(player, task)};
    return {logic == "GetSweepItem"};
}

bool isLineOpen(Player& player, const TasksLineTemplate& line) {
    if (line.triggerType != openedByLevel) return player.state<TaskBook>().handedOver.contains(line.tmplId);
    const char* function = line.type == storyTasks   ? FunctionName::storyTask
                           : line.type == dailyTasks ? FunctionName::dailyTask
                                                     : FunctionName::dailyReward;
    return player.account.level >= line.paramVal && player.isOpen(function);
}

bool isClaimed(Player& player, const TasksLineTemplate& line, uint32_t task) {
    const TaskBook& book = player.state<TaskBook>();
    const int64_t* day = seek(book.claimedOn, task);
    const DailyCount* first = seek(book.claimed, line.tmplId);
    const auto isBefore = [task](uint32_t other) { return other < task; };  // each line went by its tasks' ids then
    if (!day && first && std::ranges::count_if(line.taskList, isBefore) < first->count) day = &first->day;
    return day && (line.type == storyTasks || !isPast(*day));
}

// The highest of the made-up people leads a guild that anybody may join.
bool canHonourSomebody(Player& player) {
    const auto isAbove = [&player](const std::string& id) {
        return player.turn.player(id).account.level > player.account.level;
    };
    if (isAbove(player.turn.townsfolk().back())) return true;
    const Guild* guild = guildOf(player);
    return guild && std::ranges::any_of(guild->members, [&](const auto& entry) { return isAbove(entry.first); });
}

// A month card's task is there only for those who hold the card, and nobody is asked for what can't be done.
bool isFor(Player& player, const OpenTask& open) {
    const TaskTemplate& task = open.task;
    if (task.logicType == "MonthCardReward") return holdsMonthCard(player, task);
    const bool isHonour =
        task.logicType == "StatisticExceed" && task.getParam("statisticType") == int(Deed::mateHonoured);
    return !isHonour || open.progress.isFinished() || canHonourSomebody(player);
}

// Patrons have their patrol passes from the first level on.
std::optional<OpenTask> openTaskOf(Player& player, const TasksLineTemplate& line) {
    const auto next =
        std::ranges::find_if(line.taskList, [&](uint32_t task) { return !isClaimed(player, line, task); });
    const auto* task = next == line.taskList.end() ? nullptr : getTemplate<TaskTemplate>(*next);
    if (!task) return std::nullopt;
    const bool isPatronsGift = task->logicType == "GetSweepItem" && player.account.vipLevel > 0;
    if (!isPatronsGift && !isLineOpen(player, line)) return std::nullopt;
    const OpenTask open{line, *task, progressOf(player, *task, line.type != storyTasks)};
    return isFor(player, open) ? std::optional(open) : std::nullopt;
}

std::vector<OpenTask> openTasksOf(Player& player) {
    std::vector<OpenTask> open;
    for (const auto& [id, line] : *TemplateManager<TasksLineTemplate>::getInstance())
        if (const auto task = openTaskOf(player, *line)) open.push_back(*task);
    return open;
}

Json taskRecord(const OpenTask& open) {
    return {{"taskLineId", open.line.tmplId},
            {"taskId", open.task.tmplId},
            {"current", std::min(open.progress.current, open.progress.target)},
            {"status", int(open.progress.isFinished())}};
}

// The day's patrol passes go by the VIP level.
Reward rewardOfTask(Player& player, const TaskTemplate& task) {
    Reward reward{.items = {task.items.begin(), task.items.end()}, .exp = task.exp};
    for (const auto& [type, amount] : task.finance) reward.money[currencyName(type)] = amount;
    if (task.superMoney) reward.money[FinanceName::superMoney] += task.superMoney;
    const auto* pass = getTemplate<GoodsTemplate>(ServerConfigTemplate::getInstance()->costPassStagGoodsId);
    const auto* vip = getTemplate<VipTemplate>(player.account.vipLevel);
    if (task.logicType == "GetSweepItem" && pass && vip && reward.items.contains(pass->itemId))
        reward.items[pass->itemId] = vip->sweepCount;
    return reward;
}

Json listTasks(Turn& turn, Ask ask) {
    const int type = ask.number("type", storyTasks, dailyRewards);
    Json list = Json::array();
    for (const OpenTask& open : openTasksOf(turn.me))
        if (open.line.type == type) list.push_back(taskRecord(open));
    return {{"updated", true}, {"list", list}};
}

Json tellWhichAreFinished(Turn& turn, Ask) {
    Json finished = {{"1", false}, {"2", false}, {"3", false}};
    for (const OpenTask& open : openTasksOf(turn.me))
        if (open.progress.isFinished()) finished[std::to_string(open.line.type)] = true;
    return finished;
}

Json claimTask(Turn& turn, Ask ask) {
    const auto& line = ask.row<TasksLineTemplate>("taskLineId");
    const auto open = openTaskOf(turn.me, line);
    require(open && open->progress.isFinished(), Refused::notNow);
    turn.me.state<TaskBook>().claimedOn[open->task.tmplId] = today();
    turn.did(Deed::taskClaimed, 1, open->task.tmplId);
    return with(turn.me.give(rewardOfTask(turn.me, open->task)),
                {{"taskLineId", line.tmplId}, {"taskId", open->task.tmplId}});
}

void tellTasks(Player& player, Json& data) {
    Json& told = data["tasks"] = Json::array();
    for (const OpenTask& open : openTasksOf(player)) told.push_back(taskRecord(open));
}

// A sample account begins with as many tasks of each line behind it as its file says.
void takeClaimedTasks(Player& player, const Json& gifts) {
    for (const auto& [line, count] : gifts.value("claimedTasks", std::map<std::string, int>()))
        for (const unsigned task :
             existing(getTemplate<TasksLineTemplate>(std::stoi(line))).taskList | std::views::take(count))
            player.state<TaskBook>().claimedOn[task] = today();
}

}  // namespace

void handOverTask(Player& player, uint32_t taskId) {
    for (const auto& [id, line] : *TemplateManager<TasksLineTemplate>::getInstance())
        if (std::ranges::count(line->taskList, taskId)) player.state<TaskBook>().handedOver.insert(id);
}

Feature tasksFeature() {
    return {.name = "tasks",
            .operations =
                {
                    tell<MessageTaskIsFinished>(tellWhichAreFinished),
                    tell<MessageTaskInfo>(listTasks),
                    answer<MessageTaskReward>(claimTask),
                },
            .snapshot = tellTasks,
            .welcome = takeClaimedTasks};
}

}  // namespace server
