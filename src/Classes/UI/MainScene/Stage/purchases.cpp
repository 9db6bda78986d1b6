#include "Classes/UI/MainScene/Stage/purchases.h"

#include <optional>
#include <utility>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/MainScene/Payment/patrons.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/names.h"
#include "net/NetHandler.h"

namespace {

// A currency that refills by itself, and how more of it is sold.
struct Refill {
    const char* currency;
    const char* nameKey;
    const char* tooManyKey;
    int mostOwned;
    int multiplierDict;  // by the number of the day's purchase
    int goodsId;
    int amount;
};

// Nothing, and the player is told, when the tables don't know the goods.
std::optional<int> priceOf(long long goodsId) {
    if (const auto* goods = qd::getTemplate<qd::GoodsTemplate>(goodsId)) return goods->moneyValue;
    SystemMessageUI::showText(getErrorString(ErrorRow::noSuchThing));
    return {};
}

void offerRefill(const Refill& refill, Str question) {
    if (std::cmp_greater_equal(account().getFinance(refill.currency), refill.mostOwned)) {
        return SystemMessageUI::showText(getUIString(refill.tooManyKey));
    }
    const int bought = account().getFinanceCostCount(refill.currency);
    const int most = account().getFinanceCostCountLimit(refill.currency);
    if (bought >= most) return tellSoldOut(refill.nameKey, bought);
    const auto basePrice = priceOf(refill.goodsId);
    if (!basePrice) return;
    const int price = *basePrice * static_cast<int>(qd::getCommonDictValue(refill.multiplierDict, bought + 1));
    if (price == 0) return tellSoldOut(refill.nameKey, bought);
    const auto moneyId = static_cast<uint8_t>(qd::getMoneyTmplIdByTypeName(refill.currency));
    askToPay(format(question, {price, refill.amount, bought, most}), price,
             [moneyId] { net().reqCostFinace(moneyId, 1); });
}

int midnightPurchases(const qd::VipTemplate& patron) { return patron.resetEliteStageCount; }

void sayNoMoreBattles(int bought, bool offerVip) {
    if (!offerVip) return SystemMessageUI::showText(getUIString("INFO_TIP_STAGE_COUNT_END"));
    if (bought > 0) return tellUsedUp("STR_VIP_RESET_STAGE_COUNT_LIMIT", {bought}, midnightPurchases);
    const int level = levelWithMore(midnightPurchases);
    offerPatronsPage(format(getUIString("UI_BATTLES_FOR_PATRONS"), {level}), level);
}

}  // namespace

void askToPay(Str question, int64_t price, Fn<> buy) {
    const auto pay = [price, buy = std::move(buy)] {
        std::cmp_less(account().getSuperMoney(), price) ? raise(ev::SuperMoneyNotEnough) : buy();
    };
    PromptUI::showWithCallback(question, getUIString("OK"), getUIString("CANCEL"), pay, {});
}

bool hasEnergyOrOffersIt(int64_t needed) {
    if (std::cmp_greater_equal(account().getEnergy(), needed)) return true;
    offerEnergy(getUIString("STR_ACTIVITY_BUY_ENERGY_TIPS"));
    return false;
}

void offerEnergy(const std::string& question) {
    const auto& rules = *qd::ServerConfigTemplate::getInstance();
    offerRefill({qd::FinanceName::energy, "STR_ENERGY", "STR_ENERGY_TOO_MANY", rules.energyBuyLimit,
                 rules.costEnergyDictId, rules.costEnergyGoodsId, rules.costBaseEnergy},
                question);
}

void offerVigour(const std::string& question) {
    const auto& rules = *qd::ServerConfigTemplate::getInstance();
    offerRefill({qd::FinanceName::vigour, "STR_VIGOUR", "STR_VIGOUR_TOO_MANY", rules.vigourBuyLimit,
                 rules.costVigourDictId, rules.costVigourGoodsId, rules.costBaseVigour},
                question);
}

void offerStageCount(const StageCountOffer& offer) {
    const int bought = account().getCostCountLimitByTmplId(offer.stageId);
    const qd::VipTemplate* vip = account().getVipTemplate();
    if (!vip || bought >= vip->resetEliteStageCount) return sayNoMoreBattles(bought, offer.offerVip);
    const int goodsByCount = qd::ServerConfigTemplate::getInstance()->costStageCountDictId;
    const auto price = priceOf(qd::getCommonDictValue(goodsByCount, bought + 1));
    if (!price) return;
    askToPay(format(getUIString("STR_STAGE_COST_COUNT"), {*price, bought, int(vip->resetEliteStageCount)}), *price,
             [stageId = offer.stageId] { net().reqStageCostCount(stageId); });
}

void sendPatrol(const SweepOffer& patrol, bool withGems) {
    if (patrol.stageGroupId == 0) return net().sweepStage(patrol.stageId, patrol.type, withGems);
    net().sweepElementInstance(patrol.stageGroupId, patrol.index, patrol.count, withGems);
}

void offerPatrol(const SweepOffer& patrol) {
    const auto each = priceOf(qd::ServerConfigTemplate::getInstance()->costPassStagGoodsId);
    if (!each) return;
    const int count = static_cast<int>(patrol.count);
    // Whether the gems are enough is the server's to say.
    const char* question = count == 1 ? "STR_STAGE_SWEEP_ONE_BY_COST" : "STR_STAGE_SWEEP_COUNT_BY_COST";
    PromptUI::showWithCallback(format(getUIString(question), {*each * count, count}),
                               [patrol] { sendPatrol(patrol, true); });
}
