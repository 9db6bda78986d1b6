// The hero's guns and skills and the partners' moves, in the real scene.
#include "Classes/Object/View/control_objects.h"
#include "Classes/Template/DataFile.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/Utils/UITools.h"
#include "Sparring.h"
#include "app/workshop/Tour.h"
#include "hud/Controls/BattleSkillButtonUI.h"
#include "rules/automatic/auto_fight.h"
#include "rules/fighting/combat.h"
#include "world/avatar/GameTemporaryWeapon.h"
#include "world/avatar/firepower.h"
#include "world/combat/GameBullet.h"
#include "world/combat/GameEffect.h"

namespace {

struct Guns : Sparring {
    int shots = 0;

    void SetUp() override {
        Sparring::SetUp();
        listen(listeners, qd::ev::MakeBullet, [this] { ++shots; });
    }
    static void trigger(bool down) { Input::get().key(keyFire, down); }
    static qd::GameWeapon& gun() { return *hero().getCurrentWeapon(); }
    bool takeUp(uint32_t weapon) {
        if (!meet({.secondWeapon = weapon})) return false;
        scene().hands().onChangeWeapon();
        shots = 0;
        return within(1, [] { return !hero().preparingWeapon; }) && gun().getTmplId() == weapon;
    }
};

TEST_F(Guns, EachFamilyAnswersAtOnceKeepsItsPaceAndStopsWithTheButton) {
    const struct {
        uint32_t weapon;
        std::string family;
        int framesToFirstShot;
        float shotsASecond;
    } cases[] = {{2, "Pistol", 1, 8}, {3, "Shotgun", 1, 1.6f}, {4, "AR", 1, 6}, {6, "MG", 20, 12}, {7, "RPG", 1, 0.9f}};
    for (const auto& [weapon, family, framesToFirstShot, shotsASecond] : cases) {
        SCOPED_TRACE(family);
        ASSERT_TRUE(takeUp(weapon));
        trigger(true);
        EXPECT_TRUE(within(framesToFirstShot / 60.f, [this] { return shots > 0; }));
        eachFrame = [] { gun().setBulletCount(99); };
        pass(4);
        EXPECT_NEAR(shots - 1, 4 * shotsASecond, 1 + shots * 0.15);
        EXPECT_GT(hits, 0);
        trigger(false);
        pass(1.2f);
        shots = 0;
        pass(1);
        EXPECT_EQ(shots, 0);
        EXPECT_THAT(playing(heroView()), testing::AnyOf("stand" + family, "reload" + family));
        EXPECT_TRUE(hero().getTurnable());
    }
}

TEST_F(Guns, AnAimedOneFiresWhenTheButtonComesUp) {
    for (const uint32_t weapon : {5, 8}) {
        SCOPED_TRACE(weapon);
        ASSERT_TRUE(takeUp(weapon));
        for (const float held : {0.2f, 1.5f}) {
            trigger(true);
            pass(held);
            EXPECT_EQ(shots, 0);
            trigger(false);
            EXPECT_TRUE(within(0.15f, [this] { return shots > 0; })) << held;
            pass(1.5f);
            EXPECT_EQ(std::exchange(shots, 0), 1);
            EXPECT_GT(std::exchange(hits, 0), 0);
            EXPECT_FALSE(gun().isBusy());
        }
        trigger(true);
        pass(0.4f);
        scene().hands().onAvatarSkill(hero().findGameSpell(101));
        pass(0.2f);
        trigger(false);
        pass(0.1f);
        EXPECT_TRUE(heroView().isPlayingSpell()) << "a skill outlasts the trigger";
        pass(3);
        EXPECT_EQ(shots, 0);
    }
}

TEST_F(Guns, AFullyDrawnBowLetsThreeArrowsFly) {
    constexpr uint32_t bow = 8;
    ASSERT_TRUE(takeUp(bow));
    for (const auto& [held, arrows] : {std::pair(0.3f, 1u), {1.5f, 3u}}) {
        trigger(true);
        pass(held);
        trigger(false);
        EXPECT_TRUE(within(0.3f, [&] { return scene().getCurrentGameScene()->getGameBulletList().size() == arrows; }))
            << held;
        pass(2);
    }
}

TEST_F(Guns, WhoIsFasterShootsMore) {
    constexpr uint32_t gatling = 6;
    int before = 0;
    for (const float faster : {0.f, 0.5f}) {
        ASSERT_TRUE(takeUp(gatling));
        qd::setAttributePart(hero().get("attackSpeed"), qd::AttributePart::Base, faster);
        trigger(true);
        pass(1);
        eachFrame = [] { gun().setBulletCount(99); };
        shots = 0;
        pass(3);
        trigger(false);
        if (faster == 0) before = shots;
    }
    EXPECT_NEAR(shots, 1.5f * before, 3);
}

TEST_F(Guns, HitWhatTheirShotsCrossInThePicture) {
    constexpr uint32_t crate = 33, ropes = 51, barrel = 52, load = 53, chute = 54, sack = 56, lantern = 61, safe = 62;
    for (const uint32_t thing : {crate, ropes, barrel, load, chute, sack, lantern, safe})
        for (const float nearer : {0, 35, 70}) {
            ASSERT_TRUE(face(thing, 400));
            const qd::GamePosition at = foe->getGamePosition();
            hero().setGamePosition({at.x - 400, 0, at.z - nearer / groundFactor});
            hero().setOrientation(1);
            hits = 0;
            trigger(true);
            EXPECT_TRUE(within(2, [this] { return hits > 0; })) << thing << " from " << nearer;
            trigger(false);
        }
}

TEST_F(Guns, AnAutomaticHeroFiresEachFamily) {
    for (const uint32_t weapon : {2, 3, 4, 5, 6, 7, 8}) {
        ASSERT_TRUE(takeUp(weapon));
        if (!hero().blackBoard) qd::giveAutomaticFighting(hero());
        hero().setAutoFight(true);
        EXPECT_TRUE(within(8, [this] { return shots > 2 && hits > 0; })) << weapon;
        EXPECT_EQ(gun().getTmplId(), weapon);
        hero().setAutoFight(false);
    }
}

TEST_F(Guns, AHeldButtonFiresAgainAfterWhateverCameBetween) {
    const std::pair<const char*, Fn<>> breaks[] = {
        {"an empty magazine", [] { gun().setBulletCount(1); }},
        {"a change of weapon", [] { scene().hands().onChangeWeapon(); }},
        {"a stun", [] { qd::apply(qd::newEffect(15, &hero()), hero()); }},
        {"a wound", [] { emit(hero(), qd::ev::PlayWoundAnimation, hero()); }},
        {"a skill", [] { scene().hands().onAvatarSkill(hero().findGameSpell(101)); }},
        {"its spotlight", [] { scene().hands().onAvatarSkill(hero().findGameSpell(103)); }},
        {"another's spotlight",
         [this] {
             for (const bool end : {false, true})
                 scene().standstill().handlerKing(scene().views().getEnemy(dummies[0]->getId()), end);
         }},
        {"being tossed", [this] { tossUp(hero()); }},
    };
    for (const uint32_t weapon : {2, 3, 6}) {
        ASSERT_TRUE(takeUp(weapon));
        trigger(true);
        for (const auto& [what, happen] : breaks) {
            pass(0.4f);
            happen();
            pass(1);
            shots = 0;
            EXPECT_TRUE(within(6, [this] { return shots > 1; }))
                << weapon << ", " << what << ": " << playing(heroView());
            if (gun().getTmplId() != weapon) scene().hands().onChangeWeapon();
        }
        trigger(false);
    }
}

// Also one that comes while the last shot is still to be seen.
TEST_F(Guns, EachPressCounts) {
    for (const uint32_t weapon : {3, 4, 5, 6, 8}) {
        ASSERT_TRUE(takeUp(weapon));
        for (const float held : {0.3f, 1.f}) {
            trigger(true);
            pass(held);
            trigger(false);
            pass(0.05f);
            shots = 0;
            trigger(true);
            pass(1);
            trigger(false);  // an aimed one fires now
            EXPECT_TRUE(within(0.2f, [this] { return shots > 0; })) << weapon << " after " << held;
            pass(4);
        }
    }
}

TEST_F(Guns, AChangeAmidTheShotsLetsHerWalkOn) {
    for (const float held : {0.1f, 0.2f, 0.3f, 0.4f}) {
        ASSERT_TRUE(meet({.secondWeapon = 2}));
        Input::get().key(keyRight, true);
        trigger(true);
        pass(held);
        scene().hands().onChangeWeapon();
        const float from = hero().getGamePosition().x;
        pass(0.5f);
        EXPECT_GT(hero().getGamePosition().x, from + 50) << held;
        trigger(false);
        Input::get().key(keyRight, false);
    }
}

TEST_F(Guns, WhatWasPutAwayWhileItFiredIsQuietWhenItComesBack) {
    ASSERT_TRUE(takeUp(2));
    for (const float held : {0.2f, 0.4f, 0.7f}) {  // in a shot, between two, reloading
        gun().setBulletCount(held > 0.5f ? 1 : 9);
        trigger(true);
        pass(held);
        scene().hands().onChangeWeapon();
        trigger(false);
        pass(2.5f);
        shots = 0;
        scene().hands().onChangeWeapon();
        pass(4);
        EXPECT_EQ(shots, 0) << held;
    }
}

TEST_F(Guns, ALentOneEndsByItsTimeWithoutPausesOrByItsBullets) {
    ASSERT_TRUE(meet({}));
    const auto lend = [](int64_t ms, float bullets) {
        auto* world = qd::GameWorld::getInstance();
        const auto lent =
            world->createGameTemporaryWeapon(world->generateGameTemporaryWeaponId(), 21, hero().getOwner());
        lent->modifyAttrs(ms, bullets, 1);
        scene().views().useTempWeapon(*lent);
        return lent->getId();
    };
    const qd::Id timed = lend(2000, -1);
    raise(ev::Pause, false);
    pass(3);
    raise(ev::Resume);
    pass(1.8f);
    EXPECT_EQ(gun().getId(), timed);
    pass(0.3f);
    EXPECT_EQ(&gun(), hero().getPrivateWeapon());
    EXPECT_FALSE(qd::findObject<qd::GameWeapon>(timed));

    lend(-1, 5);
    pass(0.5f);
    trigger(true);
    EXPECT_TRUE(within(3, [] { return !gun().isTemporaryWeapon(); }));
    EXPECT_EQ(shots, 5);
    trigger(false);

    pass(1);
    lend(30000, 9);
    pass(0.5f);
    gun().setBulletCount(0);  // by the last shot of a burst
    trigger(true);
    EXPECT_TRUE(within(1, [] { return !gun().isTemporaryWeapon(); }));
    trigger(false);

    pass(1);
    lend(-1, 1);
    gun().setBulletCount(1);
    pass(0.5f);
    trigger(true);
    EXPECT_TRUE(within(1, [] { return gun().getBulletCount() == 0; }));
    emit(hero(), qd::ev::PlayWoundAnimation, hero());  // before its last shot is over
    trigger(false);
    pass(1);
    EXPECT_EQ(&gun(), hero().getPrivateWeapon());
    EXPECT_FALSE(hero().preparingWeapon);
}

TEST_F(Guns, TheComboClimbsByHitsAndFallsWhenTheyStop) {
    ASSERT_TRUE(meet({}));
    ComboMsg shown;
    listen(listeners, ev::onUpdateCombo, [&](ComboMsg& combo) { shown = combo; });
    const auto strength = [this] { return qd::BattleAttack(&hero(), &hero()).calculateDamageFactor(); };
    const float before = strength();
    const struct {
        int hits;
        float seconds;
        int points;
        int level;
        float strength;
    } steps[] = {{12, 0, 96, 0, 1},     {1, 0.9f, 104, 1, 1.1f}, {0, 0.2f, 79, 1, 1.1f},
                 {60, 0, 450, 3, 1.5f}, {0, 1.6f, 360, 3, 1.5f}, {0, 4, 0, 0, 1}};
    for (const auto& step : steps) {
        for (int i = 0; i < step.hits; ++i) heroView().addCombo();
        pass(step.seconds);
        EXPECT_EQ(std::pair(shown.combo, shown.level), std::pair(step.points, step.level));
        EXPECT_NEAR(strength() / before, step.strength, 0.01f);
    }
    listeners.clear();
}

using Team = Sparring;

TEST_F(Team, TheHeroTakesUpItsWeaponAgainAfterEveryFall) {
    ASSERT_TRUE(meet({}));
    complaints.clear();
    const qd::Id id = hero().getId();
    const std::pair<const char*, Fn<>> falls[] = {
        {"stun", [] { qd::apply(qd::newEffect(15, &hero()), hero()); }},
        {"woundPistol", [=] { raise(ev::floatSky, qd::Id(id)); }},
        {"woundPistol", [this] { tossUp(hero()); }},
        {"floating",
         [=] {
             const auto drop = call([=] {
                 EXPECT_EQ(playing(heroView()), "floating");
                 qd::moveTo(hero(), hero().getGamePosition());  // which sets her down
                 raise(ev::toGroundEvent, ToGround{id, -200});
             });
             raise(ev::toSkyEvent, ToSky{id, sequence(moveBy(0.4f, {0, 200}), drop)});
         }},
        {"death",
         [] {
             hero().setAvatarState(qd::AVATARSTATE_DEATH);
             heroView().runAction(sequence(delay(0.6f), call([] { raise(ev::Relive); })));
         }},
    };
    for (const auto& [shown, happen] : falls) {
        happen();
        EXPECT_TRUE(within(0.1f, [shown] { return playing(heroView()) == shown; }))
            << shown << ": " << playing(heroView());
        pass(4);
        EXPECT_EQ(playing(heroView()), "standPistol") << shown;
        EXPECT_TRUE(heroView().isShootable() && scene().hands().isEnableControl()) << shown;
        EXPECT_EQ(heroView().getPosition(), ConvertFromGameSpaceToWorldSpace(hero().getGamePosition())) << shown;
    }
    EXPECT_THAT(complaints, testing::IsEmpty());
}

TEST_F(Team, WhoDiesInTheAirStaysDown) {
    for (const bool isSlammed : {false, true}) {
        ASSERT_TRUE(meet({.partners = {1}}));
        Partner& partner = *scene().views().getActivePartner(0);
        for (const qd::Id id : {hero().getId(), partner.getPartnerId()})
            isSlammed ? raise(ev::toGroundEvent, ToGround{id, 0}) : raise(ev::floatSky, qd::Id(id));
        hero().setAvatarState(qd::AVATARSTATE_DEATH);
        partner.getGamePartner()->die();
        raise(ev::standEvent, partner.getPartnerId());
        pass(0.5f);
        EXPECT_FALSE(hero().isActive() || partner.isActive()) << isSlammed;
        EXPECT_EQ(playing(heroView()), "death") << isSlammed;
        EXPECT_NE(playing(partner), "getup") << isSlammed;
    }
}

TEST_F(Team, AFlareBombDrawsNobodyOverAWall) {
    constexpr uint32_t flareBomb = 101;
    ASSERT_TRUE(meet({}));
    qd::GameSpell& bomb = *hero().findGameSpell(flareBomb);
    const qd::GamePosition start = hero().getGamePosition();
    const float wall = hero().getScene()->getMovableRightUpPoint(start.x).x;
    hero().setGamePosition({wall - 60, 0, start.z});
    scene().hands().onAvatarSkill(&bomb);
    ASSERT_TRUE(within(2, [&] { return !bomb.getVariable("posX").isNull(); }));
    EXPECT_FLOAT_EQ(bomb.getVariable("posX").getFloatValue(), wall);  // where it draws them
}

TEST_F(Team, ASkillDoesWhatItsPageTells) {
    constexpr uint32_t hotBarrel = 103;
    ASSERT_TRUE(meet({}));
    const auto* ordinary = qd::MonsterDict::getDictContent(1, 1);
    for (const auto& [name, value] :
         {std::pair("armor", float(ordinary->armor)), std::pair("fireResist", ordinary->fireResist)})
        for (const auto& dummy : dummies) qd::setAttributePart(dummy->get(name), qd::AttributePart::Base, value);
    float blow = 0;
    listen(listeners, qd::ev::AttackDamageCommited, [&blow](qd::BattleAttack& attack) {
        if (blow == 0 && attack.getOwner() == &hero() && !attack.isCritical()) blow = attack.getDamage();
    });
    qd::GameSpell& skill = *hero().findGameSpell(hotBarrel);
    const float told = qd::expectedBlow(hero(), *skill.getTemplate(), skill.getSpellEffect());
    scene().hands().onAvatarSkill(&skill);
    ASSERT_TRUE(within(6, [&blow] { return blow > 0; }));
    EXPECT_NEAR(blow, told, told / 10);
}

TEST_F(Team, AFallenPartnerGetsUpAndTheOtherGroupTakesOver) {
    ASSERT_TRUE(meet({.partners = {1, 2, 3, 4}}));
    Partner& first = *scene().views().getActivePartner(0);
    const Partner& third = *scene().views().getPartnerWithPosForUI(2);
    qd::post(new qd::NoCalBattleAttack(dummies[0], first.getGamePartner(), 1e9));
    for (const char* group : {"subvert", "death", "getup", "stand"})
        EXPECT_TRUE(within(20, [&] { return playing(first) == group; })) << group;
    EXPECT_FALSE(third.isVisible());
    scene().views().cutPartnerGroup(1);
    pass(2);
    EXPECT_TRUE(third.isVisible() && third.isActive());
    EXPECT_FALSE(first.isVisible() || first.getAnimationGroupState(0)->isRunning());
}

TEST_F(Team, AFullPartnersButtonStaysReadyAfterTheOtherGroupsTurn) {
    ASSERT_TRUE(meet({.partners = {1, 2, 3, 4}}));
    const auto& button = *dynamic_cast<BattleSkillButtonUI*>(Tour::find("skill1"));
    scene().views().getActivePartner(0)->getGamePartner()->addSkillAnger(1'000'000, true);
    for (const bool isReady : {true, false, true}) {
        pass(0.1f);
        EXPECT_EQ(button.canCast(), isReady);
        raise(ev::SwitchPartnerGroup);
    }
}

TEST_F(Team, OnlyAFallenPartnersButtonIsGrey) {
    struct Picture : Node {
        static const Program* programOf(const Node& node) { return (node.*&Picture::getProgram)(); }
    };
    ASSERT_TRUE(meet({.partners = {1, 2, 3, 4}}));
    const Node& picture = *Tour::find("skill1/imgSkill");
    const Program* const coloured = Picture::programOf(picture);
    qd::GamePartner& fallen = *scene().views().getActivePartner(0)->getGamePartner();
    fallen.subvert();
    const Program* const grey = Picture::programOf(picture);
    EXPECT_NE(grey, coloured);
    fallen.addSkillAnger(1'000'000, true);
    pass(0.1f);
    EXPECT_FALSE(dynamic_cast<BattleSkillButtonUI*>(Tour::find("skill1"))->canCast());
    raise(ev::SwitchPartnerGroup);
    EXPECT_NE(Picture::programOf(picture), grey);
}

struct Moves : Sparring {
    AnimationObject* view = nullptr;

