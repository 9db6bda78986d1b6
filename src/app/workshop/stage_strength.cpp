/*
 * Works out how strong the monsters of a stage should be and starts a battle with those values.
 * strengthOf() goes through the template tables in a fixed order; some answers are final at once,
 * while the others compete in a Search for the nearest level. enterStage() takes the result and
 * creates the instance, then sets the ratios, the raid rules and the power correction on it. The
 * current account matters in both: a tower battle in progress narrows the search, and the hero
 * supplies the level when none is given.
 */
#include "app/workshop/stage_strength.h"

#include <cstdlib>
#include <utility>

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/AdventureTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ElementInstanceTemplate.h"
#include "Classes/Template/GuildTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/SurvivalChallengeTemplate.h"
#include "account/GameAccount.h"
#include "account/battles.h"
#include "account/terms/raids.h"
#include "account/tower/AccountTower.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/GameInstance.h"
#include "world/monster/GameMonster.h"

namespace {

template <class T>
const auto& all() {
    return *qd::TemplateManager<T>::getInstance();
}

// Keeps what is told of one stage and lies nearest to the level that is asked for.
struct Search {
    uint32_t stageId;
    int level;
    StageStrength found;
    bool hasFound = false;

    // The stage id is taken as a signed 64-bit number, so a negative id in a table cannot match by
    // wrapping round. With level 30 asked for and 20 found, a place at 38 wins, being 8 away
    // instead of 10. On a tie the earlier find stays. With level 0 the distance is the place's own
    // level, so the lowest one wins.
    void look(int64_t placesStage, const auto& place, int placesLevel, float health, float damage) {
        if (placesStage != stageId) return;
        const auto distance = [&](int other) { return level ? std::abs(other - level) : other; };
        if (hasFound && distance(found.level) <= distance(placesLevel)) return;
        hasFound = true;
        found = {placesLevel, health, damage, int(place.suppressTmplId), unsigned(place.recommendFight)};
    }
};

// Sets the health multiple for bosses alone. Other monsters keep the request as it came.
struct RaidBosses : qd::SpawnRule {
    explicit RaidBosses(int healths) : healths(healths) {}
    bool prepare(qd::MonsterRequest& request) const override {
        if (qd::getTemplate<qd::MonsterTemplate>(request.templateId)->type == uint32_t(qd::MONSTER_BOSS))
            request.hpMultiple = unsigned(healths);
        return true;
    }
    void onSpawned(qd::GameMonster&) const override {}

    const int healths;
};

}  // namespace

StageStrength strengthOf(uint32_t stageId, int level) {
    // An expected power other than 0 ends the search here. One ratio then serves for both health
    // and damage, and the level stays 0.
    if (const qd::Difficulty map = qd::difficultyOf(int(stageId), 0); map.expectedPower)
        return {0, map.ratio, map.ratio, map.suppressTmplId, map.expectedPower};
    Search search{stageId, level, {}};
    // Activity stages carry no level here, so they enter as level 0. When level 30 is asked for,
    // they count as 30 away.
    for (const auto& [id, activity] : all<qd::ActivityTemplate>())
        for (const qd::ActivityStageTemplate& place : activity->stageList)
            search.look(place.stageId, place, 0, place.difficultRatio, place.difficultRatio);
    // Level and ratio belong to the whole walk, while the correction and the recommended power
    // come from the single place.
    for (const auto& [id, walk] : all<qd::AdventureDifficultyTemplate>())
        for (const auto* places : {&walk->monsterStageList, &walk->bossStageList})
            for (const qd::StageWeight& place : *places)
                search.look(place.stageId, place, walk->stageLevel, walk->difficultRatio, walk->difficultRatio);
    // The same floor stage may stand in several towers. During a tower battle only the tower being
    // climbed is considered; without an account or a climb, all of them are.
    const qd::GameAccount* account = qd::getCurrentGameAccount();
    const qd::GameClimbTower* climb = account ? account->tower().inBattle() : nullptr;
    const int climbed = climb ? climb->getState().stageTmplId : 0;  // 0: any of them
    for (const auto& [id, tower] : all<qd::ClimbStageTemplate>())
        for (const qd::ClimbStage& floor : tower->stageList)
            if (!climbed || climbed == int(id))
                search.look(floor.stageId, floor, floor.stageLevel, floor.difficultRatio, floor.difficultRatio);
    for (const auto& [id, group] : all<qd::ElementStageGroupListTemplate>())
        for (const qd::ElementStage& trial : group->stageList)
            search.look(trial.stageId, trial, trial.stageLevel, trial.difficultRatio, trial.difficultRatio);
    for (const auto& [id, chapter] : all<qd::GuildChapterTemplate>())
        for (const qd::GuildStageTemplate& raid : chapter->stageList)
            if (std::cmp_equal(raid.stageId, stageId))
                return {0,
                        chapter->hpDifficultRatio,
                        chapter->damageDifficultRatio,
                        int(raid.suppressTmplId),
                        unsigned(raid.recommendFight),
                        &qd::raidRules(*chapter)};
    for (const auto& [id, pier] : all<qd::SurvivalChallengeTemplate>())
        for (const qd::SurvivalStage& match : pier->SurvivalStage)
            if (match.tmplId == int(stageId) && level) {
                const int wave = qd::getCommonDictValueUtil(pier->initWaveDictId, level, true).getIntValue();
                search.found.level =
                    qd::getCommonDictValueUtil(pier->monsterWaveDataLevelDictId, wave, true).getIntValue();
            }
    // If no table names the stage, this is the default StageStrength.
    return search.found;
}

// Returns false when there is no account, no such stage in it or no current hero, and also when
// the instance cannot be created. A level of 0 means the hero's own level.
bool enterStage(uint32_t stageId, int level) {
    qd::GameWorld& world = *qd::GameWorld::getInstance();
    qd::GameAccount* account = qd::getCurrentGameAccount();
    qd::GameStage* stage = account ? account->getGameStageByTmplId(stageId) : nullptr;
    qd::GameAvatar* hero = account ? account->getCurrentGameAvatar() : nullptr;
    if (!stage || !hero) return false;
    const StageStrength strength = strengthOf(stageId, level ? level : hero->getLevel());
    // Done before the instance is created, and so it has already happened if the creation fails.
    stage->setInstanceDropBoxItems();
    if (!world.createAndAddGameInstance(world.newId(qd::ObjectKind::Instance), stage->getTemplate()->plotInstanceTmplId,
                                        stage->getId(), hero, strength.level, strength.level, {}, false, false))
        return false;
    // The running instance is taken to be the one just created. Its ratios can only be set from
    // here on, after the creation has succeeded.
    qd::GameInstance& battle = *world.getRunningInstance();
    battle.setHpDifficultRatio(strength.health);
    battle.setDamageDifficultRatio(strength.damage);
    if (strength.raid) {
        // The battle owns the rule, which keeps its own copy of the health multiple. Stages that
        // are not raids get neither a rule nor a time limit from here.
        battle.spawnRule = std::make_unique<RaidBosses>(int(strength.raid->bossBloodRatio));
        battle.startTimeLimitInstance(strength.raid->battleTime);
    }
    // A team made to order is as strong as the stage expects.
    const float power = hero->getPower() ? float(hero->getPower()) : float(strength.expectedPower);
    battle.setSuppressCorrectInfo(strength.suppressTmplId, float(strength.expectedPower), power);
    return true;
}
