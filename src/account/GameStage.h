// A stage the player may enter, with what the server said its next run drops.
#pragma once

#include <map>
#include <vector>

#include "core/GameObject.h"
#include "world/GameInstance.h"
#include "world/IdContainer.h"

namespace qd {

class GameAccount;
struct StageTemplate;

class GameStage : public GameObject {
 public:
    static Ref<GameStage> create(Id id, const StageTemplate* tmpl, GameAccount* account);

    const StageTemplate* getTemplate() const { return template_; }
    uint32_t getTmplId() const;
    GameAccount* getAccount() const { return account_; }

    // Battles left today; -1: no limit.
    int getCurCanBattleCount();
    void setCurCanBattleCount(int count);

    // Of the next run.
    void addBoxDropItems(const ItemCounts& items);
    const std::vector<ItemCounts>& getBoxDropItems() const { return boxDrops_; }
    void setInstanceDropBoxItems() {}
    void setInstanceDropItemList(std::map<uint32_t, std::vector<ItemCounts>> drops) { drops_ = std::move(drops); }
    const std::map<uint32_t, std::vector<ItemCounts>>& getInstanceDropItemList() const { return drops_; }
    void setInstanceDropGolds(uint32_t golds) { dropGolds_ = golds; }
    uint32_t getInstanceDropGolds() const { return dropGolds_; }
    void setFleeMonsterList(std::vector<FleeMonster> list) { fleeMonsters_ = std::move(list); }
    const std::vector<FleeMonster>& getFleeMonsterList() const { return fleeMonsters_; }
    void cleanupDropItems();

    int star = 0;             // the best so far
    uint64_t totalTimes = 0;  // times it was won
    uint64_t lastBattleTime = 0;
    uint32_t actId = 0;  // the activity it was last started for
    int actType = 0;
    uint32_t randomMonsterTmplId = 0;

 private:
    GameStage(Id id, const StageTemplate* tmpl, GameAccount* account);

    const StageTemplate* template_;
    GameAccount* account_;
    int canBattleCount_;
    int64_t battleCountTime_ = 0;  // server seconds
    std::map<uint32_t, std::vector<ItemCounts>> drops_;
    std::vector<ItemCounts> boxDrops_;
    std::vector<FleeMonster> fleeMonsters_;
    uint32_t dropGolds_ = 0;
};

class GameStageContainer {
 public:
    bool addGameStage(GameStage* stage);
    GameStage* getGameStage(Id id) const { return all_.get(id); }
    GameStage* getGameStageByTmplId(uint32_t tmplId) const;
    template <class Each>
    void forEachGameStage(Each each) const {
        all_.forEach(each);
    }
    void clearGameStageContainer();

 private:
    IdContainer<GameStage> all_;
    std::map<uint32_t, Id> byTemplate_;
};

}  // namespace qd
