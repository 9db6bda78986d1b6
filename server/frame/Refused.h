#pragma once

#include "base/seek.h"

namespace server {

using base::seek;

// A request that a player may not make now: thrown, it undoes all that the request has done. The number is the error's
// in tpl_error.json. These are everybody's; a feature names its own in its own file.
struct Refused {
    enum Error {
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
    };
    int error = unknown;
};

inline void require(bool holds, int error) {
    if (!holds) throw Refused{error};
}

// What the pointer leads to; refused when that is nothing.
template <class T>
T& existing(T* thing) {
    require(thing, Refused::noSuchThing);
    return *thing;
}

}  // namespace server
