// What all game modes share, and the ordinary stage. A mode derives from these and changes
// the few hooks in which it differs.
#pragma once

#include <functional>

#include "core/AnyValue.h"
#include "world/battle_view.h"
#include "world/strategies.h"

namespace qd {

// Wins when the milestones are done, loses when a fail condition is met, fires and moves the
// camera as the player does.
class StageMode : public InstanceLogic {
 public:
    bool canPlay(const GameInstance* instance) const override;
    void onAvatarForPartnerFollowPos(GameAvatar* avatar, GameInstance* instance) const override;
    void onMilestoneEnd(GameInstance* instance) const override;
    void onInstanceFail(GameInstance* instance) const override;
    bool onSectionFinished(uint16_t, GameInstance*) const override { return true; }
    void onStartShot(GameInstance* instance) const override;
    void onCancelShot(GameInstance* instance) const override;
    void onMoveCamera(GameInstance* instance, float seconds) const override;

 protected:
    static constexpr float partnersAfter = 0.8f;  // seconds

    // The scene's part of the set-up. The mode's own widgets come before the avatar or after it.
    using Show = std::function<void(BattleView&)>;
    static void setUpStage(GameInstance& instance, const Show& before = {}, const Show& after = {});
    static bool giveStageBonus(GameAvatar& avatar, GameInstance& instance);  // "effectTmplId" with "attrGroupId"
    static void startFresh(GameAvatar& avatar);                              // full hp, no shield
    static void allowAutoFight(GameAvatar& avatar);
    static void lendPartners(GameInstance& instance);
    static void takePartnersBack(GameInstance& instance);
    static void endEffects(GameAvatar& avatar);
    // A lasting effect of the mode with one variable set. False when it can't be created.
    static bool giveEffect(GameAvatar& avatar, uint32_t effectTmplId, const char* name, const AnyValue& value);
};

class NormalInstanceLogic : public StageMode {
 public:
    void onInit(GameAvatar* avatar, GameInstance* instance) const override;
    bool onAvatarEnter(GameAvatar* avatar, GameInstance* instance) const override;
    bool onAvatarExit(GameAvatar* avatar, GameInstance* instance) const override;
    bool onSectionFinished(uint16_t sectionId, GameInstance* instance) const override;
    int getInstanceLogicType() const override { return RUN_ORDINARY; }
};

// A fight with a bonus from the stage and without lent partners.
class BattleInstanceLogic : public StageMode {
 public:
    bool onAvatarEnter(GameAvatar* avatar, GameInstance* instance) const override;
    bool onAvatarExit(GameAvatar* avatar, GameInstance* instance) const override;
    int getInstanceLogicType() const override { return RUN_BONUS; }
};

}  // namespace qd
