#pragma once

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Enemy/Enemy.h"
#include "Classes/Scene/Battle/BattleFieldScene.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Launch.h"
#include "app/workshop/stage_trials.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"

// The launched game in the real battle scene, without a window.
struct InBattle : Launch {
    std::optional<PracticeBattle> battle;
    std::vector<uint32_t> partners{1, 2};
    uint32_t secondWeapon = 0;

    void SetUp() override {
        Launch::SetUp();
        launch();
    }
    void TearDown() override {
        clear();
        Launch::TearDown();
    }

    void clear() {
        Director::get().replaceScene(make<Scene>());
        frames.frame();
        battle.reset();
    }
    bool begin(uint32_t stage, bool automatic = false, int level = 0, uint32_t seed = 1) {
        clear();
        frames.alignClock();
        const qd::Lineup team{.secondWeapon = secondWeapon, .level = level, .partners = partners};
        return battle.emplace().begin({stage, team, seed, automatic});
    }
    bool fight(uint32_t stage, int level = 0) {
        return begin(stage, false, level) && until([] {
                   return BattleField::running && scene().getSceneState() == BattleFieldScene::SceneState::fighting;
               });
    }

    bool until(const std::function<bool()>& done) {
        for (int frame = 0; frame < 300 * 60 && !done(); ++frame) frames.frame();
        return done();
    }

    static BattleFieldScene& scene() { return *BattleFieldScene::getRuningInstance(); }
    static qd::GameAvatar& hero() { return *scene().getGameAvatar(); }
    bool reachesTown() {
        return until([] { return Director::get().getRunningScene()->getName() == "town"; }) && !BattleField::running &&
               !qd::GameWorld::getInstance()->getRunningInstance();
    }
    Enemy& firstEnemy() {
        std::vector<Enemy*> all;
        until([&] {
            return !(all = scene().views().getEnemiesAroundAvatar(scene().views().avatarView(), 9999)).empty();
        });
        return *all.at(0);
    }
};
