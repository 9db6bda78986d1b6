#include "account/draws/AccountDraws.h"

#include <algorithm>

#include "Classes/Template/ShopTemplate.h"
#include "account/GameAccount.h"
#include "account/reply_times.h"
#include "core/clock.h"
#include "proto/MessageGameInit.h"
#include "proto/replies.h"

namespace qd {

void AccountDraws::load(const MessageGameInit& snapshot) {
    for (const VendorInfoData& vendor : snapshot.vendInfo) vendors[vendor.tmplId] = vendor;
}

static bool isCounted(const VendorTemplate& row) { return row.dayFreeResetCount != -1; }

static int64_t secondsSinceFreeDraw(const VendorInfoData& vendor) {
    return serverSeconds() - calendarSeconds(int64_t(vendor.lastTime));
}

void AccountDraws::beginDay() {
    for (auto& [tmplId, vendor] : vendors)
        if (const auto* row = getTemplate<VendorTemplate>(tmplId); row && isCounted(*row)) vendor.dayAccount = 0;
}

VendorInfoData AccountDraws::stateOf(uint32_t tmplId) const {
    const auto found = vendors.find(tmplId);
    if (found == vendors.end()) return {.tmplId = tmplId, .firstVendPending = true, .firstTenVendPending = true};
    VendorInfoData state = found->second;
    const auto* row = getTemplate<VendorTemplate>(tmplId);
    if (row && !isCounted(*row) && secondsSinceFreeDraw(state) > row->dayFreeResetInterval) state.dayAccount = 0;
    return state;
}

int64_t AccountDraws::getVendorCostDate(uint32_t tmplId) const {
    return calendarSeconds(int64_t(stateOf(tmplId).lastTime));
}

bool AccountDraws::isFreeVendor() const {
    return std::ranges::any_of(vendors, [this](const auto& entry) {
        const VendorInfoData vendor = stateOf(entry.first);
        if (vendor.canFree) return true;
        const auto* row = getTemplate<VendorTemplate>(vendor.tmplId);
        if (!row || row->dayFreeResetInterval == -1) return false;
        const int freeDraws = isCounted(*row) ? row->dayFreeResetCount : 1;
        return secondsSinceFreeDraw(vendor) > row->dayFreeResetInterval && vendor.dayAccount < freeDraws;
    });
}

void AccountDraws::handle_getVendorInfo(MessageVendorInfo& reply) {
    for (const VendorInfoData& vendor : reply.vendInfo) vendors[vendor.tmplId] = vendor;
    emit(account, ev::VendorInfoSuccess);
}

void AccountDraws::handle_getVendorBuy(MessageVendorBuy& reply) {
    account.dealRewardItem(reply.reward);
    if (const Balance& left = reply.financeCount; left.isTold)
        account.setFinance(uint8_t(reply.financeType), uint64_t(std::max<int64_t>(0, left.amount)));
    emit(account, ev::VendorBuySuccess, reply);
}

void AccountDraws::handle_vendorFree(VendorFreeMessage&) { emit(account, ev::VendorFree); }

void AccountDraws::addReplies(Replies& replies) {
    replies.on(&AccountDraws::handle_getVendorInfo);
    replies.on(&AccountDraws::handle_getVendorBuy);
    replies.on(&AccountDraws::handle_vendorFree);
}

}  // namespace qd
