#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "Classes/Template/ParamInfo.h"
#include "Classes/Template/TemplateManager.h"

namespace qd {

// Everything the player can own, use or find; equipment and chips share their item's id.
struct ItemTemplate {
    unsigned tmplId = 0;
    uint8_t type = 0;                        // 5 is a box: its drop list has the item's own id
    uint8_t showType = 0, iconShowType = 1;  // iconShowType 2 shows the frame of a fragment
    uint8_t quality = 0;
    bool compostable = false;
    uint16_t level = 0;
    int ownCap = 0, requireAvatarTmplId = 0, resourceId = 0, price = 0;
    uint16_t requireLevel = 0;
    bool salable = false, isAutoSold = false, useOnPickup = false, noStar = false, useSpecialAppear = false;
    uint8_t sourceType = 0;
    int recipeTmplId = 0;
    std::string name, icon, animation, useDescription, description, scrollText;
    std::string logicType;  // class name of what using the item does
    std::string sourceDescription;
    std::vector<unsigned> stageList;  // where the item can be found
    Params baseParams;

    const AnyValue& getParam(const std::string& name) const { return paramOf(baseParams, name); }
    bool isHaveItemLogic() const;
    bool isHaveSource() const;
    const std::string& getFrame() const;  // empty for a quality nobody described
};

// A grade of items: colours, frames and the ratios that chips of this grade get.
struct QualityTemplate {
    uint8_t tmplId = 0;
    uint8_t r = 0, g = 0, b = 0;
    uint8_t deepR = 0, deepG = 0, deepB = 0;
    uint8_t mainAttrCount = 0, extraAttrMinCount = 0, extraAttrMaxCount = 0;
    float attrRatio = 0, chipCodingGoldRatio = 0, chipWashConsumeCodeRatio = 0, chipResolvedOutputRatio = 0;
    std::string showName, itemFrame, fragmentFrame, qualityBar;
    int resourceId = 0;
    std::string animation;
};

struct DropItem {
    unsigned itemTmplId = 0, weight = 0;
    uint16_t minDropNumber = 0, maxDropNumber = 0;
};

// What a box gives: one entry is drawn by weight.
struct DropListTempLate {
    unsigned tmplId = 0;
    unsigned openItemId = 0;  // used up by opening
    uint16_t openItemNumber = 0;
    uint8_t openCurrencyType = 0;
    uint64_t openCurrencyNumber = 0;
    std::vector<DropItem> dropItemList;
    std::string name;
};

// How an item is composed.
struct RecipeTemplate {
    unsigned tmplId = 0;
    int cdTime = 0, compoundTime = 0;
    uint8_t quality = 0, recipeType = 0;
    std::string name;
    std::map<uint8_t, uint64_t> currencyList;     // by currency
    std::map<unsigned, uint16_t> recipeItemList;  // used up, by item
    std::map<unsigned, uint16_t> targetItemList;  // made, by item
};

struct PropGroup {
    std::string name;
    std::vector<unsigned> list;  // attribute ids
};

// The groups of attributes on a hero's detail screen.
struct PropGroupTemplate {
    unsigned tmplId = 0;
    std::vector<PropGroup> detailProps;
};

// Asked by isHaveItemLogic(); set by whoever keeps the strategies.
void setItemLogicLookup(std::function<bool(const std::string& className)> known);

}  // namespace qd

void LoadAllItemTemplate();
void LoadAllQualityTemplate();
void LoadAllDropListTempLate();
void LoadAllRecipeTemplate();
void LoadAllPorpGroupTemplates();
