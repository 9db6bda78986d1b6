#include "Classes/Object/Spell/spell_object_show.h"

#include "Classes/Object/Shot/Bomb.h"
#include "Classes/Object/Spell/Falling/FireRain.h"
#include "Classes/Object/Spell/Falling/Stone.h"
#include "Classes/Object/Spell/Flying/PoisonToad.h"
#include "Classes/Object/Spell/Ground/PurpleGourdProtected.h"

namespace {

using Show = qd::SpellObjectShow;

void showFireRain(const Show& show, qd::GameAction& step) {
    FireRain* drop = FireRain::create(show.resId, &step);
    if (show.warningResId) {
        SpellObject* warning = addLoopingPiece({}, groundLayer(), show.warningResId, show.warning,
                                               ConvertFromGameSpaceToWorldSpace(show.at));
        warning->setScale(show.warningScale);
        warning->setReach(show.radius);
        drop->setWarningNode(warning);
    }
    drop->setFlyAnimation(show.loop);
    drop->setExplodeAnimation(show.end);
    drop->setRadius(show.radius);
    drop->setPositionInfo(show.at, show.height, show.angle, show.speed);
    fighterLayer()->addChild(drop);
    drop->run();
}

void showFloatBomb(const Show& show, qd::GameAction& step) {
    FloatAttackBomb* bomb = FloatAttackBomb::create(show.resId, &step);
    bomb->setGamePosition(show.at);
    bomb->setRadius(show.radius);
    groundLayer()->addChild(bomb);
    bomb->startOrEnd(show.enter);
}

void showToadExplosion(const Show& show, qd::GameAction& step) {
    PoisionToadExplode* burst = PoisionToadExplode::create(&step, show.resId);
    burst->setExplodeInfo(show.end, show.radius);
    burst->setGamePosition(show.at);
    fighterLayer()->addChild(burst);
    burst->explosion();
}

void showRandomStone(const Show& show, qd::GameAction& step) {
    qd::GameSpell* spell = step.getSpell();
    const int index = spell->getVariable("stonesThrown").getIntValue() + 1;
    spell->setVariable("stonesThrown", index);
    RandomStone* stone = RandomStone::create(index, show.resId, fighterLayer(), spell, &step);
    if (!show.loop.empty()) stone->flyAnimation = show.loop;
    stone->setGamePosition(show.at);
    stone->setScale(show.scale);
    stone->fly();
}

void showGourd(const Show& show) {
    PurpleGourdProtected* gourd = PurpleGourdProtected::create(show.resId, show.seconds, show.targetId);
    gourd->initAnimation(show.enter, show.loop);
    gourd->setGamePosition(show.at);
    gourd->setScale(show.scale);
    fighterLayer()->addChild(gourd);
}

}  // namespace

void throwSpellObject(const Show& show) {
    if (!BattleField::running) return;
    if (show.what == Show::gourd) return showGourd(show);
    const auto step = qd::findObject<qd::GameAction>(show.actionId);
    if (!step || !step->getSpell()) return;
    if (show.what == Show::fireRain) showFireRain(show, *step);
    if (show.what == Show::floatBomb) showFloatBomb(show, *step);
    if (show.what == Show::toadExplosion) showToadExplosion(show, *step);
    if (show.what == Show::randomStone) showRandomStone(show, *step);
}
