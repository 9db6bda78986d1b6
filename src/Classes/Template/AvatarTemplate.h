#pragma once
#include <map>
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

struct UnlockCondition {
    int16_t id = 0;
    std::string logicType;  // without effect
    std::string key1;       // without effect
    std::string key2;       // without effect
    int16_t value1 = 0;     // without effect
    int16_t value2 = 0;     // without effect
};

// When a hero learns a spell, and what its levels cost.
struct AvatarSpellUnlock {
    int unlockQuality = 1;
    int levelDictId = 0;
    int goldDictId = 0;
    int _index = 0;  // place in the list
};

// A hero the player can own.
struct AvatarTemplate {
    unsigned tmplId = 0;
    std::string name;
    int defaultResourceId = 0;
    std::string description;
    std::string chooseAudioEffect;  // without effect
    std::string mainUIAudioEffect;  // without effect
    std::string battleAudioEffect;  // without effect
    std::string animationEquip;
    std::string animationStage;  // without effect
    std::string icon;
    std::string avatarIcon;
    std::string cardIcon;
    std::string attackTypeStr;
    std::string bodyImage;
    uint8_t quality = 0;
    float scaleEquip = 0;  // of animationEquip
    float scaleStage = 0;  // without effect
    int16_t index = 0;
    bool isLock = false;
    std::vector<UnlockCondition> unlockConditionList;  // without effect
    std::map<unsigned, AvatarSpellUnlock> spells;      // by spell
    int16_t price = 0;
    std::string priceType;    // without effect
    int16_t unlockPrice = 0;  // without effect
    bool isOpen = false;      // without effect
    int16_t levelMax = 0;
    int16_t defaultLevel = 0;   // without effect
    int16_t mainAttribute = 0;  // attribute id
    uint8_t star = 0;
    float hatredFactor = 1;
    float speed = 0;
    int growupAttrDictId = 0;  // without effect
    unsigned upstarTmplId = 0;
    unsigned starItemId = 0;  // enough of it unlocks the hero
    int specialWeaponId = 0;
    int geneGroupId = 0;  // without effect
    int levelExpDictId = 0;
    unsigned itemId = 15202;
    std::vector<int> clothesList;
    float gameBoxPositionX = 0;
    float gameBoxPositionY = 0;
    float gameBoxSizeX = 0;
    float gameBoxSizeY = 0;
    float gameBoxSizeZ = 0;
    float blockSizeX = 0;
    float blockSizeY = 0;
    float blockSizeZ = 0;
    int favorite = 0;
    int geneLineId = 0;
    // bonuses of the collection
    unsigned starCollectDict = 0;
    unsigned rankCollectDict = 0;
    unsigned clothesLevelCollectDict = 0;
    unsigned clothesRankCollectDict = 0;
    unsigned initialPower = 0;
};

}  // namespace qd

void LoadAllAvatarTemplates();
