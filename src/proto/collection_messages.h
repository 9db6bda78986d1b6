#pragma once
#include "proto/message.h"

namespace qd {

// The collection has opened: what is it worth?
struct MessageInitialCollect : Message<MessageInitialCollect, 337> {
    int collectPower = 0;

    void read(In in) { lacksAnswer = !in.optional("collectPower", collectPower); }
};

}  // namespace qd
