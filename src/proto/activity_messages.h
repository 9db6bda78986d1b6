// Daily activities and competitions.
#pragma once

#include "proto/message.h"
#include "proto/record_readers.h"

namespace qd {

// A line of a competition's board.
struct ActBoard {
    int ranking = 0;  // from 1
    uint32_t score = 0;
    std::string name;
    std::string sociatyName;  // of the guild
};

// An activity that is open now.
struct ActZone {
    uint32_t actId = 0;
    uint32_t zoneId = 0;  // its place among them
    int64_t endTime = 0;  // server seconds
};

// What a player has used up of a daily activity.
struct ActExtraInfo {
    uint32_t actId = 0;
    int times = 0;
    int64_t updateTime = 0;
};

// A reward for points that was collected.
struct ActScoreRewardInfo {
    uint32_t actId = 0;
    uint32_t rewardId = 0;
};

inline std::vector<ActZone> readZones(In list) {
    std::vector<ActZone> zones;
    for (const In entry : list.items()) {
        ActZone& zone = zones.emplace_back();
        entry.OPTIONAL(zone.actId, zone.zoneId);
        entry.optional<int64_t>("endTime", zone.endTime);
    }
    return zones;
}

// Where the player stands in a competition.
struct MessageActMyInfo : Message<MessageActMyInfo, 2002> {
    static constexpr int unranked = -1;

    uint32_t actId = 0;
    int score = 0;
    int ranking = unranked;
    uint32_t partnerId = 0;  // who brings more points there today
    int prizes = 0;          // for points, that wait to be claimed

    void write(Body& body) const { body.FIELDS(actId); }
    void read(In in) {
        lacksAnswer = !in.optional("actId", actId);
        in.OPTIONAL(score, ranking, partnerId, prizes);
    }
};

struct MessageActBoard : Message<MessageActBoard, 2001> {
    uint32_t actId = 0;
    uint32_t min = 0;  // the ranks that are asked for
    uint32_t max = 0;
    std::vector<ActBoard> data;

    void write(Body& body) const { body.FIELDS(actId, min, max); }
    void read(In in) {
        in.REQUIRED(actId);
        for (const In line : in.items("data")) {
            ActBoard& row = data.emplace_back();
            line.optional<uint32_t>("score", row.score);
            line.OPTIONAL(row.name, row.sociatyName, row.ranking);
        }
    }
};

struct MessageActCompetition : Message<MessageActCompetition, 310> {
    std::vector<ActZone> list;

    void read(In in) { list = readZones(in.at("list")); }
};

struct MessageActZone : Message<MessageActZone, 214> {
    std::vector<ActZone> list;

    void read(In in) { list = readZones(in.at("list")); }
};

struct MessageActExtraInfo : Message<MessageActExtraInfo, 237> {
    std::vector<ActExtraInfo> list;

    void read(In in) {
        for (const In entry : in.items("list")) {
            ActExtraInfo& info = list.emplace_back();
            entry.OPTIONAL(info.actId, info.times);
            entry.optional<int64_t>("updateTime", info.updateTime);
        }
    }
};

struct MessageActScoreRewardInfo : Message<MessageActScoreRewardInfo, 241> {
    std::vector<ActScoreRewardInfo> list;

    void read(In in) {
        for (const In entry : in.items("list")) {
            ActScoreRewardInfo& info = list.emplace_back();
            entry.OPTIONAL(info.actId, info.rewardId);
        }
    }
};

struct MessageActGetScoreReward : Message<MessageActGetScoreReward, 213> {
    uint32_t actId = 0;
    uint32_t rewardId = 0;
    std::vector<ItemTmp> items;
    Finances finances;

    void write(Body& body) const { body.FIELDS(actId, rewardId); }
    void read(In in) {
        in.OPTIONAL(rewardId);
        items = readItems(in.at("reward").at("item"));
        addFinances(in.at("reward").at("finance"), finances);
    }
};

}  // namespace qd
