/*
 * Steps the director once and expects the new scene on stage.
 */
#include <gtest/gtest.h>

#include "engine/engine.h"

using namespace engine;

TEST(Smoke, Runs) {
    auto* scene = make<Scene>();
    Director::get().replaceScene(scene);
    Director::get().step(0.1f);
    EXPECT_TRUE(scene->isOnStage());
}
