// From the town over the map, the notice and the team into a stage, and back over its results.
#include "Classes/Scene/Battle/BattleFieldScene.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/PartnerWeaponTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Activity/count_down.h"
#include "Classes/UI/MainScene/Formation/StageAvatarChooseUI.h"
#include "Classes/UI/MainScene/Partner/PartnerManager.h"
#include "Classes/UI/MainScene/Result/WinUI.h"
#include "Classes/UI/MainScene/Stage/StageChooseUI.h"
#include "Classes/Utils/listening.h"
#include "Lobby.h"
#include "account/adventure/AccountAdventure.h"
#include "account/events.h"
#include "account/names.h"
#include "core/clock.h"
#include "rules/automatic/auto_fight.h"
#include "server/FullDisk.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/partner/GamePartner.h"
#include "world/strategies.h"

namespace {

struct StageRoad : Lobby {
    Listeners listeners;

    static void fitPin() {
        const auto chips = account().getGameItmeList(qd::ITEM_CHIP);
        const auto pin = std::ranges::find(chips, 3021u, [](const auto& chip) { return chip->getTemplate()->tmplId; });
        ASSERT_NE(pin, chips.end());
        for (const int group : {0, 1}) net().equip((*pin)->getId(), group);  // so there is a choice
    }

    static StageChooseUI& map() { return dynamic_cast<StageChooseUI&>(*Tour::find("StageChooseUI")); }

    // The veteran has won the first chapter.
    void openNotice(int stageId, const std::string& node) {
        StageChoice choice{stageId};
        raise(MsgName::enterChooseLevelPage, &choice);
        ASSERT_TRUE(play("pass 0.5\ntap " + node + "\nwait StageMessageUI"));
    }

    // Any kind of battle, without the pages that lead there.
    void begin(qd::BattleEntranceData battle) {
        net().getClimbInfo();
        if (battle.adventureId) net().openAdventure(battle.adventureId, 1);
        frames.pass(1);
        if (battle.adventureId)
            battle.stageId = account().adventure().getAdventureMonsterList(battle.adventureId).begin()->first;
        if (battle.actId) account().unlockStage(battle.stageId);
        battle.avatarId = account().getCurrentGameAvatar()->getId();
        listen(listeners, qd::ev::EnterInstance, [battle](qd::Id& run) {
            const auto& stage = *qd::findObject<qd::GameInstance>(run)->getStageTemplate();
            LoadingSence::enterInstance(stage.tmplId, stage.plotInstanceTmplId, run, battle.avatarId, battle.logicName);
        });
        qd::GameWorld::getInstance()->setBattleEntranceData(battle);
        qd::getStrategy<qd::BattleEntranceLogic>(battle.logicName)->enterInstance(battle);
        fightAlone();
        listeners.clear();
    }

    void fightAlone() {
        ASSERT_TRUE(frames.passUntil([] {
            return BattleField::running && BattleField::running->getGameInstance() &&
                   BattleFieldScene::getRuningInstance()->getSceneState() == BattleFieldScene::SceneState::fighting;
        }));
        letGo();
    }

    bool fightUntil(const std::string& sight) {
        for (int seconds = 0; seconds < 200 && !shows(sight); ++seconds) {
            if (!play("error the store\nerror written\ntap 960,900\npass 0.5"))
                return false;  // through conversations and new levels
            letGo();
        }
        return shows(sight);
    }

