#include "Classes/Template/ScrollTextTemplate.h"

#include "Classes/Template/Row.h"

ScrollTextTemplate scrollTextTmpl;

static void read(qd::Row row, ScrollTextTemplate& style) {
    row.text("fontName", style.fontName);
    row.integer("fontSize", style.fontSize);
    row.integer("showCount", style.showCount);
    row.integer("addAttrR", style.addAttrR);
    row.integer("addAttrG", style.addAttrG);
    row.integer("addAttrB", style.addAttrB);
    row.integer("addAttrStrokeR", style.addAttrStrokeR);
    row.integer("addAttrStrokeG", style.addAttrStrokeG);
    row.integer("addAttrStrokeB", style.addAttrStrokeB);
    row.integer("subAttrR", style.subAttrR);
    row.integer("subAttrG", style.subAttrG);
    row.integer("subAttrB", style.subAttrB);
    row.integer("subAttrStrokeR", style.subAttrStrokeR);
    row.integer("subAttrStrokeG", style.subAttrStrokeG);
    row.integer("subAttrStrokeB", style.subAttrStrokeB);
    row.number("showTime", style.showTime);
    row.number("fadeTime", style.fadeTime);
    row.number("moveY", style.moveY);
    row.number("showInterval", style.showInterval);
    row.number("showXpercent", style.showXpercent);
    row.number("showYpercent", style.showYpercent);
    row.number("scale1", style.scale1);
    row.number("scale1Time", style.scale1Time);
    row.number("scale2", style.scale2);
    row.number("scale2Time", style.scale2Time);
}

void LoadScrollTextTemplates() {
    qd::DataFile file("template/tpl_scrollText.json", {qd::ErrorLog, "tpl_scrollText.json"});
    const auto records = file.records();
    if (records.Empty() || !file.enter(records[0])) return;
    read(qd::Row(records[0], file), scrollTextTmpl);
    file.rows = 1;
}
