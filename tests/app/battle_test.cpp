// Battles in the real scene, without a window and without a server.
#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/CutScene/cut_scene_actions.h"
#include "Classes/Object/Enemy/Enemy.h"
#include "Classes/Object/Partner/Partner.h"
#include "Classes/Object/Shot/DropItem.h"
#include "Classes/Object/Talk/ChatPopo.h"
#include "Classes/Scene/Battle/BattleFieldScene.h"
#include "Classes/Scene/Battle/Field/ShakeScreenTemplateManager.h"
#include "Classes/Scene/LoadingSence.h"
#include "Classes/Template/CutSceneTemplate.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/cover.h"
#include "InBattle.h"
#include "account/GameAccount.h"
#include "account/GameItem.h"
#include "account/StageEndMsg.h"
#include "account/events.h"
#include "app/workshop/stage_trials.h"
#include "headless_director/HeadlessWorld.h"
#include "hud/BattleUILayer.h"
#include "hud/Controls/BattleSkillButtonUI.h"
#include "hud/Field/EffectIconUI.h"
#include "hud/Gun/AimSightUI.h"
#include "hud/Status/BoxPickupUI.h"
#include "hud/events.h"
#include "net/MessageConvert.h"
#include "net/events.h"
#include "rules/fighting/combat.h"
#include "rules/fighting/monster_life.h"
#include "world/GameWorld.h"
#include "world/combat/BattleAttack.h"
#include "world/events.h"
#include "world/instance/GameDropItem.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/instance/scene_messages.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"

namespace {

// What happened, without when and where.
struct Outline {
    Outline() {
        listen(listeners, qd::ev::SectionOnEnter, [this](qd::SectionRef& at) { note("enter", at.sectionId); });
        listen(listeners, qd::ev::SectionFinished, [this](qd::SectionRef& at) { note("finish", at.sectionId); });
        listen(listeners, qd::ev::MonsterCreated, [this](qd::MonsterMade& made) {
            if (made.eventId) note("wave", made.eventId);
        });
        listen(listeners, qd::ev::InstanceFinished, [this](qd::GameInstance& run) { result = run.getState(); });
    }
    void note(const std::string& what, int number) { lines.push_back(what + " " + std::to_string(number)); }

