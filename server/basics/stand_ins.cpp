// Answers to requests whose feature isn't built yet. Each goes when its feature comes.
#include "frame/Feature.h"

namespace server {
namespace {

Json noLimitedActivities(Turn&, Ask) { return Json::parse(R"({"openList": [], "limitList": [], "deleteList": []})"); }

Json noComments(Turn&, Ask) { return Json::parse(R"({"barrage": {"curPos": 0, "word": []}})"); }

Json noChat(Turn&, Ask) { return Json::parse(R"({"messages": {"sysCount": 0, "1": [], "2": [], "3": []}})"); }

}  // namespace

Feature standIns() {
    return {.name = "stand-ins",
            .operations = {
                {311, noLimitedActivities},
                {2027, noComments},
                {7002, noChat},
            }};
}

}  // namespace server
