// One map of an instance: its ground, the fighters and things on it, its sections and
// triggers. Answers where fighters may go and updates everything once a frame.
#pragma once

#include <functional>
#include <map>
#include <vector>

#include "Classes/Template/MapTemplate.h"
#include "core/GameObject.h"
#include "world/containers.h"
#include "world/instance/GameSection.h"
#include "world/instance/GameTrigger.h"
#include "world/types.h"

namespace qd {

class GameAvatar;
class GameDropItem;
class GameInstance;
class GamePartner;
class GeneralGameObject;
class HatredManager;
class SceneLogic;
struct DropAt;
struct MonsterRequest;
struct SceneTemplate;

class GameScene : public GameObject,
                  public GameAvatarContainer,
                  public GamePartnerContainer,
                  public GameMonsterContainer,
                  public GameSectionContainer,
                  public GameTriggerContainer,
                  public GameBulletContainer,
                  public GameSpellThrowObjectContainer {
 public:
    static Ref<GameScene> create(Id id, uint32_t sceneTmplId, GameInstance* instance);
    ~GameScene() override;

    void onClean() override;
    BaseValue* get(const char*) const override { return nullptr; }
    int handleMessage(GameMessage*) override { return -1; }
    const char* getObjectTypeString() const override { return "GameScene"; }

    GameInstance* getInstance() const { return instance; }  // null once the run is taken apart
    const SceneTemplate* getTemplate() const { return tmpl; }
    uint32_t getSceneTemplateId() const;

    void onInit();
    void onDestroy();
    void update(uint64_t ms);
    void pause();
    void resume();
    void pauseSections();
    void resumeSections();
    void pauseAvatar();
    void resumeAvatar();
    void pausePartner();
    void resumePartner();
    void pauseMonster();
    void resumeMonster();
    void pauseSpellThrowObject();
    void resumeSpellThrowObject();
    void pauseBullet();
    void resumeBullet();

    // The ground.
    bool loadArea(uint32_t mapId);  // false and unchanged when there is no such map
    bool switchArea();              // to the scene's second map
    float getWidth() const { return width; }
    float getHeight() const { return height; }
    float getGroudDown() const { return groundDown; }
    float getGroudUp() const { return groundUp; }
    bool checkMovable(const Point2D& at, float radius) const;
    static bool checkBlock(const Point2D& p1, const Range2D& size1, const Point2D& p2, const Range2D& size2);
    bool isAvatarBlock(Id id, const Point2D& at) const;
    bool isPartnerBlock(Id id, const Point2D& at) const;
    bool isMonsterBlock(Id id, const Point2D& at) const;
    // How far a fighter at x may go: corners of the free ground. noSection: nothing bounds it there.
    Point2D getMovableLeftDownPoint(float x) const;
    Point2D getMovableRightUpPoint(float x) const;
    Point2D getMovableLeftDownPointAndFlag(float x, bool& noSection) const;
    Point2D getMovableRightUpPointAndFlag(float x, bool& noSection) const;

    // Coming and going.
    void enterScene(GameAvatar* avatar);
    bool exitScene(GameAvatar* avatar);
    void enterScene(GamePartner* partner);
    bool exitScene(GamePartner* partner);
    bool onEnter(GameAvatar* avatar);  // these four ask the scene's rule
    bool onExit(GameAvatar* avatar);
    bool onEnter(GamePartner* partner);
    bool onExit(GamePartner* partner);
    void exitSceneGameBullet();  // destroys every bullet

    // Whom one may fight here: avatars, monsters, partners in attack state, in that order.
    void forEachBattleObject(const std::function<void(GeneralGameObject*)>& each) const;
    std::vector<Ref<GeneralGameObject>> getBattleObjectList() const;
    std::vector<Ref<GeneralGameObject>> getBattleObjectList(auto keep) const {
        std::vector<Ref<GeneralGameObject>> list;
        forEachBattleObject([&](GeneralGameObject* object) {
            if (keep(object)) list.push_back(object);
        });
        return list;
    }
    std::vector<Ref<GeneralGameObject>> getBattleObjectListWithType(const GeneralGameObject* asker, int mask) const;
    std::vector<Ref<GamePartner>> getBattlePartner() const;

    // Sections and triggers by their numbers in the data.
    void enableSection(uint16_t sectionId, bool runEnterEvents);
    void enableTrigger(uint16_t triggerId);
    void disableTrigger(uint16_t triggerId);
    void checkSection(GameAvatar* avatar);
    void checkTrigger(GameAvatar* avatar);

    GameMonster* createGameMonster(Id id, const MonsterSequence& row, const Point2D& at, const MonsterRequest& request);
    Ref<HatredManager> createHatredManager(uint32_t group);  // 0: a new one; else the group's
    void clearHatredManagers();

    const std::map<Id, Ref<GameDropItem>>& getDropItemList() const { return dropItems; }
    void removeDropItem(Id id);
    void clearDropItems();

    float cordWidth = 0;  // of a cell of the map's grid
    float cordHeight = 0;

 private:
    GameScene(Id id, const SceneTemplate* tmpl, const SceneLogic* logic, GameInstance* instance);
    void onDropItemCreated(const DropAt& drop);
    const GameSection* getSectionToWalk(float x, int direction) const;
    bool blockedByMonster(const Point2D& at, const GeneralGameObject& mover) const;

    const SceneTemplate* tmpl;
    const SceneLogic* logic;
    Weak<GameInstance> instance;
    std::vector<MapArea> areas;
    bool areaIsBlock = false;
    float width = 0;
    float height = 0;
    float groundDown = 0;
    float groundUp = 0;
    bool paused = false;
    std::map<Id, Ref<GameDropItem>> dropItems;
    std::map<uint32_t, Ref<HatredManager>> hatredManagers;
};

}  // namespace qd
