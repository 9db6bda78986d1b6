#pragma once
#include <map>
#include <string>
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

struct UnlockCondition {
    int16_t id = 0;
    std::string logicType, key1, key2;
    int16_t value1 = 0, value2 = 0;
};

// When a hero learns a spell, and what its levels cost.
struct AvatarSpellUnlock {
    int unlockQuality = 1, levelDictId = 0, goldDictId = 0;
    int _index = 0;  // place in the list
};

// A hero the player can own.
struct AvatarTemplate {
    unsigned tmplId = 0;
    std::string name;
    int defaultResourceId = 0;
    std::string description, chooseAudioEffect, mainUIAudioEffect, battleAudioEffect;
    std::string animationEquip, animationStage, icon, avatarIcon, cardIcon, attackTypeStr, bodyImage;
    uint8_t quality = 0;
    float scaleEquip = 0, scaleStage = 0;  // go with animationEquip and animationStage
    int16_t index = 0;
    bool isLock = false;
    std::vector<UnlockCondition> unlockConditionList;
    std::map<unsigned, AvatarSpellUnlock> spells;  // by spell
    int16_t price = 0;
    std::string priceType;
    int16_t unlockPrice = 0;
    bool isOpen = false;
    int16_t levelMax = 0, defaultLevel = 0;
    int16_t mainAttribute = 0;  // attribute id
    uint8_t star = 0;
    float hatredFactor = 1;
    float speed = 0;
    int growupAttrDictId = 0;
    unsigned upstarTmplId = 0;
    unsigned starItemId = 0;  // enough of it unlocks the hero
    int specialWeaponId = 0, geneGroupId = 0, levelExpDictId = 0;
    unsigned itemId = 15202;
    std::vector<int> clothesList;
    float gameBoxPositionX = 0, gameBoxPositionY = 0;
    float gameBoxSizeX = 0, gameBoxSizeY = 0, gameBoxSizeZ = 0;
    float blockSizeX = 0, blockSizeY = 0, blockSizeZ = 0;
    int favorite = 0, geneLineId = 0;
    // bonuses of the collection
    unsigned starCollectDict = 0, rankCollectDict = 0, clothesLevelCollectDict = 0, clothesRankCollectDict = 0;
    unsigned initialPower = 0;
};

}  // namespace qd

void LoadAllAvatarTemplates();
