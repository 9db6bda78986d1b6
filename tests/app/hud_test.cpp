// What the HUD tells of a fight, and what it lets a player do.
#include "Classes/UI/Widget/NumericLabel.h"
#include "InBattle.h"
#include "Sparring.h"
#include "account/survival/events.h"
#include "hud/BattleUILayer.h"
#include "hud/Gun/AimSightUI.h"
#include "hud/events.h"
#include "proto/survival_messages.h"
#include "rules/fighting/combat.h"
#include "world/instance/GameSection.h"

namespace {

std::string readOff(const Node& part) {
    std::string all;
    if (const auto* figures = dynamic_cast<const NumericLabel*>(&part)) all = figures->getString();
    if (const auto* words = dynamic_cast<const Text*>(&part)) all = words->getString();
    for (const Node* child : part.getChildren())
        if (child->isVisible()) all += readOff(*child) + " ";
    return all;
}

auto says(const char* thing, const std::string& what) {
    return [=] {
        const Node* part = Tour::find(thing);
        return part && readOff(*part).find(what) != std::string::npos;
    };
}

void press(int key) {
    for (const bool down : {true, false}) Input::get().key(key, down);
}

struct Hud : Sparring {
    qd::GameMonster& comes(uint32_t monster) {
        const qd::GamePosition at = hero().getGamePosition();
        auto* section = scene().getCurrentGameScene()->getGameSectionByX(0);
        dummies.emplace_back(section->spawnMonster(qd::GameWorld::getInstance()->newId(qd::ObjectKind::Monster),
                                                   {.monsterTmplId = monster}, {at.x + 300, at.z}, 0,
                                                   "StandMonsterLogic", 1000));
        return *dummies.back();
    }
    static void hit(qd::GeneralGameObject& whom, float damage = 1, qd::GeneralGameObject* by = nullptr) {
        qd::post(new qd::NoCalBattleAttack(by ? by : &hero(), &whom, damage));
    }
};

TEST_F(Hud, TellsHowTheFightStands) {
    constexpr uint32_t nipper = 1, boss = 21;
    constexpr int openedSeams = 163;
    ASSERT_TRUE(meet({.partners = {1, 2}}));
    qd::GamePartner& partner = *scene().views().getActivePartner(0)->getGamePartner();
    qd::GamePartner& other = *scene().views().getActivePartner(1)->getGamePartner();
    qd::GameMonster& small = comes(nipper);
    pass(2);
    partner.reviveLimit = 3;
    const auto& bar = *dynamic_cast<Sprite*>(Tour::find("hpMp/hpBar"));
    const float whole = bar.getTextureRect().width;
    const struct {
        const char* what;
        Fn<> happens;
        std::function<bool()> isTold;
    } events[] = {
        {"she is hurt", [] { hero().setHp(321, false); }, says("hpMp", "321/")},
        {"half of her health is gone", [] { hero().setHp(hero().getMaxHp() / 2, false); },
         [&] { return std::abs(bar.getTextureRect().width / whole - 0.5f) < 0.01f; }},
        {"nearly all of it", [] { hero().setHp(hero().getMaxHp() / 10, false); }, [] { return shows("shanhong"); }},
        {"seven bullets are left", [] { hero().getCurrentWeapon()->setBulletCount(7); }, says("bullet", "7 ")},
        {"she has an effect on her", [] { qd::apply(qd::newBuff(openedSeams, &hero()), hero()); },
         [] { return shows("buff1"); }},
        {"and no more", [] { hero().clearNonStaticGameEffects(); }, [] { return !shows("buff1"); }},
        {"she hits a creature", [this] { hit(*dummies[0]); }, says("bossHp", "Marching nipper")},
        {"her partner hits another", [&] { hit(small, 1, &partner); }, says("bossHp", "Marching nipper")},
        {"a boss comes, and she hits it", [this] { hit(comes(boss)); }, says("bossHp", "Old Barnacle")},
        {"she hits the creature again", [this] { hit(*dummies[0]); }, says("bossHp", "Old Barnacle")},
        {"her partner is hurt", [&] { partner.setHp(partner.getMaxHp() / 4, false); },
         [] { return std::abs(dynamic_cast<LoadingBar&>(*Tour::find("partner1/hp1")).getPercent() - 25) < 1; }},
        {"and the other one", [&] { other.setHp(other.getMaxHp() / 2, false); },
         [] { return std::abs(dynamic_cast<LoadingBar&>(*Tour::find("partner1/hp2")).getPercent() - 50) < 1; }},
        {"the first is struck down", [&] { hit(partner, 1e9); }, [&] { return !partner.isActive(); }},
    };
    for (const auto& [what, happens, isTold] : events) {
        happens();
        pass(0.1f);
        EXPECT_TRUE(within(0.2f, isTold)) << what << ": " << readOff(*scene().getUILayer());
    }
    EXPECT_TRUE(within(20, says("partner1", "x2"))) << "he is up again, and has two lives left";
}

TEST_F(Hud, ABountyLastsAsLongAsItsClockWhichStandsStillInAPause) {
    constexpr int nipper = 1, seconds = 5;
    ASSERT_TRUE(meet({}));
    qd::GameInstance& run = *scene().getGameInstance();
    run.setLimitKillData({{.monsterId = nipper, .count = 1, .second = seconds}});
    comes(nipper);
    pass(2.5f);
    const std::string time = readOff(*Tour::find("limitKillTime"));
    raise(ev::Pause, false);
    pass(6);
    EXPECT_EQ(readOff(*Tour::find("limitKillTime")), time);
    EXPECT_EQ(run.getLimitKills()[0].state, qd::LimitKillEntry::ACTIVE);
    raise(ev::Resume);
    EXPECT_TRUE(within(4, [&] { return run.getLimitKills()[0].state == qd::LimitKillEntry::FAILED; }));
}

TEST_F(Hud, ASkillCanBeCastOnceItIsReadyAndItsCasterFree) {
    ASSERT_TRUE(meet({.partners = {1, 2}}));
    const BattleSkillButtonUI& partners = *scene().getUILayer()->getSkillButton(1);
    const BattleSkillButtonUI& hers = *scene().getUILayer()->getSkillButton(3);
    qd::GamePartner& partner = *scene().views().getActivePartner(0)->getGamePartner();
    partner.addSkillAnger(-partner.skillAnger + 60, true);
    EXPECT_FALSE(partners.canCast());
    partner.addSkillAnger(40, true);
    EXPECT_TRUE(partners.canCast());

    partner.subvert();
    EXPECT_FALSE(partners.canCast());
    EXPECT_TRUE(within(20, [&] { return partner.isActive(); }));
    EXPECT_TRUE(within(1, [&] { return partners.canCast(); }));

    EXPECT_TRUE(hers.isEnabled());
    tossUp(hero());
    EXPECT_TRUE(within(1, [&] { return !hers.isEnabled(); }));
    EXPECT_TRUE(within(5, [] {
        press('1');
        return hero().isPlayingSpell();
    }));
    EXPECT_EQ(hers.getSpell()->getPowerCount(), 0) << "it has to come back";
}

TEST_F(Hud, ACrewThatHasLeftComesBackAfterTenSecondsWithoutTheFallen) {
    ASSERT_TRUE(meet({.partners = {1, 2, 3, 4}}));
    Partner& lost = *scene().views().getActivePartner(0);
    lost.getGamePartner()->reviveLimit = lost.getGamePartner()->subvertCount = 1;
    lost.getGamePartner()->subvert();
    const auto crew = [] { return scene().views().getCurrentPartnerGroup(); };
    press('R');
    EXPECT_EQ(crew(), 1);
    pass(9);
    press('R');
    EXPECT_EQ(crew(), 1);
    pass(1.5f);
    press('R');
    EXPECT_EQ(crew(), 0);
    pass(0.5f);
    EXPECT_FALSE(lost.isVisible());
    EXPECT_TRUE(scene().views().getActivePartner(1)->isVisible());
}

TEST_F(Hud, AKeyPressesNothingUnderAnOpenPage) {
    ASSERT_TRUE(meet({}));
    int touches = 0;
    auto* page = make<Panel>();
    page->setContentSize(Director::get().getWindowSize());
    page->setTouchListener([&touches](Widget*, TouchType) { ++touches; });
    scene().getUILayer()->addChild(page, 20000);
    press('1');
    EXPECT_FALSE(hero().isPlayingSpell());
    EXPECT_EQ(touches, 0);
    page->removeFromParent();
    press('1');
    EXPECT_TRUE(hero().isPlayingSpell());
}

TEST_F(Hud, ASignPointsToWhoeverIsOutOfSight) {
    constexpr uint32_t nipper = 1;
    ASSERT_TRUE(meet({}));
    qd::GameMonster& creature = comes(nipper);
    const auto signs = [] {
        std::vector<float> places;  // across the window
        for (const Node* part : scene().getUILayer()->getChildren())
            if (part->getLocalZOrder() == -1 && part->isVisible()) places.push_back(part->toWorld({}).x);
        return places;
    };
    pass(2);
    EXPECT_THAT(signs(), testing::IsEmpty());
    qd::moveTo(creature, {hero().getGamePosition().x + 2500, 0, creature.getGamePosition().z});
    pass(0.1f);
    EXPECT_THAT(signs(), testing::ElementsAre(testing::Gt(1700)));
    qd::moveTo(creature, {hero().getGamePosition().x - 2500, 0, creature.getGamePosition().z});
    pass(0.1f);
    EXPECT_THAT(signs(), testing::ElementsAre(testing::Lt(120)));
    creature.camp = hero().camp;
    pass(0.1f);
    EXPECT_THAT(signs(), testing::IsEmpty()) << "that is a friend";
}

using Modes = InBattle;

TEST_F(Modes, WhoeverIsCalledAwayFindsTheFightPausedUnlessAnotherPlayerIsInIt) {
    constexpr uint32_t street = 102, match = 901;
    const std::pair<const char*, Fn<>> calls[] = {
        {"the computer sleeps", [] { raise(qd::ev::HasSlept); }},
        {"the back key", [] { raise(ev::keyBackEvent); }},
        {"no network", [] { raise(qd::ev::ShowNoNetwork); }},
    };
    for (const uint32_t stage : {street, match})
        for (const auto& [what, happens] : calls) {
            ASSERT_TRUE(fight(stage, 20));
            happens();
            EXPECT_EQ(scene().standstill().isEverythingHeld(), stage == street) << what;
        }
}

TEST_F(Modes, SheFightsByHerselfOnlyWhereThatIsAllowed) {
    ASSERT_TRUE(fight(102, 20));
    for (const bool isAllowed : {false, true}) {
        scene().getUILayer()->getSystemFunctionUI()->setAutoFightShouldVisiable(isAllowed);
        press('F');
        EXPECT_EQ(hero().isAutoFight(), isAllowed);
    }
    scene().getUILayer()->getSystemFunctionUI()->decideAutoFightVisible();
    press('F');
    EXPECT_FALSE(hero().isAutoFight()) << "her switch is there by now";
}

TEST_F(Modes, WhoeverIsToFightByHerselfComesInFirst) {
    ASSERT_TRUE(begin(102, false, 20));
    ASSERT_TRUE(
        until([] { return BattleField::running && scene().getSceneState() != BattleField::SceneState::waiting; }));
    scene().getUILayer()->getSystemFunctionUI()->setAutoFightShouldVisiable(true);
    press('F');
    frames.pass(3);
    EXPECT_TRUE(scene().isFighting());
    EXPECT_TRUE(hero().isAutoFight());
    EXPECT_TRUE(shows("autoFight"));
}

TEST_F(Modes, TheClockOfABossDecidesTheStageUnlessItIsTakenBack) {
    for (const bool isTakenBack : {true, false}) {
        ASSERT_TRUE(fight(102, 20));
        scene().standstill().setPauseLevel(Standstill::enemiesPaused);
        raise(qd::ev::BossBattleStart, 3);
        if (isTakenBack) raise(qd::ev::ClockStopped);
        frames.pass(5);
        EXPECT_EQ(scene().getGameInstance()->getState() == qd::INSTANCE_LOST, !isTakenBack);
    }
}

TEST_F(Modes, LeavingAsksFirstWhereSomethingIsLostByIt) {
    for (const char* entrance : {"GuildBattleEntranceLogic", practiceEntrance}) {
        ASSERT_TRUE(fight(102, 20));
        qd::GameWorld::getInstance()->setBattleEntranceData({.logicName = entrance});
        ASSERT_TRUE(play("tap pause/pause\nwait StagePauseUI\ntap StagePauseUI/btnHome"));
        frames.pass(0.5f);
        EXPECT_EQ(shows("PromptUI"), entrance != practiceEntrance);
        EXPECT_EQ(BattleField::running != nullptr, entrance != practiceEntrance);
    }
}

TEST_F(Modes, HowFarSheHasComeIsCounted) {
    ASSERT_TRUE(fight(102, 20));
    EXPECT_TRUE(says("sceneProgress", "0%")());
    raise(qd::ev::addBattleProgressEvent, 1000);
    EXPECT_TRUE(says("sceneProgress", "100%")());
}

TEST_F(Modes, HowManyHaveSlippedThroughIsCounted) {
    constexpr uint32_t defence = 908;
    ASSERT_TRUE(fight(defence));
    for (const char* escaped : {"0 / 8", "1 / 8", "2 / 8"}) {
        EXPECT_TRUE(says("monsterWave", escaped)()) << readOff(*Tour::find("monsterWave"));
        raise(qd::ev::MonsterEscape, firstEnemy().getMonsterId());
    }
}

TEST_F(Modes, HowTheLampFaresIsShownAndItOutlastsTheWin) {
    constexpr uint32_t defence = 908, harbourLamp = 31;
    partners.clear();
    ASSERT_TRUE(fight(defence));
    const qd::GameMonster* lamp = nullptr;
    scene().getCurrentGameScene()->forEachGameMonster([&](const qd::GameMonster* monster) {
        if (monster->getTmplId() == harbourLamp) lamp = monster;
    });
    ASSERT_TRUE(lamp);
    EXPECT_TRUE(until([&] { return lamp->getHpPercent() < 0.9f; }));
    const std::string health = std::to_string(int(lamp->getHpPercent() * 100)) + "%";
    EXPECT_TRUE(says("monsterWave", health)()) << readOff(*Tour::find("monsterWave"));
    scene().getGameInstance()->finish(qd::INSTANCE_WON);
    frames.pass(1);
    EXPECT_TRUE(lamp->isLive());
}

TEST_F(Modes, WhyAFightIsLostCanBeReadBeforeATapLeadsOn) {
    ASSERT_TRUE(fight(102));
    hero().setHp(0, false);
    hero().setAvatarState(qd::AVATARSTATE_DEATH);
    ASSERT_TRUE(until([] { return shows("FailuretipsUI"); }));
    const auto tap = [] {
        for (const TouchType type : {TouchType::began, TouchType::ended}) Input::get().touch(type, {960, 700});
    };
    tap();
    frames.pass(1);
    EXPECT_TRUE(shows("FailuretipsUI"));
    frames.pass(1);
    tap();
    EXPECT_FALSE(shows("FailuretipsUI"));
}

TEST_F(Modes, AMatchShowsTheRivalAndPaysForWhomSheFells) {
    constexpr uint32_t match = 901, nipper = 1, harbourLamp = 31, sendMachine = 2;
    partners.clear();
    ASSERT_TRUE(fight(match, 20));
    qd::GameScene& pier = *scene().getCurrentGameScene();
    qd::GameMonster* lamp = nullptr;
    std::set<uint32_t> sent;
    Listeners listeners;
    listen(listeners, qd::ev::MonsterCreated,
           [&](qd::MonsterMade& made) { sent.insert(qd::findObject<qd::GameMonster>(made.monsterId)->getTmplId()); });
    pier.forEachGameMonster([&](qd::GameMonster* monster) {
        if (monster->getTmplId() == harbourLamp) lamp = monster;
    });
    ASSERT_TRUE(lamp);

    qd::MessageSurvivalSynchronous news;
    news.avatarRemaingHp = 30, news.avatarAllHp = 120, news.baseRemaingHp = 50, news.baseAllHp = 100;
    news.killedMonsterNum = 7, news.skillTplId = sendMachine;
    raise(qd::ev::survivalSynchronousEvent, news);
    EXPECT_EQ(textOf("Text1") + " " + textOf("Text2") + " " + textOf("Text3"), "25% 50% 7");
    EXPECT_THAT(sent, testing::Contains(testing::AnyOf(2u, 4u, 6u))) << "an elite";

    lamp->setHp(lamp->getMaxHp() / 2, false);
    for (const char* charge : {"10%", "20%", "30%"}) {
        press('6');  // mends the lamp, once there is enough
        EXPECT_LT(lamp->getHpPercent(), 0.6f);
        qd::GameMonster* foe = pier.getGameSectionList().front()->spawnMonster(
            qd::GameWorld::getInstance()->newId(qd::ObjectKind::Monster), {.monsterTmplId = nipper}, {900, 200}, 0);
        ASSERT_TRUE(until([&] { return foe->isActive(); }));
        qd::post(new qd::NoCalBattleAttack(&hero(), foe, 1e9));
        EXPECT_TRUE(frames.passUntil([&] { return textOf("Text5") == charge; }, 1)) << textOf("Text5");
    }
    press('6');
    EXPECT_EQ(textOf("Text5"), "0%");
    EXPECT_GT(lamp->getHpPercent(), 0.65f);
}

// --- The fixed gun ---

TEST_F(Modes, TheGunBoilsUnderAHeldTriggerAndRestsItself) {
    ASSERT_TRUE(fight(902));
    int shots = 0, boils = 0;
    Listeners listeners;
    listen(listeners, ev::AddOverloadProgressEvent, [&] { ++shots; });
    listen(listeners, ev::ToWeaponMaxtemperatureEvent, [&] { ++boils; });
    Input::get().key(keyFire, true);
    EXPECT_TRUE(frames.passUntil([&] { return boils > 0; }, 60));
    EXPECT_EQ(shots, 112) << "each heats it by 0.9 of 100";
    frames.pass(0.5f);
    EXPECT_EQ(shots, 112);
    EXPECT_TRUE(frames.passUntil([&] { return shots > 112; }, 5)) << "it has cooled below 65";
    Input::get().key(keyFire, false);
    frames.pass(5);

    shots = boils = 0;
    Input::get().key(keyFire, true);
    EXPECT_TRUE(frames.passUntil([&] { return shots == 100; }, 60));
    press('1');  // which cools it at once
    EXPECT_TRUE(frames.passUntil([&] { return boils > 0; }, 60));
    EXPECT_EQ(shots, 212);
    Input::get().key(keyFire, false);
}

TEST_F(Modes, TheGunsBeamLastsFourSeconds) {
    ASSERT_TRUE(fight(902));
    int shots = 0;
    Listeners listeners;
    listen(listeners, ev::AddOverloadProgressEvent, [&] { ++shots; });  // the beam's aren't among them
    frames.pass(1);
    press('2');
    Input::get().key(keyFire, true);
    frames.pass(3.8f);
    EXPECT_EQ(shots, 0);
    frames.pass(1);
    EXPECT_GT(shots, 0);
    press('2');
    shots = 0;
    frames.pass(1);
    EXPECT_GT(shots, 0) << "it has to rest for twenty";
    Input::get().key(keyFire, false);
}

TEST_F(Modes, TheGunHitsOneOfThoseInSightItsBeamAll) {
    constexpr uint32_t harmless = 34;
    partners = {0};
    ASSERT_TRUE(fight(902));
    const qd::GamePosition aim = dynamic_cast<AimSightUI*>(Tour::find("AimSightUI"))->getAimGamePosition();
    std::set<qd::Id> inSight, struck;
    for (const float x : {-60, 0, 60}) {
        qd::GameMonster* dummy = scene().getCurrentGameScene()->getGameSectionList().front()->spawnMonster(
            qd::GameWorld::getInstance()->newId(qd::ObjectKind::Monster), {.monsterTmplId = harmless},
            {aim.x + x, aim.z}, 0, "StandMonsterLogic", 1000);
        dummy->positionLocked = true;
        inSight.insert(dummy->getId());
    }
    Listeners listeners;
    listen(listeners, qd::ev::AttackDamageCommited,
           [&](qd::BattleAttack& attack) { struck.insert(attack.getTarget()->getId()); });
    frames.pass(1);
    Input::get().key(keyFire, true);
    frames.pass(1);
    Input::get().key(keyFire, false);
    EXPECT_EQ(struck.size(), 1);
    press('2');
    frames.pass(1);
    EXPECT_EQ(struck, inSight);
}

TEST_F(Modes, ARowOfKillsAtTheGunIsWorthMorePoints) {
    ASSERT_TRUE(fight(902));
    std::vector<int> scores;
    Listeners listeners;
    listen(listeners, ev::GunStageSetScoreEvent, [&](int& points) { scores.push_back(points); });
    const auto fell = [](int count, bool hasEscaped = false) {
        constexpr uint32_t nipper = 1;
        for (int i = 0; i < count; ++i) {
            qd::GameMonster* monster = scene().getCurrentGameScene()->getGameSectionList().front()->spawnMonster(
                qd::GameWorld::getInstance()->newId(qd::ObjectKind::Monster), {.monsterTmplId = nipper}, {900, 200}, 0);
            monster->endReached = !hasEscaped;
            emit(*monster, qd::ev::MonsterDie, *monster);
        }
    };
    fell(7);
    EXPECT_THAT(scores, testing::ElementsAre(100, 200, 300, 400, 500, 605, 710));
    fell(1, true);
    frames.pass(3.2f);
    scores.clear();
    fell(1);
    EXPECT_THAT(scores, testing::ElementsAre(810)) << "the row is over, and nobody earns by who slips through";
}

}  // namespace
