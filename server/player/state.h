// What every feature needs of a player. Records speak the snapshot's words: Json(hero) is what a reply tells of one.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "frame/Deed.h"
#include "frame/days.h"

namespace server {

struct Account {
    static constexpr const char* kind = "account";
    std::string gId;
    std::string name;
    int level = 1;
    uint64_t exp = 0;
    int vipLevel = 0;
    int64_t vipPoints = 0;
    unsigned faceNow = 1;
    int expandTimes = 0;  // of the chip cabinet
    bool isOpenBarrage = true;
    int upNameStatus = 1;  // 1: the first name is still to be chosen
    int64_t upNameTime = 0;
    int64_t createTime = 0;
    int64_t loginTime = 0;  // or when the player has last asked anything, to the minute
    bool isTownsfolk = false;
    std::map<std::string, int64_t> money;     // by currency; only Player changes it
    std::map<std::string, int64_t> recovery;  // since when energy and vigour are on their way back
    std::map<unsigned, int64_t> monthCards;   // when each ends
    STORED(Account, gId, name, level, exp, vipLevel, vipPoints, faceNow, expandTimes, isOpenBarrage, upNameStatus,
           upNameTime, createTime, loginTime, isTownsfolk, money, recovery, monthCards)
};

// A piece of a hero's clothes or of a partner's equipment.
struct Gear {
    uint32_t tmplId = 0;
    int rank = 1;
    int level = 1;
    STORED(Gear, tmplId, rank, level)
};

struct Spell {
    uint32_t spellId = 0;
    int index = 0;
    int level = 1;
    STORED(Spell, spellId, index, level)
};

// A filled place of a talisman.
struct Gene {
    uint32_t geneEquipPosition = 0;
    bool isActive = true;
    STORED(Gene, geneEquipPosition, isActive)
};

struct Fighter {
    std::string gId;
    int level = 1;
    uint64_t exp = 0;
    int star = 0;
    int power = 0;
    int geneRank = 1;
    std::vector<Gene> genes;
    std::vector<Spell> spells;
};

struct Hero : Fighter {
    std::string accountId;
    uint32_t tplId = 0;
    int status = 0;  // 1: in use
    std::string specialWeaponId;
    std::string generalWeaponId;
    std::vector<Gear> clothes;
    STORED(Hero, gId, level, exp, star, power, geneRank, genes, spells, accountId, tplId, status, specialWeaponId,
           generalWeaponId, clothes)
};

struct Partner : Fighter {
    std::string owner;
    uint32_t partnerId = 0;  // its template
    int position = 0;        // its slot in the formation; 0: none
    int status = 1;
    uint32_t weaponId = 0;
    int weaponRank = 1;
    int weaponLevel = 1;
    int weaponStar = 0;
    std::vector<Gear> equips;
    STORED(Partner, gId, level, exp, star, power, geneRank, genes, spells, owner, partnerId, position, status, weaponId,
           weaponRank, weaponLevel, weaponStar, equips)
};

struct Weapon {
    std::string gId;
    std::string owner;
    uint32_t weaponId = 0;  // its template
    int rank = 1;
    int level = 1;
    int star = 0;
    STORED(Weapon, gId, owner, weaponId, rank, level, star)
};

// Each by its gId.
struct Team {
    static constexpr const char* kind = "team";
    std::map<std::string, Hero> heroes;
    std::map<std::string, Partner> partners;
    std::map<std::string, Weapon> weapons;
    STORED(Team, heroes, partners, weapons)
};

// A stack of one kind of item, or a single chip.
struct Item {
    std::string gId;
    uint32_t itemId = 0;
    int stack = 0;
    // A chip's values by attribute id; stored and told only where there are any.
    using Attributes = std::map<std::string, std::vector<float>>;
    Attributes baseAttrs, mainAttrs, extraAttrs;
    int mainAttrsRandTplId = 0;
};
void to_json(Json& json, const Item& item);
void from_json(const Json& json, Item& item);

struct Bag {
    static constexpr const char* kind = "bag";
    std::map<std::string, Item> items;  // by gId
};
void to_json(Json& json, const Bag& bag);
void from_json(const Json& json, Bag& bag);

struct StageRecord {
    int star = 0;
    int starMarks = 0;       // which of the stage's conditions they are for; 0: not known
    int64_t totalTimes = 0;  // wins
    DailyCount todayTimes;
    DailyCount costCount;  // how often the day's battles were bought anew
    int64_t costCountDate = 0;
    STORED(StageRecord, star, starMarks, totalTimes, todayTimes, costCount, costCountDate)
};

struct Progress {
    static constexpr const char* kind = "progress";
    std::map<uint32_t, StageRecord> stages;
    STORED(Progress, stages)
};

// How much of a deed there has been.
struct Tally {
    DailyCount today;
    int64_t ever = 0;
    DailyCount mostToday;  // the largest single amount
    int64_t mostEver = 0;
    STORED(Tally, today, ever, mostToday, mostEver)
};

struct Tallies {
    static constexpr const char* kind = "tallies";
    std::map<Deed, Tally> deeds;
    STORED(Tallies, deeds)
};

}  // namespace server
