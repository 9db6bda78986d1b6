#include "duel.h"

#include <cstdio>
#include <cstdlib>

#include "Classes/Template/StageTemplate.h"
#include "headless_director/PracticeGround.h"
#include "world/BattleActionManager.h"
#include "world/BattleAttack.h"
#include "world/GameAvatar.h"
#include "world/GameInstance.h"
#include "world/GameMonster.h"
#include "world/GamePartner.h"
#include "world/GameScene.h"
#include "world/GameWorld.h"
#include "world/events.h"

namespace qd {

namespace {

GeneralGameObject* enter(GameInstance& instance, const std::string& who, const Lineup& lineup, float x) {
    const uint32_t tmplId = std::atoi(who.substr(who.find(':') + 1).c_str());
    GeneralGameObject* fighter = nullptr;
    if (who.starts_with("avatar:")) fighter = instance.getAvatar();
    if (who.starts_with("partner:"))
        fighter = instance.getCurrentScene()
                      ->getGamePartnerList([&](GamePartner* p) { return p->getTmplId() == tmplId; })
                      .front();
    if (who.starts_with("monster:")) {
        MonsterSequence row;
        row.monsterTmplId = tmplId;
        fighter = instance.getCurrentScene()->createGameMonster(GameWorld::getInstance()->newId(ObjectKind::Monster),
                                                                row, {x, 0}, {tmplId, lineup.level, lineup.level});
        if (fighter) fighter->stand();
    }
    if (fighter) fighter->setCollisionState(true);
    return fighter;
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

int duel(PracticeGround& ground, const std::string& first, const std::string& second, const Lineup& lineup) {
    Lineup fighters = lineup;
    for (const std::string& who : {first, second}) {
        const int id = std::atoi(who.substr(who.find(':') + 1).c_str());
        if (who.starts_with("avatar:")) fighters.avatar = id;
        if (who.starts_with("partner:")) fighters.partners.push_back(id);
    }
    const auto& stages = *TemplateManager<StageTemplate>::getInstance();
    if (stages.size() == 0 || !ground.recruit(fighters) || !ground.start(stages.begin()->first)) return 1;
    GameInstance& instance = *ground.director->getInstance();
    instance.setPauseLevel(0);
    GeneralGameObject* sides[] = {enter(instance, first, lineup, 300), enter(instance, second, lineup, 400)};
    if (!sides[0] || !sides[1]) {
        std::fprintf(stderr, "no such fighter\n");
        return 1;
    }
    base::Listeners listeners;
    int hits = 0;
    listeners.on<BattleAttack>(ev::AttackDamageCommited.name, [&](BattleAttack* attack) {
        const bool byFirst = attack->getOwner() == sides[0];
        std::printf("%3d  %-12s hits %-12s %6.1f%s%s%s  %.0f left\n", ++hits, (byFirst ? first : second).c_str(),
                    (byFirst ? second : first).c_str(), attack->getRealDamage(),
                    attack->isCritical() ? " critical" : "", attack->isBlocked() ? " blocked" : "",
                    attack->isDodge() ? " dodged" : "", attack->getTarget()->getHp());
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
