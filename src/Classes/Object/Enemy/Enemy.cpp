#include "Classes/Object/Enemy/Enemy.h"

#include <algorithm>

#include "Classes/Object/Enemy/MonsterHp.h"
#include "Classes/Object/Enemy/enemy_groups.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "core/GameObjectManager.h"
#include "core/clock.h"
#include "hud/BattleUILayer.h"
#include "hud/Field/EffectIconUI.h"
#include "rules/fighting/monster_life.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameEffect.h"
#include "world/events.h"

Enemy* Enemy::create(qd::Id monsterId, int skeletonId) {
    const auto monster = qd::findObject<qd::GameMonster>(monsterId);
    if (!monster) return nullptr;
    auto* enemy = make<Enemy>(*monster, skeletonId);
    enemy->prepare(enemyGroups());
    return enemy;
}

Enemy::Enemy(qd::GameMonster& monster, int skeletonId)
    : AnimationObject(SkeletonResourceManager::getInstance()->getSkeletonResource(skeletonId)),
      isBreakable(monster.getTemplate()->breakable),
      templateBreakable(isBreakable),
      monsterId(monster.getId()),
      idText(monster.getStringId()),
      resourceId(skeletonId),
      dropListId(monster.getTemplate()->dropListId),
      lastWoundTime(qd::GetBattleTime()),
      feedback(*this, monsterId),
      hitSpark(Sprite::create()) {
    qd::TraceLog("Enemy::Enemy(), %s", idText.c_str());
    const qd::MonsterTemplate& record = *monster.getTemplate();
    setCastBeforeTime(monster.getCastBeforeTime());
    setGameBoxPosition({record.gameBoxPositionX, record.gameBoxPositionY});
    setGameBoxSize(CollisionBoxSize::of(monster.getBoxSize()));
    setBlockSize(CollisionBoxSize::of(monster.getBlockSize()));
    setFloatHeight(record.floatHeight);
    passOpacityOn();
    constexpr int hitSparkTag = 999;
    addChild(hitSpark, 1, hitSparkTag);
    subscribeEvents();
}

Enemy::~Enemy() { qd::TraceLog("Enemy::~Enemy(), %s", idText.c_str()); }

void Enemy::prepare(const AnimationGroups& groups) {
    setAnimationCollection(groups);
    initAnimationHandlers();
    updateAttackRange();
    faceAsOriented();
}

void Enemy::initAnimationHandlers() {
    for (const char* group :
         {"stand", "standWound", "standWounded", "walk", "walkJump", "run", "attack", "stun", "creepEnter", "appear",
          "specialEnter", "death", "deathFly", "deathFly1", "deathExplosion", "runAway", "fleeLoop", "fleeEnd"})
        installGroupHandler(group, std::string("EnemyAnimationGroup_") + group);
    installGroupHandler("stand1", "EnemyAnimationGroup_stand");
    installGroupHandler("walk1", "EnemyAnimationGroup_walk");
    installGroupHandler("walkWounded", "EnemyAnimationGroup_walk");
    installAnimationHandler("stun", "EnemyAnimation_stun");
    installEventHandler("onChangeCollisionState", "EnemyAnimationEvent_onChangeCollisionState");
    installEventHandler("onAttack", "EnemyAnimationEvent_onAttack");
    if (const auto* monster = getGameMonster()) installHandlerTemplates(monsterId, monster->getTmplId());
}

// --- Events ---

