// What the events of a section do, by the name that the scene file gives.
#include <cmath>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/CutSceneTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/SceneTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "rules/registration.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/instance/GameSection.h"
#include "world/instance/scene_messages.h"
#include "world/monster/GameMonster.h"
#include "world/strategies.h"

namespace qd {

namespace {

// One event as it runs: its parameters, and the section it runs on.
struct Run {
    // References without ownership, good for the length of one call. An action must not keep the
    // Run, and copies the text that it sends on.
    const SectionEvent& event;
    GameSection& section;
    GameScene& scene;
    GameInstance& instance;

    const AnyValue& param(const char* name) const { return section.getSectionEventBaseParam(name, &event); }
    // False for a parameter that is missing or of another type. Actions ask this first where a
    // missing number must not pass for a real one.
    bool hasInt(const char* name) const { return param(name).valueType() == value_t::Int; }
    int number(const char* name) const { return param(name).getIntValue(); }
    float real(const char* name) const { return param(name).getFloatValue(); }
    const std::string& text(const char* name) const { return param(name).getStringValue(); }

    // The section named by the parameter, which may be another than the one the event runs on. The
    // id is cut to 16 bits. The result can be null, and the lock and enable actions then do
    // nothing.
    GameSection* target() const { return scene.getGameSectionByTmplId(uint16_t(number("sectionId"))); }
};

// Wraps a plain function as a strategy, so that an event needs a function and a row in the table
// but no class of its own. It holds nothing but the pointer, so one object can serve many events.
class SectionAction : public SectionEventLogic {
 public:
    using Act = void (*)(const Run&);
    explicit SectionAction(Act act) : act(act) {}

    void onEvent(const SectionEvent* event, GameSection* section) const override {
        GameScene* scene = section->getScene();
        // Tested here once for all actions: they get scene and instance as references and needn't
        // ask again.
        if (scene && scene->getInstance()) act({*event, *section, *scene, *scene->getInstance()});
    }

