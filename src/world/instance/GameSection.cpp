/*
 * Runs one stretch of a scene as a small script. Once enabled, the section beats about once a
 * second, and a beat can fire events whose logic objects spawn monsters through spawnMonster. The
 * scene reports creations, deaths and flights back to the handlers set in onInit, which keep the
 * counts in the events table. When an event has spawned its rows and lost its monsters, follow-up
 * scripts run, and the finish list decides when the whole section is done. A script may remove the
 * section, so the functions around it keep a Ref. The container at the end finds sections by id,
 * number or position.
 */
#include "world/instance/GameSection.h"

#include <algorithm>

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/SceneTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "base/seek.h"
#include "core/Platform.h"
#include "core/clock.h"
#include "core/random.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/strategies.h"

namespace qd {

namespace {

constexpr int64_t heartbeatInterval = 1000;  // ms
constexpr float respawnDistance = 400;       // of a random spawn point from the avatar, if it can be had
constexpr int racingPoints = 1;              // "posType": places taken in order, from the section's left edge

}  // namespace

Ref<GameSection> GameSection::create(Id id, std::shared_ptr<const SectionTemplate> tmpl, GameScene* scene) {
    // Checked here because the constructor reads both pointers while it initializes its members.
    if (!tmpl || !scene) return nullptr;
    auto section = Ref<GameSection>::adopt(new GameSection(id, std::move(tmpl), scene));
    section->setEventContainer(Platform::getInstance()->createEventContainer());
    return section;
}

// The parameter tmpl is moved from by the second initializer, so the later ones must read
// this->tmpl. The area is stored as a corner plus a size: left 1000 and right 1800 give a width of
// 800. The lock and enable flags are copied, as they change during play while the shared template
// is const.
GameSection::GameSection(Id id, std::shared_ptr<const SectionTemplate> tmpl, GameScene* scene)
    : GameObject(id),
      tmpl(std::move(tmpl)),
      scene(scene),
      area{this->tmpl->left, scene->getGroudDown(), this->tmpl->right - this->tmpl->left,
           scene->getGroudUp() - scene->getGroudDown()},
      locked(this->tmpl->lock),
      enabled(this->tmpl->enable) {}

GameSection::~GameSection() = default;

// From here on getInstance gives null and update does nothing, which is how the rest of the class
// learns that the scene is gone.
void GameSection::onClean() { scene = nullptr; }

uint16_t GameSection::getSectionId() const { return tmpl->sectionId; }
float GameSection::getLeft() const { return tmpl->left + xOffset; }
float GameSection::getRight() const { return tmpl->right + xOffset; }
GameInstance* GameSection::getInstance() const { return scene ? scene->getInstance() : nullptr; }

// The handlers capture a raw this, so onDestroy has to drop them before the section goes. Death
// and flight share one handler: either way the monster no longer holds its event back.
void GameSection::onInit() {
    watchTarget(scene, ev::MonsterCreated, [this](MonsterMade& made) { onMonsterCreated(made); });
    watchTarget(scene, ev::MonsterDie, [this](GameMonster& monster) { onMonsterGone(monster); });
    watchTarget(scene, ev::MonsterFled, [this](GameMonster& monster) { onMonsterGone(monster); });
    watchTarget(scene, ev::FleeMonsterCreate, [this](GameInstance& instance) { onFleeMonsterCreate(instance); });
}

void GameSection::onDestroy() {
    unwatchAll();
    DebugLog("GameSection-unwatchTarget: MonsterDie");
}

// This can give up the scene's hold on the section in the middle of one of its own scripts, which
// is why the script runners keep a Ref to it.
void GameSection::onRacingOver() {
    if (scene) scene->removeGameSection(getId());
}

// The avatar.

bool GameSection::checkSection(GameAvatar* avatar) {
    const GamePosition at = avatar->getGamePosition();
    if (checkInSection(at.x, at.z)) return isAvatarIn(avatar->getId()) || onEnter(avatar);
    return isAvatarIn(avatar->getId()) && onExit(avatar);
}

bool GameSection::onEnter(GameAvatar* avatar) {
    Ref<GameSection> keep(this);
    addAvatarId(avatar->getId());
    // The enter script runs for the first avatar only, and the flag is set before the script
    // starts. The SectionOnEnter message below goes out at every entry.
    if (!std::exchange(entered, true)) runEvents(tmpl->enterEvents);
    // An instance can only be had through a scene, so this check also covers the use of scene in
    // the message.
    if (auto* instance = getInstance())
        emit(*instance, ev::SectionOnEnter, {scene->getSceneTemplateId(), getSectionId()});
    return true;
}

bool GameSection::onExit(GameAvatar* avatar) {
    removeAvatarId(avatar->getId());
    return true;
}

// Its script.

void GameSection::onEnable(bool runEnterEvents) {
    if (enabled) return;
    Ref<GameSection> keep(this);
    // The script runs while the section still counts as disabled, so update sends no beat until
    // the table below is filled.
    if (runEnterEvents) runEvents(tmpl->enterEvents);
    enabled = true;
    for (const SectionEvent& event : tmpl->heartbeatEvents) {
        EventState& state = events[event.eventId];
        if (state.event) continue;  // enabled before: it goes on where it was
        state.event = &event;
        state.rows = event.monsterSequence;
        // An event without an "active" parameter starts active; only an explicit false makes it
        // wait for activeEvent.
        const AnyValue& active = getSectionEventBaseParam("active", &event);
        state.active = active.isNull() || active.getBoolValue();
    }
}

void GameSection::update(uint64_t) {
    if (!enabled || paused || !scene) return;
    const int64_t now = GetBattleTime();
    // More than a full interval must pass: after a beat at 5000, a frame at 6000 is still too
    // early and one at 6016 beats. The next is then counted from 6016, so a long frame yields one
    // beat and no catching up.
    if (now - lastHeartbeat <= heartbeatInterval) return;
    onHeartbeat();
    lastHeartbeat = now;
}

void GameSection::onHeartbeat() {
    Ref<GameSection> keep(this);
    for (const SectionEvent& event : tmpl->heartbeatEvents) {
        EventState& state = events[event.eventId];
        if (!state.active) continue;
        // With startCount 3 and count 5 the event fires on beats 3, 8 and 13. The lower limit of 1
        // keeps the remainder below from dividing by zero. Beats are counted per event and only
        // while it is active, so an event that was switched off resumes its rhythm where it
        // stopped.
        const int every = std::max(1, getSectionEventBaseParam("count", &event).getIntValue());
        const int first = getSectionEventBaseParam("startCount", &event).getIntValue();
        const int beat = ++state.heartbeats;
        if (beat >= first && (beat - first) % every == 0) onEvent(&event);
    }
}

void GameSection::onEvent(const SectionEvent* event) {
    // An event whose logic type has no strategy is passed over.
    if (const auto* rule = getStrategy<SectionEventLogic>(event->logicType)) rule->onEvent(event, this);
}

void GameSection::runEvents(const std::vector<SectionEvent>& events) {
    for (const SectionEvent& event : events) onEvent(&event);
}

const AnyValue& GameSection::getSectionEventBaseParam(const std::string& name, const SectionEvent* event) const {
    return paramOf(event->baseParams, name);
}

void GameSection::activeEvent(uint16_t eventId) {
    // Looked up first because events[] would create an entry for an unknown number.
    if (find(eventId)) events[eventId].active = true;
}

void GameSection::unactiveEvent(uint16_t eventId) {
    if (find(eventId)) events[eventId].active = false;
}

// Null for a number that has no state yet. A state can also exist without an event, made by mere
// counting, so callers test its event pointer too.
const GameSection::EventState* GameSection::find(uint16_t eventId) const { return base::seek(events, eventId); }

// Spawning.

MonsterSequence GameSection::getSpawnMonsterInfo(uint16_t eventId) const {
    const EventState* state = find(eventId);
    if (!state || state->rows.empty()) return {};
    MonsterSequence row = state->rows.front();
    row.amount = std::clamp<int>(tmpl->maxMonster - aliveMonsters, 0, row.amount);
    return row;
}

GameMonster* GameSection::spawnMonster(Id id, const MonsterSequence& row, const Point2D& at, uint16_t eventId,
                                       const std::string& logicName, float hpAddRatio, int dictLevel, int level,
                                       float strengthRatio) {
    GameInstance* instance = getInstance();
    // This local hides the member tmpl: within this function the name means the monster's
    // template, not the section's.
    const auto* tmpl = qd::getTemplate<MonsterTemplate>(row.monsterTmplId);
    if (!instance || !tmpl) {
        DebugLog("section %d: no monster template %u", getSectionId(), row.monsterTmplId);
        return nullptr;
    }
    // Of the rows marked random, only the one that matches the instance's pick yields a monster.
    if (row.isRandom && row.monsterTmplId != instance->getRandomMonsterTmplId()) return nullptr;

    const StageTemplate& stage = *instance->getStageTemplate();
    // A level of -1 means "not given": the instance's value is taken if it isn't 0, else the
    // stage's. With 0 in the instance and 12 in the stage the result is 12; an explicit 5 stays 5.
    if (dictLevel == -1) dictLevel = instance->monsterDictLevel ? instance->monsterDictLevel : stage.monsterDictLevel;
    if (level == -1) level = instance->stageLevel ? instance->stageLevel : stage.stageLevel;
    MonsterRequest request{row.monsterTmplId, level, dictLevel, logicName, hpAddRatio, strengthRatio};
    const auto& rule = instance->spawnRule;
    // The rule can turn the spawn down here, before a monster exists.
    if (rule && !rule->prepare(request)) return nullptr;
    GameMonster* monster = scene->createGameMonster(id, row, at, request);
    if (!monster) return nullptr;
    Ref<GameMonster> keep(monster);
    if (rule) rule->onSpawned(*monster);
    // onMonsterGone reads these two back to find the section and the event, so they must be set
    // before anyone hears of the monster. The section is named by its object id, not by its number
    // in the data.
    monster->sectionId = getId();
    monster->sequenceIndex = eventId;
    loadStageEffects(*monster);

    std::vector<Id> drops;
    instance->getOnceDropItemsByMonsterTmplId(row.monsterTmplId, drops);
    instance->getOnceDropGolds(drops);
    monster->setDropItems(drops);
    // Sent last, when buffs and drops are in place: onMonsterCreated counts the monster and may
    // run the spawn-finish script at once.
    emit(*scene, ev::MonsterCreated, {id, getId(), eventId});
    return monster;
}

// What the stage gives its monsters: random buffs, and the time they aim before they cast.
void GameSection::loadStageEffects(GameMonster& monster) const {
    const MonsterTemplate& tmpl = *monster.getTemplate();
    const StageTemplate& stage = *getInstance()->getStageTemplate();
    if ((stage.castElite || tmpl.type == MONSTER_ELITE) && tmpl.race != RACE_SCENERY) {
        if (const auto* effects = qd::getTemplate<RandomEffectTemplate>(stage.randomEffectId))
            monster.loadBuff(effects);
    }
    const auto own = stage.enemyCastMap.find(tmpl.tmplId);
    const int castLevel = own == stage.enemyCastMap.end() ? stage.castBeforeLevel : own->second;
    if (const auto* times = qd::getTemplate<CommonDictTemplate>(stage.castTimeDictId))
        monster.setCastBeforeTime(times->getValue(castLevel).getFloatValue());
}

// Takes spawned monsters off the front row of the event's queue. From a row of 5, removing 2
// leaves 3, and removing those 3 drops the row. When no row is left, spawning is over for this
// event.
void GameSection::removeMonsterFromSequence(uint16_t eventId, uint32_t tmplId, unsigned amount) {
    const EventState* known = find(eventId);
    if (!known || !known->event || known->event->monsterSequence.empty())
        return ErrorLog("no monster seq found with eventId %d", eventId);
    EventState& state = events[eventId];
    if (state.rows.empty()) {
        ErrorLog("no monster in seq eventId %d", eventId);
    } else if (state.rows.front().monsterTmplId != tmplId) {
        ErrorLog("no monster found in monster seq %u", tmplId);
    } else if (amount < state.rows.front().amount) {
        state.rows.front().amount -= amount;
    } else if (amount == state.rows.front().amount) {
        state.rows.erase(state.rows.begin());
    }
    if (!state.rows.empty()) return;
    // The order matters: isMonsterAllKilled answers false until onSpawnFinish has set its flag.
    // The killFinished test keeps the kill script from running again if it already ran meanwhile.
    Ref<GameSection> keep(this);
    onSpawnFinish(eventId);
    // When the last spawn failed and the others are dead already, no death will follow.
    if (isMonsterAllKilled(eventId) && !find(eventId)->killFinished) onKillFinish(eventId);
}

bool GameSection::isSpawnFinished(uint16_t eventId) const {
    const EventState* state = find(eventId);
    return state && state->spawnFinished;
}

// False while rows are still to come, so killing a first wave early doesn't end the event. The
// flag in the map means gone, dead or fled. An event that made no monsters passes as soon as its
// spawning is finished.
bool GameSection::isMonsterAllKilled(uint16_t eventId) const {
    return isSpawnFinished(eventId) &&
           std::ranges::all_of(find(eventId)->monsters, [](const auto& monster) { return monster.second; });
}

// Places to spawn at.

Point2D GameSection::avatarPoint() const {
    const auto avatars = scene->getGameAvatarList();
    if (avatars.empty()) return {};
    const GamePosition at = avatars.front()->getGamePosition();
    return {at.x, at.z};
}

Point2D GameSection::besideAvatar(const Point2D& offset) const {
    const Point2D at = avatarPoint();
    // Only y is held to the ground: an avatar at 180 with an offset of 50 and an upper edge of 200
    // gives 200. The x may lie outside the section.
    return {at.x + offset.x, std::clamp(at.y + offset.y, scene->getGroudDown(), scene->getGroudUp())};
}

int GameSection::getPosType(uint16_t eventId) const {
    const EventState* state = find(eventId);
    return state && state->event ? getSectionEventBaseParam("posType", state->event).getIntValue() : 0;
}

int GameSection::getPosIndex(uint16_t eventId) const {
    const EventState* state = find(eventId);
    return state ? state->posIndex : 0;
}

void GameSection::setPosIndex(uint16_t eventId, int index) { events[eventId].posIndex = index; }

Point2D GameSection::getSpawnMonsterPoint(uint16_t eventId) {
    if (getPosType(eventId) != racingPoints) return getRespawnPoint(eventId);
    const int index = getPosIndex(eventId);
    // Advanced before the place is worked out, so the next call takes the next place in the list.
    setPosIndex(eventId, index + 1);
    return getRacingPoint(eventId, index);
}

std::vector<Point2D> GameSection::getPositionList(std::vector<Point2D> points, size_t count) {
    count = std::min(count, points.size());
    // A partial shuffle: step i swaps in a pick from the places not yet chosen, so none comes
    // twice. For 2 of 5, the first draw is from indexes 0 to 4 and the second from 1 to 4.
    for (size_t i = 0; i < count; ++i) std::swap(points[i], points[random_between(int(i), int(points.size()) - 1)]);
    points.resize(count);
    return points;
}

// Each place once before one is taken again: creatures that are born on one spot walk as one.
Point2D GameSection::getRespawnPoint(uint16_t eventId) {
    const auto found = events.find(eventId);
    if (found == events.end() || !found->second.event || found->second.event->positionList.empty())
        return getRespawnPointRandom();
    const SectionEvent& event = *found->second.event;
    std::vector<Point2D>& free = found->second.freePlaces;
    // An empty pool is refilled in a new random order. With three places, spawns 1 to 3 use each
    // once; the fourth starts a new round and may land on the place of the third.
    if (free.empty()) free = getPositionList(event.positionList, event.positionList.size());
    const Point2D place = free.back();
    free.pop_back();
    return getSectionEventBaseParam("isOpposite", &event).getBoolValue() ? besideAvatar(place) : place;
}

Point2D GameSection::getRacingPoint(uint16_t eventId, int index) const {
    const EventState* state = find(eventId);
    if (state && state->event && index >= 0 && index < int(state->event->positionList.size())) {
        const Point2D place = state->event->positionList[index];
        // With isOpposite the listed place is an offset from the avatar. Otherwise its x counts
        // from the section's left edge: left 1000 and place 200 give 1200.
        if (getSectionEventBaseParam("isOpposite", state->event).getBoolValue()) return besideAvatar(place);
        return {getLeft() + place.x, place.y};
    }
    const Point2D random = getRespawnPointRandom();
    return {getLeft() + random.x, random.y};
}

Point2D GameSection::getRespawnPointRandom() const {
    const Point2D avatar = avatarPoint();
    const float down = scene->getGroudDown();
    const float up = scene->getGroudUp();
    // Starting on the avatar makes the first test fail, so at least one point is drawn. After ten
    // draws the last one is kept, however near it is.
    Point2D point = avatar;
    auto tooNear = [&] {
        const float dx = point.x - avatar.x, dy = point.y - avatar.y;
        // Squares are compared to spare a root: 300 across and 200 up give 130000, below 160000,
        // so the point is drawn again.
        return dx * dx + dy * dy < respawnDistance * respawnDistance;
    };
    for (int draw = 0; draw < 10 && tooNear(); ++draw) {
        point.x = (getLeft() + getRight()) / 2 + (getRight() - getLeft()) / 2 * random_between(-1, 1);
        point.y = (down + up) / 2 + (up - down) / 2 * random_between(-1, 1);
    }
    return point;
}

// Counting.

void GameSection::onMonsterCreated(const MonsterMade& made) {
    // The scene's message reaches all of its sections, so each one picks out its own monsters.
    if (made.sectionId != getId()) return;
    EventState& state = events[made.eventId];
    state.monsters.emplace(made.monsterId, false);
    ++createdMonsters;
    ++aliveMonsters;
    // When the last row was taken off the queue before this monster was announced, its arrival
    // ends the spawning. States without an event, such as a flee monster's, are only counted.
    if (state.event && !state.event->monsterSequence.empty() && state.rows.empty()) onSpawnFinish(made.eventId);
}

void GameSection::onMonsterGone(GameMonster& monster) {
    if (monster.sectionId != getId()) return;
    Ref<GameSection> keep(this);
    const uint16_t eventId = monster.sequenceIndex;
    bool& gone = events[eventId].monsters[monster.getId()];
    // A monster reported twice is counted once, so the kill script can't be set off by a repeat.
    if (std::exchange(gone, true)) return;
    aliveMonsters = std::max(0, aliveMonsters - 1);
    if (!isMonsterAllKilled(eventId)) return;
    lastKilledMonster = monster.getId();
    onKillFinish(eventId);
}

void GameSection::onSpawnFinish(uint16_t eventId) {
    Ref<GameSection> keep(this);
    const SectionEvent* event = events[eventId].event;
    // The flag follows the script, so a script that leads back to checkSectionFinish can't close
    // the section over an event whose own script is still running.
    if (enabled && event) runEvents(event->spawnFinishEvents);
    events[eventId].spawnFinished = true;
    checkSectionFinish();
}

// Takes no Ref of its own: onMonsterGone and removeMonsterFromSequence already hold one while the
// script runs.
void GameSection::onKillFinish(uint16_t eventId) {
    const SectionEvent* event = events[eventId].event;
    if (enabled && event) runEvents(event->killedFinishEvents);
    events[eventId].killFinished = true;
    checkSectionFinish();
}

// An event that the finish list names holds the section back only when it is a heartbeat event.
void GameSection::checkSectionFinish() {
    // Numbers without a state don't count as open, so an empty finish list lets the section finish
    // at the first check. The finished flag limits that to one time.
    const bool open = std::ranges::any_of(tmpl->finishEventIdList, [this](int16_t id) {
        const EventState* state = find(id);
        return state && state->event && !(state->spawnFinished && state->killFinished);
    });
    if (!open && !finished) onFinish();
}

void GameSection::onFinish() {
    Ref<GameSection> keep(this);
    finished = true;  // first: a finish event may spawn, and so ask again
    runEvents(tmpl->finishEvents);
    if (auto* instance = getInstance())
        emit(*instance, ev::SectionFinished, {scene->getSceneTemplateId(), getSectionId()});
}

// The nearest locked section behind the avatar sends the next flee monster into view.
void GameSection::onFleeMonsterCreate(GameInstance& instance) {
    if (!scene || scene->getInstance() != &instance) return;
    // Every section of the scene hears the request. This test comes before the pop so that only
    // one section takes a monster from the queue.
    if (scene->getPreGameSectionByX(avatarPoint().x, true) != this) return;
    FleeMonster next;
    if (!instance.popFrontInstanceFleeMonster(next)) return;
    const auto* tmpl = qd::getTemplate<MonsterTemplate>(next.tmplId);
    const auto* places = tmpl ? qd::getTemplate<PosTemplate>(tmpl->getParam("fleePosTmpId").getIntValue()) : nullptr;
    if (!places || places->positionList.empty()) return;
    const Point2D place = places->positionList[random_between(0, int(places->positionList.size()) - 1)];
    const base::Rect& screen = instance.screenRect;
    MonsterSequence row;
    row.monsterTmplId = next.tmplId;
    row.amount = 1;
    // Places are offsets from the middle of the screen: with screen.x 1000, width 800 and place.x
    // -500 the monster appears at 900, just beyond the left edge. It is booked under event 0.
    GameMonster* monster =
        spawnMonster(GameWorld::getInstance()->newId(ObjectKind::Monster), row,
                     {screen.x + place.x + screen.width / 2, screen.y + place.y + screen.height / 2}, 0);
    if (!monster) return;
    std::vector<GameMonster::Drop> drops;
    for (const auto& [item, count] : next.drops) drops.push_back({item, uint16_t(count)});
    monster->setDropList(std::move(drops));
    monster->setVariable("fleeMonsterDie", next.index);
}

// The sections of a scene.

bool GameSectionContainer::addGameSection(GameSection* section) {
    if (!all.add(section)) return false;
    // If two sections carry the same number, the later one answers to it.
    byNumber[section->getSectionId()] = section->getId();
    return true;
}

bool GameSectionContainer::removeGameSection(Id id) {
    // The index is keyed by number but removal goes by object id, so entries are matched by value.
    // A number since taken over by another section keeps its entry.
    std::erase_if(byNumber, [&](const auto& entry) { return entry.second == id; });
    return all.remove(id);
}

GameSection* GameSectionContainer::getGameSectionByTmplId(uint16_t sectionId) const {
    const auto found = byNumber.find(sectionId);
    return found == byNumber.end() ? nullptr : all.get(found->second);
}

void GameSectionContainer::clearGameSections() {
    byNumber.clear();
    all.clear();
}

GameSection* GameSectionContainer::getGameSectionByX(float x) const {
    // Both edges belong to the section, so on a shared border two sections match and the
    // container's search order decides.
    return all.find([&](GameSection* section) { return section->getLeft() <= x && x <= section->getRight(); });
}

// Finds the section that ends closest before x; one that contains x doesn't count. With right
// edges at 500, 900 and 1500, x 1200 gives the one ending at 900. Null when none qualifies.
GameSection* GameSectionContainer::getPreGameSectionByX(float x, bool lockedOnly) const {
    GameSection* nearest = nullptr;
    all.forEach([&](GameSection* section) {
        if (section->getRight() >= x || (lockedOnly && !section->isLocked())) return;
        if (!nearest || section->getRight() > nearest->getRight()) nearest = section;
    });
    return nearest;
}

// The mirror image, by left edges: with 1000, 1600 and 2400, x 1200 gives the section that starts
// at 1600.
GameSection* GameSectionContainer::getNextGameSectionByX(float x, bool lockedOnly) const {
    GameSection* nearest = nullptr;
    all.forEach([&](GameSection* section) {
        if (section->getLeft() <= x || (lockedOnly && !section->isLocked())) return;
        if (!nearest || section->getLeft() < nearest->getLeft()) nearest = section;
    });
    return nearest;
}

}  // namespace qd
