#pragma once
#include <string>
#include <utility>
#include <vector>

#include "Classes/Template/TemplateManager.h"
#include "core/VariableContainer.h"
#include "core/geometry.h"

namespace qd {

// A special shot of the fixed gun.
struct GunInstanceSpellObj : VariableContainer {
    int _index = 0;
    std::string icon;
    std::string logicType;
    int rePowerTime = 0;

    const AnyValue& getParam(const std::string& name) const { return getVariable(name); }
};

// A stage in which the hero mans a fixed gun.
struct GunInstanceConfigTemplate {
    unsigned tmplId = 0;
    std::string name;
    std::string description;
    int weaponResourceId = 0;
    std::string gunAttackSound;
    std::string aniStand;
    std::string aniAttack;
    std::string aniDeath;
    std::string aniOverHeated;
    std::string aniAttackEffectEnemy;
    std::string aniAttackEffectGround;
    int attackEffectResourceId = 0;
    int weaponUIHeight = 0;
    float innerRingCameraMoveSpeedX = 0;
    float innerRingCameraMoveSpeedY = 0;
    float outerRingCameraMoveSpeedX = 0;
    float outerRingCameraMoveSpeedY = 0;
    float innerRadiusPercent = 0;
    int enableSectionId = 0;
    float attackRadius = 0;
    float continuousKillTime = 0;
    int continuousKillDictId = 0;
    float weaponCoolingSpeed = 0;
    float weaponMaxtemperature = 0;
    float weaponAttackAddNum = 0;
    float weaponCanAttacktemperature = 0;
    float weaponAttackAfterStartCoolingTime = 0;
    int combinationSimpleCount = 0;
    std::vector<std::pair<int, int>> combinationExternScoreDict;  // count and extra score
    std::vector<int> combinationMonsterDict;
    std::vector<GunInstanceSpellObj> GunInstanceSpellObjs;
    std::vector<Point2D> partnerPos;  // always three
};

}  // namespace qd

void LoadGunInstanceConfigTemplates();
