#include "proto/raid_messages.h"

namespace qd {
namespace {

void writeStage(Body& body, const auto& message, uint8_t stageIndex, uint32_t stageId) {
    body.FIELDS(message.guildId, stageIndex, stageId, message.chapterId);
}

void writeItem(Body& body, const auto& message) { body.FIELDS(message.guildId, message.chapterId, message.itemId); }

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
    in.REQUIRED(claim.endPrepareTime);
    in.idOrZero("currentAccountId", claim.accountId);
    claim.name = in.at("currentAccName").text();
    in.REQUIRED(claim.iconId);
    in.required("currentAccLevel", claim.level);
    return claim;
}

// One that isn't open has no more to tell than that.
MsgGuildChapterInfo readRaidChapter(In in) {
    MsgGuildChapterInfo chapter;
    in.REQUIRED(chapter.chapterId);
    in.required("chapterStatus", chapter.status);
    if (chapter.status != MsgGuildChapterInfo::open) return chapter;
    in.REQUIRED(chapter.createTime);
    if (in.at("count").isNumber()) in.required("count", chapter.count);
    const In stage = in.at("stage");
    stage.REQUIRED(chapter.stageIndex);
    chapter.monsters = readRaidMonsters(stage.at("monsterList"));
    if (stage.at("endPrepareTime")) chapter.claim = readRaidClaim(stage);
    return chapter;
}

GuildRewardItems readGuildRewardItems(In list) {
    GuildRewardItems items;
    for (const In entry : list.items()) {
        GuildRewardItem item;
        entry.REQUIRED(item.itemId);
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
    in.REQUIRED(chapterId, stage.stageIndex, stage.stageId);
    in.optional<int64_t>("endStageTime", stage.endStageTime);
    stage.monsters = readRaidMonsters(in.at("monsters"));
}

void MessageGetGuildChapterInfo::write(Body& body) const { body.FIELDS(guildId, chapterId); }

void MessageGetGuildChapterInfo::read(In in) {
    guildId = in.at("guildId").text();
    for (const In chapter : in.items("chapterList"))
        if (chapter.at("chapterId").isNumber())
            chapters.try_emplace(chapter.at("chapterId").num<uint32_t>(), readRaidChapter(chapter));
}

// The key "monsterObj" comes once for each monster.
void MessageEndGuildStage::write(Body& body) const {
    writeStage(body, *this, stage.stageIndex, stage.stageId);
    body.FIELDS(isEnd, localCount);
    for (const auto& [monsterId, left] : stage.monsters)
        body.obj("monsterObj", [&, &monsterId = monsterId, &left = left] {
            body.FIELDS(monsterId);
            body.put("monsterHp", uint32_t(left.hp));
        });
}

void MessageEndGuildStage::read(In in) {
    guildId = in.at("guildId").text();
    in.REQUIRED(chapterId);
    if (in.at("count").isNumber()) in.required("count", count);
    in.REQUIRED(stage.stageIndex, stage.stageId);
    in.optional<uint32_t>("hurt", hurt);
    if (in.at("moneyType")) money[in.at("moneyType").num<uint32_t>()] = in.at("moneyValue").num<uint32_t>();
    rewardList = readItems(in.at("rewardList"));
    const In monster = in.at("monsterObj");
    if (monster.isObject())
        stage.monsters[monster.at("monsterId").num<uint32_t>()].hp = float(monster.at("monsterHp").num<uint32_t>());
    if (in.at("hasNextStage")) isLastStage = !in.at("hasNextStage").yes();
}

void MessageOpenGuildChapter::write(Body& body) const { body.FIELDS(guildId, chapter.chapterId); }

void MessageOpenGuildChapter::read(In in) {
    guildId = in.at("guildId").text();
    in.REQUIRED(active);
    chapter = readRaidChapter(in.at("chapterInfo"));
}

void MessagePrepareGuildStage::write(Body& body) const { writeStage(body, *this, stageIndex, stageId); }

void MessagePrepareGuildStage::read(In in) {
    guildId = in.at("guildId").text();
    in.REQUIRED(chapterId, stageIndex, stageId);
    claim = readRaidClaim(in);
}

void MessageGuildChapterDamageRank::write(Body& body) const { body.FIELDS(guildId, chapterId); }

void MessageGuildChapterDamageRank::read(In in) {
    guildId = in.at("guildId").text();
    in.REQUIRED(chapterId);
    for (const In entry : in.items("rankList")) {
        GameGuildRankItem& place = rankList.emplace_back();
        entry.REQUIRED(place.rank);
        place.totalHurt = float(entry.at("totalHurt").real());
        entry.idOrZero("accountId", place.accountId);
        entry.REQUIRED(place.iconId, place.level);
        place.name = entry.at("name").text();
    }
}

void MessageApplyGuildRewardItem::write(Body& body) const { writeItem(body, *this); }
void MessageCancelGuildRewardItem::write(Body& body) const { writeItem(body, *this); }

void MessageGetGuildRewardItemInfo::write(Body& body) const { body.FIELDS(guildId, chapterId); }

void MessageDistributeRewardItem::write(Body& body) const { body.FIELDS(guildId, accountId, itemId); }

}  // namespace qd
