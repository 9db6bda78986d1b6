#include "app/workshop/BattleWatch.h"

#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Utils/listening.h"
#include "account/events.h"
#include "account/survival/events.h"
#include "app/workshop/Tour.h"
#include "base/text.h"
#include "rules/automatic/auto_fight.h"
#include "rules/modes/battle_course.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/BattleAttack.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"

BattleWatch::BattleWatch() {
    listen(listeners, ev::InstanceOnEnter, [this] { result = {}; });
    listen(listeners, ev::enteringEnd, [this] { letGo(); });
    listen(listeners, qd::ev::AttackDamageCommited, [this](qd::BattleAttack& attack) {
        ++result.hits;
        const qd::GeneralGameObject* target = attack.getTarget();
        if (qd::GameAvatar::isGameAvatar(target))
            result.wounds += float(base::ratio(attack.getDamage(), target->getNumber("hpMax")));
    });
    listen(listeners, qd::ev::RacingPoint, [this](int& points) { result.points = points; });
    listen(listeners, qd::ev::InstanceFinished, [this](qd::GameInstance& instance) {
        result.won = instance.getState() == qd::INSTANCE_WON;
        result.seconds = instance.getPassTime() / 1000.f;
        result.health = instance.getAvatar()->getHpPercent();
        result.decided = !result.won;
        if (!result.won) return;
        qd::GameWorld::getInstance()->callLater(0, [this] {  // some points are only counted now
            const qd::GameInstance& instance = *qd::GameWorld::getInstance()->getRunningInstance();
            result.stars = qd::starsOfWin(instance);
            instance.forEachGameInstanceStarEvaluation([this](const qd::GameInstanceStarEvaluation* star) {
                if (star->isFinished()) result.wishes.push_back(star->getStarEvaluationTemplate()->evaluatName);
            });
            result.decided = true;
        });
    });
    listen(listeners, ev::TimePause, [this] { result.shown |= result.decided; });
    constexpr int afterHud = 2;  // whose card tells the reason
    listeners.add(ev::FailStrEvent, [this](base::Event&) { result.shown = Tour::find("FailuretipsUI"); }, afterHud);
    listen(listeners, ev::EventBattleLost, [this] { result.shown = true; });
    listen(listeners, qd::ev::survivalEndEvent, [this] { result.shown = true; });
}

void BattleWatch::letGo() {
    const qd::GameInstance& battle = *qd::GameWorld::getInstance()->getRunningInstance();
    qd::GameAvatar& hero = *battle.getAvatar();
    const bool runsByItself = battle.getInstanceLogicType() == qd::RUN_RACE;  // and would stop to fight
    if (!automatic || hero.isAutoFight() || runsByItself) return;
    if (!hero.blackBoard) qd::giveAutomaticFighting(hero);
    hero.setAutoFight(true);
}

std::string BattleWatch::describeField() {
    const qd::GameInstance* instance = qd::GameWorld::getInstance()->getRunningInstance();
    if (!instance || !instance->getCurrentScene()) return "the run is gone";
    const auto place = [](const qd::GeneralGameObject& fighter) {
        const qd::GamePosition& at = fighter.getGamePosition();
        return " at " + std::to_string(int(at.x)) + "," + std::to_string(int(at.y)) + "," + std::to_string(int(at.z));
    };
    const qd::GameAvatar& hero = *instance->getAvatar();
    std::string text = "pause level " + std::to_string(instance->getPauseLevel()) + "; hero" + place(hero) +
                       " in state " + std::to_string(hero.getAvatarState());
    for (const auto& monster : instance->getCurrentScene()->getGameMonsterList())
        text += "; " + monster->getTemplate()->name + place(*monster) + " in state " +
                std::to_string(monster->getMonsterState());
    return text;
}