void Enemy::subscribeEvents() {
    const auto ofMyMonster = [this](auto event, auto act) {
        listen(listeners, event, [this, act](qd::GeneralGameObject& fighter) {
            if (fighter.getId() == monsterId) act();
        });
    };
    const auto whenHit = [this](auto event, auto act) {
        listen(listeners, event, [this, act](qd::BattleAttack& attack) {
            if (feedback.isTargetOf(attack)) act(attack);
        });
    };

    ofMyMonster(qd::ev::MonsterEnterState, [this] { onEnterState(getEnemyState()); });
    ofMyMonster(qd::ev::MonsterExitState, [this] {
        if (getEnemyState() == qd::MONSTERSTATE_STUN) removeStunEffect();
    });
    ofMyMonster(qd::ev::MonsterLandDeath, [this] { die(0); });
    ofMyMonster(qd::ev::PlayWoundAnimation, [this] {
        if (isActive() && getEnemyState() != qd::MONSTERSTATE_SWITCHPHASE) woundAnimation();
    });

    whenHit(qd::ev::AttackDamageCommited, [this](qd::BattleAttack& attack) { onAttackDamageCommited(attack); });
    whenHit(qd::ev::AttackEnd, [this](qd::BattleAttack& attack) {
        if (attack.getDamage() > 0) scrollingJam();
        if (attack.getTarget()->getFlag("damageImmune")) feedback.unhurt();
    });
    feedback.subscribe(listeners, "DamageImmuneEffectLogic");
    for (const auto& change : {qd::ev::GameEffectActivated, qd::ev::GameEffectCancelled, qd::ev::GameEffectFinished,
                               qd::ev::GameEffectDispelled})
        listen(listeners, change, [this](qd::GameEffect& effect) {
            if (effect.getHolder() && effect.getHolder() == getGameMonster()) showIconOf(effect.infoTmplId);
        });

    listen(listeners, qd::ev::MonsterHpChanged, [this](qd::HpChanged& change) {
        if (change.gId == monsterId) onHpChanged(change);
    });
    listen(listeners, qd::ev::MonsterExternGrooveChanged, [this](qd::IdAmount& groove) {
        if (groove.id == monsterId) updateExternGroove(groove.amount);
    });
    listen(listeners, qd::ev::UpdateGeneralGameObjectPosition, [this](qd::IdPosition& at) {
        if (at.id == monsterId) feedback.place({at.x, at.y, at.z});  // handed back, it would lose its previous place
    });
    listen(listeners, qd::ev::UpdateOrientation, [this](qd::IdInt& facing) {
        if (facing.id == monsterId) setOrientation(facing.value);
    });
    listen(listeners, qd::ev::CastingSpell, [this](qd::Casting& casting) {
        const auto spell = qd::findObject<qd::GameSpell>(casting.spellId);
        if (spell && spell->getOwner() && spell->getOwner()->getId() == monsterId) onCastingSpell(*spell);
    });
    listen(listeners, qd::ev::ImprisonHappened, [this](qd::Vine& vine) { onImprisonHappened(vine); });
    listen(listeners, qd::ev::ImprisonOverTimeHappened,
           [this](qd::AnyDict& vine) { onImprisonOverTimeHappened(vine); });
    listen(listeners, ev::AvatarDie, [this] {
        if (getEnemyState() == qd::MONSTERSTATE_FOLLOW) stand();
    });
}

// An attack has no line here: it comes as "CastingSpell".
void Enemy::onEnterState(qd::MonsterState state) {
    switch (state) {
        case qd::MONSTERSTATE_STAND:
        case qd::MONSTERSTATE_IDLE:
            return onStand();
        case qd::MONSTERSTATE_FOLLOW:
        case qd::MONSTERSTATE_ROAM:
            return walkAnimation();
        case qd::MONSTERSTATE_DEATH:
            return onDeath();
        case qd::MONSTERSTATE_STUN:
            return stunAnimation();
        case qd::MONSTERSTATE_SWITCHPHASE:
            return onSwitchPhase();
        case qd::MONSTERSTATE_FLEE:
            return void(playAnimation("fleeEnd"));
        case qd::MONSTERSTATE_SLUGGISH:
            return void(playAnimation("run"));
        case qd::MONSTERSTATE_RUNAWAY:
            return void(playAnimation("runAway"));
        default:
            return;
    }
}

void Enemy::onStand() {
    isBreakable = templateBreakable;
    if (std::exchange(tookOff, false)) {
        setCollisionState(true);
        setVisible(true);
    }
    standAnimation();
}

void Enemy::onCastingSpell(qd::GameSpell& spell) {
    const qd::SpellTemplate& record = *spell.getTemplate();
    isBreakable = record.breakDown;
    playSpell(&spell, record.animationTimeScale > 0 ? record.animationTimeScale : 1);
}

// Only the end of a move ends an attack. Without a move, as after a spell that failed, nothing would.
void Enemy::giveUpIdleAttack() {
    const qd::MonsterState state = getEnemyState();
    const AnimationGroupState& group = *getAnimationGroupState(mainTrack);
    const bool isInMove = group.isRunning() && (group.spellId || group.name == "jumpOnLamppost");
    if (isVisible() && !isInMove && (state == qd::MONSTERSTATE_ATTACK || state == qd::MONSTERSTATE_SWITCHPHASE))
        stand();
}

// --- Its monster ---

qd::GameMonster* Enemy::getGameMonster() const { return qd::findObject<qd::GameMonster>(monsterId); }

namespace {

// What the monster answers, or nothing when it is gone.
template <class Question>
auto ask(const Enemy& enemy, Question question) {
    qd::GameMonster* monster = enemy.getGameMonster();
    using Answer = std::decay_t<std::invoke_result_t<Question, qd::GameMonster&>>;
    return monster ? Answer(std::invoke(question, *monster)) : Answer{};
}

}  // namespace

