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
    static BattleRequests* get() { return present; }  // null in a program without a server

    BattleRequests() { present = this; }
    BattleRequests(const BattleRequests&) = delete;
    virtual ~BattleRequests() {
        if (present == this) present = nullptr;
    }

    virtual void startStage(uint32_t stageId, uint32_t actId, int actType) = 0;
    virtual void endStage(const BattleEntranceData& battle) = 0;
    virtual void startClimb(uint64_t avatarId, uint32_t hp) = 0;
    virtual void endClimb(const BattleEntranceData& battle) = 0;
    virtual void startElementInstance(uint32_t stageGroupId, uint32_t index) = 0;
    virtual void endElementInstance(const BattleEntranceData& battle) = 0;
    virtual void monsterAdventure(uint32_t adventureId, uint32_t stageId) = 0;
    virtual void bossAdventure(uint32_t adventureId) = 0;
    virtual void endAdventure(const BattleEntranceData& battle) = 0;
    virtual void challengeGuildStage(const std::string& guildId, uint32_t chapterId, uint32_t stageId,
                                     uint8_t stageIndex) = 0;
    virtual void endGuildStage(const BattleEntranceData& battle,
                               const std::unordered_map<uint32_t, GameObjectHp>* monsterHps) = 0;
    virtual void connectSurvival() = 0;  // to find an opponent; nothing while a connection is open

 private:
    static inline BattleRequests* present = nullptr;
};

}  // namespace qd
