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
    int levelDictId = 0;
    int goldDictId = 0;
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
    std::string icon;
    std::string cardIcon;
    std::string description;
    std::string attackTypeStr;
    std::string bodyImage;
    uint8_t mainProp = 0;
    uint8_t attackType = 0;
    uint8_t star = 0;
    uint8_t quality = 0;
    float speed = 0;
    float hatredFactor = 1;
    std::string logicType = "DefaultPartnerLogic";
    int actionInterval = 0;
    float recovery = 0;
    float subvertTime = 0;
    int attackInterval = 0;
    int statusInterval = 0;
    float hatredRange = 0;
    float hatredForAvatarRange = 0;
    float dangeRange = 0;
    float safeRange = 0;  // without effect
    int safeTime = 0;
    int followDis = 0;
    int favorite = 0;
    unsigned auraSpellId = 0;
    unsigned levelDictId = 0;
    int equipRankDictId = 0;                              // without effect
    int qualityCostDictId = 0;                            // without effect
    int qualityPropDictId = 0;                            // without effect
    std::map<unsigned, SpellUnlockQuality> spellUnlocks;  // by spell
    std::vector<SpellUnlockQuality> partnerSpellList;
    unsigned starItemId = 0;
    int initWeaponTmplId = 0;
    int upstarTmplId = 0;
    std::vector<unsigned> equipTmplIds;
    float gameBoxPositionX = 0;
    float gameBoxPositionY = 0;
    float gameBoxSizeX = 0;
    float gameBoxSizeY = 0;
    float gameBoxSizeZ = 0;
    float blockSizeX = 0;
    float blockSizeY = 0;
    float blockSizeZ = 0;
    std::map<uint8_t, SpellGroup> spellGroups;  // 0 own life low, 1 a friend's life low, 2 buff, 3 skill, 4 attack
    std::string switchPartnerIcon;
    int geneLineId = 0;
    // bonuses of the collection
    unsigned starCollectDict = 0;
    unsigned rankCollectDict = 0;
    unsigned clothesLevelCollectDict = 0;
    unsigned clothesRankCollectDict = 0;
    unsigned initialPower = 0;
};

// How the screens show a grade of partners and heroes.
struct PartnerQualityTemplate {
    unsigned tmplId = 0;
    std::string showName;
    std::string name;
    std::string nameSuffix;
    uint8_t r = 0;
    uint8_t g = 0;
    uint8_t b = 0;
    uint8_t outlineR = 0;
    uint8_t outlineG = 0;
    uint8_t outlineB = 0;
    std::string headFrame;
    uint8_t equipRank = 0;
    std::string beckonBg;
    std::string beckonTitle;
    std::string beckonText;
    std::string equipFrame;
    std::string weaponFrame;
    uint8_t geneRank = 1;
    std::string avatarBeckonBg;
    std::string avatarBeckonTitle;
    std::string avatarBeckonText;
    std::string avatarPanelBg;
    std::string avatarTableIcon;
    std::string cardBg;
    bool colorChange = false;
};

struct TemporaryEquip {
    uint16_t rank = 1;
    uint16_t level = 1;
    uint16_t star = 1;
};

struct TemporarySpell {
    unsigned tmplId = 0;
    uint16_t level = 0;
};

// A partner lent for some stages, ready equipped.
struct PartnerTemporaryTemplate {
    unsigned tmplId = 0;
    unsigned partnerId = 0;
    uint16_t star = 0;
    uint16_t level = 0;
    uint16_t geneRank = 0;
    bool showActive = false;
    std::optional<TemporaryEquip> weapon;
    std::optional<TemporaryEquip> equip;
    std::vector<TemporarySpell> spells;
};

struct ProperGrowth {
    float strengthRatio = 0;
    float agilityRatio = 0;
    float brainsRatio = 0;
    float staminaRatio = 0;
    float damageRatio = 0;
    float maxHpRatio = 0;
    float armorRatio = 0;
    float resistRatio = 0;
    float sunderAmorRatio = 0;
    float sunderResistRatio = 0;
};

// The base values of a hero or partner, and what each star adds.
struct GrowUpStarTemplate {
    unsigned tmplId = 0;
    unsigned strength = 0;
    unsigned agility = 0;
    unsigned brains = 0;
    unsigned stamina = 0;
    unsigned damage = 0;
    unsigned maxHp = 0;
    unsigned hpAddition = 0;
    float armor = 0;
    float resist = 0;
    float sunderAmor = 0;
    float sunderResist = 0;
    std::map<uint8_t, ProperGrowth> starGrowths;
};

}  // namespace qd

void LoadAllPartnerTemplates();
void LoadAllPartnerQualityTemplates();
void LoadAllPartnerTemporaryTemplates();
void LoadAllGrowUpStarTemplates();
