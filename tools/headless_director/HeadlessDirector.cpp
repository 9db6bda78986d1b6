#include "headless_director/HeadlessDirector.h"

#include <algorithm>

#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/SceneTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/GameAccount.h"
#include "core/GameObjectManager.h"
#include "headless_director/casts.h"
#include "rules/fighting/combat.h"
#include "rules/fighting/monster_life.h"
#include "rules/fighting/partner_life.h"
#include "rules/fighting/shots.h"
#include "rules/modes/battle_course.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/GameTemporaryWeapon.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameAction.h"
#include "world/combat/GameBullet.h"
#include "world/combat/GameSpell.h"
#include "world/combat/GameSpellThrowObject.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/BeTree.h"
#include "world/monster/GameBoss.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"
#include "world/strategies.h"

namespace qd {

namespace {

// How long the views take, in ms.
constexpr int entryPause = 200;
constexpr int weaponPreparing = 300;
constexpr int castBlow = 300, castEnd = 600;
constexpr int deathShown = 2200, fleeShown = 600;
constexpr int gettingUp = 500;
constexpr int avatarDying = 1000;
constexpr int effectEvent = 300, effectEnd = 600;
constexpr int thrownObjectFlight = 500;
constexpr int chaseEnd = 1000;
constexpr int countdownPrompt = 5000;

constexpr float screenWidth = 1920, avatarOnScreen = 640;

GameWorld& world() { return *GameWorld::getInstance(); }

}  // namespace

HeadlessDirector::HeadlessDirector(base::ManualClock& clock) : clock(clock) {
    listen();
    listenToWeapon();
    listenToEnemies();
    listenToFriends();
    listenToModes();
}

HeadlessDirector::~HeadlessDirector() = default;

template <class Payload, class Handler>
void HeadlessDirector::on(Ev<Payload> event, Handler handler) {
    listeners.on<Payload>(event.name, [handler](Payload* data) {
        if constexpr (std::is_invocable_v<Handler>)
            handler();
        else if (data)
            handler(*data);
    });
}

// Time.

void HeadlessDirector::after(int ms, std::function<void()> run) {
    due.push_back({++asked, {time + ms, std::move(run)}});
}

void HeadlessDirector::step(int ms) {
    clock.advance(ms / 1000.0);
    world().update(float(ms) / 1000);
    const GameInstance* instance = getInstance();
    if (instance && instance->isPaused()) return;
    time += ms;
    if (walkingIn) walkIn();
    if (finger.down) holdTrigger();
    runDue();
    if (GameInstance* running = getInstance()) running->onMoveCamera(float(ms) / 1000);
}

// The earliest first, then in the order of asking; what is asked for meanwhile has its turn too.
void HeadlessDirector::runDue() {
    while (true) {
        const auto next =
            std::ranges::min_element(due, {}, [](const auto& d) { return std::pair(d.second.at, d.first); });
        if (next == due.end() || next->second.at > time) return;
        const auto run = std::move(next->second.run);
        due.erase(next);
        run();
    }
}

// Coming and going.

GameInstance* HeadlessDirector::getInstance() const { return findObject<GameInstance>(instance); }
GameAvatar* HeadlessDirector::avatar() const { return findObject<GameAvatar>(hero); }

void HeadlessDirector::enter(Id instance, GameAvatar* avatar) {
    this->instance = instance;
    hero = avatar->getId();
    over = false;
    localCount = 0;
    GameInstance* run = getInstance();
    if (!run) return;
    run->enterInstance(avatar);
    run->setPauseLevel(0);
}

void HeadlessDirector::close() {
    due.clear();
    finger = {};
    walkingIn = false;
    if (GameInstance* instance = getInstance()) leaveStage(*instance);
    this->instance = 0;
}

void HeadlessDirector::listen() {
    on(ev::EnterInstance, [this](Id& id) {
        if (auto* account = getCurrentGameAccount()) enter(id, account->getCurrentGameAvatar());
    });
    on(ev::getCurrentScreenRect, [this](GameInstance& instance) {
        const GameAvatar* fighter = avatar();
        const GameScene* scene = instance.getCurrentScene();
        if (!fighter || !scene) return;
        instance.screenRect = {std::max(0.0f, fighter->getGamePosition().x - avatarOnScreen), scene->getGroudDown(),
                               screenWidth, scene->getGroudUp() - scene->getGroudDown()};
    });
    on(ev::LocalHeartbeat, [this] { ++localCount; });
    on(ev::InstanceFinished, [this](GameInstance&) { after(0, [this] { finish(); }); });
}

// The result screen: drops fall and are collected, then the battle is reported.
void HeadlessDirector::finish() {
    GameInstance* instance = getInstance();
    GameAvatar* fighter = avatar();
    if (!instance || !fighter) return;
    const bool won = instance->getState() == INSTANCE_WON;
    concludeStage(*instance);
    if (won) {
        instance->createDropBoxItems(fighter->getGamePosition());
        fighter->autoCollectInstanceAllDropItem();
    }
    over = true;
    BattleEntranceData end;
    end.stageId = instance->getStageTemplate()->tmplId;
    end.instanceId = this->instance;
    end.isWin = end.isEnd = won;
    end.cancel = false;
    end.localCount = localCount;
    instance->forEachGamePartner([&](GamePartner* partner) { end.partnerIds.push_back(partner->getId()); });
    reportStageEnd(world().getBattleEntranceData().logicName, end);
}

// The avatar's entry.

void HeadlessDirector::placeAvatar(float x) {
    GameAvatar* fighter = avatar();
    if (!fighter) return;
    std::vector<GameWeapon*> weapons;
    for (const auto& weapon : fighter->getGameWeaponList()) {
        weapon->setRunning(false);
        weapon->setBulletCount(weapon->getAmmunitionCap());
        weapons.push_back(weapon);
    }
    emit(*fighter, ev::UseSpecifyWeapon, weapons);
    if (!weapons.empty()) fighter->setCurrentWeapon(weapons.front(), true, true);
    qd::placeAvatar(*fighter, *getInstance(), x);
}

void HeadlessDirector::initEnteringVelocity(Point2D destination) {
    walkTo = destination.x;
    after(entryPause, [this] {
        if (GameAvatar* fighter = avatar()) fighter->setVelocity({1, 0});
        walkingIn = true;
    });
}

void HeadlessDirector::walkIn() {
    GameAvatar* fighter = avatar();
    if (fighter && fighter->getGamePosition().x <= walkTo) return;
    if (fighter) fighter->setVelocity({0, 0});
    walkingIn = false;
}

void HeadlessDirector::initMachineGunInstance(Point2D place) {
    if (GameAvatar* fighter = avatar()) fighter->setGamePosition({place.x, 0, place.y});
}

void HeadlessDirector::initMGIntegralInstance(int seconds, Point2D place) {
    initMachineGunInstance(place);
    after(seconds * 1000, [this] {
        if (GameInstance* instance = getInstance()) emit(*instance, ev::MGIntegralTimeOverEvent);
    });
}

// Partners.

void HeadlessDirector::createPartner(float seconds) {
    const uint64_t order = ++partnersAsked;
    if (seconds < 0) return;
    after(int(seconds * 1000), [this, order] {
        if (order == partnersAsked) placePartners();
    });
}

void HeadlessDirector::placePartners() {
    GameInstance* instance = getInstance();
    GameAvatar* fighter = avatar();
    if (!instance || !fighter) return;
    for (const auto& partner : instance->getGamePartnerList()) {
        partner->setGamePosition(partnerEntry(*fighter));
        readyPartner(*partner, *fighter);
    }
}

void HeadlessDirector::listenToFriends() {
    on(ev::PartnerEnterState, [this](GamePartner& partner) {
        if (partner.getPartnerState() != PARTNERSTATE_GETUP) return;
        after(gettingUp, [id = partner.getId()] {
            if (auto risen = findObject<GamePartner>(id)) risen->stand();
        });
    });
    on(ev::AvatarEnterState, [this](GameAvatar& fighter) {
        static const std::map<int, const char*> legs = {{AVATARSTATE_STUN, "down_stand"},
                                                        {AVATARSTATE_STAND, "down_stand"},
                                                        {AVATARSTATE_SLOW_WALK, "down_walk"},
                                                        {AVATARSTATE_BACK_WALK, "down_walkBackwards"},
                                                        {AVATARSTATE_WALK, "down_run"}};
        const auto found = legs.find(fighter.getAvatarState());
        if (found != legs.end()) playLegs(found->second);
        if (fighter.getAvatarState() != AVATARSTATE_DEATH) return;
        after(avatarDying, [this] {
            if (GameInstance* instance = getInstance()) emit(*instance, ev::AvatarDieOverEvent);
        });
    });
    on(ev::StunAnimation, [this] { playLegs("down_stand"); });
    on(ev::StandAnimation, [this] { playLegs("down_stand"); });
    on(ev::WalkAnimation, [this] { playLegs("down_run"); });
    on(ev::CastingSpell, [this](Casting& casting) { cast(casting); });
}

void HeadlessDirector::playLegs(const char* animation) {
    GameAvatar* fighter = avatar();
    if (fighter && fighter->blackBoard) fighter->blackBoard->setData("downAnimation", animation);
}

// A cast: the blow lands in the middle of the animation, at its end the caster stands again.
void HeadlessDirector::cast(const Casting& casting) {
    const auto spell = findObject<GameSpell>(casting.spellId);
    if (!spell || !spell->getOwner()) return;
    const Id caster = spell->getOwner()->getId();
    if (auto partner = findObject<GamePartner>(caster)) beginCast(*partner, *spell);
    after(castBlow, [caster, casting] {
        const auto spell = findObject<GameSpell>(casting.spellId);
        const auto fighter = findObject<GeneralGameObject>(caster);
        if (!spell || !fighter || !fighter->isActive()) return;
        GeneralGameObject* target = nullptr;
        if (auto monster = findObject<GameMonster>(caster)) target = monster->getCurrentTarget();
        if (auto partner = findObject<GamePartner>(caster)) target = partner->getCurrentTarget();
        if (!target) target = world().getGeneralGameObject(casting.targetId);
        if (target) playBlow(*spell, *target);
    });
    after(castEnd, [caster, casting] {
        const auto spell = findObject<GameSpell>(casting.spellId);
        if (spell && spell->getOwner() && playEnd(*spell) == Caster::goesOn) return;
        const auto monster = findObject<GameMonster>(caster);
        const auto partner = findObject<GamePartner>(caster);
        if (monster && monster->getMonsterState() == MONSTERSTATE_ATTACK) monster->stand();
        if (monster && spell.get() == monster->castingSpell) endPhaseSwitch(*monster);
        const PartnerState state = partner ? partner->getPartnerState() : PARTNERSTATE_NONE;
        if (state == PARTNERSTATE_ATTACK || state == PARTNERSTATE_CORRECTNESS) partner->stand();
    });
}

// Enemies.

void HeadlessDirector::listenToEnemies() {
    on(ev::MonsterCreated, [this](MonsterMade& made) {
        after(0, [id = made.monsterId] {
            const auto monster = findObject<GameMonster>(id);
            if (!monster) return;
            readyMonster(*monster);
            if (monster->getMonsterState() == MONSTERSTATE_NONE) monster->stand();
        });
    });
    on(ev::AttackDamageCommited, [](BattleAttack& attack) {
        if (auto* monster = dynamic_cast<GameMonster*>(attack.getTarget())) dieOfHit(*monster, attack);
    });
    on(ev::MonsterLandDeath, [](GameMonster& monster) { killMonster(monster, 0); });
    on(ev::MonsterEnterState, [this](GameMonster& monster) {
        const Id id = monster.getId();
        switch (monster.getMonsterState()) {
            case MONSTERSTATE_DEATH:
                return removeMonster(id, deathShown);
            case MONSTERSTATE_FLEE:
                return removeMonster(id, fleeShown);
            case MONSTERSTATE_SWITCHPHASE:
                return after(0, [id] {
                    const auto boss = findObject<GameMonster>(id);
                    if (boss && switchesPhaseAtOnce(*boss)) endPhaseSwitch(*boss);
                });
            default:
                return;
        }
    });
}

void HeadlessDirector::removeMonster(Id id, int ms) {
    after(ms, [id] {
        const auto monster = findObject<GameMonster>(id);
        if (!monster) return;
        monster->setMonsterState(MONSTERSTATE_NONE);
        world().destroyGameMonster(id);
        world().removeGameObject(id);
    });
}

// The weapon in hand.

void HeadlessDirector::listenToWeapon() {
    on(ev::onStartFire, [this] {
        finger = {true, 0};
        holdTrigger();
    });
    on(ev::onCancelFire, [this] {
        finger.down = false;
        if (GameAvatar* fighter = avatar()) fighter->stopFire();
    });
    on(ev::WeaponPrepare, [this] {
        after(weaponPreparing, [this] {
            GameAvatar* fighter = avatar();
            if (!fighter) return;
            fighter->preparingWeapon = false;
            if (fighter->getAvatarState() == AVATARSTATE_WEAPON_PREPARE) fighter->stand();
            base::Events::get().dispatch("WeaponPrepareEnd");
        });
    });
    on(ev::WeaponSetState, [this](GameWeapon& weapon) {
        if (weapon.getState() == WEAPON_ATTACK) after(0, [this, id = weapon.getId()] { shoot(id); });
    });
    on(ev::WeaponStopAim, [this](WeaponStep& step) {
        if (step.phase != STEP_AFTER) return;
        after(0, [this, id = step.weapon->getId()] {
            const auto weapon = findObject<GameWeapon>(id);
            if (!weapon) return;
            weapon->fire();
            weapon->afterAim();
            endShooting(*weapon);
        });
    });
    on(ev::MakeBullet, [](Shot& shot) { makeShot(*shot.weapon); });
}

// Pulls again whenever the weapon would take it; a single-shot weapon at its own pace.
void HeadlessDirector::holdTrigger() {
    GameAvatar* fighter = avatar();
    GameWeapon* weapon = fighter ? fighter->getCurrentWeapon() : nullptr;
    if (!weapon || !fighter->canBeUseActiveSkill() || fighter->preparingWeapon) return;
    if (weapon->getState() == WEAPON_ATTACK || weapon->getState() == WEAPON_AIM) return;
    if (fighter->getWeaponReloadState() == RELOAD_EMPTY) return;
    const bool isSingle = weapon->getShootMode() == SHOOT_TYPE_SINGLE;
    if (isSingle && finger.lastPull && time - finger.lastPull < weapon->getTemplate()->autoShootTime) return;
    finger.lastPull = time;
    fighter->startFire();
}

// The attack animation: a shot at its beginning, and at its end another round if the trigger is still held.
void HeadlessDirector::shoot(Id id) {
    const auto weapon = findObject<GameWeapon>(id);
    if (!weapon || weapon->getState() != WEAPON_ATTACK) return;
    weapon->fire();
    const float perSecond = std::max(0.1f, weapon->getTemplate()->numberPerSec);
    after(int(1000 / perSecond), [this, id, round = ++rounds] {
        const auto weapon = findObject<GameWeapon>(id);
        if (!weapon || weapon->getState() != WEAPON_ATTACK || round != rounds) return;
        const GameAvatar* holder = weapon->getHolder();
        if (!holder || holder->isCancelShooting() || !weapon->isRunning()) return endShooting(*weapon);
        shoot(id);
    });
}

void HeadlessDirector::endShooting(GameWeapon& weapon) {
    weapon.setState(WEAPON_STAND);
    if (GameAvatar* holder = weapon.getHolder()) holder->initWeaponReload();
}

void HeadlessDirector::createBullet(GameBullet& bullet, GameWeapon&, Point2D, float) { bullet.active = true; }

// What spells show and throw.

void HeadlessDirector::showEffect(const EffectShow& show) {
    const int delay = int(show.delay * 1000);
    if (show.onEvent) after(delay + effectEvent, show.onEvent);
    if (show.onComplete) after(delay + effectEnd, show.onComplete);
}

namespace {

Fighters enemiesAround(GeneralGameObject* owner, const GamePosition& at, float radius) {
    return owner ? enemiesInCircle(*owner, at, radius) : Fighters{};
}

void land(const SpellObjectShow& object, GameAction& step) {
    GameSpell& spell = *step.getSpell();
    if (object.what == SpellObjectShow::randomStone) return spell.actOn(nullptr, &step);  // it finds its victims
    for (const auto& enemy : enemiesAround(spell.getOwner(), object.at, object.radius))
        object.what == SpellObjectShow::floatBomb ? strike(step, *enemy) : spell.actOn(enemy, &step);
}

}  // namespace

void HeadlessDirector::throwSpellObject(const SpellObjectShow& show) {
    if (show.what == SpellObjectShow::gourd) {
        after(int(show.seconds * 1000), [this] {
            if (GameAvatar* fighter = avatar()) fighter->stand();
        });
        return;
    }
    after(thrownObjectFlight, [show] {
        const auto step = findObject<GameAction>(show.actionId);
        if (step && step->getSpell()) land(show, *step);
        world().removeGameObject(show.actionId);
    });
}

void HeadlessDirector::useTempWeapon(GameTemporaryWeapon& gun) { world().removeGameObject(gun.getId()); }

void HeadlessDirector::listenToModes() {
    const auto removeNext = [this](Id& id) { after(0, [id] { world().removeGameObject(id); }); };
    on(ev::SpellThrowObjectHit, removeNext);
    on(ev::SpellThrowObjectDestroy, removeNext);
    on(ev::SpellThrowObjectExplosion, [removeNext](Id& id) {
        if (const auto object = findObject<GameSpellThrowObject>(id)) {
            const float radius = float(object->getTemplate()->explosionRadius);
            for (const auto& enemy : enemiesAround(object->getOwner(), object->getGamePosition(), radius))
                object->attackTarget(enemy, true);
        }
        removeNext(id);
    });

    // The countdown's display starts it.
    const auto startCounting = [this] {
        if (GameInstance* instance = getInstance()) instance->startUpdateTime();
    };
    const auto startNext = [this, startCounting] { after(0, startCounting); };
    const auto startAfterPrompt = [this, startCounting] { after(countdownPrompt, startCounting); };
    on(ev::BossBattleStart, startNext);
    on(ev::ChaseKillInstanceStart, startNext);
    on(ev::onLimitKillActivate, startNext);
    on(ev::SurvivalInstanceStart, startAfterPrompt);
    on(ev::MonsterKillInstanceStart, startAfterPrompt);
    on(ev::CollectInstanceStart, [this, startAfterPrompt](CollectInstanceData& data) {
        if (GameInstance* instance = getInstance()) instance->setCollectData(data);
        startAfterPrompt();
    });

    on(ev::StartCutScene, [this] {
        after(0, [this] {
            if (GameInstance* instance = getInstance()) emit(*instance, ev::onStopCutSceneOver);
        });
    });
    on(ev::StartSceneEndCutScene, [this] {
        after(0, [this] {
            if (GameInstance* instance = getInstance()) instance->handleFinish();
        });
    });
}

void HeadlessDirector::chaseBoss(int, Id, float, float) {
    after(chaseEnd, [this] {
        if (GameInstance* instance = getInstance()) emit(*instance, ev::chaseHandleFinish);
    });
}

}  // namespace qd
