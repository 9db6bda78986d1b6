#include "Classes/Template/LimitActivityTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, OpenServerScheduleTemplate& schedule) {
    row.uints("tmplId", schedule.tmplId, "index", schedule.index, "startDay", schedule.startDay,
              "duration", schedule.duration, "showDay", schedule.showDay, "actId", schedule.actId);
    row.texts("name", schedule.name);
    row.refers<LimitActivityTemplate>("actId");
}

void read(Row row, LimitActivityScheduleTemplate& schedule) {
    row.uints("tmplId", schedule.tmplId, "index", schedule.index, "preLoad", schedule.preLoad,
              "showDay", schedule.showDay, "actId", schedule.actId);
    row.texts("name", schedule.name, "startTime", schedule.startTime, "endTime", schedule.endTime);
    row.flags("canOpen", schedule.canOpen);
    row.refers<LimitActivityTemplate>("actId");
}

void read(Row row, LimitActivityItem& item) {
    row.ints("itemId", item.itemId, "amount", item.amount);
    row.refers<ItemTemplate>("itemId");
}

void read(Row row, LimitActivityCurrency& currency) {
    row.ints("type", currency.type, "amount", currency.amount);
    row.refers<MoneyTemplate>("type");
}

void read(Row row, LimitActivityContent& content) {
    row.ints("contentId", content.contentId, "intParam1", content.intParam1, "intParam2", content.intParam2,
             "intParam3", content.intParam3, "maxTimes", content.maxTimes);
    row.texts("contentDes", content.contentDes, "strParam1", content.strParam1, "strParam2", content.strParam2,
              "strParam3", content.strParam3);
    row.rows("itemList", content.itemList);
    row.rows("currencyList", content.currencyList);
}

void read(Row row, LimitActivityTemplate& activity) {
    row.uints("tmplId", activity.tmplId, "scoreRankId", activity.scoreRankId, "mailId", activity.mailId);
    row.texts("name", activity.name, "icon", activity.icon, "bgp", activity.bgp, "logicType", activity.logicType,
              "showType", activity.showType, "description", activity.description, "resultDes", activity.resultDes,
              "allServersScore", activity.allServersScore, "actEventName", activity.actEventName,
              "actEventShowName", activity.actEventShowName);
    row.flags("isRank", activity.isRank, "allServer", activity.allServer, "isHidden", activity.isHidden);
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
