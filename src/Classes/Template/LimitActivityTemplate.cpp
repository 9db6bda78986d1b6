#include "Classes/Template/LimitActivityTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, OpenServerScheduleTemplate& schedule) {
    row.natural("tmplId", schedule.tmplId);
    row.natural("index", schedule.index);
    row.natural("startDay", schedule.startDay);
    row.natural("duration", schedule.duration);
    row.natural("showDay", schedule.showDay);
    row.natural("actId", schedule.actId);
    row.text("name", schedule.name);
    row.refers<LimitActivityTemplate>("actId");
}

void read(Row row, LimitActivityScheduleTemplate& schedule) {
    row.natural("tmplId", schedule.tmplId);
    row.natural("index", schedule.index);
    row.natural("preLoad", schedule.preLoad);
    row.natural("showDay", schedule.showDay);
    row.natural("actId", schedule.actId);
    row.text("name", schedule.name);
    row.text("startTime", schedule.startTime);
    row.text("endTime", schedule.endTime);
    row.flag("canOpen", schedule.canOpen);
    row.refers<LimitActivityTemplate>("actId");
}

void read(Row row, LimitActivityItem& item) {
    row.integer("itemId", item.itemId);
    row.integer("amount", item.amount);
    row.refers<ItemTemplate>("itemId");
}

void read(Row row, LimitActivityCurrency& currency) {
    row.integer("type", currency.type);
    row.integer("amount", currency.amount);
    row.refers<MoneyTemplate>("type");
}

void read(Row row, LimitActivityContent& content) {
    row.integer("contentId", content.contentId);
    row.integer("intParam1", content.intParam1);
    row.integer("intParam2", content.intParam2);
    row.integer("intParam3", content.intParam3);
    row.integer("maxTimes", content.maxTimes);
    row.text("contentDes", content.contentDes);
    row.text("strParam1", content.strParam1);
    row.text("strParam2", content.strParam2);
    row.text("strParam3", content.strParam3);
    row.rows("itemList", content.itemList);
    row.rows("currencyList", content.currencyList);
}

void read(Row row, LimitActivityTemplate& activity) {
    row.natural("tmplId", activity.tmplId);
    row.natural("scoreRankId", activity.scoreRankId);
    row.natural("mailId", activity.mailId);
    row.text("name", activity.name);
    row.text("icon", activity.icon);
    row.text("bgp", activity.bgp);
    row.text("logicType", activity.logicType);
    row.text("showType", activity.showType);
    row.text("description", activity.description);
    row.text("resultDes", activity.resultDes);
    row.text("allServersScore", activity.allServersScore);
    row.text("actEventName", activity.actEventName);
    row.text("actEventShowName", activity.actEventShowName);
    row.flag("isRank", activity.isRank);
    row.flag("allServer", activity.allServer);
    row.flag("isHidden", activity.isHidden);
    row.plain("sfrom", activity.sfrom);
    row.rows("contentList", activity.contentList);
    row.refers<ScoreRankTemplate>("scoreRankId");
}

}  // namespace qd

void LoadAllLimitActivityTemplates() {
    using namespace qd;
    loadTable<OpenServerScheduleTemplate>("template/tpl_activity_new_schedule.json", {ErrorLog}) &&
        loadTable<LimitActivityScheduleTemplate>("template/tpl_activity_schedule.json", {ErrorLog}) &&
        loadTable<LimitActivityTemplate>("template/tpl_activity.json", {ErrorLog});
}
