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
    row.FIELDS(schedule.name);
    row.refers<LimitActivityTemplate>("actId");
}

void read(Row row, LimitActivityScheduleTemplate& schedule) {
    row.natural("tmplId", schedule.tmplId);
    row.natural("index", schedule.index);
    row.natural("preLoad", schedule.preLoad);
    row.natural("showDay", schedule.showDay);
    row.natural("actId", schedule.actId);
    row.FIELDS(schedule.name, schedule.startTime, schedule.endTime, schedule.canOpen);
    row.refers<LimitActivityTemplate>("actId");
}

void read(Row row, LimitActivityItem& item) {
    row.FIELDS(item.itemId, item.amount);
    row.refers<ItemTemplate>("itemId");
}

void read(Row row, LimitActivityCurrency& currency) {
    row.FIELDS(currency.type, currency.amount);
    row.refers<MoneyTemplate>("type");
}

void read(Row row, LimitActivityContent& content) {
    row.FIELDS(content.contentId, content.intParam1, content.intParam2, content.intParam3, content.maxTimes,
               content.contentDes, content.strParam1, content.strParam2, content.strParam3);
    row.rows("itemList", content.itemList);
    row.rows("currencyList", content.currencyList);
}

void read(Row row, LimitActivityTemplate& activity) {
    row.natural("tmplId", activity.tmplId);
    row.natural("scoreRankId", activity.scoreRankId);
    row.natural("mailId", activity.mailId);
    row.FIELDS(activity.name, activity.icon, activity.bgp, activity.logicType, activity.showType, activity.description,
               activity.resultDes, activity.allServersScore, activity.actEventName, activity.actEventShowName,
               activity.isRank, activity.allServer, activity.isHidden);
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
