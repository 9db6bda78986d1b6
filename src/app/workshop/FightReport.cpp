#include "app/workshop/FightReport.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Utils/listening.h"
#include "base/text.h"
#include "core/clock.h"
#include "core/geometry.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/BattleAttack.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr const char* commonest = "Nipper";

// Of a fighter, as the player sees it.
struct Outline {
    float left, right, bottom, top;
    float area() const { return (right - left) * (top - bottom); }
};

Outline outlineOf(const qd::GeneralGameObject& fighter) {
    const qd::GamePosition &at = fighter.getGamePosition(), &size = fighter.getBoxSize();
    const float feet = at.y + at.z * qd::groundFactor;
    return {at.x - size.x / 2, at.x + size.x / 2, feet, feet + size.y};
}

float shared(const Outline& a, const Outline& b) {
    const float width = std::min(a.right, b.right) - std::max(a.left, b.left);
    const float height = std::min(a.top, b.top) - std::max(a.bottom, b.bottom);
    return width > 0 && height > 0 ? width * height / std::min(a.area(), b.area()) : 0;
}

// Null for scenery that can be hit.
const qd::GameMonster* creature(const qd::GeneralGameObject* object) {
    const auto* monster = dynamic_cast<const qd::GameMonster*>(object);
    return monster && monster->getTemplate()->race < qd::RACE_OBSTACLE ? monster : nullptr;
}

bool isBoss(const qd::GameMonster& monster) { return monster.getMonsterType() == qd::MONSTER_BOSS; }

double percent(double part, double whole) { return 100 * base::ratio(part, whole); }

}  // namespace

FightReport::FightReport() {
    listen(listeners, qd::ev::AttackDamageCommited, [this](qd::BattleAttack& attack) {
        const qd::GeneralGameObject *owner = attack.getOwner(), *target = attack.getTarget();
        if (qd::GameAvatar::isGameAvatar(target))
            return hearWound(float(base::ratio(attack.getDamage(), target->getNumber("hpMax"))));
        const qd::GameMonster* victim = creature(target);
        if (!victim) return;
        const auto* hero = dynamic_cast<const qd::GameAvatar*>(owner);
        const auto* partner = dynamic_cast<const qd::GamePartner*>(owner);
        const bool isShot = hero && attack.getDamagePropertyType() == qd::ATTACK_GUN;
        Hits& hits = dealt[isShot ? "gun" : hero ? "skills" : partner ? partner->getTemplate()->name : "others"];
        hits.damage += attack.getRealDamage(), ++hits.count;
        const std::string& name = victim->getTemplate()->name;
        Kind& kind = kinds[name];
        kind.health += target->getNumber("hpMax"), ++kind.hits;
        if (!isShot) return;
        kind.shots.damage += attack.getDamage(), ++kind.shots.count;
        if (attack.isCritical() || name != commonest) return;
        shots.push_back(attack.getDamage());
        if (const auto* gun = hero->getCurrentWeapon()) page = {gun->getMinDamage(), gun->getMaxDamage()};
    });
}

void FightReport::hearWound(float shareOfHealth) {
    blows += shareOfHealth > 0;
    worstBlow = std::max(worstBlow, shareOfHealth);
}

void FightReport::frame(float seconds) {
    const qd::GameInstance* battle = qd::GameWorld::getInstance()->getRunningInstance();
    const qd::GameAvatar* hero = battle ? battle->getAvatar() : nullptr;
    const qd::GameScene* scene = hero ? hero->getScene() : nullptr;
    if (!scene || battle->isOver()) return;
    std::vector<Outline> creatures;
    bool left = false, right = false;
    scene->forEachGameMonster([&](qd::GameMonster* monster) {
        if (!monster->isActive() || !creature(monster)) return;
        creatures.push_back(outlineOf(*monster));
        const float away = monster->getGamePosition().x - hero->getGamePosition().x;
        if (std::abs(away) < 900) (away < 0 ? left : right) = true;
        if (isBoss(*monster)) bossSeconds[monster->getTemplate()->name] += seconds;
    });
    if (creatures.empty()) return;
    ++frames;
    flanked += left && right;
    if (creatures.size() < 2) return;
    ++together;
    heaped += std::ranges::any_of(creatures, [&](const Outline& one) {
        return std::ranges::any_of(creatures,
                                   [&](const Outline& other) { return &one != &other && shared(one, other) > 0.5f; });
    });
}

void FightReport::add(const BattleWatch::Outcome& outcome) {
    runs.push_back(outcome);
    worstBlows += std::exchange(worstBlow, 0);
}

void FightReport::print(int stage, const std::string& player) const {
    const auto mean = [this](auto field) {
        double sum = 0;
        for (const BattleWatch::Outcome& run : runs) sum += run.*field;
        return base::ratio(sum, double(runs.size()));
    };
    using Outcome = BattleWatch::Outcome;
    std::printf("%d %-6s won %3.0f %% in %3.0f s, %.1f stars, wounds %3.0f %%, the worst %2.0f %% |", stage,
                player.c_str(), 100 * mean(&Outcome::won), mean(&Outcome::seconds), mean(&Outcome::stars),
                100 * mean(&Outcome::wounds), percent(worstBlows, double(runs.size())));
    double all = 0;
    for (const auto& [who, hits] : dealt) all += hits.damage;
    for (const auto& [who, hits] : dealt)
        std::printf(" %s %.0f %% (%.0f)", who.c_str(), percent(hits.damage, all), base::ratio(hits.damage, hits.count));
    std::printf(" | hit %.0f times; creatures heaped %.0f %%, on both sides %.0f %% of the time | shots for a",
                base::ratio(blows, double(runs.size())), percent(heaped, together), percent(flanked, frames));
    for (const auto& [name, kind] : kinds)
        if (kind.shots.count > 5)
            std::printf(" %s %.1f", name.c_str(), (kind.health / kind.hits) / (kind.shots.damage / kind.shots.count));
    if (!shots.empty()) {
        std::vector<float> sorted = shots;
        std::ranges::sort(sorted);
        std::printf(" | the page says %.0f-%.0f, a shot shows %.0f-%.0f", page.first, page.second,
                    sorted[sorted.size() / 20], sorted[sorted.size() * 19 / 20]);
    }
    for (const auto& [boss, seconds] : bossSeconds)
        std::printf(" | %s lasts %.0f s", boss.c_str(), base::ratio(seconds, double(runs.size())));
    std::printf("\n");
    std::fflush(stdout);
}
