#include "world/partner/GamePartnerBridge.h"

#include <algorithm>
#include <numeric>
#include <vector>

#include "core/random.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {
constexpr Id sceneBorder = 1;
constexpr int borderPower = 40;
}  // namespace

void GamePartnerBridge::setMapSize(float width, float height) {
    mapWidth = width;
    mapHeight = height;
}

void GamePartnerBridge::setCornerSize(float width, float depth) {
    cornerWidth = width;
    cornerDepth = depth;
}

void GamePartnerBridge::setCornerDecreasingInfo(int step, int start) {
    decreasingStep = step;
    decreasingStart = start;
}

int GamePartnerBridge::getNightMapIndex(const GamePosition& position) const {
    const auto& center = owner->getGamePosition();
    int column = position.x < center.x - mapWidth / 2 ? 0 : position.x > center.x + mapWidth / 2 ? 2 : 1;
    int row = position.z > center.z + mapHeight / 2 ? 0 : position.z < center.z - mapHeight / 2 ? 2 : 1;
    return row * 3 + column;
}

void GamePartnerBridge::addPowerForCorner(int cell, Id objectId, int power) {
    if (cell >= 0 && cell < int(cells.size())) cells[cell].try_emplace(objectId, power);
}

void GamePartnerBridge::addObjectIntoMap(const GeneralGameObject* object) {
    if (!object || !object->isActive()) return;
    int own = getNightMapIndex(object->getGamePosition());
    for (int cell = 0; cell < 9; ++cell) {
        int away = std::max(std::abs(cell / 3 - own / 3), std::abs(cell % 3 - own % 3));
        if (away < 2) addPowerForCorner(cell, object->getId(), 2 - away);
    }
}

void GamePartnerBridge::addBorderColumn(int column) {
    for (int row = 0; row < 3; ++row) addPowerForCorner(row * 3 + column, sceneBorder, borderPower);
}

void GamePartnerBridge::addBorderRow(int row) {
    for (int column = 0; column < 3; ++column) addPowerForCorner(row * 3 + column, sceneBorder, borderPower);
}

void GamePartnerBridge::pressInto(CornerSide side) {
    cornerSide = side;
    decreasingCounter = decreasingStart;
}

void GamePartnerBridge::initScenePower() {
    const auto& at = owner->getGamePosition();
    float left = sceneRect.x + cornerWidth;
    float right = sceneRect.x + sceneRect.width - cornerWidth;
    if (left > at.x - mapWidth) {
        addBorderColumn(0);
        pressInto(LEFT);
        if (at.x < left) addBorderColumn(1);
    } else if (right < at.x + mapWidth) {
        addBorderColumn(2);
        pressInto(RIGHT);
        if (at.x > right) addBorderColumn(1);
    }
    float near = sceneRect.y + cornerDepth;
    float far = sceneRect.y + sceneRect.height - cornerDepth;
    if (near > at.z - mapHeight) {
        addBorderRow(2);
        if (near > at.z) addBorderRow(1);
    } else if (far < at.z + mapHeight) {
        addBorderRow(0);
        if (at.z > far) addBorderRow(1);
    }
}

void GamePartnerBridge::initSceneDecreasingPower() {
    if (decreasingCounter < 1) return;
    if (cornerSide != NONE) {
        int column = cornerSide == LEFT ? 0 : 2;
        for (int row = 0; row < 3; ++row)
            addPowerForCorner(row * 3 + column, sceneBorder, borderPower - decreasingCounter * decreasingStep);
    }
    --decreasingCounter;
}

int GamePartnerBridge::getPower(int cell) const {
    return std::accumulate(cells[cell].begin(), cells[cell].end(), 0,
                           [](int sum, const auto& entry) { return sum + entry.second; });
}

int GamePartnerBridge::getBestDir() {
    initScenePower();
    initSceneDecreasingPower();
    std::vector<int> best;
    int least = 0;
    for (int cell = 0; cell < int(cells.size()); ++cell) {
        int power = getPower(cell);
        if (best.empty() || power < least) {
            best.clear();
            least = power;
        }
        if (power == least) best.push_back(cell);
    }
    return best[random_between(0, int(best.size()) - 1)];
}

GamePosition GamePartnerBridge::getSafePoint() {
    int cell = getBestDir();
    if (cell == 4) return noPoint;
    GamePosition point = owner->getGamePosition();
    point.x += (cell % 3 - 1) * mapWidth;
    point.z += (1 - cell / 3) * mapHeight;
    return point;
}

void GamePartnerBridge::clearMap() {
    for (auto& cell : cells) cell.clear();
}

}  // namespace qd
