// A stage the player may enter, with what the server said its next run drops.
#pragma once

#include <map>
#include <vector>

#include "core/GameObject.h"
#include "world/IdContainer.h"
#include "world/instance/GameInstance.h"

namespace qd {

class GameAccount;
struct StageTemplate;

class GameStage : public GameObject {
 public:
    static Ref<GameStage> create(Id id, const StageTemplate* tmpl, GameAccount* account);

    const StageTemplate* getTemplate() const { return tmpl; }
    uint32_t getTmplId() const;
    GameAccount* getAccount() const { return account; }

    // Battles left today; -1: no limit.
    int getCurCanBattleCount();
    void setCurCanBattleCount(int count, int64_t counted = 0);  // in server seconds; 0: now

    // Battles bought today.
    int getCostCount();
    void setCostCount(int count, int64_t time);  // server seconds

    // Of the next run.
    void addBoxDropItems(const ItemCounts& items);
    const std::vector<ItemCounts>& getBoxDropItems() const { return boxDrops; }
    void setInstanceDropBoxItems() {}
    void setInstanceDropItemList(std::map<uint32_t, std::vector<ItemCounts>> drops) { this->drops = std::move(drops); }
    const std::map<uint32_t, std::vector<ItemCounts>>& getInstanceDropItemList() const { return drops; }
    void setInstanceDropGolds(uint32_t golds) { dropGolds = golds; }
    uint32_t getInstanceDropGolds() const { return dropGolds; }
    void setFleeMonsterList(std::vector<FleeMonster> list) { fleeMonsters = std::move(list); }
    const std::vector<FleeMonster>& getFleeMonsterList() const { return fleeMonsters; }
    void cleanupDropItems();
    // What opening a pack gives, by item and by monster; adds to what is there.
    static void getDropItemListByTmplId(uint32_t packId, ItemCounts& drops);

    bool isFinished() const { return totalTimes != 0; }
    const char* getObjectTypeString() const override { return "GameStage"; }

    int star = 0;             // the best so far
    uint32_t starMarks = 0;   // what they are for, as in BattleEntranceData; 0: not known
    uint64_t totalTimes = 0;  // times it was won
    uint64_t lastBattleTime = 0;
    uint32_t actId = 0;  // the activity it was last started for
    int actType = 0;
    uint32_t randomMonsterTmplId = 0;

    // --- Kept for other callers ---
    static void getDropItemDropTable(const std::vector<StageDropDeclarationTemplate>& declarations,
                                     std::map<uint32_t, std::vector<ItemCounts>>& drops);

 private:
    GameStage(Id id, const StageTemplate* tmpl, GameAccount* account);

    const StageTemplate* tmpl;
    GameAccount* account;
    int canBattleCount;
    int64_t battleCountTime = 0;  // server seconds
    int costCount = 0;
    int64_t costCountTime = 0;  // likewise
    std::map<uint32_t, std::vector<ItemCounts>> drops;
    std::vector<ItemCounts> boxDrops;
    std::vector<FleeMonster> fleeMonsters;
    uint32_t dropGolds = 0;
};

class GameStageContainer {
 public:
    bool addGameStage(GameStage* stage);
    GameStage* getGameStageByTmplId(uint32_t tmplId) const;
    void forEachGameStage(auto each) const { all.forEach(each); }
    void clearGameStageContainer();

    // Where a stage lies on the map. Chapters are numbered from 1; -1 when it is on none.
    struct Place {
        bool isElite = false;
        int chapterId = -1;
        int index = -1;
    };
    static Place getStageInfoByTmplId(uint32_t tmplId);
    int getCostCountLimitByTmplId(uint32_t tmplId) const;  // -1 for a stage that isn't open
    // The last open stage on the way through the map, or through one chapter.
    GameStage* getRecentlyUnlockGameStage(bool elite, int chapterId = -1, int maxLevel = -1) const;
    int getRecentlyUnlockSelectChapterId(bool elite, int maxLevel) const;

    // --- Kept for other callers ---
    GameStage* getGameStage(Id id) const { return all.get(id); }
    bool getIsAllStageUnlockByChapter(bool elite, int chapterId) const;  // open and won

 private:
    IdContainer<GameStage> all;
    std::map<uint32_t, Id> byTemplate;
};

}  // namespace qd
