#include "Classes/Template/ScrollTextTemplate.h"

#include "Classes/Template/Row.h"

ScrollTextTemplate scrollTextTmpl;

static void read(qd::Row row, ScrollTextTemplate& style) {
    row.texts("fontName", style.fontName);
    row.ints("fontSize", style.fontSize, "showCount", style.showCount);
    row.ints("addAttrR", style.addAttrR, "addAttrG", style.addAttrG, "addAttrB", style.addAttrB);
    row.ints("addAttrStrokeR", style.addAttrStrokeR, "addAttrStrokeG", style.addAttrStrokeG,
             "addAttrStrokeB", style.addAttrStrokeB);
    row.ints("subAttrR", style.subAttrR, "subAttrG", style.subAttrG, "subAttrB", style.subAttrB);
    row.ints("subAttrStrokeR", style.subAttrStrokeR, "subAttrStrokeG", style.subAttrStrokeG,
             "subAttrStrokeB", style.subAttrStrokeB);
    row.nums("showTime", style.showTime, "fadeTime", style.fadeTime, "moveY", style.moveY,
             "showInterval", style.showInterval);
    row.nums("showXpercent", style.showXpercent, "showYpercent", style.showYpercent);
    row.nums("scale1", style.scale1, "scale1Time", style.scale1Time, "scale2", style.scale2,
             "scale2Time", style.scale2Time);
}

void LoadScrollTextTemplates() {
    qd::DataFile file("template/tpl_scrollText.json", {qd::ErrorLog, "tpl_scrollText.json"});
    const auto records = file.records();
    if (records.Empty() || !file.enter(records[0])) return;
    read(qd::Row(records[0], file), scrollTextTmpl);
    file.rows = 1;
}
