#include "app/workshop/FightReport.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Utils/cover.h"
#include "Classes/Utils/listening.h"
#include "base/text.h"
#include "core/clock.h"
#include "core/geometry.h"
#include "hud/BattleUILayer.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameSpell.h"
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

bool isBoss(const qd::GeneralGameObject* fighter) { return fighter && fighter->getMonsterType() == qd::MONSTER_BOSS; }

// In the window, of all that is drawn of a control.
engine::Rect drawn(const engine::Node& node) {
    if (!node.isVisible() || node.getOpacity() == 0) return {};
    const engine::Size size = node.getContentSize();
    engine::Rect all;
    if (dynamic_cast<const engine::Sprite*>(&node)) all = sight::inWorld(node, {0, 0, size.width, size.height});
    for (const auto& child : node.getChildren()) {
        const engine::Rect part = drawn(*child);
        if (part.width <= 0) continue;
        const float left = all.width > 0 ? std::min(all.x, part.x) : part.x;
        const float bottom = all.width > 0 ? std::min(all.y, part.y) : part.y;
        all = {left, bottom, std::max(all.x + all.width, part.x + part.width) - left,
               std::max(all.y + all.height, part.y + part.height) - bottom};
    }
    return all;
}

double percent(double part, double whole) { return 100 * base::ratio(part, whole); }

}  // namespace

FightReport::FightReport() {
    listen(listeners, qd::ev::AttackDamageCommited, [this](qd::BattleAttack& attack) {
        const qd::GeneralGameObject *owner = attack.getOwner(), *target = attack.getTarget();
        if (qd::GameAvatar::isGameAvatar(target)) return hearWound(attack);
        const qd::GameMonster* victim = creature(target);
        if (!victim) return;
        const auto* hero = dynamic_cast<const qd::GameAvatar*>(owner);
        const auto* partner = dynamic_cast<const qd::GamePartner*>(owner);
        const bool isShot = hero && attack.getDamagePropertyType() == qd::ATTACK_GUN;
        Hits& hits = dealt[isShot ? "gun" : hero ? "skills" : partner ? partner->getTemplate()->name : "others"];
        hits.damage += attack.getRealDamage(), ++hits.count;
        const std::string& name = victim->getTemplate()->name;
        if (isBoss(victim)) bosses[name].lost += base::ratio(attack.getRealDamage(), target->getNumber("hpMax"));
        Kind& kind = kinds[name];
        kind.health += target->getNumber("hpMax"), ++kind.hits;
        if (!isShot) return;
        kind.shots.damage += attack.getDamage(), ++kind.shots.count;
        if (attack.isCritical() || hero->comboDamage > 0 || name != commonest) return;
        shots.push_back(attack.getDamage());
        if (const auto* gun = hero->getCurrentWeapon()) page = {gun->getMinDamage(), gun->getMaxDamage()};
    });
    listen(listeners, qd::ev::CastingSpell, [this](qd::Casting& casting) {
        const auto spell = qd::findObject<qd::GameSpell>(casting.spellId);
        if (spell && isBoss(spell->getOwner())) ++casts.back()[spell->getTemplate()->name];
    });
}

void FightReport::hearWound(qd::BattleAttack& attack) {
    const float share = float(base::ratio(attack.getDamage(), attack.getTarget()->getNumber("hpMax")));
    blows += share > 0;
    worstBlow = std::max(worstBlow, share);
    const auto* cast = dynamic_cast<qd::SpellAttack*>(&attack);
    if (!isBoss(attack.getOwner()) || share <= 0) return;
    Move& move = bossMoves[cast && cast->getSpell() ? cast->getSpell()->getTemplate()->name : "an effect"];
    move.worst = std::max(move.worst, share), ++move.blows;
}

