// Tongue, breath, bubbles, waves, tentacles, the flop, and the hunt for mosquitoes.
#include "Classes/Object/Handler/Boss/boss_handlers.h"
#include "Classes/Template/SpellTemplate.h"
#include "core/random.h"
#include "rules/effects/effect_rules.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameSpellThrowObject.h"

namespace {

void markTongue(const EnemyCaster& caster) {
    const float x = caster.position().x;
    caster.markLane(x, x + caster.facing() * caster.number("tongueX"), caster.number("rangeZ") / 2,
                    caster.seconds("warningTime"));
}

// --- Breath: it streams from the mouth, and the spell acts "count" times ---

// Whoever is behind him smells nothing.
void markBreath(const EnemyCaster& caster) {
    const float edge = caster.facing() == -1 ? caster.land.getSceneLeftX() : caster.land.getSceneRightX();
    caster.markBand(caster.position().x, edge, caster.seconds("warningTime"));
}

SpellObject* breathe(const Caster& caster, const char* skeleton) {
    SpellObject* breath = addLoopingPiece(caster, &caster.logic, caster.whole(skeleton), "stand",
                                          caster.view.getBonePosition("attachGunpoint"));
    breath->setOrientation(caster.facing());
    breath->setLocalZOrder(caster.view.getLocalZOrder());
    const float interval = caster.seconds("interval");
    caster.series(
        caster.count("count"), [interval](int) { return interval; },
        [](const Caster& caster, int) { actWithoutTarget(caster); });
    return breath;
}

void breathePoison(const Caster& caster) {
    breathe(caster, "poisonResId")->endAfter(caster.count("count") * caster.seconds("interval"));
}

void blowMovement(const Caster& caster) {
    SpellObject* gust = breathe(caster, "movementResId");
    gust->whenFinished = [gust](const std::string&) { gust->destroy(); };
    gust->startOrEnd("stand");
}

// --- Water ---

// The first of a group falls on the target, the others round it.
qd::GamePosition aimBubble(const Caster& caster, const qd::GamePosition& target, int scatter) {
    const int number = std::max(1, caster.recall("throwCount").getIntValue());
    caster.remember("throwCount", number + 1);
    if (number == 1) return {target.x, 0, target.z};
    const float x = target.x + qd::random_between(-scatter, scatter);
    const float z = target.z + qd::random_between(-scatter, scatter);
    return {std::max(caster.land.getSceneLeftX(), std::min(x, caster.land.getSceneRightX())), 0,
            std::max(caster.scene.getGroudDown(), std::min(z, caster.scene.getGroudUp()))};
}

void blowBubble(const EnemyCaster& caster) {
    const qd::GeneralGameObject* target = caster.defaultTarget();
    if (!target) return;
    caster.enemy.face(target->getGamePosition().x);
    const auto bubble = caster.newThrowObject();
    if (!bubble) return;
    const qd::SpellThrowObjectTemplate& record = *bubble->getTemplate();
    bubble->targetPosition = aimBubble(caster, target->getGamePosition(), std::abs(record.distance));
    bubble->initParam(caster.ground("attachGunpoint"), caster.facing(), 0);
    caster.release(*bubble);
    constexpr float flight = 1;
    caster.markLanding(caster.whole("warningResId"), bubble->targetPosition, 0.3f, record.explosionRadius)
        ->endAfter(flight);
}

void forgetBubbles(const Caster& caster) { caster.forget({"throwCount"}); }

std::vector<float> shuffledLanes(const Caster& caster, int count) {
    if (count == 1) return {caster.middleDepth()};
    std::vector<float> lanes;
    for (int i = 0; i < count; ++i) {
        lanes.push_back(std::lerp(caster.scene.getGroudDown(), caster.scene.getGroudUp(), float(i) / (count - 1)));
        std::swap(lanes.back(), lanes[qd::random_between(0, i)]);
    }
    return lanes;
}

void sendSeaWaves(const Caster& caster) {
    const std::vector<float> lanes = shuffledLanes(caster, caster.count("throwCount"));
    const float interval = caster.seconds("interval");
    const int facing = caster.facing();
    caster.series(
        int(lanes.size()), [interval](int i) { return i * interval; },
        [lanes, facing](const Caster& caster, int i) {
            const auto wave = caster.newThrowObject();
            if (!wave) return;
            const float edge = facing == -1 ? caster.land.getSceneRightX() : caster.land.getSceneLeftX();
            wave->initParam({edge - facing * wave->getTemplate()->gameBoxSizeX, 0, lanes[i]}, facing, 0);
            caster.release(*wave);
        });
}

void summonTentacles(const EnemyCaster& caster) {
    for (int i = 0; i < 2; ++i)
        if (auto* tentacle = caster.summon("summonMonsterId", "", caster.randomFreePlace()))
            tentacle->timingSetMonsterDeath(int64_t(caster.seconds("summonObjDeathTime") * 1000));
}

// --- The flop: it strikes as it leaves and as it lands ---

constexpr Caster::PlaceNames flopGoal{"targetX", "targetY", "targetZ"};

void markFlop(const EnemyCaster& caster) {
    const qd::GeneralGameObject* target = caster.defaultTarget();
    if (!target) return caster.enemy.stand();
    const qd::GamePosition goal{target->getGamePosition().x, 0, target->getGamePosition().z};
    caster.rememberPlace(flopGoal, goal);
    caster.markLanding(caster.whole("warningResId"), goal, 0.6f, caster.number("radius"))->setName("warning");
}

void removeFlopMark(const Caster& caster) {
    if (Node* mark = caster.logic.getChildByName("warning")) mark->removeFromParent();
}

void flop(const EnemyCaster& caster) {
    const bool isLanding = !caster.recall("isJump").isNull();
    actWithoutTarget(caster);
    if (isLanding || caster.recall("targetX").isNull()) return removeFlopMark(caster);
    Enemy& boss = caster.enemy;
    const qd::GamePosition goal = caster.recallPlace(flopGoal);
    boss.face(goal.x);
    caster.monster.setGamePosition(goal);
    boss.runAction(sequence(moveTo(0.5f, ConvertFromGameSpaceToWorldSpace(goal)),
                            call([&boss] { boss.moveTo(boss.getGamePosition3D()); })));
}

void endFlop(const Caster& caster) {
    caster.forget({"isJump"});
    caster.forgetPlace(flopGoal);
    removeFlopMark(caster);
}

// --- The hunt: the spell has turned all enemies into mosquitoes; one is eaten and spat out, the others are let go ---

std::vector<qd::Id> preyOf(const Caster& caster) { return qd::idsOf(caster.recall("mosquitoList")); }

int chosenPrey(const Caster& caster) {
    return caster.recall("mosquitoTag").isNull() ? -1 : caster.recall("mosquitoTag").getIntValue();
}

Node* mosquitoOf(const Caster& caster, int index) {
    return caster.logic.getChildByName("mosquito" + std::to_string(index));
}

void letGoOf(qd::Id id) {
    if (const auto prey = qd::findObject<qd::GeneralGameObject>(id)) qd::returnToBattle(*prey);
}

void freePrey(const Caster& caster, int index) {
    if (Node* mosquito = mosquitoOf(caster, index)) mosquito->removeFromParent();
    letGoOf(preyOf(caster)[index]);
}

// One that is out of sight is passed over for the hero.
int drawPrey(const Caster& caster, const std::vector<qd::Id>& prey) {
    const int drawn = qd::random_between(0, int(prey.size()) - 1);
    const qd::GeneralGameObject* fighter = activeFighter(prey[drawn]);
    const float x = fighter ? fighter->getGamePosition().x : caster.land.getSceneLeftX();
    if ((x > caster.land.getSceneLeftX() && x < caster.land.getSceneRightX()) || !heroOnField()) return drawn;
    const auto hero = std::ranges::find(prey, heroOnField()->getId());
    return hero == prey.end() ? drawn : int(hero - prey.begin());
}

bool flashBesidePrey(const Caster& caster) {
    const std::vector<qd::Id> prey = preyOf(caster);
    if (prey.empty()) return false;
    const int chosen = drawPrey(caster, prey);
    const qd::GeneralGameObject* fighter = activeFighter(prey[chosen]);
    if (!fighter) return false;
    qd::GamePosition beside = fighter->getGamePosition();
    caster.self.setOrientation(beside.x < caster.position().x ? -1 : 1);
    beside.x -= caster.facing() * (fighter->getBoxSize().x + caster.self.getBoxSize().x);
    qd::moveTo(caster.self, beside);
    caster.remember("mosquitoTag", chosen);
    return true;
}

void swallowPrey(const Caster& caster) {
    Node* mosquito = mosquitoOf(caster, chosenPrey(caster));
    if (!mosquito) return;
    const float seconds = caster.seconds("eatTime");
    const Action intoTheMouth = together(moveTo(seconds, caster.view.getPosition() + Vec2(0, 200)),
                                         scaleTo(seconds, caster.number("eatScale")));
    mosquito->runAction(sequence(delay(caster.seconds("eatDelay")), intoTheMouth, vanish()));
}

// One round of the flash to choose, one to catch.
void hunt(const Caster& caster, SpellObject& flash) {
    if (chosenPrey(caster) < 0 && flashBesidePrey(caster)) return flash.setPosition(caster.view.getPosition());
    flash.endAfter(0.1f);
    caster.view.setVisible(true);
    swallowPrey(caster);
}

int startHunt(const Caster& caster) {
    if (caster.recall("isWait").getBoolValue()) return ANIMATION_AGAIN;
    if (SpellObject* flash = caster.flash(hunt)) {
        flash->setName("flash");
        caster.view.setVisible(false);
    }
    return ANIMATION_NEXT;
}

void eatPrey(const Caster& caster) {
    const std::vector<qd::Id> prey = preyOf(caster);
    for (int i = 0; i < std::ssize(prey); ++i)
        if (i != chosenPrey(caster)) freePrey(caster, i);
    qd::GeneralGameObject* eaten = chosenPrey(caster) >= 0 ? activeFighter(prey[chosenPrey(caster)]) : nullptr;
    if (eaten) applyWithStep(qd::newEffect(caster.whole("effectId"), &caster.self), caster.spell, *eaten);
}

void spitPrey(const Caster& caster) {
    const int chosen = chosenPrey(caster);
    Node* mosquito = mosquitoOf(caster, chosen);
    const qd::GeneralGameObject* prey = mosquito ? activeFighter(preyOf(caster)[chosen]) : nullptr;
    if (!prey) return;  // the group's end frees whoever is left
    const qd::GamePosition place = prey->getGamePosition();
    const float seconds = caster.seconds("spitTime");
    const Action out = together(moveTo(seconds, ConvertFromGameSpaceToWorldSpace(place)), scaleTo(seconds, 1));
    const Action splash = call([place] { qd::BattleView::running()->showSmoke(place); });
    mosquito->stopAllActions();
    mosquito->setVisible(true);
    mosquito->runAction(sequence(delay(caster.seconds("spitDelay")), out, vanish(), splash, delay(0.5f),
                                 call([id = prey->getId()] { letGoOf(id); }), removeSelf()));
    caster.forget({"mosquitoList", "mosquitoTag"});
}

void endHunt(const Caster& caster) {
    for (int i = 0; i < std::ssize(preyOf(caster)); ++i) freePrey(caster, i);
    caster.forget({"mosquitoList", "mosquitoTag"});
    if (Node* flash = caster.logic.getChildByName("flash")) flash->removeFromParent();
    caster.view.setVisible(true);
}

}  // namespace

