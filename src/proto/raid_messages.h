// The guild's raids: opening a chapter, claiming a stage, fighting its boss, and the queue for what is won. A raid's
// guild is named by its text id throughout.
#pragma once
#include <map>
#include <optional>
#include <unordered_map>

#include "core/GameObject.h"
#include "proto/message.h"
#include "proto/record_readers.h"

namespace qd {

// What is left of a raid's monster.
struct GameObjectHp {
    bool spawned = false;  // it has come in the running battle
    float hp = 0;
};
using RaidMonsters = std::unordered_map<uint32_t, GameObjectHp>;  // by template

struct MsgGuldStageInfo {
    uint8_t stageIndex = 0;
    uint32_t stageId = 0;
    RaidMonsters monsters;
    int64_t endStageTime = 0;  // server seconds; 0: not told
};

// Who has a stage to themselves, and until when.
struct RaidClaim {
    int64_t endPrepareTime = 0;  // server seconds
    Id accountId = 0;            // 0: nobody
    std::string name;
    uint32_t iconId = 0;
    uint16_t level = 0;
};

struct MsgGuildChapterInfo {
    enum Status { open = 1, passed = 2, closed = 3, notTold = 255 };

    uint8_t stageIndex = 255;
    uint8_t status = notTold;
    uint8_t count = 0;  // battles of the player today
    uint32_t chapterId = 0;
    int64_t createTime = 0;          // server seconds
    RaidMonsters monsters;           // of the present stage
    std::optional<RaidClaim> claim;  // on it, if the server tells
};

struct GameGuildRankItem {
    uint16_t rank = 0;
    uint16_t level = 0;
    uint32_t iconId = 0;
    float totalHurt = 0;
    Id accountId = 0;
    std::string name;
};

// A piece of the guild's booty, and who waits for it.
struct GuildRewardItem {
    uint32_t itemId = 0;
    uint16_t stack = 0;
    int16_t position = -1;  // of the account that GameGuild::getAppliedItem() was last asked about
    std::vector<Id> applicants;
};
using GuildRewardItems = std::map<uint32_t, GuildRewardItem>;

RaidMonsters readRaidMonsters(In list);
MsgGuildChapterInfo readRaidChapter(In chapter);
GuildRewardItems readGuildRewardItems(In list);

struct MessageChallengeGuildStage : Message<MessageChallengeGuildStage, 2029> {
    std::string guildId;
    uint32_t chapterId = 0;
    MsgGuldStageInfo stage;

    void write(Body& body) const;
    void read(In in);
};

struct MessageGetGuildChapterInfo : Message<MessageGetGuildChapterInfo, 2030> {
    std::string guildId;
    uint32_t chapterId = 0;  // 0: all
    std::map<uint32_t, MsgGuildChapterInfo> chapters;

    void write(Body& body) const;
    void read(In in);
};

struct MessageEndGuildStage : Message<MessageEndGuildStage, 2031> {
    std::string guildId;
    uint32_t chapterId = 0;
    bool isEnd = false;  // the stage is beaten
    uint32_t localCount = 0;
    MsgGuldStageInfo stage;  // its monsters as the battle has left them

    uint16_t count = 0;
    uint32_t hurt = 0;
    bool isLastStage = true;
    Finances money;
    std::vector<ItemTmp> rewardList;

    void write(Body& body) const;
    void read(In in);
};

struct MessageOpenGuildChapter : Message<MessageOpenGuildChapter, 2036> {
    std::string guildId;
    uint64_t active = 0;  // what the guild has left to open others with
    MsgGuildChapterInfo chapter;

    void write(Body& body) const;
    void read(In in);
};

struct MessagePrepareGuildStage : Message<MessagePrepareGuildStage, 2037> {
    std::string guildId;
    uint32_t chapterId = 0;
    uint32_t stageId = 0;
    uint8_t stageIndex = 0;

    RaidClaim claim;

    void write(Body& body) const;
    void read(In in);
};

struct MessageGuildChapterDamageRank : Message<MessageGuildChapterDamageRank, 2038> {
    std::string guildId;
    uint32_t chapterId = 0;
    std::vector<GameGuildRankItem> rankList;

    void write(Body& body) const;
    void read(In in);
};

// All that has to do with the booty is answered with the whole of it.
template <class M, int Op>
struct GuildBootyMessage : Message<M, Op> {
    std::string guildId;
    GuildRewardItems items;

    void read(In in) {
        guildId = in.at("guildId").text();
        items = readGuildRewardItems(in.at("itemList"));
    }
};

struct MessageApplyGuildRewardItem : GuildBootyMessage<MessageApplyGuildRewardItem, 2032> {
    uint32_t chapterId = 0;
    uint32_t itemId = 0;

    void write(Body& body) const;
};

struct MessageGetGuildRewardItemInfo : GuildBootyMessage<MessageGetGuildRewardItemInfo, 2033> {
    uint32_t chapterId = 0;  // 0: all

    void write(Body& body) const;
};

struct MessageCancelGuildRewardItem : GuildBootyMessage<MessageCancelGuildRewardItem, 2034> {
    uint32_t chapterId = 0;
    uint32_t itemId = 0;

    void write(Body& body) const;
};

struct MessageDistributeRewardItem : GuildBootyMessage<MessageDistributeRewardItem, 2035> {
    std::string accountId;  // of the member who gets it
    uint32_t itemId = 0;

    void write(Body& body) const;
};

// The time to choose a team for a claimed stage is over. The account sends it to itself.
class MessageGuildStagePrepareEnd : public GameMessage {
 public:
    static constexpr int Type = 280;
    static Ref<MessageGuildStagePrepareEnd> create(Id receiverId, Id senderId) {
        return Ref<MessageGuildStagePrepareEnd>::adopt(new MessageGuildStagePrepareEnd(receiverId, senderId));
    }

    Id guildId = 0;
    uint32_t chapterId = 0;
    int stageIndex = 0;

 private:
    MessageGuildStagePrepareEnd(Id receiverId, Id senderId) : GameMessage(Type, receiverId, senderId) {}
};

}  // namespace qd
