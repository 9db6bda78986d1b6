#include "Classes/Template/PayTemplate.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/Row.h"
#include "Classes/Template/ShopTemplate.h"

namespace qd {

void read(Row row, VipTemplate& vip) {
    row.ints("tmplId", vip.tmplId, "sweepCount", vip.sweepCount, "buyGoldCount", vip.buyGoldCount,
             "buyEnergyCount", vip.buyEnergyCount, "resetEliteStageCount", vip.resetEliteStageCount,
             "buyArenaCount", vip.buyArenaCount, "TDInstanceRewardGoldRatio", vip.TDInstanceRewardGoldRatio,
             "worshipCount", vip.worshipCount, "buyVigourCount", vip.buyVigourCount,
             "needRechargeAmount", vip.needRechargeAmount, "resetClimbTowerCount", vip.resetClimbTowerCount);
    row.reals("buyGoldCritRatio", vip.buyGoldCritRatio);
    row.flags("luxuryWorshipOpen", vip.luxuryWorshipOpen, "continuousSweep", vip.continuousSweep);
    row.texts("name", vip.name);
    row.values("privilegeDescList", "desc", vip.privilegeDescList);
}

void read(Row row, PayGoodsTemplate& goods) {
    row.ints("tmplId", goods.tmplId, "index", goods.index, "base", goods.base, "firstReward", goods.firstReward,
             "normalReward", goods.normalReward, "monthCardId", goods.monthCardId, "price", goods.price);
    row.texts("name", goods.name, "icon", goods.icon, "iosTmplId", goods.iosTmplId);
    row.flags("isFirstReward", goods.isFirstReward, "isRecommend", goods.isRecommend);
    row.refers<MonthCardTemplate>("monthCardId");
}

void read(Row row, FirstPayReward& reward) {
    row.ints("tmplId", reward.tmplId, "count", reward.count, "moneyType", reward.moneyType,
             "moneyNum", reward.moneyNum);
    row.flags("isLight", reward.isLight);
    row.texts("showName", reward.showName);
    row.refers<ItemTemplate>("tmplId");
    row.refers<MoneyTemplate>("moneyType");
}

void read(Row row, FirstPayTemplate& pay) {
    row.uints("tmplId", pay.tmplId, "minPay", pay.minPay, "rewardTmplId", pay.rewardTmplId);
    row.texts("name", pay.name, "desc", pay.desc, "bgIcon", pay.bgIcon);
    row.rows("showRewardList", pay.showRewardList);
    row.refers<ActivityRewardTemplate>("rewardTmplId");
}

void read(Row row, MonthCardTemplate& card) {
    row.ints("tmplId", card.tmplId, "price", card.price);
    row.texts("name", card.name, "icon", card.icon, "desc", card.desc);
    row.uints("time", card.time);
    row.flags("isAdd", card.isAdd, "isRepeatSale", card.isRepeatSale);
}

void read(Row row, InvestConfigTemplate& fund) {
    row.ints("tmplId", fund.tmplId, "income", fund.income, "limitVipLevel", fund.limitVipLevel, "goodsId", fund.goodsId,
             "restitution", fund.restitution);
    row.texts("detail", fund.detail);
    row.plain("prizeList", fund.prizeList);
    row.refers<GoodsTemplate>("goodsId");
    row.refers<InvestPrizeTemplate>("prizeList");
}

void read(Row row, InvestPrizeTemplate& prize) {
    row.ints("tmplId", prize.tmplId, "level", prize.level);
    row.texts("name", prize.name);
    row.each("financeList", [&](Row entry) {
        auto& [type, count] = prize.financeList.emplace_back();
        entry.ints("type", type, "count", count);
    });
    row.each("itemList", [&](Row entry) {
        auto& [itemId, count] = prize.itemList.emplace_back();
        entry.ints("itemId", itemId, "count", count);
    });
    row.refersIn<MoneyTemplate>("financeList", "type");
    row.refersIn<ItemTemplate>("itemList", "itemId");
}

void read(Row row, SignInReward& reward) {
    row.ints("itemId", reward.itemId, "financeCount", reward.financeCount, "signCount", reward.signCount,
             "itemCount", reward.itemCount, "financeType", reward.financeType, "vipLevel", reward.vipLevel,
             "isBigReward", reward.isBigReward);
    row.refers<ItemTemplate>("itemId");
    row.refers<MoneyTemplate>("financeType");
}

void read(Row row, SignInTemplate& signIn) {
    row.uints("tmplId", signIn.tmplId, "startTime", signIn.startTime, "endTime", signIn.endTime);
    row.texts("name", signIn.name, "description", signIn.description);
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
