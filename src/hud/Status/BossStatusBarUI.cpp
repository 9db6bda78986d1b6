#include "hud/Status/BossStatusBarUI.h"

#include "Classes/Object/Enemy/Enemy.h"
#include "Classes/Object/Enemy/MonsterHp.h"
#include "Classes/Template/MonsterTemplate.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/BattleAttack.h"
#include "world/events.h"
#include "world/monster/GameMonster.h"

namespace {

bool isBossKind(const qd::GameMonster& monster) { return monster.getMonsterType() == qd::MONSTER_BOSS; }

}  // namespace

void BossStatusBarUI::wire() {
    name->setString("");
    name->setOutline({132, 46, 0}, 2);
    level = hud::addDigits(levelPlace, digits::bossTextChars, {0, 0.5f});
    spareBars = hud::addDigits(sparePlace, digits::bossTextSmallChars, {1, 0.5f});
    gauge = make<BossHp3>();
    gaugePlace->addChild(gauge, 100);

    on(qd::ev::AttackEnd, [this](qd::BattleAttack& attack) { onAttackEnd(attack); });
    on(qd::ev::EventHpSupplyLogic, [this](qd::IdAmount& healed) {
        if (monster && monster->getId() == healed.id) updateMonsterInfo(monster);
    });
    on(qd::ev::MonsterDie, [this](qd::GameMonster& dead) {
        if (monster != &dead) return;
        letGo();
        updateHp(0);
    });
    on(qd::ev::MonsterEscape, [this](qd::Id& gone) {
        if (monster && monster->getId() == gone) letGo();
    });
    on(ev::BossEmerge, [this](Enemy& view) { updateMonsterInfo(view.getGameMonster()); });
    on(qd::ev::InstanceFinished, [this] { setVisible(false); });
}

void BossStatusBarUI::onExit() {
    HudWidget::onExit();
    log("BossStatusBarUI-removeEventListener: MonsterDie");
}

// Only the hero's own hits choose another monster. A boss who outlives the one shown gets the bar by anybody's hit.
void BossStatusBarUI::onAttackEnd(const qd::BattleAttack& attack) {
    auto* target = dynamic_cast<qd::GameMonster*>(attack.getTarget());
    const bool byOther = attack.getOwner() && !qd::GameAvatar::isGameAvatar(attack.getOwner());
    const bool isFree = !monster && target && isBossKind(*target);
    if (!byOther || target == monster || isFree) updateMonsterInfo(target);
}

void BossStatusBarUI::updateMonsterInfo(qd::GameMonster* hit) {
    if (!hit || hit->getTemplate()->race == qd::RACE_SCENERY) return;
    if (monster && isBossKind(*monster) && !isBossKind(*hit)) return;
    setVisible(true);
    if (monster != hit) {
        monster = hit;
        stopAllActions();
        setOpacity(255);
        updateInfo();
    }
    updateHp(ratio(hit->getHp(), hit->getMaxHp()));
    if (!hit->isLive()) letGo();
}

void BossStatusBarUI::updateInfo() {
    const qd::MonsterTemplate& kind = *monster->getTemplate();
    const bool ordinary = kind.type == qd::MONSTER_COMMON || kind.type == qd::MONSTER_ELITE;
    level->setString(std::to_string(monster->getLevel()));
    name->setString(kind.name);
    bossBadge->setVisible(!ordinary);
    gauge->setMaxHpCount(ordinary ? 1 : 5);
}

void BossStatusBarUI::updateHp(float share) {
    gauge->updateHp(share);
    const int spare = gauge->backupHpCount();
    spareBars->setString(spare > 0 ? "x" + std::to_string(spare) : "");
}

void BossStatusBarUI::letGo() {
    monster = nullptr;
    runAction(fadeOut(1.5f));
}
