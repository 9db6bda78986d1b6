#include "Classes/Template/ScrollTextTemplate.h"

#include "Classes/Template/Row.h"

ScrollTextTemplate scrollTextTmpl;

static void read(qd::Row row, ScrollTextTemplate& style) {
    row.FIELDS(style.fontName, style.fontSize, style.showCount, style.addAttrR, style.addAttrG, style.addAttrB,
               style.addAttrStrokeR, style.addAttrStrokeG, style.addAttrStrokeB, style.subAttrR, style.subAttrG,
               style.subAttrB, style.subAttrStrokeR, style.subAttrStrokeG, style.subAttrStrokeB, style.showTime,
               style.fadeTime, style.moveY, style.showInterval, style.showXpercent, style.showYpercent, style.scale1,
               style.scale1Time, style.scale2, style.scale2Time);
}

void LoadScrollTextTemplates() {
    qd::DataFile file("template/tpl_scrollText.json", {qd::ErrorLog, "tpl_scrollText.json"});
    const auto records = file.records();
    if (records.Empty() || !file.enter(records[0])) return;
    read(qd::Row(records[0], file), scrollTextTmpl);
    file.rows = 1;
}
