// Shared small types of the battle. Game space: x along the ground, y height, z depth.
#pragma once

#include <cstdint>

#include "core/geometry.h"  // GamePosition, Point2D

namespace qd {

using Id = uint64_t;

// Two ends of a range, or a box on the ground (width, depth).
struct Range2D {
    float x = 0, y = 0;
    bool operator==(const Range2D&) const = default;
};

struct GameRect {
    float x = 0, y = 0, width = 0, height = 0;

    // The edges belong to the rectangle.
    bool contains(float px, float py) const { return px >= x && px <= x + width && py >= y && py <= y + height; }
    bool intersects(const GameRect& o) const {
        return x <= o.x + o.width && o.x <= x + width && y <= o.y + o.height && o.y <= y + height;
    }
};

using GameOrientation = int;  // 1 faces right, -1 left

enum InstanceState { INSTANCE_CREATED, INSTANCE_RUNNING, INSTANCE_WON, INSTANCE_LOST };

// What a spell, an effect or a fighter aims at, seen from the asker; values combine.
enum TargetMask { TARGET_ENEMY = 1, TARGET_ALLIED_MONSTER = 2, TARGET_SELF = 4, TARGET_ALLY = 8 };

enum ObjectKind {
    KIND_EFFECT = 100,
    KIND_SPELL = 101,
    KIND_INSTANCE = 102,
    KIND_INSTANCE_OBJECTIVE = 103,
    KIND_GENE = 104,
    KIND_WEAPON = 105,
    KIND_SCENE = 106,
    KIND_SECTION = 107,
    KIND_TRIGGER = 108,
    KIND_ACCOUNT = 109,
    KIND_PARTNER_EQUIP = 110,
    KIND_ITEM = 111,
    KIND_INSTANCE_MILESTONE = 112,
    KIND_DROP_ITEM = 113,
    KIND_STAGE = 114,
    KIND_ACTION = 115,
    KIND_ACTIVITY = 116,
    KIND_PARTNER_WEAPON = 117,
    KIND_CLOTHES = 118,
    KIND_CODER = 119,
    KIND_STAR_EVALUATION = 120,
    KIND_SHOP = 122,
    KIND_INSTANCE_FAIL = 124,
    KIND_CLIMB_TOWER = 126,
    KIND_RANK_BOARD = 127,
    KIND_ELEMENT_INSTANCE = 128,
    KIND_CHAT_MSG = 129,
    KIND_GUILD_CHAPTER = 130,
    KIND_SURVIVAL_CHALLENGE = 131,
    KIND_PARTNER_TASK = 132,
    KIND_MALL_SHELF = 133,
    KIND_AVATAR = 200,
    KIND_MONSTER = 201,
    KIND_PARTNER = 203,
    KIND_BULLET = 204,
    KIND_SPELL_THROW_OBJECT = 205,
};

}  // namespace qd
