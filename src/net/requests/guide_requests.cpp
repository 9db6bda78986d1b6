// The guide for newcomers.
#include "net/send.h"
#include "proto/guide_messages.h"

using namespace qd;

void NetHandler::saveGuideStep(int tmplId, int step, int index, bool isComplete, int type) {
    send<SaveGuideStepMessage>({}, [&](auto& m) {
        m.tmplId = tmplId;
        m.step = step;
        m.index = index;
        m.isComplete = isComplete;
        m.type = type;
    });
}
