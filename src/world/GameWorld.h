// The root of the simulation and of the player's account: makes ids and battle objects,
// delivers messages, and advances every running instance once a frame.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/AnyValue.h"
#include "core/GameObject.h"
#include "core/GameObjectManager.h"
#include "core/MessageScheduler.h"
#include "core/VariableContainer.h"
#include "core/attribute_map.h"
#include "world/instance/BattleEntranceData.h"
#include "world/types.h"

namespace qd {

class GameAccount;
class GameAvatar;
class GameBullet;
class GameDropItem;
class GameEffect;
class GameInstance;
class GameItem;
class GameMonster;
class GamePartner;
class GameScene;
class GameSpell;
class GameSpellThrowObject;
class GameTemporaryWeapon;
class GameWeapon;
class GeneralGameObject;
struct LimitKill;
struct MonsterRequest;
struct ShootSection;

// A spell that a partner has learned.
struct PartnerSpell {
    uint32_t tmplId = 0;
    int index = 0;  // its slot
    int level = 1;
};

// What a partner comes with; without a weapon it gets that of its record.
struct PartnerGear {
    struct Piece {
        uint32_t tmplId = 0;
        int level = 1;
        int rank = 1;
        int star = 1;
    };
    Piece weapon;
    std::vector<Piece> equips;
};

class GameWorld {
 public:
    static GameWorld* getInstance() { return instance; }
    static void setInstance(GameWorld* world) { instance = world; }

    explicit GameWorld(std::unique_ptr<MessageScheduler> scheduler);
    GameWorld(const GameWorld&) = delete;
    virtual ~GameWorld();

    void update(float seconds);
    int handleMessage(GameMessage* message);

    // Ids: the kind's own counter, this server's number.
    Id newId(uint8_t kind);
    Id generateGameTemporaryWeaponId();  // the next that names no live weapon

    // The register of live objects.
    ObjectHandle getGameObject(Id id) const { return GameObjectManager::getInstance()->getGameObject(id); }
    GeneralGameObject* getGeneralGameObject(Id id) const;
    static bool isGeneralGameObject(Id id);
    bool addGameObject(GameObject* object) { return GameObjectManager::getInstance()->addGameObject(object); }
    bool removeGameObject(Id id) { return GameObjectManager::getInstance()->removeGameObject(id); }
    bool removeAllGameObject() { return GameObjectManager::getInstance()->removeAllGameObject(); }

    // Messages.
    uint64_t enqueueMessage(GameMessage* message, int64_t delayMs);
    void enqueueClientMessage(GameMessage* message);
    bool cancelMessage(uint64_t messageId);
    void pauseMessage(int64_t now = GetCurrentTime());
    void resumeMessage();
    void delayMessage(uint64_t messageId, int64_t deltaMs);
    // Calls back after that much game time. The closure keeps ids, never objects.
    uint64_t callLater(int64_t delayMs, std::function<void()> call);

    // Events go out through one container.
    void setEventContainer(std::unique_ptr<GameEventContainer> container);
    void emitEvent(base::EventName name, void* data = nullptr, const std::type_info* type = nullptr);

    AnyValue getVariable(const std::string& name) const { return variables.getVariable(name); }
    void setVariable(const std::string& name, const AnyValue& value) { variables.setVariable(name, value); }
    void removeVariable(const std::string& name) { variables.removeVariable(name); }

    const BattleEntranceData& getBattleEntranceData() const { return battleEntranceData; }
    void setBattleEntranceData(const BattleEntranceData& data) { battleEntranceData = data; }

