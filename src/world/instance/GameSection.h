// A stretch of a scene with its own script: reacts when the avatar first walks in, runs its
// events once a second while enabled, spawns monsters in waves, counts them, and finishes
// when the waves it names have come and died.
#pragma once

#include <map>
#include <memory>
#include <set>
#include <vector>

#include "Classes/Template/MonsterSequence.h"
#include "core/AnyValue.h"
#include "core/GameObject.h"
#include "world/IdContainer.h"
#include "world/types.h"

namespace qd {

class GameAvatar;
class GameInstance;
class GameMonster;
class GameScene;
struct MonsterMade;
struct SectionEvent;
struct SectionTemplate;

class GameSection : public GameObject {
 public:
    static Ref<GameSection> create(Id id, std::shared_ptr<const SectionTemplate> tmpl, GameScene* scene);
    ~GameSection() override;

    void onClean() override;
    BaseValue* get(const char*) const override { return nullptr; }
    int handleMessage(GameMessage*) override { return -1; }
    const char* getObjectTypeString() const override { return "GameSection"; }

    const SectionTemplate* getTemplate() const { return tmpl.get(); }
    uint16_t getSectionId() const;
    GameScene* getScene() const { return scene; }
    GameInstance* getInstance() const;

    void onInit();
    void onDestroy();
    void update(uint64_t ms);
    void onHeartbeat();
    void checkSectionFinish();
    void onFinish();
    void onEnable(bool runEnterEvents);
    void onDisable() { enabled = false; }
    void onLock() { locked = true; }
    void onUnlock() { locked = false; }
    void pause() { paused = true; }
    void resume() { paused = false; }
    void onRacingOver();  // leaves the scene
    bool isLocked() const { return locked; }
    bool isEnabled() const { return enabled; }
    bool isFinished() const { return finished; }

    // The avatar in it.
    bool checkSection(GameAvatar* avatar);
    bool onEnter(GameAvatar* avatar);
    bool onExit(GameAvatar* avatar);
    bool isAvatarIn(Id id) const { return avatarsIn.count(id) != 0; }
    void addAvatarId(Id id) { avatarsIn.insert(id); }
    void removeAvatarId(Id id) { avatarsIn.erase(id); }
    bool checkInSection(float x, float depth) const { return area.contains({x, depth}); }
    float getLeft() const;
    float getRight() const;

    // For the rules that run its events.
    void onEvent(const SectionEvent* event);
    const AnyValue& getSectionEventBaseParam(const std::string& name, const SectionEvent* event) const;
    void activeEvent(uint16_t eventId);
    void unactiveEvent(uint16_t eventId);
    MonsterSequence getSpawnMonsterInfo(uint16_t eventId) const;  // the next row, no more than there is room for
    Point2D getSpawnMonsterPoint(uint16_t eventId);
    GameMonster* spawnMonster(Id id, const MonsterSequence& row, const Point2D& at, uint16_t eventId,
                              const std::string& logicName = {}, float hpAddRatio = 0, int dictLevel = -1,
                              int level = -1, float strengthRatio = 1);
    void removeMonsterFromSequence(uint16_t eventId, uint32_t tmplId, unsigned amount);
    bool isSpawnFinished(uint16_t eventId) const;
    bool isMonsterAllKilled(uint16_t eventId) const;
    int getPosType(uint16_t eventId) const;
    int getPosIndex(uint16_t eventId) const;
    void setPosIndex(uint16_t eventId, int index);
    Point2D getRespawnPoint(uint16_t eventId);
    Point2D getRespawnPointRandom() const;
    Point2D getRacingPoint(uint16_t eventId, int index) const;
    static std::vector<Point2D> getPositionList(std::vector<Point2D> points, size_t count);  // drawn, each once

    int getAliveMonsters() const { return aliveMonsters; }

    float xOffset = 0;

    // --- Kept for other callers ---
    int getCreatedMonsters() const { return createdMonsters; }
    Id getLastKilledMonster() const { return lastKilledMonster; }
    float getBorderX(GameOrientation facing) const { return facing == -1 ? getRight() : getLeft(); }

 private:
    // What an event has done so far.
    struct EventState {
        const SectionEvent* event = nullptr;  // set for heartbeat events once the section was enabled
        bool active = false;
        std::vector<MonsterSequence> rows;  // still to spawn
        bool spawnFinished = false;
        bool killFinished = false;
        std::map<Id, bool> monsters;  // by id: dead or fled
        int posIndex = 0;
        std::vector<Point2D> freePlaces;  // of its list
        int heartbeats = 0;
    };

    GameSection(Id id, std::shared_ptr<const SectionTemplate> tmpl, GameScene* scene);

    void runEvents(const std::vector<SectionEvent>& events);
    void onMonsterCreated(const MonsterMade& made);
    void onMonsterGone(GameMonster& monster);
    void onFleeMonsterCreate(GameInstance& instance);
    void onSpawnFinish(uint16_t eventId);
    void onKillFinish(uint16_t eventId);
    Point2D avatarPoint() const;
    Point2D besideAvatar(const Point2D& offset) const;
    void loadStageEffects(GameMonster& monster) const;
    const EventState* find(uint16_t eventId) const;

    std::shared_ptr<const SectionTemplate> tmpl;
    Weak<GameScene> scene;
    base::Rect area;  // on the ground: x and depth
    std::map<uint16_t, EventState> events;
    std::set<Id> avatarsIn;
    int64_t lastHeartbeat = 0;
    bool locked;
    bool enabled;
    bool entered = false;
    bool finished = false;
    bool paused = false;
    int aliveMonsters = 0;
    int createdMonsters = 0;
    Id lastKilledMonster = 0;
};

// The sections of a scene, by id, by their number in the data and by place.
class GameSectionContainer {
 public:
    bool addGameSection(GameSection* section);
    bool removeGameSection(Id id);
    GameSection* getGameSection(Id id) const { return all.get(id); }
    GameSection* getGameSectionByTmplId(uint16_t sectionId) const;
    std::vector<Ref<GameSection>> getGameSectionList() const { return all.list(); }
    std::vector<Ref<GameSection>> getGameSectionList(auto keep) const { return all.list(keep); }
    void forEachGameSection(auto each) const { all.forEach(each); }
    void clearGameSections();

    GameSection* getGameSectionByX(float x) const;                       // x lies in it
    GameSection* getPreGameSectionByX(float x, bool lockedOnly) const;   // the nearest wholly left of x
    GameSection* getNextGameSectionByX(float x, bool lockedOnly) const;  // the nearest wholly right of x

 private:
    IdContainer<GameSection> all;
    std::map<uint16_t, Id> byNumber;
};

}  // namespace qd
