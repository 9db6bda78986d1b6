// The modes that bend the ordinary stage: held ground, hunts, a chase, the tower, try-outs, the first lesson.
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "account/GameAccount.h"
#include "account/tower/AccountTower.h"
#include "core/random.h"
#include "rules/modes/game_modes.h"
#include "rules/registration.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/GameTemporaryWeapon.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {

// Auto fight goes off before the run ends as lost, so that the avatar no longer fights by itself
// while the loss is handled. The defence, hunt and tower modes answer a failed run with this
// alone.
void loseByHand(GameInstance& instance) {
    instance.getAvatar()->setAutoFight(false);
    instance.finish(INSTANCE_LOST);
}

// Ground that must be held.
struct HeldGround : NormalInstanceLogic {
    // Takes the place of the ordinary entry and doesn't call it, so the stage, the avatar's fresh
    // start and auto fight are all seen to here. The subclass adds its part through showWidgets(),
    // which runs while the view is being set up.
    bool onAvatarEnter(GameAvatar* avatar, GameInstance* instance) const override {
        setUpStage(*instance, {}, [&](BattleView& view) {
            showWidgets(view, *instance);
            if (instance->getLogicParam("showEndRange").getBoolValue()) view.initEndAniEffect();
        });
        startFresh(*avatar);
        allowAutoFight(*avatar);
        return true;
    }
    // What it is held for shows its wounds in its own way.
    void onMonsterCreate(GameInstance* instance, GameMonster* monster) const override {
        const AnyValue& tmplId = instance->getLogicParam("monsterTmplId");
        // The type is checked before the number is read, so a parameter that isn't an integer
        // singles out no monster. With monsterTmplId 300, a monster of template 300 gets the three
        // settings below, and one of 301 is left as it was created.
        if (tmplId.valueType() != value_t::Int || uint32_t(tmplId.getIntValue()) != monster->getTmplId()) return;
        monster->standWoundedRatio = instance->getLogicParam("hpPercent").getFloatValue();
        monster->playWounded = instance->getLogicParam("isPlayWounded").getBoolValue();
        monster->constDeathType = instance->getLogicParam("isConstDeathType").getBoolValue();
    }

 private:
    virtual void showWidgets(BattleView& view, const GameInstance& instance) const = 0;
};

// Against waves.
struct DefenseInstanceLogic : HeldGround {
    void showWidgets(BattleView& view, const GameInstance&) const override { view.initDefence(); }
    void onInstanceFail(GameInstance* instance) const override { loseByHand(*instance); }
    int getInstanceLogicType() const override { return RUN_DEFENCE; }
};

// Against another player; the server says who won.
struct SurvivalInstanceLogic : HeldGround {
    void showWidgets(BattleView& view, const GameInstance& instance) const override {
        view.initSurvival(instance.getLogicParam("baseMonsterTmplId", 0));
    }
    // Both handlers are empty so that the ordinary handling of a win or a loss doesn't run on top
    // of the server's verdict; a call to the base class here would bring it back.
    void onWinHandle(GameInstance*) const override {}
    void onFailHandle(GameInstance*) const override {}
    int getInstanceLogicType() const override { return RUN_MATCH; }
};

// While ordinary monsters come, the wanted one appears by chance beside the screen.
struct MonsterKillLogic : NormalInstanceLogic {
    // Gathers the hunt's settings into one record on the instance. onSpawnMonster() dereferences
    // that record without a check, so this has to have run before the first monster spawns.
    void onInit(GameAvatar* avatar, GameInstance* instance) const override {
        NormalInstanceLogic::onInit(avatar, instance);
        MonsterKillData data;
        data.total = instance->getLogicParam("total", 0);
        data.basePercent = instance->getLogicParam("basePercent").getFloatValue();
        data.thresholdPercent = instance->getLogicParam("thresholdPercent").getFloatValue();
        data.monsterId = uint32_t(instance->getLogicParam("monsterId", 0));
        data.emergeMode = instance->getLogicParam("emergeMode").getStringValue();
        data.isRight = instance->getLogicParam("isRight").getBoolValue();
        instance->setMonsterKillData(data);
    }

    bool onAvatarEnter(GameAvatar* avatar, GameInstance* instance) const override {
        NormalInstanceLogic::onAvatarEnter(avatar, instance);
        if (auto* view = BattleView::running())
            view->initMonsterKillView(instance->getLogicParam("monsterName").getStringValue());
        return true;
    }

