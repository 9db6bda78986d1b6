// Answers to requests whose feature isn't built yet. Each goes when its feature comes.
#include "frame/Feature.h"

namespace server {
namespace {

struct Lesson {
    int tmplId = 0;
    int step = 0;
    int index = 0;
    bool isComplete = false;
    STORED(Lesson, tmplId, step, index, isComplete)
};

struct Lessons {
    static constexpr const char* kind = "lessons";
    std::map<int, Lesson> byId;
    STORED(Lessons, byId)
};

Json saveGuideStep(Turn& turn, Ask ask) {
    constexpr size_t mostLessons = 200;
    const Lesson lesson{ask.number("tmplId", 0, 1'000'000), ask.number("step", 0, 1'000'000),
                        ask.number("index", 0, 1'000'000), ask.flag("isComplete")};
    auto& lessons = turn.me.state<Lessons>().byId;
    lessons[lesson.tmplId] = lesson;
    require(lessons.size() <= mostLessons, Refused::nonsense);
    return {{"tmplId", lesson.tmplId}, {"step", lesson.step}};
}

void tellLessons(Player& player, Json& data) { data.emplace("guide", listOf(player.state<Lessons>().byId)); }

Json noLimitedActivities(Turn&, Ask) { return Json::parse(R"({"openList": [], "limitList": [], "deleteList": []})"); }

}  // namespace

Feature standIns() {
    return {.name = "stand-ins",
            .operations =
                {
                    {243, saveGuideStep},
                    {311, noLimitedActivities},
                },
            .snapshot = tellLessons};
}

}  // namespace server
