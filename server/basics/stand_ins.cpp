// Answers to requests whose feature isn't built yet. Each goes when its feature comes.
#include "frame/Feature.h"

namespace server {
namespace {

Json noLimitedActivities(Turn&, Ask) { return Json::parse(R"({"openList": [], "limitList": [], "deleteList": []})"); }

}  // namespace

Feature standIns() { return {.name = "stand-ins", .operations = {{311, noLimitedActivities}}}; }

}  // namespace server
