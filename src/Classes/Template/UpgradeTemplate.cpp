#include "Classes/Template/UpgradeTemplate.h"

#include "Classes/Template/Row.h"

upgradeTemplate resTemplate;

upgradeTemplate LoadAllUpgradeTemplates() {
    qd::DataFile file("template/tpl_upgrade.json", {nullptr});
    const auto records = file.records();
    if (records.Size() != 1 || !file.enter(records[0])) {
        base::checkFailed("Classes/Template/UpgradeTemplate", __func__, __LINE__, "the file holds one version");
        return resTemplate;
    }
    qd::Row row(records[0], file);
    row.FIELDS(resTemplate.version, resTemplate.resVersion, resTemplate.url, resTemplate.key);
    file.rows = 1;
    return resTemplate;
}
