/*
 * Audits the data of a stage and decides whether it may be played. Flaws does its work in its
 * constructor: it goes through the run's scenes first, then the run, its mode and the stage, and
 * the monsters counted in the scenes feed the later steps. BestRun plays the start scene on paper,
 * walking it again until nothing new opens up, to learn which sections can be entered and
 * finished. flawsOf() hands out the whole list, while checkStage() logs a summary and turns to
 * BestRun only when there are flaws and the mode itself lacks nothing.
 */
#include "rules/modes/stage_check.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <set>

#include "Classes/Template/CutSceneTemplate.h"
#include "Classes/Template/GunInstanceConfigTemplate.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/MapTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/SceneTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/SummonMonsterTemplate.h"
#include "rules/fighting/summoning.h"
#include "world/instance/GameInstance.h"
#include "world/strategies.h"

namespace qd {

namespace {

using std::to_string;

// The rule that makes an event a wave. Flaws looks into the monsters of such events, and BestRun
// lets only these count towards finishing a section.
constexpr const char* spawning = "SpawnMonsterLogic";

// Each parameter has to be above 0 in its mode. checkMode() reads them as decimals, so a
// racingSpeed of 0.5 passes.
constexpr std::pair<const char*, const char*> neededNumbers[] = {
    {"MGIntegralInstanceLogic", "MGIntegralInstanceTime"},
    {"RacingInstanceLogic", "distance"},
    {"RacingInstanceLogic", "racingSpeed"},
    {"ChaseInstanceLogic", "size"},
    {"MonsterKillLogic", "thresholdPercent"},
};

int number(const Params& params, const char* name) { return paramOf(params, name).getIntValue(); }

bool hasSection(const SceneTemplate* scene, int sectionId) {
    return scene &&
           std::ranges::any_of(scene->sections, [&](auto& one) { return one->sectionId == uint16_t(sectionId); });
}

// The scene's record, if the run has that scene.
const SceneTemplate* sceneOf(const InstanceTemplate& run, unsigned sceneId) {
    return std::ranges::count(run.scenes, sceneId) ? getTemplate<SceneTemplate>(sceneId) : nullptr;
}

// These two kinds carry a sceneId and a sectionId, which checkRun() looks up and canBeWon() tests
// for being within reach.
bool isAboutSection(const InstanceMileStoneTemplate& milestone) {
    return milestone.logicType == "SectionFinishInstanceMileStoneLogic" ||
           milestone.logicType == "SectionOnEnterInstanceMileStoneLogic";
}

// What is wrong with a stage's files, a line each.
class Flaws {
 public:
    Flaws(const StageTemplate& stage, const InstanceTemplate& run) : run(run) {
        for (const unsigned sceneId : run.scenes) checkScene(sceneId);
        checkRun();
        // Only lines added by checkMode() may set the flag, so the count is taken right before it.
        const size_t before = lines.size();
        checkMode();
        spoilTheMode = lines.size() > before;
        place = "template/tpl_stage.json: record " + to_string(stage.tmplId);
        // This has to stay after checkMode(): reading with [] puts in a zero for a monster that no
        // wave brings, and contains() there would take that for an arrival. A goal of 10 against
        // waves of 3 and 4 is reported, as 7 come.
        for (const LimitKill& goal : stage.limitKill)
            if (spawned[goal.monsterId] < goal.count)
                add("\"limitKill\" asks for " + to_string(goal.count) + " of monster " + to_string(goal.monsterId) +
                    ", but " + to_string(spawned[goal.monsterId]) + " come");
        checkRows<InstanceStarEvaluationLogic>(stage.starEvaluations, "star", &StarEvaluationTemplate::index);
    }

    std::vector<std::string> lines;
    bool spoilTheMode = false;  // it lacks something that its mode can't do without

 private:
    // Each line starts with the file named in place, so a step has to set place before it checks
    // anything.
    void add(const std::string& what) { lines.push_back(place + ": " + what); }

    // Rule chooses the family in which the name is looked up. The rules must be registered before
    // a check runs, or their names would be reported as missing.
    template <class Rule>
    void checkRule(const std::string& name, const std::string& who) {
        if (!getStrategy<Rule>(name)) add(who + " names the rule \"" + name + "\", which does not exist");
    }

    void checkNamed(bool exists, const std::string& who, const char* what, int id) {
        if (!exists) add(who + " names " + what + " " + to_string(id) + ", which does not exist");
    }

