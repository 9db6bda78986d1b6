// The guide for newcomers.
#pragma once

#include "proto/message.h"

namespace qd {

// How far the player has come in a template of the guide.
struct SaveGuideStepMessage : Message<SaveGuideStepMessage, 243, Nobody> {
    int tmplId = 0;
    int step = 0;   // the lesson
    int index = 0;  // its step
    bool isComplete = false;
    int type = 0;  // how it ended: 1 its goal was met before, 2 skipped by the player, 3 it couldn't be shown

    void write(Body& body) const { body.FIELDS(tmplId, step, index, isComplete, type); }
    void read(In in) { in.REQUIRED(tmplId, step); }
};

}  // namespace qd
