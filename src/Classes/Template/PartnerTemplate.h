#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

// When a partner learns a spell, and what its levels cost.
struct SpellUnlockQuality {
    unsigned spellTmplId = 0;
    int unlockQuality = 1;
    int16_t spellType = 1;
    int levelDictId = 0, goldDictId = 0;
};

// Spells among which a partner chooses in one situation.
struct SpellGroup {
    std::map<uint8_t, int64_t> spells;  // spell by place
    float value = 0;                    // the situation's share of life or interval
};

// A companion who fights beside the hero.
struct PartnerTemplate {
    unsigned tmplId = 0;
    std::string name;
    unsigned animationResourceId = 0;
    std::string animationConfig;
    unsigned itemId = 15001;
    std::string icon, cardIcon, description, attackTypeStr, bodyImage;
    uint8_t mainProp = 0;
    uint8_t attackType = 0;
    uint8_t star = 0, quality = 0;
    float speed = 0, hatredFactor = 1;
    std::string logicType = "DefaultPartnerLogic";
    int actionInterval = 0;
    float recovery = 0, subvertTime = 0;
    int attackInterval = 0, statusInterval = 0;
    float hatredRange = 0, hatredForAvatarRange = 0, dangeRange = 0, safeRange = 0;
    int safeTime = 0, followDis = 0;
    int favorite = 0;
    unsigned auraSpellId = 0, levelDictId = 0;
    int equipRankDictId = 0, qualityCostDictId = 0, qualityPropDictId = 0;
    std::map<unsigned, SpellUnlockQuality> spellUnlocks;  // by spell
    std::vector<SpellUnlockQuality> partnerSpellList;
    unsigned starItemId = 0;
    int initWeaponTmplId = 0, upstarTmplId = 0;
    std::vector<unsigned> equipTmplIds;
    float gameBoxPositionX = 0, gameBoxPositionY = 0;
    float gameBoxSizeX = 0, gameBoxSizeY = 0, gameBoxSizeZ = 0;
    float blockSizeX = 0, blockSizeY = 0, blockSizeZ = 0;
    std::map<uint8_t, SpellGroup> spellGroups;  // 0 own life low, 1 a friend's life low, 2 buff, 3 skill, 4 attack
    std::string switchPartnerIcon;
    int geneLineId = 0;
    // bonuses of the collection
    unsigned starCollectDict = 0, rankCollectDict = 0, clothesLevelCollectDict = 0, clothesRankCollectDict = 0;
    unsigned initialPower = 0;
};

// How the screens show a grade of partners and heroes.
struct PartnerQualityTemplate {
    unsigned tmplId = 0;
    std::string showName, name, nameSuffix;
    uint8_t r = 0, g = 0, b = 0;
    uint8_t outlineR = 0, outlineG = 0, outlineB = 0;
    std::string headFrame;
    uint8_t equipRank = 0;
    std::string beckonBg, beckonTitle, beckonText, equipFrame, weaponFrame;
    uint8_t geneRank = 1;
    std::string avatarBeckonBg, avatarBeckonTitle, avatarBeckonText, avatarPanelBg, avatarTableIcon, cardBg;
    bool colorChange = false;
};

struct TemporaryEquip {
    uint16_t rank = 1, level = 1, star = 1;
};

struct TemporarySpell {
    unsigned tmplId = 0;
    uint16_t level = 0;
};

// A partner lent for some stages, ready equipped.
struct PartnerTemporaryTemplate {
    unsigned tmplId = 0;
    unsigned partnerId = 0;
    uint16_t star = 0, level = 0, geneRank = 0;
    bool showActive = false;
    std::optional<TemporaryEquip> weapon, equip;
    std::vector<TemporarySpell> spells;
};

struct ProperGrowth {
    float strengthRatio = 0, agilityRatio = 0, brainsRatio = 0, staminaRatio = 0, damageRatio = 0, maxHpRatio = 0;
    float armorRatio = 0, resistRatio = 0, sunderAmorRatio = 0, sunderResistRatio = 0;
};

// The base values of a hero or partner, and what each star adds.
struct GrowUpStarTemplate {
    unsigned tmplId = 0;
    unsigned strength = 0, agility = 0, brains = 0, stamina = 0, damage = 0, maxHp = 0;
    unsigned hpAddition = 0;
    float armor = 0, resist = 0, sunderAmor = 0, sunderResist = 0;
    std::map<uint8_t, ProperGrowth> starGrowths;
};

}  // namespace qd

void LoadAllPartnerTemplates();
void LoadAllPartnerQualityTemplates();
void LoadAllPartnerTemporaryTemplates();
void LoadAllGrowUpStarTemplates();
