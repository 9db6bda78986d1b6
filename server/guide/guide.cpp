// How far each player has come in the guide for newcomers.
#include "frame/Feature.h"
#include "proto/guide_messages.h"

namespace server {
namespace {

constexpr size_t mostTemplates = 200;

// The lesson that was reached in one template of the guide.
struct Progress {
    int tmplId = 0;
    int step = 0;
    int index = 0;
    bool isComplete = false;
    STORED(Progress, tmplId, step, index, isComplete)

    auto place() const { return std::pair(step, isComplete); }
};

struct Lessons {
    static constexpr const char* kind = "lessons";
    std::map<int, Progress> byId;
    STORED(Lessons, byId)
};

// What is learnt stays learnt, whatever arrives late.
Json saveGuideStep(Turn& turn, Ask ask) {
    const Progress reached{ask.number("tmplId", 0, 1'000'000), ask.number("step", 0, 1'000'000),
                           ask.number("index", 0, 1'000'000), ask.flag("isComplete")};
    ask.number("type", 0, 3);
    auto& lessons = turn.me.state<Lessons>().byId;
    Progress& known = lessons[reached.tmplId];
    if (reached.place() >= known.place()) known = reached;
    require(lessons.size() <= mostTemplates, Refused::nonsense);
    return {{"tmplId", reached.tmplId}, {"step", reached.step}};
}

void tellLessons(Player& player, Json& data) { data.emplace("guide", listOf(player.state<Lessons>().byId)); }

}  // namespace

Feature guideFeature() {
    return {.name = "guide", .operations = {answer<qd::SaveGuideStepMessage>(saveGuideStep)}, .snapshot = tellLessons};
}

}  // namespace server
