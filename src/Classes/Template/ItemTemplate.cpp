#include "Classes/Template/ItemTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/StageTemplate.h"

namespace qd {

void read(Row row, ItemTemplate& item) {
    row.ints("tmplId", item.tmplId, "type", item.type, "showType", item.showType, "iconShowType", item.iconShowType,
             "quality", item.quality, "level", item.level, "ownCap", item.ownCap,
             "requireAvatarTmplId", item.requireAvatarTmplId, "resourceId", item.resourceId, "price", item.price,
             "requireLevel", item.requireLevel, "sourceType", item.sourceType, "recipeTmplId", item.recipeTmplId);
    row.flags("compostable", item.compostable, "salable", item.salable, "isAutoSold", item.isAutoSold,
              "useOnPickup", item.useOnPickup, "noStar", item.noStar, "useSpecialAppear", item.useSpecialAppear);
    row.texts("name", item.name, "icon", item.icon, "animation", item.animation, "useDescription", item.useDescription,
              "description", item.description, "scrollText", item.scrollText, "logicType", item.logicType,
              "sourceDescription", item.sourceDescription);
    row.values("stageList", "stageId", item.stageList);
    row.each("baseParams", [&](Row param) {
        item.baseParams.try_emplace(param.text("key"), PriStringValue::create(param.text("value")));
    });
    row.refers<QualityTemplate>("quality");
    row.refers<AvatarTemplate>("requireAvatarTmplId");
    row.refers<RecipeTemplate>("recipeTmplId");
    row.refersIn<StageTemplate>("stageList", "stageId");
}

void read(Row row, QualityTemplate& quality) {
    row.ints("tmplId", quality.tmplId, "r", quality.r, "g", quality.g, "b", quality.b, "deepR", quality.deepR,
             "deepG", quality.deepG, "deepB", quality.deepB, "mainAttrCount", quality.mainAttrCount,
             "extraAttrMinCount", quality.extraAttrMinCount, "extraAttrMaxCount", quality.extraAttrMaxCount,
             "resourceId", quality.resourceId);
    row.reals("attrRatio", quality.attrRatio, "chipCodingGoldRatio", quality.chipCodingGoldRatio,
              "chipWashConsumeCodeRatio", quality.chipWashConsumeCodeRatio,
              "chipResolvedOutputRatio", quality.chipResolvedOutputRatio);
    row.texts("showName", quality.showName, "itemFrame", quality.itemFrame, "fragmentFrame", quality.fragmentFrame,
              "qualityBar", quality.qualityBar, "animation", quality.animation);
}

void read(Row row, DropItem& drop) {
    row.ints("itemTmplId", drop.itemTmplId, "weight", drop.weight, "minDropNumber", drop.minDropNumber,
             "maxDropNumber", drop.maxDropNumber);
    row.refers<ItemTemplate>("itemTmplId");
}

void read(Row row, DropListTempLate& list) {
    row.ints("tmplId", list.tmplId);
    row.uints("openItemId", list.openItemId, "openItemNumber", list.openItemNumber,
              "openCurrencyType", list.openCurrencyType);
    row.ulongs("openCurrencyNumber", list.openCurrencyNumber);
    row.texts("name", list.name);
    row.rows("dropItemList", list.dropItemList);
    row.refers<ItemTemplate>("openItemId");
}

void read(Row row, RecipeTemplate& recipe) {
    row.ints("tmplId", recipe.tmplId, "cdTime", recipe.cdTime, "compoundTime", recipe.compoundTime,
             "quality", recipe.quality, "recipeType", recipe.recipeType);
    row.texts("name", recipe.name);
    row.pairsFirst("recipeItemList", "itemTmplId", "amount", recipe.recipeItemList);
    row.pairsFirst("targetItemList", "itemTmplId", "amount", recipe.targetItemList);
    row.pairsFirst("currencyList", "currencyType", "amount", recipe.currencyList);
    row.refersIn<ItemTemplate>("recipeItemList", "itemTmplId");
    row.refersIn<ItemTemplate>("targetItemList", "itemTmplId");
    row.refersIn<MoneyTemplate>("currencyList", "currencyType");
}

void read(Row row, PropGroupTemplate& groups) {
    row.uints("tmplId", groups.tmplId);
    row.each("detailProps", [&](Row entry) {
        if (!entry.hasList("list")) return;
        PropGroup group{entry.text("name")};
        entry.each("list", [&](Row attribute) {
            if (auto id = attribute.id("attrId"); id && *id >= 0) group.list.push_back(*id);
        });
        entry.refersIn<AttributeTemplate>("list", "attrId");
        groups.detailProps.push_back(std::move(group));
    });
}

static std::function<bool(const std::string&)> itemLogicKnown;

void setItemLogicLookup(std::function<bool(const std::string& className)> known) { itemLogicKnown = std::move(known); }

bool ItemTemplate::isHaveItemLogic() const { return itemLogicKnown && itemLogicKnown(logicType); }

bool ItemTemplate::isHaveSource() const {
    return !stageList.empty() || getTemplate<RecipeTemplate>(recipeTmplId) || !sourceDescription.empty();
}

const std::string& ItemTemplate::getFrame() const {
    static const std::string none;
    const auto* grade = getTemplate<QualityTemplate>(quality);
    if (!grade) return none;
    return iconShowType == 2 && !grade->fragmentFrame.empty() ? grade->fragmentFrame : grade->itemFrame;
}

}  // namespace qd

void LoadAllItemTemplate() { qd::loadTable<qd::ItemTemplate>("template/tpl_item.json"); }
void LoadAllQualityTemplate() { qd::loadTable<qd::QualityTemplate>("template/tpl_quality.json"); }
void LoadAllDropListTempLate() { qd::loadTable<qd::DropListTempLate>("template/tpl_droplist.json"); }
void LoadAllRecipeTemplate() { qd::loadTable<qd::RecipeTemplate>("template/tpl_compoundRecipe.json"); }
void LoadAllPorpGroupTemplates() { qd::loadTable<qd::PropGroupTemplate>("template/tpl_detailProp.json"); }
