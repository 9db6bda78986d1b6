#include "rules/fighting/partner_life.h"

#include "Classes/Template/SpellTemplate.h"

namespace qd {

void beginCast(GamePartner& partner, const GameSpell& spell) {
    partner.addSkillAnger(spell.getTemplate()->skillAnger, false);
}

void commitAttack(GamePartner& partner) {
    const Ref<GameSpell> spell = partner.lastSpell.get();
    GeneralGameObject* target = partner.getCurrentTarget();
    if (spell && target && spell->canCastTo(target)) spell->actOn(target);
}

bool isOutForGood(const GamePartner& partner) {
    return partner.reviveLimit != 0 && partner.subvertCount >= partner.reviveLimit;
}

void stepIn(GamePartner& partner) {
    partner.setPartnerBattleState(PARTNER_BATTLESTATE_ATTACK);
    partner.getPostionForCutGroup();
    partner.stand();
}

void stepOut(GamePartner& partner) {
    partner.setPartnerBattleState(PARTNER_BATTLESTATE_ASSIST);
    partner.setPartnerState(PARTNERSTATE_NONE);
    partner.defaultTargetId = 0;
    partner.currentTargetId = 0;
    partner.extraTargetId = 0;
}

}  // namespace qd
