// The guide for newcomers.
#pragma once

#include "proto/message.h"

namespace qd {

// How far the player has come in a template of the guide.
struct SaveGuideStepMessage : Message<SaveGuideStepMessage, 243, Nobody> {
    using Message::Message;

    int tmplId = 0;
    int step = 0;   // the lesson
    int index = 0;  // its step
    bool isComplete = false;
    int type = 0;  // how it ended: 1 its goal was met before, 2 skipped by the player, 3 it couldn't be shown

    void write(Body& body) const {
        body.put("tmplId", tmplId);
        body.put("step", step);
        body.put("index", index);
        body.put("isComplete", isComplete);
        body.put("type", type);
    }
    void read(In in) {
        in.required("tmplId", tmplId);
        in.required("step", step);
    }
};

}  // namespace qd