    // Making battle objects. Null when a record or rule is missing. Only weapons are
    // registered here; the caller registers all others.
    Ref<GameAvatar> createGameAvatar(Id id, uint32_t tmplId, GameAccount* account);
    Ref<GameMonster> createGameMonster(GameScene* scene, Id id, const MonsterRequest& request);
    Ref<GamePartner> createGamePartner(Id id, uint32_t tmplId, const std::vector<PartnerSpell>& spells, int star,
                                       int level, uint64_t exp, GameAccount* account, const PartnerGear& gear = {});
    Ref<GameSpell> createGameSpell(Id id, uint32_t tmplId, GeneralGameObject* owner);
    Ref<GameEffect> createGameEffect(Id id, uint32_t tmplId, GeneralGameObject* owner);
    Ref<GameEffect> createBuff(Id id, uint32_t effectInfoId, GeneralGameObject* target);
    Ref<GameItem> createGameItem(Id id, GameAccount* account, uint32_t tmplId, int count, bool notify);
    Ref<GameDropItem> createGameDropItem(Id id, Id itemId);
    Ref<GameWeapon> createGameWeapon(Id id, uint32_t tmplId, GameAccount* account, GameAvatar* avatar);
    Ref<GameTemporaryWeapon> createGameTemporaryWeapon(Id id, uint32_t tmplId, GameAccount* account);
    Ref<GameBullet> createGameBullet(Id id, GameWeapon* weapon, const ShootSection* section);
    Ref<GameSpellThrowObject> createGameSpellThrowObject(uint32_t tmplId, GameSpell* spell);
    Ref<GameScene> createGameScene(Id id, uint32_t sceneTmplId, GameInstance* instance);

    // Taking them apart, bottom-up.
    void destroyGameMonster(Id id);
    void destroyGamePartner(Id id);
    void destroyTemporaryGameAvatar(Id id);
    void destroyTemporaryGameWeapon(Id id);

    // One run of a stage.
    Ref<GameInstance> createGameInstance(Id id, uint32_t instanceTmplId, uint32_t stageTmplId, GameAvatar* avatar);
    bool createAndAddGameInstance(Id id, uint32_t instanceTmplId, Id stageId, GameAvatar* avatar, int stageLevel,
                                  int monsterDictLevel, const std::vector<LimitKill>& limitKills, bool network,
                                  bool noGold);
    bool enterStoryInstance(uint32_t stageTmplId);
    void destroyGameInstance(Id id);
    GameInstance* getRunningInstance() const;  // the first one registered, or null

    // Lasting attribute effects. The world holds them; the id ends them.
    Id addAttrEffect(GeneralGameObject* target, uint32_t effectTmplId, GeneralGameObject* owner,
                     std::shared_ptr<const AttributeMap> attributes);
    int removeAttrEffect(Id effectId);

    // What a drop pack gives: ids of new items without an owner.
    std::vector<Id> getDropItemList(uint32_t itemTmplId);

    void setBattlePower(const std::map<Id, int>& powers);

    void startBattleHeartbeat(int count, int interval);
    void addHeartbeatCount() { ++heartbeatCount; }

    uint16_t serverId = 0;
    std::string passportId;
    std::string sid;            // the game server's session
    std::string socketSession;  // the survival server's
    std::string channelId;      // where the player's platform account comes from
    std::string serverName;
    std::string socketUrl;  // of the survival server
    int socketPort = 0;
    std::vector<std::string> functionLimits;
    Id accountId = 0;
    int heartbeatCount = 0;
    int heartbeatInterval = 0;  // seconds
    bool reportOnEnter = false;
    bool enteredGame = false;

    // --- Kept for other callers ---
    // With every spell that its kind can learn, at level 1.
    Ref<GamePartner> createGamePartnerDebug(Id id, uint32_t tmplId, int star, int level, uint64_t exp,
                                            GameAccount* account, const PartnerGear& gear = {});
    void stopBattleHeartbeat();

 private:
    uint64_t wholeMilliseconds(float seconds);
    void wakeUp(int64_t asleepSince);
    void destroyWeapon(GameWeapon* weapon);
    void destroyGameScene(GameScene* scene);

    static inline GameWorld* instance = nullptr;

    std::unique_ptr<MessageScheduler> scheduler;
    std::unique_ptr<GameEventContainer> eventContainer;
    VariableContainer variables;
    BattleEntranceData battleEntranceData;
    uint64_t sequences[256] = {};
    int64_t leftOverMicroseconds = 0;
    int64_t lastUpdate = 0;
};

GameAccount* getCurrentGameAccount();

// What the world does for each message that is for no object: due calls, events and server
// replies. Whoever knows a reply registers its handler here.
MessageHandlingLogic<GameWorld>& gameWorldMessageLogic();

// Hands due messages to their receivers; one that is gone misses its message.
class GeneralGameMessageDeliverer : public GameMessageDeliverer {
 public:
    void deliver(GameMessage* message) override;
};

}  // namespace qd
