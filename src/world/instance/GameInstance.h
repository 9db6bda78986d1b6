// One run of a stage: its scenes, its fighters, what wins and loses it, and what it hands
// out. The game mode decides; the instance keeps the state and calls the mode's rule.
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "Classes/Template/StageTemplate.h"
#include "core/AnyValue.h"
#include "core/GameObject.h"
#include "world/containers.h"
#include "world/instance/condition_containers.h"
#include "world/types.h"

namespace qd {

class GameAvatar;
class GameDropItem;
class GameMonster;
class GamePartner;
class GameScene;
class InstanceLogic;
struct GunInstanceConfigTemplate;
struct InstanceTemplate;
struct MonsterRequest;

// So many kills of one monster within a time, on top of the stage's goals.
struct LimitKillEntry : LimitKill {
    enum State { WAITING, ACTIVE, DONE, FAILED } state = WAITING;
};

// A run won by collecting what monsters may drop.
struct CollectInstanceData {
    uint32_t dropItemTmplId = 0;
    int initProbability = 0;    // percent
    int adjustProbability = 0;  // percent
    int adjustCount = 0;        // failed draws until the adjusted chance counts
    int targetCount = 0;
    int limitTime = 0;  // seconds
    std::string tips;
};

// A run won by killing one kind of monster that appears by chance.
struct MonsterKillData {
    int failedRolls = 0;
    int total = 0;
    float basePercent = 0;
    float thresholdPercent = 0;
    uint32_t monsterId = 0;
    std::string emergeMode;
    int killCount = 0;
    bool isRight = false;
};

struct RewardItemInfo {
    uint32_t tmplId = 0;
    uint32_t count = 0;
};

using ItemCounts = std::map<uint32_t, uint32_t>;  // item template, count

struct FleeMonster {
    uint32_t tmplId = 0;
    int index = 0;  // its place in the stage's list
    ItemCounts drops;
};

// What a kind of battle, beside its game mode, makes of the monsters that the stage has in store.
class SpawnRule {
 public:
    virtual ~SpawnRule() = default;
    virtual bool prepare(MonsterRequest& request) const = 0;  // false: it doesn't come
    virtual void onSpawned(GameMonster& monster) const = 0;   // before anyone hears of it
};

class GameInstance : public GameObject,
                     public GameSceneContainer,
                     public GameInstanceObjectiveContainer,
                     public GameInstanceMileStoneContainer,
                     public GameInstanceFailContainer,
                     public GameInstanceStarEvaluationContainer,
                     public GameAvatarContainer,
                     public GamePartnerContainer {
 public:
    static Ref<GameInstance> create(Id id, uint32_t instanceTmplId, uint32_t stageTmplId, GameAvatar* avatar);
    ~GameInstance() override;

    void onClean() override;
    BaseValue* get(const char*) const override { return nullptr; }
    int handleMessage(GameMessage*) override { return -1; }
    const char* getObjectTypeString() const override { return "GameInstance"; }

    // Life.
    void init();
    void enterInstance(GameAvatar* avatar);
    bool exitInstance(GameAvatar* avatar);
    void update(uint64_t ms);
    bool finish(InstanceState result);  // once; false when the run is not going on
    void handleFinish();                // announces the end
    bool runSceneEndCutScene();
    // Above 0 monsters stand still, 1 bullets, 2 partners, 3 avatars, 4 sections;
    // 6 stops the instance, 7 the whole world's messages.
    void setPauseLevel(int level);
    int getPauseLevel() const { return pauseLevel; }
    bool isPaused() const { return paused; }
    bool holdsMessages() const { return messagesPaused; }

    // Countdowns start when startUpdateTime() says so.
    void startSurvivleInstance(int64_t seconds);   // held out: won
    void startTimeLimitInstance(int64_t seconds);  // run out: lost
    void startUpdateTime() { countdownRunning = true; }
    void stopCountdown();  // for good, until another one starts
    int64_t getCountdownRemaining() const { return countdownRemaining; }
    void addCountdown(int64_t ms) { countdownRemaining += ms; }

    const InstanceTemplate* getTemplate() const { return tmpl; }
    const StageTemplate* getStageTemplate() const { return stageTemplate; }
    const InstanceLogic* getLogic() const { return logic; }
    GameAvatar* getAvatar() const { return avatar; }
    GameScene* getCurrentScene() const { return currentScene; }
    InstanceState getState() const { return state; }
    bool isOver() const { return state == INSTANCE_WON || state == INSTANCE_LOST; }
    uint64_t getPassTime() const { return passTime; }  // ms of fighting, without pauses
    float getSceneWidth() const;
    float getSceneHeight() const;
    const AnyValue& getLogicParam(const std::string& name) const;
    int getLogicParam(const char* name, int otherwise) const;
    bool isNetwork() const { return network; }
    void setNetwork(bool on) { network = on; }

    // Passed on to the game mode.
    void onEnter(GameAvatar* avatar);
    bool onExit(GameAvatar* avatar);
    void onEnter(GamePartner* partner);
    bool onExit(GamePartner* partner);
    void onFinished();
    void onDestroy();
    void onStartShot();
    void onCancelShot();
    void onMoveCamera(float seconds);
    void onWinHandle();
    void onFailHandle();
    void cleared();
    void timeEnd();
    bool canRevive();
    bool sectionFinished(uint16_t sectionId);
    int getInstanceLogicType() const;

    // Conditions.
    void activeInstanceObjective(int step);
    void checkMilestoneFinish();                   // the last milestone lets the mode end the run
    void checkResultFail(GameInstanceFail* fail);  // so does the last fail condition of a group
    int getStarEvaluationFinishCount() const;

    // Drops.
    void setInstanceDropItems(std::map<uint32_t, std::vector<ItemCounts>> drops);
    void setInstanceDropGolds(uint32_t gold) { dropGolds = gold; }
    void setInstanceBoxItems(std::vector<ItemCounts> items) { boxItems = std::move(items); }
    void getOnceDropItemsByMonsterTmplId(uint32_t tmplId, std::vector<Id>& items);
    void getOnceDropGolds(std::vector<Id>& items);
    void createDropBoxItems(const GamePosition& at);

    // Rewards, by account.
    void setGoldReward(Id account, uint64_t gold) { goldRewards[account] += gold; }
    void addItemReward(Id account, Id item);
    void clearInstanceReward();  // what was not handed out leaves the world

    // What the server chose.
    void setRandomMonsterTmplId(uint32_t tmplId) { randomMonsterTmplId = tmplId; }
    uint32_t getRandomMonsterTmplId() const { return randomMonsterTmplId; }
    void addRandomReward(const RewardItemInfo& info) { randomRewards.push_back(info); }
    const std::vector<RewardItemInfo>& getRandomRewards() const { return randomRewards; }

    // Flee monsters.
    void setInstanceFleeMonsterList(std::vector<FleeMonster> list);
    bool popFrontInstanceFleeMonster(FleeMonster& next);
    const std::vector<int>& getKilledFleeMonsters() const { return killedFleeMonsters; }

    // Collect runs.
    void setCollectData(const CollectInstanceData& data);
    bool isCollectInstance() const { return collectData && collectData->dropItemTmplId; }
    int getCollectProbability() const;
    void setCollectAccRandTimes(int n) { collectAccRandTimes = n; }
    void addCollectAccRandTimes() { ++collectAccRandTimes; }
    Ref<GameDropItem> getCollectGameDropItem();
    bool isCollectFinished() const;
    int getCollectedSpecialItemCount() const { return collectedSpecialItems; }
    void setCollectedSpecialItemCount(int count);  // reaching the target wins
    int getCollectTargetItemCount() const { return collectData ? collectData->targetCount : 0; }
    std::string getCollectTargetItemName() const;

    // Monster-kill runs.
    void setMonsterKillData(const MonsterKillData& data);
    MonsterKillData* getMonsterKillData() const { return monsterKillData.get(); }
    float getCreateMonsterPercent_MK() const;
    bool randSpecificMonster_MK();
    void checkForMonsterDead_MK(GameMonster& monster);
    void clearMonsterDead_MK() { monsterKillData.reset(); }

    // Limit kills.
    void setLimitKillData(const std::vector<LimitKill>& kills);
    const std::vector<LimitKillEntry>& getLimitKills() const { return limitKills; }
    void setLimitKillFailed();

    // How much harder the run is than its data say.
    void setDamageDifficultRatio(float ratio) { damageDifficultRatio = ratio; }
    void setHpDifficultRatio(float ratio) { hpDifficultRatio = ratio; }
    float getDamageDifficultRatio() const { return damageDifficultRatio; }
    float getHpDifficultRatio() const { return hpDifficultRatio; }
    void setSuppressCorrectInfo(uint32_t suppressTmplId, float required, float actual);
    float getSuppressFactor() const { return suppressFactor; }
    bool beSuppressed(const std::string& attribute) const { return suppressedAttributes.count(attribute) != 0; }

    // What the game mode must remember.
    void setLogicCacheParam(const std::string& name, const AnyValue& value) { logicCache[name] = value; }
    const AnyValue& getLogicCacheParam(const std::string& name) const;

    base::Rect screenRect;  // what the player sees of the ground, written on "getCurrentScreenRect"
    const GunInstanceConfigTemplate* gunConfig = nullptr;
    uint32_t fleeTmplId = 0;
    uint32_t randomMonsterTmplId = 0;
    std::string timeOverReason;            // what a clock that has run out tells the player; empty: only that it has
    int stageLevel = 0;                    // of spawned monsters; 0: the stage's
    int monsterDictLevel = 0;              // likewise
    std::unique_ptr<SpawnRule> spawnRule;  // or null

    // --- Kept for other callers ---
    void avatarDie();
    void avatarRevive();
    void distributeInstanceReward();
    int getCollectInstanceLimitTime() const { return collectData ? collectData->limitTime : 0; }
    void clearLogicCacheParam() { logicCache.clear(); }

 private:
    GameInstance(Id id, const InstanceTemplate* tmpl, const StageTemplate* stage, const InstanceLogic* logic,
                 GameAvatar* avatar);
    void watchEvents();
    void updateCountdown(uint64_t ms);
    void updateFleeTimer();
    void enterPartners(GameAvatar* avatar);
    void pause(int level);
    void resume(int level);
    void onInstanceObjectiveFinished(GameInstanceObjective& objective);
    void onInstanceMileStoneFinished(GameInstanceMileStone& milestone);
    void onResultFail(GameInstanceFail& fail);
    void onMonsterCreated(Id monsterId);
    void onMonsterDie(GameMonster& monster);
    Id createRewardItem(uint32_t tmplId, int count);

    const InstanceTemplate* tmpl;
    const StageTemplate* stageTemplate;
    const InstanceLogic* logic;
    Ref<GameAvatar> avatar;
    GameScene* currentScene = nullptr;
    InstanceState state = INSTANCE_CREATED;
    int pauseLevel = 0;
    bool paused = false;
    bool messagesPaused = false;  // by this instance
    bool network = true;
    enum class Countdown { NONE, SURVIVAL, TIME_LIMIT } countdown = Countdown::NONE;
    bool countdownRunning = false;
    int64_t countdownRemaining = 0;  // ms
    int64_t lastLocalHeartbeat = 0;
    uint64_t passTime = 0;

    std::map<Id, std::vector<Id>> itemRewards;
    std::map<Id, uint64_t> goldRewards;
    std::map<uint32_t, std::vector<ItemCounts>> dropItemsByMonster;  // one batch a monster
    uint32_t dropGolds = 0;
    std::vector<ItemCounts> boxItems;
    std::vector<Id> createdItems;
    std::vector<LimitKillEntry> limitKills;
    std::vector<RewardItemInfo> randomRewards;
    int collectedSpecialItems = 0;
    int collectAccRandTimes = 0;
    std::unique_ptr<CollectInstanceData> collectData;
    std::unique_ptr<MonsterKillData> monsterKillData;
    std::deque<FleeMonster> fleeList;
    std::vector<int> killedFleeMonsters;
    uint64_t nextFleeTime = 0;
    float damageDifficultRatio = 1;
    float hpDifficultRatio = 1;
    float suppressFactor = 1;
    std::set<std::string> suppressedAttributes;
    std::unordered_map<std::string, AnyValue> logicCache;
};

}  // namespace qd