void FightReport::frame(float seconds) {
    const qd::GameInstance* battle = qd::GameWorld::getInstance()->getRunningInstance();
    const qd::GameAvatar* hero = battle ? battle->getAvatar() : nullptr;
    const qd::GameScene* scene = hero ? hero->getScene() : nullptr;
    if (!scene || battle->isOver()) return;
    watchControls(*scene, seconds);
    std::vector<Outline> creatures;
    bool left = false, right = false;
    scene->forEachGameMonster([&](qd::GameMonster* monster) {
        if (!monster->isActive() || !creature(monster)) return;
        creatures.push_back(outlineOf(*monster));
        const float away = monster->getGamePosition().x - hero->getGamePosition().x;
        if (std::abs(away) < 900) (away < 0 ? left : right) = true;
        if (isBoss(monster)) bosses[monster->getTemplate()->name].seconds += seconds;
    });
    alone = left || right ? 0 : alone + seconds;
    longestAlone = std::max(longestAlone, alone);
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

// A fighter stands under a control that hides a tenth of either.
void FightReport::watchControls(const qd::GameScene& scene, float seconds) {
    BattleField* field = BattleField::running;
    const engine::Node* ground = field ? field->landscape().logicLayer() : nullptr;
    if (!ground || !field->getUILayer()) return;
    const auto inWindow = [&](const Outline& one) {
        const engine::Rect at =
            sight::inWorld(*ground, {one.left, one.bottom, one.right - one.left, one.top - one.bottom});
        return Outline{at.x, at.x + at.width, at.y, at.y + at.height};
    };
    for (const char* name : {"joyStick", "fireAndSwitch", "skill1", "skill2", "skill3", "skill4", "tempSkill", "bullet",
                             "partner1", "partner2"}) {
        const engine::Node* control = field->getUILayer()->getChildByName(name);
        const engine::Rect at = control ? drawn(*control) : engine::Rect{};
        if (at.width <= 0) continue;
        const Outline hidden{at.x, at.x + at.width, at.y, at.y + at.height};
        scene.forEachBattleObject([&](qd::GeneralGameObject* fighter) {
            const auto* monster = dynamic_cast<const qd::GameMonster*>(fighter);
            if (!fighter->isActive() || (monster && !creature(monster))) return;
            if (qd::GameAvatar::isGameAvatar(fighter) && !field->views().avatarView()->isShown()) return;  // at the gun
            float& time = covered[{fighter->getId(), name}];
            time = shared(inWindow(outlineOf(*fighter)), hidden) > 0.1f ? time + seconds : 0;
            if (time <= longestCovered.first) return;
            const auto* partner = dynamic_cast<const qd::GamePartner*>(fighter);
            const std::string who = monster   ? monster->getTemplate()->name
                                    : partner ? partner->getTemplate()->name
                                              : "hero";
            longestCovered = {time, who + " under " + name};
        });
    }
}

void FightReport::add(const BattleWatch::Outcome& outcome) {
    runs.push_back(outcome);
    worstBlows += std::exchange(worstBlow, 0);
    alone = 0;
    casts.emplace_back();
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
    std::printf(
        " | hit %.0f times; creatures heaped %.0f %%, on both sides %.0f %% of the time, "
        "none for up to %.0f s | shots for a",
        base::ratio(blows, double(runs.size())), percent(heaped, together), percent(flanked, frames), longestAlone);
    for (const auto& [name, kind] : kinds)
        if (kind.shots.count > 5)
            std::printf(" %s %.1f", name.c_str(), (kind.health / kind.hits) / (kind.shots.damage / kind.shots.count));
    if (!shots.empty()) {
        std::vector<float> sorted = shots;
        std::ranges::sort(sorted);
        std::printf(" | the page says %.0f-%.0f, a shot shows %.0f-%.0f", page.first, page.second,
                    sorted[sorted.size() / 20], sorted[sorted.size() * 19 / 20]);
    }
    std::printf(" | longest under a control %.1f s %s", longestCovered.first, longestCovered.second.c_str());
    if (const double points = mean(&Outcome::points); points > 0) std::printf(" | %.0f points", points);
    for (const auto& [name, boss] : bosses)
        std::printf(" | %s lasts %.0f s, loses %.0f %%", name.c_str(), base::ratio(boss.seconds, double(runs.size())),
                    percent(boss.lost, double(runs.size())));
    for (const auto& [name, move] : bossMoves)
        std::printf("%s %s %.1f %% (%.1f times)", &move == &bossMoves.begin()->second ? " | its worst:" : ",",
                    name.c_str(), 100 * move.worst, base::ratio(move.blows, double(runs.size())));
    printMoves();
    std::map<std::string, int> wishes;
    for (const Outcome& run : runs)
        for (const std::string& wish : run.wishes) ++wishes[wish];
    for (const auto& [wish, count] : wishes)
        std::printf("%s %s %.0f %%", &wish == &wishes.begin()->first ? " | stars:" : ",", wish.c_str(),
                    percent(count, double(runs.size())));
    std::printf("\n");
    std::fflush(stdout);
}

// How often each came in all, and in the run that had the fewest.
void FightReport::printMoves() const {
    std::map<std::string, int> all;
    for (const auto& run : casts)
        for (const auto& [move, count] : run) all[move] += count;
    const char* before = " | came:";
    for (const auto& [move, count] : all) {
        int fewest = count;
        for (size_t run = 0; run < runs.size(); ++run)
            fewest = std::min(fewest, casts[run].contains(move) ? casts[run].at(move) : 0);
        std::printf("%s %s %d (%d)", std::exchange(before, ","), move.c_str(), count, fewest);
    }
}
