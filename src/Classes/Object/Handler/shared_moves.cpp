#include "Classes/Object/Handler/shared_moves.h"

#include <algorithm>
#include <cmath>

#include "Classes/Object/Spell/Chain/Lightning.h"
#include "Classes/Object/Spell/Flying/AirBolt.h"
#include "Classes/Object/Spell/Flying/AirBullet.h"
#include "Classes/Object/Spell/Flying/FireBall.h"
#include "Classes/Object/Spell/Flying/FlyObject.h"
#include "Classes/Object/Spell/Ground/EnchantmentObject.h"
#include "Classes/Object/Spell/Ground/LastingObject.h"
#include "Classes/Object/Spell/Ground/StealthSting.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "core/random.h"
#include "hud/BattleUILayer.h"
#include "rules/effects/effect_rules.h"
#include "rules/spells/spell_rules.h"

// --- Blows ---

void actWithoutTarget(const Caster& caster) { caster.spell.actOn(nullptr); }

void strikeAround(const Caster& caster) {
    for (const auto& enemy : caster.enemiesAround(caster.number("radius"))) qd::strike(caster.spell, *enemy);
}

void countStep(const Caster& caster) { qd::countUp(caster.spell, "step"); }

bool endCombo(const Caster& caster) {
    const int steps = caster.recall("step").getIntValue();
    caster.forget({"step"});
    return steps == 3 && qd::dice(0.5);
}

// --- Thrown and shot ---

std::vector<int> fanAngles(int count, int step) {
    constexpr int widest = 90;
    if (count < 1 || step > widest) return {};
    std::vector<int> angles;
    if (count % 2) angles.push_back(0);
    for (int angle = count % 2 ? step : step / 2; std::ssize(angles) < count && angle <= widest; angle += step)
        angles.insert(angles.end(), {angle, -angle});
    return angles;
}

std::vector<int> fanAngles(const Caster& caster) {
    return fanAngles(caster.has("throwCount") ? caster.count("throwCount") : 3, int(caster.number("throwAngle")));
}

void throwFan(const Caster& caster) {
    for (const int angle : fanAngles(caster))
        if (!caster.throwObject("attachGunpoint", angle, true)) return;
}

void throwKnife(const Caster& caster) {
    caster.throwObject(caster.view.hasBone("areaSkillPt") ? "areaSkillPt" : "attachGunpoint", 0, true);
}

void throwRing(const Caster& caster) {
    const int count = caster.count("throwCount");
    for (int i = 0; i < count; ++i)
        if (!caster.throwObject("attachFront", i * 360.f / count)) return;
}

void throwColdCones(const Caster& caster) {
    const int count = caster.count("objectNum");
    const int least = int(caster.number("minAngle"));
    const int spread = qd::random_between(least, std::max(least, int(caster.number("maxAngle")) - 1));
    const float step = std::tan(qd::degreesToRadians(spread)) / std::max(1, (count - 1) / 2);
    for (int i = 0; i < count; ++i) {
        auto* cone = FlyObject::create(caster.whole("resourceId"), &caster.logic, &caster.spell);
        const float aside = (i + 1) / 2 * (i % 2 ? step : -step);
        cone->direction = Vec2(caster.facing(), aside) * (1 / std::hypot(1.f, aside));
        cone->setOrientation(caster.facing());
        cone->setGamePosition(caster.launch("attachGunpoint"));
        cone->run();
    }
}

