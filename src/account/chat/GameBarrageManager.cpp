#include "account/chat/GameBarrageManager.h"

#include <algorithm>

#include "Classes/Template/BarrageConfig.h"
#include "core/random.h"

namespace qd {

GameBarrageManager* GameBarrageManager::getInstance() {
    static auto* only = new GameBarrageManager;
    return only;
}

// The list is a ring, and its position is that of the oldest comment: the newest goes first.
void GameBarrageManager::setBarrages(const MessageBarrageGet& reply) {
    clearBarrageVector();
    const auto count = static_cast<int64_t>(reply.barrage.size());
    for (int64_t step = 1; step <= count; ++step) {
        const int64_t index = ((reply.curPos - step) % count + count) % count;
        const BarrageTmp& comment = reply.barrage[index];
        setBarrageInfo(comment.color, getColorSideWithColor(comment.color), comment.word);
    }
}

void GameBarrageManager::setBarrageInfo(int color, int colorSide, const std::string& text) {
    const BarrageConfig& rules = *barrageConfig();
    const auto lanes = static_cast<int>(rules.yPos.size());
    addBarrage(color, colorSide, text, rules.speed + static_cast<float>(text.size()) * rules.speedGain,
               lanes ? rules.yPos[random_between(0, lanes - 1)] : 0);
}

void GameBarrageManager::addBarrage(int color, int colorSide, const std::string& text, float speed, float height) {
    barrages.push_back({color, colorSide, text, speed, height});
}

int GameBarrageManager::getColorSideWithColor(int color) {
    const BarrageConfig& rules = *barrageConfig();
    const auto known = std::ranges::find(rules.colors, color, &std::pair<int, int>::first);
    if (known != rules.colors.end()) return known->second;
    const auto phrase = std::ranges::find(rules.contents, color, &BarrageContent::color);
    if (phrase != rules.contents.end()) return phrase->colorSide;
    return rules.colors.empty() ? 0 : rules.colors.front().second;
}

}  // namespace qd
