// Each kind of spell object in the real scene: a monster casts it at another of the hero's camp, 400 to its left.
#include <cmath>

#include "Classes/Object/Ambient/FollowAction.h"
#include "Classes/Object/Shot/Bomb.h"
#include "Classes/Object/Shot/Bullet.h"
#include "Classes/Object/Shot/DropItem.h"
#include "Classes/Object/Shot/LaserBeamAction.h"
#include "Classes/Object/Shot/ParabolicAction.h"
#include "Classes/Object/Shot/TraceObject.h"
#include "Classes/Object/Spell/Chain/ChannelObject.h"
#include "Classes/Object/Spell/Chain/Lightning.h"
#include "Classes/Object/Spell/Control/AllCityHotDance.h"
#include "Classes/Object/Spell/Control/BlewManager.h"
#include "Classes/Object/Spell/Control/CherryStormManager.h"
#include "Classes/Object/Spell/Control/ClawDartManager.h"
#include "Classes/Object/Spell/Control/HugeBladeCyclotronManager.h"
#include "Classes/Object/Spell/Control/IcePitonShuttlePartnerManager.h"
#include "Classes/Object/Spell/Dummy.h"
#include "Classes/Object/Spell/Falling/FireRain.h"
#include "Classes/Object/Spell/Falling/GroundAttackWarning.h"
#include "Classes/Object/Spell/Falling/IceCage.h"
#include "Classes/Object/Spell/Falling/Meteor.h"
#include "Classes/Object/Spell/Falling/Stone.h"
#include "Classes/Object/Spell/Falling/StormBlood.h"
#include "Classes/Object/Spell/Flying/AfterImage.h"
#include "Classes/Object/Spell/Flying/AirBolt.h"
#include "Classes/Object/Spell/Flying/AirBullet.h"
#include "Classes/Object/Spell/Flying/CyclotronScallion.h"
#include "Classes/Object/Spell/Flying/ElectricBolt.h"
#include "Classes/Object/Spell/Flying/FireBall.h"
#include "Classes/Object/Spell/Flying/FlyObject.h"
#include "Classes/Object/Spell/Flying/IceBlastObject.h"
#include "Classes/Object/Spell/Flying/LaserEye.h"
#include "Classes/Object/Spell/Flying/PoisonToad.h"
#include "Classes/Object/Spell/Ground/EnchantmentObject.h"
#include "Classes/Object/Spell/Ground/GroundTuberThorn.h"
#include "Classes/Object/Spell/Ground/LastingObject.h"
#include "Classes/Object/Spell/Ground/LiWa.h"
#include "Classes/Object/Spell/Ground/NoteBomb.h"
#include "Classes/Object/Spell/Ground/PurpleGourdProtected.h"
#include "Classes/Object/Spell/Ground/RectReduceSpeedArea.h"
#include "Classes/Object/Spell/Ground/SpeedChangeArea.h"
#include "Classes/Object/Spell/Ground/StealthSting.h"
#include "Classes/Template/SpellTemplate.h"
#include "app/InBattle.h"
#include "app/workshop/moves/TestStreet.h"
#include "rules/fighting/monster_life.h"
#include "world/combat/GameBullet.h"
#include "world/strategies.h"

namespace {

constexpr unsigned trialSpell = 99001;
constexpr int nipper = 1;
constexpr int lastingEffect = 11;
constexpr int lastingBuff = 101;

struct Duel {
    Ref<qd::GameSpell> spell;
    qd::Id caster = 0;
    qd::Id target = 0;
    qd::GamePosition from;
    qd::GamePosition at;
    int blows = 0;  // on the target, or on a place
    qd::Id bystander = 0;
    int strays = 0;  // blows that struck him

