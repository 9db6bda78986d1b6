#pragma once

#include <vector>

#include "Classes/Template/GuildTemplate.h"
#include "proto/raid_messages.h"

namespace qd {

// A stage of a raid: bosses whose wounds stay until they are down. Copies are snapshots; chapter and index find the
// present one.
class GameGuildStage {
 public:
    GameGuildStage(const GuildChapterTemplate& chapter, uint8_t index);

    const GuildStageTemplate& getTemplate() const { return *tmpl; }
    uint32_t getChapterId() const { return chapterId; }
    uint8_t getIndex() const { return index; }

    double getTotalHp() const { return totalHp; }
    double getLastTotalHp() const;  // what is left of it
    float getPercent() const;       // of the way to victory
    void saveLastPercent() { lastPercent = getPercent(); }
    float getLastPercent() const { return lastPercent; }

    RaidMonsters monsters;
    RaidClaim claim;           // or the last one
    int64_t endStageTime = 0;  // of the running battle; 0: not told

    // --- Kept for other callers ---
    void resetProgress();

 private:
    const GuildStageTemplate* tmpl;
    uint32_t chapterId;
    uint8_t index;
    double totalHp = 0;
    float lastPercent = 0;
};

// A chapter of raids, open for some days once the guild has paid for it.
class GameGuildChapter {
 public:
    explicit GameGuildChapter(const GuildChapterTemplate& tmpl);

    const GuildChapterTemplate& getTemplate() const { return *tmpl; }
    uint32_t getChapterId() const { return static_cast<uint32_t>(tmpl->tmplId); }

    void initWithData(const MsgGuildChapterInfo& info);
    bool isOpen() const { return status == MsgGuildChapterInfo::open; }
    bool isPassed() const { return status == MsgGuildChapterInfo::passed; }
    int getStageIndex() const { return stageIndex; }  // of the stage that is being fought for
    int64_t getEndTime() const;                       // server seconds
    float getPercent() const;

    std::vector<GameGuildStage>& getStages() { return stages; }
    GameGuildStage* getStageByIndex(int index);      // null when there is none
    std::vector<uint32_t> getRewardItemIds() const;  // what may be won, each once, by id

    uint16_t count = 0;  // the player's battles of today
    std::vector<GameGuildRankItem> damageRanking;

 private:
    const GuildChapterTemplate* tmpl;
    std::vector<GameGuildStage> stages;
    int status = MsgGuildChapterInfo::closed;
    int stageIndex = 0;
    int64_t createTime = 0;
};

// All chapters, by their ids, and the stage in which the player fights.
class GameGuildChapterManager {
 public:
    GameGuildChapterManager();

    std::vector<GameGuildChapter>& getChapters() { return chapters; }
    GameGuildChapter* getChapterInfoByTmplId(uint32_t tmplId);  // null when there is none
    GameGuildStage* findStage(uint32_t chapterId, int index);   // likewise

    void setFightingStage(const GameGuildStage& stage) { fighting = {stage.getChapterId(), stage.getIndex()}; }
    GameGuildStage* getFightingStage() { return findStage(fighting.first, fighting.second); }

 private:
    std::vector<GameGuildChapter> chapters;
    std::pair<uint32_t, int> fighting{0, -1};
};

}  // namespace qd