    bool cast(uint32_t spell) {
        const uint32_t owner = spell / 10 % 10;
        if (!prepare(spell < 200 ? Move{Side::hero, owner + 1, spell} : Move{Side::partner, owner, spell}))
            return false;
        view = casterView();
        before = leftovers();
        return provoke(spell);
    }

    static int nodesIn(const Node& node) {
        int count = dynamic_cast<const SkeletonNode*>(&node) || dynamic_cast<const ControlNode*>(&node);
        for (const auto& child : node.getChildren())
            count += child->isVisible() || child->hasActions() ? nodesIn(*child) : 0;
        return count;
    }

    static size_t count(uint8_t kind) {
        return qd::GameObjectManager::getInstance()->getGameObjectsByType(kind).size();
    }

    // What is on the field and in the world; a move must leave it as it was.
    std::string leftovers() const {
        std::string text = "nodes " + std::to_string(nodesIn(*scene().landscape().logicLayer()) +
                                                     nodesIn(*scene().landscape().underLogicLayer()));
        namespace Kind = qd::ObjectKind;
        for (const uint8_t kind : {Kind::Effect, Kind::Action, Kind::SpellThrowObject, Kind::Monster, Kind::Partner})
            text += ", " + qd::GameObjectManager::getInstance()->getObjectTypeName(kind) + " " +
                    std::to_string(count(kind));
        return text;
    }