    // Conditions find their row by its number.
    template <class Rule, class Row, class Number>
    void checkRows(const std::vector<Row>& rows, const std::string& kind, Number Row::* numbered) {
        int position = 0;
        // Numbers start at 1 and follow the order of the rows. Rows numbered 1, 3, 3 give one
        // line, for the second; the third is where its number says.
        for (const Row& row : rows) {
            const std::string who = kind + " " + to_string(++position);
            if (row.*numbered != position) add(who + " has the number " + to_string(row.*numbered));
            checkRule<Rule>(row.logicType, who);
        }
    }

    void checkRun() {
        place = "template/tpl_instance/" + to_string(run.tmplId) + ".json";
        checkNamed(sceneOf(run, run.startSceneId), "\"startSceneId\"", "scene", run.startSceneId);
        checkRows<InstanceMileStoneLogic>(run.milestones, "milestone", &InstanceMileStoneTemplate::index);
        checkRows<InstanceFailLogic>(run.fails, "fail condition", &InstanceFailTemplate::index);
        checkRows<InstanceObjectiveLogic>(run.objectives, "objective", &SingleObjectiveTemplate::step);
        for (const auto& milestone : run.milestones) {
            if (!isAboutSection(milestone)) continue;
            const int sectionId = number(milestone.params, "sectionId");
            // A section in a scene that the run doesn't list is reported as well, since sceneOf()
            // gives null for it.
            checkNamed(hasSection(sceneOf(run, number(milestone.params, "sceneId")), sectionId),
                       "milestone " + to_string(milestone.index), "section", sectionId);
        }
        for (const unsigned partner : run.temporaryPartner)
            checkNamed(getTemplate<PartnerTemporaryTemplate>(partner), "\"temporaryPartner\"", "partner", partner);
    }

    void checkMode() {
        for (const auto& [mode, name] : neededNumbers) {
            if (run.logicType == mode && paramOf(run.params, name).getFloatValue() <= 0)
                add("its mode needs the parameter \"" + std::string(name) + "\"");
        }
        if (run.logicType == "MachineGunInstanceLogic" || run.logicType == "MGIntegralInstanceLogic") {
            const int gun = number(run.params, "gunInstanceConfigTmplId");
            checkNamed(getTemplate<GunInstanceConfigTemplate>(gun), "its mode", "gun", gun);
            checkPartnerPlaces(getTemplate<GunInstanceConfigTemplate>(gun));
        }
        if (run.logicType == "MonsterKillLogic") {
            const int wanted = number(run.params, "monsterId");
            checkNamed(getTemplate<MonsterTemplate>(wanted), "its mode", "monster", wanted);
        }
        const bool waitsForWaves = std::ranges::count(run.milestones, "DefenceSuccessByNoMissInstanceMileStoneLogic",
                                                      &InstanceMileStoneTemplate::logicType);
        // Looks at monsters from waves only, since summoned ones don't go into spawned. One match
        // among the ends is enough.
        const auto comes = [this](const auto& end) { return spawned.contains(end.second.barracksMonsterId); };
        if (waitsForWaves && std::ranges::none_of(run.ends, comes))
            add("no wave brings a monster of \"ends\", which would send the attackers");
    }

    void checkPartnerPlaces(const GunInstanceConfigTemplate* gun) {
        const SceneTemplate* start = sceneOf(run, run.startSceneId);
        const auto* map = start ? getTemplate<MapTemplate>(start->mapId) : nullptr;
        // The gun's places are in world space, so they are converted before their depth is
        // compared, while the message keeps the file's own numbers. If the gun or the map is
        // missing, the loop gets an empty list.
        for (const Point2D& place : gun&& map ? gun->partnerPos : std::vector<Point2D>()) {
            const float depth = ConvertFromWorldSpaceToGameSpace(place).y;
            if (depth < map->groundDownY || depth > map->groundUpY)
                add("a partner stands outside the ground, at " + to_string(int(place.x)) + ", " +
                    to_string(int(place.y)));
        }
    }

