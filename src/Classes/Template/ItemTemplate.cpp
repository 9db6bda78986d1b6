#include "Classes/Template/ItemTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/StageTemplate.h"

namespace qd {

void read(Row row, ItemTemplate& item) {
    row.integer("tmplId", item.tmplId);
    row.integer("type", item.type);
    row.integer("showType", item.showType);
    row.integer("iconShowType", item.iconShowType);
    row.integer("quality", item.quality);
    row.integer("level", item.level);
    row.integer("ownCap", item.ownCap);
    row.integer("requireAvatarTmplId", item.requireAvatarTmplId);
    row.integer("resourceId", item.resourceId);
    row.integer("price", item.price);
    row.integer("requireLevel", item.requireLevel);
    row.integer("sourceType", item.sourceType);
    row.integer("recipeTmplId", item.recipeTmplId);
    row.flag("compostable", item.compostable);
    row.flag("salable", item.salable);
    row.flag("isAutoSold", item.isAutoSold);
    row.flag("useOnPickup", item.useOnPickup);
    row.flag("noStar", item.noStar);
    row.flag("useSpecialAppear", item.useSpecialAppear);
    row.text("name", item.name);
    row.text("icon", item.icon);
    row.text("animation", item.animation);
    row.text("useDescription", item.useDescription);
    row.text("description", item.description);
    row.text("scrollText", item.scrollText);
    row.text("logicType", item.logicType);
    row.text("sourceDescription", item.sourceDescription);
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
    row.integer("tmplId", quality.tmplId);
    row.integer("r", quality.r);
    row.integer("g", quality.g);
    row.integer("b", quality.b);
    row.integer("deepR", quality.deepR);
    row.integer("deepG", quality.deepG);
    row.integer("deepB", quality.deepB);
    row.integer("mainAttrCount", quality.mainAttrCount);
    row.integer("extraAttrMinCount", quality.extraAttrMinCount);
    row.integer("extraAttrMaxCount", quality.extraAttrMaxCount);
    row.integer("resourceId", quality.resourceId);
    row.fraction("attrRatio", quality.attrRatio);
    row.fraction("chipCodingGoldRatio", quality.chipCodingGoldRatio);
    row.fraction("chipWashConsumeCodeRatio", quality.chipWashConsumeCodeRatio);
    row.fraction("chipResolvedOutputRatio", quality.chipResolvedOutputRatio);
    row.text("showName", quality.showName);
    row.text("itemFrame", quality.itemFrame);
    row.text("fragmentFrame", quality.fragmentFrame);
    row.text("qualityBar", quality.qualityBar);
    row.text("animation", quality.animation);
}

void read(Row row, DropItem& drop) {
    row.integer("itemTmplId", drop.itemTmplId);
    row.integer("weight", drop.weight);
    row.integer("minDropNumber", drop.minDropNumber);
    row.integer("maxDropNumber", drop.maxDropNumber);
    row.refers<ItemTemplate>("itemTmplId");
}

void read(Row row, DropListTempLate& list) {
    row.integer("tmplId", list.tmplId);
    row.natural("openItemId", list.openItemId);
    row.natural("openItemNumber", list.openItemNumber);
    row.natural("openCurrencyType", list.openCurrencyType);
    row.longNatural("openCurrencyNumber", list.openCurrencyNumber);
    row.text("name", list.name);
    row.rows("dropItemList", list.dropItemList);
    row.refers<ItemTemplate>("openItemId");
}

void read(Row row, RecipeTemplate& recipe) {
    row.integer("tmplId", recipe.tmplId);
    row.integer("cdTime", recipe.cdTime);
    row.integer("compoundTime", recipe.compoundTime);
    row.integer("quality", recipe.quality);
    row.integer("recipeType", recipe.recipeType);
    row.text("name", recipe.name);
    row.pairsFirst("recipeItemList", "itemTmplId", "amount", recipe.recipeItemList);
    row.pairsFirst("targetItemList", "itemTmplId", "amount", recipe.targetItemList);
    row.pairsFirst("currencyList", "currencyType", "amount", recipe.currencyList);
    row.refersIn<ItemTemplate>("recipeItemList", "itemTmplId");
    row.refersIn<ItemTemplate>("targetItemList", "itemTmplId");
    row.refersIn<MoneyTemplate>("currencyList", "currencyType");
}

void read(Row row, PropGroupTemplate& groups) {
    row.natural("tmplId", groups.tmplId);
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
