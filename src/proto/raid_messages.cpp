#include "proto/raid_messages.h"

namespace qd {
namespace {

template <class M>
void writeStage(Body& body, const M& message, uint8_t stageIndex, uint32_t stageId) {
    body.put("guildId", message.guildId);
    body.put("stageIndex", stageIndex);
    body.put("stageId", stageId);
    body.put("chapterId", message.chapterId);
}

template <class M>
void writeItem(Body& body, const M& message) {
    body.put("guildId", message.guildId);
    body.put("chapterId", message.chapterId);
    body.put("itemId", message.itemId);
}

}  // namespace

// --- Records ---

RaidMonsters readRaidMonsters(In list) {
    RaidMonsters monsters;
    for (const In monster : list.items())
        monsters.try_emplace(monster.at("monsterId").num<uint32_t>(),
                             GameObjectHp{.hp = float(monster.at("monsterHp").num<uint32_t>())});
    return monsters;
}

static RaidClaim readRaidClaim(In in) {
    RaidClaim claim;
    in.required("endPrepareTime", claim.endPrepareTime);
    in.idOrZero("currentAccountId", claim.accountId);
    claim.name = in.at("currentAccName").text();
    in.required("iconId", claim.iconId);
    in.required("currentAccLevel", claim.level);
    return claim;
}

// One that isn't open has no more to tell than that.
MsgGuildChapterInfo readRaidChapter(In in) {
    MsgGuildChapterInfo chapter;
    in.required("chapterId", chapter.chapterId);
    in.required("chapterStatus", chapter.status);
    if (chapter.status != MsgGuildChapterInfo::open) return chapter;
    in.required("createTime", chapter.createTime);
    if (in.at("count").isNumber()) in.required("count", chapter.count);
    const In stage = in.at("stage");
    stage.required("stageIndex", chapter.stageIndex);
    chapter.monsters = readRaidMonsters(stage.at("monsterList"));
    if (stage.at("endPrepareTime")) chapter.claim = readRaidClaim(stage);
    return chapter;
}

GuildRewardItems readGuildRewardItems(In list) {
    GuildRewardItems items;
    for (const In entry : list.items()) {
        GuildRewardItem item;
        entry.required("itemId", item.itemId);
        if (entry.at("stack")) entry.required("stack", item.stack);
        for (const In applicant : entry.items("applicants")) item.applicants.push_back(applicant.id());
        items.try_emplace(item.itemId, item);
    }
    return items;
}

// --- Messages ---

void MessageChallengeGuildStage::write(Body& body) const { writeStage(body, *this, stage.stageIndex, stage.stageId); }

void MessageChallengeGuildStage::read(In in) {
    guildId = in.at("guildId").text();
    in.required("chapterId", chapterId);
    in.required("stageIndex", stage.stageIndex);
    in.required("stageId", stage.stageId);
    in.optional<int64_t>("endStageTime", stage.endStageTime);
    stage.monsters = readRaidMonsters(in.at("monsters"));
}

void MessageGetGuildChapterInfo::write(Body& body) const {
    body.put("guildId", guildId);
    body.put("chapterId", chapterId);
}

void MessageGetGuildChapterInfo::read(In in) {
    guildId = in.at("guildId").text();
    for (const In chapter : in.items("chapterList"))
        if (chapter.at("chapterId").isNumber())
            chapters.try_emplace(chapter.at("chapterId").num<uint32_t>(), readRaidChapter(chapter));
}

// The key "monsterObj" comes once for each monster.
void MessageEndGuildStage::write(Body& body) const {
    writeStage(body, *this, stage.stageIndex, stage.stageId);
    body.put("isEnd", isEnd);
    body.put("localCount", localCount);
    for (const auto& [monsterId, left] : stage.monsters)
        body.obj("monsterObj", [&, &monsterId = monsterId, &left = left] {
            body.put("monsterId", monsterId);
            body.put("monsterHp", uint32_t(left.hp));
        });
}

void MessageEndGuildStage::read(In in) {
    guildId = in.at("guildId").text();
    in.required("chapterId", chapterId);
    if (in.at("count").isNumber()) in.required("count", count);
    in.required("stageIndex", stage.stageIndex);
    in.required("stageId", stage.stageId);
    in.optional<uint32_t>("hurt", hurt);
    if (in.at("moneyType")) money[in.at("moneyType").num<uint32_t>()] = in.at("moneyValue").num<uint32_t>();
    rewardList = readItems(in.at("rewardList"));
    const In monster = in.at("monsterObj");
    if (monster.isObject())
        stage.monsters[monster.at("monsterId").num<uint32_t>()].hp = float(monster.at("monsterHp").num<uint32_t>());
    if (in.at("hasNextStage")) isLastStage = !in.at("hasNextStage").yes();
}

void MessageOpenGuildChapter::write(Body& body) const {
    body.put("guildId", guildId);
    body.put("chapterId", chapter.chapterId);
}

void MessageOpenGuildChapter::read(In in) {
    guildId = in.at("guildId").text();
    in.required("active", active);
    chapter = readRaidChapter(in.at("chapterInfo"));
}

void MessagePrepareGuildStage::write(Body& body) const { writeStage(body, *this, stageIndex, stageId); }

void MessagePrepareGuildStage::read(In in) {
    guildId = in.at("guildId").text();
    in.required("chapterId", chapterId);
    in.required("stageIndex", stageIndex);
    in.required("stageId", stageId);
    claim = readRaidClaim(in);
}

void MessageGuildChapterDamageRank::write(Body& body) const {
    body.put("guildId", guildId);
    body.put("chapterId", chapterId);
}

void MessageGuildChapterDamageRank::read(In in) {
    guildId = in.at("guildId").text();
    in.required("chapterId", chapterId);
    for (const In entry : in.items("rankList")) {
        GameGuildRankItem& place = rankList.emplace_back();
        entry.required("rank", place.rank);
        place.totalHurt = float(entry.at("totalHurt").real());
        entry.idOrZero("accountId", place.accountId);
        entry.required("iconId", place.iconId);
        entry.required("level", place.level);
        place.name = entry.at("name").text();
    }
}

void MessageApplyGuildRewardItem::write(Body& body) const { writeItem(body, *this); }
void MessageCancelGuildRewardItem::write(Body& body) const { writeItem(body, *this); }

void MessageGetGuildRewardItemInfo::write(Body& body) const {
    body.put("guildId", guildId);
    body.put("chapterId", chapterId);
}

void MessageDistributeRewardItem::write(Body& body) const {
    body.put("guildId", guildId);
    body.put("accountId", accountId);
    body.put("itemId", itemId);
}

}  // namespace qd
