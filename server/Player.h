#pragma once

#include <string>
#include <vector>

#include "json.h"

// A request that a player may not make now. The number is the error's in the game's table; 1 has no text of its own.
struct Refused {
    enum Error {
        unknown = 1,
        cannotSave = 2,
        loginAgain = 10,
        loggedInElsewhere = 12,
        wrongPassword = 17,
        noSuchThing = 26,
        notEnoughGold = 27,
        notEnoughGems = 28,
        notEnoughEnergy = 29,
        missingMaterials = 35,
        levelTooLow = 38,
        stageClosed = 100,
        noName = 134,
        nameTooLong = 317,
        renamedLately = 318,
        noSuchCode = 1006,
        codeUsed = 1007,
    };
    int error = unknown;
};

// One player's progress: what the login snapshot tells, in the same words, and beside it what only the server needs.
class Player {
 public:
    explicit Player(Json stored) : data(std::move(stored)["data"]), hidden(std::move(stored)["hidden"]) {}

    Json toJson() const { return {{"hidden", hidden}, {"data", data}}; }

    // What time brings: energy, vigour, and a new day's battles and purchases.
    void passTime();

    // Currencies by name, such as "gold".
    int64_t money(const char* name) const;
    void setMoney(const char* name, int64_t amount);
    void earn(const char* name, int64_t amount) { setMoney(name, money(name) + amount); }
    void pay(const char* name, int64_t amount);  // refused when there isn't enough
    int64_t nextRecovery(const char* name);      // server seconds, always in the future

    // Growing by the game's tables, as the client does it.
    int level() const { return data["account"]["level"]; }
    void addAccountExp(int64_t amount);
    void addFighterExp(int64_t amount);  // for those who fight: the current avatar and the partners in a slot

    Json& currentAvatar();
    std::vector<Json*> fighters();
    int updatePower(Json& fighter);  // how strong it counts, from all that was put into it
    // The record of a list whose key has this value; refused when there is none.
    Json& find(const char* list, const char* key, const Json& value);
    Json* seek(const char* list, const char* key, const Json& value);

    // Gives pieces of an item and answers the entry that a reply tells them by.
    Json addItem(uint32_t itemId, int count);
    void takeItem(uint32_t itemId, int count);  // refused when there are too few

    std::string newId(const char* kind);
    std::string accountId() const { return data["account"]["gId"]; }
    unsigned portrait() const { return data.value("faceNow", 1u); }

    Json data;
    Json hidden;

 private:
    void recover(const char* name, int limit, int64_t interval);
    void startDay();
};

int64_t now();  // seconds
int randomBetween(int first, int last);
