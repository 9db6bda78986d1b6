#include "Classes/Template/EquipTemplate.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/SpellTemplate.h"

namespace qd {

void read(Row row, EquipTemplate& equip) {
    row.ints("tmplId", equip.tmplId, "equipPosition", equip.equipPosition, "baseAttrId", equip.baseAttrId,
             "mainAttrLibId", equip.mainAttrLibId, "extraAttrLibId", equip.extraAttrLibId,
             "groupEffectTmplId", equip.groupEffectTmplId);
    row.refers<ItemTemplate>("tmplId");
    row.refers<EquipPositionTemplate>("equipPosition");
    row.refers<ChipMainAttrTemplate>("mainAttrLibId");
    row.refers<ChipGroupEffectTemplate>("groupEffectTmplId");
}

void read(Row row, EquipPositionTemplate& position) {
    row.ints("tmplId", position.tmplId, "inlayCount", position.inlayCount);
    row.texts("name", position.name, "icon", position.icon);
}

void read(Row row, GroupEffect& effect) {
    row.ints("count", effect.count, "targetType", effect.targetType, "targetTmplId", effect.targetTmplId,
             "effectInfoTmplId", effect.effectInfoTmplId, "spellTmplId", effect.spellTmplId);
    row.texts("desc", effect.desc);
    row.each("params", [&](Row entry) {
        ParamInfo& param = effect.params.emplace_back();
        entry.texts("key", param.name);
        entry.ints("type", param.type);
        param.value = entry.param("value");
    });
    row.refers<EffectInfoTemplate>("effectInfoTmplId");
    row.refers<SpellTemplate>("spellTmplId");
}

void read(Row row, ChipGroupEffectTemplate& group) {
    row.ints("tmplId", group.tmplId);
    row.texts("name", group.name, "prefix", group.prefix);
    row.values("chipList", "chipId", group.chipList);
    row.rows("effectList", group.effectList);
    row.refersIn<EquipTemplate>("chipList", "chipId");
}

void read(Row row, AttrListTmpl& list) {
    row.ints("tmplId", list.tmplId);
    row.texts("prefix", list.prefix);
    row.values("tmpAttrList", "attrId", list.tmpAttrList);
    row.refersIn<AttributeTemplate>("tmpAttrList", "attrId");
}

void read(Row row, ChipMainAttrTemplate& library) {
    row.ints("tmplId", library.tmplId);
    row.texts("name", library.name);
    row.mapLast("tmpList", library.tmpList, &AttrListTmpl::tmplId);
}

void read(Row row, GeneLineTemplate& line) {
    row.ints("tmplId", line.tmplId, "rankAttrDict", line.rankAttrDict);
    row.texts("name", line.name, "icon", line.icon, "namePath", line.namePath, "description", line.description);
    row.pairsLast("rankList", "rank", "geneId", line.rankList);
    row.refers<AttrGroupDictTemplate>("rankAttrDict");
    row.refersIn<GeneTemplate>("rankList", "geneId");
}

void read(Row row, GeneEquipData& place) {
    row.ints("geneEquipId", place.geneEquipId, "count", place.count, "level", place.level,
             "demandLevel", place.demandLevel);
    row.values("attrList", "attrId", place.attrList);
    row.refers<ItemTemplate>("geneEquipId");
    row.refersIn<AttributeTemplate>("attrList", "attrId");
}

void read(Row row, GeneTemplate& gene) {
    row.ints("tmplId", gene.tmplId);
    row.texts("name", gene.name, "description", gene.description, "icon", gene.icon);
    row.rows("geneEquipList", gene.geneEquipList);
}

}  // namespace qd

void LoadAllEquipTemplate() { qd::loadTable<qd::EquipTemplate>("template/tpl_equip.json"); }
void LoadAllEquipPositionTemplate() { qd::loadTable<qd::EquipPositionTemplate>("template/tpl_equipPosition.json"); }

void LoadAllChipGroupEffectTemplate() {
    qd::loadTable<qd::ChipGroupEffectTemplate>("template/tpl_chipGroupEffect.json");
}

void LoadAllChipMainAttrTemplate() { qd::loadTable<qd::ChipMainAttrTemplate>("template/tpl_chipMainAttr.json"); }

void LoadAllGeneTemplates() {
    using namespace qd;
    loadTable<GeneLineTemplate>("template/tpl_geneLine.json", {ErrorLog, "tpl_geneLine.json"}) &&
        loadTable<GeneTemplate>("template/tpl_gene.json", {ErrorLog, "tpl_gene.json"});
}
