// Fighters made to order, for battles without a player's account or a server.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace qd {

class GameAvatar;
class GameWorld;

struct Lineup {
    uint32_t avatar = 1;
    uint32_t weapon = 0;  // 0: the avatar's own, or the first private one
    uint32_t secondWeapon = 0;
    int level = 1;
    int star = 0;
    std::vector<uint32_t> partners;  // the first two attack, the others assist
};

// What a player has who comes to the stages of that level in the story's own pace; without partners.
Lineup fairLineup(int level);

// The stage with this id or, where there is none, the one with this number in the story: 1 is the first.
uint32_t storyStage(uint32_t number);

// Ids steer monsters a little, so a run repeats only in a world that counts them from the start. It becomes the current
// one.
std::unique_ptr<GameWorld> freshWorld(uint16_t serverId);

// A new current account with these fighters. Null when a record is missing.
GameAvatar* recruitLineup(const Lineup&);

}  // namespace qd
