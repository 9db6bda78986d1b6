// Lightning, ice and poison, and what partners do for their friends.
#include <algorithm>
#include <cmath>

#include "Classes/Object/Handler/Partner/partner_moves.h"
#include "Classes/Object/Spell/Chain/ChannelObject.h"
#include "Classes/Object/Spell/Chain/Lightning.h"
#include "Classes/Object/Spell/Control/IcePitonShuttlePartnerManager.h"
#include "Classes/Object/Spell/Flying/IceBlastObject.h"
#include "Classes/Object/Spell/Ground/SpeedChangeArea.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameAction.h"
#include "world/events.h"
#include "world/monster/GameMonster.h"

namespace {

// --- Lightning ---

void shockTarget(Partner& partner) {
    const auto caster = Caster::of(partner, partner.getCurrentSpell());
    caster && caster->target() ? drawBolt(*caster, caster->self, *caster->target()) : partner.stand();
}

// Each hop goes to the first enemy within reach of the last, which may be that one itself.
void chainLightning(const Caster& caster) {
    qd::Ref<qd::GeneralGameObject> source = &caster.self;
    for (int hop = 0; hop < caster.count("damageCount"); ++hop) {
        const auto near = qd::enemiesInCircle(caster.self, source->getGamePosition(), caster.spell.getCastRangeX());
        if (near.empty()) return;
        drawBolt(caster, *source, *near.front());
        source = near.front();
    }
}

void endChain(const Caster& caster) { caster.forget({"damageCount"}); }

// It shows how many blows it will still take.
void showBallShield(const Caster& caster, qd::GeneralGameObject& ally, qd::Id effectId) {
    AnimationObject* view = caster.field.views().getAnimationObjectById(ally.getId());
    const auto charged = [](int left) { return "stand" + std::to_string(left); };
    const Weak<AnimationObject> shield =
        view ? caster.show(*view, caster.whole("shieldResourceId"), charged(caster.count("absorbCount")),
                           {0, view->getGameBoxSize().height})
             : nullptr;
    if (!shield) return;
    shield->setName("electricBallShield");
    shield->setScale(0.6f);
    shield->schedule("lasts", [=](float) {
        if (!qd::findObject<qd::GameEffect>(effectId)) shield->removeFromParent();
    });
    ally.watchTarget(&ally, qd::ev::ShieldReduce, [=, id = ally.getId()](qd::IdAmount& left) {
        if (left.id != id || !shield) return;
        if (left.amount < 1) return shield->removeFromParent();
        shield->setAnimation(0, charged(static_cast<int>(left.amount)), true);
    });
}

void showBallShields(const Caster& caster) {
    const std::vector<qd::Id> allies = qd::idsOf(caster.recall("castTargetList"));
    const std::vector<qd::Id> effects = qd::idsOf(caster.recall("shieldEffectList"));
    for (size_t i = 0; i < std::min(allies.size(), effects.size()); ++i)
        if (qd::GeneralGameObject* ally = activeFighter(allies[i])) showBallShield(caster, *ally, effects[i]);
}

// --- Ice ---

// Each round of the loop starts anew, the slide only once.
void startSliding(const Caster& caster) {
    if (caster.recall("isInit").getBoolValue()) return;
    caster.remember("isInit", true);
    const float x = caster.position().x;
    auto* slide = IcePitonShuttlePartnerManager::create(&caster.spell, &caster.view);
    slide->setEdgeX(
        (caster.facing() == -1 ? caster.scene.getMovableLeftDownPoint(x) : caster.scene.getMovableRightUpPoint(x)).x);
    caster.logic.addChild(slide);
    slide->run();
    if (const auto* ice = caster.castEffect("effectTmplId", caster.self)) caster.remember("effectId", ice->getId());
    caster.remember("duration", static_cast<double>(caster.seconds("duration")));
}

void stopSliding(const Caster& caster) {
    caster.forget({"isInit", "duration"});
    caster.stopControlManagers();
    caster.endEffect("effectId");
}

int slideOn(const Caster& caster) {
    if (caster.countDown() > 0) return ANIMATION_AGAIN;
    stopSliding(caster);
    return ANIMATION_NEXT;
}

void chillGround(const Caster& caster, const qd::EffectInfoTemplate& info, const qd::GamePosition& centre) {
    const auto value = [&](const char* key) { return qd::paramOf(info.paramsObj, key); };
    const auto number = [&](const char* key) { return value(key).getFloatValue(); };
    auto* area = SpeedChangeArea::create(&caster.spell, value("resId").getIntValue());
    area->setStartAnimation(value("startAnimation").getStringValue());
    area->setLoopAnimation(value("loopAnimation").getStringValue());
    area->setEndAnimation(value("endAnimation").getStringValue());
    area->setScale(base::ratio(number("radius"), number("orignalRadius")));
    area->init(number("radius"), number("duration"), number("speedRatio"));
    area->setEffectId(info.effectId);
    area->setGamePosition(centre);
    caster.under.addChild(area);
    area->run();
}

void entomb(const Caster& caster) {
    const auto enemy = randomEnemy(caster);
    if (!enemy) return;
    if (caster.has("effectInfoId_1")) caster.castBuff("effectInfoId_1", *enemy);
    qd::strike(caster.spell, *enemy);
    if (const auto* info = qd::getTemplate<qd::EffectInfoTemplate>(qd::whole(caster.spell, "effectInfoId_2")))
        chillGround(caster, *info, enemy->getGamePosition());
    if (caster.has("effectInfoId_3")) castStrikingBuff(caster, "effectInfoId_3", *enemy);
}

void sendIceBlast(const Caster& caster) {
    auto* blast = IceBlastObject::create(qd::newStep(caster.spell));
    caster.logic.addChild(blast);
    blast->run();
}

// --- Poison and fire ---

void blowPoisonKiss(const Caster& caster) {
    if (const auto enemy = randomEnemy(caster)) castStrikingBuff(caster, "effectInfoTmplId", *enemy);
}

void poisonAfterHit(qd::BattleAttack& hit) {
    qd::GameSpell& spell = *static_cast<qd::SpellAttack&>(hit).getSpell();
    const auto poison = qd::newEffect(qd::whole(spell, "effectTmplId"), spell.getOwner());
    if (poison) poison->setVariable("effectRatio", spell.getParam("effectRatio"));
    applyWithStep(poison, spell, *hit.getTarget());
}

void splashSector(const Caster& caster) {
    const float widest = std::cos(qd::degreesToRadians(caster.number("angle") / 2));
    qd::Fighters splashed = caster.enemiesAround(caster.number("radius"));
    std::erase_if(splashed, [&](const auto& enemy) {
        const float ahead = (enemy->getGamePosition().x - caster.position().x) * static_cast<float>(caster.facing());
        return ahead <= qd::groundDistance(enemy->getGamePosition(), caster.position()) * widest;
    });
    Cast(&caster.spell).strike(splashed, [](qd::BattleAttack& hit) { hit.registerCompleteHandler(poisonAfterHit); });
}

// "count" enemies; elites and bosses are never spared.
void openChannels(const Caster& caster) {
    constexpr int scenery = 4;  // a type of monster
    const qd::Fighters enemies = caster.enemies();
    int surplus = static_cast<int>(enemies.size()) - caster.count("count");
    for (const auto& enemy : enemies) {
        const int type = enemy->getMonsterType();
        const bool isSpared = type != qd::MONSTER_ELITE && type != qd::MONSTER_BOSS && surplus-- > 0;
        if (isSpared || type == scenery) continue;
        auto* channel = ChannelObject::create(qd::newStep(caster.spell));
        caster.under.addChild(channel);
        channel->run(enemy);
    }
    caster.remember("duration", static_cast<double>(caster.seconds("time")));
}

void closeChannels(Partner& partner, int reason) {
    if (reason == GROUP_DONE) return partner.stand();
    if (qd::GamePartner* fighter = partner.getGamePartner()) raise(ev::ChannelObjectEnd, *fighter);
}

void enchantAnEnemy(const Caster& caster) {
    if (const auto enemy = randomEnemy(caster)) enchant(caster, enemy->getGamePosition());
}

// --- For its friends ---

qd::Fighters friendsOf(const Caster& caster) {
    qd::Fighters all = caster.scene.getBattleObjectListWithType(&caster.self, qd::TARGET_SELF | qd::TARGET_ALLY);
    std::erase_if(all, [](const auto& ally) { return !ally->isActive(); });
    return all;
}

void blessFriends(const Caster& caster) {
    caster.actOn(friendsOf(caster));
    caster.view.isSkillLooping = true;
}

// Each is as strong as the spell would heal.
void shieldFriends(const Caster& caster) {
    for (const auto& ally : friendsOf(caster)) {
        qd::RecoveryHpBattleAttack healing(&caster.spell, ally, 0);
        healing.calcTreatmentValue();
        Cast(&caster.spell)
            .putEffect(caster.whole("effectTmplId"), *ally,
                       {{"shield", static_cast<double>(healing.getDamage())}, {"spellId", caster.spell.getId()}});
    }
}

}  // namespace