void registerBossFrogMoves(BossTable& boss) {
    boss.start("EnemyAnimationStart_longTongue", withSpell(markTongue));
    boss.event("EnemyAnimationEvent_onLongTongueAttack", withSpell(actWithoutTarget));
    boss.start("EnemyAnimationStart_breath", withSpell(markBreath));
    boss.event("EnemyAnimationEvent_onPoisonAttack", withSpell(breathePoison));
    boss.event("EnemyAnimationEvent_onMovement", withSpell(blowMovement));
    boss.event("EnemyAnimationEvent_onSeaWave", withSpell(sendSeaWaves));

    boss.event("EnemyAnimationEvent_onBigBubble", withSpell(blowBubble));
    boss.group("EnemyAnimationGroup_bigBubbleEnd", tidyAndStand(forgetBubbles));

    boss.event("EnemyAnimationEvent_onSummonTentacleEvent", withSpell(summonTentacles));
    boss.group("EnemyAnimationGroup_onSummonTentacleGroup", standWhenDone<Enemy>);

    boss.start("EnemyAnimationStart_frogStart", withSpell(markFlop));
    boss.event("EnemyAnimationEvent_onFrogAttack", withSpell(flop));
    boss.group("EnemyAnimationGroup_frogEnd", tidyAndStand(endFlop));

    boss.animation("EnemyAnimation_wait", withSpell(startHunt));
    boss.animation("EnemyAnimation_eat", withSpell(eatPrey));
    boss.start("EnemyAnimationStart_spitStart", withSpell(spitPrey));
    boss.group("EnemyAnimationGroup_eatEnd", tidyAndStand(endHunt));
}
