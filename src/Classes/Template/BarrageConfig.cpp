#include "Classes/Template/BarrageConfig.h"

#include "Classes/Template/Row.h"
#include "core/text.h"

namespace qd {

static BarrageConfig config;

const BarrageConfig* barrageConfig() { return &config; }

static void readColor(Row& row, const char* key, int& color) {
    if (const std::string text = row.text(key); !text.empty()) color = transformColorForInt(text);
}

static void read(Row row, BarrageConfig& barrage) {
    row.natural("length", barrage.length);
    row.natural("timeInterval", barrage.timeInterval);
    row.natural("fontSize", barrage.fontSize);
    row.FIELDS(barrage.speed, barrage.speedGain);
    row.values("yPos", "pos", barrage.yPos);

    std::vector<std::pair<int, int>> colors;
    row.each("colors", [&](Row entry) {
        auto& [color, side] = colors.emplace_back();
        readColor(entry, "color", color);
        readColor(entry, "colorSide", side);
    });
    if (!colors.empty()) barrage.colors = std::move(colors);

    row.each("contents", [&](Row entry) {
        const auto [color, side] = barrage.colors.front();
        BarrageContent& comment = barrage.contents.emplace_back(entry.text("content"), color, side);
        readColor(entry, "color", comment.color);
        readColor(entry, "colorSide", comment.colorSide);
    });
}

}  // namespace qd

void LoadBarrageTemplateConfig() {
    qd::DataFile file("template/tpl_barrageConfig.json");
    qd::config = {};
    read(qd::Row(file.object(), file), qd::config);
    file.rows = file.isParsed();
}
