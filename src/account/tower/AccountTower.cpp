/*
 * Passes the server's replies about the climbing tower on to the account's one tower object. That
 * object doesn't exist until the first getClimbInfo reply creates it, so every other method that
 * uses it does nothing before then.
 */
#include "account/tower/AccountTower.h"

#include "Classes/Template/PayTemplate.h"
#include "account/GameAccount.h"
#include "proto/replies.h"
#include "world/GameWorld.h"

namespace qd {

void AccountTower::leaveBattle() {
    if (tower) tower->inBattle = false;
}

void AccountTower::beginDay() {
    if (tower) tower->beginDay();
}

// Gives the first level, in the order of the table, that grants more than one reset; a grant of
// just 1 doesn't count. 0 means that no level does.
int AccountTower::getResetClimbTowerCountOpenLevel() {
    for (const auto& [level, vip] : *TemplateManager<VipTemplate>::getInstance()) {
        if (vip->resetClimbTowerCount > 1) return int(level);
    }
    return 0;
}

void AccountTower::handle_getClimbInfo(MessageGetClimbInfo& reply) {
    // Later replies refill the same object, so pointers to it stay good. Creation can fail, hence
    // the second test.
    if (!tower) tower = GameClimbTower::create(GameWorld::getInstance()->newId(ObjectKind::ClimbTower), 1, &account);
    if (tower) tower->getClimbInfo(reply);
}

void AccountTower::handle_startClimb(MessageStartClimb& reply) {
    if (tower) tower->startClimb(reply);
}

void AccountTower::handle_endClimb(MessageEndClimb& reply) {
    if (tower) tower->endClimb(reply);
}

void AccountTower::handle_climbReceiveReward(MessageClimbReceiveReward& reply) {
    if (tower) tower->climbReceiveReward(reply);
}

void AccountTower::handle_resetClimb(MessageResetClimb& reply) {
    if (tower) tower->resetClimb(reply);
}

// Only the handler is named, so its parameter type decides which reply it gets.
void AccountTower::addReplies(Replies& replies) {
    replies.on(&AccountTower::handle_getClimbInfo);
    replies.on(&AccountTower::handle_startClimb);
    replies.on(&AccountTower::handle_endClimb);
    replies.on(&AccountTower::handle_climbReceiveReward);
    replies.on(&AccountTower::handle_resetClimb);
}

}  // namespace qd
