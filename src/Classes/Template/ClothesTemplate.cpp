#include "Classes/Template/ClothesTemplate.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, StepTemplate& step) {
    row.FIELDS(step.stepName, step.stepIcon, step.stepClothesName, step.stepClothesIcon);
}

// Items by the level or step that uses them up; of two entries for one level the first counts.
static void readCosts(Row row, std::string_view list, std::string_view level,
                      std::map<uint16_t, std::map<unsigned, uint16_t>>& costs) {
    row.each(list, [&](Row entry) {
        std::map<unsigned, uint16_t> items;
        entry.pairsLast("itemList", "tmplId", "count", items);
        entry.refersIn<ItemTemplate>("itemList", "tmplId");
        costs.try_emplace(static_cast<uint16_t>(entry.id(level).value_or(0)), std::move(items));
    });
}

void read(Row row, ClothesTemplate& clothes) {
    row.FIELDS(clothes.tmplId, clothes.position, clothes.levelUpGoldDictId, clothes.levelUpAttrGroupDictId,
               clothes.stepUpAttrGroupDictId, clothes.stepUpGoldDictId);
    readCosts(row, "levelUpItemList", "level", clothes.levelUpItemList);
    readCosts(row, "stepUpItemList", "step", clothes.stepUpItemList);
    row.each("stepList", [&](Row entry) {
        StepTemplate step;
        read(entry, step);
        clothes.stepList.try_emplace(static_cast<uint16_t>(entry.id("step").value_or(0)), std::move(step));
    });
    row.values("levelAttrList", "attrId", clothes.levelAttrList);
    row.values("stepAttrList", "attrId", clothes.stepAttrList);
    row.refers<CommonDictTemplate>("levelUpGoldDictId", "stepUpGoldDictId");
    row.refers<AttrGroupDictTemplate>("levelUpAttrGroupDictId", "stepUpAttrGroupDictId");
    row.refersIn<AttributeTemplate>("levelAttrList", "attrId");
    row.refersIn<AttributeTemplate>("stepAttrList", "attrId");
}

void read(Row row, CodingCriticalRatio& ratio) { row.FIELDS(ratio.ratio, ratio.weight); }

void read(Row row, CodingLevelEffect& effect) {
    row.FIELDS(effect.name, effect.desc);
    row.pairsLast("chipCoEffectList", "effectName", "effectDesc", effect.chipCoEffectList);
}

void read(Row row, CoderTemplate& coder) {
    row.FIELDS(coder.tmplId, coder.levelExpDictId, coder.name);
    const auto levelOf = [](Row& entry) { return static_cast<uint16_t>(entry.id("level").value_or(0)); };
    row.each("levelRatioList", [&](Row entry) {
        std::vector<CodingCriticalRatio> ratios;
        entry.rows("chipCoRatioList", ratios);
        coder.levelRatioList.insert_or_assign(levelOf(entry), std::move(ratios));
    });
    row.each("chipCoLevelEffectList",
             [&](Row entry) { read(entry, coder.chipCoLevelEffectList[levelOf(entry)] = {}); });
    row.refers<CommonDictTemplate>("levelExpDictId");
}

}  // namespace qd

void LoadAllClothesTemplate() {
    qd::DataFile file("template/tpl_clothes.json", {base::log, "clothes template.json"});
    if (file.isParsed() && !file.root().IsArray()) {
        base::log("data error! clothes not array");
        return file.note("", "the file must hold a list");
    }
    qd::addRecords<qd::ClothesTemplate>(file);
}

void LoadAllCoderTemplate() { qd::loadTable<qd::CoderTemplate>("template/tpl_coder.json"); }
