#pragma once
#include <string>

// Rows of tpl_error.json that the game and its server both name. A feature of the server has more in its own file.
struct ErrorRow {
    enum Id {
        unknown = 1,
        cannotSave = 2,
        nonsense = 3,  // a key is missing, mistyped or out of bounds
        cannotRead = 4,
        noRoomToOpen = 5,
        newerStore = 6,
        mayNotWrite = 7,  // the store's files are somebody else's, or for reading only
        loginAgain = 10,
        loggedInElsewhere = 12,
        wrongPassword = 17,
        guessedTooOften = 18,
        enoughStrangers = 19,
        noSuchThing = 26,
        notEnoughGold = 27,
        notEnoughGems = 28,
        notEnoughEnergy = 29,
        notEnoughMoney = 30,  // of any other currency
        storeFull = 31,
        missingMaterials = 35,
        atItsLimit = 36,
        notNow = 37,  // not yet earned, taken already, or over
        levelTooLow = 38,
        enoughForToday = 39,
        hasItAlready = 40,
        stageClosed = 100,
        noName = 134,
        nameTaken = 135,
        nameTooLong = 317,
        // Guilds
        noSuchGuild = 202,
        inNoGuild = 203,
        inGuildAlready = 204,
        guildIsFull = 205,
        takesNobody = 206,
        leftLately = 207,
        tooManyApplications = 208,
        answeredAlready = 209,
        notForMembers = 210,
        enoughOfficers = 211,
        leaderMustStay = 212,
        noActivityLeft = 213,
        enoughMails = 214,
        onlyForLeader = 215,
        noneLeft = 216,  // of a prize
        gemsForGuild = 252,
        tooLowToHonour = 263,
    };
};

// What to tell the player about an error code of the server, whatever its sign.
std::string getErrorString(int code);

void LoadAllErrorTemplates();