 private:
    Act act;
};

// Spawning.

// Out of the avatar's block box, to its right and behind it.
void pushAside(Point2D& at, const GameScene& scene, const MonsterTemplate& monster) {
    // The y of the point is the z of the world. With several avatars the moves follow one another,
    // so each later avatar is compared with the point as already moved.
    scene.forEachGameAvatar([&](GameAvatar* avatar) {
        const GamePosition here = avatar->getGamePosition();
        const AvatarTemplate& body = *avatar->getTemplate();
        // Each axis is tested by itself. With the avatar at 100, its blockSizeX 40 and the
        // monster's 60, a point at 120 goes to 100 + 40 + 30 = 170, while one at 141 stays.
        if (std::abs(here.x - at.x) <= body.blockSizeX) at.x = here.x + body.blockSizeX + monster.blockSizeX / 2;
        if (std::abs(here.z - at.y) <= body.blockSizeY) at.y = here.z + body.blockSizeY + monster.blockSizeY / 2;
    });
}

void spawnMonsters(const Run& run) {
    const uint16_t eventId = run.event.eventId;
    // A copy, still needed for the sound after the row has been removed from the sequence below.
    const MonsterSequence row = run.section.getSpawnMonsterInfo(eventId);
    if (row.amount == 0) return;
    // Used just to keep clear of the avatars. Without a template the monsters are still asked for,
    // at the points as they come.
    const auto* monster = getTemplate<MonsterTemplate>(row.monsterTmplId);
    for (int i = 0; i < row.amount; ++i) {
        Point2D at = run.section.getSpawnMonsterPoint(eventId);
        if (monster) pushAside(at, run.scene, *monster);
        GameMonster* made =
            run.section.spawnMonster(GameWorld::getInstance()->newId(ObjectKind::Monster), row, at, eventId);
        if (made) made->setCollisionState(false);  // until its view stands
    }
    // Takes off the full amount, whether or not every monster could be made, so the same row isn't
    // spawned again by the next run of the event.
    run.section.removeMonsterFromSequence(eventId, row.monsterTmplId, row.amount);
    // One sound for the whole row, not one for each monster.
    if (!row.effectAudioPath.empty()) {
        std::string path = row.effectAudioPath;
        emit(run.section, ev::PlayEffectAudio, path);
    }
}

// The timed modes.

// "strInfo" says what the clock is for as long as it runs, "failDesc" what has happened when it has run out.
void startBossBattle(const Run& run) {
    // Set before the clock starts, so the reason is there whenever the time runs out.
    run.instance.timeOverReason = run.text("failDesc");
    if (!run.text("strInfo").empty()) emit(run.section, ev::ShowInfoEvent, std::string(run.text("strInfo")));
    run.instance.startTimeLimitInstance(run.number("sectionTime"));
    emit(run.section, ev::BossBattleStart, run.number("sectionTime"));
}

void stopClock(const Run& run) {
    // The countdown itself stops first, then the listeners hear of it. HideInfoEvent also takes
    // away the text that startBossBattle may have shown.
    run.instance.stopCountdown();
    emit(run.section, ev::ClockStopped);
    emit(run.section, ev::HideInfoEvent);
}

void startChase(const Run& run) {
    run.instance.startTimeLimitInstance(run.number("sectionTime"));
    emit(run.section, ev::ChaseKillInstanceStart, run.number("sectionTime"));
}

void startSurvival(const Run& run) {
    const int seconds = run.number("sectionTime");
    // An empty "strInfo" falls back to the common text for survival. The listeners are told before
    // the countdown starts, the other way round from startBossBattle and startChase.
    const std::string goal(run.text("strInfo"));
    emit(run.section, ev::SurvivalInstanceStart,
         {seconds, goal.empty() ? getUIString("STR_SURVIVAL_INSTANCE_START_TIPS") : goal});
    run.instance.startSurvivleInstance(seconds);
}

void startCollecting(const Run& run) {
    CollectInstanceData data;
    data.dropItemTmplId = run.number("dropItemTmplId");
    data.initProbability = run.number("initProbability");
    data.adjustProbability = run.number("adjustProbability");
    data.adjustCount = run.number("adjustCount");
    data.targetCount = run.number("targetCount");
    data.limitTime = run.number("limitTime");
    // A limitTime of 0 means no limit, which decides two things: the text shown here and whether a
    // clock is started below. With 60 the players get the second text and a clock of 60.
    data.tips = getUIString(data.limitTime ? "COLLECT_INSTANCE_START_TIPS2" : "COLLECT_INSTANCE_START_TIPS1");
    emit(run.section, ev::CollectInstanceStart, data);
    if (data.limitTime) run.instance.startTimeLimitInstance(data.limitTime);
}

void startMonsterHunt(const Run& run) {
    // A limit that is missing or isn't a whole number counts as 0: the hunt then runs without a
    // clock and shows the first text.
    const int seconds = run.hasInt("limitTime") ? run.number("limitTime") : 0;
    if (seconds) run.instance.startTimeLimitInstance(seconds);
    const char* tips = seconds ? "MONSTERKILL_INSTANCE_START_TIPS2" : "MONSTERKILL_INSTANCE_START_TIPS1";
    emit(run.section, ev::MonsterKillInstanceStart, {seconds, getUIString(tips)});
}

void addLeftTime(const Run& run) {
    int ms = run.number("addSectionTime");
    run.instance.addCountdown(ms);
    emit(run.section, ev::AddInstanceLeftTime, ms);
}

// Shows.

const CutSceneTemplate* cutScene(const Run& run) {
    // Null unless the parameter is a whole number, the template exists and its script has content.
    // Starting and stopping share this test, so no stop is sent for a script that could not have
    // been started.
    const auto* script = run.hasInt("cutsceneId") ? getTemplate<CutSceneTemplate>(run.number("cutsceneId")) : nullptr;
    return script && !script->cutscene.empty() ? script : nullptr;
}

void startCutScene(const Run& run) {
    CutSceneMsg message;
    const auto* script = cutScene(run);
    if (!script || !createCutSceneMsg(*script, message)) return;
    // Set after createCutSceneMsg has filled the message, so that the event's own parameter has
    // the last word.
    message.hideAvatar = run.param("hideAvatar").getBoolValue();
    emit(run.section, ev::StartCutScene, message);
}

void createSpine(const Run& run) {
    // The values are matched to the payload by position, so a new one must be put at the same
    // place here as there.
    emit(run.section, ev::CreateSpine,
         {run.number("resourceId"), run.real("left"), run.real("right"), run.real("y"), run.real("scale"),
          run.number("layerTag"), run.number("spineTag"), run.real("zIndex"), run.param("isMove").getBoolValue(),
          run.real("duration"), run.text("animation")});
}

void showSpineInWindow(const Run& run) {
    // Repeats unless the parameter is a Bool and false; a missing one, or a number 0, still
    // repeats.
    const AnyValue& repeat = run.param("repeat");
    emit(run.section, ev::ShowSpineInWindow,
         {run.real("x"), run.real("y"), run.number("resourceId"), run.text("animation"), run.number("tag"),
          repeat.valueType() != value_t::Bool || repeat.getBoolValue()});
}

// Any event can be raised from the data; listeners that expect another payload skip it.
void sendCustomEvent(const Run& run) {
    if (run.param("event").valueType() != value_t::String) return;
    // The payload is the address of this local, good just while emitEvent runs. A listener has to
    // read the number at once and not keep the pointer.
    int value = run.number("cutSceneId");
    run.section.emitEvent(run.text("event"), &value, &typeid(int*));
}

struct Entry {
    const char* name;
    SectionAction::Act act;
};

// The names are the keys that scene data uses, so they must stay as they are even if a function is
// renamed. Lambdas fit in here as long as they capture nothing, since Act is a plain function
// pointer. An action with an empty body keeps its name known and does nothing.
const Entry actions[] = {
    {"SpawnMonsterLogic", spawnMonsters},
    {"ActiveHeartbeatEventLogic",
     [](const Run& run) {
         // Wakes other events of the same section by their ids; unlike the lock and enable actions
         // it doesn't look at "sectionId".
         for (int16_t id : run.event.operationEventIdList) run.section.activeEvent(id);
     }},
    {"UnactiveHeartbeatEventLogic",
     [](const Run& run) {
         for (int16_t id : run.event.operationEventIdList) run.section.unactiveEvent(id);
     }},

    {"LockSectionLogic",
     [](const Run& run) {
         // A section that isn't in the scene is passed over without a word; the three actions
         // below do the same.
         if (auto* section = run.target()) section->onLock();
     }},
    {"UnlockSectionLogic",
     [](const Run& run) {
         if (auto* section = run.target()) section->onUnlock();
     }},
    {"EnableSectionLogic",
     [](const Run& run) {
         if (auto* section = run.target()) section->onEnable(false);
     }},
    {"DisableSectionLogic",
     [](const Run& run) {
         if (auto* section = run.target()) section->onDisable();
     }},
    {"EnableTriggerLogic", [](const Run& run) { run.scene.enableTrigger(uint16_t(run.number("triggerId"))); }},
    {"DisableTriggerLogic", [](const Run& run) { run.scene.disableTrigger(uint16_t(run.number("triggerId"))); }},

    {"BossBattleStart", startBossBattle},
    {"StopClockLogic", stopClock},
    {"ChaseKillInstanceStart", startChase},
    {"SurvivalInstanceStart", startSurvival},
    {"CollectInstanceStart", startCollecting},
    {"MonsterKillInstanceStart", startMonsterHunt},
    {"AddInstanceLeftTime", addLeftTime},

    {"StartCutSceneLogic", startCutScene},
    {"StopCutSceneLogic",
     [](const Run& run) {
         // The event carries no id: the script is looked up just to decide whether to send it.
         if (cutScene(run)) emit(run.section, ev::StopCutScene);
     }},
    {"CreateSpineLogic", createSpine},
    {"ShowSpineInWindowLogic", showSpineInWindow},
    {"HideSpineInWindowLogic", [](const Run& run) { emit(run.section, ev::HideSpineInWindow, {run.number("tag")}); }},
    {"ShowInfoEvent", [](const Run& run) { emit(run.section, ev::ShowInfoEvent, std::string(run.text("strInfo"))); }},
    {"HideInfoEvent",
     [](const Run& run) {
         // Hides the text just when the event names the very section it runs on. Without a
         // "sectionId" nothing is sent.
         if (run.hasInt("sectionId") && run.number("sectionId") == run.section.getSectionId())
             emit(run.section, ev::HideInfoEvent);
     }},
    {"UpdateBattleProgressLogic",
     [](const Run& run) {
         // Without a whole number no progress is reported at all, rather than a step of some
         // default size.
         if (run.hasInt("addBattleProgress"))
             emit(run.section, ev::addBattleProgressEvent, run.number("addBattleProgress"));
     }},
    {"SendCustomEventLogic", sendCustomEvent},
    {"SectionAttackLogic", [](const Run&) {}},
};

}  // namespace

void registerSectionEventLogics() {
    auto& events = Strategies<SectionEventLogic>::getInstance();
    // Every row gets its own SectionAction, which is handed over to the registry. A new row in the
    // table is registered here without further work.
    for (const Entry& entry : actions) events.addTemplate(entry.name, std::make_unique<SectionAction>(entry.act));
}

}  // namespace qd
