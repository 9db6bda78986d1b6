#pragma once

#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>

#include "Classes/Template/AccountTemplate.h"
#include "GameServer.h"
#include "Relay.h"
#include "account/GameAccount.h"
#include "account/names.h"
#include "base/files.h"
#include "client/Client.h"
#include "core/lines.h"
#include "net/NetHandler.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/BattleAttack.h"
#include "world/events.h"
#include "world/partner/GamePartner.h"

// A folder that lives as long as a test.
struct Home {
    const std::string path = testing::TempDir() + "road" + std::to_string(getpid()) + "/";

    Home() {
        std::filesystem::create_directories(path);
        base::Files::get().setSearchPaths({path, SOURCE_DIR "/content"});
    }
    ~Home() { std::filesystem::remove_all(path); }
};

// The sample game's client and server in one program, on one clock, with a relay between them.
struct Road : testing::Test {
    static constexpr uint32_t firstStage = 101;
    static constexpr const char* password = "a & b = 100%";

    Home home;
    Lines log;
    GameServer server{{.port = 0, .players = home.path + "players"}};
    Relay relay{server};
    Client client{relay.getPort()};
    base::Listeners listeners;
    std::vector<std::string> heard;

    std::vector<std::string> expectedErrors;  // parts of error lines; any other one fails the test

    Road() { base::takeErrors(); }
    ~Road() override {
        for (const std::string& error : base::takeErrors()) {
            const auto names = [&error](const std::string& part) { return error.find(part) != error.npos; };
            EXPECT_TRUE(std::ranges::any_of(expectedErrors, names)) << error;
        }
    }

    static NetHandler& net() { return *NetHandler::getInstance(); }
    static qd::GameAccount& account() { return *qd::getCurrentGameAccount(); }

    void hear(std::initializer_list<const char*> events) {
        for (const char* event : events) listeners.add(event, [this, event](base::Event&) { heard.push_back(event); });
    }

    // What new players begin with, beside a hero.
    void give(const Json& gifts) {
        Json all = Json::parse(base::Files::get().readText("server/newcomer.json"));
        all.merge_patch(gifts);
        std::filesystem::create_directories(home.path + "server");
        base::Files::get().write(home.path + "server/newcomer.json", all.dump());
    }

    void enter(const std::string& user = "Mara") {
        ASSERT_TRUE(client.logIn(user, password));
        ASSERT_TRUE(client.enterGame());
        relay.takeRequests();
    }

    // Each blow is healed: luck must not decide whether there is a reward.
    void win() {
        base::Listeners healer;
        healer.on<qd::BattleAttack>(qd::ev::AttackDamageCommited.name, [](qd::BattleAttack* attack) {
            auto* hero = dynamic_cast<qd::GameAvatar*>(attack->getTarget());
            if (hero && hero->isActive()) hero->setHp(hero->getMaxHp(), false);
        });
        ASSERT_TRUE(client.fight() && client.isWon());
    }

    void playFirstStage() {
        ASSERT_TRUE(client.startStage(firstStage));
        win();
    }

    void resend() {
        net().reSendMessage();
        client.settle();
    }

    // All that a player owns, as the client believes it.
    static Json belongings() {
        nlohmann::json all = {{"level", account().getLevel()}, {"exp", account().getExp()}};
        for (const auto& [id, money] : *qd::TemplateManager<qd::MoneyTemplate>::getInstance())
            all[money->typeName] = account().getFinance(uint8_t(id));
        for (const auto& item : account().getGameItemList()) all[item->getStringId()] = item->getStack();
        for (const auto& hero : account().getGameAvatarList())
            all[hero->getStringId()] = {hero->getLevel(), hero->getExp(), hero->getPower()};
        for (const auto& partner : account().getGamePartnerList())
            all[partner->getStringId()] = {partner->getLevel(), partner->getExp(), partner->getPower()};
        for (const auto& weapon : account().getGameWeaponList())
            all[weapon->getStringId()] = {weapon->getLevel(), weapon->getRank(), weapon->getStar()};
        for (const auto& lent : account().getTemporaryPartners()) all.erase(lent->getStringId());
        account().forEachGameStage([&](qd::GameStage* stage) {
            all[std::to_string(stage->getTmplId())] = {stage->star, stage->totalTimes, stage->getCurCanBattleCount()};
        });
        return all;
    }

    // A new snapshot tells what the server believes.
    void expectAgreement() {
        const Json believed = belongings();
        relay.behave();
        ASSERT_TRUE(client.enterGame());
        Json told = belongings();
        for (const char* currency : {qd::FinanceName::energy, qd::FinanceName::vigour})  // a point may come meanwhile
            if (told[currency] == believed[currency].get<int64_t>() + 1) told[currency] = believed[currency];
        EXPECT_EQ(Json::diff(believed, told), Json::array());
    }
};