    void checkScene(unsigned sceneId) {
        place = "template/tpl_scenes/" + to_string(sceneId) + ".json";
        scene = getTemplate<SceneTemplate>(sceneId);
        if (!scene || scene->logicType.empty()) return add("there is no scene in it");
        // Cleared for each scene, because places are judged by the scene's own map: a monster met
        // in two scenes is checked in both. spawned is kept, as it counts over the whole run.
        met.clear();
        checkRule<SceneLogic>(scene->logicType, "the scene");
        checkNamed(getTemplate<MapTemplate>(scene->mapId), "the scene", "map", scene->mapId);
        for (const auto& section : scene->sections) checkSection(*section);
        for (const TriggerTemplate& trigger : scene->triggers) {
            const std::string who = "trigger " + to_string(trigger.triggerId);
            for (const TriggerEvent& event : trigger.enterEvents) {
                checkRule<TriggerEventLogic>(event.logicType, who);
                checkTargets(event.baseParams, who);
            }
        }
    }

    void checkSection(const SectionTemplate& section) {
        const std::string who = "section " + to_string(section.sectionId);
        if (section.right <= section.left) add(who + " has no width");
        if (section.enable && !section.heartbeatEvents.empty()) add(who + " is enabled in its file, so it never beats");
        for (const auto* events : {&section.enterEvents, &section.heartbeatEvents, &section.finishEvents})
            checkEvents(*events, section);
        checkProgress(section);
    }

    // Where one wave moves the progress bar, each that has to be over does: else something is left to do at 100 %.
    void checkProgress(const SectionTemplate& section) {
        const auto movesBar = [](const SectionEvent& wave) {
            return std::ranges::count(wave.killedFinishEvents, "UpdateBattleProgressLogic", &SectionEvent::logicType);
        };
        // A section that leaves the bar alone is passed over. If one waits for events 1, 2 and 3,
        // and only 1 and 2 move the bar once their monsters are dead, event 3 is reported.
        if (std::ranges::none_of(section.heartbeatEvents, movesBar)) return;
        for (const SectionEvent& wave : section.heartbeatEvents)
            if (std::ranges::count(section.finishEventIdList, wave.eventId) && !movesBar(wave))
                add("section " + to_string(section.sectionId) + " waits for event " + to_string(wave.eventId) +
                    ", which doesn't move the progress bar");
    }

    void checkEvents(const std::vector<SectionEvent>& events, const SectionTemplate& section) {
        for (const SectionEvent& event : events) {
            const std::string who = "section " + to_string(section.sectionId) + ", event " + to_string(event.eventId);
            checkRule<SectionEventLogic>(event.logicType, who);
            checkTargets(event.baseParams, who);
            if (event.logicType == spawning) checkWave(event, section, who);
            // An event can hold further events, and those may be waves too; they are checked as
            // part of the same section and add to spawned.
            checkEvents(event.spawnFinishEvents, section);
            checkEvents(event.killedFinishEvents, section);
        }
    }

    void checkTargets(const Params& params, const std::string& who) {
        // An event may point into another scene of the run; without a sceneId it means the one
        // being checked. Triggers are looked up in the current scene in either case, and an id of
        // 0 is skipped.
        const auto* its = params.count("sceneId") ? sceneOf(run, number(params, "sceneId")) : scene;
        if (const int id = number(params, "sectionId")) checkNamed(hasSection(its, id), who, "section", id);
        if (const int id = number(params, "triggerId"))
            checkNamed(std::ranges::count(scene->triggers, id, &TriggerTemplate::triggerId), who, "trigger", id);
        if (const int id = number(params, "cutsceneId"))
            checkNamed(getTemplate<CutSceneTemplate>(id), who, "cut scene", id);
    }

    void checkWave(const SectionEvent& wave, const SectionTemplate& section, const std::string& who) {
        if (section.maxMonster == 0) add(who + " has no room for its monsters (\"maxMonster\")");
        if (wave.monsterSequence.empty()) add(who + " is a wave without monsters");
        for (const MonsterSequence& row : wave.monsterSequence) {
            spawned[row.monsterTmplId] += row.amount;
            if (row.amount == 0) add(who + " has a row without an amount");
            checkNamed(getTemplate<MonsterTemplate>(row.monsterTmplId), who, "monster", row.monsterTmplId);
            if (isWalker("", row.monsterTmplId)) add(who + " brings walkers, which only a summoner can send anywhere");
            meet(row.monsterTmplId, who);
            const auto* monster = getTemplate<MonsterTemplate>(row.monsterTmplId);
            if (monster && isTarget(*monster))
                for (const Point2D& place : wave.positionList) checkLanes(*monster, place, who);
        }
        // A wave of such monsters alone may stand off the ground. One row that moves, or whose
        // monster has no record, is enough to have all places of the wave checked.
        const auto staysThere = [](const MonsterSequence& row) {
            const auto* monster = getTemplate<MonsterTemplate>(row.monsterTmplId);
            return monster && monster->speed == 0;  // and sends others, out of sight
        };
        const bool isFromElsewhere =
            number(wave.baseParams, "posType") || paramOf(wave.baseParams, "isOpposite").getBoolValue();
        if (!isFromElsewhere && !std::ranges::all_of(wave.monsterSequence, staysThere))
            for (const Point2D& place : wave.positionList) checkPlace(place, who);
    }

