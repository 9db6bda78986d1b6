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
    uint8_t type = 0;            // 1 active, 2 passive
    uint8_t ownerType = 0;       // 1 hero, 3 monster, 4 partner
    int spellTargetType = 1;     // a mask: 1 shifted by the file's number
    uint8_t source = 0;          // without effect
    bool breakTarget = false;    // interrupts whoever is struck
    bool breakDown = false;      // its caster can be interrupted
    uint8_t damageAttrType = 1;  // a row of tpl_damageType
    float castRangeXMin = 0;     // game space, from the caster
    float castRangeXMax = 0;
    float castRangeY = 0;          // depth
    int hatredDictId = 0;          // hatred that a blow earns, by the caster's level
    int baseDamageDictId = 0;      // damage by the spell's level, added to the caster's
    float spellEffectRatio = 0;    // times the damage
    int castTime = 0;              // without effect
    int cdTime = 0;                // milliseconds
    int kingTime = 500;            // milliseconds
    std::string logicType;         // its rule, in rules/spells
    std::string castAnimation;     // the group of tpl_animation_handler that is played
    float animationTimeScale = 0;  // speed of that; 0: as drawn
    std::string icon;
    std::string battleIcon;  // ends in 0.png and has a dark twin that ends in 1.png
    std::string description;
    int rePowerTime = 0;          // milliseconds until one charge is back
    int16_t rePowerCount = 0;     // charges
    int16_t consumeResource = 0;  // without effect
    int consumeAmountDict = 0;    // without effect
    bool isPublic = true;         // false: a part of another move
    int skillAnger = 0;           // what a partner's button gains by it
    bool isNoInitiative = false;  // never cast by itself
    bool playEffect = true;       // the struck show the blow
    std::vector<int> spineList;   // skeletons to load ahead

    const AnyValue& getParam(const std::string& name) const { return getVariable(name); }
};

// What a spell throws or fires.
struct SpellThrowObjectTemplate : VariableContainer {
    unsigned tmplId = 0;
    std::string name;
    int type = 0;           // what it may hit: see GameSpellThrowObject
    std::string logicType;  // how it flies, in rules/spells
    std::string icon;
    std::string flowIcon1;  // the trails
    float flowTime1 = 4;    // seconds until a piece of the trail has faded
    float flowSeq1 = 4;     // units between two pieces
    float flowWidth1 = 4;
    std::string flowIcon2;
    float flowTime2 = 4;
    float flowSeq2 = 4;
    float flowWidth2 = 4;
    std::string fireWord;  // picture at the muzzle
    std::string shotAudioEffect;
    std::string ejectAudioEffect;
    std::string bulletShell;  // picture of what falls from the gun
    float shellSpeed = 0;     // of that
    float bulletScale = 0;
    int resourceId = 0;                    // its skeleton
    std::string move;                      // its animation in flight
    std::string explosion;                 // and at its end
    int hitResourceId = 0;                 // skeleton shown on whoever is struck
    std::string hit;                       // its animation
    int speed = 0;                         // units a second
    int distance = 0;                      // that it flies, in game space
    int duration = 0;                      // milliseconds
    bool collisionAfterExplosion = false;  // hits once more after it has burst
    bool penetrate = false;                // flies on after a hit
    int penetrateInterval = 0;             // milliseconds until it hits the same one again
    bool moveCollision = false;            // hits on its way, too
    int endLogic = 1;                      // 1 vanishes, 2 hits who is there, 3 bursts
    int explosionRadius = 0;
    float explosionRatio = 0;      // times the spell's damage, for a burst
    float collisionRatio = 0;      // and for a hit
    bool borderCollision = false;  // ends at the ground's edge
    bool showShadow = false;
    int gameBoxSizeX = 0;
    int gameBoxSizeY = 0;
    int gameBoxSizeZ = 0;
    std::vector<std::pair<int, int>> effectList;  // effect and kind of its record
    int fixedDamage = 0;                          // in place of the spell's

    const AnyValue& getParam(const std::string& name) const { return getVariable(name); }
};

// Strikes that rain down on an area.
struct RandomRegionalAttackTemplate {
    unsigned tmplId = 0;
    unsigned amount = 0;           // strikes
    uint8_t posReferenceType = 0;  // whence the places are counted: see summoning.cpp
    float attackRadius = 0;
    uint8_t type = 0;
    unsigned posTmplId = 0;  // places to choose from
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
