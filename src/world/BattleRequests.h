#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>

namespace qd {

struct BattleEntranceData;
struct GameObjectHp;

// What the rules ask of the game server when a battle begins and ends. The network handler answers for it.
class BattleRequests {
 public:
    // In a program without a server nobody answers.
    static BattleRequests& get() {
        if (!present) {
            static BattleRequests nobody;
            present = &nobody;
        }
        return *present;
    }

    BattleRequests() { present = this; }
    BattleRequests(const BattleRequests&) = delete;
    virtual ~BattleRequests() {
        if (present == this) present = nullptr;
    }

    virtual void startStage(uint32_t stageId, uint32_t actId, int actType) {}
    virtual void endStage(const BattleEntranceData& battle) {}
    virtual void startClimb(uint64_t avatarId, uint32_t hp) {}
    virtual void endClimb(const BattleEntranceData& battle) {}
    virtual void startElementInstance(uint32_t stageGroupId, uint32_t index) {}
    virtual void endElementInstance(const BattleEntranceData& battle) {}
    virtual void monsterAdventure(uint32_t adventureId, uint32_t stageId) {}
    virtual void bossAdventure(uint32_t adventureId) {}
    virtual void endAdventure(const BattleEntranceData& battle) {}
    virtual void challengeGuildStage(const std::string& guildId, uint32_t chapterId, uint32_t stageId,
                                     uint8_t stageIndex) {}
    virtual void endGuildStage(const BattleEntranceData& battle,
                               const std::unordered_map<uint32_t, GameObjectHp>* monsterHps) {}
    virtual void connectSurvival() {}  // to find an opponent; nothing while a connection is open

 private:
    static inline BattleRequests* present = nullptr;
};

}  // namespace qd
