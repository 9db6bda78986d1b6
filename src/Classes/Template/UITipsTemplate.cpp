#include "Classes/Template/UITipsTemplate.h"

#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, UIWorld& tip) { row.FIELDS(tip.id, tip.word); }

void read(Row row, UITipsTemplate& group) {
    row.integer("tmplId", group.tmplId);
    row.rows("tipsList", group.tipsList);
}

}  // namespace qd

void LoadAllUITipsTemplates() {
    qd::loadTable<qd::UITipsTemplate>("template/tpl_uiTips.json", {qd::ErrorLog, "tpl_uiTips.json"});
}