    Ref<qd::GameAction> step() const { return qd::newStep(*spell); }
    qd::GeneralGameObject* victim() const { return activeFighter(target); }
    template <class Object>
    static Object& add(Object* object) {
        fighterLayer()->addChild(object);
        return *object;
    }
    template <class Object>
    Object& put(Object* object) const {
        object->setGamePosition(at);
        return add(object);
    }
    template <class Object>
    Object& launch(Object* object) const {
        object->setGamePosition(from);
        if constexpr (requires { object->targetId; }) object->targetId = target;
        return *object;
    }
};
Duel duel;

struct CountingRule : qd::SpellLogic {
    bool castTo(qd::GeneralGameObject*, qd::GameSpell*) const override { return true; }
    void actOn(qd::GeneralGameObject* on, qd::GameSpell*) const override {
        duel.blows += !on || on->getId() == duel.target;
        duel.strays += on && on->getId() == duel.bystander;
    }
    void actOn(qd::GeneralGameObject* on, qd::GameAction*, qd::GameSpell* spell) const override { actOn(on, spell); }
};

using Params = std::vector<std::pair<const char*, qd::AnyValue>>;
struct Kind {
    const char* name;
    std::pair<int, int> blows;  // at least, at most
    Params params;
    Fn<const Duel&> cast;
};

Action arcTo(const Duel& d) { return ParabolicAction::create({(d.at.x - d.from.x) * 2, 1250, 0}, d.from, true); }

// The last frames of a manager's move, which its caster's animation would end.
void stopLater(const Duel& d, float seconds) {
    fighterLayer()->runAction(
        sequence(delay(seconds), call([id = d.caster] { raise(ev::ObjectControlManagerStop, qd::Id(id)); })));
}

std::vector<Kind> thrownKinds() {
    return {
        {"bomb", {1, 1}, {}, [](auto& d) { SpellBomb::create(1, 6116, arcTo(d), fighterLayer(), d.spell)->fly(); }},
        {"scallion and fog",
         {1, 1},
         {{"acidFogResourceId", 6024}, {"acidFogDuration", 500}},
         [](auto& d) { ScallionBomb::create(1, 6113, arcTo(d), fighterLayer(), d.step())->fly(); }},
        {"fly object",
         {0, 1},
         {{"moveSpeed", 900}, {"duration", 2000}, {"objAniName", "stand"}, {"attackRange", 40}},
         [](auto& d) {
             FlyObject& object = d.launch(FlyObject::create(6002, fighterLayer(), d.spell));
             object.direction = {-1, 0};
             object.run();
         }},
        {"electric bolt",
         {2, 2},
         {{"speed", 300.0}, {"duration", 1600}},
         [](auto& d) { d.launch(ElectricBolt::create(6003, fighterLayer(), d.spell)).fly(); }},
        {"air bolt",
         {1, 1},
         {},
         [](auto& d) {
             d.launch(AirBolt::create(6043, d.spell, fighterLayer()))
                 .initWithInfo(-1, 200, "attack", 200, "attack", {600, 100});
         }},
        {"laser eye",
         {1, 1},
         {{"speed", 900.0}, {"duration", 2000}, {"attackRange", 50.0}},
         [](auto& d) {
             d.spell->setVariable("x", d.from.x);
             d.spell->setVariable("z", d.from.z);
             d.launch(LaserEye::create(fighterLayer(), d.spell)).fly();
         }},
        {"cyclotron scallion",
         {1, 4},
         {{"damageInterval", 100}, {"damageWidth", 150}, {"damageLength", 100}},
         [](auto& d) {
             const Action flight = sequence(moveBy(0.5f, {-400, 0}), moveBy(0.5f, {400, 0}));
             d.launch(CyclotronScallion::create(6113, flight, fighterLayer(), d.spell)).fly();
         }},
        {"air bullet",
         {1, 1},
         {},
         [](auto& d) {
             const AirBulletConfig config{.initialSpeed = 300,
                                          .acceleration = 300,
                                          .initialAngle = 45,
                                          .startPoint = ConvertFromGameSpaceToWorldSpace(d.from),
                                          .targetPoint = ConvertFromGameSpaceToWorldSpace(d.at)};
             AirBullet* bullet = AirBullet::create(d.step(), sceneOnField(), 6003, config, fighterLayer());
             bullet->setAnimationInfo("stand", "explosion");
             bullet->setRadius(100);
             bullet->setWarningNode(addLoopingPiece({}, groundLayer(), 6100, "stand"));
             bullet->fly();
         }},
        {"ice blast",
         {2, 2},
         {{"resId", 6002},
          {"moveAni", "stand"},
          {"explosionAni", "explosion"},
          {"speed", 900.0},
          {"range", 500.0},
          {"count", 3},
          {"addRatio", 0.5}},
         [](auto& d) { d.add(IceBlastObject::create(d.step())).run(); }},
        {"three fireballs",
         {1, 6},
         {},
         [](auto& d) {
             ThreeFireball& launcher = d.add(ThreeFireball::create(6001, "stand", d.spell, fighterLayer()));
             launcher.setRectAndOrientation({d.at.x - 300, d.at.z - 450, 700, 900}, -1);
             launcher.setFireBallInfo(120, 0.1f, 900);
             launcher.setInterval(0.3f);
             launcher.run();
         }},
        {"toad",
         {1, 1},
         {},
         [](auto& d) {
             PoisonToad& toad = d.add(&d.launch(PoisonToad::create(d.step(), 6108)));
             toad.initWithInfo("jump", 3, 600);
             toad.setExplodeInfo(6014, "explosion", 300);
             toad.start();
         }},
        {"three phantom blows",
         {3, 3},
         {{"attack1Animation", "attack"},
          {"attack2Animation", "attack"},
          {"attack3Animation", "attack"},
          {"attackRange", 2000}},
         [](auto& d) { d.launch(AfterImageThreeAttack::create(301, fighterLayer(), d.spell, nullptr)).attack(); }},
    };
}

std::vector<Kind> fallingKinds() {
    return {
        {"stone",
         {1, 1},
         {},
         [](auto& d) {
             Stone* stone = Stone::create(109001, fighterLayer(), d.spell);
             stone->setGamePosition(d.at);
             stone->fly();
         }},
        {"random stone",
         {2, 2},
         {},
         [](auto& d) {
             const auto step = d.step();
             step->setVariable("loopCount", 2);
             d.launch(RandomStone::create(1, 6055, fighterLayer(), d.spell, step)).fly();
         }},
        {"fire rain",
         {1, 1},
         {},
         [](auto& d) {
             FireRain& drop = d.add(FireRain::create(6051, d.step()));
             drop.setFlyAnimation("fly");
             drop.setExplodeAnimation("explosion");
             drop.setRadius(100);
             drop.setPositionInfo(d.at, 800, 20, 1200);
             drop.run();
         }},
        {"meteor",
         {1, 1},
         {{"height", 800.0},
          {"speed", 1200.0},
          {"radius", 100.0},
          {"flyAnimation", "stand"},
          {"explosionAnimation", "explosion"},
          {"retreatTime", 0.2},
          {"retreatSpeed", 300.0}},
         [](auto& d) {
             Meteor& meteor = d.add(Meteor::create(6001, d.step()));
             meteor.initData(d.spell);
             meteor.setDestination(d.at);
             meteor.run();
         }},
        {"storm of drops",
         {3, 3},
         {},
         [](auto& d) {
             StormBlood& storm = d.add(StormBlood::create(d.spell, 0));
             storm.setNumber(3);
             storm.setCircleInfo(groundLayer(), 6100, "stand");
             storm.setBloodInfo(fighterLayer(), 6051, "spawn");
             storm.run();
         }},
        {"ice cage",
         {1, 1},
         {{"cageResourceId", 6111},
          {"circleAnimation", "circle"},
          {"coneMonsterId", nipper},
          {"coneEmergeMode", ""},
          {"attackStart", "start"},
          {"attackLoop", "loop"},
          {"attackEnd", "end"},
          {"coneInterval", 0.1},
          {"coneNum", 3},
          {"radius", 150},
          {"downSpeed", 1500},
          {"formHeight", 500},
          {"toHeight", 0}},
         [](auto& d) { d.add(IceCage::create(d.spell, d.target, nullptr)).run(); }},
    };
}

std::vector<Kind> groundKinds() {
    return {
        {"one shot", {1, 1}, {}, [](auto& d) { d.put(SimpleAnimationObject::create(6051, d.spell)).start("spawn"); }},
        {"one shot, never played", {0, 0}, {}, [](auto& d) { d.put(SimpleAnimationObject::create(7, d.spell)); }},
        {"float bomb",
         {1, 1},
         {},
         [](auto& d) {
             FloatAttackBomb& bomb = d.put(FloatAttackBomb::create(6018, d.step()));
             bomb.setRadius(50);
             bomb.start("explosion");
         }},
        {"earth cutting: the second cue comes too early",
         {2, 2},
         {{"actionShow", "specialEnter"},
          {"actionStand", "stand"},
          {"actionDeath", "death"},
          {"duration", 2000},
          {"interval", 1000}},
         [](auto& d) { d.add(&d.launch(EarthCutting::create(6075, d.spell, d.step(), AREA_RECTANGLE))).playEnter(); }},
        {"region dot",
         {2, 2},
         {{"actionShow", "specialEnter"},
          {"actionStand", "effectLoop"},
          {"actionDeath", "death"},
          {"duration", 2000},
          {"regionX", 100.0}},
         [](auto& d) { d.put(RandomRegionDot::create(6024, d.spell, d.step(), AREA_CIRCLE)).playEnter(); }},
        {"vine",
         {0, 0},
         {},
         [](auto& d) {
             RoseVine& vine = d.put(RoseVine::create(6106, 1000, "specialEnter", "stand", "death"));
             vine.addManagedEffectId(Cast(d.spell).putEffect(lastingEffect, *d.victim()));
             vine.playEnter();
         }},
        {"spikes",
         {3, 3},
         {{"count", 3},
          {"loopRatio", 1.0},
          {"radius", 200.0},
          {"warningAnimation", "stand"},
          {"upSpeed", 300.0},
          {"upTime", 0.1},
          {"downSpeed", 600.0}},
         [](auto& d) {
             LiWa& spikes = d.put(LiWa::create(6065, d.step()));
             spikes.initData(d.spell);
             spikes.run();
         }},
        {"enchantment: out and in again",
         {2, 2},
         {{"time", 1.5}, {"range", 100.0}, {"resId", 6029}, {"resWidth", 200.0}, {"aniName", "stand"}},
         [](auto& d) {
             EnchantmentObject& ring = d.put(EnchantmentObject::create(d.step()));
             ring.run();
             ring.after(0.5f, [] { placeFighter(duel.target, duel.from); });
             ring.after(1, [] { placeFighter(duel.target, duel.at); });
         }},
        {"note bomb",
         {1, 1},
         {},
         [](auto& d) {
             d.put(NoteBomb::create(6110, d.step(), "specialEnter", "stand", "ready", "explosion")).show();
         }},
        {"speed area",
         {0, 0},
         {},
         [](auto& d) {
             SpeedChangeArea& area = d.put(SpeedChangeArea::create(d.spell, 6022));
             area.init(200, 1, 0.5f);
             area.setEffectId(lastingEffect);
             area.setStartAnimation("start");
             area.setLoopAnimation("loop");
             area.setEndAnimation("end");
             area.run();
         }},
        {"strip",
         {0, 0},
         {{"effectInfoId", lastingBuff},
          {"resId", 6022},
          {"startAniName", "start"},
          {"loopAniName", "loop"},
          {"endAniName", "end"},
          {"repeatX", 150.0},
          {"repeatDelay", 0.1},
          {"time", 1.0},
          {"offsetWidth", 10.0},
          {"changeSpeedWidth", 0.0}},
         [](auto& d) { d.add(RectReduceSpeedArea::create(d.step())).run(); }},
        {"sting",
         {1, 1},
         {},
         [](auto& d) {
             StealthSting& sting = d.add(StealthSting::create(d.step(), 6067, "thornStart", "thornAttack", "death"));
             sting.init(1, 300, 0, 0, 20);
             sting.beforePlay() ? sting.playThornStart() : sting.destroy();
         }},
        {"thorn",
         {1, 1},
         {},
         [](auto& d) {
             GroundTuberThorn& thorn = d.put(GroundTuberThorn::create(6065, d.spell));
             thorn.setDamageSize(40, 40);
             thorn.start("earthSpike");
         }},
        {"gourd",
         {0, 0},
         {},
         [](auto& d) {
             d.put(PurpleGourdProtected::create(6109, 1, heroOnField()->getId())).initAnimation("start", "stand");
         }},
    };
}

std::vector<Kind> drivenKinds() {
    const auto dash = [](Params more) {
        more.insert(more.end(),
                    {{"damageInterval", 0.1}, {"attackWidth", 200.0}, {"attackLength", 2000.0}, {"speed", 900.0}});
        return more;
    };
    return {
        {"channel",
         {3, 3},
         {{"resId", 6049},
          {"aniName", "stand"},
          {"resWidth", 200.0},
          {"resHeight", 60.0},
          {"time", 1.75},
          {"interval", 0.5},
          {"effectId", lastingEffect},
          {"targetEffectId", lastingEffect}},
         [](auto& d) { d.add(ChannelObject::create(d.step())).run(d.victim()); }},
        {"lightning",
         {1, 1},
         {{"chainResourceId", 6043}, {"hitResourceId", 6003}, {"lightningTime", 1.0}, {"lightningWidth", 200}},
         [](auto& d) { d.add(Lightning::create(d.step())).drawLightning(activeFighter(d.caster), d.victim()); }},
        {"arc",
         {2, 2},
         {{"lightningResId", 6043},
          {"lightningTime", 1.0},
          {"lightningWidth", 200},
          {"effectInfoTmplId", 0},
          {"damageZ", 200},
          {"damageInterval", 400}},
         [](auto& d) {
             const Vec2 beyond = ConvertFromGameSpaceToWorldSpace(d.at) - Vec2(100, 0);
             d.add(ElectricArc::create(d.step()))
                 .drawLightning(addLoopingPiece({}, fighterLayer(), 6003, "stand", beyond));
         }},
        {"spinning blade",
         {1, 10},
         dash({{"time", 3.0}}),
         [](auto& d) { d.add(HugeBladeCyclotronManager::create(d.spell, nullptr)).run(); }},
        {"dashes and flashes",
         {1, 30},
         dash({{"time", 0.6},
               {"count", 3},
               {"changePosTime", 0.8},
               {"changeRange", 200.0},
               {"flashResId", 6105},
               {"changeDelay", 0.1}}),
         [](auto& d) {
             d.add(ViolinSoloManager::create(d.spell, nullptr)).run();
             stopLater(d, 3);
         }},
        {"shuttle: once for one that stays",
         {1, 1},
         {{"speed", 900.0}, {"width", 200.0}, {"height", 100.0}, {"attackInterval", 0.3}, {"speedEffectId", 0}},
         [](auto& d) {
             auto& shuttle = d.add(IcePitonShuttlePartnerManager::create(d.spell, nullptr));
             shuttle.setEdgeX(d.at.x - 100);
             shuttle.run();
             stopLater(d, 2);
         }},
        {"blow",
         {1, 1},
         {{"distanceRadius", 50.0},
          {"speed", 600},
          {"damageRadius", 100.0},
          {"blewAnimationID", 6011},
          {"animation", "explosion"}},
         [](auto& d) { d.add(BlewManager::create(d.spell, nullptr)).run(); }},
        {"storm",
         {0, 0},
         {{"resId", 6102},
          {"resWidth", 200.0},
          {"stormResId", 6087},
          {"stormRange", 500.0},
          {"breezeAniName", "stand"},
          {"strongAniName", "effectLoop"},
          {"breezeTime", 0.5},
          {"strongTime", 0.5},
          {"speedEffectInfoId", lastingBuff},
          {"damageEffectInfoId", lastingBuff}},
         [](auto& d) {
             d.put(CherryStormManager::create(d.spell, nullptr)).run();
             stopLater(d, 2);
         }},
        {"dance: until its dancers are dead",
         {2, 2},
         {{"searchLampDistanceRange", 150},
          {"leftMonsterId", nipper},
          {"rightMonsterId", nipper},
          {"emergeMode", ""},
          {"shieldResourceId", 6103},
          {"shieldStart", "start"},
          {"shieldLoop", "stand"},
          {"duangCD", 700},
          {"duangCount", 2},
          {"duangInterval", 0.1},
          {"duangResourceId", 6117},
          {"duangAnimation", "hit"},
          {"damageIncreasingEffectId", lastingEffect},
          {"damageImmuneEffectId", 27},
          {"damageMultiple", 1.0},
          {"stunEffectId", 0}},
         [](auto& d) {
             d.add(AllCityHotDance::create(d.spell, nullptr)).run();
             fighterLayer()->runAction(sequence(delay(2.3f), call([] {
                                                    for (const auto& monster : sceneOnField()->getGameMonsterList())
                                                        if (monster->getId() != duel.caster &&
                                                            monster->getId() != duel.target)
                                                            qd::killMonster(*monster, 1);
                                                })));
         }},
    };
}

std::vector<Kind> decorations() {
    return {
        {"decoy", {0, 0}, {}, [](auto& d) { d.launch(Dummy::create(1, 1001, fighterLayer())).stand(); }},
        {"laser", {0, 0}, {}, [](auto& d) { laserhit(viewOfFighter(d.caster)); }},
        {"warning under a fighter",
         {0, 0},
         {},
         [](auto& d) {
             GroundAttackWarning& warning = d.put(GroundAttackWarning::create(6100));
             warning.setOwner(d.caster);
             warning.start("stand", true);
             warning.after(1, [] { raise(ev::groundAttackWarningStop, duel.caster); });
         }},
        {"homing star",
         {0, 0},
         {},
         [](auto& d) {
             const auto config = TraceObjectConfig::star(ConvertFromGameSpaceToWorldSpace(d.from), "ui/shot/trail.png");
             TraceObject* star = TraceObject::create(d.victim(), sceneOnField(), 110001, config, fighterLayer());
             star->setAnimationInfo("stand");
             star->fly();
         }},
        {"air bubble",
         {0, 0},
         {},
         [](auto& d) { new FollowAction(BattleField::running->views().getEnemy(d.target), d.from); }},
    };
}

std::vector<Kind> allKinds() {
    std::vector<Kind> all;
    for (const auto& some : {thrownKinds(), fallingKinds(), groundKinds(), drivenKinds(), decorations()})
        all.insert(all.end(), some.begin(), some.end());
    return all;
}

struct SpellObjects : InBattle {
    Listeners listeners;
    bool isWatched = false;  // by another of the target's side, far behind the caster

