/*
 * Tries five selectors in a fixed order and returns the first spell one of them yields, so the
 * order is the priority. selectFactor gives each selector the group of the same number, fetched by
 * getUsefulSpellLogic, which also counts on. A selector checks its own condition and leaves the
 * choice within the group to getCoolDownSpell. The two life selectors also write into the spell
 * whom it is for, so their result carries a target.
 */
#include "world/monster/SelectSpellLogic.h"

#include "Classes/Template/PartnerTemplate.h"
#include "world/combat/GameSpell.h"
#include "world/fighter/GeneralGameObject.h"
#include "world/instance/GameScene.h"

namespace qd {

namespace {

// Absent and empty groups both arrive as null, so a selector must pass this check before it reads
// the group's value.
bool canSelect(const GeneralGameObject* fighter, const SpellGroup* group) { return group && fighter->isActive(); }

}  // namespace

GameSpell* SelectSpellLogic::selectFactor(GeneralGameObject* fighter) {
    int index = 0;
    for (const auto select :
         {selectForMyLifeDown, selectForFrendlyLifeDown, selectForBuff, selectForSkill, selectForGeneralAttack}) {
        if (auto* spell = select(fighter, getUsefulSpellLogic(fighter, index))) return spell;
    }
    return nullptr;
}

const SpellGroup* SelectSpellLogic::getUsefulSpellLogic(GeneralGameObject* fighter, int& index) {
    // The number moves on even when the group is empty; otherwise the later selectors would get
    // the wrong groups.
    const auto* group = fighter->getSelectSpellGroup(index++);
    return group && !group->spells.empty() ? group : nullptr;
}

GameSpell* SelectSpellLogic::getCoolDownSpell(GeneralGameObject* fighter, const SpellGroup* group) {
    for (const auto& [place, tmplId] : group->spells) {
        auto* spell = fighter->findGameSpell(static_cast<uint32_t>(tmplId));
        if (spell && spell->isCoolDown()) return spell;
    }
    return nullptr;
}

GameSpell* SelectSpellLogic::selectForMyLifeDown(GeneralGameObject* fighter, const SpellGroup* group) {
    if (!canSelect(fighter, group) || fighter->getHpPercent() > group->value) return nullptr;
    auto* spell = getCoolDownSpell(fighter, group);
    if (spell) spell->ownerExtraId = fighter->getId();
    return spell;
}

GameSpell* SelectSpellLogic::selectForFrendlyLifeDown(GeneralGameObject* fighter, const SpellGroup* group) {
    if (!canSelect(fighter, group) || !fighter->getScene()) return nullptr;
    // Starting at 1 leaves out allies at full life. With a limit of 0.5 and lives of 0.6, 0.3 and
    // 0.3, the first 0.3 is chosen, because a tie doesn't replace it.
    float lowest = 1;
    Id weakest = 0;
    for (const auto& ally : fighter->getScene()->getBattleObjectListWithType(fighter, TARGET_SELF | TARGET_ALLY)) {
        const float life = ally->getHpPercent();
        if (!ally->isActive() || life > group->value || life >= lowest) continue;
        lowest = life;
        weakest = ally->getId();
    }
    auto* spell = weakest ? getCoolDownSpell(fighter, group) : nullptr;
    if (spell) spell->ownerExtraId = weakest;
    return spell;
}

GameSpell* SelectSpellLogic::selectForBuff(GeneralGameObject* fighter, const SpellGroup* group) {
    if (!canSelect(fighter, group) || fighter->isTimeOut_Buff(group->value)) return nullptr;
    return getCoolDownSpell(fighter, group);
}

GameSpell* SelectSpellLogic::selectForSkill(GeneralGameObject* fighter, const SpellGroup* group) {
    return canSelect(fighter, group) ? getCoolDownSpell(fighter, group) : nullptr;
}

GameSpell* SelectSpellLogic::selectForGeneralAttack(GeneralGameObject* fighter, const SpellGroup* group) {
    return canSelect(fighter, group) ? getCoolDownSpell(fighter, group) : nullptr;
}

}  // namespace qd
