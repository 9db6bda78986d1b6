#include "Classes/Object/Partner/Partner.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/CutSceneTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "app/workshop/meddling/Fray.h"
#include "rules/fighting/combat.h"
#include "world/GameWorld.h"
#include "world/combat/BattleAttack.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/instance/scene_messages.h"
#include "world/partner/GamePartner.h"

namespace {

using Possible = std::function<bool(Fray&)>;
using Happen = std::function<void(Fray&)>;

bool always(Fray&) { return true; }
bool isOn(Fray& fray) { return fray.goesOn() && !fray.isPaused(); }
bool isFought(Fray& fray) { return isOn(fray) && !fray.foes().empty(); }
// Nobody touches her behind the fixed gun and in the race.
bool isUp(Fray& fray) {
    return isFought(fray) && fray.heroView().isVisible() &&
           fray.scene().getGameInstance()->getInstanceLogicType() != qd::RUN_RACE;
}
bool canBeHeld(Fray& fray) { return isUp(fray) && qd::canBeHeld(fray.hero()); }

// --- The player ---

Happen taps(int key, float seconds = 0.05f) {
    return [=](Fray& fray) { fray.tap(key, seconds); };
}

void changeTrigger(Fray& fray) { fray.hold(keyFire, !fray.holds(keyFire)); }

Happen castsAsPartner(int which) {
    return [which](Fray& fray) {
        if (Partner* view = fray.scene().views().getActivePartner(which))
            view->getGamePartner()->addSkillAnger(1'000'000, true);
        fray.tap('3' + which);
    };
}

// Lenses lend one; on the street one comes for that.
constexpr unsigned lens = 60;
void castsWhatSheWasLent(Fray& fray) {
    const auto isLent = [&] { return bool(fray.hero().getTemporarySpell()); };
    if (fray.creature && !isLent()) fray.spawn(lens, 200);
    if (fray.within(2, isLent)) fray.tap('5');
}

qd::GameMonster* lensOf(Fray& fray) {
    for (const auto& one : fray.scene().getCurrentGameScene()->getGameMonsterList())
        if (one->getTemplate()->tmplId == lens && one->isLive()) return one;
    return nullptr;
}
void lensBreaks(Fray& fray) { fray.slay(*lensOf(fray)); }

// --- What is done to them. Whoever has nobody to do it to is left alone ---

void hurt(qd::GeneralGameObject& by, qd::GeneralGameObject& whom, float share, bool breaks = false) {
    auto* blow = new qd::NoCalBattleAttack(&by, &whom, float(whom.getNumber("hpMax")) * share);
    blow->setBreakTarget(breaks);
    qd::post(blow);
}

Happen sheGetsBuff(int id) {
    return [id](Fray& fray) { qd::apply(qd::newBuff(id, fray.anyFoe()), fray.hero()); };
}
Happen sheGetsEffect(int id) {
    return [id](Fray& fray) { qd::apply(qd::newEffect(id, fray.anyFoe()), fray.hero()); };
}
Happen foeGetsBuff(int id) {
    return [id](Fray& fray) {
        qd::GameMonster& foe = *fray.anyFoe();
        if (foe.takesEffects()) qd::apply(qd::newBuff(id, &fray.hero()), foe);
    };
}
Happen foeGetsEffect(int id) {
    return [id](Fray& fray) {
        qd::GameMonster& foe = *fray.anyFoe();
        if (foe.takesEffects()) qd::apply(qd::newEffect(id, &fray.hero()), foe);
    };
}
Happen foeIsHurt(float share) {
    return [share](Fray& fray) { hurt(fray.hero(), *fray.anyFoe(), share); };
}
Happen partnerGetsBuff(int id) {
    return [id](Fray& fray) {
        if (qd::GamePartner* partner = fray.anyPartner()) qd::apply(qd::newBuff(id, fray.anyFoe()), *partner);
    };
}
void partnerFalls(Fray& fray) {
    if (qd::GamePartner* partner = fray.anyPartner()) hurt(*fray.anyFoe(), *partner, 10);
}

void foeCasts(Fray& fray) {
    qd::GameMonster* foe = fray.anyFoe();
    const auto spells = foe->getGameSpellList();
    if (spells.empty() || foe->isBeExternalControl()) return;
    const auto& spell = fray.anyOf(spells);
    if (spell->getSpellType() == qd::SPELL_PASSIVE || !spell->isPublic()) return;  // others are parts of a move
    spell->resetCoolDownTime();
    foe->currentTargetId = fray.hero().getId();
    foe->setNextSpell(spell);
    foe->attack(fray.hero().getId());
}

void everybodyFalls(Fray& fray) {
    for (const auto& foe : fray.foes()) hurt(fray.hero(), *foe, 2);
}

// --- The stage ---

bool isStageFree(Fray& fray) { return isUp(fray) && !fray.scene().standstill().cutScene(); }
Happen plays(unsigned cutScene) {
    return [cutScene](Fray&) {
        qd::CutSceneMsg message;
        if (qd::createCutSceneMsg(*qd::getTemplate<qd::CutSceneTemplate>(cutScene), message))
            raise(qd::ev::StartCutScene, message);
    };
}

}  // namespace