    void SetUp() override {
        InBattle::SetUp();
        partners.clear();
        qd::Strategies<qd::SpellLogic>::getInstance().add<CountingRule>("CountingRule");
        listen(listeners, qd::ev::AttackBegin, [](qd::BattleAttack& attack) {
            const auto* ofSpell = dynamic_cast<qd::SpellAttack*>(&attack);
            const bool isOurs = ofSpell && ofSpell->getSpell() == duel.spell;
            duel.blows += isOurs && attack.getTarget()->getId() == duel.target;
            duel.strays += isOurs && attack.getTarget()->getId() == duel.bystander;
            attack.cancel();
        });
        enterEmptyStage();
    }
    void TearDown() override {
        duel = {};
        InBattle::TearDown();
    }

    void enterEmptyStage() {
        ASSERT_TRUE(fight(102, 20));
        sceneOnField()->pauseSections();
        sweep();
    }
    static void remove(qd::Id monster) {
        if (Enemy* view = scene().views().getEnemy(monster)) view->destroy();
    }
    void sweep() {
        for (const auto& monster : sceneOnField()->getGameMonsterList()) remove(monster->getId());
        frames.frame();
    }
    // It stands still.
    qd::GameMonster& bring(const qd::GamePosition& at, int camp) {
        qd::GameMonster* monster = sceneOnField()->getGameSectionList().front()->spawnMonster(
            qd::GameWorld::getInstance()->newId(qd::ObjectKind::Monster),
            {.monsterTmplId = nipper, .amount = 1, .camp = camp}, {at.x, at.z}, 0);
        qd::readyMonster(*monster);
        monster->pause();
        return *monster;
    }
    void cast(const Kind& kind, const Params& params) {
        duel = {};
        leaveNoLoot(sceneOnField()->getInstance()->getStageTemplate()->tmplId);  // it is an object, too
        sweep();
        auto* spells = qd::TemplateManager<qd::SpellTemplate>::getInstance();
        spells->addTemplate(trialSpell, std::make_unique<qd::SpellTemplate>());
        qd::SpellTemplate* record = spells->getTemplate(trialSpell);  // the same one: earlier casts may still fly
        *record = {};
        record->tmplId = trialSpell;
        record->logicType = "CountingRule";
        record->castRangeXMax = 500;
        record->castRangeY = 100;
        for (const auto& [key, value] : params) record->setVariable(key, value);

        duel.at = {600, 0, (sceneOnField()->getGroudDown() + sceneOnField()->getGroudUp()) / 2};
        duel.from = movedBy(duel.at, {400, 0});
        qd::moveTo(hero(), movedBy(duel.at, {-60, 0}));
        duel.target = bring(duel.at, hero().camp).getId();
        if (isWatched) duel.bystander = bring(movedBy(duel.at, {1300, 0}), hero().camp).getId();
        qd::GameMonster& caster = bring(duel.from, 2);
        caster.setOrientation(-1);
        caster.currentTargetId = duel.target;
        duel.caster = caster.getId();
        duel.spell =
            qd::GameSpell::create(qd::GameWorld::getInstance()->newId(qd::ObjectKind::Spell), trialSpell, &caster);
        kind.cast(duel);
    }

