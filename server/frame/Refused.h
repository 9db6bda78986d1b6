#pragma once

#include "Classes/Template/ErrorTemplate.h"
#include "base/seek.h"

namespace server {

using base::seek;

// A request that a player may not make now: thrown, it undoes all that the request has done. The number is the error's
// in tpl_error.json.
struct Refused : ErrorRow {
    Refused(int error) : error(error) {}
    int error;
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
