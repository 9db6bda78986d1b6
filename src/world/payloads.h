// What many events carry: the id of an object, and one thing about it.
#pragma once

#include "core/event.h"

namespace qd {

struct IdPosition {
    Id id = 0;
    float x = 0, y = 0, z = 0;
};

struct IdAmount {
    Id id = 0;
    float amount = 0;
};

struct IdInt {
    Id id = 0;
    int value = 0;
};

struct IdFlag {
    Id id = 0;
    bool on = false;
};

}  // namespace qd
