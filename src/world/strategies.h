// Rules by class name: data names a rule, the registry of its family answers the one
// shared object. Rules hold no state; what one must remember lies in the object it serves.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"
#include "world/types.h"

namespace qd {

class GameAction;
class GameAvatar;
class GameBullet;
class GameEffect;
class GameInstance;
class GameItem;
class GameMonster;
class GamePartner;
class GameScene;
class GameSection;
class GameSpell;
class GameSpellThrowObject;
class GameStage;
class GameTrigger;
class GameWeapon;
class GeneralGameObject;
class InstanceCondition;
struct BattleEntranceData;
struct GunInstanceSpellObj;
struct SectionEvent;
struct ShootSection;
struct StarEvaluationTemplate;
struct SurvivalSpellObj;
struct TriggerEvent;
struct WeaponEffectInfo;

// The table of one family by class name. The first rule under a name stays.
template <class Rule>
class Strategies {
    using Table = TemplateManager<Rule, std::string>;

 public:
    static Strategies& getInstance() {
        static Strategies one;
        return one;
    }
    bool addTemplate(const std::string& name, std::unique_ptr<Rule> rule) {
        return Table::getInstance()->addTemplate(name, std::move(rule));
    }
    template <class Member>
    void add(const char* name) {
        addTemplate(name, std::make_unique<Member>());
    }
    const Rule* getTemplate(const std::string& name) const { return Table::getInstance()->getTemplate(name); }
};

// The rule of that name, or null.
template <class Rule>
const Rule* getStrategy(const std::string& name) {
    return Strategies<Rule>::getInstance().getTemplate(name);
}

void reportUnknownStrategy(const std::string& name, const char* family, uint32_t record);  // once for each record

// The same, with a log line that says who asked for a rule that does not exist.
template <class Rule>
const Rule* findStrategy(const std::string& name, const char* family, uint32_t record) {
    const Rule* rule = getStrategy<Rule>(name);
    if (!rule) reportUnknownStrategy(name, family, record);
    return rule;
}

// The same where a record needs no rule.
template <class Rule>
const Rule* findOptionalStrategy(const std::string& name, const char* family, uint32_t record) {
    return name.empty() ? nullptr : findStrategy<Rule>(name, family, record);
}

// The game mode of an instance.
class InstanceLogic {
 public:
    virtual ~InstanceLogic() = default;
    virtual bool canPlay(const GameInstance*) const { return true; }  // false refuses a stage whose data are broken
    virtual void onInit(GameAvatar*, GameInstance*) const {}
    virtual void onDestroy(GameAvatar*, GameInstance*) const {}
    virtual void onFinished(GameAvatar*, GameInstance*) const {}
    virtual bool onAvatarExit(GameAvatar*, GameInstance*) const { return true; }
    virtual bool onAvatarEnter(GameAvatar*, GameInstance*) const { return true; }
    virtual bool onPartnerExit(GamePartner*, GameInstance*) const { return true; }
    virtual bool onPartnerEnter(GamePartner*, GameInstance*) const { return true; }
    virtual void onAvatarForPartnerFollowPos(GameAvatar*, GameInstance*) const {}
    virtual void onInstanceTimeEnd(GameInstance*) const {}
    virtual void onMilestoneEnd(GameInstance*) const {}
    virtual void onInstanceFail(GameInstance*) const {}
    virtual void onWinHandle(GameInstance*) const;   // announces "onWinHandleEvent"
    virtual void onFailHandle(GameInstance*) const;  // announces "onFailHandleEvent"
    virtual void onSpawnMonster(GameInstance*, GameMonster*) const {}
    virtual void onMonsterCreate(GameInstance*, GameMonster*) const {}
    virtual void onCleared(GameInstance*) const {}
    virtual void onAvatarDie(GameAvatar*, GameInstance*) const {}
    virtual void onAvatarRevive(GameAvatar*, GameInstance*) const {}
    virtual bool canRevive(GameAvatar*, GameInstance*) const { return false; }
    virtual bool onSectionFinished(uint16_t /*sectionId*/, GameInstance*) const { return false; }
    virtual bool showFailedAnimation(GameInstance*) const { return false; }  // true: the mode ends the run itself
    virtual void updateAtatarPoition(GameAvatar*, GameInstance*) const {}
    virtual int getInstanceLogicType() const = 0;
    virtual void onStartShot(GameInstance*) const = 0;
    virtual void onCancelShot(GameInstance*) const = 0;
    virtual void onMoveCamera(GameInstance*, float /*seconds*/) const = 0;
};

// A kind of battle: how it is asked for and reported, and whatever else depends on where the player came from. One that
// nobody asked for, such as the guide's first, is what stands here.
class BattleEntranceLogic {
 public:
    virtual ~BattleEntranceLogic() = default;
    virtual void enterInstance(const BattleEntranceData&) const {}
    virtual void exitInstance(const BattleEntranceData&) const {}
    // Until somebody else may have it; nothing where the player can take all the time to choose a team.
    virtual std::optional<int64_t> secondsToChoose(const BattleEntranceData&) const { return std::nullopt; }
    virtual int costOf(const GameStage&, bool /*won*/) const { return 0; }  // taken at its end, in the stage's currency
    virtual std::string costOfLeaving(const GameStage&) const;              // in words; empty: nothing
    virtual bool canPlayAgain(GameStage&, bool /*won*/) const { return false; }  // at once, from its last page
    virtual bool leavesChest(const GameStage&) const { return true; }
    virtual bool endsWithReport() const { return false; }  // at the last blow, without a celebration or a reason
};

class ItemLogic {
 public:
    virtual ~ItemLogic() = default;
    virtual bool canUse(Id /*target*/, const GameItem*, uint16_t /*count*/) const { return true; }
    virtual bool onUse(Id target, GameItem*, uint16_t count) const = 0;
};

// A condition of an instance: start listening, stop listening, met.
class ConditionLogic {
 public:
    virtual ~ConditionLogic() = default;
    virtual void onInit(GameInstance*, InstanceCondition*) const {}
    virtual void onDestroy(GameInstance*, InstanceCondition*) const {}
    virtual void onFinished(GameInstance*, InstanceCondition*) const {}
};

// One registry for each kind of condition.
class InstanceFailLogic : public ConditionLogic {};
class InstanceMileStoneLogic : public ConditionLogic {};
class InstanceObjectiveLogic : public ConditionLogic {};

// Who sails, as far as a star may ask for somebody.
struct Crew {
    const GameAvatar* hero = nullptr;
    std::vector<GamePartner*> partners;
};

class InstanceStarEvaluationLogic : public ConditionLogic {
 public:
    virtual std::string figures(const InstanceCondition&) const { return ""; }  // how far it is; empty: not counted
    // Whether it comes with this crew. Nothing where the fight decides.
    virtual std::optional<bool> comesWith(const StarEvaluationTemplate&, const Crew&) const { return std::nullopt; }
};

class SceneLogic {
 public:
    virtual ~SceneLogic() = default;
    virtual void onInit(GameScene*) const {}
    virtual bool onEnter(GameAvatar*, GameScene*) const { return true; }
    virtual bool onExit(GameAvatar*, GameScene*) const { return true; }
    virtual bool onEnter(GamePartner*, GameScene*) const { return true; }
    virtual bool onExit(GamePartner*, GameScene*) const { return true; }
    virtual void onDestroy(GameScene*) const {}
};

class SectionEventLogic {
 public:
    virtual ~SectionEventLogic() = default;
    virtual void onEvent(const SectionEvent*, GameSection*) const {}
};

class TriggerEventLogic {
 public:
    virtual ~TriggerEventLogic() = default;
    virtual void onEvent(const TriggerEvent*, GameTrigger*) const {}
};

// What a spell does. The caster's view plays the cast and calls actOn at the blow.
class SpellLogic {
 public:
    virtual ~SpellLogic() = default;
    virtual bool canCastTo(const GeneralGameObject* target, const GameSpell*) const;  // an active target
    virtual bool castTo(GeneralGameObject* target, GameSpell*) const = 0;             // true: the cast began
    virtual void actOn(GeneralGameObject* target, GameSpell*) const = 0;
    virtual void actOn(GeneralGameObject*, GameAction*, GameSpell*) const {}
    virtual void onUnloaded(GameSpell*) const {}
};

// What a buff or debuff does to the fighter that carries it.
class EffectLogic {
 public:
    virtual ~EffectLogic() = default;
    virtual bool canCastTo(const GeneralGameObject* host, const GameEffect*) const;  // an active host
    virtual void heartbeat(GeneralGameObject*, GameEffect*) const {}
    virtual void updateTarget(GeneralGameObject*, GameEffect*) const {}  // the host's attributes were reset
    virtual void onLoaded(GeneralGameObject*, GameEffect*) const {}
    virtual void onUnloaded(GeneralGameObject*, GameEffect*) const {}
    virtual void onActivated(GeneralGameObject*, GameEffect*) const {}
    virtual void onFinished(GeneralGameObject*, GameEffect*) const {}
    virtual void onDispelled(GeneralGameObject*, GameEffect*) const {}
    virtual void onCancelled(GeneralGameObject*, GameEffect*) const {}
    virtual float calPower(GeneralGameObject*, GameEffect*) const { return 0; }
    virtual void onReset(GeneralGameObject*, GameEffect*) const {}
};

// The flight of a bullet, a frame at a time; may end it.
class BulletLogic {
 public:
    virtual ~BulletLogic() = default;
    virtual void update(GameBullet*, uint64_t /*frame ms*/) const {}
};

// Makes the bullets of one shot and hands them to the stage.
class BulletMakeLogic {
 public:
    virtual ~BulletMakeLogic() = default;
    virtual void makeBullet(GameWeapon*, const ShootSection* /*or null*/) const {}
};

class SpellThrowObjectLogic {
 public:
    virtual ~SpellThrowObjectLogic() = default;
    virtual void onCreate(GameSpellThrowObject*) const {}
    virtual bool calcMove(GameSpellThrowObject*, uint64_t /*frame ms*/) const = 0;  // true while it flies
    virtual void onDestroy(GameSpellThrowObject*) const {}
};

// Moves a fighter against its will until it calls externalControlComplete() on it.
class GeneralGameObjectControlMoveLogic {
 public:
    virtual ~GeneralGameObjectControlMoveLogic() = default;
    virtual void onStart(GeneralGameObject*) const {}
    virtual void update(GeneralGameObject*, uint64_t /*frame ms*/) const {}
    virtual void onCancel(GeneralGameObject*) const {}
};

class WeaponFeatureLogic {
 public:
    virtual ~WeaponFeatureLogic() = default;
    virtual void castTo(const WeaponEffectInfo*, uint16_t /*level*/, GameWeapon*) const {}
};

class SurvivalSpellLogic {
 public:
    virtual ~SurvivalSpellLogic() = default;
    virtual bool init() const { return true; }
    virtual bool canCastTo() const = 0;
    virtual void actOn(const SurvivalSpellObj*) const = 0;
};

class GunInstanceSpellLogic {
 public:
    virtual ~GunInstanceSpellLogic() = default;
    virtual bool init() const { return true; }
    virtual bool canCastTo() const = 0;
    virtual void actOn(const GunInstanceSpellObj*) const = 0;
};

}  // namespace qd
