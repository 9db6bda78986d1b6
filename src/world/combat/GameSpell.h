// One spell of one fighter: its record, its rule, and what belongs to this copy alone
// (level, charges with their timed return, time of the last cast).
#pragma once

#include "core/GameObject.h"
#include "core/VariableContainer.h"
#include "world/UpgradeCheck.h"
#include "world/containers.h"

namespace qd {

class GameAction;
class GeneralGameObject;
class SpellLogic;
struct SpellTemplate;

// "type" of a spell's record.
enum SpellType { SPELL_ACTIVE = 1, SPELL_PASSIVE = 2 };

class GameSpell : public GameObject, public VariableContainer {
 public:
    // Null without an owner, the record, or the rule that the record names.
    static Ref<GameSpell> create(Id id, uint32_t tmplId, GeneralGameObject* owner);
    ~GameSpell() override;

    const SpellTemplate* getTemplate() const { return tmpl; }
    uint32_t getTmplId() const;
    GeneralGameObject* getOwner() const { return owner; }  // null once the owner is gone

    bool canCastTo(const GeneralGameObject* target) const;
    bool castTo(GeneralGameObject* target);
    void actOn(GeneralGameObject* target);
    void actOn(GeneralGameObject* target, GameAction* action);
    void onUnloaded();

    uint8_t getSpellType() const;
    const AnyValue& getParam(const std::string& name) const;
    float getCastRangeX() const;
    float getCastRangeXMin() const;
    float getCastRangeY() const;
    bool isInitiativeSpell() const;
    bool isPublic() const;
    int getRepowerCountMax() const;
    int getPowerCount() const { return powerCount; }

    unsigned getCoolDownTime() const;  // ms
    bool isCoolDown() const;           // cooled down: ready
    int64_t getCoolDown() const;       // ms since the last cast
    void updateLastCastTime();
    void resetCoolDownTime() { lastCastTime = 0; }
    // Spends a charge; false when none is left.
    bool consumePower();
    void beginRepower();
    void resetPower();
    void clearCacheData();
    void pause();
    void resume();

    // Hands a target to the owner; the default one only once.
    void setOwnerExtraId(Id id);
    void setDefaultOwnerExtraId() { setOwnerExtraId(ownerExtraId); }

    int getSpellLevel() const { return spellLevel; }
    void setSpellLevel(int level) { spellLevel = level; }
    int getMaxLevel() const;
    uint64_t getUpLevelGold() const;
    int canUpLevel() const;  // UpgradeCheck
    bool canOperation() const;
    void upLevel();  // the server has agreed
    int getPartnerSpellType() const;

    float getSpellEffect() const;

    void onClean() override;
    BaseValue* get(const char* name) const override { return nullptr; }
    int handleMessage(GameMessage* message) override;
    const char* getObjectTypeString() const override { return "GameSpell"; }
    int handle_repower(GameMessage* message);

    Id ownerExtraId = 0;  // waits to be handed to the owner
    int index = 0;        // slot in the owner's list

    // --- Kept for other callers ---
    float getWeaponEffect() const;

 private:
    GameSpell(Id id, const SpellTemplate* tmpl, const SpellLogic* logic, GeneralGameObject* owner);
    // Where the owner's record says how far and at what price this spell grows.
    struct Growth {
        int levelDictId = 0;
        int goldDictId = 0;
    };
    bool findGrowth(Growth& growth) const;
    float effectAtLevel(int level) const;

    uint64_t rePowerMessageId = 0;
    const SpellTemplate* tmpl;
    const SpellLogic* logic;
    Weak<GeneralGameObject> owner;
    int spellLevel = 0;
    int powerCount;
    uint64_t lastCastTime = 0;
    uint64_t pauseTime = 0;
};

}  // namespace qd
