#include "Classes/Template/EquipTemplate.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/SpellTemplate.h"

namespace qd {

void read(Row row, EquipTemplate& equip) {
    row.FIELDS(equip.tmplId, equip.equipPosition, equip.baseAttrId, equip.mainAttrLibId, equip.extraAttrLibId,
               equip.groupEffectTmplId);
    row.refers<ItemTemplate>("tmplId");
    row.refers<EquipPositionTemplate>("equipPosition");
    row.refers<ChipMainAttrTemplate>("mainAttrLibId");
    row.refers<ChipGroupEffectTemplate>("groupEffectTmplId");
}

void read(Row row, EquipPositionTemplate& position) {
    row.FIELDS(position.tmplId, position.inlayCount, position.name, position.icon);
}

void read(Row row, GroupEffect& effect) {
    row.FIELDS(effect.count, effect.targetType, effect.targetTmplId, effect.effectInfoTmplId, effect.spellTmplId,
               effect.desc);
    row.each("params", [&](Row entry) {
        ParamInfo& param = effect.params.emplace_back();
        entry.text("key", param.name);
        entry.integer("type", param.type);
        param.value = entry.param("value");
    });
    row.refers<EffectInfoTemplate>("effectInfoTmplId");
    row.refers<SpellTemplate>("spellTmplId");
}

void read(Row row, ChipGroupEffectTemplate& group) {
    row.FIELDS(group.tmplId, group.name, group.prefix);
    row.values("chipList", "chipId", group.chipList);
    row.rows("effectList", group.effectList);
    row.refersIn<EquipTemplate>("chipList", "chipId");
}

void read(Row row, AttrListTmpl& list) {
    row.FIELDS(list.tmplId, list.prefix);
    row.values("tmpAttrList", "attrId", list.tmpAttrList);
    row.refersIn<AttributeTemplate>("tmpAttrList", "attrId");
}

void read(Row row, ChipMainAttrTemplate& library) {
    row.FIELDS(library.tmplId, library.name);
    row.mapLast("tmpList", library.tmpList, &AttrListTmpl::tmplId);
}

void read(Row row, GeneLineTemplate& line) {
    row.FIELDS(line.tmplId, line.rankAttrDict, line.name, line.icon, line.namePath, line.description);
    row.pairsLast("rankList", "rank", "geneId", line.rankList);
    row.refers<AttrGroupDictTemplate>("rankAttrDict");
    row.refersIn<GeneTemplate>("rankList", "geneId");
}

void read(Row row, GeneEquipData& place) {
    row.FIELDS(place.geneEquipId, place.count, place.level, place.demandLevel);
    row.values("attrList", "attrId", place.attrList);
    row.refers<ItemTemplate>("geneEquipId");
    row.refersIn<AttributeTemplate>("attrList", "attrId");
}

void read(Row row, GeneTemplate& gene) {
    row.FIELDS(gene.tmplId, gene.name, gene.description, gene.icon);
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