    Listeners listeners;
    std::vector<std::string> lines;
    int result = 0;
};

using Battle = InBattle;

TEST_F(Battle, TheSceneAndItsStandInPlayTheSameStage) {
    constexpr int level = 14;
    for (const uint32_t stage : {101, 103, 108}) {
        SCOPED_TRACE(stage);
        std::optional<Outline> outline(std::in_place);
        ASSERT_TRUE(begin(stage, true, level));
        EXPECT_TRUE(playUntilDecided(frames, *battle)) << battle->describeField();
        const std::vector<std::string> seen = outline->lines;
        EXPECT_EQ(outline->result, qd::INSTANCE_WON);
        clear();

        outline.emplace();
        base::Clock& clock = base::Clock::get();
        {
            qd::HeadlessWorld headless({SOURCE_DIR "/build/content", SOURCE_DIR "/content"});
            qd::Lineup team = qd::fairLineup(level);
            team.partners = {1, 2};
            ASSERT_TRUE(headless.recruit(team) && headless.start(stage));
            headless.fightAlone();
            headless.play(600);
        }
        base::Clock::set(&clock);
        EXPECT_EQ(outline->lines, seen);
        EXPECT_EQ(outline->result, qd::INSTANCE_WON);
    }
}

TEST_F(Battle, ATeamThatKeepsUpWinsAndOneThatDoesNotLoses) {
    const struct {
        uint32_t stage;
        int level;  // 0: the stage's
        std::vector<uint32_t> partners;
        bool won;
    } trials[] = {{108, 0, {1, 2}, true},  {208, 0, {1, 2}, true}, {308, 0, {1, 2}, true}, {108, 1, {}, false},
                  {204, 6, {1, 2}, false}, {207, 0, {1, 2}, true}, {207, 8, {}, false}};
    for (const auto& trial : trials) {
        partners = trial.partners;
        ASSERT_TRUE(begin(trial.stage, true, trial.level));
        EXPECT_TRUE(playUntilDecided(frames, *battle)) << battle->describeField();
        EXPECT_EQ(battle->outcome().won, trial.won) << trial.stage << " at level " << trial.level;
    }
}

TEST_F(Battle, IsTheSameOnASlowComputer) {
    secondWeapon = 7;  // its rockets strike each of a crowd, once
    Listeners listeners;
    listen(listeners, ev::InstanceOnEnter, [] { scene().hands().onChangeWeapon(); });
    for (const uint32_t stage : {104, 105}) {
        std::vector<float> hits;
        for (const float framesASecond : {20.f, 5.f}) {
            frames.frameSeconds = 1 / framesASecond;
            ASSERT_TRUE(begin(stage, true));
            EXPECT_TRUE(playUntilDecided(frames, *battle)) << battle->describeField();
            EXPECT_TRUE(battle->outcome().won) << stage;
            hits.push_back(static_cast<float>(battle->outcome().hits));
        }
        EXPECT_NEAR(hits[1] / hits[0], 1, 0.05) << stage;
    }
}

TEST_F(Battle, TheSameSeedGivesTheSameFight) {
    const auto fieldAfterAWhile = [this](uint32_t seed) {
        begin(104, true, 0, seed);
        frames.pass(20);
        return battle->describeField() + " after " + std::to_string(battle->outcome().hits);
    };
    const std::string first = fieldAfterAWhile(5);
    EXPECT_NE(fieldAfterAWhile(6), first);
    EXPECT_EQ(fieldAfterAWhile(5), first);
}

TEST_F(Battle, TheHeroFollowsTheKeysThatAreDown) {
    ASSERT_TRUE(fight(102, 20));
    const auto key = [](int code, bool down, int place = 0) { return [=] { Input::get().key(code, down, place); }; };
    const struct {
        const char* what;
        Fn<> act;
        int direction;
    } steps[] = {
        {"left", key(keyLeft, true), -1},
        {"and right", key(keyRight, true), 0},
        {"left comes up", key(keyLeft, false), 1},
        {"a second key for right", key(keyRight, true, 7), 1},
        {"one of the two comes up", key(keyRight, false, 7), 1},
        {"control is taken", [] { scene().hands().enableControl(false); }, 0},
        {"and returns", [] { scene().hands().enableControl(true); }, 1},
        {"a pause", [] { raise(ev::Pause, false); }, 0},
        {"the key comes up in it", key(keyRight, false), 0},
        {"the pause ends", [] { raise(ev::Resume); }, 0},
    };
    for (const auto& step : steps) {
        const float before = hero().getGamePosition().x;
        step.act();
        frames.frame();
        const float moved = hero().getGamePosition().x - before;
        EXPECT_EQ((moved > 0) - (moved < 0), step.direction) << step.what;
    }
}

TEST_F(Battle, EachPauseLevelHoldsOneKindMore) {
    ASSERT_TRUE(fight(102, 20));
    const Enemy& enemy = firstEnemy();
    for (const int level : {1, 3, 5, 5, 2, 5, 0}) {
        scene().standstill().setPauseLevel(level);
        EXPECT_EQ(enemy.isPaused(), level >= 1) << level;
        EXPECT_EQ(scene().views().avatarView()->isPaused(), level >= 3) << level;
        EXPECT_EQ(scene().views().getActivePartner(0)->isPaused(), level >= 3) << level;
        EXPECT_EQ(scene().isPaused(), level >= 5) << level;
    }

    // Two in the spotlight, and a pause meanwhile.
    scene().standstill().handlerKing(scene().views().avatarView(), false);
    scene().standstill().handlerKing(scene().views().getActivePartner(0), false);
    raise(ev::Pause, false);
    raise(ev::Resume);
    scene().standstill().handlerKing(scene().views().avatarView(), true);
    EXPECT_TRUE(enemy.isPaused() && scene().views().avatarView()->isPaused());
    EXPECT_FALSE(scene().views().getActivePartner(0)->isPaused());
    scene().standstill().handlerKing(scene().views().getActivePartner(0), true);
    EXPECT_FALSE(enemy.isPaused() || scene().views().avatarView()->isPaused());

    // A wound that goes on hurting may fell her meanwhile.
    scene().standstill().handlerKing(scene().views().getActivePartner(0), false);
    hero().setHp(0, false);
    hero().setAvatarState(qd::AVATARSTATE_DEATH);
    scene().standstill().handlerKing(scene().views().getActivePartner(0), true);
    EXPECT_FALSE(scene().views().avatarView()->isPaused());
}

TEST_F(Battle, AHeldBulletLeavesNoShadowOnTheGround) {
    ASSERT_TRUE(fight(102, 20));
    const auto shown = [] {
        return std::ranges::count_if(scene().landscape().underLogicLayer()->getChildren(),
                                     [](const auto& thing) { return thing->isVisible(); });
    };
    const auto before = shown();
    scene().hands().onStartShot();
    ASSERT_TRUE(frames.passUntil([&] { return shown() > before; }, 2));
    scene().standstill().setPauseLevel(Standstill::bulletsPaused);
    EXPECT_EQ(shown(), before);
}

TEST_F(Battle, MusicThatIsSwitchedOffStaysOffAfterAPause) {
    ASSERT_TRUE(fight(102, 20));
    ASSERT_TRUE(Audio::get().isMusicPlaying());
    OptionManager::stopBackgroundMusic(true);
    raise(ev::Pause, false);
    raise(ev::Resume);
    EXPECT_FALSE(Audio::get().isMusicPlaying());
    OptionManager::resumeBackgroundMusic(true);
    EXPECT_TRUE(Audio::get().isMusicPlaying());
}

// In the set-up, walking in, in the cut scene, fighting, in slow motion, at the chest, on the win screen.
TEST_F(Battle, CanBeLeftReplayedAndHiddenAtAnyMoment) {
    const std::function<bool()> moments[] = {
        [] { return scene().views().avatarView() != nullptr; },
        [] { return scene().standstill().cutScene() != nullptr; },
        [this] { return battle->outcome().hits > 3; },
        [this] { return battle->outcome().decided; },
        [] { return scene().ending().isDropBoxWaiting(); },
        [this] { return battle->outcome().shown; },
    };
    ASSERT_TRUE(begin(101, true, 30));
    for (const auto& moment : moments) {
        SCOPED_TRACE(&moment - moments);
        ASSERT_TRUE(until([&] { return BattleField::running && moment(); })) << battle->describeField();
        const Weak<BattleFieldScene> old = &scene();
        app.onBackground();
        raise(ev::Replay, LeaveRequest{});
        ASSERT_TRUE(until([&] { return !old && BattleField::running && scene().views().avatarView(); }));
        EXPECT_EQ(Scheduler::get().getTimeScale(), 1);
        EXPECT_FALSE(hero().getFlag("invincible"));
    }
    frames.pass(3);
    raise(qd::ev::ExitInstance, LeaveRequest{});
    EXPECT_TRUE(reachesTown());
}

TEST_F(Battle, AWinThatIsLeftAtItsChestIsReportedOnce) {
    int reports = 0;
    Listeners listeners;
    listen(listeners, qd::ev::stageEnd, [&](const qd::StageEndMsg&) { ++reports; });
    ASSERT_TRUE(fight(102, 20));
    scene().getGameInstance()->finish(qd::INSTANCE_WON);
    ASSERT_TRUE(until([] { return scene().ending().isDropBoxWaiting(); }));
    raise(qd::ev::ExitInstance, LeaveRequest{});
    EXPECT_TRUE(reachesTown());
    EXPECT_EQ(reports, 1);
}

TEST_F(Battle, ARefusedReplayLeadsToTheTown) {
    for (const int refusal : {-36, -471}) {  // the other has a reaction of its own, and no words
        ASSERT_TRUE(fight(102, 20));
        std::string news = "The ferry is late.";
        raise(qd::ev::ShowSysMsg, &news);
        frames.pass(3);
        EXPECT_TRUE(scene().getGameInstance());
        qd::GameWorld::getInstance()->setBattleEntranceData({.logicName = practiceEntrance});  // it knows no such stage
        raise(ev::Replay, LeaveRequest{});
        raise(qd::ev::MessageError);  // its answer got lost, and "Try again" may bring it
        frames.pass(3);
        EXPECT_TRUE(BattleField::running);
        const auto refused = qd::ServerMessage::create(204);
        refused->errorCode = refusal;
        MessageErrorHandler::report(*refused);
        EXPECT_TRUE(reachesTown()) << refusal;
    }
}

TEST_F(Battle, AStageThatCantBeLoadedLeavesRoomForAnother) {
    constexpr unsigned missing = 9999;
    ASSERT_TRUE(begin(102));
    const qd::GameInstance& run = *qd::GameWorld::getInstance()->getRunningInstance();
    LoadingSence::enterInstance(102, missing, run.getId(), run.getAvatar()->getId(), practiceEntrance);
    EXPECT_TRUE(reachesTown());
}

TEST_F(Battle, AFallenHeroCanBeRevivedAndElseLoses) {
    ASSERT_TRUE(fight(102));
    hero().setHp(0, true);
    hero().setAvatarState(qd::AVATARSTATE_DEATH);
    qd::GamePartner& partner = *scene().views().getActivePartner(0)->getGamePartner();
    partner.subvert();
    hero().getCurrentWeapon()->setBulletCount(1);
    frames.frame();
    EXPECT_FALSE(scene().hands().isEnableControl());
    raise(ev::Relive);
    EXPECT_TRUE(partner.isActive());
    EXPECT_EQ(hero().getHpPercent(), 1);
    EXPECT_EQ(hero().getCurrentWeapon()->getBulletCount(), hero().getCurrentWeapon()->getAmmunitionCap());
    frames.pass(3);
    EXPECT_TRUE(scene().hands().isEnableControl() && hero().isActive());

    partners.clear();
    ASSERT_TRUE(begin(308, true, 1));
    EXPECT_TRUE(until([this] { return battle->outcome().shown; })) << battle->describeField();
    EXPECT_FALSE(battle->outcome().won);
}

TEST_F(Battle, TheLightOfTheLensesIsHersUntilTheLastFalls) {
    ASSERT_TRUE(fight(307, 30));
    std::vector<qd::Ref<qd::GameMonster>> lenses;
    scene().getCurrentGameScene()->forEachGameMonster([&](qd::GameMonster* monster) {
        if (monster->getTmplId() == 60) lenses.emplace_back(monster);
    });
    ASSERT_EQ(lenses.size(), 2u);
    qd::killMonster(*lenses[0], 0);
    frames.pass(0.1f);
    EXPECT_TRUE(Tour::find("TempSkillButtonUI"));

    const Avatar& view = *scene().views().avatarView();
    scene().hands().onAvatarTemporarySkill();
    EXPECT_FALSE(view.isShootable());
    EXPECT_FALSE(dynamic_cast<Widget&>(*Tour::find("TempSkillButtonUI/imgSkill")).isTouchEnabled()) << "it rests";
    frames.pass(0.4f);
    qd::killMonster(*lenses[1], 0);  // in the middle of her move
    frames.pass(1.5f);
    EXPECT_FALSE(Tour::find("TempSkillButtonUI"));
    EXPECT_TRUE(view.isShootable());
}

TEST_F(Battle, PartnersWinForAFallenHero) {
    ASSERT_TRUE(fight(102));
    hero().setHp(0, true);
    hero().setAvatarState(qd::AVATARSTATE_DEATH);
    scene().getGameInstance()->finish(qd::INSTANCE_WON);
    EXPECT_TRUE(until([this] { return battle->outcome().shown; })) << "nobody opened the chest";
    EXPECT_TRUE(battle->outcome().won);
}

TEST_F(Battle, TheOpeningScenePlaysOnceAndAFallenPartnerGetsUp) {
    int scenes = 0;
    Listeners listeners;
    listen(listeners, qd::ev::StartCutScene, [&] { ++scenes; });
    ASSERT_TRUE(fight(101, 20));
    ASSERT_TRUE(until([this] {
        if (Tour::find("TalkConversation")) {
            frames.pass(0.4f);
            for (const bool down : {true, false}) Input::get().key(keyFire, down);
        }
        return !scene().standstill().cutScene();
    }));
    for (const int key : {keyLeft, keyRight}) {
        Input::get().key(key, true);
        frames.pass(1.5f);
        Input::get().key(key, false);
    }
    EXPECT_EQ(scenes, 1);

    qd::GamePartner& partner = *scene().views().getActivePartner(0)->getGamePartner();
    partner.subvert();
    frames.pass(1);
    EXPECT_EQ(partner.getPartnerState(), qd::PARTNERSTATE_DEATH);
    EXPECT_TRUE(until([&] { return partner.getPartnerState() == qd::PARTNERSTATE_STAND; }));
}

TEST_F(Battle, MissingFilesNeverFreezeIt) {
    battle.emplace();  // reads the tables while the files are whole
    put(overlay + "scene/ferry-steps.json", "{");
    put(overlay + "spine/nipper.skel", "no skeleton");
    put(overlay + "spine/nipper.json", "no skeleton");
    Files::get().setSearchPaths({overlay, SOURCE_DIR "/build/content", SOURCE_DIR "/content"});
    ASSERT_TRUE(begin(102, true, 30));
    EXPECT_TRUE(until([this] { return battle->outcome().shown; })) << battle->describeField();

    put(overlay + "csd/battle/BattlePanel.lay", "");
    Files::get().setSearchPaths({overlay, SOURCE_DIR "/build/content", SOURCE_DIR "/content"});
    ASSERT_TRUE(begin(102));
    EXPECT_TRUE(reachesTown());
}

TEST_F(Battle, ASectionsAttackFallsAroundTheHeroAndStaysOnTheGround) {
    ASSERT_TRUE(fight(102, 20));
    scene().standstill().setGameInstancePauseLevel(1);
    const size_t before = scene().landscape().underLogicLayer()->getChildren().size();
    raise(ev::onSectionAttack, {.delay = 0.5f,
                                .skeletonId = 110017,
                                .animation = "1",
                                .count = 2,
                                .points = {{1, {50, 900}}},
                                .pointsRelative = true});
    frames.pass(0.6f);
    const auto effects = scene().landscape().underLogicLayer()->getChildren();
    ASSERT_EQ(effects.size(), before + 2);
    EXPECT_EQ(effects.back()->getPosition(),
              Vec2(hero().getGamePosition().x + 50, scene().landscape().getSceneConfig()->groundUpY));
    frames.pass(2);
    EXPECT_EQ(effects.back()->getParent(), nullptr);
}

TEST_F(Battle, GoesOnBehindTheCurtainOfAnotherMap) {
    ASSERT_TRUE(fight(102, 20));
    const Weak<Node> oldLayer = scene().landscape().logicLayer();
    EXPECT_FALSE(scene().landscape().switchMap(7));
    raise(ev::onSwitchMap, {0, 110017, "1"});
    frames.pass(3);
    EXPECT_FALSE(oldLayer);
    EXPECT_EQ(scene().views().avatarView()->getParent(), scene().landscape().logicLayer());
    hero().setAvatarState(qd::AVATARSTATE_STAND);
    Input::get().key(keyRight, true);
    frames.pass(0.5f);
    Input::get().key(keyRight, false);
    EXPECT_GT(hero().getGamePosition().x, 1000);
}

// --- The other ways to fight ---

void steer(Vec2 towards, Vec2 nearEnough) {
    const auto hold = [](int key, bool down) {
        if (Input::get().isKeyDown(key) != down) Input::get().key(key, down);
    };
    hold(keyLeft, towards.x < -nearEnough.x);
    hold(keyRight, towards.x > nearEnough.x);
    hold(keyDown, towards.y < -nearEnough.y);
    hold(keyUp, towards.y > nearEnough.y);
}

// From a point of the field to the leftmost of the creatures that are right of it by so much.
Vec2 wayToFirstCreature(Vec2 from, float ahead) {
    std::optional<Vec2> first;
    for (const auto& monster : InBattle::scene().getCurrentGameScene()->getGameMonsterList()) {
        const qd::GamePosition at = monster->getGamePosition();
        const bool counts = monster->isActive() && monster->camp != 1 && at.x - from.x > ahead;
        if (counts && (!first || at.x < first->x)) first = Vec2(at.x, at.z);
    }
    return first.value_or(from) - from;
}

void manTheGun() {
    const auto* sight = dynamic_cast<AimSightUI*>(Tour::find("AimSightUI"));
    if (!sight) return;
    const Vec2 way = wayToFirstCreature({sight->getAimGamePosition().x, sight->getAimGamePosition().z}, -9999);
    steer(way, {15, 30});
    const bool onTarget = way != Vec2() && way.length() < 120;
    if (Input::get().isKeyDown(keyFire) != onTarget) Input::get().key(keyFire, onTarget);
}

void raceIntoThem() {
    const qd::GamePosition at = InBattle::hero().getGamePosition();
    steer({0, wayToFirstCreature({at.x, at.z}, 0).y}, {0, 30});
}

void keepToTheEdge() { steer({0, -1}, {}); }

TEST_F(Battle, WhatSheMissesInTheRaceStandsAsLongAsItIsInSight) {
    ASSERT_TRUE(fight(903));
    std::map<qd::Id, float> seenAt;
    int left = 0;
    Listeners listeners;
    listen(listeners, qd::ev::MonsterDie, [&](qd::GameMonster& fallen) {
        constexpr int kickedAway = 6;
        if (fallen.getDeathType() == kickedAway) return;
        ++left;
        EXPECT_LT(seenAt[fallen.getId()], 0);
    });
    for (int frame = 0; frame < 15 * 60; ++frame) {
        keepToTheEdge();
        frames.frame();
        for (const auto& enemy : scene().views().allEnemies())
            if (enemy->isActive()) seenAt[enemy->getMonsterId()] = enemy->getParent()->toWorld(enemy->getPosition()).x;
    }
    steer({}, {});
    EXPECT_GT(left, 5);
}

TEST_F(Battle, EachModeCanBeWonAndLost) {
    const struct {
        uint32_t stage;
        const char* mode;
        void (*wins)() = nullptr;   // else it fights by itself
        void (*loses)() = nullptr;  // else it stands still
    } modes[] = {
        {902, "the gun", manTheGun},
        {903, "the race", raceIntoThem, keepToTheEdge},
        {904, "the chase"},
        {907, "the hunt"},
        {908, "defence"},
        {909, "collecting"},
        {910, "the gun, for points", manTheGun},
    };
    for (const auto& [stage, mode, wins, loses] : modes) {
        for (const bool tries : {true, false}) {
            SCOPED_TRACE(std::string(mode) + (tries ? ", won" : ", lost"));
            partners = tries ? std::vector{1u, 2u} : std::vector{0u};
            ASSERT_TRUE(begin(stage, tries && !wins));
            const auto play = tries ? wins : loses;
            for (int frame = 0; frame < 150 * 60 && !battle->outcome().decided; ++frame) {
                if (play && BattleField::running && scene().views().avatarView()) play();
                frames.frame();
            }
            steer({}, {});
            Input::get().key(keyFire, false);
            ASSERT_TRUE(battle->outcome().decided) << battle->describeField();
            EXPECT_EQ(battle->outcome().won, tries) << "after " << battle->outcome().seconds;
            // Fire opens the chest; a tap passes the reason of a loss.
            EXPECT_TRUE(frames.passUntil([&] {
                if (tries) Input::get().key(keyFire, !Input::get().isKeyDown(keyFire));
                for (const TouchType type : {TouchType::began, TouchType::ended}) Input::get().touch(type, {960, 700});
                return battle->outcome().shown;
            }));
            Input::get().key(keyFire, false);
            EXPECT_EQ(logged("play animation failed"), 0);
        }
    }
}

TEST_F(Battle, TheGunStaysOnItsTargetWhileASkillIsNotReady) {
    ASSERT_TRUE(fight(902));
    frames.pass(1);  // the buttons come in
    const auto& sight = *dynamic_cast<AimSightUI*>(Tour::find("AimSightUI"));
    const auto aim = [&] { return Vec2(sight.getAimGamePosition().x, sight.getAimGamePosition().z); };
    const Vec2 before = aim();
    for (const int button : {1, 2, 3, 4}) {
        const BattleSkillButtonUI& skill = *scene().getUILayer()->getSkillButton(button);
        for (int tap = 0; tap < 2; ++tap) {
            Input::get().touch(TouchType::began, sight::middleOf(*skill.touchArea()));
            frames.pass(0.3f);
            Input::get().touch(TouchType::ended, sight::middleOf(*skill.touchArea()));
        }
        EXPECT_EQ(aim(), before) << button;
    }
}

TEST_F(Battle, AfterAPauseTheFixedGunFiresOnAndNoOther) {
    ASSERT_TRUE(fight(902));
    int shots = 0, fromHerHand = 0;
    Listeners listeners;
    listen(listeners, ev::AddOverloadProgressEvent, [&] { ++shots; });
    listen(listeners, qd::ev::MakeBullet, [&] { ++fromHerHand; });
    Input::get().key(keyFire, true);
    frames.pass(0.5f);
    raise(ev::Pause, false);
    frames.pass(0.5f);
    raise(ev::Resume);
    shots = 0;
    frames.pass(1);
    EXPECT_GT(shots, 0);
    Input::get().key(keyFire, false);
    frames.pass(2);
    EXPECT_EQ(fromHerHand, 0);
}

TEST_F(Battle, ABonusThatStillFliesWhenTheTimeIsUpCounts) {
    Listeners listeners;
    std::vector<int> row;
    int bonus = 0, score = 0, reported = 0;
    std::vector<int> gains;
    listen(listeners, ev::updateCombinationArray, [&](std::vector<int>& kinds) { row = kinds; });
    listen(listeners, ev::updateCombinationExternScore, [&](int& points) { bonus = points; });
    listen(listeners, ev::GunStageSetScoreEvent,
           [&](int& points) { gains.push_back(points - std::exchange(score, points)); });
    listen(listeners, qd::ev::stageEnd, [&](const qd::StageEndMsg& end) { reported = end.reward.score; });
    int next = 0;
    listen(listeners, ev::updateCombinationIndex, [&](int& index) { next = index; });
    ASSERT_TRUE(fight(910));
    const auto falls = [](int kind) {
        qd::GameMonster* monster = scene().getCurrentGameScene()->getGameSectionList().front()->spawnMonster(
            qd::GameWorld::getInstance()->newId(qd::ObjectKind::Monster), {.monsterTmplId = uint32_t(kind)}, {900, 200},
            0);
        emit(*monster, qd::ev::MonsterDie, *monster);
    };
    constexpr int inNoRow = 34;
    falls(inNoRow);
    EXPECT_EQ(next, 0);
    for (const int kind : std::vector(row)) falls(kind);
    scene().getGameInstance()->finish(qd::INSTANCE_WON);
    frames.pass(1);
    EXPECT_THAT(gains, testing::Contains(bonus));
    EXPECT_EQ(reported, score);
}

// --- The HUD ---

TEST_F(Battle, StickKeysAndFireButtonWorkTogether) {
    ASSERT_TRUE(fight(102, 20));
    const auto* stick = dynamic_cast<BattleUILayer&>(*Tour::find("BattleUILayer")).getJoystick();
    const Vec2 middle = stick->toWorld({});
    const auto thumb = [=](TouchType type, float dx) {
        return [=] { Input::get().touch(type, middle + Vec2(dx, 0)); };
    };
    const struct {
        const char* what;
        Fn<> act;
        int direction;
    } steps[] = {
        {"a thumb beside the stick", thumb(TouchType::began, 700), 0},
        {"comes up", thumb(TouchType::ended, 700), 0},
        {"a thumb right of its middle", thumb(TouchType::began, 70), 1},
        {"a key doesn't take over", [] { Input::get().key(keyLeft, true); }, 1},
        {"nor does firing", [] { Input::get().key(keyFire, true); }, 1},
        {"the thumb slides far off", thumb(TouchType::moved, 700), 1},
        {"and comes up: the key counts", thumb(TouchType::ended, 700), -1},
        {"all keys come up", [] { Input::get().key(keyLeft, false), Input::get().key(keyFire, false); }, 0},
    };
    for (const auto& step : steps) {
        const float before = hero().getGamePosition().x;
        step.act();
        frames.pass(0.05f);
        const float moved = hero().getGamePosition().x - before;
        EXPECT_EQ((moved > 0) - (moved < 0), step.direction) << step.what;
    }
    for (const auto& [at, depth] : {std::pair(Vec2(60, 15), 0.f), {Vec2(60, 40), 0.7f}}) {  // one of eight directions
        Input::get().touch(TouchType::began, middle + at);
        EXPECT_NEAR(stick->getVelocity().y, depth, 0.01f);
        Input::get().touch(TouchType::ended, middle + at);
    }
}

TEST_F(Battle, KeysTouchTheButtonsAndAFingerMakesThemLarge) {
    secondWeapon = 2;
    ASSERT_TRUE(fight(105));
    BattleUILayer& hud = *scene().getUILayer();
    BattleSkillButtonUI& skill = *hud.getSkillButton(3);
    const auto press = [this](int key) {
        Input::get().key(key, true);
        frames.pass(0.1f);
        Input::get().key(key, false);
    };
    const qd::GameWeapon* pistol = hero().getCurrentWeapon();
    press('Q');
    EXPECT_TRUE(frames.passUntil([&] { return hero().getCurrentWeapon() != pistol; }, 2));
    ASSERT_TRUE(frames.passUntil([&] { return skill.canCast(); }, 5));
    press('1');
    EXPECT_TRUE(hero().isPlayingSpell() && !skill.canCast());
    const qd::GameSpell* thrown = hero().getCurGameSpell();
    press('2');
    EXPECT_EQ(hero().getCurGameSpell(), thrown) << "the throw is paid for, and isn't cut off";
    EXPECT_TRUE(frames.passUntil([&] { return hero().getCurGameSpell() != thrown; }, 2)) << "the next one follows";
    const qd::GameWeapon* repeaters = hero().getCurrentWeapon();
    press('Q');
    EXPECT_EQ(hero().getCurrentWeapon(), repeaters);
    EXPECT_TRUE(frames.passUntil([&] { return hero().getCurrentWeapon() == pistol; }, 9)) << "and the other gun";

    const float small = skill.getScale();
    const Vec2 openGround(900, 600);
    Input::get().touch(TouchType::began, openGround, 1);
    EXPECT_EQ(skill.getScale(), small) << "nothing moves under a finger";
    Input::get().touch(TouchType::ended, openGround, 1);
    EXPECT_GT(skill.getScale(), small);
    press(keyRight);
    EXPECT_EQ(skill.getScale(), small);
}

TEST_F(Battle, ACutSceneWaitsForItsTapsAndGivesControlBack) {
    ASSERT_TRUE(begin(101));
    ASSERT_TRUE(play("wait TalkConversation\npass 20\nwait TalkConversation"));
    EXPECT_FALSE(scene().hands().isEnableControl());
    scene().getUILayer()->getSystemFunctionUI()->setAutoFightShouldVisiable(true);
    for (const char* time : {"while somebody speaks", "once more"}) {
        Input::get().key('F', true);
        Input::get().key('F', false);
        EXPECT_TRUE(hero().isAutoFight()) << time << ": nobody sees the switch";
    }
    hero().setAutoFight(false);  // else she shortens the rest of the scene
    ASSERT_TRUE(play("tap TalkConversation\npass 1\ntap TalkConversation\npass 4\ntap TalkConversation"));
    EXPECT_TRUE(frames.passUntil([] { return !scene().standstill().cutScene(); }, 3));
    EXPECT_TRUE(scene().hands().isEnableControl());
    Input::get().touch(TouchType::began, {960, 700});  // while the bars still slide
    EXPECT_EQ(Scheduler::get().getTimeScale(), 1);
    Input::get().touch(TouchType::ended, {960, 700});
}

TEST_F(Battle, WhoFallsInACutSceneHearsOfIt) {
    constexpr uint32_t seaReturns = 351;
    ASSERT_TRUE(fight(102));
    qd::CutSceneMsg message;
    ASSERT_TRUE(qd::createCutSceneMsg(*qd::getTemplate<qd::CutSceneTemplate>(seaReturns), message));
    raise(qd::ev::StartCutScene, message);
    frames.pass(0.4f);
    qd::post(new qd::NoCalBattleAttack(&hero(), &hero(), 1e9));
    EXPECT_TRUE(play("tap FailuretipsUI/goOn\nwait LostUI"));
}

TEST_F(Battle, ACutSceneDirectsEveryone) {
    ASSERT_TRUE(fight(102, 20));
    Enemy& enemy = firstEnemy();
    Avatar& avatar = *scene().views().avatarView();
    const qd::GameAccount& account = *qd::getCurrentGameAccount();
    scene().standstill().setPauseLevel(Standstill::friendsPaused);
    const auto own = [] { return scene().views().getActivePartner(0); };
    const auto lent = [&]() -> Partner* {
        const auto& all = account.getTemporaryPartners();
        return all.empty() ? nullptr : scene().views().getPartner(all.front()->getId());
    };
    const auto isAt = [](const Node* view, float x, float y) {
        return view && (view->getPosition() - Vec2(x, y)).length() < 2;
    };
    const auto plays = [](AnimationObject* view, Str group) {
        return view && view->getAnimationGroupState(AnimationObject::mainTrack)->name == group;
    };
    const auto prop = [] { return scene().landscape().logicLayer()->getChildByTag(88); };
    const Value walkOff{ValueMap{{"type", 1}, {"x", 900}, {"y", 200}, {"duration", 0.4}, {"autoRemove", true}}};

    const struct {
        const char* what;
        ValueMap step;
        std::function<bool()> done;
    } steps[] = {
        {"the hero walks",
         {{"action", 1}, {"x", 700}, {"y", 150}, {"duration", 0.5}},
         [&] { return isAt(&avatar, 700, 150); }},
        {"the hero is elsewhere", {{"action", 2}, {"x", 500}, {"y", 200}}, [&] { return isAt(&avatar, 500, 200); }},
        {"the hero cheers", {{"action", 14}, {"animation", "victory"}}, [&] { return plays(&avatar, "victory"); }},
        {"the hero is gone", {{"action", 37}}, [&] { return !avatar.isVisible(); }},
        {"and back", {{"action", 36}}, [&] { return avatar.isVisible(); }},
        {"a creature walks",
         {{"action", 6}, {"enemyId", int64_t(enemy.getMonsterId())}, {"x", 800}, {"y", 100}, {"duration", 0.5}},
         [&] { return isAt(&enemy, 800, 100); }},
        {"its kind gathers",
         {{"action", 25}, {"monsterTmplId", int(enemy.getGameMonster()->getTmplId())}, {"x", 900}, {"y", 120}},
         [&] { return isAt(&enemy, 900, 120); }},
        {"the partners take their places",
         {{"action", 24}, {"x1", 300}, {"y1", 130}, {"x2", 350}, {"y2", 250}},
         [&] { return isAt(own(), 300, 130) && isAt(scene().views().getActivePartner(1), 350, 250); }},
        {"they are gone", {{"action", 27}}, [&] { return !own()->isVisible(); }},
        {"and back", {{"action", 28}}, [&] { return own()->isVisible(); }},
        {"somebody joins them", {{"action", 38}, {"partnerId", 3}}, [&] { return lent() && lent()->isVisible(); }},
        {"who walks too",
         {{"action", 34}, {"x1", 600}, {"y1", 80}, {"duration", 0.5}},
         [&] { return isAt(lent(), 600, 80); }},
        {"the first of the others follows",
         {{"action", 30}, {"x1", 560}, {"y1", 120}, {"duration", 0.5}},
         [&] { return isAt(own(), 560, 120); }},
        {"and is stunned", {{"action", 29}, {"animation", "stun"}}, [&] { return plays(own(), "stun"); }},
        {"as is the new one", {{"action", 35}, {"animation", "stun"}}, [&] { return plays(lent(), "stun"); }},
        {"a picture lies there",
         {{"action", 12}, {"path", "things/star.png"}, {"x", 600}, {"y", 100}, {"tag", 88}, {"parent", 2}},
         [&] { return isAt(prop(), 600, 100); }},
        {"and is taken", {{"action", 13}, {"tag", 88}, {"parent", 2}}, [&] { return !prop(); }},
        {"she doesn't meet herself",
         {{"action", 12},
          {"path", "things/star.png"},
          {"x", 600},
          {"y", 100},
          {"tag", 88},
          {"parent", 2},
          {"unlessHero", 1}},
         [&] { return !prop(); }},
        {"a stranger crosses the field",
         {{"action", 3},
          {"unlessHero", 2},
          {"resourceId", 301},
          {"animation", "walk"},
          {"repeat", true},
          {"x", 600},
          {"y", 200},
          {"tag", 88},
          {"parent", 2},
          {"actions", ValueList{walkOff}}},
         [&] { return isAt(prop(), 600, 200); }},
        {"and leaves it", {}, [&] { return !prop(); }},
    };
    for (const auto& [what, step, done] : steps) {
        runCutSceneAction(step);
        if (!done()) frames.pass(0.54f);  // just arrived: who is free again soon goes its own way
        EXPECT_TRUE(done()) << what;
    }
}

TEST_F(Battle, WhatIsSaidLiesInTheWindowAndInFrontOfTheHud) {
    ASSERT_TRUE(fight(102, 20));
    AnimationObject& speaker = *scene().views().avatarView();
    for (const float x : {60.0f, 1700.0f}) {
        SCOPED_TRACE(x);
        speaker.setPosition(scene().landscape().logicLayer()->toLocal({x, 400}));
        runCutSceneAction(ValueMap{{"action", 19}, {"target", 1}, {"duration", 5}, {"words", std::string(40, 'm')}});
        const std::vector<Node*> shown = sight::shownNodes();
        const auto isBubble = [](const Node* node) { return dynamic_cast<const ChatPopo*>(node); };
        const auto bubble = std::ranges::find_if(shown, isBubble);
        ASSERT_NE(bubble, shown.end());
        const Size size = (*bubble)->getContentSize();
        const Rect box = sight::inWorld(**bubble, {0, 0, size.width, size.height});
        EXPECT_GT(box.width, 500);
        EXPECT_GT(box.x, -1);
        EXPECT_LT(box.x + box.width, 1920);
        EXPECT_LT(std::ranges::find(shown, scene().getUILayer()->getChild("objectives")), bubble);
    }
}

qd::GameScene& drop(unsigned itemTmplId) {
    auto* world = qd::GameWorld::getInstance();
    const auto item = world->createGameItem(world->newId(qd::ObjectKind::Item), nullptr, itemTmplId, 1, true);
    world->addGameObject(item);
    qd::GameScene& place = *InBattle::scene().getCurrentGameScene();
    emit(place, qd::ev::DropItemCreated, {place.getId(), InBattle::hero().getGamePosition(), item->getId()});
    return place;
}

TEST_F(Battle, WhatCreaturesDropHelpsAtOnce) {
    ASSERT_TRUE(fight(102, 20));
    scene().standstill().setPauseLevel(Standstill::enemiesPaused);
    Node* boxes = make<BoxPickupUI>();
    scene().getUILayer()->addChild(boxes);
    hero().setHp(100, true);
    const size_t effects = hero().getGameEffectList().size();
    struct Find {
        unsigned item;
        std::function<bool()> helps;
    };
    const auto isLoaded = [] { return hero().getCurrentWeapon()->getBulletCount() > 1; };
    const Find drops[] = {
        {5011, [] { return hero().getHp() > 100; }},
        {5012, isLoaded},
        {5013, [&] { return hero().getGameEffectList().size() > effects; }},
        {5014, [] { return hero().getCurrentWeapon()->getTmplId() == 21; }},
        {5014, isLoaded},  // another one while the first is in her hand
        {2001, [&] { return dynamic_cast<NumericLabel&>(*boxes->getChildren().at(1)).getString() == "1"; }},
    };
    for (const auto& [id, helps] : drops) {
        hero().getCurrentWeapon()->setBulletCount(1);
        qd::GameScene& place = drop(id);
        hero().setGamePosition(place.getDropItemList().begin()->second->getGamePosition());
        hero().checkCollectDropItem();
        EXPECT_TRUE(frames.passUntil(helps, 2)) << id;
    }
}

// It comes too late for the stars, and for the tower's next floor.
TEST_F(Battle, WhatLiesThereWhenAllIsWonHealsNobody) {
    constexpr uint32_t story = 102, midnight = 1108, tower = 911, raid = 931, adventure = 951;
    for (const uint32_t stage : {story, midnight, tower, raid, adventure}) {
        ASSERT_TRUE(fight(stage, 20));
        drop(5011);
        hero().setHp(100, true);
        scene().getGameInstance()->finish(qd::INSTANCE_WON);
        EXPECT_EQ(hero().getHp(), 100) << stage;
    }
}

TEST_F(Battle, WhatStillFliesWhenTheMapChangesCounts) {
    ASSERT_TRUE(fight(306));
    const qd::GameInstance& kitchen = *scene().getGameInstance();
    const int before = kitchen.getCollectedSpecialItemCount();
    drop(5018);
    drop(5018);
    scene().landscape().changeScene();
    EXPECT_EQ(kitchen.getCollectedSpecialItemCount(), before + 2);
}

TEST_F(Battle, AChargePushesNobodyThroughAWall) {
    constexpr uint32_t bruiser = 2, charge = 319;
    ASSERT_TRUE(fight(102, 20));
    scene().standstill().setPauseLevel(Standstill::enemiesPaused);
    const float wall = scene().getCurrentGameScene()->getMovableRightUpPoint(hero().getGamePosition().x).x;
    qd::moveTo(hero(), {wall - 60, 0, 230});
    scene().standstill().setPauseLevel(0);
    const auto foe = scene()
                         .getCurrentGameScene()
                         ->getGameSectionByX(wall - 500)
                         ->spawnMonster(qd::GameWorld::getInstance()->newId(qd::ObjectKind::Monster),
                                        {.monsterTmplId = bruiser}, {wall - 500, 230}, 0);
    ASSERT_TRUE(until([&] { return foe->isActive(); }));
    const float health = hero().getHp();
    foe->setNextSpell(foe->findGameSpell(charge));
    foe->attack(hero().getId());
    EXPECT_TRUE(frames.passUntil([&] { return hero().getHp() < health; }, 5));
    EXPECT_LE(hero().getGamePosition().x, wall);
    EXPECT_GT(hero().getGamePosition().x, wall - 60);
}

TEST_F(Battle, WhatTheStageAsksForComesToHer) {
    ASSERT_TRUE(fight(306));
    const qd::GameInstance& kitchen = *scene().getGameInstance();
    ASSERT_TRUE(until([] { return shows("CollectInstanceTipsUI"); }));
    ASSERT_EQ(kitchen.getCollectedSpecialItemCount(), 0);
    drop(5018);
    EXPECT_TRUE(frames.passUntil([&] { return kitchen.getCollectedSpecialItemCount() == 1; }, 3));
    EXPECT_EQ(textOf("collectedCount"), "1");
}

TEST_F(Battle, ATriggerHeldSinceTheFightOpensNoChest) {
    ASSERT_TRUE(fight(102, 20));
    Input::get().key(keyFire, true);
    Node* wayOn = make<Node>();
    wayOn->setName("spineInWindow");
    scene().getUILayer()->addChild(wayOn);
    scene().getGameInstance()->finish(qd::INSTANCE_WON);
    ASSERT_TRUE(frames.passUntil([] { return scene().ending().isDropBoxWaiting(); }, 10));
    frames.pass(3);
    EXPECT_FALSE(wayOn->isVisible());
    const auto isOpen = [] { return !scene().getCurrentGameScene()->getDropItemList().empty(); };
    EXPECT_FALSE(isOpen());
    Input::get().key(keyFire, false);
    Input::get().key(keyFire, true);
    EXPECT_TRUE(frames.passUntil(isOpen, 3));
    Input::get().key(keyFire, false);
}

TEST_F(Battle, NamesOfLootKeepApart) {
    ASSERT_TRUE(fight(102, 20));
    scene().standstill().setPauseLevel(Standstill::enemiesPaused);
    for (int i = 0; i < 12; ++i) drop(2001);
    frames.pass(2);
    std::vector<Rect> names;
    for (const auto& view : scene().landscape().logicLayer()->getChildren()) {
        if (!dynamic_cast<DropItem*>(view.get())) continue;
        for (const auto& part : view->getChildren())
            if (const auto* name = dynamic_cast<Text*>(part.get()); name && name->isShown())
                names.push_back(
                    sight::inWorld(*name, {0, 0, name->getContentSize().width, name->getContentSize().height}));
    }
    ASSERT_GT(names.size(), 1u);
    for (size_t i = 0; i < names.size(); ++i)
        for (size_t j = 0; j < i; ++j) EXPECT_FALSE(names[i].intersects(names[j])) << i << " and " << j;
}

TEST_F(Battle, LootDoesNotHideTheFight) {
    ASSERT_TRUE(fight(102, 20));
    scene().standstill().setPauseLevel(Standstill::enemiesPaused);
    qd::GameScene& place = drop(2001);
    const qd::GamePosition there = place.getDropItemList().begin()->second->getGamePosition();
    const auto sendAway = [&](qd::GeneralGameObject* one) { one->setGamePosition({there.x + 900, 0, there.z}); };
    place.forEachBattleObject(sendAway);
    const auto& layer = scene().landscape().logicLayer()->getChildren();
    const Node& loot = **std::ranges::find_if(layer, [](auto& view) { return dynamic_cast<DropItem*>(view.get()); });
    const auto isNamed = [&loot] {
        return std::ranges::any_of(loot.getChildren(), [](const auto& part) {
            return dynamic_cast<const Text*>(part.get()) && part->isShown();
        });
    };
    const struct {
        float heroAway;
        bool isNamed, isBright;
    } cases[] = {{900, false, true}, {180, true, true}, {20, false, false}};
    EXPECT_TRUE(frames.passUntil(isNamed, 2));
    for (const auto& [away, named, bright] : cases) {
        hero().setGamePosition({there.x - away, 0, there.z});
        const auto isSo = [&] {  // whatever the others do meanwhile
            place.forEachBattleObject([&](auto* one) { one == &hero() ? void() : sendAway(one); });
            return isNamed() == named && (loot.getOpacity() == 255) == bright;
        };
        EXPECT_TRUE(frames.passUntil(isSo, 6)) << away;
    }
}

TEST_F(Battle, ACreaturesBuffIsSeenAsLongAsItLasts) {
    ASSERT_TRUE(fight(1103));  // after midnight every creature comes with one
    Enemy& creature = firstEnemy();
    const auto icons = [&creature] {
        for (const auto& part : creature.getChildren())
            if (dynamic_cast<EffectIconUI*>(part.get())) return std::ssize(part->getChildren());
        return std::ptrdiff_t{0};
    };
    EXPECT_GT(icons(), 0);
    const auto endAll = [&creature] {
        for (const auto& buff : creature.getGameMonster()->getGameEffectList()) buff->finish();
    };
    endAll();
    EXPECT_EQ(icons(), 0);
    constexpr int openedSeams = 163;
    ASSERT_TRUE(qd::apply(qd::newBuff(openedSeams, &hero()), *creature.getGameMonster()));
    EXPECT_EQ(icons(), 1);
    endAll();
    EXPECT_EQ(icons(), 0);
}

TEST_F(Battle, ABossIsTheGoalUntilItFalls) {
    ASSERT_TRUE(begin(108, true, 20));
    EXPECT_TRUE(until([] { return shows("Beat Old Barnacle"); }));
    EXPECT_TRUE(playUntilDecided(frames, *battle)) << battle->describeField();
    EXPECT_TRUE(frames.passUntil([] { return !shows("Beat Old Barnacle"); }));
}

TEST_F(Battle, AGoalThatIsReachedLeavesTheList) {
    constexpr const char* goal = "Climb to the top landing";
    ASSERT_TRUE(fight(305, 20));
    qd::GameInstance& stairs = *scene().getGameInstance();
    stairs.activeInstanceObjective(1);
    ASSERT_TRUE(frames.passUntil([] { return shows(goal); }, 5));
    frames.pass(3);  // it is in its place
    emit(stairs, qd::ev::EnterTrigger, {hero().getId(), 2});
    EXPECT_TRUE(frames.passUntil([] { return !shows(goal); }, 3));
}

TEST_F(Battle, APlaceToGoToIsMarkedWhileItIsOpen) {
    ASSERT_TRUE(fight(106, 20));
    const auto marks = [] {
        return std::ranges::count_if(scene().landscape().underLogicLayer()->getChildren(),
                                     [](const auto& thing) { return thing->isVisible(); });
    };
    scene().standstill().setPauseLevel(Standstill::enemiesPaused);
    qd::GameTrigger& place = *scene().getCurrentGameScene()->getGameTriggerList().back();
    const auto open = marks();
    place.onDisable();
    EXPECT_EQ(marks(), open - 1);
    place.onEnable();
    EXPECT_EQ(marks(), open);
}

TEST_F(Battle, TheCameraShowsOnlyTheStage) {
    ASSERT_TRUE(fight(102, 20));
    const Node& ground = *scene().landscape().logicLayer();
    for (const float way : {-50.f, 50.f}) {
        for (int i = 0; i < 200; ++i) scene().landscape().moveCamera({way, 0});
        EXPECT_LE(ground.toWorld({}).x, 1);
        EXPECT_GE(ground.toWorld({ground.getContentSize().width, 0}).x, Director::get().getWindowSize().width - 1);
    }
}

// --- Shakes ---

TEST_F(Battle, ShakesAreReadUpToTheFirstBrokenLine) {
    put(overlay + "shakeTemplate.json",
        R"([{"tmpId": 1, "contents": [{"frame": 4}, {"frame": 2}]}, {"tmpId": 1}, {}])");
    put(overlay + "shakeConfig.json", R"([{"handleName": "a", "tmpId": 1, "isDrop": true},
        {"handleName": "b", "tmpId": 1, "isDrop": 0}, {"handleName": "c", "tmpId": 1, "isDrop": true}])");
    Files::get().setSearchPaths({overlay});
    ShakeScreenTemplateManager shakes;
    shakes.init();
    EXPECT_EQ(shakes.getTemplate("a")["contents"].asList().at(0)["frame"].asInt(), 2);
    EXPECT_TRUE(shakes.getIsDrop("a"));
    EXPECT_TRUE(shakes.getTemplate("c").isNull());
}

}  // namespace
