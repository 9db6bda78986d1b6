#include "hud/Gun/GunStageManager.h"

#include "Classes/Object/View/AnimationObject.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/GunInstanceConfigTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/UITools.h"
#include "core/random.h"
#include "rules/fighting/combat.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/BattleActionManager.h"
#include "world/combat/BattleAttack.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/strategies.h"

namespace {

const qd::GunInstanceSpellLogic* ruleOf(const qd::GunInstanceSpellObj& spell) {
    return qd::getStrategy<qd::GunInstanceSpellLogic>(spell.logicType);
}

}  // namespace

GunStageManager* GunStageManager::getRuningInstance() {
    if (!running) running = new GunStageManager;
    return running;
}

void GunStageManager::destroy() {
    if (running) std::exchange(running, nullptr)->release();
}

GunStageManager::~GunStageManager() { log("GunStageManager-removeEventListener: MonsterDie"); }

// --- The set-up ---

bool GunStageManager::initDataAndUI(GunStageType type) {
    config = hud::instance() ? hud::instance()->gunConfig : nullptr;
    if (!config) {
        logError("a stage at the gun names no gun");
        return false;
    }
    stageType = type;
    finished = firing = triggerHeld = specialAttack = stopped = false;
    canFire = true;
    attackType = gunAttackNormal;
    attackSeconds = -1;
    score = killCount = combinationsStarted = beamSkeletonId = 0;
    look = normalLook();

    raise(ev::ResetGunCoolingTimeEvent);
    hearBattle();
    buildGun(*BattleField::running->sceneNode());
    initAllSpell();
    readStreakTiers();
    if (stageType == gunStageIntegral) resetCombinationInfo();
    return true;
}

SwitchGunData GunStageManager::normalLook() const {
    return {config->aniAttack, config->attackEffectResourceId, config->aniAttackEffectEnemy,
            config->aniAttackEffectGround};
}

void GunStageManager::buildGun(Node& scene) {
    const Weak<GunStageManager> self = this;
    gun = createSkeleton(config->weaponResourceId);
    if (!gun) gun = make<SkeletonNode>(nullptr);
    gun->setPosition(Director::get().getWindowSize().width / 2, config->weaponUIHeight);
    gun->schedule("manager", [self](float seconds) { self ? self->update(seconds) : void(); });
    gun->onEvent = [self](int, const SkeletonEvent& cue) {
        if (self && !self->stopped && cue.name == "onAttack") self->shoot();
    };
    gun->onComplete = [self](int, int) {
        if (!self) return;
        if (self->firing && !self->stopped) {
            self->playGun(self->look.attackAnimation);
        } else if (self->canFire) {
            self->playGun(self->config->aniStand);
        }
    };
    scene.addChild(gun, 2);
    playGun(config->aniStand, true);

    aim = newWidget<AimSightUI>();
    scene.addChild(aim, 3);
    aim->initData();
    aim->setScale(2);
    followPointer(scene);
}

// A press on the field turns the gun there and fires until it ends; moving on, it aims more finely.
void GunStageManager::followPointer(Node& scene) {
    const Weak<GunStageManager> self = this;
    auto* pointer = make<TouchListener>();
    pointer->onTouchBegan = [self](Touch& touch) {
        const bool isByKey = touch.finger < 0;  // a button's, which may be hidden
        if (!self || isByKey || !BattleField::running->hands().takesInput()) return false;
        self->wayToTurn = touch.now - self->aim->toWorldFromAnchor({});
        BattleField::running->hands().onStartShot();
        return true;
    };
    pointer->onTouchMoved = [self](Touch& touch) {
        if (self && BattleField::running->hands().takesInput())
            self->wayToTurn = self->wayToTurn + touch.now - touch.previous;
    };
    pointer->onTouchEnded = pointer->onTouchCancelled = [](Touch&) { BattleField::running->hands().onCancelShot(); };
    Node* ear = make<Node>();  // hears the end of a press also while the battle pauses
    scene.addChild(ear);
    Input::get().add(pointer, ear);
}

void GunStageManager::turn(float seconds) {
    const float most = config->outerRingCameraMoveSpeedX * 60 * seconds, left = wayToTurn.length();
    if (left < 1 || !hud::instance() || !BattleField::running->standstill().isCameraFree()) return;
    const Vec2 step = wayToTurn * std::min(1.f, most / left);
    wayToTurn = wayToTurn - step;
    const qd::CameraMove move = BattleField::running->landscape().moveCamera({step.x, step.y});
    emit(*hud::instance(), qd::ev::SetAimPosEvent, qd::Point2D{move.aim});
}

void GunStageManager::playGun(Str animation, bool loop) {
    if (gun) gun->setAnimation(0, animation, loop);
}