    void onSpawnMonster(GameInstance* instance, GameMonster* monster) const override {
        const auto section = findObject<GameSection>(monster->sectionId);
        // The section comes first in the test, so that no draw is made when there is nowhere to
        // put the wanted monster.
        if (!section || !instance->randSpecificMonster_MK()) return;
        constexpr float besideScreen = 100;
        const MonsterKillData& wanted = *instance->getMonsterKillData();
        const base::Rect& screen = instance->screenRect;
        MonsterSequence row;
        row.monsterTmplId = wanted.monsterId;
        row.amount = 1;
        row.emergeMode = wanted.emergeMode;
        // The place lies 100 units outside the visible edge. With a screen that starts at x 1000
        // and is 1200 wide, the monster comes in at 2300 on the right or at 900 on the left; its
        // depth is drawn from the whole height of the screen.
        const float x = wanted.isRight ? screen.x + screen.width + besideScreen : screen.x - besideScreen;
        const float depth = float(frandom_between(screen.y, screen.y + screen.height));
        section->spawnMonster(GameWorld::getInstance()->newId(ObjectKind::Monster), row, {x, depth}, 0);
    }

    bool onAvatarExit(GameAvatar* avatar, GameInstance* instance) const override {
        NormalInstanceLogic::onAvatarExit(avatar, instance);
        instance->clearMonsterDead_MK();
        return true;
    }
    void onInstanceFail(GameInstance* instance) const override { loseByHand(*instance); }
};

// A boss runs behind the avatar; each section passed is a part of the way.
struct ChaseInstanceLogic : NormalInstanceLogic {
    void onInit(GameAvatar* avatar, GameInstance* instance) const override {
        NormalInstanceLogic::onInit(avatar, instance);
        instance->setLogicCacheParam("passSectionCount", 0);
        instance->setLogicCacheParam("sectionSize", instance->getLogicParam("size", 0));
        // Both cache values are set before the watcher that reads them. Each event counts as one
        // section passed: with a size of 4, three events report 0.25, 0.5 and 0.75. A size of 0 or
        // less reports 0 instead of dividing by it. The closure holds a bare pointer to the
        // instance, so onAvatarExit() takes the watcher off again.
        instance->watchTarget(instance, ev::AddInstanceLeftTime, [instance] {
            const int passed = instance->getLogicCacheParam("passSectionCount").getIntValue() + 1;
            const int size = instance->getLogicCacheParam("sectionSize").getIntValue();
            instance->setLogicCacheParam("passSectionCount", passed);
            emit(*instance, ev::ChaseProgressPercent, size > 0 ? float(passed) / size : 0.f);
        });
    }

    bool onAvatarEnter(GameAvatar* avatar, GameInstance* instance) const override {
        NormalInstanceLogic::onAvatarEnter(avatar, instance);
        auto* view = BattleView::running();
        if (!view) return true;
        const auto real = [&](const char* name) { return instance->getLogicParam(name).getFloatValue(); };
        view->initChaseScene(real("speed"), real("time"), int(real("position")));
        view->createOverBrand(real("brandX"), real("brandY"), instance->getLogicParam("brandName").getStringValue());
        return true;
    }

    // The boss has its bite first; the run is over when that was seen.
    bool showFailedAnimation(GameInstance* instance) const override {
        // The watcher is set before the view is told to start, so that an end reported at once is
        // heard too. It takes itself off before it finishes the run, so that a second event can't
        // finish it twice.
        instance->watchTarget(instance, ev::chaseHandleFinish, [instance] {
            instance->unwatchTarget(instance, ev::chaseHandleFinish);
            instance->handleFinish();
        });
        if (auto* view = BattleView::running())
            view->chaseBoss(instance->getLogicParam("bossId", 0), instance->getAvatar()->getId(),
                            instance->getLogicParam("bossScale").getFloatValue(),
                            instance->getLogicParam("shadowScale").getFloatValue());
        return true;
    }

    bool onAvatarExit(GameAvatar* avatar, GameInstance* instance) const override {
        NormalInstanceLogic::onAvatarExit(avatar, instance);
        instance->unwatchTarget(instance, ev::AddInstanceLeftTime);
        // Covers a run that is left while the boss is still busy, when the watcher from
        // showFailedAnimation() hasn't yet taken itself off.
        instance->unwatchTarget(instance, ev::chaseHandleFinish);
        return true;
    }
};

