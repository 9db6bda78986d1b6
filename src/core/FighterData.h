// What the attribute records of fighters have in common.
#pragma once
#include "core/AttributeRecord.h"

namespace qd {

// Each member's constructor makes a cell with its default and files it in the record, so
// declaration order is schema order: movable has index 0, speedPercent 46, and a derived record
// goes on from 47. AttributeAccessor finds cells by these positions and copies defaults by them,
// which works because all records of one type are filled alike. Inserting a member shifts every
// later index, so get indexes from indexOf and don't write them down as numbers.
struct FighterData : AttributeRecord {
    // The record owns the cell and the member only points to it. The name is kept as a pointer,
    // not copied, so it must outlive the record, as a literal does.
    Flag movable{this, "movable", true};
    Flag turnable{this, "turnable", true};
    Flag actable{this, "actable", true};
    Flag breakable{this, "breakable", true};
    Flag damageImmune{this, "damageImmune"};
    Flag stun{this, "stun"};
    Flag sleep{this, "sleep"};
    Flag fear{this, "fear"};
    Flag invincible{this, "invincible"};
    Flag stunImmune{this, "stunImmune"};
    Flag sleepImmune{this, "sleepImmune"};
    Flag fearImmune{this, "fearImmune"};
    Numeric hatredScale{this, "hatredScale", 1};
    Numeric injuredDamagePercent{this, "injuredDamagePercent"};
    Numeric sunderAmor{this, "sunderAmor"};
    Numeric sunderPhysicalResist{this, "sunderPhysicalResist"};
    Numeric sunderFireResist{this, "sunderFireResist"};
    Numeric sunderColdResist{this, "sunderColdResist"};
    Numeric sunderLightingResist{this, "sunderLightingResist"};
    Numeric sunderAcidResist{this, "sunderAcidResist"};
    // A RoundAttrValue among Numeric neighbours. The accessor returns a plain BaseValue pointer,
    // so a caller that casts must know which cell type the name stands for.
    Rounded hpMax{this, "hpMax", 100};
    Numeric effectHpPercent{this, "effectHpPercent"};
    Numeric treatmentEffectPercent{this, "treatmentEffectPercent"};
    Numeric beTreatmentEffectPercent{this, "beTreatmentEffectPercent"};
    Numeric hpRecoverAuto{this, "hpRecoverAuto"};
    // Resetting a record with resetValues draws once for each Range: two in this struct, seven
    // with the five of TeamData. Adding one changes how many draws a reset takes.
    Range damage{this, "damage"};
    Numeric criticalRatio{this, "criticalRatio"};
    Numeric antiCriticalRatio{this, "antiCriticalRatio"};
    Numeric criticalDamagePercent{this, "criticalDamagePercent", 1.5f};
    Numeric antiCriticalDamagePercent{this, "antiCriticalDamagePercent", 1.5f};
    Numeric damageAddPercent{this, "damageAddPercent"};
    Numeric armor{this, "armor"};
    Numeric blockRatio{this, "blockRatio"};
    Range block{this, "block"};
    Numeric dodgeRatio{this, "dodgeRatio"};
    Numeric physicalResist{this, "physicalResist"};
    Numeric fireResist{this, "fireResist"};
    Numeric coldResist{this, "coldResist"};
    Numeric lightingResist{this, "lightingResist"};
    Numeric acidResist{this, "acidResist"};
    Numeric physicalResistPercent{this, "physicalResistPercent"};
    Numeric fireResistPercent{this, "fireResistPercent"};
    Numeric coldResistPercent{this, "coldResistPercent"};
    Numeric lightingResistPercent{this, "lightingResistPercent"};
    Numeric acidResistPercent{this, "acidResistPercent"};
    Numeric speed{this, "speed", 1};
    Numeric speedPercent{this, "speedPercent"};
};

// Of the player's own fighters and their weapons: what a weapon has counts for whoever holds it.
struct TeamData : FighterData {
    // FighterData's members are filed first, so this is index 47. A name must not repeat one of
    // theirs: the accessor numbers names by the size its map has reached, so a duplicate would be
    // skipped and every later name would resolve one cell too early.
    Numeric expScale{this, "expScale", 1};
    Numeric energyScale{this, "energyScale", 1};
    Numeric petExpScale{this, "petExpScale", 1};
    Numeric moneyScale{this, "moneyScale", 1};
    Numeric str{this, "str"};
    Numeric agi{this, "agi"};
    Numeric inte{this, "inte"};
    Numeric mainAttrDamageAddPercent{this, "mainAttrDamageAddPercent"};
    Numeric bodyPower{this, "bodyPower"};
    Numeric sunderResist{this, "sunderResist"};
    // A cell of its own, like hpAddition and hpPercent: changing one of them does not by itself
    // change hpMax.
    Numeric hp{this, "hp"};
    Numeric hpAddition{this, "hpAddition"};
    Numeric hpPercent{this, "hpPercent"};
    Numeric hpRecover{this, "hpRecover"};
    Numeric powerMax{this, "powerMax"};
    Numeric powerRecover{this, "powerRecover"};
    Numeric powerConsumeReducePercent{this, "powerConsumeReducePercent"};
    Range physicalDamage{this, "physicalDamage"};
    Range fireDamage{this, "fireDamage"};
    Range coldDamage{this, "coldDamage"};
    Range lightingDamage{this, "lightingDamage"};
    Range acidDamage{this, "acidDamage"};
    Numeric eliteDamageAddPercent{this, "eliteDamageAddPercent"};
    Numeric attackSpeed{this, "attackSpeed"};
    Numeric rangeAttackRate{this, "rangeAttackRate"};
    Numeric powerRecoverTimeReducePercent{this, "powerRecoverTimeReducePercent"};
    Numeric physicalDamageAddPercent{this, "physicalDamageAddPercent"};
    Numeric fireDamageAddPercent{this, "fireDamageAddPercent"};
    Numeric coldDamageAddPercent{this, "coldDamageAddPercent"};
    Numeric lightingDamageAddPercent{this, "lightingDamageAddPercent"};
    Numeric acidDamageAddPercent{this, "acidDamageAddPercent"};
    Numeric resist{this, "resist"};
    Numeric elementResist{this, "elementResist"};
    Numeric controlDebuffDurationReduce{this, "controlDebuffDurationReduce"};
    Numeric eliteResistPercent{this, "eliteResistPercent"};
    Numeric reboundDamage{this, "reboundDamage"};
    Numeric healEffectAdd{this, "healEffectAdd"};
    Numeric ammoEffectAdd{this, "ammoEffectAdd"};
    // Index 85, the last shared one. Appending after it keeps the indexes above but moves those of
    // derived records, such as controlImmune in AvatarData from 86 to 87.
    Numeric levelRequireReduce{this, "levelRequireReduce"};
};

}  // namespace qd