void registerPartnerElements(PartnerHandlers& partner) {
    partner.event("PartnerAnimationEvent_lightningPartner_onElectricShock", shockTarget);
    partner.group("PartnerAnimationGroup_lightningPartner_electricShock", standWhenDone<Partner>);
    partner.event("PartnerAnimationEvent_lightningChain", withSpell(chainLightning));
    partner.group("PartnerAnimationGroup_lightningChain", tidyAndStand(endChain));
    partner.event("PartnerAnimationEvent_forkLightning", withSpell(forkLightning));
    partner.group("PartnerAnimationGroup_forkLightning", standWhenDone<Partner>);
    partner.event("PartnerAnimationEvent_electricBallShield", withSpell(showBallShields));
    partner.group("PartnerAnimationGroup_electricBallShield", standWhenDone<Partner>);

    partner.start("PartnerAnimationStart_iceShiftLoop", withSpell(startSliding));
    partner.animation("PartnerAnimation_iceShiftLoop", withSpell(slideOn));
    partner.group("PartnerAnimationGroup_iceShuttle", tidyAndStand(stopSliding));
    partner.event("PartnerAnimationEvent_onIceTomb", withSpell(entomb));
    partner.event("PartnerAnimationEvent_onColdHell", withSpell(sendIceBlast));
    partner.event("PartnerAnimationEvent_onIcePrison", withSpell(actWithoutTarget));

    partner.event("PartnerAnimationEvent_onPoisonKissAttack", withSpell(blowPoisonKiss));
    partner.event("PartnerAnimationEvent_onSectorPoisonAttack", withSpell(splashSector));
    partner.animation("PartnerAnimation_styxSacrificeStart", withSpell(openChannels));
    partner.animation("PartnerAnimation_styxSacrificeLoop", withSpell(loopForDuration));
    partner.group("PartnerAnimationGroup_styxSacrifice", closeChannels);
    partner.event("PartnerAnimationEvent_onEnchantment", withSpell(enchantAnEnemy));

    partner.event("PartnerAnimationEvent_onBattleForgeRoseEvent", withSpell(blessFriends));
    partner.group("PartnerAnimationGroup_onBattleForgeRose", tidyAndStand(clearBusy));
    partner.event("PartnerAnimationEvent_onAirBladeCastShield", withSpell(shieldFriends));
}
