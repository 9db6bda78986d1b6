#include "Classes/Template/EquipTemplate.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/SpellTemplate.h"

namespace qd {

void read(Row row, EquipTemplate& equip) {
    row.integer("tmplId", equip.tmplId);
    row.integer("equipPosition", equip.equipPosition);
    row.integer("baseAttrId", equip.baseAttrId);
    row.integer("mainAttrLibId", equip.mainAttrLibId);
    row.integer("extraAttrLibId", equip.extraAttrLibId);
    row.integer("groupEffectTmplId", equip.groupEffectTmplId);
    row.refers<ItemTemplate>("tmplId");
    row.refers<EquipPositionTemplate>("equipPosition");
    row.refers<ChipMainAttrTemplate>("mainAttrLibId");
    row.refers<ChipGroupEffectTemplate>("groupEffectTmplId");
}

void read(Row row, EquipPositionTemplate& position) {
    row.integer("tmplId", position.tmplId);
    row.integer("inlayCount", position.inlayCount);
    row.text("name", position.name);
    row.text("icon", position.icon);
}

void read(Row row, GroupEffect& effect) {
    row.integer("count", effect.count);
    row.integer("targetType", effect.targetType);
    row.integer("targetTmplId", effect.targetTmplId);
    row.integer("effectInfoTmplId", effect.effectInfoTmplId);
    row.integer("spellTmplId", effect.spellTmplId);
    row.text("desc", effect.desc);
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
    row.integer("tmplId", group.tmplId);
    row.text("name", group.name);
    row.text("prefix", group.prefix);
    row.values("chipList", "chipId", group.chipList);
    row.rows("effectList", group.effectList);
    row.refersIn<EquipTemplate>("chipList", "chipId");
}

void read(Row row, AttrListTmpl& list) {
    row.integer("tmplId", list.tmplId);
    row.text("prefix", list.prefix);
    row.values("tmpAttrList", "attrId", list.tmpAttrList);
    row.refersIn<AttributeTemplate>("tmpAttrList", "attrId");
}

void read(Row row, ChipMainAttrTemplate& library) {
    row.integer("tmplId", library.tmplId);
    row.text("name", library.name);
    row.mapLast("tmpList", library.tmpList, &AttrListTmpl::tmplId);
}

void read(Row row, GeneLineTemplate& line) {
    row.integer("tmplId", line.tmplId);
    row.integer("rankAttrDict", line.rankAttrDict);
    row.text("name", line.name);
    row.text("icon", line.icon);
    row.text("namePath", line.namePath);
    row.text("description", line.description);
    row.pairsLast("rankList", "rank", "geneId", line.rankList);
    row.refers<AttrGroupDictTemplate>("rankAttrDict");
    row.refersIn<GeneTemplate>("rankList", "geneId");
}

void read(Row row, GeneEquipData& place) {
    row.integer("geneEquipId", place.geneEquipId);
    row.integer("count", place.count);
    row.integer("level", place.level);
    row.integer("demandLevel", place.demandLevel);
    row.values("attrList", "attrId", place.attrList);
    row.refers<ItemTemplate>("geneEquipId");
    row.refersIn<AttributeTemplate>("attrList", "attrId");
}

void read(Row row, GeneTemplate& gene) {
    row.integer("tmplId", gene.tmplId);
    row.text("name", gene.name);
    row.text("description", gene.description);
    row.text("icon", gene.icon);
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
