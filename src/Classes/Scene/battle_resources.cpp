// What a battle will show: collected from its stage, its fighters and their spells.
#include <set>

#include "Classes/Scene/LoadingSence.h"
#include "Classes/Template/CutSceneTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/SceneTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/partner/GamePartner.h"

namespace {

using Skeletons = std::set<int>;

void addSpell(unsigned spellTmplId, Skeletons& skeletons) {
    if (const auto* spell = qd::getTemplate<qd::SpellTemplate>(spellTmplId))
        skeletons.insert(spell->spineList.begin(), spell->spineList.end());
}

void addSpellsOf(const auto& fighter, Skeletons& skeletons) {
    for (const auto& spell : fighter.getSpellList()) addSpell(spell->getTmplId(), skeletons);
}

void addMonsters(const qd::SceneTemplate& scene, Skeletons& monsters, Skeletons& spells) {
    for (const auto& section : scene.sections)
        for (const auto& event : section->heartbeatEvents)
            for (const auto& sequence : event.monsterSequence)
                if (const auto* monster = qd::getTemplate<qd::MonsterTemplate>(sequence.monsterTmplId)) {
                    monsters.insert(monster->animationResourceId);
                    for (const unsigned spell : monster->spellTmpls) addSpell(spell, spells);
                }
}

}  // namespace

void LoadingSence::preLoadSpine() {
    for (const auto& [name, id] : qd::ServerConfigTemplate::getInstance()->proLoadSpineList) addReloadSpineSource(id);

    Skeletons monsters;
    Skeletons spells;
    auto* world = qd::GameWorld::getInstance();
    if (!world) return;
    const auto instance = world->getGameObject(battle.gameInstanceId);
    if (const auto* run = dynamic_cast<qd::GameInstance*>(instance.get()); run && run->getCurrentScene())
        if (const auto* scene = run->getCurrentScene()->getTemplate()) addMonsters(*scene, monsters, spells);

    const auto hero = world->getGameObject(battle.avatarId);
    if (const auto* avatar = dynamic_cast<qd::GameAvatar*>(hero.get())) {
        addSpellsOf(*avatar, spells);
        for (const qd::GameWeapon* weapon : {avatar->getPrivateWeapon(), avatar->getGeneralWeapon()}) {
            const auto* record = weapon ? weapon->getTemplate() : nullptr;
            if (record)
                for (const int id : {record->bulletResId, record->hitResId, record->bombResId})
                    addReloadSpineSource(id);
        }
    }
    for (const auto& partner : account().getAssistListGamePartner()) addSpellsOf(*partner, spells);
    for (const auto& partner : account().getAttackListGamePartner()) addSpellsOf(*partner, spells);
    for (const int id : monsters) addReloadSpineSource(id);
    for (const int id : spells) addReloadSpineSource(id);
}

void LoadingSence::loadScenes(const std::vector<int>& sceneTmplIds, StageInfo& stage) {
    const auto addResource = [](const qd::Params& params) {
        addReloadSpineSource(qd::paramOf(params, "resourceId").getIntValue());
    };
    for (size_t i = 0; i < sceneTmplIds.size(); ++i) {
        const auto* scene = qd::getTemplate<qd::SceneTemplate>(static_cast<unsigned>(sceneTmplIds[i]));
        if (!scene) continue;
        for (const int id : scene->cutSceneIds)
            if (const auto* script = qd::getTemplate<qd::CutSceneTemplate>(static_cast<unsigned>(id)))
                for (const auto& step : script->cutscene) {
                    addResource(step.values);
                    for (const qd::Params& action : step.actions) addResource(action);
                    const std::string& map = qd::paramOf(step.values, "map").getStringValue();
                    SceneConfig config;
                    if (map.empty() || !config.readStageMap(map)) continue;
                    addResourcesOf(config);
                    stage.cutSceneMaps[map] = config;
                }
        for (const auto& section : scene->sections)
            for (const auto* events : {&section->enterEvents, &section->finishEvents, &section->heartbeatEvents})
                for (const auto& event : *events) addResource(event.baseParams);

        const auto read = [&](const std::string& map, std::map<int, SceneConfig>& scenes) {
            SceneConfig& config = scenes[static_cast<int>(i)];
            if (config.readStageMap(map)) addResourcesOf(config);
        };
        read(scene->mapPath, stage.scenes);
        if (!scene->switchMapPath.empty()) read(scene->switchMapPath, stage.switchScenes);
    }
}
