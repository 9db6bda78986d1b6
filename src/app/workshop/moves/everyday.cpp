#include "app/workshop/moves/everyday.h"

#include <cstdio>
#include <set>

#include "Classes/Object/Partner/Partner.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/MainScene/Weapon/WeaponSheet.h"
#include "base/text.h"
#include "core/clock.h"
#include "hud/Field/AlertNode.h"
#include "rules/effects/effect_rules.h"
#include "rules/fighting/combat.h"
#include "world/GameWorld.h"
#include "world/combat/BattleAttack.h"

namespace {

using Ground = TestStreet;

std::string playing(AnimationObject& view) { return view.getAnimationGroupState(AnimationObject::mainTrack)->name; }

// --- The hero ---

void fire(Ground& ground, float seconds) {
    Input::get().key(keyFire, true);
    ground.pass(seconds);
    Input::get().key(keyFire, false);
    ground.pass(0.6f);
}

// What arrives of steady fire, beside what the weapon's page says. A gun that aims fires when the trigger is let go.
void weighFire(Ground& ground) {
    constexpr float seconds = 20, aiming = 0.05f;
    qd::GameWeapon& gun = *Ground::hero().getCurrentWeapon();
    double damage = 0;
    int hits = 0;
    std::vector<int64_t> shots;
    base::Listeners ears;
    listen(ears, qd::ev::AttackDamageCommited, [&](qd::BattleAttack& attack) {
        if (attack.getDamagePropertyType() == qd::ATTACK_GUN) damage += attack.getDamage(), ++hits;
    });
    listen(ears, qd::ev::EngineWeaponFire, [&](qd::WeaponStep& step) {
        if (!step.result) shots.push_back(qd::GetBattleTime());
    });
    float held = 0;
    ground.eachFrame = [&] {
        for (const auto& dummy : ground.dummies) dummy->setHp(dummy->getMaxHp(), false);
        held = gun.getState() == qd::WEAPON_AIM ? held + 1 / 60.f : 0;
        const bool aims = gun.getShootMode() == qd::SHOOT_TYPE_AIM;
        if (aims) Input::get().key(keyFire, !Input::get().isKeyDown(keyFire) || (held > 0 && held < aiming));
    };
    fire(ground, seconds);
    ground.eachFrame = [] {};
    std::vector<int64_t> pauses;
    for (size_t i = 1; i < shots.size(); ++i) pauses.push_back(shots[i] - shots[i - 1]);
    std::ranges::sort(pauses);
    const int64_t pace = pauses.empty() ? 0 : pauses[pauses.size() / 2];
    std::printf("%s: %.0f arrive a second and the page says %d; a hit does %.0f and it says %.0f-%.0f; %d ms a shot\n",
                gun.getTemplate()->name.c_str(), damage / seconds, WeaponSheet::of(gun).perSecond,
                base::ratio(damage, hits), gun.getMinDamage(), gun.getMaxDamage(), int(pace));
}

std::function<bool(Ground&)> shootWith(uint32_t weapon) {
    return [weapon](Ground& ground) {
        const qd::WeaponTemplate& row = *qd::getTemplate<qd::WeaponTemplate>(weapon);
        if (!ground.meet({.avatar = row.avatars.empty() ? 1 : uint32_t(row.avatars.front()),
                          .secondWeapon = row.isPrivate ? 0 : weapon}))
            return false;
        if (!row.isPrivate) Ground::scene().hands().onChangeWeapon();
        ground.pass(1);
        weighFire(ground);
        fire(ground, 0.2f);
        fire(ground, 2);
        Ground::hero().getCurrentWeapon()->setBulletCount(1);
        fire(ground, 1);
        return ground.within(6, [] { return Ground::hero().getCurrentWeapon()->getBulletCount() > 1; });
    };
}

bool fallAndGetUp(Ground& ground) {
    if (!ground.meet({})) return false;
    const qd::Id id = Ground::hero().getId();
    emit(Ground::hero(), qd::ev::PlayWoundAnimation, Ground::hero());
    ground.pass(1);
    raise(ev::toSkyEvent, ToSky{id, moveBy(0.4f, {0, 200})});
    ground.pass(0.5f);
    raise(ev::toGroundEvent, ToGround{id, -200});
    ground.pass(3);
    Ground::hero().setAvatarState(qd::AVATARSTATE_DEATH);
    ground.pass(2);
    raise(ev::Relive);
    return ground.within(4, [] { return Ground::heroView().isShootable(); });
}

bool throwBomb(Ground& ground) {
    if (!ground.meet({}) || !Ground::heroView().play("throwGrenade")) return false;
    ground.pass(4);
    return Ground::heroView().isShootable();
}

// Nobody in the game calls these two yet.
bool makeDecoyInTheDark(Ground& ground) {
    if (!ground.meet({})) return false;
    Ground::scene().landscape().showSceneShade();
    Ground::heroView().castSpell();
    const bool isThere = Ground::scene().views().getDummy();
    ground.pass(4);
    Ground::scene().landscape().hideSceneShade();
    return isThere && ground.within(8, [] { return !Ground::scene().views().getDummy(); });
}

bool runAndWin(Ground& ground) {
    if (!ground.meet({})) return false;
    Ground::hero().setAvatarState(qd::AVATARSTATE_RUN);
    ground.pass(2);
    Ground::heroView().stand();
    return Ground::heroView().play("victory") &&
           ground.within(4, [] { return playing(Ground::heroView()) != "victory"; });
}

// The fourth rank's skills are passive: they answer blows.
std::function<bool(Ground&)> tradeBlowsAs(uint32_t avatar) {
    return [avatar](Ground& ground) {
        if (!ground.meet({.avatar = avatar, .level = 30})) return false;
        qd::apply(qd::newBuff(174, &Ground::hero()), Ground::hero());  // the hunter's horn, found now and then
        fire(ground, 2);
        return true;
    };
}

bool loseAChase(Ground& ground) {
    constexpr int pursuer = 321;
    if (!ground.meet({})) return false;
    qd::BattleView::running()->chaseBoss(pursuer, Ground::hero().getId(), 0.7f, 3);
    const bool isCaught = ground.within(8, [] { return !Ground::hero().isActive(); });
    Scheduler::get().setTimeScale(1);  // her fall is shown slowly
    ground.pass(5);
    return isCaught;
}

// --- Partners ---

bool fallAsPartner(Ground& ground) {
    if (!ground.meet({.partners = {1}})) return false;
    Partner& view = *Ground::scene().views().getActivePartner(0);
    qd::GamePartner& partner = *view.getGamePartner();
    emit(partner, qd::ev::PlayWoundAnimation, partner);
    ground.pass(1);
    qd::apply(qd::newEffect(15, &partner), partner);
    ground.pass(4);
    qd::post(new qd::NoCalBattleAttack(ground.dummies[0], &partner, 1e9f));
    return ground.within(20, [&] { return playing(view) == "getup"; }) &&
           ground.within(5, [&] { return playing(view) == "stand"; });
}

// Near death he freezes himself, and thaws in full health.
bool thaw(Ground& ground) {
    if (!ground.meet({.level = 30, .partners = {7}})) return false;
    qd::GamePartner& partner = *Ground::scene().views().getActivePartner(0)->getGamePartner();
    qd::post(new qd::NoCalBattleAttack(ground.dummies[0], &partner, partner.getHp() * 0.9f));
    ground.pass(1);
    return ground.within(8, [&] { return partner.getHpPercent() > 0.9f; });
}

// --- Enemies ---

std::function<bool(Ground&)> asEnemy(uint32_t monster, float distance, std::function<bool(Ground&)> act) {
    return [=](Ground& ground) { return ground.face(monster, distance) && act(ground); };
}

bool flee(Ground& ground) {
    ground.foe->sluggish();
    ground.pass(1);
    ground.foe->runAway();
    ground.pass(2);
    ground.foe->flee();
    return ground.within(4, [&] { return !ground.foeView(); });
}

bool walkAMoment(Ground& ground) {
    ground.foeView()->walkAnimation();
    ground.pass(2);
    ground.foeView()->standAnimation();
    return true;
}

bool beRunOver(Ground& ground) {
    constexpr int runOver = 6;
    ground.foe->standWoundedRatio = 0.5f;  // as for what must not fall
    ground.foe->setHp(ground.foe->getMaxHp() / 4, true);
    ground.foe->stand();
    ground.pass(2);
    ground.foeView()->die(runOver);
    return ground.within(4, [&] { return !ground.foeView(); });
}

bool jumpOntoLamp(Ground& ground) {
    constexpr uint32_t jump = 356;
    const auto plantLamp = [&] {
        for (const auto& node : Ground::scene().landscape().logicLayer()->getChildren())
            if (auto* alert = dynamic_cast<AlertNode*>(node.get())) alert->onUseLamp();
        return playing(*ground.foeView()) == "jumpOnLamppost";
    };
    return ground.provoke(jump) && ground.within(8, plantLamp) &&
           ground.within(12, [&] { return ground.isCasterAtEase(); });
}

// --- What lots decide, until each has been drawn ---

bool findEverythingInThePot(Ground& ground) {
    const Ground::Move potLuck{Ground::Side::partner, 5, 255};
    if (!ground.prepare(potLuck)) return false;
    std::set<int> drawn;
    const auto throwOnce = [&] {
        Ground::scene().views().getActivePartner(0)->getGamePartner()->lastSpell = nullptr;
        return ground.provoke(potLuck.spell);
    };
    for (int i = 0; i < 100 && drawn.size() < 4 && throwOnce(); ++i) {
        ground.pass(2);
        drawn.insert(ground.caster->findGameSpell(potLuck.spell)->getVariable("randAniOffset").getIntValue());
    }
    ground.pass(4);
    return drawn.size() == 4;
}

bool goOnWithABlow(Ground& ground) {
    constexpr uint32_t batter = 386;
    const auto isBlow = [&] { return playing(*ground.foeView()) == "lastBlow"; };
    for (int i = 0; i < 20; ++i) {
        ground.provoke(batter);
        if (ground.within(6, isBlow)) return ground.within(6, [&] { return !isBlow(); });
    }
    return false;
}

}  // namespace

