// The tower: each day from its first floor, with the health that the floor before has left.
#include "modes/tower.h"

#include <cmath>

#include "Classes/Template/AdventureTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "account/names.h"
#include "frame/dice.h"
#include "mail/mail.h"
#include "modes/prizes.h"
#include "proto/mode_messages.h"
#include "rankings/rankings.h"

namespace server {

using namespace qd;

namespace {

constexpr int wholeHp = 10000;
constexpr int mostRevives = 100;

struct Climb {
    static constexpr const char* kind = "climb";
    int64_t day = 0;
    int stageTmplId = 0;
    int curLevel = 0;  // -1: all floors are done
    int isCross = 0;
    int curScore = 0;
    int maxScore = 0;
    int resetCount = 0;
    std::map<std::string, int> hp;  // by hero, in ten-thousandths
    int boxesEverOpened = 0;
    std::string climber;  // of the running battle
    int64_t begun = 0;
    STORED(Climb, day, stageTmplId, curLevel, isCross, curScore, maxScore, resetCount, hp, boxesEverOpened, climber,
           begun)
};

const ClimbTowerTemplate& towerRules() { return existing(getTemplate<ClimbTowerTemplate>(1)); }

// The hardest list of floors that the level allows, or else the first.
int floorsFor(int level) {
    int chosen = 0;
    for (const auto& [id, floors] : *TemplateManager<ClimbStageTemplate>::getInstance())
        if (chosen == 0 || floors->level <= level) chosen = int(id);
    return chosen;
}

const std::vector<ClimbStage>& floorsOf(const Climb& climb) {
    return existing(getTemplate<ClimbStageTemplate>(climb.stageTmplId)).stageList;
}

const ClimbStage& currentFloor(const Climb& climb) {
    require(climb.curLevel >= 0 && climb.curLevel < std::ssize(floorsOf(climb)), Refused::notNow);
    return floorsOf(climb)[climb.curLevel];
}

// Of the floor that was won last.
Reward openChest(Climb& climb) {
    const ClimbStage& floor = currentFloor(climb);
    const int number = climb.curLevel + 1;
    Reward chest;
    addPrize(chest, floor.rewardId);
    if (number > climb.boxesEverOpened) addPrize(chest, floor.firstRewardId);
    if (number >= towerRules().bigRewardLine && randomBetween(1, 100) <= towerRules().bigRewardRate)
        addPrize(chest, towerRules().bigRewardId);
    climb.boxesEverOpened = std::max(climb.boxesEverOpened, number);
    return chest;
}

// A chest that was left on the stairs comes by letter.
void beginAnew(Player& player, Climb& climb, int resets) {
    if (climb.isCross)
        sendMail(player, {.from = getUIString("UI_TOWER_SHOP"),
                          .title = getUIString("UI_TOWER"),
                          .text = getUIString("UI_TOWER_CHEST_LEFT"),
                          .gift = openChest(climb)});
    climb = {.day = today(),
             .stageTmplId = floorsFor(player.account.level),
             .maxScore = climb.maxScore,
             .resetCount = resets,
             .boxesEverOpened = climb.boxesEverOpened};
}

Climb& todaysClimb(Player& player) {
    player.requireOpen(FunctionName::climbTower);
    Climb& climb = player.state<Climb>();
    if (isPast(climb.day)) beginAnew(player, climb, 0);
    return climb;
}

Json told(const Climb& climb) {
    return {{"stageTmplId", climb.stageTmplId},
            {"curLevel", climb.curLevel},
            {"isCross", climb.isCross},
            {"curScore", climb.curScore},
            {"maxScore", climb.maxScore},
            {"resetCount", climb.resetCount},
            {"hp", climb.hp}};
}

// Points for the floor and for each second that is left; each partner's fall takes a share of them.
Json scoreFloor(Climb& climb, int revives, int secondsFought) {
    const ClimbTowerTemplate& rules = towerRules();
    const int seconds = std::min(secondsFought, rules.battleTime);
    const int forFloor = rules.scoreBase * (climb.curLevel + 1);
    const int forTime = (rules.battleTime - seconds) * rules.scoreConst / 10;
    const int all = int(std::lround((forFloor + forTime) * std::pow(rules.scoreRevivePartner, revives)));
    climb.curScore += all;
    climb.maxScore = std::max(climb.maxScore, climb.curScore);
    return {{"layerScore", forFloor},
            {"time", seconds},
            {"timeScore", forTime},
            {"reviveCount", revives},
            {"reviveScore", all - forFloor - forTime},
            {"buffScore", 0},
            {"allScore", all}};
}

// The operations.

Json getClimbInfo(Turn& turn, Ask) {
    return {{"climbTower", told(todaysClimb(turn.me))}, {"rank", towerRankOf(turn.me)}};
}

Json startClimb(Turn& turn, Ask ask) {
    Climb& climb = todaysClimb(turn.me);
    const ClimbStage& floor = currentFloor(climb);
    const Hero& hero = turn.me.hero(ask.id("avatarId"));
    const int* hp = seek(climb.hp, hero.gId);
    require(!climb.isCross && (!hp || *hp > 0), Refused::notNow);
    climb.climber = hero.gId;
    climb.begun = now();
    return {{"stageId", floor.stageId},
            {"stageLevel", floor.stageLevel},
            {"monsterDictLevel", floor.monsterDictLevel},
            {"power", hero.power}};
}

// A floor that was begun before the day's end still counts for that day.
Json endClimb(Turn& turn, Ask ask) {
    Climb& climb = turn.me.state<Climb>();
    const std::string hero = std::exchange(climb.climber, "");
    require(!hero.empty() && hero == ask.id("avatarId"), Refused::stageClosed);
    const bool isWin = ask.flag("isWin");
    const int hp = ask.number("hp", 0, wholeHp);
    const int revives = ask.number("reviveCount", 0, mostRevives);
    climb.hp[hero] = isWin ? std::max(hp, 1) : 0;
    if (!isWin) return {{"isWin", false}, {"climbTower", told(climb)}};

    const int floor = climb.curLevel + 1;
    climb.isCross = 1;
    const Json score = scoreFloor(climb, revives, secondsFought(ask, climb.begun));
    turn.did(Deed::towerScored, climb.curScore);
    turn.did(Deed::towerFloorWon);
    turn.did(Deed::towerFloorReached, floor);
    const Reward wages{.money = {{FinanceName::gold, 100 * floor}, {FinanceName::librarymoney, 5 * floor}}};
    return {{"isWin", true},
            {"climbTower", told(climb)},
            {"rank", towerRankOf(turn.me)},
            {"scoreProcess", score},
            {"reward", givePrize(turn.me, wages)}};
}

Json climbReceiveReward(Turn& turn, Ask) {
    Climb& climb = todaysClimb(turn.me);
    require(std::exchange(climb.isCross, 0), Refused::notNow);
    const Reward chest = openChest(climb);
    if (++climb.curLevel == std::ssize(floorsOf(climb))) climb.curLevel = -1;
    return {{"reward", givePrize(turn.me, chest)}, {"climbTower", told(climb)}};
}

// The day's own fresh start is the first of those that the VIP level allows.
Json resetClimb(Turn& turn, Ask) {
    Climb& climb = todaysClimb(turn.me);
    const int allowed = existing(getTemplate<VipTemplate>(turn.me.account.vipLevel)).resetClimbTowerCount;
    require(climb.resetCount < allowed - 1, Refused::enoughForToday);
    require(climb.curLevel != 0 || climb.isCross || !climb.hp.empty(), Refused::hasItAlready);
    beginAnew(turn.me, climb, climb.resetCount + 1);
    return {{"climbTower", told(climb)}};
}

}  // namespace

void sendLeftChest(Player& player) {
    Climb& climb = player.state<Climb>();
    if (climb.isCross && isPast(climb.day)) beginAnew(player, climb, 0);
}

Feature towerFeature() {
    return {.name = "tower",
            .operations = {tell<MessageGetClimbInfo>(getClimbInfo), doOnce<MessageStartClimb>(startClimb),
                           answer<MessageEndClimb>(endClimb), answer<MessageClimbReceiveReward>(climbReceiveReward),
                           answer<MessageResetClimb>(resetClimb)}};
}

}  // namespace server
