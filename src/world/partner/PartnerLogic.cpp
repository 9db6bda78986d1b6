#include "world/partner/PartnerLogic.h"

#include <algorithm>
#include <cmath>

#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameBullet.h"
#include "world/fighter/targets.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {

void setAssistable(GamePartner& partner, bool on) { setAttributeFlag(partner.get("assistable"), on); }

bool isStill(const GamePartner& partner) {
    constexpr float still = 0.5f;
    const Point2D& velocity = partner.getVelocity();
    return std::abs(velocity.x) < still && std::abs(velocity.y) < still;
}

bool reaches(const GamePartner& partner, const GamePosition& place) {
    const Range2D reach = partner.getCastRange();
    if (partner.edgeFlag == EDGE_FREE) return isInFrontOf(partner, place, reach, partner.nextSpell->getCastRangeXMin());
    // With its back to the wall it can't make room: it turns round.
    const GamePosition& from = partner.getGamePosition();
    return std::abs(place.x - from.x) < reach.x && std::abs(place.z - from.z) < reach.y;
}

bool isBuff(const GamePartner& partner, const GameSpell& spell) {
    constexpr int buffs = 2;
    const SpellGroup* group = partner.getSelectSpellGroup(buffs);
    return group && std::ranges::any_of(group->spells, [&](auto& entry) { return entry.second == spell.getTmplId(); });
}

}  // namespace

void PartnerLogic::searchTarget(GamePartner* partner) const {
    if (!partner->nextSpell || !partner->searchTargetCondition()) return;
    GeneralGameObject* target = partner->getAttackTarget();
    if (!target) return;
    const float range = partner->hatredForAvatarRange;
    if (partner->getDistanceSquare(target) >= range * range) {
        partner->clearHatred(target);
        partner->currentTargetId = 0;  // or he would wait for it to come back, whoever else is near
        return;
    }
    if (reaches(*partner, target->getGamePosition())) {
        partner->faceTo(target->getGamePosition());
        return partner->attack(target->getId());
    }

    const int spellType = partner->nextSpell->getSpellType();
    if (spellType == SPELL_PASSIVE) return partner->seleteNextSpell();
    if (partner->getPartnerState() != PARTNERSTATE_FOLLOW && spellType == SPELL_ACTIVE &&
        partner->getSearchFollowType() != FOLLOW_KEEPUP)
        partner->follow();
    if (partner->getPartnerState() == PARTNERSTATE_FOLLOW)
        partner->followTargetId = partner->currFollowTargetId = target->getId();
}

void PartnerLogic::onEnterStand(GamePartner* partner) const {
    if (partner->getPartnerBattleState() != PARTNER_BATTLESTATE_ATTACK) partner->updateFaceAvatarOrientation();
}

void PartnerLogic::onExitStand(GamePartner* partner) const { partner->refreshTimer_Stand(); }

void PartnerLogic::onExecuteStand(GamePartner* partner) const {
    partner->updateVelocity_walk();
    if (partner->checkForWalk()) return;
    partner->seleteNextSpell();
    if (!partner->checkForHitAndRun()) searchTarget(partner);
}

void PartnerLogic::onExitFollow(GamePartner* partner) const {
    partner->edgeFlag = EDGE_FREE;
    partner->refreshTimer_Follow();
}

void PartnerLogic::onExecuteFollow(GamePartner* partner) const {
    const bool hasSpell = partner->nextSpell;
    const auto* target = hasSpell ? partner->getFollowTarget() : partner->getCurrFollowTarget();
    if (!target || !target->isActive()) {
        partner->stand();
        (hasSpell ? partner->followTargetId : partner->currFollowTargetId) = 0;
        return;
    }
    partner->updateVelocity_follow(target->getGamePosition());
    const bool arrived = isStill(*partner);
    if (!hasSpell) {
        if (arrived) partner->stand();
    } else if (arrived || partner->nextSpell->getSpellType() == SPELL_PASSIVE) {
        searchTarget(partner);
    }
}

void PartnerLogic::onExecuteWalk(GamePartner* partner) const {
    partner->updateVelocity_walk();
    if (!partner->checkForStand()) searchTarget(partner);
}

void PartnerLogic::onEnterAttack(GamePartner* partner) const {
    setAssistable(*partner, false);
    Ref<GeneralGameObject> target(partner->getCurrentTarget());
    Ref<GameSpell> spell(partner->nextSpell);
    partner->orderedSpell = nullptr;  // it has had its turn
    if (target && spell && spell->isCoolDown() && spell->canCastTo(target)) {
        spell->updateLastCastTime();
        partner->lastSpell = spell.get();
        if (isBuff(*partner, *spell)) partner->refreshTimer_Buff();
        const bool began = spell->castTo(target);
        partner->seleteNextSpell();
        if (began) return;
        ErrorLog("技能没正确释放,这个技能是 %s", spell->getTemplate()->name.c_str());
    }
    partner->getSearchFollowType() == FOLLOW_KEEPUP ? partner->follow() : partner->stand();
}

void PartnerLogic::onExitAttack(GamePartner* partner) const {
    partner->refreshTimer_Attack();
    partner->setExtraTargetId(0);
}

void PartnerLogic::onExitHitAndRun_run(GamePartner* partner) const {
    partner->hitAndRunPoint = GamePartnerBridge::noPoint;
}

void PartnerLogic::onExecuteHitAndRun_run(GamePartner* partner) const {
    const auto* target = partner->getDefaultTarget();
    if (target) partner->updateVelocity_hitAndRun(target->getGamePosition());
    if (!target || isStill(*partner)) partner->stand();
}

void PartnerLogic::onEnterHitAndRun_stand(GamePartner* partner) const { partner->refreshTimer_HitAndRun(); }

void PartnerLogic::onExecuteHitAndRun_stand(GamePartner* partner) const {
    if (partner->nextSpell && partner->nextSpell->isCoolDown() && partner->isTimeOut_Attack()) return partner->stand();
    if (!partner->isTimeOut_HitAndRun()) return;
    partner->initBridgeMap();
    partner->checkForHitAndRun_Stand() ? partner->stand() : partner->hitAndRun_run();
}

void PartnerLogic::onEnterBattleAssist(GamePartner* partner) const { setAssistable(*partner, true); }
void PartnerLogic::onExitBattleAssist(GamePartner* partner) const { setAssistable(*partner, false); }
void PartnerLogic::onEnterBattleAttack(GamePartner* partner) const { setAssistable(*partner, false); }

bool PartnerLogic::onCheckAroundObject(GamePartner* partner, GeneralGameObject* object) const {
    constexpr int threat = 20;  // a level
    if (!partner->isCanAttacked()) return false;
    partner->addHatred(object, object->getLevel() * threat);
    return true;
}

bool PartnerLogic::checkGameObject(const GamePartner* partner, const GameAvatar* target, int mask) const {
    return suitsMask(*partner, *target, mask);
}

bool PartnerLogic::checkGameObject(const GamePartner* partner, const GameMonster* target, int mask) const {
    return suitsMask(*partner, *target, mask);
}

bool PartnerLogic::checkGameObject(const GamePartner* partner, const GameBullet* target, int mask) const {
    return suitsMask(*partner, *target, mask);
}

bool PartnerLogic::checkGameObject(const GamePartner* partner, const GamePartner* target, int mask) const {
    return suitsMaskOfOwnKind(*partner, *target, mask);
}

}  // namespace qd
