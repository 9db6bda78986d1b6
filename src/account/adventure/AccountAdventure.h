#pragma once

#include "account/AccountFeature.h"
#include "account/GameStage.h"
#include "proto/adventure_messages.h"

namespace qd {

// The adventures that the player has opened, and the one that is being played. Also the plain counters by type, of
// which the first counts the day's adventures.
class AccountAdventure : public AccountFeature {
 public:
    enum CountType : uint32_t { openings = 1 };
    static constexpr int stagesBeforeBoss = 3;

    using AccountFeature::AccountFeature;
    static void addReplies(Replies& replies);
    void beginDay() override { counts.erase(openings); }
    void onClean() override { releaseAdventureStage(); }

    uint32_t getCurrentAdventureId() const { return adventureId; }  // 0: none
    uint32_t getCurrentDifficultyId() const { return difficultyId; }
    bool isOpenAdventure() const { return openAdventure() != nullptr; }
    bool isMonsterStageComplete() const;  // of the open one; false without any
    // Of one that was told; 0 and nothing for any other.
    uint32_t getAdventureBossId(uint32_t adventureId) const;
    const std::map<uint32_t, bool>& getAdventureMonsterList(uint32_t adventureId) const;

    // The stage of the running battle. It is on no map, and is made for each battle anew.
    GameStage* getAdventureStage() const { return stage; }
    GameStage* createAdventureStage(uint32_t stageId);  // null for an unknown one
    void releaseAdventureStage();

    uint32_t getCountType(uint32_t type) const;
    void setCountType(uint32_t type, uint32_t count) { counts[type] = count; }

    void handle_getAdventureInfo(MessageGetAdventureInfo&);
    void handle_openAdventure(MessageOpenAdventure&);
    void handle_closeAdventure(MessageCloseAdventure&);
    void handle_monsterAdventure(MessageMonsterAdventure&);
    void handle_bossAdventure(MessageBossAdventure&);
    void handle_adventureEnd(MessageAdventureEnd&);
    void handle_getTypeCount(MessageGetTypeCount& reply);

 private:
    const AdventureInfo* openAdventure() const;
    const AdventureInfo* find(uint32_t adventureId) const;
    void start(ServerMessage& reply, const AdventureBattle& battle, uint32_t stageId);
    void recordWin(uint32_t adventureId);

    std::map<uint32_t, AdventureInfo> adventures;
    uint32_t adventureId = 0;
    uint32_t difficultyId = 0;
    uint32_t lastStageId = 0;
    Ref<GameStage> stage;
    std::map<uint32_t, uint32_t> counts;
};

}  // namespace qd
