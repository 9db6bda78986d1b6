#include "hud/register_hud.h"

#include "Classes/Object/CutScene/CutSceneBlackFrame.h"
#include "Classes/Object/Talk/BossShow.h"
#include "Classes/Scene/Battle/BattleScreens.h"
#include "Classes/UI/KeyRing.h"
#include "hud/BattleUILayer.h"
#include "hud/Field/TemporaryWeaponTimerUI.h"
#include "hud/Goals/ChaseBar.h"
#include "hud/Goals/RacingChapterUI.h"
#include "hud/Gun/AimSightUI.h"
#include "hud/Gun/IntegralCombinationUI.h"
#include "hud/Pause/StagePauseUI.h"
#include "hud/Pause/StageRecommendUI.h"
#include "hud/Status/AvatarStatusBarUI.h"
#include "hud/Status/BossStatusBarUI.h"
#include "hud/Status/ReloadAreaUI.h"
#include "hud/Survival/SurvivalFightStatusUI.h"

void registerHud() {
    registerScreen<BattleUILayer>("BattleUILayer", "csd/battle/BattlePanel.csb", "BattlePanelUI");
    registerScreen<AvatarBuffUI>("AvatarBuffUI");
    registerScreen<AvatarStatusBarUI>("AvatarStatusBarUI");
    registerScreen<BattleSkillButtonUI>("BattleSkillButtonUI");
    registerScreen<BossStatusBarUI>("BossStatusBarUI");
    registerScreen<CollectInstanceTipsUI>("CollectInstanceTipsUI");
    registerScreen<FireSwitchButtonUI>("FireSwitchButtonUI");
    registerScreen<MissionTipsUI>("MissionTipsUI");
    registerScreen<MonsterWaveUI>("MonsterWaveUI");
    registerScreen<PartnerBattleGroupUI>("PartnerBattleGroupUI");
    registerScreen<PositionControlerUI>("PositionControlerUI");
    registerScreen<ReloadAreaUI>("ReloadAreaUI");
    registerScreen<SceneProgressUI>("SceneProgressUI");
    registerScreen<StageCountDownUI>("StageCountDownUI");
    registerScreen<SystemFunctionUI>("SystemFunctionUI");
    registerScreen<TempSkillButtonUI>("TempSkillButtonUI");

    registerScreen<AimSightUI>("AimSightUI", "csd/battle/AimSight.csb");
    registerScreen<ChaseBar>("ChaseBar", "csd/battle/ChaseBar.csb");
    registerScreen<FailuretipsUI>("FailuretipsUI", "csd/battle/Failuretips.csb");
    registerScreen<IntegralCombinationUI>("IntegralCombinationUI", "csd/battle/IntegralCombination.csb");
    registerScreen<KillMonsterUI>("KillMonsterUI", "csd/battle/kill.csb");
    registerScreen<OverloadProgressUI>("OverloadProgressUI", "csd/battle/OverloadProgress.csb");
    registerScreen<RacingChapterUI>("RacingChapterUI", "csd/battle/RacingChapter.csb");
    registerScreen<ScoreCounterUI>("ScoreCounterUI", "csd/battle/ScoreCounter.csb");
    registerScreen<SurvivalFightStatusUI>("SurvivalFightStatusUI", "csd/battle/SurvivalStatus.csb");
    registerScreen<SurvivalSkillButtonUI>("SurvivalSkillButtonUI", "csd/battle/SurvivalSkillButton.csb");
    registerScreen<TargetTips>("TargetTips", "csd/battle/TargetTips.csb");
    registerScreen<TemporaryWeaponTimerUI>("TemporaryWeaponTimerUI", "csd/battle/weapondaojishi.csb");

    registerScreen<CutSceneBlackFrame>("CutSceneBlackFrame", "csd/cutscene/CutSceneBlackFrame.csb");
    registerScreen<BossShow>("BossShow", "csd/cutscene/BossShow.csb");
    registerScreen<StagePauseUI>("StagePauseUI", "csd/stage/stagezanting.csb");
    registerScreen<StageRecommendUI>("StageRecommendUI", "csd/stage/StageRecommend.csb");
    constexpr int zOfPages = 10000;
    KeyRing::isForFighting = [](const Node& button) {
        const Node* part = &button;  // of the layer; pages lie over the others
        while (part->getParent() && !dynamic_cast<const BattleUILayer*>(part->getParent())) part = part->getParent();
        return part->getParent() && part->getLocalZOrder() < zOfPages;
    };
    BattleScreens::pause = [](Node& hud) { hud.addChild(newWidget<StagePauseUI>(), 15000); };
}
