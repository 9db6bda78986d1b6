#pragma once
#include <vector>

#include "Classes/Template/TemplateManager.h"

namespace qd {

// A rectangle or a circle, in game space.
struct MapArea {
    int id = 0;
    uint8_t type = 0;  // 1 rectangle, 2 circle
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;
    float r = 0;
};

// The ground of a scene: its size, the band on which fighters walk, and what blocks them.
struct MapTemplate {
    unsigned tmplId = 0;
    bool areaIsBlock = false;
    uint8_t cordWidth = 0;   // of a cell of the grid
    uint8_t cordHeight = 0;  // of a cell of the grid
    float width = 0;
    float height = 0;
    float groundUpY = 0;    // game space
    float groundDownY = 0;  // game space
    std::vector<MapArea> area;
};

}  // namespace qd

void LoadAllMapTemplates();
