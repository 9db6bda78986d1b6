#include "app/workshop/PracticeRival.h"

#include "Classes/Utils/listening.h"
#include "account/GameAccount.h"
#include "account/GameSurvivalChallenge.h"
#include "account/survival/events.h"
#include "proto/survival_messages.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"

namespace {

constexpr float seconds = 95;  // until most rivals have fallen
constexpr float eliteTimes[] = {40, 80};
constexpr uint32_t callTheTide = 2;

bool isLampOut(const qd::GameInstance& battle) {
    const auto lamp = uint32_t(battle.getLogicParam("baseMonsterTmplId", 0));
    bool isOut = false;
    battle.getCurrentScene()->forEachGameMonster(
        [&](qd::GameMonster* monster) { isOut |= monster->getTmplId() == lamp && monster->getHp() <= 0; });
    return isOut;
}

void end(bool isWin) {
    qd::SurvivalEndData result;
    result.isWin = isWin;
    raise(qd::ev::survivalGameInstanceEndEvent, isWin);
    raise(qd::ev::survivalEndEvent, result);
}

}  // namespace

void PracticeRival::frame() {
    const qd::GameInstance* battle = qd::GameWorld::getInstance()->getRunningInstance();
    if (!battle || battle->isOver() || !battle->getCurrentScene() || battle->getInstanceLogicType() != qd::RUN_MATCH)
        return;
    const float passed = float(battle->getPassTime()) / 1000;
    if (battle->getAvatar()->getHp() <= 0 || isLampOut(*battle)) return end(false);
    if (passed >= seconds) return end(true);
    if (elites == int(std::size(eliteTimes)) || passed < eliteTimes[elites]) return;
    ++elites;
    qd::MessageSurvivalSynchronous news;
    news.skillTplId = callTheTide;
    news.avatarAllHp = news.baseAllHp = seconds;
    news.avatarRemaingHp = news.baseRemaingHp = seconds - passed;
    raise(qd::ev::survivalSynchronousEvent, news);
}
