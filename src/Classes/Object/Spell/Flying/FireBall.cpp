/*
 * Sends damage rolling across the ground in straight lines. ThreeFireball::run() sets a depth and
 * a delay for each of three balls, and each delayed launch() creates a FireBall, hands it its
 * values, adds it to the layer and starts it. The ball moves by an action, counts its strikes in
 * advance() and destroys itself at the end point. The setters have to come before run().
 */
#include "Classes/Object/Spell/Flying/FireBall.h"

#include <cmath>

#include "core/random.h"

namespace {

constexpr int underAllFeet = -9999;  // and over the arrows that lead on

}  // namespace

FireBall* FireBall::create(int skeletonId, const std::string& animation, qd::GameSpell* spell) {
    auto* ball = make<FireBall>(skeletonId, spell);
    ball->addShadowChild();
    ball->startOrEnd(animation, true);
    return ball;
}

void FireBall::setPositionInfo(const qd::GamePosition& start, const qd::GamePosition& end) {
    setGamePosition(start);
    endPoint = ConvertFromGameSpaceToWorldSpace(end);
    setOrientation(start.x > end.x ? -1 : 1);
}

void FireBall::setAttackInfo(float radius, float interval) {
    attackRadius = radius;
    attackInterval = interval;
    setReach(radius);
}

void FireBall::run() {
    // The time comes from the horizontal distance alone: 900 across at speed 300 takes 3 s.
    runAction(sequence(moveTo(ratio(std::abs(endPoint.x - getX()), speed), endPoint), call([this] { destroy(); })));
}

void FireBall::advance(float dt) {
    sinceAttack += dt;
    if (sinceAttack <= attackInterval) return;
    // The overshoot is carried over to keep the average rate: with an interval of 0.1 s, a count
    // of 0.12 leaves 0.02 for the next strike. A frame strikes once at most, however long it was.
    sinceAttack -= attackInterval;
    cast.strike(cast.enemiesAround(groundUnder(getPosition()), attackRadius));
}

ThreeFireball* ThreeFireball::create(int skeletonId, const std::string& animation, qd::GameSpell* spell, Node* layer) {
    auto* launcher = make<ThreeFireball>(spell);
    launcher->layer = layer;
    launcher->setFireBallResource(skeletonId, animation);
    return launcher;
}

void ThreeFireball::setRectAndOrientation(const Rect& area, qd::GameOrientation facing) {
    ground = area;
    orientation = facing;
}

void ThreeFireball::setFireBallResource(int id, const std::string& name) {
    skeletonId = id;
    animation = name;
}

void ThreeFireball::setFireBallInfo(float radius, float seconds, float ballSpeed) {
    attackRadius = radius;
    attackInterval = seconds;
    speed = ballSpeed;
}

void ThreeFireball::run() {
    const float notice = warning.first ? 1 : 0;
    for (int i = 0; i < 3; ++i) {
        // Lanes 1, 2 and 3 become 1, 3 and 5 sixths of the depth, the middle of each third: from y
        // 0 with height 600 that is 100, 300 and 500.
        const float depth = ground.y + (2 * getRandomIndex() - 1) * ground.height / 6;
        if (warning.first) warnAlong(depth, i * interval, notice);
        after(i * interval + notice, [this, depth] { launch(depth); });
    }
    // With a warning the launcher stays one crossing longer, because the delayed calls for the
    // last lane's pieces still read its fields.
    endAfter(2 * interval + notice + (warning.first ? static_cast<float>(ratio(ground.width, speed)) : 0));
}

// Draws without putting back, so the three balls of a run take different lanes. Nothing refills
// the list, and once it is empty the answer is 1.
int ThreeFireball::getRandomIndex() {
    if (lanes.empty()) return 1;
    const auto drawn = lanes.begin() + qd::random_between(0, static_cast<int>(lanes.size()) - 1);
    const int lane = *drawn;
    lanes.erase(drawn);
    return lane;
}

// The lane is marked in pieces: each comes a while before the ball, and goes with it.
void ThreeFireball::warnAlong(float depth, float begin, float notice) {
    constexpr float drawnLength = 200;
    constexpr float drawnRadius = 200;
    // Rounds to whole pieces and stretches them to fit: a width of 900 gives 5 pieces of 180,
    // drawn at scale 0.9.
    const int pieces = std::max(1, static_cast<int>(std::lround(ground.width / drawnLength)));
    const float length = ground.width / pieces;
    const auto passing = static_cast<float>(ratio(length, speed));
    const int ahead = orientation == -1 ? -1 : 1;
    for (int i = 0; i < pieces; ++i) {
        const float x = ahead == -1 ? ground.x + ground.width - i * length : ground.x + i * length;
        after(begin + i * passing, [=, this] {
            if (!layer) return;
            SpellObject* piece = addLoopingPiece(cast, layer, warning.first, warning.second);
            piece->setGamePosition({x, 0, depth});
            piece->setLocalZOrder(underAllFeet);
            piece->setScale(-ahead * length / drawnLength, attackRadius / drawnRadius);
            // The ball starts notice seconds after begin and takes passing for each piece. So it
            // reaches a piece notice seconds after that piece appeared, and has crossed it passing
            // seconds later.
            piece->endAfter(notice + passing);
        });
    }
}

void ThreeFireball::launch(float depth) {
    if (!layer) return;
    const qd::GamePosition left{ground.x, 0, depth};
    const qd::GamePosition right{ground.x + ground.width, 0, depth};
    FireBall* ball = FireBall::create(skeletonId, animation, cast.getSpell());
    ball->setSpeed(speed);
    ball->setAttackInfo(attackRadius, attackInterval);
    orientation == -1 ? ball->setPositionInfo(right, left) : ball->setPositionInfo(left, right);
    layer->addChild(ball);
    ball->run();
}
