#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "Classes/Template/ParamInfo.h"
#include "Classes/Template/TemplateManager.h"

namespace qd {

// Those that are more than a thing in the bag. The drop list of a pack or a box has the item's own id.
enum ItemType : uint8_t {
    ITEM_CHIP = 2,
    ITEM_FIGHTER = 3,  // a portrait, whose hero or partner comes with it
    ITEM_PACK = 4,     // gives all of its drop list
    ITEM_BOX = 5,      // gives one entry
};

// Everything the player can own, use or find; equipment and chips share their item's id.
struct ItemTemplate {
    unsigned tmplId = 0;
    uint8_t type = 0;  // ItemType, or any other
    uint8_t showType = 0;
    uint8_t iconShowType = 1;  // 2 shows the frame of a fragment
    uint8_t quality = 0;
    bool compostable = false;
    uint16_t level = 0;
    int ownCap = 0;
    int requireAvatarTmplId = 0;  // without effect
    int resourceId = 0;
    int price = 0;
    uint16_t requireLevel = 0;
    bool salable = false;
    bool isAutoSold = false;
    bool useOnPickup = false;
    bool noStar = false;
    bool useSpecialAppear = false;
    uint8_t sourceType = 0;
    int recipeTmplId = 0;
    std::string name;
    std::string icon;
    std::string animation;
    std::string useDescription;
    std::string description;
    std::string scrollText;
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
    uint8_t r = 0;
    uint8_t g = 0;
    uint8_t b = 0;
    uint8_t deepR = 0;
    uint8_t deepG = 0;
    uint8_t deepB = 0;
    uint8_t mainAttrCount = 0;
    uint8_t extraAttrMinCount = 0;
    uint8_t extraAttrMaxCount = 0;
    float attrRatio = 0;
    float chipCodingGoldRatio = 0;
    float chipWashConsumeCodeRatio = 0;
    float chipResolvedOutputRatio = 0;
    std::string showName;
    std::string itemFrame;
    std::string fragmentFrame;
    std::string qualityBar;  // without effect
    int resourceId = 0;
    std::string animation;
};

struct DropItem {
    unsigned itemTmplId = 0;
    unsigned weight = 0;
    uint16_t minDropNumber = 0;
    uint16_t maxDropNumber = 0;
};

// What a box gives: one entry is drawn by weight.
struct DropListTempLate {
    unsigned tmplId = 0;
    unsigned openItemId = 0;          // without effect
    uint16_t openItemNumber = 0;      // without effect
    uint8_t openCurrencyType = 0;     // without effect
    uint64_t openCurrencyNumber = 0;  // without effect
    std::vector<DropItem> dropItemList;
    std::string name;
};

// How an item is composed.
struct RecipeTemplate {
    unsigned tmplId = 0;
    int cdTime = 0;          // without effect
    int compoundTime = 0;    // without effect
    uint8_t quality = 0;     // without effect
    uint8_t recipeType = 0;  // without effect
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
