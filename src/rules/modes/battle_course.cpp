/*
 * Carries a battle from the avatar's entry to the taking apart of its run. Fighters are placed and
 * readied first; once the run is decided, concludeStage hands it to the win or fail handling,
 * reportStageEnd passes the result to the entrance logic of the given name, and leaveStage clears
 * up. The kind of battle and its stage are not passed around but read from the world's entrance
 * data, the running instance and the current account. The result has to be reported before
 * leaveStage, because the entrance logics look the run up by its id.
 */
#include "rules/modes/battle_course.h"

#include <utility>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/events.h"
#include "account/GameAccount.h"
#include "account/adventure/AccountAdventure.h"
#include "account/names.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameEffect.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/instance/InstanceCondition.h"
#include "world/partner/GamePartner.h"
#include "world/strategies.h"

namespace qd {

namespace {

void setInvincible(GameAvatar& avatar, bool on) { setAttributeFlag(avatar.get("invincible"), on); }

// The effect and the flag are separate. A configured effect id of 0 skips the effect for
// everybody, but the avatar's invincible flag is set all the same.
void invincibleAvatarAndPartner(GameInstance& instance) {
    auto* world = GameWorld::getInstance();
    const int effect = ServerConfigTemplate::getInstance()->winInvinciblEffectId;
    const auto protect = [&](GeneralGameObject* fighter) {
        if (effect)
            castAndRegister(world->createGameEffect(world->newId(ObjectKind::Effect), effect, fighter), fighter);
    };
    // Partners that are not in the attack state get no effect.
    for (const auto& partner : instance.getGamePartnerList())
        if (partner->getPartnerBattleState() == PARTNER_BATTLESTATE_ATTACK) protect(partner);
    protect(instance.getAvatar());
    // This flag outlasts the win handling. leaveStage switches it off again, so that the avatar
    // doesn't carry it into its next battle.
    setInvincible(*instance.getAvatar(), true);
}

}  // namespace

void placeAvatar(GameAvatar& avatar, const GameInstance& instance, float x) {
    avatar.setGamePosition({x, 0, float(instance.getTemplate()->startY)});
    avatar.resetSpellsPower();
    avatar.setTurnable(true);
}

// Gives a depth to enter at, with x and y left at 0. When the leader has no free place near it,
// signalled by noPosition, the leader's own z is used.
GamePosition partnerEntry(GameAvatar& leader) {
    const GamePosition near = leader.getPartnerNearPos();
    return {0, 0, near == GameAvatar::noPosition ? leader.getGamePosition().z : near.z};
}

// The partner is tied to its leader first, and its attributes are calculated before the hp is set
// up from them. A partner outside the attack state isn't made to stand.
void readyPartner(GamePartner& partner, const GameAvatar& leader) {
    partner.avatarId = leader.getId();
    if (partner.getPartnerBattleState() == PARTNER_BATTLESTATE_ATTACK) partner.stand();
    partner.calcEffectAttributes();
    partner.initHp();
    partner.initPassiveSpells();
}

// The static fallback answers when no logic has the name in the entrance data, so callers get a
// valid reference and needn't check for null.
const BattleEntranceLogic& kindOfBattle() {
    static const BattleEntranceLogic unasked;
    const auto* kind = getStrategy<BattleEntranceLogic>(GameWorld::getInstance()->getBattleEntranceData().logicName);
    return kind ? *kind : unasked;
}

// An adventure's stage takes precedence while the account holds one. Otherwise the stage is looked
// up by its template, which can yield null.
GameStage* stageOf(const GameInstance& instance) {
    const GameAccount* account = getCurrentGameAccount();
    GameStage* adventure = account->getAdventureStage();
    return adventure ? adventure : account->getGameStageByTmplId(instance.getStageTemplate()->tmplId);
}

// With a run in progress the stage comes from that run. Before it begins or after it is gone, the
// stage id of the last entrance data is used instead.
GameStage* foughtStage() {
    const GameWorld& world = *GameWorld::getInstance();
    if (const GameInstance* battle = world.getRunningInstance()) return stageOf(*battle);
    return getCurrentGameAccount()->getGameStageByTmplId(world.getBattleEntranceData().stageId);
}

// A loss is booked before the next run begins, a win is already.
const char* lackForAnother(const GameStage& stage, bool won) {
    const auto money = uint8_t(stage.getTemplate()->consumeResourceType);
    // Suppose a stage costs 1 on a loss and 5 on a win. After a loss the player needs 1 + 5 = 6,
    // since the loss hasn't been deducted yet; after a win 0 + 5 = 5 is enough.
    const int needed = (won ? 0 : kindOfBattle().costOf(stage, false)) + kindOfBattle().costOf(stage, true);
    // std::cmp_greater_equal compares by value even if one side is signed and the other isn't, so
    // a negative number can't turn into a huge one.
    if (std::cmp_greater_equal(stage.getAccount()->getFinance(money), needed)) return nullptr;
    // Any currency other than vigour gets the energy text.
    return money == getMoneyTmplIdByTypeName(FinanceName::vigour) ? "STAGE_TIP_VIGOUR_NO_ENOUGH"
                                                                  : "STAGE_TIP_ENERGY_NO_ENOUGH";
}

std::string figuresOf(const GameInstanceStarEvaluation& star) {
    if (star.isFinished() || star.isImpossibleFinish()) return "";
    return getStrategy<InstanceStarEvaluationLogic>(star.getStarEvaluationTemplate()->logicType)->figures(star);
}

void concludeStage(GameInstance& instance) {
    // Every state but INSTANCE_WON is handled as a failure, so the run's state must be set before
    // this is called.
    if (instance.getState() != INSTANCE_WON) return instance.onFailHandle();
    // Comes before the win handling, so the fighters are already protected while that runs.
    invincibleAvatarAndPartner(instance);
    instance.onWinHandle();
}

void reportStageEnd(const std::string& entranceLogic, const BattleEntranceData& end) {
    if (const auto* logic = getStrategy<BattleEntranceLogic>(entranceLogic)) return logic->exitInstance(end);
    // An empty name is accepted silently, as a battle without an entrance. A name that nobody
    // registered is logged, and the end goes unreported.
    if (!entranceLogic.empty())
        ErrorLog("no entrance is named \"%s\": the end of stage %u isn't reported", entranceLogic.c_str(), end.stageId);
}

void leaveStage(GameInstance& instance) {
    // Holds a reference of its own, because the world gives up the run further down while this
    // function still asks it for its id.
    const Ref<GameInstance> keep(&instance);
    GameWorld& world = *GameWorld::getInstance();
    // The template ids are copied now, since the events that use them are sent after the run has
    // been destroyed.
    const uint32_t instanceTmplId = instance.getTemplate()->tmplId;
    const std::vector<unsigned> sceneTmplIds = instance.getTemplate()->scenes;

    // Pausing is lifted and the avatar resumed before it leaves, so it doesn't stay frozen after a
    // battle quit from a pause.
    instance.setPauseLevel(0);
    if (GameAvatar* avatar = instance.getAvatar()) {
        avatar->resume();
        setInvincible(*avatar, false);
        instance.exitInstance(avatar);
    }
    // Must precede the release of the adventure's stage: stageOf asks the account for that stage
    // first, and would otherwise turn to the ordinary ones.
    if (GameStage* stage = stageOf(instance)) stage->cleanupDropItems();
    getCurrentGameAccount()->adventure().releaseAdventureStage();
    world.destroyGameInstance(instance.getId());
    world.removeGameObject(instance.getId());

    // The templates are cleared last, when the run that was built on them has been taken out of
    // the world.
    emit(world, ev::clearInstanceTemplate, uint32_t(instanceTmplId));
    for (uint32_t scene : sceneTmplIds) emit(world, ev::clearSceneTemplate, scene);
}

}  // namespace qd
