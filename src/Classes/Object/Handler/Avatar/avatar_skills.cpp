// What the hero's skills do at the cues of their animations.
#include <algorithm>

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Handler/Caster.h"
#include "Classes/Object/Handler/HandlerTable.h"
#include "Classes/Object/Handler/register_handlers.h"
#include "Classes/Object/Handler/spotlight.h"
#include "Classes/Object/Shot/Bomb.h"
#include "Classes/Object/Shot/ParabolicAction.h"
#include "Classes/Object/Spell/Cast.h"
#include "Classes/Object/Spell/Ground/RectReduceSpeedArea.h"
#include "Classes/Object/Spell/Ground/SpeedChangeArea.h"
#include "Classes/Object/Spell/SimpleAnimationObject.h"
#include "Classes/Object/Spell/field.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/MonsterSequence.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "core/clock.h"
#include "core/random.h"
#include "rules/fighting/bombs.h"
#include "world/GameWorld.h"
#include "world/combat/GameAction.h"
#include "world/combat/GameSpellThrowObject.h"
#include "world/events.h"
#include "world/monster/GameMonster.h"

namespace {

// The table of handlers hands these moves to heroes only.
Avatar& heroOf(const Caster& caster) { return static_cast<Avatar&>(caster.view); }

// So far ahead; where that is out of sight, the hero turns round.
qd::GamePosition aimAhead(const Caster& caster, float distance) {
    const auto ahead = [&] { return caster.position().x + static_cast<float>(caster.facing()) * distance; };
    if (ahead() < caster.land.getSceneLeftX() || ahead() > caster.land.getSceneRightX())
        caster.self.setOrientation(-caster.facing());
    return {ahead(), 0, caster.position().z};
}

// --- The frame of a skill ---

void standForSkill(Avatar& avatar) {
    avatar.stand();
    avatar.lockSkillMove();
}

void endSkill(Avatar& avatar, int reason) {
    if (reason == GROUP_DONE) {
        avatar.setWeaponState(qd::WEAPON_STAND);
        if (avatar.getGameAvatar()->canBeUseActiveSkill()) avatar.stand();
        avatar.playAnimation("emNormal");
    }
    avatar.unlockSkillMove();
    avatar.afterPlaySpell();
    avatar.endCast();
}

// --- Buffs ---

void raiseShield(const Caster& caster) {
    heroOf(caster).getGameAvatar()->addBuff(caster.whole("effectInfoTmplId"));
    qd::DebugLog("onShieldActivate");
}

void enterRage(const Caster& caster) {
    const auto rage = qd::newBuff(caster.whole("effectInfoId"), &caster.self);
    putOn(caster.self, rage, {{"spellId", caster.spell.getId()}});
}

// --- Fast fire ---

void startFastFire(const Caster& caster) {
    caster.remember("startTime", qd::GetBattleTime());
    heroOf(caster).setPrivateWeapon();
    heroOf(caster).setFastFire(true);
}

int keepFiring(const Caster& caster) {
    constexpr float longest = 20000;  // ms
    const int64_t fired = qd::GetBattleTime() - caster.recall("startTime").getLongValue();
    return static_cast<float>(fired) > std::min(caster.number("fireTime"), longest) ? ANIMATION_NEXT : ANIMATION_AGAIN;
}

void shootOne(const Caster& caster) { caster.throwObject("attachGunpoint"); }

void endFastFire(Avatar& avatar, int reason, qd::GameSpell* spell) {
    if (spell) spell->removeVariable("startTime");
    avatar.setFastFire(false);
    endSkill(avatar, reason);
}

// --- Rockets ---

void launchFlyBomb(const Caster& caster) {
    const auto bomb = caster.newThrowObject();
    if (!bomb) return;
    bomb->targetPosition = aimAhead(caster, static_cast<float>(bomb->getTemplate()->distance));
    bomb->initParam(caster.ground("attachGunpoint"), caster.facing(), 0);
    caster.release(*bomb);
}

int64_t endOfRest(const Caster& caster) {
    return qd::GetBattleTime() + static_cast<int64_t>(caster.seconds("interval") * 1000);
}

// At most "throwCount" in a row, then none for "interval" seconds.
void launchSeeker(const Caster& caster) {
    const bool hasRested = qd::GetBattleTime() > caster.recall("trackTime").getLongValue();
    const int thrown = hasRested ? 0 : caster.recall("bulletCount").getIntValue();
    if (thrown >= caster.count("throwCount")) return;
    caster.remember("bulletCount", thrown + 1);
    if (hasRested || thrown + 1 == caster.count("throwCount")) caster.remember("trackTime", endOfRest(caster));

    const auto seeker = caster.newThrowObject();
    if (!seeker) return;
    const qd::Fighters enemies = caster.enemies();
    if (!enemies.empty()) seeker->setTarget(enemies.front());
    seeker->targetPosition = enemies.empty() ? caster.randomFreePlace() : enemies.front()->getGamePosition();
    const qd::GamePosition gun = caster.ground("attachGunpoint");
    seeker->initParam(gun, seeker->targetPosition.x < gun.x ? -1 : 1, 0);
    caster.release(*seeker);
}

void turnViolent(const Caster& caster) {
    caster.spell.castTo(&caster.self);
    caster.remember("trackTime", endOfRest(caster));
    caster.remember("bulletCount", 0);
    caster.self.watchTarget(&caster.self, qd::ev::violentBomb, caster.bound(launchSeeker));
}

// --- Rain and grenades ---

// "speedEffectId" names the effect, and under the same number the values of its area.
void slowDownAround(const Caster& caster, const qd::GamePosition& centre) {
    const int id = caster.whole("speedEffectId");
    const auto* info = qd::getTemplate<qd::EffectInfoTemplate>(id);
    if (!info) return Cast(&caster.spell).complain("there is no effect info " + std::to_string(id));
    const auto value = [&](const char* key) { return qd::paramOf(info->paramsObj, key); };
    const auto number = [&](const char* key) { return value(key).getFloatValue(); };
    auto* area = SpeedChangeArea::create(&caster.spell, value("resourceId").getIntValue());
    area->setLoopAnimation(value("animation").getStringValue());
    area->init(number("radius"), number("duration"), number("speedRatio"));
    area->setEffectId(id);
    area->setGamePosition(centre);
    area->setScale(base::ratio(number("radius"), number("spineWidth")) * 2);
    caster.under.addChild(area);
    area->run();
}

void dropShot(const Caster& caster, const qd::GamePosition& place, const std::string& kind) {
    const auto step = qd::newStep(caster.spell);
    step->setVariable("effectRatio", static_cast<double>(caster.number(("effectRatio" + kind).c_str())));
    auto* shot = ActionAnimationObject::create(caster.whole(("bullet" + kind).c_str()), step);
    shot->setRadius(caster.number("bulletRange"));
    shot->setGamePosition(place);
    caster.logic.addChild(shot);
    shot->startOrEnd(caster.text(("bulletAnimation" + kind).c_str()));
}

// "shootCount" light shots and a heavy one. They go on falling when the hero is interrupted.
void callBulletRain(const Caster& caster) {
    standForSkill(heroOf(caster));
    const qd::GamePosition place = aimAhead(caster, caster.spell.getCastRangeX());
    const int light = caster.count("shootCount");
    const float first = caster.seconds("shootDelay");
    const float interval = caster.seconds("shootInterval");
    caster.series(
        light + 1, [=](int i) { return i == 0 ? first : interval; },
        [=](const Caster& later, int i) {
            if (i == 0) slowDownAround(later, place);
            dropShot(later, place, i < light ? "1" : "2");
        });
}

// So far ahead, but not over a wall: whom it draws stays in the picture.
qd::GamePosition throwAhead(const Caster& caster, float distance) {
    const qd::GamePosition& from = caster.position();
    const float left = caster.scene.getMovableLeftDownPoint(from.x).x;
    const float right = caster.scene.getMovableRightUpPoint(from.x).x;
    const float x = from.x + static_cast<float>(caster.facing()) * distance;
    return {std::clamp(x, left, std::max(left, right)), 0, from.z};
}

void spreadGrenadeArea(const Caster& caster) {
    auto* area = SpeedChangeArea::create(&caster.spell, caster.whole("resourceId"));
    area->setLoopAnimation(caster.text("animation"));
    area->init(caster.number("radius"), caster.seconds("duration"), caster.number("speedRatio"));
    area->setEffectId(caster.whole("effectTmpId"));
    area->setGamePosition(throwAhead(caster, caster.number("offset")));
    caster.under.addChild(area);
    area->run();
    heroOf(caster).endCast();
}

// It lands after one second, at the end of the spell's range.
void throwMagneticGrenade(const Caster& caster) {
    const qd::GamePosition start = caster.launch("attachHead");
    const qd::GamePosition landing = throwAhead(caster, caster.spell.getCastRangeX());
    const qd::GamePosition velocity{landing.x - start.x, ParabolicAction::_g / 2 - start.y, landing.z - start.z};
    caster.rememberPlace({"posX", "posY", "posZ"}, landing);
    const int bombId = caster.field.views().nextBulletId();
    caster.forget({"bombs"});
    qd::noteBomb(caster.spell, bombId, caster.position());
    auto* bomb = MagneticBomb::create(bombId, caster.whole("bombResId"), ParabolicAction::create(velocity, start, true),
                                      &caster.logic, qd::newStep(caster.spell));
    heroOf(caster).letFly(*bomb, start);
}

void sendPhoenix(const Caster& caster) {
    shootOne(caster);
    auto* strip = RectReduceSpeedArea::create(qd::newStep(caster.spell));
    if (!strip) return;
    caster.under.addChild(strip);
    strip->run();
}

// --- The turret: a monster of the hero's camp, as strong as its own weapon and this spell together ---

void setUpTurret(const Caster& caster) {
    const auto& config = *qd::ServerConfigTemplate::getInstance();
    const qd::GameWeapon* own = heroOf(caster).getGameAvatar()->getPrivateWeapon();
    const int level = (own ? own->getLevel() : 0) + caster.spell.getSpellLevel();
    const auto listed = static_cast<int>(qd::getCommonDictValue(config.EquipLevelDict, level / 2));
    qd::MonsterSequence row;
    row.monsterTmplId = caster.whole("monsterTmpId");
    row.camp = caster.self.camp;
    const qd::Point2D place{caster.position().x + caster.self.getBoxSize().x * static_cast<float>(caster.facing()),
                            caster.position().z};
    const qd::Id id = qd::GameWorld::getInstance()->newId(qd::ObjectKind::Monster);
    qd::GameMonster* turret =
        caster.scene.createGameMonster(id, row, place, {row.monsterTmplId, level, listed ? listed : level});
    if (!turret) return;
    turret->setOrientation(caster.facing());
    turret->timingSetMonsterDeath(static_cast<int>(caster.seconds("shootTime") * 1000));
    qd::apply(qd::newEffect(config.winInvinciblEffectId, &caster.self), *turret);
    emit(caster.scene, qd::ev::MonsterCreated, {id, 0, 0});
}

}  // namespace

