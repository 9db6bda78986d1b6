#include "Report.h"

#include <cstdio>

#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/GameWeapon.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameBullet.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {

using std::to_string;

double now() {
    const GameInstance* instance = GameWorld::getInstance()->getRunningInstance();
    return instance ? instance->getPassTime() / 1000.0 : 0;
}

std::string nameOf(const GameMonster& monster) {
    const std::string& name = monster.getTemplate()->name;
    return name.empty() ? "monster " + to_string(monster.getTmplId()) : name;
}

// "3 Nipper, 1 Stoker"
std::string listed(const std::map<std::string, int>& counts) {
    std::string text;
    for (const auto& [name, count] : counts) text += (text.empty() ? "" : ", ") + to_string(count) + " " + name;
    return text;
}

std::string sourceOf(const BattleAttack& attack) {
    const auto* shot = dynamic_cast<const BulletAttack*>(&attack);
    if (const GameWeapon* weapon = shot ? shot->getBullet()->getWeapon() : nullptr)
        return "weapon " + to_string(weapon->getTmplId()) + " " + weapon->getTemplate()->name;
    if (const auto* partner = dynamic_cast<GamePartner*>(attack.getOwner()))
        return "partner " + to_string(partner->getTmplId()) + " " + partner->getTemplate()->name;
    return dynamic_cast<GameAvatar*>(attack.getOwner()) ? "spells" : "others";
}

std::string describe(const GeneralGameObject& fighter) {
    const GamePosition at = fighter.getGamePosition();
    const auto* monster = dynamic_cast<const GameMonster*>(&fighter);
    std::string text = fighter.getStringId();
    if (monster) text += " (" + nameOf(*monster) + ", state " + to_string(monster->getMonsterState()) + ")";
    text += " at x " + to_string(int(at.x)) + ", depth " + to_string(int(at.z));
    return text + ", hp " + to_string(int(fighter.getHp())) + (fighter.isCanAttacked() ? "" : ", can't be hit");
}

}  // namespace

Report::Report() {
    constexpr int beforeTheRules = -1;
    const auto on = [this]<class Payload>(Ev<Payload> event, auto handler) {
        listeners.on<Payload>(
            event.name,
            [handler](Payload* data) {
                if (data) handler(*data);
            },
            beforeTheRules);
    };
    on(ev::MonsterCreated, [this](MonsterMade& made) { noteMonster(made); });
    on(ev::MonsterDie, [this](GameMonster& monster) { ++kills[nameOf(monster)]; });
    on(ev::MakeBullet, [this](Shot&) { ++shots; });
    on(ev::AttackDamageCommited, [this](BattleAttack& attack) { count(attack); });
    on(ev::SectionFinished, [this](SectionRef& it) { note("section " + to_string(it.sectionId) + " is clear"); });
    on(ev::PartnerDeath, [this](GamePartner& partner) { note(partner.getTemplate()->name + " is out of the fight"); });
    on(ev::ResultFail, [this](GameInstanceFail& fail) { failure = fail.failDesc; });
    on(ev::MonsterEnterState, [this](GameMonster& monster) {
        if (monster.getMonsterState() == MONSTERSTATE_SWITCHPHASE) note(nameOf(monster) + " begins its next phase");
    });
}

void Report::note(std::string what) { moments.push_back({now(), std::move(what)}); }

// Those who come in the same frame are one wave.
void Report::noteMonster(const MonsterMade& made) {
    const auto monster = findObject<GameMonster>(made.monsterId);
    if (!monster) return;
    ++monsters;
    if (moments.empty() || moments.back().wave.empty() || moments.back().seconds != now()) note("wave: ");
    ++moments.back().wave[nameOf(*monster)];
}

void Report::count(const BattleAttack& attack) {
    hits += attack.getRealDamage() > 0;
    if (dynamic_cast<GameAvatar*>(attack.getTarget())) taken += attack.getRealDamage();
    if (dynamic_cast<GameMonster*>(attack.getTarget())) damage[sourceOf(attack)] += attack.getRealDamage();
}

void Report::close(const GameInstance& instance, bool isOver) {
    over = isOver;
    won = instance.getState() == INSTANCE_WON;
    seconds = instance.getPassTime() / 1000.0;
    stars = instance.getStarEvaluationFinishCount();
    health = instance.getAvatar()->getHpPercent();
    if (!won && failure.empty()) failure = "out of time";
    if (over || !instance.getCurrentScene()) return;
    for (const auto& fighter : instance.getCurrentScene()->getBattleObjectList())
        fighters.push_back(describe(*fighter));
}

void Report::printFighters() const {
    for (const std::string& fighter : fighters) std::printf("  %s\n", fighter.c_str());
}

void Report::print() const {
    for (const Moment& moment : moments)
        std::printf("%7.1f s  %s%s\n", moment.seconds, moment.what.c_str(), listed(moment.wave).c_str());
    int killed = 0;
    for (const auto& [name, count] : kills) killed += count;
    std::printf("\nkills: %d of %d%s%s\n", killed, monsters, killed ? ": " : "", listed(kills).c_str());
    std::printf("damage, with %d shots:\n", shots);
    for (const auto& [source, amount] : damage) std::printf("%9.0f  %s\n", amount, source.c_str());
    std::printf("damage taken: %.0f, %.0f %% of the health is left\n\n", taken, 100 * health);
    if (!over) {
        std::printf("stuck after %.1f s\n", seconds);
        printFighters();
    } else if (won) {
        std::printf("won after %.1f s, stars: %d\n", seconds, stars);
    } else {
        std::printf("lost after %.1f s: %s\n", seconds, failure.c_str());
    }
}

}  // namespace qd