    // Something that stands there to be shot at.
    bool isTarget(const MonsterTemplate& monster) const {
        const auto protectsIt = [](int spellId) {
            const auto* spell = getTemplate<SpellTemplate>(spellId);
            return spell && spell->logicType == "InvincibleSpellLogic";
        };
        // The comparison relies on the order of the races: all from RACE_OBSTACLE upwards count.
        // In a racing run nothing is a target, and a monster with the invincibility spell isn't
        // one either.
        return monster.race >= RACE_OBSTACLE && run.logicType != "RacingInstanceLogic" &&
               std::ranges::none_of(monster.spellTmpls, protectsIt);
    }

    // Whoever stands before it, by less than her gun is high, sees her shots cross its foot: they have to hit it.
    void checkLanes(const MonsterTemplate& target, const Point2D& place, const std::string& who) {
        constexpr float gunHeight = 70, shotDepth = 40;
        const auto* map = getTemplate<MapTemplate>(scene->mapId);
        if (!map || place.x > map->width) return;
        const float nearest = std::max(place.y - gunHeight / groundFactor, map->groundDownY);
        // Tries the lowest depth within gun height that is still on the ground, the target's own
        // depth, and the middle. With a box 20 deep at offset 0, the limit is (40 + 20) / 2 = 30:
        // from the target's own depth the shot is 20 aside and hits, from 60 lower it is 40 aside
        // and misses. The first miss ends the search, so a place gives one line at most.
        for (const float lane : {nearest, (nearest + place.y) / 2, place.y}) {
            const float aside = lane + shotDepth / 2 - place.y - target.gameBoxPositionY;
            if (std::abs(aside) <= (shotDepth + target.gameBoxSizeZ) / 2) continue;
            return add(who + ": shots from " + heightOf(lane) + " fly through monster " + to_string(target.tmplId) +
                       " at " + heightOf(place.y));
        }
    }

    // Whoever comes, by a wave or by another's spell, and those it brings in its turn.
    void meet(unsigned monsterId, const std::string& who) {
        const auto* monster = getTemplate<MonsterTemplate>(monsterId);
        // The insertion also ends the recursion: if monster A summons B and B summons A, the
        // second visit to A stops here. Each monster is thus checked once in a scene, under the
        // name of the first wave that leads to it.
        if (!monster || !met.insert(monsterId).second) return;
        std::vector<int> spells(monster->spellTmpls.begin(), monster->spellTmpls.end());
        spells.push_back(monster->deathSpellTmplId);
        for (const int spellId : spells) {
            const auto* spell = getTemplate<SpellTemplate>(spellId);
            if (!spell) continue;
            meet(spell->getVariable("monsterTmpId").getIntValue(), who);
            const int record = spell->getVariable("sunmonMonsterTmplId").getIntValue();
            if (const auto* summoned = getTemplate<SummonMonsterTemplate>(record))
                checkSummons(*monster, *summoned, who);
        }
    }

