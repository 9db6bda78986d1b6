#include "Classes/Template/AccountTemplate.h"

#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, AccountLevelInfoTemplate& level) {
    row.FIELDS(level.level, level.playerLevelLimit, level.partnerLevelLimit, level.energyLimit, level.vigourLimit,
               level.rewardEnergy, level.rewardVigour, level.friendNum, level.warehouseCapacity, level.needExp,
               level.openFunctionDesc);
}

void read(Row row, HeadInfoTemplate& head) { row.FIELDS(head.tmplId, head.resourcePathName); }

void read(Row row, AccountTemplate& account) {
    row.FIELDS(account.tmplId, account.warehouseInitCapacity, account.expEnergyRate, account.name, account.goldInitNum,
               account.moneyInitNum, account.energyRecoveryInterval, account.vigourRecoveryInterval,
               account.mailGetInterval, account.chatMsgInterval);
    row.mapFirst("accountLevelInfoTable", account.accountLevelInfoTable, &AccountLevelInfoTemplate::level);
    row.mapFirst("HeadInfoTable", account.HeadInfoTable, &HeadInfoTemplate::tmplId);
}

void read(Row row, AccountIconTemplate& icon) {
    row.FIELDS(icon.tmplId, icon.name, icon.icon, icon.unlockDesc);
    row.flag("default", icon.isDefault);
    row.params("paramsObj", icon.paramsObj);
}

void read(Row row, MoneyTemplate& money) {
    row.FIELDS(money.tmplId, money.name, money.smallIcon, money.bigIcon, money.typeName, money.desc);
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
