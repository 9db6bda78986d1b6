#include "Classes/Scene/Battle/BattleField.h"

#include "core/GameObjectManager.h"
#include "hud/BattleUILayer.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/GameInstance.h"

BattleField::BattleField(const BattleStart& start, Node& scene) : start(start), node(scene) { running = this; }

BattleField::~BattleField() {
    if (running == this) running = nullptr;  // a replay builds the new field first
}

qd::GameInstance* BattleField::getGameInstance() const {
    return qd::findObject<qd::GameInstance>(start.gameInstanceId);
}

qd::GameScene* BattleField::getCurrentGameScene() const {
    const qd::GameInstance* instance = getGameInstance();
    return instance ? instance->getCurrentScene() : nullptr;
}

qd::GameAvatar* BattleField::getGameAvatar() const { return qd::findObject<qd::GameAvatar>(start.avatarId); }

void BattleField::hideUILayer() {
    if (hud) hud->setVisible(false);
}

void BattleField::showUILayer() {
    if (hud) hud->setVisible(true);
}
