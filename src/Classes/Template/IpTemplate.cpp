#include "Classes/Template/IpTemplate.h"

#include "Classes/Template/Row.h"

IpTemplate ipTemplate;

void LoadAllIpTemplates() {
    qd::DataFile file("template/tpl_ip.json", {nullptr});
    const auto records = file.records();
    if (records.Size() != 1 || !file.enter(records[0]))
        return base::checkFailed("Classes/Template/IpTemplate", __func__, __LINE__,
                                 "the file holds one set of endpoints");
    qd::Row row(records[0], file);
    row.text("serverUrl", ipTemplate.serverUrl);
    row.text("loginUrl", ipTemplate.loginUrl);
    row.text("gameUrl", ipTemplate.gameUrl);
    row.text("noticeUrl", ipTemplate.noticeUrl);
    row.text("reportUrl", ipTemplate.reportUrl);
    row.text("cdkeyUrl", ipTemplate.cdkeyUrl);
    row.text("storeUrl", ipTemplate.storeUrl);
    file.rows = 1;
}
