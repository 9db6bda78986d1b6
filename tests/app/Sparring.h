#pragma once

#include "Classes/Object/Partner/Partner.h"
#include "Classes/Template/MonsterSequence.h"
#include "InBattle.h"
#include "rules/fighting/combat.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameEffect.h"
#include "world/instance/GameSection.h"
#include "world/monster/GameMonster.h"

// The real scene on an empty street: the team, and three dummies that neither move nor strike back.
struct Sparring : InBattle {
    std::vector<qd::Ref<qd::GameMonster>> dummies;  // the nearest first
    Listeners listeners;
    int hits = 0;
    std::vector<std::string> complaints;  // the log's errors
    Fn<> eachFrame = [] {};

    void SetUp() override {
        InBattle::SetUp();
        put(overlay + "template/tpl_scenes/102.json",
            R"({"tmplId": 102, "mapId": 4, "mapPath": "scene/ferry-steps.json",
            "logicType": "DefaultSceneLogic", "sections": [{"sectionId": 3, "maxMonster": 9, "left": 0, "right": 1900,
            "heartbeatEvents": [{"eventId": 1, "logicType": "SpawnMonsterLogic", "baseParams": {"count": 1, "startCount": 1},
                "positionList": [{"x": 900, "y": 30}], "monsterSequence": [{"monsterTmplId": 1, "amount": 1}]}],
            "finishEventIdList": [1]}]})");
        setLogSink([this](const char* line) {
            if (testing::Value(line, testing::ContainsRegex("^error|^.ERROR"))) complaints.emplace_back(line);
        });
        listen(listeners, qd::ev::AttackDamageCommited, [this](qd::BattleAttack& attack) {
            hits += attack.getDamage() > 0 && attack.getTarget()->camp != hero().camp;
        });
    }

    void TearDown() override {
        dummies.clear();
        InBattle::TearDown();
    }

    void leave() {
        dummies.clear();
        clear();
    }

    bool meet(qd::Lineup team) {
        constexpr uint32_t harmless = 34;
        constexpr float ahead[][2] = {{240, 0}, {420, 40}, {640, -30}};
        leave();
        eachFrame = [] {};
        team.level = 20;
        const auto fights = [] {
            return BattleField::running && scene().getSceneState() == BattleFieldScene::SceneState::fighting;
        };
        if (!battle.emplace().begin({102, team}) || !frames.passUntil(fights)) return false;
        frames.pass(1.5f);
        for (const auto& [x, z] : ahead) {
            const qd::GamePosition& at = hero().getGamePosition();
            dummies.emplace_back(scene().getCurrentGameScene()->getGameSectionByX(0)->spawnMonster(
                qd::GameWorld::getInstance()->newId(qd::ObjectKind::Monster), {.monsterTmplId = harmless},
                {at.x + x, at.z + z}, 0, "StandMonsterLogic", 1000));
            dummies.back()->positionLocked = true;
        }
        hits = 0;
        return true;
    }

    void tossUp(qd::GeneralGameObject& fighter) {
        constexpr int tossed = 148;
        qd::apply(qd::newBuff(tossed, dummies[0]), fighter);
    }

    // False when it hasn't come true in time.
    bool within(float seconds, const std::function<bool()>& done) {
        for (int i = 0; i < seconds * 60 && !done(); ++i) {
            eachFrame();
            frames.frame();
        }
        return done();
    }
    void pass(float seconds) {
        within(seconds, [] { return false; });
    }

    static Avatar& heroView() { return *scene().avatarView(); }
    static std::string playing(AnimationObject& view) { return view.getAnimationGroupState(0)->name; }
};
