#include "Classes/UI/ResourceName.h"

#include <iterator>
#include <map>

namespace ResourceName {
namespace {

constexpr const char* fillColours[] = {"Red", "Yellow", "Purple", "Orange", "Blue", "Green"};
constexpr const char* backgroundColours[] = {"Blue", "Orange"};

template <size_t count>
BarPictures coloured(const std::string& stem, const char* const (&colours)[count], int colour) {
    const std::string name = stem + colours[colour >= 0 && colour < static_cast<int>(count) ? colour : 0];
    return {name + "Left.png", name + "Center.png", name + "Right.png"};
}

BarPictures numbered(const std::string& stem) { return {stem + "01.png", stem + "02.png", stem + "03.png"}; }

}  // namespace

std::string getGoodsTagIcon(uint16_t tag) {
    static const std::map<uint16_t, const char*> icons = {
        {1, "ui/mall/Text-1Zhe.png"},     {2, "ui/mall/Text-2Zhe.png"},   {3, "ui/mall/Text-3Zhe.png"},
        {4, "ui/mall/Text-4Zhe.png"},     {5, "ui/mall/Text-5Zhe.png"},   {10, "ui/mall/Text-BiMai.png"},
        {11, "ui/mall/Text-ChaoZhi.png"}, {12, "ui/mall/Text-HuoBao.png"}};
    const auto found = icons.find(tag);
    return found == icons.end() ? "" : found->second;
}

BarPictures barFill(int style, int colour) {
    if (style == 2) return numbered("ui/framesets/guaiwuxuetiao_");
    return coloured(style == 1 ? "ui/framesets/barType2" : "ui/framesets/barType1", fillColours, colour);
}

BarPictures barBackground(int style, int colour) {
    if (style == 2) return numbered("ui/framesets/guaiwuxuetiaodi_");
    return coloured(style == 1 ? "ui/framesets/barBGType2" : "ui/framesets/barBGType1", backgroundColours, colour);
}

}  // namespace ResourceName
