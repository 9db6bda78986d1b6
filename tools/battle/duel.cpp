#include "duel.h"

#include <cstdio>
#include <cstdlib>

#include "Classes/Template/StageTemplate.h"
#include "headless_director/HeadlessWorld.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/BattleActionManager.h"
#include "world/combat/BattleAttack.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {

// The 3 of "monster:3".
uint32_t recordOf(const std::string& who) { return std::atoi(who.substr(who.find(':') + 1).c_str()); }

GeneralGameObject* enter(GameInstance& instance, const std::string& who, int level) {
    if (who.starts_with("avatar:")) return instance.getAvatar();
    GameScene& scene = *instance.getCurrentScene();
    if (GamePartner* partner = who.starts_with("partner:") ? scene.findGamePartner(recordOf(who)) : nullptr) {
        partner->calcEffectAttributes();
        partner->initHp();
        partner->stand();
        return partner;
    }
    if (!who.starts_with("monster:")) return nullptr;
    const Id id = GameWorld::getInstance()->newId(ObjectKind::Monster);
    GameMonster* monster = scene.createGameMonster(id, {}, {}, {recordOf(who), level, level});
    if (monster) monster->stand();
    return monster;
}

void strike(GeneralGameObject* owner, GeneralGameObject* target) {
    auto* queue = BattleActionManager::getInstance();
    if (auto* avatar = dynamic_cast<GameAvatar*>(owner); avatar && avatar->getCurrentWeapon())
        return queue->addAction(new GunAttack(avatar, target, avatar->getCurrentWeapon()));
    const auto spells = owner->getGameSpellList();
    BattleAttack* blow = spells.empty() ? new BattleAttack(owner, target) : new SpellAttack(spells.front(), target);
    queue->addAction(blow);
}

}  // namespace

int duel(HeadlessWorld& headless, const std::string& first, const std::string& second, const Lineup& lineup) {
    Lineup fighters = lineup;
    for (const std::string& who : {first, second}) {
        if (who.starts_with("avatar:")) fighters.avatar = recordOf(who);
        if (who.starts_with("partner:")) fighters.partners.push_back(recordOf(who));
    }
    const auto& stages = *TemplateManager<StageTemplate>::getInstance();
    if (stages.size() == 0 || !headless.recruit(fighters) || !headless.start(stages.begin()->first)) return 1;
    GameInstance& instance = *headless.director->getInstance();
    GeneralGameObject* sides[] = {enter(instance, first, lineup.level), enter(instance, second, lineup.level)};
    if (!sides[0] || !sides[1] || sides[0] == sides[1]) {
        std::fprintf(stderr, "\"%s\" can't fight this duel\n", (sides[0] ? second : first).c_str());
        return 1;
    }
    std::printf("%s (%.0f hp) against %s (%.0f hp), both at level %d, blow for blow\n\n", first.c_str(),
                sides[0]->getHp(), second.c_str(), sides[1]->getHp(), lineup.level);
    base::Listeners listeners;
    int hits = 0;
    listeners.on<BattleAttack>(ev::AttackDamageCommited.name, [&](BattleAttack* attack) {
        const bool byFirst = attack->getOwner() == sides[0];
        std::printf("%3d  %-12s hits %-12s %7.0f, %7.0f left%s%s%s\n", ++hits, (byFirst ? first : second).c_str(),
                    (byFirst ? second : first).c_str(), attack->getRealDamage(), attack->getTarget()->getHp(),
                    attack->isCritical() ? " critical" : "", attack->isBlocked() ? " blocked" : "",
                    attack->isDodge() ? " dodged" : "");
    });
    constexpr int mostBlows = 1000;
    for (int blow = 0; blow < mostBlows; ++blow) {
        GeneralGameObject *owner = sides[blow % 2], *target = sides[1 - blow % 2];
        strike(owner, target);
        if (target->getHp() > 0) continue;
        std::printf("%s wins after %d hits\n", (blow % 2 ? second : first).c_str(), hits);
        return 0;
    }
    std::printf("nobody wins\n");
    return 0;
}

}  // namespace qd
