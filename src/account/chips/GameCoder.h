#pragma once

#include "core/GameObject.h"

namespace qd {

class GameAccount;
struct CoderTemplate;

// Somebody who rewrites chips, and gets better at it: up to the last level for which the table has odds.
class GameCoder : public GameObject {
 public:
    static Ref<GameCoder> create(Id id, uint32_t tmplId, GameAccount* account);  // null without record or account
    const char* getObjectTypeString() const override { return "GameCoder"; }

    const CoderTemplate* getTemplate() const { return coderTemplate; }
    GameAccount* getOwner() const { return owner; }
    uint16_t getLevel() const { return level; }
    uint64_t getExp() const { return exp; }
    uint64_t getUpgradeExp() const;  // out of reach where the table has none
    bool addExp(uint64_t amount);    // false at the highest level, where it only gathers

 private:
    GameCoder(Id id, const CoderTemplate* tmpl, GameAccount* account)
        : GameObject(id), coderTemplate(tmpl), owner(account) {}
    bool isAtItsLimit() const;

    const CoderTemplate* coderTemplate;
    GameAccount* owner;
    uint64_t exp = 0;
    uint16_t level = 0;
};

}  // namespace qd
