#pragma once

#include "Classes/Object/Partner/Partner.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Utils/listening.h"
#include "Launch.h"
#include "app/workshop/moves/TestStreet.h"
#include "rules/fighting/combat.h"
#include "world/GameWorld.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameEffect.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"

// The game, launched onto the empty street.
struct Sparring : Launch, TestStreet {
    Listeners listeners;
    int hits = 0;
    std::vector<std::string> complaints;  // the log's errors

    Sparring() : TestStreet(frames) {}

    void SetUp() override {
        Launch::SetUp();
        launch();
        setLogSink([this](const char* line) {
            if (testing::Value(line, testing::ContainsRegex("^error|^.ERROR"))) complaints.emplace_back(line);
        });
        listen(listeners, ev::InstanceOnEnter, [this] { hits = 0; });
        listen(listeners, qd::ev::AttackDamageCommited, [this](qd::BattleAttack& attack) {
            hits += attack.getDamage() > 0 && attack.getTarget()->camp != hero().camp;
        });
    }

    void TearDown() override {
        leave();
        Launch::TearDown();
    }

    void tossUp(qd::GeneralGameObject& fighter) {
        constexpr int tossed = 148;
        qd::apply(qd::newBuff(tossed, dummies[0]), fighter);
    }

    // What a row lacks is said once, in a line that names the spell.
    void expectComplaintsOnlyAbout(uint32_t spell) const {
        EXPECT_THAT(complaints, testing::Each(testing::HasSubstr("spell " + std::to_string(spell) + ":")));
        EXPECT_EQ(std::set(complaints.begin(), complaints.end()).size(), complaints.size());
    }

    static std::string playing(AnimationObject& view) { return view.getAnimationGroupState(0)->name; }
};
