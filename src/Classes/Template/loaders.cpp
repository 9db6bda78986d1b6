#include "Classes/Template/loaders.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/AdventureTemplate.h"
#include "Classes/Template/AnimationHandlerTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/BarrageConfig.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/CutSceneTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/ElementInstanceTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/GuildTemplate.h"
#include "Classes/Template/GunInstanceConfigTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/LimitActivityTemplate.h"
#include "Classes/Template/MapTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/PartnerWeaponTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/SceneTemplate.h"
#include "Classes/Template/ScrollTextTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/SummonMonsterTemplate.h"
#include "Classes/Template/SurvivalChallengeTemplate.h"
#include "Classes/Template/TaskTemplate.h"
#include "Classes/Template/UITipsTemplate.h"
#include "Classes/Template/WeaponTemplate.h"

static void (*const loaders[])() = {
    LoadAllCommonDicts,
    LoadAllCutSceneTemplates,
    LoadAllAttributeTemplates,
    LoadAllAttrGroupDictTemplates,
    LoadAllSpellTemplates,
    LoadAllMonsterDicts,
    LoadAllMonsterTemplates,
    LoadAllMapTemplates,
    LoadAllSectionGroupTemplates,
    LoadAllEffectTemplates,
    LoadAllEffectInfoTemplates,
    LoadAllGeneTemplates,
    LoadAllWeaponTemplates,
    LoadAllItemTemplate,
    LoadAllDropListTempLate,
    LoadAllPartnerTemplates,
    LoadAllPartnerQualityTemplates,
    LoadALLPartnerWeaponTemplates,
    LoadAllAvatarTemplates,
    LoadAllQualityTemplate,
    LoadAllEquipTemplate,
    LoadAllChipGroupEffectTemplate,
    LoadAllChipMainAttrTemplate,
    LoadAllEquipPositionTemplate,
    LoadAllStageTemplates,
    LoadAllRandomEffectTemplate,
    LoadAllStageChapterTemplates,
    LoadAllAnimationHandlerTemplates,
    LoadAllSummonMonsterTemplates,
    LoadAllRandomRegionalAttackTemplates,
    LoadAllPosTemplates,
    LoadAllAccountTemplates,
    LoadAllActivityRewardTemplates,
    LoadAllActivityTemplates,
    LoadAllActivityZoneTemplates,
    LoadAllAdventureTemplates,
    LoadMoneyTemplate,
    LoadAllClothesTemplate,
    LoadAllSpellThrowObjectTemplates,
    LoadAllRecipeTemplate,
    LoadScrollTextTemplates,
    LoadAllShopTemplates,
    LoadAllBossShowTemplates,
    LoadAllPorpGroupTemplates,
    LoadAllGrowUpStarTemplates,
    LoadGunInstanceConfigTemplates,
    LoadAllTaskTemplate,
    LoadAllTasksLineTemplate,
    LoadAllClimbTowerTemplates,
    LoadAllGuildTemplate,
    LoadAllFunctionOpenTemplate,
    LoadAllRankBoardTemplates,
    LoadAllPartnerTemporaryTemplates,
    LoadBarrageTemplateConfig,
    LoadAllElementInstanceTemplates,
    LoadAllSoundTemplates,
    LoadAllChatTemplate,
    LoadAllStatisticsTemplates,
    LoadAllSignInTemplates,
    LoadAllGuildChapterTemplates,
    LoadAllVipTemplate,
    LoadAllVendorTemplates,
    LoadAllSurvivalChallengeTemplate,
    LoadAllFrustrationGuideTemplate,
    LoadMonthCardTemplates,
    LoadAllSkins,
    LoadAllFirstPayTemplates,
    LoadAllLimitActivityTemplates,
    LoadAllPartnerTaskTemplate,
    LoadAllPushInfoTemplates,
    LoadAllScoreRankTemplate,
    LoadAllFleeMonsterTemplates,
    LoadAllInvestConfigtemplate,
    LoadAllUITipsTemplates,
    loadAllFightSuppressTemplate,
};

void loadAllTemplates() {
    for (auto load : loaders) load();
}

void loadTexts() {
    LoadAllStringTemplates();
    LoadAllErrorTemplates();
    LoadServerConfigTemplate();
    LoadAllAccountIconTemplates();  // the list of servers shows portraits
}
