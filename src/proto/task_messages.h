// Tasks, the daily sign-in and the statistics of the account.
#pragma once
#include <map>

#include "proto/account_record_readers.h"
#include "proto/message.h"

namespace qd {

// The tasks of one type.
struct MessageTaskInfo : Message<MessageTaskInfo, 256> {
    using Message::Message;

    uint8_t type = 0;      // the reply doesn't say it: whoever asked fills it in
    bool updated = false;  // whether the list is meant
    std::vector<TaskTmp> tasks;

    void write(Body& body) const { body.put("type", uint32_t(type)); }
    void read(In in) {
        in.flag("updated", updated);
        if (!updated) return;
        for (const In task : in.items("list")) tasks.push_back(readTask(task));
    }
};

// Which types have something to collect.
struct MessageTaskIsFinished : Message<MessageTaskIsFinished, 254> {
    using Message::Message;

    std::map<uint8_t, bool> isFinished;

    void read(In in) { isFinished = {{1, in.at("1").yes()}, {2, in.at("2").yes()}, {3, in.at("3").yes()}}; }
};

struct MessageTaskReward : Message<MessageTaskReward, 257> {
    using Message::Message;

    uint32_t taskLineId = 0;
    uint32_t taskId = 0;
    RewardData reward;

    void write(Body& body) const { body.put("taskLineId", taskLineId); }
    void read(In in) {
        in.raw("taskLineId", taskLineId);
        in.get("taskId", taskId);
        in.get("exp", reward.exp);
        in.get<int64_t>("superMoney", reward.superMoney);
        readFinanceList(in.at("finance"), reward);
        readRewardList(in.at("items"), reward);
    }
};

struct MessageSignInInfo : Message<MessageSignInInfo, 274> {
    using Message::Message;

    uint8_t status = 0;
    uint32_t tmplId = 0;  // of the present period
    uint32_t count = 0;   // days signed in
    uint64_t time = 0;

    void read(In in) {
        const In sign = in.at("dailySign");
        sign.get<uint32_t>("count", count);
        in.get<uint32_t>("tmplId", tmplId);
        sign.get<uint32_t>("time", time);
        sign.get("status", status);
    }
};

struct MessageSignInRewardInfo : Message<MessageSignInRewardInfo, 275> {
    using Message::Message;

    std::vector<ItemTmp> items;
    Finances finance;
    int status = 0;
    uint32_t count = 0;
    uint64_t time = 0;

    void read(In in) {
        items = readItems(in.at("item"));
        addFinances(in.at("finance"), finance);
        const In sign = in.at("dailySign");
        sign.get<uint32_t>("count", count);
        sign.get<uint32_t>("time", time);
        sign.get("status", status);
    }
};

struct MessageStatisticsInfo : Message<MessageStatisticsInfo, 302> {
    using Message::Message;

    std::map<uint8_t, StatisticsInfo> info;

    void read(In in) {
        for (const In entry : in.items("info")) {
            StatisticsInfo line;
            entry.raw("type", line.type);
            entry.raw("dayAccount", line.dayAccount);
            entry.raw("dayMax", line.dayMax);
            entry.raw("historyAccount", line.historyAccount);
            entry.raw("historyMax", line.historyMax);
            info.try_emplace(uint8_t(line.type), line);
        }
    }
};

}  // namespace qd