void sheFalls(Fray& fray) { hurt(fray.hero(), fray.hero(), 10); }

const std::vector<Happening>& happenings() {
    constexpr unsigned bubble = 102, talk = 398, whistle = 498;  // cut scenes: the last two take control
    static const std::vector<Happening> all{
        {"she presses the trigger, or lets go", always, changeTrigger},
        {"she goes left", always, taps(keyLeft, 0.15f)},
        {"she goes right", always, taps(keyRight, 0.15f)},
        {"she uses her first skill", always, taps('1')},
        {"she uses her second skill", always, taps('2')},
        {"she uses what she was lent", isUp, castsWhatSheWasLent},
        {"the lens breaks that has lent her a skill", lensOf, lensBreaks},
        {"she changes guns", always, taps('Q')},
        {"she calls the other crew", always, taps('R')},
        {"she has a partner cast", isOn, castsAsPartner(0)},
        {"she has the other partner cast", isOn, castsAsPartner(1)},
        {"she presses Escape", always, taps(keyBack)},
        {"she throws a bomb", isUp, [](Fray& fray) { fray.heroView().play("throwGrenade"); }},

        {"she finds a gatling", isUp, [](Fray&) { Fray::findGatling(); }},
        {"somebody says something", isStageFree, plays(bubble)},
        {"they talk", isStageFree, plays(talk)},
        {"there is a scene to watch", isStageFree, plays(whistle)},

        {"a blow interrupts her", isUp, [](Fray& fray) { hurt(*fray.anyFoe(), fray.hero(), 0.01f, true); }},
        {"she is hurt", isUp, [](Fray& fray) { hurt(*fray.anyFoe(), fray.hero(), 0.4f); }},
        {"she bleeds", isUp, sheGetsBuff(321)},
        {"she is stunned", isUp, sheGetsEffect(15)},
        {"she is frozen", canBeHeld, sheGetsBuff(149)},
        {"she is thrown into the air", canBeHeld, sheGetsBuff(148)},
        {"she is blown away", canBeHeld, sheGetsBuff(172)},
        {"she is washed back", canBeHeld, sheGetsBuff(173)},
        {"a creature casts", isUp, foeCasts},

        {"a partner falls", isFought, partnerFalls},
        {"a partner is thrown into the air", isFought, partnerGetsBuff(148)},
        {"a partner is stunned", isFought, partnerGetsBuff(106)},

        {"a creature is stunned", isUp, foeGetsEffect(15)},
        {"a creature is frozen", isUp, foeGetsBuff(149)},
        {"a creature is thrown into the air", isUp, foeGetsBuff(148)},
        {"a creature is blown away", isUp, foeGetsBuff(172)},
        {"a creature is washed back", isUp, foeGetsBuff(173)},
        {"a creature is charmed", isUp, foeGetsBuff(304)},
        {"a creature is drawn to another", isUp, foeGetsEffect(28)},
        {"a creature is badly hurt", isUp, foeIsHurt(0.5f)},
        {"a creature falls", isUp, foeIsHurt(2)},
        {"all creatures fall", isUp, everybodyFalls},
        {"she falls", isUp, sheFalls},
    };
    return all;
}
