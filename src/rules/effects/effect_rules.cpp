#include "rules/effects/effect_rules.h"

#include "core/random.h"
#include "rules/fighting/combat.h"
#include "world/GameWorld.h"
#include "world/events.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"

namespace qd {

Ref<GameSpell> spellOf(const GameEffect& effect) {
    const auto spell = named<GameSpell>(effect, "spellId");
    return spell && spell->getOwner() ? spell : nullptr;
}

void leaveBattle(GeneralGameObject& fighter) {
    forceMove(fighter, "StopMoveControlLogic", {}, fighter.getId());
    fighter.setCollisionState(false);
    if (auto* view = viewOf(fighter)) view->setVisible(false);
}

void returnToBattle(GeneralGameObject& fighter) {
    letGo(fighter, fighter.getId());
    fighter.setCollisionState(true);
    if (auto* view = viewOf(fighter); view && !isSentOff(fighter)) view->setVisible(true);
}

bool isSentOff(const GeneralGameObject& fighter) {
    const auto* partner = dynamic_cast<const GamePartner*>(&fighter);
    return partner && partner->getPartnerBattleState() != PARTNER_BATTLESTATE_ATTACK;
}

void copyVariables(const VariableContainer& from, VariableContainer& to, std::initializer_list<const char*> names) {
    for (const char* name : names) to.setVariable(name, from.getVariable(name));
}

void passOn(GameEffect& effect, GeneralGameObject& fighter, const char* effectTmplVariable) {
    const int tmplId = strictWhole(effect, effectTmplVariable);
    if (tmplId) apply(newEffect(tmplId, effect.getCaster()), fighter);
}

void passOnBuff(GameEffect& effect, GeneralGameObject& fighter, const char* effectInfoVariable) {
    const int infoId = strictWhole(effect, effectInfoVariable);
    if (infoId) apply(newBuff(infoId, effect.getCaster()), fighter);
}

void provoke(GeneralGameObject& fighter, const GameEffect& effect, int threat, const char* rule) {
    auto* monster = dynamic_cast<GameMonster*>(&fighter);
    if (!monster || !effect.getCaster()) return DebugLog("Should addHatred in %s::updateTarget", rule);
    monster->addHatred(effect.getCaster(), threat);
    monster->reCalDefaultTarget();
}

void endEffects(GeneralGameObject& fighter, uint32_t effectTmplId) {
    for (const auto& effect : fighter.getGameEffectList())
        if (effect->getTmplId() == effectTmplId) end(*effect);
}

FighterView* viewOf(const GeneralGameObject& fighter) {
    return BattleView::running() ? BattleView::running()->view(fighter.getId()) : nullptr;
}

EffectShow pictureAt(int resId, const std::string& animation, const GamePosition& place) {
    EffectShow picture;
    picture.resId = resId;
    picture.start = animation;
    picture.at = place;
    return picture;
}

void show(const EffectShow& picture) {
    if (BattleView::running()) BattleView::running()->showEffect(picture);
}

void endShow(Id on, const std::string& name) {
    if (BattleView::running()) BattleView::running()->endEffect(on, name);
}

void showHit(const GameEffect& effect, const GeneralGameObject& host, const BattleAttack& attack) {
    const bool isFromBehind = attack.getOrientation() == host.getOrientation();
    const float dx = strictReal(effect, "offsetX") + frandom_between(0, strictReal(effect, "width"));
    const float dy = strictReal(effect, "offsetY") + frandom_between(0, strictReal(effect, "height"));
    EffectShow hit;
    hit.resId = strictWhole(effect, "resourceId");
    hit.start = text(effect, "animation");
    hit.on = host.getId();
    hit.bone = isFromBehind ? "attachBack" : "attachFront";
    hit.offset = {isFromBehind ? -dx : dx, dy};
    hit.mirrored = isFromBehind;
    show(hit);
}

void castAtOnce(GeneralGameObject& fighter, GameSpell* spell, Id spellId, Id targetId) {
    auto* monster = dynamic_cast<GameMonster*>(&fighter);
    if (monster && spell) {
        monster->setNextSpell(spell);
        monster->castingSpell = spell;
    }
    emit(fighter, ev::CastingSpell, {spellId, targetId});
}

void finish(GameEffect& effect) {
    const Id id = effect.getId();
    if (effect.finish()) GameWorld::getInstance()->removeGameObject(id);
}

std::string text(const GameEffect& effect, const char* name) { return effect.getVariable(name).getStringValue(); }

void strikeByStack(GameAction& step, GameEffect& effect, GeneralGameObject& target) {
    const auto ratio = findReal(effect, "effectRatio");
    setAttributePart(step.get("damage"), AttributePart::FinalPercent, effect.getStackNum());
    strike(step, target, ratio ? std::optional<float>(*ratio) : std::nullopt);
}

}  // namespace qd