    // Also before the account has earned it.
    static void letGo() {
        qd::GameAvatar& hero = *account().getCurrentGameAvatar();
        if (!hero.blackBoard) qd::giveAutomaticFighting(hero);
        hero.setAutoFight(true);
    }
};

TEST_F(StageRoad, ANewcomerLightsTheFirstLampAndComesBackToTheSecond) {
    arrive("server/newcomer.json");
    const uint64_t gold = account().getGold();
    ASSERT_TRUE(play("tap EventChooseLevelPage/door\ntap 1-2\nwait SystemMessageUI"));
    EXPECT_FALSE(shows("StageMessageUI"));
    ASSERT_TRUE(play("tap 1-1\ntap btnBattle\ntap btnConfirm"));
    fightAlone();
    ASSERT_TRUE(fightUntil("StageWin"));
    EXPECT_FALSE(shows("btnReplay"));
    EXPECT_EQ(textOf("StageWin/gold"), std::to_string(account().getGold() - gold));
    EXPECT_GT(account().getGold(), gold);

    ASSERT_TRUE(play("tap StageWin/btnReturn\nwait StageChooseUI\npass 1"));
    EXPECT_EQ(map().getCurChapterFinishPer(), 12);
    EXPECT_NEAR(Tour::find("stage_arraw")->getX(), map().getStageNodeByTmplId(102)->getX() - 10, 0.1);
    EXPECT_EQ(errors(), errorsBeforeTown);
}

TEST_F(StageRoad, ABattleThatIsWonOnAFullDiskCountsOnceThereIsRoom) {
    arrive("server/newcomer.json");
    ASSERT_TRUE(play("tap EventChooseLevelPage/door\ntap 1-1\ntap btnBattle\ntap btnConfirm"));
    fightAlone();
    {
        const FullDisk fullDisk;
        ASSERT_TRUE(fightUntil("Not saved yet"));
    }
    ASSERT_TRUE(play("tap btnConnect"));
    EXPECT_TRUE(fightUntil("StageWin"));
    EXPECT_FALSE(shows("DisconnectUI"));
}

// Chest and pose wait for the player, and so do the lines of an end scene: whoever closes the game before has won. So
// has who doesn't wait for a server that died before the last blow.
TEST_F(StageRoad, AWinCountsFromTheLastBlowOn) {
    arrive("server/harbourmaster.json");
    const qd::BattleEntranceData battles[] = {
        {.logicName = "OrdinaryBattleEntranceLogic", .stageId = 103},
        {.logicName = "OrdinaryBattleEntranceLogic", .stageId = 204},  // ends with a scene
        {.logicName = "OrdinaryBattleEntranceLogic", .stageId = 1103},
        {.logicName = "ElementBattleEntranceLogic", .stageGroupId = 1},
        {.logicName = "ClimbBattleEntranceLogic"},
        {.logicName = "ActivityMonsterBattleEntranceLogic", .adventureId = 1},
        {.logicName = "ActivityBattleEntranceLogic", .stageId = 941, .actId = 21u + gameWeekday()},
    };
    for (const qd::BattleEntranceData& battle : battles) {
        SCOPED_TRACE(battle.logicName + std::to_string(battle.stageId));
        const uint64_t gold = account().getGold();
        begin(battle);
        const int port = server->getPort();
        server.reset();
        BattleField::running->getGameInstance()->finish(qd::INSTANCE_WON);
        frames.frame();
        frames.frame();
        EXPECT_FALSE(BattleField::running->ending().isResultShown());
        startServer(port);
        app.onEnd();
        quit();
        launch();
        ASSERT_TRUE(logInSampleAccount(frames));
        EXPECT_GT(account().getGold(), gold);
    }
}

TEST_F(StageRoad, ARaidsWoundsStayWhenTheGameIsClosed) {
    arrive("server/harbourmaster.json");
    ASSERT_TRUE(
        play("tap EventAllianceEntrancePage/door\ntap GuildItemUI/btnJoin\nwait GuildMainPanelUI\npass 1\n"
             "tap 304,368\ntap GuildStageItem/imgActive\ntap GuildStageInfoUI/btnFight\ntap btnConfirm"));
    fightAlone();
    frames.pass(10);
    app.onEnd();
    EXPECT_TRUE(play("expect GuildStageEndUI/txtDamage > 1000"));
}

TEST_F(StageRoad, ARefusedWinLeadsToTownOnceItsEndIsSeen) {
    arrive();
    begin({.logicName = "OrdinaryBattleEntranceLogic", .stageId = 103});
    net().startStage(101, 0, -1);  // as from another computer
    frames.pass(0.5f);
    BattleField::running->getGameInstance()->finish(qd::INSTANCE_WON);
    frames.pass(3);
    EXPECT_TRUE(shows("BattleUILayer"));
    EXPECT_TRUE(fightUntil("MainScene"));
}

TEST_F(StageRoad, ARunFollowsWhateverBecameOfTheLastOne) {
    arrive();
    begin({.logicName = "OrdinaryBattleEntranceLogic", .stageId = 103});
    net().startStage(101, 0, -1);  // as from another computer: its end is refused
    frames.pass(0.5f);
    raise(ev::Replay, LeaveRequest{});
    frames.pass(1);
    fightAlone();

    HttpClient::get().onAnswer = [unreadable = 2](HttpResponse& answer, const Fn<>& handOver) mutable {
        if (unreadable-- > 0) answer.body.clear();
        handOver();
    };
    raise(ev::Replay, LeaveRequest{});
    frames.pass(1);
    HttpClient::get().onAnswer = nullptr;
    fightAlone();
}

TEST_F(StageRoad, ARunWhoseAnswerComesAsTheTownLoadsBeginsFromThere) {
    arrive();
    begin({.logicName = "OrdinaryBattleEntranceLogic", .stageId = 103});
    Fn<> late;
    HttpClient::get().onAnswer = [&late](HttpResponse&, const Fn<>& handOver) { late = handOver; };
    raise(ev::Replay, LeaveRequest{});
    std::string news = "The ferry is late.";
    raise(qd::ev::ShowSysMsg, &news);  // is taken for a refusal
    EXPECT_TRUE(frames.passUntil([] { return shows("LoadingSence"); }));
    HttpClient::get().onAnswer = nullptr;
    ASSERT_TRUE(late);
    late();
    frames.frame();
    EXPECT_TRUE(shows("LoadingSence"));
    fightAlone();
}

TEST_F(StageRoad, AWinWhoseAnswerCantBeReadCountsInTheTown) {
    arrive();
    const uint64_t gold = account().getGold();
    begin({.logicName = "OrdinaryBattleEntranceLogic", .stageId = 103});
    HttpClient::get().onAnswer = [](HttpResponse& answer, const Fn<>& handOver) {
        answer.body.clear();
        handOver();
    };
    BattleField::running->getGameInstance()->finish(qd::INSTANCE_WON);
    frames.pass(3);
    HttpClient::get().onAnswer = nullptr;
    EXPECT_TRUE(fightUntil("MainScene"));
    frames.pass(1);
    EXPECT_GT(account().getGold(), gold);
}

TEST_F(StageRoad, ALostStageIsReplayedOrLeftWithTheTeamThatWasChosen) {
    arrive();
    fitPin();
    openNotice(108, "1-8");
    ASSERT_TRUE(play("tap btnBattle\nwait btnAvartar"));
    auto& team = dynamic_cast<StageAvatarChooseUI&>(*Tour::find("StageAvatarChooseUI"));
    team.getHeadButtonByTmplId(1)->setName("mara");
    team.getHeadButtonByTmplId(2)->setName("pearl");
    ASSERT_TRUE(play("tap mara\ntap btnConfirm"));
    EXPECT_TRUE(shows("Choose a hero first"));
    ASSERT_TRUE(play("tap pearl\ntap btnConfirm\nwait panelChip\ntap StageAvatarChooseUI/btnReturn\nwait pearl"));
    ASSERT_TRUE(play("tap btnConfirm\ntap btnConfirm"));

    for (const char* button : {"btnReplay", "btnReturn"}) {
        fightAlone();
        qd::GameAvatar& hero = *BattleFieldScene::getRuningInstance()->getGameAvatar();
        EXPECT_EQ(hero.getTmplId(), 2u);
        hero.setHp(0, false);
        hero.setAvatarState(qd::AVATARSTATE_DEATH);
        ASSERT_TRUE(play("wait FailuretipsUI"));
        EXPECT_TRUE(BattleField::running->standstill().isEverythingHeld());
        ASSERT_TRUE(play(std::string("tap FailuretipsUI/goOn\ntap LostUI/") + button));
    }
    ASSERT_TRUE(play("wait StageChooseUI"));
    EXPECT_EQ(account().getCurrentChipGroupId(), 0);
    EXPECT_EQ(screens.getRuningNodesCount(), 1);
    EXPECT_EQ(errors(), errorsBeforeTown);
}

TEST_F(StageRoad, FittedChipsGoAlongUntilNoneAreWanted) {
    arrive();
    const float bareHealth = account().getCurrentGameAvatar()->getMaxHp();
    fitPin();
    const auto healthInBattle = [this](const std::string& choice) {
        openNotice(108, "1-8");
        EXPECT_TRUE(play("tap btnBattle\ntap btnConfirm\nwait panelChip\n" + choice + "tap btnConfirm"));
        fightAlone();
        qd::GameAvatar& hero = *BattleFieldScene::getRuningInstance()->getGameAvatar();
        const float health = hero.getMaxHp();
        hero.setHp(0, false);
        hero.setAvatarState(qd::AVATARSTATE_DEATH);
        EXPECT_TRUE(
            play("wait FailuretipsUI\ntap FailuretipsUI/goOn\ntap LostUI/btnReturn\nwait StageChooseUI\npass 1"));
        screens.hideAll();
        return health;
    };
    EXPECT_GE(healthInBattle(""), bareHealth + 510);
    EXPECT_EQ(healthInBattle("tap group1\n"), bareHealth);

    ASSERT_TRUE(logInSampleAccount(frames));
    account().switchBattleFormation(qd::storyFormation);
    EXPECT_EQ(account().getCurrentChipGroupId(), -1);
}

TEST_F(StageRoad, TheTeamAnswersAgainAfterARequestHasFailed) {
    arrive();
    openNotice(108, "1-8");
    ASSERT_TRUE(play("tap btnBattle\ntap StageAvatarChooseUI/head0\ntap StageAvatarChooseUI/head1\npass 1"));
    const int port = server->getPort();
    server.reset();
    ASSERT_TRUE(play("tap btnConfirm\nwait DisconnectUI"));
    Tour::find("DisconnectUI")->removeFromParent();
    startServer(port);
    EXPECT_TRUE(play("tap StageAvatarChooseUI/btnReturn\ngone StageAvatarChooseUI"));
    EXPECT_EQ(sent("startStage"), 0) << "the crew is only kept";
    EXPECT_TRUE(play("expect lbOwnPower = " + std::to_string(account().getCurrentGameAvatar()->getPower())));
}

// The claim on the boss ends as the battle is asked for; the page waits for the answer, however many frames that takes.
TEST_F(StageRoad, ARaidBeginsOverASlowRoad) {
    arrive("server/patron.json");
    ASSERT_TRUE(play("tap EventAllianceEntrancePage/door\nwait GuildItemUI\ntap GuildItemUI/btnJoin"));
    ASSERT_TRUE(play("wait GuildMainPanelUI\npass 1\ntap 304,368\nwait GuildStageItem\npass 1.5"));
    ASSERT_TRUE(play("tap GuildStageItem/imgActive\nwait GuildStageInfoUI\npass 1\ntap GuildStageInfoUI/btnFight"));
    ASSERT_TRUE(play("wait btnAvartar\npass 1\ntap head0\npass 1"));
    tapAtOnce("btnConfirm", 1);
    for (int frame = 0; frame < 5; ++frame) Director::get().step(0.016f);  // without waiting for it
    ASSERT_TRUE(frames.passUntil([] { return qd::GameWorld::getInstance()->getRunningInstance(); }));
    EXPECT_FALSE(screens.findNode("StageAvatarChooseUI")) << "another \"Go\" would ask for another battle";
    EXPECT_TRUE(play("wait BattleUILayer within 20"));
}

TEST_F(StageRoad, TheMapTurnsOnlyAsFarAsTheLevelAllows) {
    arrive();
    qd::getTemplate<qd::StageTemplate>(201)->minLevel += 100;
    ASSERT_TRUE(play("tap EventChooseLevelPage/door\nswipe 1700,150 200,150\npass 0.5\ntap btnRight"));
    EXPECT_TRUE(map().getStageNodeByTmplId(101));
    EXPECT_TRUE(shows("SystemMessageUI"));
    qd::getTemplate<qd::StageTemplate>(201)->minLevel -= 100;

    ASSERT_TRUE(play("tap eliteBtn\nwait elite1-1\ntap generalBtn\nwait 2-1"));
    EXPECT_FALSE(shows("btnRight"));
    ASSERT_TRUE(play("swipe 200,600 1700,600\npass 0.5"));
    EXPECT_EQ(map().getCurChapterFinishPer(), 100);
    EXPECT_FALSE(shows("btnLeft") || shows("StageMessageUI"));
}

TEST_F(StageRoad, AFlickTurnsTheMapHoweverShortAndADragThatRestsDoesNot) {
    arrive();
    account().unlockStage(301);
    qd::getTemplate<qd::StageTemplate>(301)->minLevel += 100;
    ASSERT_TRUE(play("tap EventChooseLevelPage/door\nwait 2-1\npass 1"));
    const auto swipe = [this](float way, float rest) {
        Vec2 finger{960, 600};
        Input::get().touch(TouchType::began, finger);
        for (int move = 0; move < 4; ++move) {
            frames.frame();
            Input::get().touch(TouchType::moved, finger = finger + Vec2{way / 4, 0});
        }
        frames.pass(rest);
        Input::get().touch(TouchType::ended, finger);
        frames.pass(0.5f);
    };
    swipe(600, 0.5f);
    EXPECT_TRUE(map().getStageNodeByTmplId(201));
    swipe(25, 0);
    EXPECT_TRUE(map().getStageNodeByTmplId(201)) << "that was a tap";
    swipe(150, 0);
    EXPECT_TRUE(map().getStageNodeByTmplId(101));
    swipe(-150, 0);
    EXPECT_TRUE(map().getStageNodeByTmplId(201));
    swipe(-150, 0);
    EXPECT_TRUE(map().getStageNodeByTmplId(201)) << "no further yet";
    qd::getTemplate<qd::StageTemplate>(301)->minLevel -= 100;
}

// Each chapter's own evening opens its midnight: the newest is seldom the one that was played.
TEST_F(StageRoad, BackFromAMidnightWinTheMapShowsItsChapter) {
    arrive();
    account().unlockStage(1203);
    openNotice(1103, "elite1-1");
    ASSERT_TRUE(play("tap btnBattle\ntap btnConfirm"));
    fightAlone();
    BattleField::running->getGameInstance()->finish(qd::INSTANCE_WON);
    ASSERT_TRUE(fightUntil("StageWin"));
    ASSERT_TRUE(play("tap StageWin/btnReturn\nwait StageChooseUI\npass 1"));
    EXPECT_TRUE(map().getStageNodeByTmplId(1106));
}

TEST_F(StageRoad, WhatWaitsAfterMidnightShowsOnEachPageOfTheMap) {
    arrive();
    qd::getTemplate<qd::StageTemplate>(1103)->stageLevel += 100;  // not outgrown, but its chapter is won
    ASSERT_TRUE(play("tap EventChooseLevelPage/door\nwait 2-1\npass 0.5"));
    EXPECT_TRUE(shows("eliteBtn/news"));
    qd::getTemplate<qd::StageTemplate>(1103)->stageLevel -= 100;
}

TEST_F(StageRoad, WhatHasRunOutIsOfferedForGems) {
    arrive();
    openNotice(1103, "elite1-1");
    const uint64_t gems = account().getSuperMoney();
    account().getGameStageByTmplId(1103)->setCurCanBattleCount(0);
    account().setEnergy(0);
    ASSERT_TRUE(play("tap btnBattle\ntap OKbtn"));
    EXPECT_EQ(account().getFinanceCostCount(qd::FinanceName::energy), 1);
    const uint64_t price = gems - account().getSuperMoney();
    EXPECT_GT(price, 0u);

    account().setSuperMoney(0);
    ASSERT_TRUE(play("tap btnBattle\ntap OKbtn"));
    EXPECT_TRUE(shows(getUIString("STR_SUPERMONEY_NO_ENOUGH_TIPS")));
    ASSERT_TRUE(play("tap canclebtn"));

    const auto energyId = static_cast<uint8_t>(qd::getMoneyTmplIdByTypeName(qd::FinanceName::energy));
    const auto limit = static_cast<uint32_t>(account().getFinanceCostCountLimit(qd::FinanceName::energy));
    account().setFinanceCostCount(energyId, {limit, static_cast<uint64_t>(qd::GetCurrentServerTime() / 1000)});
    account().setEnergy(0);
    ASSERT_TRUE(play("tap btnBattle"));
    EXPECT_TRUE(shows(format(getUIString("STR_BUY_ENERGY_LIMIT_TIPS"), {"energy", static_cast<int>(limit)})));
}

TEST_F(StageRoad, TheSalvageWaitsForTheCardOfANewPartner) {
    arrive();
    ItemListViewUI* strip = ItemListViewUI::create(6);
    strip->addPartner(1011, account().findGamePartner(1)->getId());
    strip->reloadData({{2001, 7}, {1011, 1}, {2002, 345}});
    lobby().addChild(strip);
    ASSERT_TRUE(play("wait NewPartnerUI\npass 1"));
    EXPECT_FALSE(shows("ItemListViewUI/345"));
    EXPECT_TRUE(play("tap NewPartnerUI/imgBg\nwait ItemListViewUI/345"));
}

TEST_F(StageRoad, TheRosterTellsWhoIsOwnedAndWhoCanBeSummoned) {
    arrive();
    const PartnerManager& roster = *PartnerManager::getInstance();
    account().findGamePartner(2)->setPower(1'000'000);
    std::vector<qd::GamePartner*> owned;
    roster.getInstList(owned, 0);
    ASSERT_EQ(owned.size(), 4u);
    EXPECT_EQ(owned[0]->getTmplId(), 2u);

    const qd::PartnerTemplate* stranger = roster.getTmplList(0).at(0);
    const auto needed = static_cast<int>(
        qd::getCommonDictValue(qd::ServerConfigTemplate::getInstance()->partnerStarComposeDictId, stranger->star));
    for (const auto& [stack, summonable] : {std::pair(needed - 1, 0u), std::pair(1, 1u)}) {
        account().addGameItem({.itemId = int(stranger->starItemId), .stack = stack, .gId = "GameItem-1-99999"}, true);
        EXPECT_EQ(roster.getBeckonTmplList(stranger->mainProp).size(), summonable);
    }
    EXPECT_THAT(roster.getBeckonTmplList(stranger->mainProp + 1), testing::IsEmpty());
}

TEST_F(StageRoad, AWeaponsStarScalesOnlyWhatItsLevelsAdded) {
    arrive();
    const qd::PartnerWeaponTemplate weapon{.levelAttrDict = 90001, .levelBaseAttr = 90002};
    for (const auto& [id, key, value] : {std::tuple(90001, 5, 30.0f), std::tuple(90002, 1, 10.0f)}) {
        auto bundles = std::make_unique<qd::AttrGroupDictTemplate>(5, 5);
        bundles->addAttrList(key, {{8, {value, value}}});
        qd::TemplateManager<qd::AttrGroupDictTemplate>::getInstance()->addTemplate(id, std::move(bundles));
    }
    const int ratios = qd::ServerConfigTemplate::getInstance()->parWeaponStarRatioDictId;
    const float third = qd::getTemplate<qd::CommonDictTemplate>(ratios)->getValue(3u).getFloatValue();
    ASSERT_GT(third, 1);
    EXPECT_FLOAT_EQ(PartnerManager::getInstance()->getWeaponNextAttr(weapon, 1, 5, 3).at(8).first, 10 + 20 * third);
}

TEST(Salvage, WhatCameByALimitedKillOrByChanceStandsApart) {
    using Entry = ItemListViewUI::Entry;
    const struct {
        int stack;
        uint16_t limited;
        uint16_t random;
        std::vector<Entry> ordinary;
    } cases[] = {{7, 3, 2, {{9, 2}}}, {7, 3, 4, {}}, {7, 3, 5, {{9, 4}}}, {0, 3, 2, {{9, 0}}}};
    for (auto [stack, limited, random, expected] : cases) {
        expected.insert(expected.end(), {{9, limited, Entry::limited}, {9, random, Entry::random}});
        EXPECT_EQ(
            WinUI::rewardEntries({.items = {{9, stack}}, .limitItems = {{9, limited}}, .randomItems = {{9, random}}}),
            expected);
    }
}

}  // namespace
