#include "Classes/Object/Spell/Flying/FireBall.h"

#include <cmath>

#include "core/random.h"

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
    runAction(sequence(moveTo(ratio(std::abs(endPoint.x - getX()), speed), endPoint), call([this] { destroy(); })));
}

void FireBall::advance(float dt) {
    sinceAttack += dt;
    if (sinceAttack <= attackInterval) return;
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
    for (int i = 0; i < 3; ++i) after(i * interval, [this] { launch(); });
    endAfter(2 * interval);
}

int ThreeFireball::getRandomIndex() {
    if (lanes.empty()) return 1;
    const auto drawn = lanes.begin() + qd::random_between(0, static_cast<int>(lanes.size()) - 1);
    const int lane = *drawn;
    lanes.erase(drawn);
    return lane;
}

void ThreeFireball::launch() {
    if (!layer) return;
    const float z = ground.y + (2 * getRandomIndex() - 1) * ground.height / 6;
    const qd::GamePosition left{ground.x, 0, z};
    const qd::GamePosition right{ground.x + ground.width, 0, z};
    FireBall* ball = FireBall::create(skeletonId, animation, cast.getSpell());
    ball->setSpeed(speed);
    ball->setAttackInfo(attackRadius, attackInterval);
    orientation == -1 ? ball->setPositionInfo(right, left) : ball->setPositionInfo(left, right);
    layer->addChild(ball);
    ball->run();
}
