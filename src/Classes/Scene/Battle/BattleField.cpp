#include "Classes/Scene/Battle/BattleField.h"

#include <algorithm>
#include <cmath>

#include "Classes/Utils/UITools.h"
#include "world/instance/GameScene.h"

float BattleField::getScaleInScene(float depth, float factor) const {
    const qd::GameScene* scene = getCurrentGameScene();
    const float aboveGroundLine = depth - (scene ? scene->getGroudDown() : 0);
    return 0.7f - std::min(0.5f, aboveGroundLine * groundFactor / 360 * factor);
}

void BattleField::zoomNode(Node* node, float scale) {
    node->setScale(std::copysign(scale, node->getScaleX()), std::copysign(scale, node->getScaleY()));
}
