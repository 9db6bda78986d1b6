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

std::string playing(AnimationObject& view) { return view.getAnimationGroupState(AnimationObject::mainTrack)->name; }

// --- The hero ---

void fire(TestStreet& street, float seconds) {
    Input::get().key(keyFire, true);
    street.pass(seconds);
    Input::get().key(keyFire, false);
    street.pass(0.6f);
}

// What arrives of steady fire, beside what the weapon's page says. A gun that aims fires when the trigger is let go.
void weighFire(TestStreet& street) {
    constexpr float seconds = 20, aiming = 0.05f;
    qd::GameWeapon& gun = *TestStreet::hero().getCurrentWeapon();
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
    street.eachFrame = [&] {
        for (const auto& dummy : street.dummies) dummy->setHp(dummy->getMaxHp(), false);
        held = gun.getState() == qd::WEAPON_AIM ? held + 1 / 60.f : 0;
        const bool aims = gun.getShootMode() == qd::SHOOT_TYPE_AIM;
        if (aims) Input::get().key(keyFire, !Input::get().isKeyDown(keyFire) || (held > 0 && held < aiming));
    };
    fire(street, seconds);
    street.eachFrame = [] {};
    while (Input::get().isKeyDown(keyFire)) Input::get().key(keyFire, false);  // however often it was pressed
    std::vector<int64_t> pauses;
    for (size_t i = 1; i < shots.size(); ++i) pauses.push_back(shots[i] - shots[i - 1]);
    std::ranges::sort(pauses);
    const int64_t pace = pauses.empty() ? 0 : pauses[pauses.size() / 2];
    std::printf("%s: %.0f arrive a second and the page says %d; a hit does %.0f and it says %.0f-%.0f; %d ms a shot\n",
                gun.getTemplate()->name.c_str(), damage / seconds, WeaponSheet::of(gun).perSecond,
                base::ratio(damage, hits), gun.getMinDamage(), gun.getMaxDamage(), int(pace));
}

std::function<bool(TestStreet&)> shootWith(uint32_t weapon) {
    return [weapon](TestStreet& street) {
        const qd::WeaponTemplate& row = *qd::getTemplate<qd::WeaponTemplate>(weapon);
        if (!street.meet({.avatar = row.avatars.empty() ? 1 : uint32_t(row.avatars.front()),
                          .secondWeapon = row.isPrivate ? 0 : weapon}))
            return false;
        if (!row.isPrivate) TestStreet::scene().hands().onChangeWeapon();
        street.pass(1);
        weighFire(street);
        fire(street, 0.2f);
        fire(street, 2);
        TestStreet::hero().getCurrentWeapon()->setBulletCount(1);
        fire(street, 1);
        return street.within(6, [] { return TestStreet::hero().getCurrentWeapon()->getBulletCount() > 1; });
    };
}

bool fallAndGetUp(TestStreet& street) {
    if (!street.meet({})) return false;
    const qd::Id id = TestStreet::hero().getId();
    emit(TestStreet::hero(), qd::ev::PlayWoundAnimation, TestStreet::hero());
    street.pass(1);
    raise(ev::toSkyEvent, ToSky{id, moveBy(0.4f, {0, 200})});
    street.pass(0.5f);
    raise(ev::toGroundEvent, ToGround{id, -200});
    street.pass(3);
    TestStreet::hero().setAvatarState(qd::AVATARSTATE_DEATH);
    street.pass(2);
    raise(ev::Relive);
    return street.within(4, [] { return TestStreet::heroView().isShootable(); });
}

bool throwBomb(TestStreet& street) {
    if (!street.meet({}) || !TestStreet::heroView().play("throwGrenade")) return false;
    street.pass(4);
    return TestStreet::heroView().isShootable();
}

// Nobody in the game calls these two.
bool makeDecoyInTheDark(TestStreet& street) {
    if (!street.meet({})) return false;
    TestStreet::scene().landscape().showSceneShade();
    TestStreet::heroView().castSpell();
    const bool isThere = TestStreet::scene().views().getDummy();
    street.pass(4);
    TestStreet::scene().landscape().hideSceneShade();
    return isThere && street.within(8, [] { return !TestStreet::scene().views().getDummy(); });
}

bool runAndWin(TestStreet& street) {
    if (!street.meet({})) return false;
    TestStreet::hero().setAvatarState(qd::AVATARSTATE_RUN);
    street.pass(2);
    TestStreet::heroView().stand();
    return TestStreet::heroView().play("victory") &&
           street.within(4, [] { return playing(TestStreet::heroView()) != "victory"; });
}

