#include "Classes/Object/Spell/Falling/FireRain.h"

#include <cmath>

void FireRain::setRadius(float value) {
    radius = value;
    setReach(value);
}

void FireRain::setPositionInfo(const qd::GamePosition& landing, float height, float angle, float speed) {
    constexpr float longestFall = 10;
    setGamePosition(landing);
    landingPoint = getPosition();
    setRotation(angle);
    const Vec2 above(height * std::abs(std::tan(qd::degreesToRadians(angle))), height);
    setPosition(landingPoint + above);
    duration = std::min<float>(ratio(above.length(), speed), longestFall);
}

void FireRain::run() {
    const auto land = [this] {
        landed = true;
        setRotation(0);
        startOrEnd(explodeAnimation);
    };
    start(flyAnimation, true);
    runAction(sequence(moveTo(duration, landingPoint), call(land)));
}

void FireRain::onFinished(const std::string&, int) {
    if (landed) destroy();
}