    static int countObjects(const Node& root) {
        int count = dynamic_cast<const SpellObject*>(&root) || dynamic_cast<const SpellNode*>(&root) ||
                    dynamic_cast<const Streak*>(&root) || dynamic_cast<const LaserEye*>(&root);
        for (const auto& child : root.getChildren()) count += countObjects(*child);
        return count;
    }
    static size_t countSteps() {
        return qd::GameObjectManager::getInstance()->getGameObjectsByType(qd::ObjectKind::Action).size();
    }

    void expectCleanEnd() {
        for (int i = 0; i < 8 * 10 && countObjects(*scene().landscape().battleField()); ++i) frames.pass(0.1f);
        frames.frame();
        EXPECT_EQ(countObjects(*scene().landscape().battleField()), 0);
        EXPECT_EQ(countSteps(), 0u);
        EXPECT_TRUE(scene().hands().isEnableControl());
        for (const qd::Id id : {duel.caster, duel.target}) {
            const qd::GeneralGameObject* fighter = activeFighter(id);
            if (!fighter) continue;
            EXPECT_THAT(fighter->getGameEffectList(), testing::IsEmpty());
            EXPECT_FALSE(fighter->isControlled() || (viewOfFighter(id) && viewOfFighter(id)->isSkillLooping));
        }
        fighterLayer()->stopAllActions();
    }
};

TEST_F(SpellObjects, StrikeAsOftenAsTheyShouldAndStandStillInAPause) {
    for (const Kind& kind : allKinds()) {
        SCOPED_TRACE(kind.name);
        cast(kind, kind.params);
        frames.pass(0.05f);
        raise(ev::Pause, false);
        const int before = duel.blows;
        frames.pass(1.5f);
        EXPECT_EQ(duel.blows, before);
        raise(ev::Resume);
        for (const auto& monster : sceneOnField()->getGameMonsterList()) monster->pause();
        sceneOnField()->pauseSections();
        expectCleanEnd();
        EXPECT_GE(duel.blows, kind.blows.first);
        EXPECT_LE(duel.blows, kind.blows.second);
    }
}

TEST_F(SpellObjects, SpareWhoStandsFarAway) {
    constexpr std::string_view rovers[] = {"sting", "spinning blade", "dance: until its dancers are dead"};
    isWatched = true;
    for (const Kind& kind : allKinds()) {
        if (std::ranges::count(rovers, kind.name)) continue;
        cast(kind, kind.params);
        frames.pass(4);
        EXPECT_EQ(duel.strays, 0) << kind.name;
    }
}

TEST_F(SpellObjects, ACircleSlowsOnlyWhoeverIsInIt) {
    const std::vector<Kind> kinds = groundKinds();
    const Kind& circle = *std::ranges::find(kinds, std::string_view("speed area"), &Kind::name);
    cast(circle, circle.params);
    for (const bool isInside : {true, false, true}) {
        placeFighter(duel.target, isInside ? duel.at : duel.from);
        frames.pass(0.1f);
        EXPECT_NE(duel.victim()->getGameEffectList().empty(), isInside);
    }
}

TEST_F(SpellObjects, EndCleanlyWhenCasterOrTargetIsGone) {
    for (const Kind& kind : allKinds()) {
        for (const qd::Id Duel::* who : {&Duel::caster, &Duel::target}) {
            SCOPED_TRACE(std::string(kind.name) + (who == &Duel::caster ? ", no caster" : ", no target"));
            cast(kind, kind.params);
            frames.pass(0.25f);
            remove(duel.*who);
            expectCleanEnd();
        }
    }
}

TEST_F(SpellObjects, NeverLetGoOfWhomAnotherHolds) {
    listeners.clear();  // the blows strike
    constexpr qd::Id another = 1;
    for (const Kind& kind : allKinds()) {
        cast(kind, kind.params);
        bool isHeld = true;
        for (int frame = 0; frame < 3 * 60 && isHeld && duel.victim(); ++frame) {
            qd::forceMove(*duel.victim(), "StopMoveControlLogic", {}, another);
            frames.frame();
            isHeld = !duel.victim() || duel.victim()->isBeExternalControl();
        }
        EXPECT_TRUE(isHeld) << kind.name;
    }
}

// The rocket's own target is hit once, its neighbour by the blast alone; then the views wait for the next shots.
TEST_F(SpellObjects, ARocketBurstsAfterItsViewHasGoneToThePool) {
    constexpr uint32_t rocket = 7;
    clear();
    ASSERT_TRUE(battle.emplace().begin({102, {.secondWeapon = rocket, .level = 20}, 1, false}));
    ASSERT_TRUE(frames.passUntil([] {
        return BattleField::running && scene().hands().isEnableControl() &&
               scene().getSceneState() == BattleFieldScene::SceneState::fighting;
    }));
    sceneOnField()->pauseSections();
    scene().hands().onChangeWeapon();
    frames.pass(2);
    sweep();
    const qd::GamePosition ahead = movedBy(hero().getGamePosition(), {500, 0});
    const qd::Id struck = bring(ahead, 2).getId();
    const qd::Id beside = bring(movedBy(ahead, {0, 110}), 2).getId();
    bring(movedBy(ahead, {400, 110}), 2);
    frames.pass(1);
    std::vector<qd::Id> hit;
    listen(listeners, qd::ev::AttackBegin, [&](qd::BattleAttack& attack) {
        if (attack.getOwner() == &hero()) hit.push_back(attack.getTarget()->getId());
    });
    for (const auto& monster : sceneOnField()->getGameMonsterList()) monster->pause();
    const auto fire = [this] {
        scene().hands().onStartShot();
        frames.passUntil([] { return !sceneOnField()->getGameBulletList().empty(); });
        scene().hands().onCancelShot();
    };
    fire();
    frames.pass(2);
    EXPECT_EQ(hit, std::vector({struck, beside}));
    EXPECT_EQ(cacheBullet.size(), 1u);
    fire();
    EXPECT_EQ(cacheBullet.size(), 0u);
    listeners.clear();
}

TEST_F(SpellObjects, LootLandsInSightAndGoesWhenItIsPickedUp) {
    qd::GameMonster& monster = bring(movedBy(hero().getGamePosition(), {2500, 0}), 2);
    monster.setDropList({{5019, 1}, {5018, 1}, {1001, 1}});
    monster.createDropItems(sceneOnField());
    frames.pass(0.9f);
    const auto drops = sceneOnField()->getDropItemList();
    ASSERT_THAT(drops, testing::Not(testing::IsEmpty()));
    EXPECT_GE(countObjects(*scene().landscape().battleField()), std::ssize(drops));
    for (const auto& [id, drop] : drops) {
        EXPECT_LE(drop->getGamePosition().x, scene().landscape().getSceneRightX());
        qd::moveTo(hero(), drop->getGamePosition());
        hero().autoCollectInstanceAllDropItem();
    }
    expectCleanEnd();
}

// All at once; none need end by itself, but the frame must, and so must they when the battle does.
TEST_F(SpellObjects, SurviveAbsurdNumbersAndGoWithTheBattle) {
    for (const std::optional<int> absurd : {std::optional<int>(), {0}, {-1}, {2'000'000'000}}) {
        SCOPED_TRACE(absurd.value_or(1));
        for (const Kind& kind : allKinds()) {
            Params params;
            for (auto [key, value] : absurd ? kind.params : Params{}) {
                const bool isId = std::string_view(key).ends_with("Id");
                if (value.valueType() == qd::value_t::Double) value = double(*absurd);
                if (value.valueType() == qd::value_t::Int && !isId) value = *absurd;
                params.emplace_back(key, value);
            }
            cast(kind, params);
            frames.pass(0.1f);
            for (const auto& node : fighterLayer()->getChildren())
                ASSERT_TRUE(std::isfinite(node->getX() + node->getY())) << kind.name;
        }
        std::vector<Weak<Node>> nodes;
        for (const auto& node : fighterLayer()->getChildren()) nodes.emplace_back(node.get());
        duel = {};
        enterEmptyStage();
        for (const Weak<Node>& node : nodes) EXPECT_FALSE(node) << typeid(*node.get()).name();
        EXPECT_EQ(countSteps(), 0u);
    }
    EXPECT_EQ(logged("spell 99001: \"coneNum\" is out of range"), 1);
}

}  // namespace
