#pragma once
#include <string>
#include <utility>
#include <vector>

namespace qd {

struct BarrageContent {
    std::string content;
    int color = 0;
    int colorSide = 0;
};

// The comments of players that cross the screen during a stage. Colours are 0xRRGGBB.
struct BarrageConfig {
    unsigned length = 0;
    float speed = 0;
    float speedGain = 0;
    unsigned timeInterval = 0;
    unsigned fontSize = 30;
    std::vector<float> yPos;
    std::vector<BarrageContent> contents;
    std::vector<std::pair<int, int>> colors{{0xFFFFFF, 0x000000}};  // text and outline; never empty
};

const BarrageConfig* barrageConfig();  // never null

}  // namespace qd

void LoadBarrageTemplateConfig();