void GunStageManager::hearBattle() {
    listeners.clear();
    listen(listeners, ev::MachineGunAttackEvent, [this] { playGun(look.attackAnimation); });
    listen(listeners, ev::MachineGunMoveEvent, [this](qd::GamePosition& to) {
        if (gun) gun->setX(ConvertFromGameSpaceToWorldSpace(to).x);
    });
    listen(listeners, qd::ev::SetAimPosEvent, [this](qd::Point2D& onField) {
        if (aim) aim->addPosition(Vec2(onField));
    });
    listen(listeners, ev::ToWeaponMaxtemperatureEvent, [this] {
        canFire = firing = false;
        playGun(config->aniOverHeated, true);
    });
    listen(listeners, ev::ToWeaponCanAttacktemperatureEvent, [this] {
        canFire = true;
        playGun(config->aniStand);
        followTrigger();
    });
    listen(listeners, ev::onDeliverGunInstacneSpellEvent, [this](int& index) { actOn(index); });
    listen(listeners, ev::addCombinationExternScoreEvent, [this](int& bonus) {
        addScore(bonus);
        raise(ev::GunStageSetExternScoreUIEvent, bonus);
    });
    listen(listeners, qd::ev::MonsterDie, [this](qd::GameMonster& dead) { countKill(dead); });
    listen(listeners, qd::ev::DefenceSuccessEvent, [this] { finished = true; });
    listen(listeners, qd::ev::ResultFail, [this] {
        canFire = firing = triggerHeld = false;
        playGun(config->aniDeath);
    });
    listen(listeners, qd::ev::InstanceFinished, [this](qd::GameInstance& instance) {
        firing = triggerHeld = false;
        finished = true;
        if (aim) aim->setVisible(false);
        emit(instance, qd::ev::RacingPoint, int{score});
    });
    listen(listeners, ev::TimePause, [this] {
        if (gun) gun->pause();
    });
    listen(listeners, ev::Resume, [this] {
        if (gun) gun->resume();
    });
}

void GunStageManager::initAllSpell() {
    raise(ev::InitGunInstanceSpellEvent);
    for (const auto& spell : config->GunInstanceSpellObjs) {
        if (const auto* rule = ruleOf(spell)) rule->init();
    }
}

void GunStageManager::readStreakTiers() {
    streakTiers.clear();
    const auto* tiers = qd::getTemplate<qd::CommonDictTemplate>(config->continuousKillDictId);
    if (!tiers) return;
    tiers->dict.forEach([this](const qd::AnyValue& kills, const qd::AnyValue& bonus) {
        streakTiers.emplace_back(kills.getIntValue(), bonus.getFloatValue());
        return false;
    });
}

// --- Firing ---

void GunStageManager::obey(const qd::GunOrder& order) {
    if (!config) return;
    switch (order.what) {
        case qd::GunOrder::startFire:
            triggerHeld = true;
            return startFire();
        case qd::GunOrder::stopFire:
            triggerHeld = false;
            return stopFire();
        case qd::GunOrder::resetCoolingTime:
            return resetCoolingTime();
        case qd::GunOrder::changeAttack:
            beamSkeletonId = order.laserResId;
            beamAnimation = order.laser;
            return changeAttack(static_cast<GunStageAttackType>(order.attackType),
                                {order.attack, order.effectResId, order.hitEnemy, order.hitGround}, order.seconds,
                                order.announce);
    }
}

void GunStageManager::setFiring(bool on) {
    if (!canFire || specialAttack || stopped) return;
    firing = on;
    on ? raise(ev::MachineGunAttackEvent) : raise(ev::MachineGunStopAttackEvent);
}

void GunStageManager::resetCoolingTime() {
    raise(ev::ResetGunCoolingTimeEvent);
    canFire = true;
    firing = firing && specialAttack;
    followTrigger();
}

// Whoever still holds the trigger when the gun works again needn't let go first.
void GunStageManager::followTrigger() {
    if (triggerHeld) startFire();
}

void GunStageManager::actOn(int index) {
    if (index < 0 || index >= std::ssize(config->GunInstanceSpellObjs)) return;
    const qd::GunInstanceSpellObj& spell = config->GunInstanceSpellObjs[index];
    if (const auto* rule = ruleOf(spell)) rule->actOn(&spell);
}

void GunStageManager::changeAttack(GunStageAttackType type, const SwitchGunData& data, float seconds, bool autoFire) {
    // The trigger's release isn't heard during a special attack, and the gun would never begin to cool.
    if (autoFire) stopFire();
    attackType = type;
    look = data;
    attackSeconds = seconds;
    attackElapsed = 0;
    specialAttack = firing = autoFire;
    proShowEffect();
    if (autoFire) raise(ev::MachineGunAttackEvent, true);
}

void GunStageManager::proShowEffect() {
    if (beam) beam->removeFromParent();
    SkeletonNode* shown = beamSkeletonId && gun && aim ? createSkeleton(beamSkeletonId) : nullptr;
    beam = shown;
    if (!shown) return;
    shown->setAnimation(0, beamAnimation, true);
    shown->setPosition(gun->getX(), gun->getY() + 0.6 * (aim->getY() - gun->getY()));
    shown->setScaleX(2);
    aim->getParent()->addChild(shown, 1);
}

