// Tasks, the daily sign-in and the statistics of the account.
#pragma once
#include <map>

#include "proto/account_record_readers.h"
#include "proto/message.h"

namespace qd {

// The tasks of one type.
struct MessageTaskInfo : Message<MessageTaskInfo, 256> {
    uint8_t type = 0;      // the reply doesn't say it: whoever asked fills it in
    bool updated = false;  // whether the list is meant
    std::vector<TaskTmp> tasks;

    void write(Body& body) const { body.put("type", uint32_t(type)); }
    void read(In in) {
        in.flagOrFalse("updated", updated);
        // An empty list after this return means that the reply brought no list, not that there are
        // no tasks. Check updated before replacing tasks that are already held.
        if (!updated) return;
        for (const In task : in.items("list")) tasks.push_back(readTask(task));
    }
};

// Which types have something to collect.
struct MessageTaskIsFinished : Message<MessageTaskIsFinished, 254> {
    std::map<uint8_t, bool> isFinished;

    // Assigns the whole map, so after a read it has exactly the keys 1, 2 and 3, whatever it held
    // before.
    void read(In in) { isFinished = {{1, in.at("1").yes()}, {2, in.at("2").yes()}, {3, in.at("3").yes()}}; }
};

struct MessageTaskReward : Message<MessageTaskReward, 257> {
    uint32_t taskLineId = 0;
    uint32_t taskId = 0;
    RewardData reward;

    void write(Body& body) const { body.FIELDS(taskLineId); }
    // The reward is put together from four places: exp and superMoney are keys of the reply
    // itself, while finance and items go through the shared readers into the same RewardData.
    void read(In in) {
        in.REQUIRED(taskLineId);
        in.OPTIONAL(taskId, reward.exp);
        in.optional<int64_t>("superMoney", reward.superMoney);
        readFinanceList(in.at("finance"), reward);
        readRewardList(in.at("items"), reward);
    }
};

struct MessageSignInInfo : Message<MessageSignInInfo, 274> {
    uint8_t status = 0;
    uint32_t tmplId = 0;  // of the present period
    uint32_t count = 0;   // days signed in
    uint64_t time = 0;

    // Count, time and status lie in the nested dailySign object, but the template id is a key of
    // the reply itself.
    void read(In in) {
        const In sign = in.at("dailySign");
        sign.optional<uint32_t>("count", count);
        in.optional<uint32_t>("tmplId", tmplId);
        sign.optional<uint32_t>("time", time);
        sign.OPTIONAL(status);
    }
};

struct MessageSignInRewardInfo : Message<MessageSignInRewardInfo, 275> {
    std::vector<ItemTmp> items;
    Finances finance;
    int status = 0;
    uint32_t count = 0;
    uint64_t time = 0;

    // What the sign-in has given comes from the top of the reply, and the new state of the sign-in
    // from dailySign, with the same three keys that MessageSignInInfo reads there.
    void read(In in) {
        items = readItems(in.at("item"));
        addFinances(in.at("finance"), finance);
        const In sign = in.at("dailySign");
        sign.optional<uint32_t>("count", count);
        sign.optional<uint32_t>("time", time);
        sign.OPTIONAL(status);
    }
};

struct MessageStatisticsInfo : Message<MessageStatisticsInfo, 302> {
    std::map<uint8_t, StatisticsInfo> info;

    void read(In in) {
        for (const In entry : in.items("info")) {
            // A fresh line for each entry, so no value carries over from the one before.
            StatisticsInfo line;
            entry.REQUIRED(line.type, line.dayAccount, line.dayMax, line.historyAccount, line.historyMax);
            // Keyed by the type that the entry itself names. If a type comes twice, the first
            // entry stays.
            info.try_emplace(uint8_t(line.type), line);
        }
    }
};

}  // namespace qd
