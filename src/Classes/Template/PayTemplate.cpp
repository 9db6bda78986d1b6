#include "Classes/Template/PayTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/ShopTemplate.h"

namespace qd {

void read(Row row, VipTemplate& vip) {
    row.integer("tmplId", vip.tmplId);
    row.integer("sweepCount", vip.sweepCount);
    row.integer("buyGoldCount", vip.buyGoldCount);
    row.integer("buyEnergyCount", vip.buyEnergyCount);
    row.integer("resetEliteStageCount", vip.resetEliteStageCount);
    row.integer("buyArenaCount", vip.buyArenaCount);
    row.integer("TDInstanceRewardGoldRatio", vip.TDInstanceRewardGoldRatio);
    row.integer("worshipCount", vip.worshipCount);
    row.integer("buyVigourCount", vip.buyVigourCount);
    row.integer("needRechargeAmount", vip.needRechargeAmount);
    row.integer("resetClimbTowerCount", vip.resetClimbTowerCount);
    row.fraction("buyGoldCritRatio", vip.buyGoldCritRatio);
    row.flag("luxuryWorshipOpen", vip.luxuryWorshipOpen);
    row.flag("continuousSweep", vip.continuousSweep);
    row.text("name", vip.name);
    row.values("privilegeDescList", "desc", vip.privilegeDescList);
}

void read(Row row, PayGoodsTemplate& goods) {
    row.integer("tmplId", goods.tmplId);
    row.integer("index", goods.index);
    row.integer("base", goods.base);
    row.integer("firstReward", goods.firstReward);
    row.integer("normalReward", goods.normalReward);
    row.integer("monthCardId", goods.monthCardId);
    row.integer("price", goods.price);
    row.text("name", goods.name);
    row.text("icon", goods.icon);
    row.text("iosTmplId", goods.iosTmplId);
    row.flag("isFirstReward", goods.isFirstReward);
    row.flag("isRecommend", goods.isRecommend);
    row.refers<MonthCardTemplate>("monthCardId");
}

void read(Row row, FirstPayReward& reward) {
    row.integer("tmplId", reward.tmplId);
    row.integer("count", reward.count);
    row.integer("moneyType", reward.moneyType);
    row.integer("moneyNum", reward.moneyNum);
    row.flag("isLight", reward.isLight);
    row.text("showName", reward.showName);
    row.refers<ItemTemplate>("tmplId");
    row.refers<MoneyTemplate>("moneyType");
}

void read(Row row, FirstPayTemplate& pay) {
    row.natural("tmplId", pay.tmplId);
    row.natural("minPay", pay.minPay);
    row.natural("rewardTmplId", pay.rewardTmplId);
    row.text("name", pay.name);
    row.text("desc", pay.desc);
    row.text("bgIcon", pay.bgIcon);
    row.rows("showRewardList", pay.showRewardList);
    row.refers<ActivityRewardTemplate>("rewardTmplId");
}

void read(Row row, MonthCardTemplate& card) {
    row.integer("tmplId", card.tmplId);
    row.integer("price", card.price);
    row.text("name", card.name);
    row.text("icon", card.icon);
    row.text("desc", card.desc);
    row.natural("time", card.time);
    row.flag("isAdd", card.isAdd);
    row.flag("isRepeatSale", card.isRepeatSale);
}

void read(Row row, InvestConfigTemplate& fund) {
    row.integer("tmplId", fund.tmplId);
    row.integer("income", fund.income);
    row.integer("limitVipLevel", fund.limitVipLevel);
    row.integer("goodsId", fund.goodsId);
    row.integer("restitution", fund.restitution);
    row.text("detail", fund.detail);
    row.plain("prizeList", fund.prizeList);
    row.refers<GoodsTemplate>("goodsId");
    row.refers<InvestPrizeTemplate>("prizeList");
}

void read(Row row, InvestPrizeTemplate& prize) {
    row.integer("tmplId", prize.tmplId);
    row.integer("level", prize.level);
    row.text("name", prize.name);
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
    row.integer("itemId", reward.itemId);
    row.integer("financeCount", reward.financeCount);
    row.integer("signCount", reward.signCount);
    row.integer("itemCount", reward.itemCount);
    row.integer("financeType", reward.financeType);
    row.integer("vipLevel", reward.vipLevel);
    row.integer("isBigReward", reward.isBigReward);
    row.refers<ItemTemplate>("itemId");
    row.refers<MoneyTemplate>("financeType");
}

void read(Row row, SignInTemplate& signIn) {
    row.natural("tmplId", signIn.tmplId);
    row.natural("startTime", signIn.startTime);
    row.natural("endTime", signIn.endTime);
    row.text("name", signIn.name);
    row.text("description", signIn.description);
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
