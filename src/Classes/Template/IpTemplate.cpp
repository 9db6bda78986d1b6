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
    row.FIELDS(ipTemplate.serverUrl, ipTemplate.loginUrl, ipTemplate.gameUrl, ipTemplate.noticeUrl,
               ipTemplate.reportUrl, ipTemplate.cdkeyUrl, ipTemplate.storeUrl);
    file.rows = 1;
}