qd::MonsterState Enemy::getEnemyState() const { return ask(*this, &qd::GameMonster::getMonsterState); }
int Enemy::getEnemyType() const { return ask(*this, &qd::GameMonster::getMonsterType); }
bool Enemy::isActive() const { return ask(*this, &qd::GameMonster::isActive); }
bool Enemy::isControlled() const { return ask(*this, &qd::GameMonster::isControlled); }
float Enemy::getHP() const { return ask(*this, &qd::GameMonster::getHp); }
float Enemy::getMaxHP() const { return ask(*this, &qd::GameMonster::getMaxHp); }
float Enemy::getMass() const { return ask(*this, &qd::GameMonster::mass); }
bool Enemy::getCollisionState() const { return ask(*this, &qd::GameMonster::getCollisionState); }
qd::GamePosition Enemy::getGamePosition3D() const { return ask(*this, &qd::GameMonster::getGamePosition); }
// A phase's spell that plays nothing leaves the last move running, whose cues still mean their own spell.
qd::GameSpell* Enemy::getCurrentSpell() {
    const AnimationGroupState& group = *getAnimationGroupState(mainTrack);
    const bool isOutlasting = getEnemyState() == qd::MONSTERSTATE_SWITCHPHASE && group.isRunning();
    qd::GameSpell* shown = isOutlasting ? group.getSpell() : nullptr;
    if (shown) return shown;
    return ask(*this, &qd::GameMonster::castingSpell);
}

qd::GameSpell* Enemy::getNextSpell() const { return ask(*this, &qd::GameMonster::nextSpell); }
uint64_t Enemy::getLastCastTime() const { return ask(*this, &qd::GameMonster::getLastCastTime); }
bool Enemy::checkSpellCooldown() const { return ask(*this, &qd::GameMonster::checkGameSpellCooldown); }
qd::Range2D Enemy::getMinimalCastRange() const { return ask(*this, &qd::GameMonster::defaultCastRange); }
qd::Range2D Enemy::getAttackRange() const { return ask(*this, &qd::GameMonster::getCastRange); }

qd::GameOrientation Enemy::getOrientation() const {
    const auto* monster = getGameMonster();
    return monster ? monster->getOrientation() : orientation;
}

qd::GameOrientation Enemy::getOriginalOrientation() const {
    const auto* monster = getGameMonster();
    return monster ? monster->getOriginalOrientation() : originalOrientation;
}

float Enemy::getSpeed() const {
    return ask(*this, [](qd::GameMonster& monster) { return monster.getNumber("speed"); });
}

qd::GameSpell* Enemy::findSpell(uint32_t tmplId) const {
    return ask(*this, [tmplId](qd::GameMonster& monster) { return monster.findGameSpell(tmplId); });
}

void Enemy::changeState(qd::MonsterState state) {
    if (auto* monster = getGameMonster(); monster && monster->isLive()) monster->setMonsterState(state);
}

// One that is held only looks like it.
void Enemy::stand() {
    auto* monster = getGameMonster();
    if (!monster || !monster->isLive()) return;
    monster->stand();
    if (monster->isBeExternalControl()) standAnimation();
}

void Enemy::attack(qd::Id targetId) {
    if (isActive()) getGameMonster()->attack(targetId);
}

void Enemy::setHP(float hp) {
    if (auto* monster = getGameMonster()) monster->setHp(hp, true);
}

void Enemy::setSpeed(float speed) {
    if (auto* monster = getGameMonster()) monster->setSpeed(speed);
}

void Enemy::setCurrentSpell(qd::GameSpell* spell) {
    if (auto* monster = getGameMonster()) monster->castingSpell = spell;
}

void Enemy::setNextSpell(qd::GameSpell* spell) {
    if (auto* monster = getGameMonster()) monster->setNextSpell(spell);
}

void Enemy::setAttackRange(const qd::Range2D& range) {
    if (auto* monster = getGameMonster()) monster->setCastRange(range);
}

void Enemy::updateAttackRange() {
    if (auto* monster = getGameMonster()) monster->refreshCastRange();
}

void Enemy::commitAttack() {
    if (auto* monster = getGameMonster()) qd::commitAttack(*monster);
}

void Enemy::commitBiteAttack() {
    if (auto* monster = getGameMonster()) qd::commitBiteAttack(*monster);
}

// --- Place ---

void Enemy::setGamePosition(const qd::GamePosition& place) {
    auto* monster = getGameMonster();
    if (!monster || monster->positionLocked) return;
    feedback.place(place);
    monster->setGamePosition(place);
}

void Enemy::setPosition(const Vec2& at) {
    if (!ask(*this, &qd::GameMonster::positionLocked)) AnimationObject::setPosition(at);
}

