#pragma once
#include <string>
#include <utility>
#include <vector>

#include "Classes/Template/TemplateManager.h"
#include "core/VariableContainer.h"
#include "core/geometry.h"

namespace qd {

// What a fighter can cast, down to the plain blow.
struct SpellTemplate : VariableContainer {
    unsigned tmplId = 0;
    std::string name;
    uint8_t type = 0;
    uint8_t ownerType = 0;
    int spellTargetType = 1;  // a mask: 1 shifted by the file's number
    uint8_t source = 0;
    bool breakTarget = false;
    bool breakDown = false;
    uint8_t damageAttrType = 1;
    float castRangeXMin = 0;
    float castRangeXMax = 0;
    float castRangeY = 0;
    int hatredDictId = 0;
    int baseDamageDictId = 0;
    float spellEffectRatio = 0;
    int castTime = 0;    // milliseconds
    int cdTime = 0;      // milliseconds
    int kingTime = 500;  // milliseconds
    std::string logicType;
    std::string castAnimation;
    float animationTimeScale = 0;
    std::string icon;
    std::string battleIcon;
    std::string description;
    int rePowerTime = 0;       // milliseconds until one charge is back
    int16_t rePowerCount = 0;  // charges
    int16_t consumeResource = 0;
    int consumeAmountDict = 0;
    bool isPublic = true;
    int skillAnger = 0;
    bool isNoInitiative = false;
    bool playEffect = true;
    std::vector<int> spineList;  // skeletons to load ahead

    const AnyValue& getParam(const std::string& name) const { return getVariable(name); }
};

// What a spell throws or fires.
struct SpellThrowObjectTemplate : VariableContainer {
    unsigned tmplId = 0;
    std::string name;
    int type = 0;
    std::string logicType;
    std::string icon;
    std::string flowIcon1;  // the trails
    float flowTime1 = 4;
    float flowSeq1 = 4;
    float flowWidth1 = 4;
    std::string flowIcon2;
    float flowTime2 = 4;
    float flowSeq2 = 4;
    float flowWidth2 = 4;
    std::string fireWord;
    std::string shotAudioEffect;
    std::string ejectAudioEffect;
    std::string bulletShell;
    float shellSpeed = 0;
    float bulletScale = 0;
    int resourceId = 0;
    std::string move;
    std::string explosion;
    int hitResourceId = 0;
    std::string hit;
    int speed = 0;
    int distance = 0;
    int duration = 0;
    bool collisionAfterExplosion = false;
    bool penetrate = false;
    int penetrateInterval = 0;
    bool moveCollision = false;
    int endLogic = 1;
    int explosionRadius = 0;
    float explosionRatio = 0;
    float collisionRatio = 0;
    bool borderCollision = false;
    bool showShadow = false;
    int gameBoxSizeX = 0;
    int gameBoxSizeY = 0;
    int gameBoxSizeZ = 0;
    std::vector<std::pair<int, int>> effectList;  // effect and kind of its record
    int fixedDamage = 0;

    const AnyValue& getParam(const std::string& name) const { return getVariable(name); }
};

// Strikes that rain down on an area.
struct RandomRegionalAttackTemplate {
    unsigned tmplId = 0;
    unsigned amount = 0;
    uint8_t posReferenceType = 0;
    float attackRadius = 0;
    uint8_t type = 0;
    unsigned posTmplId = 0;
    unsigned animationResourceId = 0;
    std::string animation;
};

// A named list of places, in game space.
struct PosTemplate {
    unsigned tmplId = 0;
    std::string name;
    std::vector<Point2D> positionList;
};

}  // namespace qd

void LoadAllSpellTemplates();
void LoadAllSpellThrowObjectTemplates();
void LoadAllRandomRegionalAttackTemplates();
void LoadAllPosTemplates();