    void checkSummons(const MonsterTemplate& summoner, const SummonMonsterTemplate& summoned, const std::string& who) {
        const std::string sender = who + ": monster " + to_string(summoner.tmplId);
        const auto isSentByIt = [&](const auto& end) {
            return uint32_t(end.second.barracksMonsterId) == summoner.tmplId;
        };
        // The ends are found by the monster that sends the walkers, so the summoner's own id has
        // to be among them.
        const bool hasRoad = std::ranges::any_of(run.ends, isSentByIt);
        for (const SpawnsWave& wave : summoned.spawnWaves) {
            const auto walks = [&](const MonsterSequence& row) {
                // The row's rule goes before the wave's, and isWalker() falls back on the
                // monster's own if both are empty. A row without a rule in a wave with
                // WalkMonsterLogic walks, whatever the monster's record says.
                return isWalker(row.monsterLogic.empty() ? wave.monsterLogic : row.monsterLogic, row.monsterTmplId);
            };
            if (!hasRoad && std::ranges::any_of(wave.monsterSequence, walks))
                add(sender + " sends walkers, and \"ends\" doesn't say where to");
            const auto* places = getTemplate<PosTemplate>(wave.positionListId);
            // Only points taken as they are can be held against the map; for other reference types
            // the list alone doesn't give the final place.
            if (places && wave.referenceType == POINT_AS_IT_IS)
                for (const Point2D& place : places->positionList) checkPlace(place, sender);
            for (const MonsterSequence& row : wave.monsterSequence) meet(row.monsterTmplId, who);
        }
    }

    static bool isWalker(const std::string& logic, unsigned monsterId) {
        const auto* monster = getTemplate<MonsterTemplate>(monsterId);
        return (logic.empty() && monster ? monster->monsterLogicType : logic) == "WalkMonsterLogic";
    }

    // A place of the scene being checked, in game space.
    void checkPlace(const Point2D& place, const std::string& who) {
        const auto* map = getTemplate<MapTemplate>(scene->mapId);
        // A missing map has been reported by checkScene() already, so it is passed over here. The
        // edges belong to the ground: x 0 and x equal to the width both pass.
        if (!map || (place.x >= 0 && place.x <= map->width && place.y >= map->groundDownY && place.y <= map->groundUpY))
            return;
        add(who + " has a place outside the ground, at " + to_string(int(place.x)) + ", " + heightOf(place.y));
    }

    // Of a depth on the screen, as the scene's file gives it.
    static std::string heightOf(float depth) { return to_string(std::lround(depth * groundFactor)); }

    const InstanceTemplate& run;
    const SceneTemplate* scene = nullptr;  // the one being checked
    std::map<unsigned, int> spawned;       // by any wave
    std::set<unsigned> met;                // in any way
    std::string place;
};

// How far a player gets in a scene who goes everywhere and kills everything, if no door ever shuts.
class BestRun {
 public:
    explicit BestRun(const SceneTemplate& scene) : scene(scene) {
        // Starts from a count that the sets can't reach, so the first walk is made, and stops when
        // a walk adds nothing. Say section 1 is enabled on entry and unlocks section 2 when
        // finished: the first walk finishes 1, the second enters 2, and a later one finds no
        // change. The sets only grow and the scene names a limited number of ids, so the loop
        // ends.
        for (size_t known = -1; known != progress();) {
            known = progress();
            walk();
        }
    }

    std::set<int> entered;
    std::set<int> finished;
    bool hasOwnGoal = false;  // it is won by holding out, by collecting or by a word from the data

 private:
    size_t progress() const { return entered.size() + finished.size() + unlocked.size() + enabled.size(); }

    void walk() {
        // The left edge of the nearest section still locked; what starts there or beyond is out of
        // reach in this walk. With locked sections at 2000 and 3000 the wall is at 2000, and it
        // moves to 3000 in the walk after the first is unlocked.
        float wall = std::numeric_limits<float>::max();
        for (const auto& section : scene.sections)
            if (section->lock && !unlocked.count(section->sectionId)) wall = std::min(wall, section->left);
        for (const auto& section : scene.sections) {
            if (section->left < wall && section->left < section->right) {
                entered.insert(section->sectionId);
                run(section->enterEvents);
            }
            // A section enabled in its file is left out, in line with checkSection(), which
            // reports that such a section never beats.
            if (enabled.count(section->sectionId) && !section->enable) fight(*section);
        }
        // A trigger's x is its middle, so the left edge decides: at x 2050 and 200 wide it begins
        // at 1950 and is reached before a wall at 2000.
        for (const TriggerTemplate& trigger : scene.triggers)
            if (trigger.x - trigger.width / 2 < wall) run(trigger.enterEvents);
    }