void Enemy::face(float x) {
    auto* monster = getGameMonster();
    if (monster && x != monster->getGamePosition().x)
        monster->setOrientation(x < monster->getGamePosition().x ? -1 : 1);
}

void Enemy::takeOff() {
    tookOff = true;
    setCollisionState(false);
}

void Enemy::setOriginalOrientation(qd::GameOrientation facing) {
    if (auto* monster = getGameMonster()) monster->setOriginalOrientation(facing);
}

void Enemy::setOrientation(qd::GameOrientation) { faceAsOriented(); }
void Enemy::setGamePosition3D(const qd::GamePosition& place) { setFloatHeight(place.y); }
qd::GamePosition Enemy::getGameBoxWorldPosition() { return boxWorldPositionOn(*this); }

void Enemy::setCollisionState(bool on) {
    if (auto* monster = getGameMonster()) monster->setCollisionState(on);
}

// --- Animations ---

bool Enemy::playIfKnown(const std::string& name) {
    const AnimationGroup* group = getAnimationGroup(name);
    return group && !group->list.empty() && hasAnimation(group->list.front()) && playAnimation(name);
}

void Enemy::standAnimation() { playAnimation(ask(*this, &qd::GameMonster::isStandWounded) ? "standWounded" : "stand"); }

void Enemy::walkAnimation() {
    if (ask(*this, &qd::GameMonster::isSevereWounded) && playIfKnown("walkWounded")) return;
    playAnimation("walk");
}

void Enemy::woundAnimation() {
    if (!isControlled()) playAnimation("standWound");
}

void Enemy::stunAnimation() {
    playAnimation("stun");
    addStunEffect();
}

void Enemy::specialEnterCompeteCallBack(int reason) {
    if (const auto callback = specialEnterCallback) callback(reason);
}

// --- What it carries ---

void Enemy::showExternGroove() {
    const auto* monster = getGameMonster();
    if (!monster || !monster->isLive()) return hideExternGroove();
    if (externGrooveBar) {
        constexpr float hudScale = 2;
        externGrooveBar->setPosition(toWorld(getBoneNodePosition("attachHead") - Vec2(0, 50)) * (1 / hudScale));
        return externGrooveBar->setVisible(true);
    }
    BattleUILayer* hud = BattleField::running ? BattleField::running->getUILayer() : nullptr;
    if (!hud || monster->getExternGrooveType() != 1) return;
    externGrooveBar = make<BossHp2>(0, 6);
    externGrooveBar->updateHp(monster->getExternGroovePercent());
    externGrooveBar->setAnchorPoint({0.5f, 0});
    hud->addChild(externGrooveBar);
}

void Enemy::hideExternGroove() {
    if (externGrooveBar) externGrooveBar->removeFromParent();
    externGrooveBar = nullptr;
}

void Enemy::updateExternGroove(float percent) {
    if (externGrooveBar) externGrooveBar->updateHp(percent);
}

void Enemy::addMonsterEffectIcon(int effectInfoId) {
    if (!effectIconRow) {
        effectIconRow = make<EffectIconUI>();
        if (!effectIconRow) return;
        addChild(effectIconRow);
    }
    effectIconRow->addItem(effectInfoId);
}

void Enemy::removeMonsterEffectIcon(int effectInfoId) {
    if (effectIconRow) effectIconRow->removeItem(effectInfoId);
}

// Several may have given it the same buff.
void Enemy::showIconOf(uint32_t buff) {
    if (!buff) return;
    const auto& effects = getGameMonster()->getGameEffectList();
    const bool isOn = std::ranges::any_of(effects, [buff](const auto& effect) { return effect->infoTmplId == buff; });
    isOn ? addMonsterEffectIcon(static_cast<int>(buff)) : removeMonsterEffectIcon(static_cast<int>(buff));
}

void Enemy::showMonsterEffectIcon() {
    if (!effectIconRow) return;
    effectIconRow->setVisible(getEnemyState() != qd::MONSTERSTATE_DEATH);
    effectIconRow->setPosition(getBoneNodePosition("attachHead"));
    effectIconRow->setScaleX(std::copysign(effectIconRow->getScaleX(), getScaleX()));  // it is never read mirrored
}

void Enemy::update(float dt) {
    if (!getGameMonster() || frozen) return;
    const Ref<Node> kept = this;
    AnimationObject::update(dt);
    giveUpIdleAttack();
    if (kickFlyGroundY && getShadow()) getShadow()->setPosition(0, *kickFlyGroundY - getY());
    showMonsterEffectIcon();
    if (Node* mark = getChildByName("headSpine")) mark->setPosition(getBoneNodePosition("attachHead") - Vec2(0, 150));
    if (deathAction && deathAction->isDone()) destroy();
}
