#include "Classes/UI/ResourceName.h"

#include "Classes/UI/Widget/DigitFont.h"

namespace ResourceName {
namespace {

BarStyles barStyles(const std::string& stem, const std::vector<const char*>& colours, const std::string& plainStem) {
    BarStyles styles;
    for (const char* style : {"1", "2"}) {
        auto& variants = styles.emplace_back();
        for (const char* colour : colours) {
            const std::string name = stem + style + colour;
            variants.push_back({name + "Left.png", name + "Center.png", name + "Right.png"});
        }
    }
    styles.push_back({BarPictures{plainStem + "01.png", plainStem + "02.png", plainStem + "03.png"}});
    return styles;
}

std::vector<std::string> digitsOf(const DigitFont& font) {
    std::vector<std::string> pictures;
    for (char digit = '0'; digit <= '9'; ++digit) pictures.push_back(font.pictureOf(digit));
    return pictures;
}

}  // namespace

const BarStyles g_hp_fores_types = barStyles(
    "ui/framesets/barType", {"Red", "Yellow", "Purple", "Orange", "Blue", "Green"}, "ui/framesets/guaiwuxuetiao_");
const BarStyles g_hp_bgs_types =
    barStyles("ui/framesets/barBGType", {"Blue", "Orange"}, "ui/framesets/guaiwuxuetiaodi_");
const std::vector<std::string> vipDigitPictures = digitsOf(digits::vipFont);

std::string getGoodsTagIcon(uint16_t tag) {
    const auto found = g_pictureGoodsTagMap.find(tag);
    return found == g_pictureGoodsTagMap.end() ? "" : found->second;
}

}  // namespace ResourceName