std::vector<EverydayScene> everydayScenes() {
    std::vector<EverydayScene> scenes;
    for (const auto& [id, weapon] : *qd::TemplateManager<qd::WeaponTemplate>::getInstance())
        if (!weapon->isTemporary) scenes.push_back({"Hero: " + weapon->name, shootWith(id)});
    const std::vector<EverydayScene> others{
        {"Hero: wounded, tossed, dead, alive", fallAndGetUp},
        {"Hero: a bomb", throwBomb},
        {"Hero: a decoy in the dark", makeDecoyInTheDark},
        {"Hero: a run, a victory", runAndWin},
        {"Pearl: skills of the fourth rank", tradeBlowsAs(2)},
        {"Corin: skills of the fourth rank", tradeBlowsAs(3)},
        {"Hero: caught in a chase", loseAChase},
        {"Partner: wounded, stunned, knocked down", fallAsPartner},
        {"Sloe: frozen near death", thaw},
        {"Juniper: all that is in the pot", findEverythingInThePot},
        {"Purse nipper: flight", asEnemy(32, 300, flee)},
        {"Marching nipper: march", asEnemy(34, 20, walkAMoment)},
        {"Nipper: run over", asEnemy(1, 300, beRunOver)},
        {"The Scissor Duchess: walk", asEnemy(25, 500, walkAMoment)},
        {"Old Barnacle: onto a lamp post", asEnemy(21, 700, jumpOntoLamp)},
        {"Old Barnacle: one blow after another", asEnemy(421, 200, goOnWithABlow)},
    };
    scenes.insert(scenes.end(), others.begin(), others.end());
    return scenes;
}
