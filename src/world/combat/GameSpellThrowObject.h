// What a spell throws: it flies by its rule, hits what it meets and may explode.
#pragma once

#include <unordered_map>

#include "core/event.h"
#include "world/fighter/GeneralGameObject.h"

namespace qd {

class GameAction;
class SpellThrowObjectLogic;
struct SpellThrowObjectTemplate;

class GameSpellThrowObject : public GeneralGameObject {
 public:
    // Null without an action, the record, or the rule that the record names.
    static Ref<GameSpellThrowObject> create(Id id, uint32_t tmplId, GameAction* action);
    ~GameSpellThrowObject() override;

    void initParam(const GamePosition& position, GameOrientation orientation, float angle);
    void setOriginalPosition(const GamePosition& position);
    void setScene(GameScene* scene);
    void clearScene();
    void setTarget(GeneralGameObject* fighter) { target = fighter; }
    int calcDistance();

    const SpellThrowObjectTemplate* getTemplate() const { return throwTemplate; }
    const AnyValue& getParam(const std::string& name) const;
    GameAction* getAction() const { return action; }
    GameSpell* getSpell() const { return spell; }
    GeneralGameObject* getOwner() const { return owner; }
    GeneralGameObject* getTarget() const { return target; }
    const GamePosition& getStartPosition() const { return startPosition; }

    void update(uint64_t ms);
    void pause() override;
    void resume() override;
    // Each ends the flight.
    void hit();
    void destroy();
    void explosion();

    bool collision(uint64_t ms);
    bool isBorder() const;
    bool isNoAttack(uint64_t ms, Id objectId);
    void attackTarget(GeneralGameObject* object, bool byExplosion);

    void onClean() override;
    BaseValue* get(const char*) const override { return nullptr; }
    int handleMessage(GameMessage*) override { return -1; }
    const char* getObjectTypeString() const override { return "GameSpellThrowObject"; }
    float getHp() const override { return 0; }
    void setHp(float, bool) override {}
    int getLevel() const override { return 0; }
    bool isActive() const override { return true; }
    GameScene* getScene() const override { return scene; }

    int speed;
    int distance;
    int duration;  // ms
    bool penetrate;
    int penetrateInterval;         // ms
    float angle = 0;               // degrees
    GamePosition targetPosition;   // where it is aimed at when it has no target
    bool faceFlightAngle = false;  // its view turns with the flight
    bool tracking = false;
    Ref<RefObject> flight;  // what its rule remembers
    // Written by the rule each frame.
    GamePosition nextPosition;
    float moveX = 0;
    float moveZ = 0;

    // --- Kept for other callers ---
    static bool isGameSpellThrowObject(const GameObject* object);

 private:
    GameSpellThrowObject(Id id, const SpellThrowObjectTemplate* tmpl, const SpellThrowObjectLogic* logic,
                         GameAction* action);
    void endFlight(Ev<Id> announcement);
    void endByRecord(uint64_t ms);
    void castEffects(GeneralGameObject* object);

    Ref<GameAction> action;
    Ref<GameSpell> spell;
    Ref<GeneralGameObject> owner;
    Ref<GeneralGameObject> target;
    const SpellThrowObjectTemplate* throwTemplate;
    const SpellThrowObjectLogic* logic;
    Weak<GameScene> scene;
    GamePosition startPosition;
    std::unordered_map<Id, uint64_t> hitTimes;
};

}  // namespace qd
