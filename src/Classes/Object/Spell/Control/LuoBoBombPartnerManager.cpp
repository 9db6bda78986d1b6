#include "Classes/Object/Spell/Control/LuoBoBombPartnerManager.h"

#include "Classes/Template/MonsterSequence.h"
#include "world/partner/GamePartner.h"

void LuoBoBombPartnerManager::initData(qd::GeneralGameObject& caster) {
    const qd::GeneralGameObject* target = caster.getCurrentTarget();
    if (!target || !target->isActive()) return destroy();
    centre = caster.getGamePosition();
    qd::MonsterSequence row;
    row.monsterTmplId = cast.whole("bombMonsterTmpId");
    row.camp = 1;
    const Vec2 place = groundOf(centre) + Vec2(cast.number("offsetX") * caster.getOrientation(), 0);
    bombMonster = spawnBeside(target->getId(), row, place);
    const auto bomb = qd::findObject<qd::GeneralGameObject>(bombMonster);
    if (!bomb) return destroy();
    bomb->stand();
    for (const auto& enemy : qd::enemiesInCircle(*bomb, bomb->getGamePosition(), cast.number("radius")))
        if (enemy->isActive()) putOn(*enemy, qd::newEffect(cast.whole("tauntedEffectTmplId"), bomb));
}

void LuoBoBombPartnerManager::advance(float) {
    if (age <= cast.seconds("duration")) return;
    destroy();
    for (const auto& enemy : cast.enemiesAround(centre, cast.number("radius")))
        if (enemy->isActive()) cast.actOn(enemy.get());
}

void LuoBoBombPartnerManager::tidy() { dismissMonster(bombMonster, 1); }