    std::string before;
};

enum Outcome { hurts = 1, heals = 2, affectsEnemy = 4, affectsFriend = 8, carries = 16 };

struct TeamMove {
    uint32_t spell;
    int does;
    int blows = 999;  // at most, on three dummies
};

const TeamMove teamMoves[] = {
    {101, hurts | affectsEnemy, 3},
    {103, hurts},
    {105, hurts, 3},
    {106, hurts | affectsFriend},
    {111, hurts | affectsEnemy, 3},
    {112, heals | affectsFriend},
    {121, hurts | affectsEnemy, 15},
    {123, hurts},
    {211, hurts, 4},
    {212, hurts, 15},
    {213, affectsFriend},
    {215, hurts | affectsEnemy | carries, 1},
    {216, hurts, 12},
    {217, hurts},
    {218, hurts, 3},
    {219, hurts | carries},
    {221, hurts, 1},
    {222, hurts},
    {224, hurts, 3},
    {225, hurts, 3},
    {226, hurts | affectsEnemy, 3},
    {227, 0},
    {231, hurts, 1},
    {232, heals},
    {234, hurts, 1},
    {235, affectsFriend},
    {236, hurts, 3},
    {237, hurts | affectsEnemy, 5},
    {238, hurts | affectsEnemy, 15},
    {239, hurts | affectsEnemy, 18},
    {241, hurts, 1},
    {242, affectsEnemy},
    {244, hurts, 1},
    {245, hurts | affectsFriend, 1},
    {246, hurts, 9},
    {247, hurts, 9},
    {248, hurts, 21},
    {249, hurts | affectsEnemy, 6},
    {251, hurts | affectsEnemy, 1},
    {252, heals},
    {254, hurts, 3},
    {255, hurts, 3},
    {256, hurts | affectsEnemy | carries, 3},
    {257, hurts},
    {258, hurts},
    {259, hurts | affectsEnemy, 3},
    {261, hurts, 1},
    {262, hurts, 4},
    {264, hurts | affectsEnemy, 3},
    {265, hurts},
    {266, affectsFriend},
    {267, hurts},
    {268, hurts},
    {271, hurts, 3},
    {272, hurts, 4},
    {274, hurts, 5},
    {275, hurts | affectsEnemy | carries, 3},
    {276, hurts | affectsEnemy, 4},
    {277, hurts | affectsEnemy, 3},
    {278, hurts | affectsEnemy, 15},
    {281, hurts, 3},
    {282, hurts},
    {284, hurts, 4},
    {285, hurts | affectsEnemy | carries, 1},
    {286, hurts},
    {287, hurts | affectsEnemy | carries},
    {288, hurts | affectsEnemy},
    {289, hurts | carries, 1},
};

TEST_F(Moves, PartnersCastWhatTheyHaveChosenAndWhatAPassiveSkillAsksFor) {
    constexpr uint32_t tansy = 3, deepBreath = 233, patchUp = 232;
    ASSERT_TRUE(meet({.level = 24, .partners = {tansy}}));
    const qd::GamePartner& healer = *scene().views().getActivePartner(0)->getGamePartner();
    const auto casts = [&](uint32_t spell) { return [&, spell] { return healer.lastSpell->getTmplId() == spell; }; };
    EXPECT_TRUE(within(30, [&] { return healer.lastSpell && casts(deepBreath)(); }));
    for (int i = 0; i < 2; ++i) {
        hero().setHp(hero().getMaxHp() * 0.3f, false);
        qd::post(new qd::NoCalBattleAttack(dummies[0], &hero(), 1));
        EXPECT_TRUE(within(20, casts(patchUp)) && within(20, [] { return hero().getHpPercent() > 0.5f; })) << i;
        pass(5);
    }

    constexpr uint32_t shrike = 8, looseThread = 289;
    ASSERT_TRUE(meet({.level = 24, .partners = {shrike}}));
    qd::GamePartner& struck = *scene().views().getActivePartner(0)->getGamePartner();
    const auto vanishes = [&] { return struck.lastSpell && struck.lastSpell->getTmplId() == looseThread; };
    for (int blows = 0; blows < 100 && !within(0.3f, vanishes); ++blows)
        qd::post(new qd::NoCalBattleAttack(dummies[0], &struck, 1));
    EXPECT_TRUE(vanishes());
}

TEST_F(Moves, EachDoesItsWorkEndsAndLeavesNothingBehind) {
    int seen = 0;
    listen(listeners, qd::ev::GameEffectActivated, [&](qd::GameEffect& effect) {
        if (BattleField::running && effect.getHolder() && effect.getDuration() != 0)
            seen |= effect.getHolder()->camp == hero().camp ? affectsFriend : affectsEnemy;
    });
    for (const auto& [spell, expected, blows] : teamMoves) {
        SCOPED_TRACE(spell);
        seen = 0;
        ASSERT_TRUE(cast(spell));
        complaints.clear();
        const qd::GamePosition start = caster->getGamePosition();
        const auto isOver = [&] {
            if (view->getAnimationGroupState(0)->getSpell() || spell == 289)
                seen |= qd::groundDistance(caster->getGamePosition(), start) > 60 ? carries : 0;
            return isCasterAtEase() && leftovers() == before;
        };
        within(1, [&] { return isOver() && false; });
        EXPECT_TRUE(within(16, isOver)) << playing(*view) << ": " << leftovers() << " after " << before;
        EXPECT_TRUE(hero().getTurnable());
        seen |= (hits > 0 ? Outcome::hurts : 0) | (doneTo.contains(Deed::heals) ? Outcome::heals : 0);
        EXPECT_EQ(seen & expected, expected);
        EXPECT_LE(hits, blows);
        EXPECT_THAT(complaints, testing::IsEmpty());
    }
    listeners.clear();
}

TEST_F(Moves, BlowsInARowKeepTheirTimeAndStrength) {
    const struct {
        Move move;
        std::vector<float> strengths;  // against the first blow's
        float seconds;                 // from the first blow to the last
    } rows[] = {
        {{Side::hero, 3, 121}, {1, 1, 1, 1, 3.33f}, 1},          // a lamp burst
        {{Side::partner, 7, 272}, {1, 1.3f, 1.6f, 1.9f}, 2.5f},  // a cold snap
        {{Side::partner, 5, 254}, {1, 1.17f, 1.67f}, 0.9f},      // three turns of the ladle
        {{Side::monster, 321, 383, 240}, {1, 0.79f}, 1},         // keelhauled: up, and down
        {{Side::monster, 24, 404, 550}, {1, 1, 1, 1}, 1.5f},     // gusts of bad breath
    };
    for (const auto& [move, strengths, seconds] : rows) {
        SCOPED_TRACE(move.spell);
        ASSERT_TRUE(prepare(move));
        std::map<int64_t, float> blows;  // by their time
        Listeners ears;
        listen(ears, qd::ev::AttackDamageCommited, [&](qd::BattleAttack& attack) {
            if (attack.getOwner() == caster.get()) blows.emplace(qd::GetBattleTime(), attack.getEffectRatio());
        });
        provoke(move.spell);
        pass(6);
        std::vector<float> found;
        for (const auto& [time, strength] : blows) found.push_back(strength / blows.begin()->second);
        ASSERT_THAT(found, testing::Pointwise(testing::FloatNear(0.02f), strengths));
        EXPECT_NEAR((blows.rbegin()->first - blows.begin()->first) / 1000.f, seconds, 0.1f);
    }
}

TEST_F(Moves, AnAimedShotIsCriticalAndTheNextIsAsAnyOther) {
    constexpr uint32_t tansy = 3, harpoonJab = 231, steadyAim = 234;
    ASSERT_TRUE(prepare({Side::partner, tansy, steadyAim}));
    std::vector<bool> criticals;
    listen(listeners, qd::ev::AttackDamageCommited, [&](qd::BattleAttack& attack) {
        if (attack.getOwner() == caster.get()) criticals.push_back(attack.isCritical());
    });
    provoke(steadyAim);
    ASSERT_TRUE(within(3, [&] { return criticals.size() == 1; }));
    for (int i = 0; i < 3; ++i) qd::strike(*caster->findGameSpell(harpoonJab), *dummies[0]);
    ASSERT_TRUE(within(1, [&] { return criticals.size() == 4; }));
    EXPECT_THAT(criticals, testing::Contains(false));
    EXPECT_TRUE(criticals.front());
    listeners.clear();
}

TEST_F(Moves, ASplashOfPoisonSparesWhoStandsBehind) {
    constexpr uint32_t sloe = 7, brine = 278;
    ASSERT_TRUE(prepare({Side::partner, sloe, brine}));
    qd::GameMonster& behind = *dummies[2];
    behind.positionLocked = false;
    qd::moveTo(behind, {hero().getGamePosition().x - 180, 0, hero().getGamePosition().z});
    behind.positionLocked = true;
    provoke(brine);
    EXPECT_TRUE(within(5, [this] { return doneTo[Deed::hurts].contains("dummy 2"); }));
    pass(2);
    EXPECT_FALSE(doneTo[Deed::hurts].contains("dummy 3"));
}

// Lightning leaps on from whom it has struck, so it gets farther than the partner sees.
TEST_F(Moves, AChainReachesWhoIsOutOfReach) {
    constexpr uint32_t finch = 6, thunderKite = 262;
    ASSERT_TRUE(prepare({Side::partner, finch, thunderKite}));
    provoke(thunderKite);
    dummies[0]->positionLocked = false;
    qd::moveTo(*dummies[0], {caster->getGamePosition().x + 1000, 0, caster->getGamePosition().z});
    EXPECT_TRUE(within(5, [this] { return doneTo[Deed::hurts].contains("dummy 1"); }));
    EXPECT_TRUE(doneTo[Deed::hurts].contains("dummy 2"));
}

TEST_F(Moves, AfterTwoPlainBlowsComesTheHeavyOne) {
    constexpr uint32_t hobb = 4, bellClapper = 241, fullPeal = 244;
    ASSERT_TRUE(meet({.partners = {hobb}}));
    qd::GamePartner& partner = *scene().views().getActivePartner(0)->getGamePartner();
    eachFrame = [&partner] {  // he wouldn't come to it by himself
        partner.forEachGameSpell([](qd::GameSpell* spell) {
            if (spell->getTmplId() != bellClapper) spell->updateLastCastTime();
        });
    };
    EXPECT_TRUE(within(20, [&] { return partner.lastSpell && partner.lastSpell->getTmplId() == fullPeal; }));
}

// It is out of the fight for as long as they are in it.
TEST_F(Moves, APartnerStepsBackBehindItsCopies) {
    constexpr uint32_t paperDolls = 282;
    ASSERT_TRUE(cast(paperDolls));
    const size_t alone = count(qd::ObjectKind::Partner);
    ASSERT_TRUE(within(10, [&] { return count(qd::ObjectKind::Partner) == alone + 3; }));
    EXPECT_TRUE(within(3, [this] { return !view->isVisible(); }));
    EXPECT_TRUE(within(40, [&] { return count(qd::ObjectKind::Partner) == alone; }));
    EXPECT_TRUE(within(3, [this] { return view->isVisible(); }));
}

TEST_F(Moves, AStabFromBehindIsForTheMightiest) {
    constexpr uint32_t shrike = 8, backStitch = 285, boss = 21;
    ASSERT_TRUE(prepare({Side::partner, shrike, backStitch}));
    const qd::GamePosition at = hero().getGamePosition();
    dummies.emplace_back(scene().getCurrentGameScene()->getGameSectionByX(0)->spawnMonster(
        qd::GameWorld::getInstance()->newId(qd::ObjectKind::Monster), {.monsterTmplId = boss}, {at.x + 700, at.z}, 0,
        "StandMonsterLogic", 1000));
    pass(2);
    provoke(backStitch);
    EXPECT_TRUE(within(5, [this] { return doneTo.contains(Deed::hurts); }));
    EXPECT_THAT(doneTo[Deed::hurts], testing::ElementsAre("dummy 4"));
    EXPECT_TRUE(within(1, [this] { return dummies[3]->getMonsterState() != qd::MONSTERSTATE_STUN; }));
}

// Each move gets one of the flaws in all its numbers.
TEST_F(Moves, EachEndsWhateverItsRowSays) {
    const qd::AnyValue flaws[] = {{}, 0, -5, 2'000'000'000};
    ASSERT_TRUE(meet({}));  // loads the tables
    qd::DataFile file("template/tpl_spell.json");
    for (const qd::Json& row : file.records()) {
        const uint32_t spell = row["tmplId"].GetUint();
        if (!row.HasMember("paramsObj") || std::ranges::count(teamMoves, spell, &TeamMove::spell) == 0) continue;
        qd::SpellTemplate& record = *qd::getTemplate<qd::SpellTemplate>(spell);
        const qd::SpellTemplate sound = record;
        for (const auto& parameter : row["paramsObj"].GetObject())
            if (parameter.value.IsNumber())
                record.setVariable(parameter.name.GetString(), flaws[spell % std::size(flaws)]);
        complaints.clear();
        cast(spell);
        pass(1);
        EXPECT_TRUE(within(22, [this] { return isCasterAtEase(); })) << spell << ": " << playing(*view);
        leave();
        expectComplaintsOnlyAbout(spell);
        record = sound;
    }
}

TEST_F(Moves, EachSurvivesBeingCutShort) {
    const std::pair<const char*, Fn<>> mishaps[] = {
        {"stunned", [this] { qd::apply(qd::newEffect(37, caster), *caster); }},
        {"no enemy left",
         [this] {
             for (const auto& dummy : dummies) qd::post(new qd::NoCalBattleAttack(&hero(), dummy, 1e9));
         }},
        {"knocked down",
         [this] {
             if (caster != &hero()) qd::post(new qd::NoCalBattleAttack(dummies[0], caster, 1e9));
         }},
        {"called away",
         [this] {
             for (const int crew : {1, 0}) {
                 scene().views().cutPartnerGroup(crew);
                 pass(0.5f);
             }
         }},
    };
    for (const uint32_t spell : std::views::transform(teamMoves, &TeamMove::spell)) {
        for (const auto& [what, happen] : mishaps) {
            SCOPED_TRACE(std::to_string(spell) + ", " + what);
            ASSERT_TRUE(cast(spell));
            complaints.clear();
            pass(0.4f);
            raise(ev::Pause, false);
            pass(0.2f);
            raise(ev::Resume);
            pass(0.4f);
            happen();
            const auto isClear = [&] {
                return count(qd::ObjectKind::Action) + count(qd::ObjectKind::SpellThrowObject) == 0;
            };
            EXPECT_TRUE(within(16, [&] { return isCasterAtEase() && isClear(); }))
                << playing(*view) << ": " << leftovers();
            EXPECT_THAT(complaints, testing::IsEmpty());
        }
        ASSERT_TRUE(cast(spell));
        pass(0.8f);
        leave();
        EXPECT_THAT(complaints, testing::IsEmpty()) << spell << ", left";
    }
}

}  // namespace
