// How the main scene shows what the player has gained: floating texts, the reward pop-up, and the cards that follow it.
#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Item/GetRewardUI.h"
#include "Classes/UI/MainScene/MainScene.h"
#include "Classes/UI/MainScene/Partner/NewPartnerUI.h"
#include "Classes/UI/MainScene/Weapon/WeaponCardUI.h"
#include "Classes/UI/Widget/ScrollTextUI.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/names.h"
#include "proto/item_messages.h"
#include "world/GameWorld.h"

namespace {

void showAttributeChanges(const qd::AttributeChanges& changes) {
    for (const auto& [attribute, change] : changes) ScrollTextUI::showText(attribute, change);
}

void showItemUse(const qd::MessageUseItem& reply) {
    const auto* item = qd::getTemplate<qd::ItemTemplate>(reply.itemTmplId);
    if (!item) return;
    for (int use = 0; use < reply.count; ++use) ScrollTextUI::showAddString(item->scrollText);
}

GetRewardData listOf(const qd::RewardData& reward) {
    GetRewardData list{.title = getUIString("STR_REWORD_TITLE")};
    const auto addMoney = [&list](uint32_t tmplId, uint64_t amount) {
        if (amount != 0) list.moneyRewards.emplace_back(tmplId, amount);
    };
    for (const qd::BuyRewardItemInfo& entry : reward.rewardItems) {
        if (entry.item.stack != 0) list.itemRewards.emplace_back(entry.item.itemId, entry.item.stack);
    }
    addMoney(qd::getMoneyTmplIdByTypeName(qd::FinanceName::superMoney), reward.superMoney);
    addMoney(qd::getMoneyTmplIdByTypeName(qd::FinanceName::teamexp), reward.exp);
    for (const auto& [tmplId, amount] : reward.finances) addMoney(tmplId, amount);
    return list;
}

void showReward(const qd::RewardData& reward) {
    const GetRewardData list = listOf(reward);
    if (!list.itemRewards.empty() || !list.moneyRewards.empty()) {
        auto* popup = newWidget<GetRewardUI>();
        popup->setData(list);
        popup->easeShow();
    }
    MainScene::dealOtherRewardData(&reward);
}

// Pieces that came in place of somebody owned already are told on the card.
void showFighterCard(const qd::BuyRewardItemInfo& entry) {
    const qd::Id id = entry.partner ? entry.partner->id : qd::GameObject::getObjectId(entry.avatar->gId);
    const auto fill = [id, pieces = entry.item.stack](NewPartnerUI& card) {
        card.setData(id, pieces);
        card.show();
    };
    openScreen<NewPartnerUI>(fill, false);
}

void showWeaponCards(const std::vector<qd::WeaponCardResult>& results) {
    const auto fill = [results](WeaponCardUI& card) {
        card.refreshCardInfo(results);
        card.show();
    };
    openScreen<WeaponCardUI>(fill, false);
}

}  // namespace

void MainScene::listenToRewards() {
    on(qd::ev::AttrChange, showAttributeChanges);
    on(qd::ev::updateItemUsePageUI, showItemUse);
    on(qd::ev::GetRewardUnityMessage, showReward);
}

void MainScene::dealOtherRewardData(const qd::RewardData* reward) {
    if (!reward) return;
    for (const qd::BuyRewardItemInfo& entry : reward->rewardItems) {
        if (entry.partner || entry.avatar) showFighterCard(entry);
    }
    if (!reward->weaponCards.empty()) showWeaponCards(reward->weaponCards);
}
