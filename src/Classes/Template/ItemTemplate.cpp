#include "Classes/Template/ItemTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/StageTemplate.h"

namespace qd {

void read(Row row, ItemTemplate& item) {
    row.FIELDS(item.tmplId, item.type, item.showType, item.iconShowType, item.quality, item.level, item.ownCap,
               item.requireAvatarTmplId, item.resourceId, item.price, item.requireLevel, item.sourceType,
               item.recipeTmplId, item.compostable, item.salable, item.isAutoSold, item.useOnPickup, item.noStar,
               item.useSpecialAppear, item.name, item.icon, item.animation, item.useDescription, item.description,
               item.scrollText, item.logicType, item.sourceDescription);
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
    row.FIELDS(quality.tmplId, quality.r, quality.g, quality.b, quality.deepR, quality.deepG, quality.deepB,
               quality.mainAttrCount, quality.extraAttrMinCount, quality.extraAttrMaxCount, quality.resourceId,
               quality.attrRatio, quality.chipCodingGoldRatio, quality.chipWashConsumeCodeRatio,
               quality.chipResolvedOutputRatio, quality.showName, quality.itemFrame, quality.fragmentFrame,
               quality.qualityBar, quality.animation);
}

void read(Row row, DropItem& drop) {
    row.FIELDS(drop.itemTmplId, drop.weight, drop.minDropNumber, drop.maxDropNumber);
    row.refers<ItemTemplate>("itemTmplId");
}

void read(Row row, DropListTempLate& list) {
    row.integer("tmplId", list.tmplId);
    row.natural("openItemId", list.openItemId);
    row.natural("openItemNumber", list.openItemNumber);
    row.natural("openCurrencyType", list.openCurrencyType);
    row.longNatural("openCurrencyNumber", list.openCurrencyNumber);
    row.FIELDS(list.name);
    row.rows("dropItemList", list.dropItemList);
    row.refers<ItemTemplate>("openItemId");
}

void read(Row row, RecipeTemplate& recipe) {
    row.FIELDS(recipe.tmplId, recipe.cdTime, recipe.compoundTime, recipe.quality, recipe.recipeType, recipe.name);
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