void GunStageManager::update(float seconds) {
    turn(seconds);
    if (attackSeconds != -1 && (attackElapsed += seconds) > attackSeconds) {
        beamSkeletonId = 0;
        changeAttack(gunAttackNormal, normalLook(), -1, false);
        playGun(config->aniStand);
        followTrigger();
    }
    if ((streakTimer += seconds) > config->continuousKillTime) {
        killCount = 0;
        raise(ev::GunStageSetSkillNumEvent, GunStreak{});
    }
    if (aim) aim->showAimImage(!enemiesInSight().empty());
}

std::vector<qd::Ref<qd::GeneralGameObject>> GunStageManager::enemiesInSight() const {
    const qd::GameScene* scene = BattleField::running ? BattleField::running->getCurrentGameScene() : nullptr;
    if (!scene || !aim || !hud::avatar()) return {};
    return scene->getBattleObjectList(
        qd::GetEnemiesBySkewDirection{hud::avatar(), aim->getAimGamePosition(), config->attackRadius, groundFactor});
}

void GunStageManager::shoot() {
    OptionManager::playEffect(config->gunAttackSound.c_str());
    if (attackType == gunAttackNormal) raise(ev::AddOverloadProgressEvent);
    const auto enemies = enemiesInSight();
    if (enemies.empty()) return playAttackEffect(nullptr);
    if (attackType == gunAttackLaser) {
        for (const auto& enemy : enemies) attackOneEnemy(*enemy);
    } else {
        attackOneEnemy(**std::ranges::min_element(enemies, {}, [](const auto& e) { return e->getGamePosition().z; }));
    }
}

void GunStageManager::attackOneEnemy(qd::GeneralGameObject& enemy) {
    const qd::GameWeapon* weapon = hud::avatar()->getCurrentWeapon();
    if (!weapon) return;
    auto attack = std::make_unique<qd::GunAttack>(hud::avatar(), &enemy, weapon);
    attack->setHitEffect(weapon->getTemplate()->hitResId, weapon->getTemplate()->hitAction);
    attack->setPlayEffect(false);
    qd::BattleActionManager::getInstance()->addAction(attack.release());
    playAttackEffect(&enemy);
}

void GunStageManager::playAttackEffect(const qd::GeneralGameObject* enemy) {
    if (!enemy) {
        if (aim) playOnce(aim->getParent(), look.hitSkeletonId, look.groundHitAnimation, aim->getPosition());
    } else if (AnimationObject* view = BattleField::running->views().getAnimationObjectById(enemy->getId())) {
        playOnce(view, look.hitSkeletonId, look.enemyHitAnimation, view->getBoneNodePosition("attachFront"));
    }
}

// --- The score ---

int GunStageManager::getRewardIndex(int kills) const {
    return std::min<int>(2, std::ranges::count_if(streakTiers, [&](const auto& tier) { return tier.first <= kills; }));
}

float GunStageManager::getRewardPer(int kills) const {
    float best = 0;
    for (const auto& [from, bonus] : streakTiers) {
        if (from <= kills) best = std::max(best, bonus);
    }
    return best;
}

void GunStageManager::countKill(const qd::GameMonster& dead) {
    const bool escaped = !dead.endReached;
    if (finished || escaped) return;
    streakTimer = 0;
    ++killCount;
    raise(ev::GunStageSetSkillNumEvent, GunStreak{killCount, getRewardIndex(killCount)});
    updateCombinationInfo(dead.getTmplId());
    const float worth = dead.getTemplate()->killScore * (1 + getRewardPer(killCount - 1));
    addScore(static_cast<int>(score + worth) - score);  // 1.05 times 100 is a hair less than 105
}

void GunStageManager::addScore(int points) {
    if (finished) return;
    score += points;
    raise(ev::GunStageSetScoreEvent, int{score});
}

// The kinds keep the order of their list; a coin decides on each, until four rounds have not been enough.
void GunStageManager::resetCombinationInfo() {
    const auto& tiers = config->combinationExternScoreDict;
    const auto& kinds = config->combinationMonsterDict;
    combination.clear();
    combinationIndex = 0;
    if (tiers.empty() || kinds.empty()) return;
    const bool harder = ++combinationsStarted > config->combinationSimpleCount && tiers.size() > 1;
    const auto [length, bonus] = tiers[harder];
    if (length <= 0) return;
    for (size_t i = 0; std::ssize(combination) < length; ++i) {
        if (i / kinds.size() >= 4 || qd::random_between(0, 1) == 1) combination.push_back(kinds[i % kinds.size()]);
    }
    raise(ev::updateCombinationExternScore, int{bonus});
    raise(ev::updateCombinationArray, combination);
}

void GunStageManager::updateCombinationInfo(int monsterTmplId) {
    if (combination.empty() || combination[combinationIndex] != monsterTmplId) return;
    if (++combinationIndex == std::ssize(combination)) return resetCombinationInfo();
    raise(ev::updateCombinationIndex, int{combinationIndex});
}
