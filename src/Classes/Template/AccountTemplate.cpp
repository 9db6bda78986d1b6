#include "Classes/Template/AccountTemplate.h"

#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, AccountLevelInfoTemplate& level) {
    row.ints("level", level.level, "playerLevelLimit", level.playerLevelLimit,
             "partnerLevelLimit", level.partnerLevelLimit, "energyLimit", level.energyLimit,
             "vigourLimit", level.vigourLimit, "rewardEnergy", level.rewardEnergy, "rewardVigour", level.rewardVigour,
             "friendNum", level.friendNum, "warehouseCapacity", level.warehouseCapacity);
    row.longs("needExp", level.needExp);
    row.texts("openFunctionDesc", level.openFunctionDesc);
}

void read(Row row, HeadInfoTemplate& head) {
    row.ints("tmplId", head.tmplId);
    row.texts("resourcePathName", head.resourcePathName);
}

void read(Row row, AccountTemplate& account) {
    row.ints("tmplId", account.tmplId, "warehouseInitCapacity", account.warehouseInitCapacity,
             "expEnergyRate", account.expEnergyRate);
    row.texts("name", account.name);
    row.longs("goldInitNum", account.goldInitNum, "moneyInitNum", account.moneyInitNum,
              "energyRecoveryInterval", account.energyRecoveryInterval,
              "vigourRecoveryInterval", account.vigourRecoveryInterval, "mailGetInterval", account.mailGetInterval,
              "chatMsgInterval", account.chatMsgInterval);
    row.mapFirst("accountLevelInfoTable", account.accountLevelInfoTable, &AccountLevelInfoTemplate::level);
    row.mapFirst("HeadInfoTable", account.HeadInfoTable, &HeadInfoTemplate::tmplId);
}

void read(Row row, AccountIconTemplate& icon) {
    row.ints("tmplId", icon.tmplId);
    row.texts("name", icon.name, "icon", icon.icon, "unlockDesc", icon.unlockDesc);
    row.flags("default", icon.isDefault);
    row.params("paramsObj", icon.paramsObj);
}

void read(Row row, MoneyTemplate& money) {
    row.ints("tmplId", money.tmplId);
    row.texts("name", money.name, "smallIcon", money.smallIcon, "bigIcon", money.bigIcon, "typeName", money.typeName,
              "desc", money.desc);
}

const MoneyTemplate* getMoneyTmplByTypeName(const std::string& typeName) {
    for (const auto& [id, money] : *TemplateManager<MoneyTemplate>::getInstance())
        if (money->typeName == typeName) return money.get();
    return nullptr;
}

unsigned getMoneyTmplIdByTypeName(const std::string& typeName) {
    const auto* money = getMoneyTmplByTypeName(typeName);
    return money ? money->tmplId : 0;
}

}  // namespace qd

void LoadAllAccountTemplates() { qd::loadTable<qd::AccountTemplate>("template/tpl_account.json"); }
void LoadAllAccountIconTemplates() { qd::loadTable<qd::AccountIconTemplate>("template/tpl_face.json"); }

void LoadMoneyTemplate() {
    qd::loadTable<qd::MoneyTemplate>("template/tpl_money.json", {qd::ErrorLog, "tpl_money.json"});
}
