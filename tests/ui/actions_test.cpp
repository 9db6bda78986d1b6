#include <gtest/gtest.h>

#include "Classes/Action/CircleMoveAction.h"
#include "Classes/Action/LoadingBarProgressFromTo.h"
#include "Classes/Action/TextChangeAction.h"
#include "Classes/Action/VibrationScreenAction.h"

using namespace engine;

namespace {

TEST(Actions, ANumberCountsTowardsZero) {
    Text* label = Text::create();
    const Action count = TextChangeAction::create(4, -3, 3);
    count->begin(label);
    for (const auto& [seconds, shown] : {std::pair{0.0, "-3"}, {1.0, "-1"}, {3.0, "1"}, {4.0, "3"}}) {
        count->advanceTo(seconds);
        EXPECT_EQ(label->getString(), shown);
    }
}

TEST(Actions, AMarkerRidesOnTheBarBetweenItsEnds) {
    LoadingBar* bar = LoadingBar::create();
    bar->setContentSize({200, 10});
    Node* marker = make<Node>();
    const Action fill = LoadingBarProgressFromTo::create(1, 0, 100, marker);
    fill->begin(bar);
    EXPECT_FALSE(marker->isVisible());
    fill->advanceTo(0.5);
    EXPECT_TRUE(marker->isVisible());
    EXPECT_FLOAT_EQ(marker->getX(), 100);
    fill->advanceTo(0.96);
    EXPECT_FALSE(marker->isVisible());
}

TEST(Actions, NegativeDegreesGoClockwise) {
    Node* node = make<Node>();
    node->setPosition(10, 15);
    const Action turn = CircleMoveAction::create(1, {10, 10}, -90);
    turn->begin(node);
    turn->advanceTo(1);
    EXPECT_LT((node->getPosition() - Vec2(15, 10)).length(), 0.001f);
}

TEST(Actions, AShakeFollowsItsScript) {
    const auto event = [](int frame, int type, int frames, const char* key, double value) {
        return ValueMap{{"frame", frame}, {"eventType", type}, {"durationFrame", frames}, {key, value}};
    };
    ValueMap script{{"framesPerSeconds", 10},
                    {"totalFrames", 10},
                    {"contents", ValueList{event(0, 1, 2, "offsetX", 99), event(0, 1, 2, "offsetX", 20),
                                           event(3, 3, 0, "scale", 1.5), event(5, 2, 2, "offsetX", 0)}}};
    Node* field = make<Node>();
    field->setPosition(100, 0);
    field->setScale(2);
    const Action shake = VibrationScreenAction::createWithValue(script);
    shake->begin(field);
    const struct {
        double seconds;
        float x;
        float scale;
    } moments[] = {{0.1, 110, 2}, {0.25, 120, 2}, {0.35, 120, 3}, {0.6, 110, 3}, {1, 100, 3}};
    for (const auto& moment : moments) {
        shake->advanceTo(moment.seconds);
        EXPECT_NEAR(field->getX(), moment.x, 0.01) << moment.seconds;
        EXPECT_FLOAT_EQ(field->getScale(), moment.scale) << moment.seconds;
    }
    script["framesPerSeconds"] = 0;
    EXPECT_EQ(VibrationScreenAction::createWithValue(script), nullptr);
}

}  // namespace
