#include "Classes/Object/Spell/Ground/RectReduceSpeedArea.h"

#include <algorithm>
#include <cmath>

#include "world/instance/GameScene.h"

RectReduceSpeedArea* RectReduceSpeedArea::create(qd::GameAction* step) {
    qd::DebugLog("create RectReduceSpeedArea");
    return make<RectReduceSpeedArea>(step);
}

RectReduceSpeedArea::~RectReduceSpeedArea() { qd::DebugLog("~RectReduceSpeedArea()"); }

void RectReduceSpeedArea::destroy() {
    qd::DebugLog("destroy");
    SpellNode::destroy();
}

void RectReduceSpeedArea::run() {
    const qd::GameScene* scene = cast.scene();
    BattleField* field = BattleField::running;
    if (!scene || !field) return destroy();
    const float margin = cast.number("offsetWidth");
    position = {cast.caster()->getGamePosition().x, 0, cast.caster()->getGamePosition().z};
    position.z = position.z + margin > scene->getGroudUp() ? scene->getGroudUp() - margin
                                                           : std::max(position.z, scene->getGroudDown() + margin);
    orientation = cast.caster()->getOrientation();
    setPosition(ConvertFromGameSpaceToWorldSpace(position));
    layPieces(orientation == -1 ? position.x - field->landscape().getSceneLeftX()
                                : field->landscape().getSceneRightX() - position.x);

    pieces.front()->whenFinished = [this](const std::string&) {
        if (phase == starting) return loopAnimation();
        if (phase == ending) destroy();
    };
    scheduleUpdate();
    if (!pieces.front()->start(cast.text("startAniName"))) loopAnimation();
}

void RectReduceSpeedArea::layPieces(float length) {
    constexpr float mostPieces = 60;
    const float spacing = cast.number("repeatX");
    const int count = std::clamp<float>(ratio(length, spacing), 0, mostPieces);
    for (int i = 0; i <= count; ++i) {
        SpellObject* piece = SpellObject::create(cast.whole("resId"), cast.getSpell());
        piece->setReach({0, 0, 2 * spacing, 2 * cast.number("changeSpeedWidth")});
        pieces.emplace_back(piece);
        if (i == 0) {
            piece->setOrientation(orientation);
            addChild(piece);
            continue;
        }
        piece->setX(-i * spacing);
        piece->onEvent = nullptr;  // the first sounds for all
        piece->after(i * cast.seconds("repeatDelay"),
                     [piece, name = cast.text("startAniName")] { piece->start(name); });
        piece->whenFinished = [piece, name = cast.text("loopAniName")](const std::string&) {
            piece->start(name, true);
        };
        pieces.front()->addChild(piece);
    }
}

void RectReduceSpeedArea::loopAnimation() {
    phase = looping;
    elapsed = 0;
    pieces.front()->start(cast.text("loopAniName"), true);
}

void RectReduceSpeedArea::endAnimation() {
    phase = ending;
    unscheduleUpdate();
    for (SpellObject* piece : pieces) {
        if (piece != pieces.front()) piece->whenFinished = nullptr;
        piece->stopAllActions();
        if (!piece->start(cast.text("endAniName"))) return destroy();
    }
}

void RectReduceSpeedArea::advance(float dt) {
    castEffect();
    elapsed += dt;
    if (elapsed >= cast.seconds("time")) endAnimation();
}

void RectReduceSpeedArea::castEffect() {
    if (!cast.scene()) return;
    for (const auto& enemy : cast.scene()->getBattleObjectListWithType(cast.caster(), qd::TARGET_ENEMY)) {
        const Vec2 way = groundOf(enemy->getGamePosition()) - groundOf(position);
        if (enemy->isActive() && way.x * orientation >= 0 && std::abs(way.y) < cast.number("changeSpeedWidth"))
            cast.putBuffOnce(cast.whole("effectInfoId"), *enemy);
    }
}