void registerAvatarSkills() {
    HandlerTable<Avatar> avatar;
    avatar.start("AvatarAnimationStart_onSkillStart", standForSkill);
    avatar.group("AvatarAnimationGroup_skillEnd", endSkill);
    avatar.event("AvatarAnimationEvent_onKing", withSpell(takeSpotlight));
    avatar.start("AvatarAnimationEvent_onShieldStart", withSpell(raiseShield));
    avatar.event("AvatarAnimationEvent_onYaViolent", withSpell(enterRage));

    avatar.start("AvatarAnimationStart_fastFireStart", withSpell(startFastFire));
    avatar.animation("AvatarAnimation_fastFireLoop", withSpell(keepFiring));
    avatar.event("AvatarAnimationEvent_onFastFire", withSpell(shootOne));
    avatar.group("AvatarAnimationGroup_avatarFastFire", endFastFire);

    avatar.event("AvatarAnimationEvent_onFlyBomb", withSpell(launchFlyBomb));
    avatar.animation("AvatarAnimation_violent", withSpell(turnViolent));
    avatar.start("AvatarAnimationStart_bulletRainStart", withSpell(callBulletRain));
    avatar.group("AvatarAnimationGroup_bulletRain", endSkill);
    avatar.start("AvatarAnimationStart_onThrowGrenadeStart", withSpell(spreadGrenadeArea));
    avatar.event("AvatarAnimationEvent_onThrowMagneticGrenade", withSpell(throwMagneticGrenade));
    avatar.event("AvatarAnimationEvent_onPhoenix", withSpell(sendPhoenix));
    avatar.event("AvatarAnimationEvent_onMachineGun", withSpell(setUpTurret));
}
