#include "Classes/Template/AccountTemplate.h"

#include "Classes/Template/Row.h"

namespace qd {

void read(Row row, AccountLevelInfoTemplate& level) {
    row.integer("level", level.level);
    row.integer("playerLevelLimit", level.playerLevelLimit);
    row.integer("partnerLevelLimit", level.partnerLevelLimit);
    row.integer("energyLimit", level.energyLimit);
    row.integer("vigourLimit", level.vigourLimit);
    row.integer("rewardEnergy", level.rewardEnergy);
    row.integer("rewardVigour", level.rewardVigour);
    row.integer("friendNum", level.friendNum);
    row.integer("warehouseCapacity", level.warehouseCapacity);
    row.longInteger("needExp", level.needExp);
    row.text("openFunctionDesc", level.openFunctionDesc);
}

void read(Row row, HeadInfoTemplate& head) {
    row.integer("tmplId", head.tmplId);
    row.text("resourcePathName", head.resourcePathName);
}

void read(Row row, AccountTemplate& account) {
    row.integer("tmplId", account.tmplId);
    row.integer("warehouseInitCapacity", account.warehouseInitCapacity);
    row.integer("expEnergyRate", account.expEnergyRate);
    row.text("name", account.name);
    row.longInteger("goldInitNum", account.goldInitNum);
    row.longInteger("moneyInitNum", account.moneyInitNum);
    row.longInteger("energyRecoveryInterval", account.energyRecoveryInterval);
    row.longInteger("vigourRecoveryInterval", account.vigourRecoveryInterval);
    row.longInteger("mailGetInterval", account.mailGetInterval);
    row.longInteger("chatMsgInterval", account.chatMsgInterval);
    row.mapFirst("accountLevelInfoTable", account.accountLevelInfoTable, &AccountLevelInfoTemplate::level);
    row.mapFirst("HeadInfoTable", account.HeadInfoTable, &HeadInfoTemplate::tmplId);
}

void read(Row row, AccountIconTemplate& icon) {
    row.integer("tmplId", icon.tmplId);
    row.text("name", icon.name);
    row.text("icon", icon.icon);
    row.text("unlockDesc", icon.unlockDesc);
    row.flag("default", icon.isDefault);
    row.params("paramsObj", icon.paramsObj);
}

void read(Row row, MoneyTemplate& money) {
    row.integer("tmplId", money.tmplId);
    row.text("name", money.name);
    row.text("smallIcon", money.smallIcon);
    row.text("bigIcon", money.bigIcon);
    row.text("typeName", money.typeName);
    row.text("desc", money.desc);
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
