// The trials: a group of stages for each element, open on some days for a few tries.
#pragma once

#include "Classes/Template/ElementInstanceTemplate.h"
#include "account/trials/events.h"
#include "core/GameObject.h"
#include "proto/mode_messages.h"

namespace qd {

class GameAccount;

class GameElementInstance : public GameObject {
 public:
    static Ref<GameElementInstance> create(Id id, GameAccount* account);  // null without an account
    const char* getObjectTypeString() const override { return "GameElementInstance"; }

    static const ElementStage* getStage(uint32_t groupId, int index);  // null when there is none
    bool isInstanceOpen(uint32_t groupId) const { return groups.contains(groupId); }
    int getInstanceCount(uint32_t groupId) const;  // tries left today
    uint32_t getInstanceStar(uint32_t groupId, uint32_t stageId) const;
    uint32_t getStarMarks(uint32_t groupId, uint32_t stageId) const;  // what those are for; 0: not known
    bool isSweep() const;                                             // the account is high enough to send a patrol
    bool checkCrossDay() const;                                       // what it knows is from yesterday

    void beginDay();  // all tries are back; which trials are open only the server knows
    void getElementInstance(const MessageGetElementInstance& reply);
    void startElementInstance(MessageStartElementInstance& reply);
    void endElementInstance(const MessageEndElementInstance& reply);
    void sweepElementInstance(const MessageSweepElementInstance& reply);

 private:
    GameElementInstance(Id id, GameAccount* account) : GameObject(id), account(account) {}
    // Only for a group that is open.
    void setInstanceCount(uint32_t groupId, int count);
    void setInstanceStar(uint32_t groupId, uint32_t stageId, uint32_t star);  // the best stays

    GameAccount* account;
    std::map<uint32_t, ElementInfo> groups;
    uint64_t informedAt = 0;  // server seconds
};

}  // namespace qd
