/*
 * Supplies the hooks that game modes share, and builds the ordinary stage and the bonus fight from
 * them. On entry a mode sets up the scene through setUpStage and then prepares the avatar; on exit
 * it undoes what it lent or cast. The logics hold no state: all of it lives in the avatar, the
 * instance, the account and the factory of lent partners. The scene is reached through
 * BattleView::running(), which is null when a battle runs without a screen, so the rules must work
 * without it.
 */
#include "rules/modes/game_modes.h"

#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "account/GameAccount.h"
#include "account/names.h"
#include "rules/automatic/auto_fight.h"
#include "rules/modes/stage_check.h"
#include "rules/registration.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameEffect.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/partner/CreateTemporaryPartnerFactor.h"
#include "world/partner/GamePartner.h"

namespace qd {

bool StageMode::canPlay(const GameInstance* instance) const { return checkStage(*instance); }
void StageMode::onAvatarForPartnerFollowPos(GameAvatar* avatar, GameInstance*) const { avatar->checkPartnerPosList(); }
// The end of the milestones decides the run as won, and a met fail condition as lost. The finish
// sets the outcome that the rest of the battle's end depends on.
void StageMode::onMilestoneEnd(GameInstance* instance) const { instance->finish(INSTANCE_WON); }
void StageMode::onInstanceFail(GameInstance* instance) const { instance->finish(INSTANCE_LOST); }

void StageMode::onStartShot(GameInstance* instance) const {
    // The event is for the scene, so it isn't sent when there is none.
    if (BattleView::running()) emit(*instance, ev::onStartFire);
}

void StageMode::onCancelShot(GameInstance* instance) const {
    if (BattleView::running()) emit(*instance, ev::onCancelFire);
}

// Follows the avatar, and drifts back to where it should stand on the screen.
void StageMode::onMoveCamera(GameInstance*, float seconds) const {
    auto* view = BattleView::running();
    if (!view) return;
    const CameraView camera = view->camera();
    // Both scales are used as divisors below, so a map without a scale yet must not get there.
    if (!camera.steerable || camera.mapScale.x == 0 || camera.mapScale.y == 0) return;
    // With an avatar step of 4, a scale of 2, an offset of 10 and 0.1 seconds, the camera moves 4
    // * 2 - 10 * 0.1 * 0.5 / 2 = 7.75. The offset's share grows with the elapsed time, so the
    // drift doesn't depend on the frame rate.
    view->moveCamera(
        {camera.avatarDelta.x * camera.mapScale.x - camera.heroOffset.x * seconds * 0.5f / camera.mapScale.x,
         camera.avatarDelta.y * camera.mapScale.y - camera.heroOffset.y * seconds * 0.5f / camera.mapScale.y});
}

// The order is fixed: triggers, the mode's early widgets, the avatar with its skills, the late
// widgets, and the partners after a delay. Without a view neither callback is called, so rules of
// the game don't belong in them.
void StageMode::setUpStage(GameInstance& instance, const Show& before, const Show& after) {
    auto* view = BattleView::running();
    if (!view) return;
    view->createTriggers();
    if (before) before(*view);
    view->createAvatar();
    view->updateAvatarSkill();
    if (after) after(*view);
    view->initEnteringVelocity({float(instance.getTemplate()->endX), float(instance.getTemplate()->startY)});
    view->createPartner(partnersAfter);
}

void StageMode::startFresh(GameAvatar& avatar) {
    // The attributes come first, so that the hp is filled to the maximum they give.
    avatar.calcEffectAttributes();
    avatar.resetHp(false);
    avatar.setShield(0);
}

void StageMode::allowAutoFight(GameAvatar& avatar) {
    // An avatar without an owner gets no automatic fighting, and neither does one whose account
    // hasn't opened the function.
    const auto* account = avatar.getOwner();
    if (account && account->isOpenByFunctionName(FunctionName::autoFight)) giveAutomaticFighting(avatar);
}

void StageMode::lendPartners(GameInstance& instance) {
    auto* account = getCurrentGameAccount();
    for (const unsigned tmplId : instance.getTemplate()->temporaryPartner) {
        if (!getTemplate<PartnerTemporaryTemplate>(tmplId)) continue;  // the stage's check has said so
        GamePartner* partner = CreateTemporaryPartnerFactor::getInstance()->createGamePartner(tmplId);
        if (!partner) continue;
        // A lent partner is entered in the temporary list and among the ordinary partners.
        // takePartnersBack has to clear both.
        account->addGamePartnerTemporary(partner);
        account->addGamePartner(partner);
    }
    // Locations and battle states are set once all the partners are in, so that the lent ones are
    // included.
    account->initPartnerLocation();
    account->initPartnerTemporaryBattleState();
}

void StageMode::takePartnersBack(GameInstance& instance) {
    auto* account = getCurrentGameAccount();
    auto* world = GameWorld::getInstance();
    // The exchange takes the ids and leaves the factory's list empty, so a second call finds
    // nothing to destroy and the next stage starts with a clean list.
    for (const Id id : std::exchange(CreateTemporaryPartnerFactor::getInstance()->createdPartnerIds, {})) {
        // Each partner is taken out of the world, the run and the account, so that none of them
        // keeps the id of a destroyed one.
        world->destroyGamePartner(id);
        world->removeGameObject(id);
        instance.removeGamePartner(id);
        account->removeGamePartner(id);
    }
    account->clearGamePartnerTemporaryList();
    account->getPartnerLocations().clear();
    if (auto* view = BattleView::running()) view->createPartner(-1);
}

void StageMode::endEffects(GameAvatar& avatar) {
    for (const auto& effect : avatar.getGameEffectList()) {
        // Static effects are meant to stay with the avatar and are passed over.
        if (effect->getEffectType() == STATIC_EFFECT) continue;
        effect->finish();
        GameWorld::getInstance()->removeGameObject(effect->getId());
    }
}

bool StageMode::giveEffect(GameAvatar& avatar, uint32_t effectTmplId, const char* name, const AnyValue& value) {
    auto* world = GameWorld::getInstance();
    const auto effect = world->createGameEffect(world->newId(ObjectKind::Effect), effectTmplId, &avatar);
    if (!effect) return false;
    // The variable must be set before the cast, so that the effect finds it there when it begins
    // to act.
    effect->setVariable(name, value);
    castAndRegister(effect, &avatar);
    return true;
}

bool StageMode::giveStageBonus(GameAvatar& avatar, GameInstance& instance) {
    const AnyValue& effect = instance.getLogicParam("effectTmplId");
    const AnyValue& group = instance.getLogicParam("attrGroupId");
    // Both parameters have to be whole numbers. If one is missing or of another type, the avatar
    // is left as it was.
    if (effect.valueType() != value_t::Int || group.valueType() != value_t::Int) return false;
    if (!giveEffect(avatar, effect.getIntValue(), "attrGroupId", group)) return false;
    // Refilled after the bonus has been cast, so that hp gained through it is counted as well.
    avatar.resetHp(false);
    avatar.setShield(0);
    return true;
}

// The ordinary stage.

void NormalInstanceLogic::onInit(GameAvatar*, GameInstance* instance) const { lendPartners(*instance); }

bool NormalInstanceLogic::onAvatarEnter(GameAvatar* avatar, GameInstance* instance) const {
    // initNormal is passed as the early callback, so its widgets are there before the avatar is
    // created.
    setUpStage(*instance, &BattleView::initNormal);
    startFresh(*avatar);
    allowAutoFight(*avatar);
    return true;
}

bool NormalInstanceLogic::onAvatarExit(GameAvatar*, GameInstance* instance) const {
    // Undoes lendPartners from onInit, including the locations it assigned.
    takePartnersBack(*instance);
    return true;
}

bool NormalInstanceLogic::onSectionFinished(uint16_t, GameInstance*) const {
    DebugLog("onSectionFinished...");
    return true;
}

// A fight with a bonus.

bool BattleInstanceLogic::onAvatarEnter(GameAvatar* avatar, GameInstance* instance) const {
    setUpStage(*instance);
    // The mode's entry fails with the bonus: a stage that lacks its parameters makes this false.
    return giveStageBonus(*avatar, *instance);
}

bool BattleInstanceLogic::onAvatarExit(GameAvatar* avatar, GameInstance*) const {
    // Takes away the stage's bonus with the avatar's other effects. Since this mode lends no
    // partners, there are none to give back.
    endEffects(*avatar);
    if (auto* view = BattleView::running()) view->createPartner(-1);
    return true;
}

void registerInstanceLogics() {
    auto& modes = Strategies<InstanceLogic>::getInstance();
    modes.add<NormalInstanceLogic>("NormalInstanceLogic");
    modes.add<BattleInstanceLogic>("BattleInstanceLogic");
}

}  // namespace qd
