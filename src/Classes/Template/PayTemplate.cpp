#include "Classes/Template/PayTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/ShopTemplate.h"

namespace qd {

void read(Row row, VipTemplate& vip) {
    row.FIELDS(vip.tmplId, vip.sweepCount, vip.buyGoldCount, vip.buyEnergyCount, vip.resetEliteStageCount,
               vip.buyArenaCount, vip.TDInstanceRewardGoldRatio, vip.worshipCount, vip.buyVigourCount);
    row.integer("needRechargeAmount", vip.needRechargeAmount);
    row.integer("resetClimbTowerCount", vip.resetClimbTowerCount);
    row.FIELDS(vip.buyGoldCritRatio, vip.luxuryWorshipOpen, vip.continuousSweep, vip.name);
    row.values("privilegeDescList", "desc", vip.privilegeDescList);
}

void read(Row row, PayGoodsTemplate& goods) {
    row.FIELDS(goods.tmplId, goods.index, goods.base, goods.firstReward, goods.normalReward, goods.monthCardId,
               goods.price, goods.name, goods.icon, goods.iosTmplId, goods.isFirstReward, goods.isRecommend);
    row.refers<MonthCardTemplate>("monthCardId");
}

void read(Row row, FirstPayReward& reward) {
    row.FIELDS(reward.tmplId, reward.count, reward.moneyType, reward.moneyNum, reward.isLight, reward.showName);
    row.refers<ItemTemplate>("tmplId");
    row.refers<MoneyTemplate>("moneyType");
}

void read(Row row, FirstPayTemplate& pay) {
    row.natural("tmplId", pay.tmplId);
    row.natural("minPay", pay.minPay);
    row.natural("rewardTmplId", pay.rewardTmplId);
    row.FIELDS(pay.name, pay.desc, pay.bgIcon);
    row.rows("showRewardList", pay.showRewardList);
    row.refers<ActivityRewardTemplate>("rewardTmplId");
}

void read(Row row, MonthCardTemplate& card) {
    row.FIELDS(card.tmplId, card.price, card.name, card.icon, card.desc);
    row.natural("time", card.time);
    row.FIELDS(card.isAdd, card.isRepeatSale);
}

void read(Row row, InvestConfigTemplate& fund) {
    row.FIELDS(fund.tmplId, fund.income, fund.limitVipLevel, fund.goodsId);
    row.integer("restitution", fund.restitution);
    row.FIELDS(fund.detail);
    row.plain("prizeList", fund.prizeList);
    row.refers<GoodsTemplate>("goodsId");
    row.refers<InvestPrizeTemplate>("prizeList");
}

void read(Row row, InvestPrizeTemplate& prize) {
    row.FIELDS(prize.tmplId, prize.level, prize.name);
    row.each("financeList", [&](Row entry) {
        auto& [type, count] = prize.financeList.emplace_back();
        entry.integer("type", type);
        entry.integer("count", count);
    });
    row.each("itemList", [&](Row entry) {
        auto& [itemId, count] = prize.itemList.emplace_back();
        entry.integer("itemId", itemId);
        entry.integer("count", count);
    });
    row.refersIn<MoneyTemplate>("financeList", "type");
    row.refersIn<ItemTemplate>("itemList", "itemId");
}

void read(Row row, SignInReward& reward) {
    row.FIELDS(reward.itemId, reward.financeCount, reward.signCount, reward.itemCount, reward.financeType,
               reward.vipLevel);
    row.integer("isBigReward", reward.isBigReward);
    row.refers<ItemTemplate>("itemId");
    row.refers<MoneyTemplate>("financeType");
}

void read(Row row, SignInTemplate& signIn) {
    row.natural("tmplId", signIn.tmplId);
    row.natural("startTime", signIn.startTime);
    row.natural("endTime", signIn.endTime);
    row.FIELDS(signIn.name, signIn.description);
    row.mapFirst("rewardList", signIn.rewardList, &SignInReward::signCount);
}

}  // namespace qd

void LoadAllVipTemplate() {
    qd::loadTable<qd::VipTemplate>("template/tpl_vip.json", {qd::DebugLog, "vip template.json"});
}

void LoadAllFirstPayTemplates() {
    qd::loadTable<qd::FirstPayTemplate>("template/tpl_firstPayReward.json", {qd::ErrorLog});
}

void LoadMonthCardTemplates() {
    qd::loadTable<qd::MonthCardTemplate>("template/tpl_month_card.json", {qd::ErrorLog, "tpl_monthCard.json"});
}

void LoadAllSignInTemplates() {
    qd::loadTable<qd::SignInTemplate>("template/tpl_dailySign.json", {qd::ErrorLog, "tpl_dailySign.json"});
}

void LoadAllInvestConfigtemplate() {
    using namespace qd;
    loadTable<InvestConfigTemplate>("template/tpl_invest.json", {ErrorLog, "tpl_invest.json"}) &&
        loadTable<InvestPrizeTemplate>("template/tpl_invest_prize.json", {ErrorLog, "tpl_invest_prize.json"});
}

void LoadAllPayGoodsTemplate() {
    qd::loadTable<qd::PayGoodsTemplate>("template/tpl_pay_goods.json", {qd::DebugLog, "tpl_pay_goods.json"});
}
