// A partner's danger map: nine cells around it, in which enemies and the edges of the
// visible scene put power. The partner retreats to the cell with the least.
#pragma once

#include <array>
#include <map>

#include "world/types.h"

namespace qd {

class GamePartner;
class GeneralGameObject;

// Cells 0 to 8 run left to right, then from far (larger z) to near; 4 is the partner's own.
class GamePartnerBridge {
 public:
    static constexpr GamePosition noPoint{-999, -999, -999};

    virtual ~GamePartnerBridge() = default;

    void setOwner(const GamePartner* partner) { owner = partner; }
    void setMapSize(float width, float height);
    void setCornerSize(float width, float depth);
    void setCornerDecreasingInfo(int step, int start);
    void setSceneRect(const base::Rect& rect) { sceneRect = rect; }

    // -1 pressed into the left corner, 1 into the right one, 0 free.
    int getCornerInfo() const { return cornerSide == LEFT ? -1 : cornerSide == RIGHT ? 1 : 0; }
    int getNightMapIndex(const GamePosition& position) const;
    void addPowerForCorner(int cell, Id objectId, int power);
    void addObjectIntoMap(const GeneralGameObject* object);
    void initScenePower();
    void initSceneDecreasingPower();
    int getBestDir();
    // A place one cell away in the best direction, noPoint to stay.
    GamePosition getSafePoint();
    void clearMap();
    int getPower(int cell) const;

    // --- Kept for other callers ---
    virtual const char* objectType() const { return "GamePartnerBridge"; }

 private:
    enum CornerSide { NONE, LEFT, RIGHT };
    void addBorderColumn(int column);
    void addBorderRow(int row);
    void pressInto(CornerSide side);

    const GamePartner* owner = nullptr;
    std::array<std::map<Id, int>, 9> cells;
    float mapWidth = 0;
    float mapHeight = 0;
    int decreasingCounter = 0;
    int decreasingStart = 0;
    CornerSide cornerSide = NONE;
    int decreasingStep = 0;
    float cornerWidth = 0;
    float cornerDepth = 0;
    base::Rect sceneRect;
};

}  // namespace qd