// A floor of the tower: against the clock, with the health that the last floor has left.
struct ClimbInstanceLogic : NormalInstanceLogic {
    bool onAvatarEnter(GameAvatar* avatar, GameInstance* instance) const override {
        auto* account = avatar->getOwner();
        GameClimbTower* tower = account ? account->feature<AccountTower>().inBattle() : nullptr;
        setUpStage(*instance, &BattleView::initClimb);
        if (tower) {
            emit(*tower, ev::SurvivalInstanceStart,
                 {tower->getBattleTime(), getUIString("STR_CLIMB_INSTANCE_START_TIPS")});
            instance->startTimeLimitInstance(tower->getBattleTime());
            // The attributes are worked out first, because the health set below is a share of the
            // maximum. The tower keeps that share in parts of fullHp: with a maximum of 8000 and a
            // saved value of half of fullHp, the avatar starts at 4000.
            avatar->calcEffectAttributes();
            avatar->setShield(0);
            avatar->setHp(avatar->getMaxHp() * tower->getAvatarHp(avatar->getId()) / GameClimbTower::fullHp, true);
        }
        allowAutoFight(*avatar);
        if (!account) return true;
        for (const auto& [location, id] : account->getPartnerLocations()) {
            GamePartner* partner = account->getPartnerWithLocation(location);
            if (!partner) continue;
            // Without a tower the limit is 0. The limits are set before the view is asked to
            // create the partner.
            partner->reviveLimit = tower ? tower->getPartnerLifeCount() : 0;
            if (tower) emit(*tower, ev::PartnerShowReviveCount, *partner);
        }
        if (auto* view = BattleView::running()) view->createPartner(0.6f);
        return true;
    }
    void onInstanceFail(GameInstance* instance) const override { loseByHand(*instance); }
};

// The first lesson, with a strength that the player will only have much later.
// She comes alone, and meets whoever the lesson lends her.
struct GuideInstanceLogic : NormalInstanceLogic {
    void onInit(GameAvatar* avatar, GameInstance* instance) const override {
        getCurrentGameAccount()->setProbationPartners({});
        NormalInstanceLogic::onInit(avatar, instance);
    }
    bool onAvatarEnter(GameAvatar* avatar, GameInstance* instance) const override {
        setUpStage(*instance);
        const AnyValue& lesson = instance->getLogicParam("guideEffectTmplId");
        // If the parameter is no integer or the effect can't be given, the entry fails and no
        // stage bonus is given, though the stage itself has been set up by then.
        if (lesson.valueType() != value_t::Int ||
            !giveEffect(*avatar, lesson.getIntValue(), "ratio", instance->getLogicParam("ratio").getDoubleValue()))
            return false;
        return giveStageBonus(*avatar, *instance);
    }
    bool onAvatarExit(GameAvatar* avatar, GameInstance* instance) const override {
        // What the lesson lent is taken away before the ordinary exit. The story formation is
        // applied last, so that the account isn't left with the lesson's line-up.
        avatar->destroyTempSkills();
        endEffects(*avatar);
        NormalInstanceLogic::onAvatarExit(avatar, instance);
        auto* account = getCurrentGameAccount();
        account->applyFormation(account->getBattleFormation(storyFormation), storyFormation);
        return true;
    }
    // Replaces the ordinary handling of a win: the event is all that happens here, and without a
    // running battle view not even that.
    void onWinHandle(GameInstance* instance) const override {
        if (BattleView::running()) emit(*instance, ev::GuideInstanceEnd);
    }
    int getInstanceLogicType() const override { return RUN_GUIDE; }
};

struct ProbationAvatarLogic : NormalInstanceLogic {};

// The weapon on trial goes back.
struct ProbationWeaponLogic : NormalInstanceLogic {
    void onDestroy(GameAvatar* avatar, GameInstance*) const override {
        const GameWeapon* weapon = avatar->getGeneralWeapon();
        // The general weapon can be missing, or be one that isn't on trial; only a temporary one
        // may be destroyed.
        if (weapon && weapon->isTemporary()) GameWorld::getInstance()->destroyTemporaryGameWeapon(weapon->getId());
    }
};

}  // namespace

// The strings are the keys by which a run's data picks its mode, and stage_check.cpp compares some
// of them with logicType. A new name has to be changed in all these places. HeldGround isn't in
// the list because it is abstract.
void registerSpecialModes() {
    auto& modes = Strategies<InstanceLogic>::getInstance();
    modes.add<DefenseInstanceLogic>("DefenseInstanceLogic");
    modes.add<SurvivalInstanceLogic>("SurvivalInstanceLogic");
    modes.add<MonsterKillLogic>("MonsterKillLogic");
    modes.add<ChaseInstanceLogic>("ChaseInstanceLogic");
    modes.add<ClimbInstanceLogic>("ClimbInstanceLogic");
    modes.add<GuideInstanceLogic>("GuideInstanceLogic");
    modes.add<ProbationAvatarLogic>("ProbationAvatarLogic");
    modes.add<ProbationWeaponLogic>("ProbationWeaponLogic");
}

}  // namespace qd