// The fourth rank's skills are passive: they answer blows.
std::function<bool(TestStreet&)> tradeBlowsAs(uint32_t avatar) {
    return [avatar](TestStreet& street) {
        if (!street.meet({.avatar = avatar, .level = 30})) return false;
        qd::apply(qd::newBuff(174, &TestStreet::hero()), TestStreet::hero());  // the hunter's horn, found now and then
        fire(street, 2);
        return true;
    };
}

bool loseAChase(TestStreet& street) {
    constexpr int pursuer = 321;
    if (!street.meet({})) return false;
    qd::BattleView::running()->chaseBoss(pursuer, TestStreet::hero().getId(), 0.7f, 3);
    const bool isCaught = street.within(8, [] { return !TestStreet::hero().isActive(); });
    Scheduler::get().setTimeScale(1);  // her fall is shown slowly
    street.pass(5);
    return isCaught;
}

// --- Partners ---

bool fallAsPartner(TestStreet& street) {
    if (!street.meet({.partners = {1}})) return false;
    Partner& view = *TestStreet::scene().views().getActivePartner(0);
    qd::GamePartner& partner = *view.getGamePartner();
    emit(partner, qd::ev::PlayWoundAnimation, partner);
    street.pass(1);
    qd::apply(qd::newEffect(15, &partner), partner);
    street.pass(4);
    qd::post(new qd::NoCalBattleAttack(street.dummies[0], &partner, 1e9f));
    return street.within(20, [&] { return playing(view) == "getup"; }) &&
           street.within(5, [&] { return playing(view) == "stand"; });
}

// Near death he freezes himself, and thaws in full health.
bool thaw(TestStreet& street) {
    if (!street.meet({.level = 30, .partners = {7}})) return false;
    qd::GamePartner& partner = *TestStreet::scene().views().getActivePartner(0)->getGamePartner();
    qd::post(new qd::NoCalBattleAttack(street.dummies[0], &partner, partner.getHp() * 0.9f));
    street.pass(1);
    return street.within(8, [&] { return partner.getHpPercent() > 0.9f; });
}

// --- Enemies ---

std::function<bool(TestStreet&)> asEnemy(uint32_t monster, float distance, std::function<bool(TestStreet&)> act) {
    return [=](TestStreet& street) { return street.face(monster, distance) && act(street); };
}

bool flee(TestStreet& street) {
    street.foe->sluggish();
    street.pass(1);
    street.foe->runAway();
    street.pass(2);
    street.foe->flee();
    return street.within(4, [&] { return !street.foeView(); });
}

bool walkAMoment(TestStreet& street) {
    street.foeView()->walkAnimation();
    street.pass(2);
    street.foeView()->standAnimation();
    return true;
}

bool beRunOver(TestStreet& street) {
    constexpr int runOver = 6;
    street.foe->standWoundedRatio = 0.5f;  // as for what must not fall
    street.foe->setHp(street.foe->getMaxHp() / 4, true);
    street.foe->stand();
    street.pass(2);
    street.foeView()->die(runOver);
    return street.within(4, [&] { return !street.foeView(); });
}

bool jumpOntoLamp(TestStreet& street) {
    constexpr uint32_t jump = 356;
    const auto plantLamp = [&] {
        for (const auto& node : TestStreet::scene().landscape().logicLayer()->getChildren())
            if (auto* alert = dynamic_cast<AlertNode*>(node.get())) alert->onUseLamp();
        return playing(*street.foeView()) == "jumpOnLamppost";
    };
    return street.provoke(jump) && street.within(8, plantLamp) &&
           street.within(12, [&] { return street.isCasterAtEase(); });
}

// --- What lots decide, until each has been drawn ---

bool findEverythingInThePot(TestStreet& street) {
    const TestStreet::Move potLuck{TestStreet::Side::partner, 5, 255};
    if (!street.prepare(potLuck)) return false;
    std::set<int> drawn;
    const auto throwOnce = [&] {
        TestStreet::scene().views().getActivePartner(0)->getGamePartner()->lastSpell = nullptr;
        return street.provoke(potLuck.spell);
    };
    for (int i = 0; i < 100 && drawn.size() < 4 && throwOnce(); ++i) {
        street.pass(2);
        drawn.insert(street.caster->findGameSpell(potLuck.spell)->getVariable("randAniOffset").getIntValue());
    }
    street.pass(4);
    return drawn.size() == 4;
}

bool goOnWithABlow(TestStreet& street) {
    constexpr uint32_t batter = 386;
    const auto isBlow = [&] { return playing(*street.foeView()) == "lastBlow"; };
    for (int i = 0; i < 20; ++i) {
        street.provoke(batter);
        if (street.within(6, isBlow)) return street.within(6, [&] { return !isBlow(); });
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