namespace {

Rect freeGroundAt(const qd::GameScene& scene, float x) {
    const qd::Point2D low = scene.getMovableLeftDownPoint(x);
    const qd::Point2D high = scene.getMovableRightUpPoint(x);
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void dropAirBullet(const Caster& caster, const qd::GamePosition& landing) {
    const AirBulletConfig flight{
        1000,
        2000,
        float(qd::frandom_between(300, 360)),
        float(caster.facing() == -1 ? qd::frandom_between(0, 90) : qd::frandom_between(-270, -180)),
        ConvertFromGameSpaceToWorldSpace(caster.launch("attachGunpoint")),
        ConvertFromGameSpaceToWorldSpace(landing)};
    auto* bullet =
        AirBullet::create(qd::newStep(caster.spell), &caster.scene, caster.whole("resourceId"), flight, &caster.logic);
    bullet->setAnimationInfo(caster.text("flyAnimation"), caster.text("explosionAnimation"));
    bullet->setRadius(caster.number("radius"));
    bullet->fly();
    SpellObject* warning = addLoopingPiece(caster, &caster.under, caster.whole("warningResourceId"),
                                           caster.text("warningAnimation"), ConvertFromGameSpaceToWorldSpace(landing));
    warning->setScale(base::ratio(caster.number("radius"), caster.number("warningRadius")));
    bullet->setWarningNode(warning);
}

}  // namespace

void sendThreeFireballs(const Caster& caster) {
    auto* lanes =
        ThreeFireball::create(caster.whole("resouceId"), caster.text("animation"), &caster.spell, &caster.logic);
    caster.logic.addChild(lanes);
    lanes->setRectAndOrientation(freeGroundAt(caster.scene, caster.position().x), caster.facing());
    lanes->setFireBallInfo(caster.number("radius"), caster.seconds("attackInterval"), caster.positive("speed"));
    lanes->setInterval(caster.seconds("interval"));
    if (caster.has("warningResourceId"))
        lanes->setWarning(caster.whole("warningResourceId"), caster.text("warningAnimation"));
    lanes->run();
}

// From the caster's feet, where the bolt hurts too, through the gun.
void showAimingLine(const Caster& caster) {
    const qd::GamePosition gun = caster.launch("attachGunpoint");
    const float ahead = caster.facing() * (gun.x - caster.position().x);
    Sprite* line = SpriteFactory::getInstance()->createSprite(caster.text("linePath"));
    const float width = line->getContentSize().width;
    const float stretch = caster.number("lineScale") + base::ratio(std::max(ahead, 0.f), width);
    line->setScaleX(stretch);
    line->setPosition(ConvertFromGameSpaceToWorldSpace(gun) +
                      Vec2(caster.facing() * (width * stretch / 2 - std::max(ahead, 0.f)), 0));
    caster.logic.addChild(line, int(-gun.z));
    line->runAction(sequence(scaleTo(0.67f, stretch, 0.25f), removeSelf()));
}

void shootAirBolt(const Caster& caster) {
    auto* bolt = AirBolt::create(caster.whole("resourceId"), &caster.spell, &caster.logic);
    bolt->initWithInfo(caster.facing(), caster.number("resourceWidth1"), caster.text("animation1"),
                       caster.positive("resourceWidth2"), caster.text("animation2"),
                       {caster.number("width"), caster.number("height")});
    bolt->setGamePosition(caster.launch("attachGunpoint"));
}

void callAirRain(const Caster& caster) {
    const qd::GeneralGameObject* target = caster.target() ? caster.target() : caster.defaultTarget();
    const qd::GamePosition centre = target ? target->getGamePosition() : caster.middleOfScreen();
    const Rect ground = freeGroundAt(caster.scene, centre.x);
    Rect area;
    area.x = std::max(centre.x - caster.number("width") / 2, ground.x);
    area.y = std::max(ground.y + (ground.height - caster.number("height")) / 2, ground.y);
    area.width = std::min(ground.x + ground.width - area.x, caster.number("width"));
    area.height = std::min(ground.y + ground.height - area.y, caster.number("height"));
    const float interval = caster.seconds("interval");
    caster.series(
        caster.count("count"), [interval](int i) { return i * interval; },
        [centre, area](const Caster& caster, int i) {
            if (i == 0) return dropAirBullet(caster, {centre.x, 0, centre.z});
            dropAirBullet(caster,
                          {area.x + float(qd::frandom()) * area.width, 0, area.y + float(qd::frandom()) * area.height});
        });
}

void drawBolt(const Caster& caster, qd::GeneralGameObject& from, qd::GeneralGameObject& to) {
    auto* bolt = Lightning::create(qd::newStep(caster.spell));
    caster.under.addChild(bolt);
    bolt->drawLightning(&from, &to);
}

void forkLightning(const Caster& caster) {
    int left = caster.count("damageCount");
    for (const auto& enemy : caster.enemiesAround(caster.spell.getCastRangeX())) {
        if (left-- == 0) return;
        drawBolt(caster, caster.self, *enemy);
    }
}

// --- On the ground and over the screen ---

void cutEarth(const Caster& caster) {
    auto* cut =
        EarthCutting::create(caster.whole("cuttingResId"), &caster.spell, qd::newStep(caster.spell), AREA_RECTANGLE);
    caster.under.addChild(cut);
    cut->setOrientation(caster.facing());
    cut->setGamePosition(caster.position());
    cut->playEnter();
}

void enchant(const Caster& caster, const qd::GamePosition& place) {
    auto* circle = EnchantmentObject::create(qd::newStep(caster.spell));
    circle->setGamePosition(place);
    caster.under.addChild(circle);
    circle->run();
}

void flashScreen(const Caster& caster) {
    auto* dark = ColorLayer::create({0, 0, 0, 255}, caster.under.getContentSize());
    caster.under.addChild(dark);
    dark->runAction(sequence(fadeTo(0.2f, 0), removeSelf()));

    Node& window = *caster.field.sceneNode();
    const BattleUILayer* hud = caster.field.getUILayer();
    playOnce(&window, caster.whole("screenResourceId"), caster.text("screenAnimation"),
             Vec2(window.getContentSize().width, window.getContentSize().height) * 0.5f,
             hud ? hud->getLocalZOrder() - 1 : 1);
}

void applyWithStep(qd::GameEffect* effect, qd::GameSpell& spell, qd::GeneralGameObject& on) {
    if (!effect) return;
    qd::giveAction(*effect, spell);
    if (!qd::apply(effect, on)) qd::takeAction(*effect);
}

// --- The guard ---

void startGuardCountdown(const Caster& caster) {
    caster.remember("duration", double(caster.seconds("duration")));
    caster.countDown();
}

// Each round of the loop starts anew, the guard only once.
void raiseGuard(const Caster& caster) {
    if (caster.recall("isGuarding").getBoolValue()) return;
    caster.remember("isGuarding", true);
    if (const auto* buff = caster.castBuff("effectInfoTmpId", caster.self)) caster.remember("effectId", buff->getId());
    caster.warnOnGround();
}

int holdGuard(const Caster& caster) {
    if (caster.countDown() > 0) return ANIMATION_AGAIN;
    caster.stopGroundWarning();
    return ANIMATION_NEXT;
}

void dropGuard(const Caster& caster) {
    caster.forget({"isGuarding", "duration"});
    caster.endEffect("effectId");
    caster.stopGroundWarning();
}

// --- The frenzy ---

void startFrenzy(const Caster& caster) {
    constexpr Caster::PlaceNames centre{"posX", "posY", "posZ"};
    caster.rememberPlace(centre, caster.position());
    caster.spell.actOn(nullptr);
    caster.forgetPlace(centre);
    caster.remember("duration", double(caster.seconds("duration")));
}

int loopForDuration(const Caster& caster) {
    if (caster.countDown() > 0) return ANIMATION_AGAIN;
    caster.forget({"duration"});
    return ANIMATION_NEXT;
}

void endFrenzy(const Caster& caster) {
    for (const char* name : {"effectIdOne", "effectIdTwo"})
        if (const auto effect = qd::named<qd::GameEffect>(caster.spell, name)) qd::finish(*effect);
    caster.forget({"effectIdOne", "effectIdTwo", "duration"});
}

// --- Stealth ---

namespace {

void plantThorn(const Caster& caster, bool isLast) {
    if (!caster.self.getVariable("isCast").getBoolValue()) return;  // it has been found
    auto* thorn = StealthSting::create(qd::newStep(caster.spell), caster.whole("earthSpikeSpineId"),
                                       caster.text("earthSpikeAniThornStart"), caster.text("earthSpikeAniThornAttack"),
                                       caster.text("earthSpikeAniDeath"));
    thorn->castFlag = isLast;
    caster.under.addChild(thorn);
    thorn->init(caster.seconds("ThornStartTime"), int(caster.number("thornAttackRange")),
                caster.whole("speedDownEffectTmplId"), caster.number("speedDownRatio"),
                int(caster.number("randDistance")));
    if (!thorn->beforePlay()) return thorn->destroy();
    thorn->playThornStart();
    if (!caster.has("warningResourceId")) return;
    SpellObject* warning = thorn->takeAlong(
        addLoopingPiece(caster, &caster.under, caster.whole("warningResourceId"), caster.text("warningAnimation"),
                        ConvertFromGameSpaceToWorldSpace(thorn->getGamePosition3D())));
    warning->setReach(caster.number("thornAttackRange"));
    warning->fillFor(caster.positive("warningTime"));
}

}  // namespace

void enterStealth(const Caster& caster) {
    const int thorns = caster.count("thornAttackCount");
    if (!caster.target() || thorns == 0) return;
    caster.view.setVisible(false);
    caster.view.setCollisionState(false);
    caster.self.setVariable("isCast", true);
    caster.series(thorns, caster.seconds("thornAttackInterval"),
                  [thorns](const Caster& caster, int i) { plantThorn(caster, i == thorns - 1); });
}

int waitInStealth(const Caster& caster) {
    return caster.self.getVariable("isCast").getBoolValue() ? ANIMATION_AGAIN : ANIMATION_NEXT;
}

void leaveStealth(const Caster& caster) {
    caster.view.setVisible(true);
    caster.view.setCollisionState(true);
    caster.self.setVariable("isCast", false);
}

// --- The backstab ---

qd::GeneralGameObject* backstabVictim(const Caster& caster) {
    const auto given = qd::named<qd::GeneralGameObject>(caster.self, "backstabTargetId");
    return given && given->isActive() ? given.get() : caster.defaultTarget();
}

bool stepBehindVictim(const Caster& caster) {
    const qd::GeneralGameObject* victim = backstabVictim(caster);
    if (!victim) return false;
    qd::GamePosition behind = victim->getGamePosition();
    behind.x -= victim->getOrientation() * victim->getBoxSize().x;
    const Rect room = freeGroundAt(caster.scene, victim->getGamePosition().x);
    behind.x = std::max(room.x, std::min(behind.x, room.x + room.width));
    behind.y = 0;  // who is struck may be in the air
    caster.self.setOrientation(victim->getOrientation());
    qd::moveTo(caster.self, behind);
    return true;
}

void backstab(const Caster& caster) {
    if (auto* victim = backstabVictim(caster)) caster.spell.actOn(victim);
}