    // Finishing takes at least one wave that can end, and no awaited event that can't. If events 1
    // and 2 are awaited and 2 isn't a wave, the section stays unfinished and its finish events
    // don't run; were 2 not awaited, wave 1 alone would do.
    void fight(const SectionTemplate& section) {
        run(section.heartbeatEvents);
        bool hasWave = false;
        bool isHeldBack = false;
        for (const SectionEvent& event : section.heartbeatEvents) {
            if (!comesToAnEnd(event, section)) {
                isHeldBack |= std::ranges::count(section.finishEventIdList, event.eventId) > 0;
                continue;
            }
            hasWave = true;
            run(event.spawnFinishEvents);
            run(event.killedFinishEvents);
        }
        if (!hasWave || isHeldBack) return;
        finished.insert(section.sectionId);
        run(section.finishEvents);
    }

    // The conditions match those that checkWave() reports when broken. A single row with an amount
    // of 0 keeps the whole wave from ending.
    static bool comesToAnEnd(const SectionEvent& wave, const SectionTemplate& section) {
        return wave.logicType == spawning && section.maxMonster > 0 && !wave.monsterSequence.empty() &&
               std::ranges::count(wave.monsterSequence, 0, &MonsterSequence::amount) == 0;
    }

    // A template because sections and triggers have different event types. Only effects that open
    // the way or set a goal are followed, and hasOwnGoal stays true once it is set.
    template <class Event>
    void run(const std::vector<Event>& events) {
        for (const Event& event : events) {
            const std::string& rule = event.logicType;
            const int sectionId = number(event.baseParams, "sectionId");
            if (rule == "UnlockSectionLogic" || rule == "TriggerUnlockSectionLogic") unlocked.insert(sectionId);
            if (rule == "EnableSectionLogic" || rule == "TriggerSectionLogic") enabled.insert(sectionId);
            hasOwnGoal |= rule == "SurvivalInstanceStart" || rule == "CollectInstanceStart" ||
                          paramOf(event.baseParams, "event").getStringValue() == "CutSceneOver";
        }
    }

    const SceneTemplate& scene;
    std::set<int> unlocked;
    std::set<int> enabled;
};

// Only the start scene is walked. A milestone in another scene passes if its section exists, and
// one that isn't about a section passes outright, so in doubt the stage counts as winnable.
bool canBeWon(const GameInstance& instance) {
    const InstanceTemplate& run = *instance.getTemplate();
    const SceneTemplate* start = sceneOf(run, run.startSceneId);
    if (!start || !getStrategy<SceneLogic>(start->logicType) || !getTemplate<MapTemplate>(start->mapId)) return false;
    const BestRun best(*start);
    const auto canBeMet = [&](const Ref<GameInstanceMileStone>& condition) {
        const InstanceMileStoneTemplate& milestone = *condition->getMileStoneTemplate();
        if (!isAboutSection(milestone)) return true;
        const SceneTemplate* scene = sceneOf(run, number(milestone.params, "sceneId"));
        const int sectionId = number(milestone.params, "sectionId");
        if (scene != start) return hasSection(scene, sectionId);
        return (milestone.logicType.starts_with("SectionFinish") ? best.finished : best.entered).count(sectionId) > 0;
    };
    const auto milestones = instance.getGameInstanceMileStoneList();
    // all_of() is true for an empty list, so emptiness is tested first: a run without milestones
    // and without a goal of its own can't be won.
    return best.hasOwnGoal || (!milestones.empty() && std::ranges::all_of(milestones, canBeMet));
}

}  // namespace

// Gives the whole list, with no verdict on whether the stage can be played.
std::vector<std::string> flawsOf(const StageTemplate& stage, const InstanceTemplate& run) {
    return Flaws(stage, run).lines;
}

// True means that the stage may be played, not that it has no flaws: a flawed one is allowed if
// its mode lacks nothing and canBeWon() agrees. Either way the log names only the first flaw and
// counts the others, so three flaws end in "(and 2 more)".
bool checkStage(const GameInstance& instance) {
    const StageTemplate& stage = *instance.getStageTemplate();
    const Flaws found(stage, *instance.getTemplate());
    const std::vector<std::string>& flaws = found.lines;
    if (flaws.empty()) return true;
    const bool playable = !found.spoilTheMode && canBeWon(instance);
    const std::string more = flaws.size() > 1 ? " (and " + to_string(flaws.size() - 1) + " more)" : "";
    ErrorLog("%s%s; stage %u %s", flaws.front().c_str(), more.c_str(), stage.tmplId,
             playable ? "is played without it" : "can't be won and is refused");
    return playable;
}

}  // namespace qd
