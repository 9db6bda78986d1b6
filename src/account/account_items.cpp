// Composing, selling and using items, and taking rewards.
#include "Classes/Template/ItemTemplate.h"
#include "account/GameAccount.h"
#include "account/GameEquip.h"
#include "account/bag_events.h"
#include "account/events.h"
#include "account/upgrade.h"
#include "proto/counter_messages.h"
#include "proto/item_messages.h"
#include "proto/partner_messages.h"
#include "proto/replies.h"
#include "proto/weapon_messages.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/partner/GamePartner.h"

namespace qd {
namespace {

constexpr int obtainedByComposing = 3;

const RecipeTemplate* recipeOf(uint32_t itemTmplId) {
    const auto* item = getTemplate<ItemTemplate>(itemTmplId);
    return item && item->sourceType == obtainedByComposing ? getTemplate<RecipeTemplate>(item->recipeTmplId) : nullptr;
}

// Whether the player could make some items, ingredients of ingredients included. What one needs another can't use.
class Workbench {
 public:
    explicit Workbench(const GameAccount& account) : account(account) {}

    bool hasOrMakes(uint32_t tmplId, int count) {
        const int held = account.getItemStack(tmplId);
        return held >= count || makes(tmplId, count - held);
    }
    bool makes(uint32_t tmplId, int count) {
        if (!getTemplate<ItemTemplate>(tmplId)) return true;
        const auto* recipe = recipeOf(tmplId);
        if (!recipe || std::ranges::find(inWork, tmplId) != inWork.end()) return false;  // it can't be made of itself
        inWork.push_back(tmplId);
        const bool isPossible = takesIngredients(*recipe, count) && takesMoney(*recipe, count);
        inWork.pop_back();
        return isPossible;
    }

 private:
    bool takesIngredients(const RecipeTemplate& recipe, int count) {
        for (const auto& [item, amount] : recipe.recipeItemList) {
            const int need = amount * count + neededItems[item];
            if (!hasOrMakes(item, need)) return false;
            neededItems[item] = need;
        }
        return true;
    }
    bool takesMoney(const RecipeTemplate& recipe, int count) {
        for (const auto& [currency, amount] : recipe.currencyList)
            if (account.getFinance(currency) < (neededMoney[currency] += amount * count)) return false;
        return true;
    }

    const GameAccount& account;
    std::unordered_map<uint32_t, int> neededItems;
    std::unordered_map<uint8_t, uint64_t> neededMoney;
    std::vector<uint32_t> inWork;
};

}  // namespace

// Composing.

int GameAccount::isCanCompose(uint32_t recipeId) const {
    const auto* recipe = qd::getTemplate<RecipeTemplate>(recipeId);
    if (!recipe || recipe->recipeItemList.empty()) return UPGRADE_NO_RECORD;
    for (const auto& [item, amount] : recipe->recipeItemList)
        if (getItemStack(item) < amount) return UPGRADE_ITEMS_SHORT;
    for (const auto& [currency, amount] : recipe->currencyList)
        if (getFinance(currency) < amount) return UPGRADE_GOLD_SHORT;
    return UPGRADE_POSSIBLE;
}

bool GameAccount::isCompostable(Id itemId) const {
    const GameItem* item = getGameItem(itemId);
    return item && item->isCompostable();
}

bool GameAccount::getItemComposeStack(uint32_t tmplId, int count) const {
    return Workbench(*this).makes(tmplId, count);
}

bool GameAccount::getItemStackWithCompound(uint32_t tmplId, int count) const {
    return Workbench(*this).hasOrMakes(tmplId, count);
}

// The server has made the item: it is given whatever the money here says.
int GameAccount::compose(uint32_t recipeId, const ItemTmp& made) {
    int answer = 0;
    if (const auto* recipe = qd::getTemplate<RecipeTemplate>(recipeId))
        for (const auto& [currency, amount] : recipe->currencyList) {
            if (getFinance(currency) < amount) answer = 1;
            setFinance(currency, left(getFinance(currency), amount));
        }
    addGameItem(made, true);
    return answer;
}

static void handle_itemCompose(GameAccount& account, MessageItemCompose& reply) {
    account.compose(reply.composeId, reply.item);
    account.consumeGameItem(reply.consumeItemsRemain);
    emit(account, ev::onItemCompose, reply);
}

// Selling and using.

static void handle_sellItem(GameAccount& account, MessageSellItem& reply) {
    for (const auto& [id, count] : reply.items) {
        const auto item = findObject<GameItem>(id);
        if (!item) continue;
        item->sell(count);
        if (item->getStack() == 0) account.removeFromWorld(id);
    }
    emit(account, ev::onSellItem);
}

static void handle_chipBagExpand(GameAccount& account, MessageChipBagExpand& reply) {
    account.expandTimes = std::max(account.expandTimes, reply.expandTimes);
    if (reply.superMoney.isTold) account.setSuperMoney(reply.superMoney.amount);
    emit(account, ev::ChipBagExpandFinished, reply);
}

static void updateTarget(GameAccount& account, const MessageUseItem& reply) {
    const ObjectHandle target = GameWorld::getInstance()->getGameObject(reply.targetId);
    auto* avatar = target.as<GameAvatar>();
    auto* partner = target.as<GamePartner>();
    if (avatar) avatar->setPower(reply.power);
    if (partner) partner->setPower(reply.power);
    if (reply.collectPower == 0) return;
    account.setCollectPower(reply.collectPower);
    if (avatar) avatar->calculateCollectAttrGroups(true);
    if (partner) partner->calculateCollectAttrGroups(true);
    if (auto* weapon = target.as<GameWeapon>()) weapon->calculateCollectAttrGroups(true);
}

// What the item gave is the player's even when the item itself isn't known here any more.
static void handle_useItem(GameAccount& account, MessageUseItem& reply) {
    if (const Ref<GameItem> item = account.getGameItem(reply.itemId)) {
        reply.itemTmplId = item->getItemTemplateId();
        item->use(reply.targetId, reply.count);
        if (item->getStack() == 0) account.removeFromWorld(item->getId());
    }
    updateTarget(account, reply);
    emit(account, ev::updateItemUsePageUI, reply);
    if (reply.nested) GameWorld::getInstance()->enqueueMessage(reply.nested, 0);
    account.takeReward(reply.reward);
    emit(account, ev::GetRewardUnityMessage, reply.reward);
}

// Rewards.

void GameAccount::takeReward(RewardData& reward) {
    addFinance(reward.finances);
    dealRewardItem(reward);
    reward.superMoney = std::max<int64_t>(0, reward.superMoney);
    setSuperMoney(getSuperMoney() + reward.superMoney);
}

void GameAccount::dealRewardItem(RewardData& reward) {
    if (reward.collectPower) setCollectPower(reward.collectPower);
    reward.weaponCards.clear();
    for (BuyRewardItemInfo& entry : reward.rewardItems) {
        if (entry.partner) {
            createGamePartner(*entry.partner);
        } else if (entry.avatar) {
            for (const WeaponTmp& weapon : entry.avatarWeapons) createGameWeapon(weapon);
            createGameAvatar(*entry.avatar);
        } else if (entry.weapon) {
            addWeaponReward(*entry.weapon, reward);
        } else {
            addItemReward(entry, reward);
        }
    }
    if (!reward.collectPower) return;
    setCollectPower(reward.collectPower);  // for those who have just come, too
    calculateCollectAttrGroups(true);
}

void GameAccount::addWeaponReward(const WeaponTmp& record, RewardData& reward) {
    reward.weaponCards.push_back({.type = WeaponCardResult::WEAPON,
                                  .weaponTmplId = int(record.weaponId),
                                  .gId = record.gId,
                                  .weaponId = int(record.weaponId),
                                  .rank = record.rank,
                                  .level = record.level,
                                  .star = record.star});
    createGameWeapon(record);
}

// Pieces of a weapon are shown on its card. Instead of a partner or avatar that is here already come items; the entry
// is marked with who it would have been.
void GameAccount::addItemReward(BuyRewardItemInfo& entry, RewardData& reward) {
    addGameItem(entry.item, true);
    const auto mark = [&](const GameObject* known) {
        if (known) entry.partner = RewardPartnerTmp{.id = known->getId()};
    };
    if (entry.templateType == BuyRewardItemInfo::PARTNER) return mark(findGamePartner(entry.templateId));
    if (entry.templateType == BuyRewardItemInfo::AVATAR) return mark(findGameAvatar(entry.templateId));
    if (entry.templateType != BuyRewardItemInfo::WEAPON_PIECE) return;
    auto card = std::ranges::find(reward.weaponCards, entry.templateId, &WeaponCardResult::weaponTmplId);
    if (card == reward.weaponCards.end())
        card = reward.weaponCards.insert(card, {.type = WeaponCardResult::PIECES, .weaponTmplId = entry.templateId});
    card->pieces.push_back({entry.item.gId, uint32_t(entry.item.itemId), uint16_t(entry.item.stack)});
}

void GameAccount::dueGameWeaponCard(const WeaponCardResult& card) {
    if (card.type == WeaponCardResult::WEAPON) {
        if (!getGameWeaponByGid(getObjectId(card.gId)))
            createGameWeapon({.gId = card.gId,
                              .weaponId = uint32_t(card.weaponId),
                              .rank = card.rank,
                              .level = card.level,
                              .star = card.star});
        return;
    }
    for (const WeaponPiece& piece : card.pieces)
        addGameItem({.itemId = int(piece.itemTmplId), .stack = piece.stack, .gId = piece.gId}, true);
}

// Created by items, or pushed by the server.

static void handle_createWeapon(GameAccount& account, MessageCreateWeapon& reply) {
    auto* weapon = account.createGameWeapon(reply.weapon);
    if (weapon) {  // no higher than its tables allow
        weapon->setRank(reply.weapon.rank);
        weapon->setLevel(reply.weapon.level);
    }
    emit(account, ev::EngineRefreshWeapons);
    if (weapon) emit(account, ev::createWeapon, *weapon);
}

static void handle_createPartner(GameAccount& account, MessageCreatePartner& reply) {
    auto* partner = account.createGamePartner(reply.partner);
    if (!partner) return;
    account.setCollectPower(reply.collectPower);
    partner->calculateCollectAttrGroups(true);
    emit(account, ev::CreatePartnerOrAvatar, {partner->getId(), 0});
    emit(account, ev::partnerChange);
}

static void handle_partnerEquipUnlock(GameAccount& account, MessagePartnerEquipUnlock& reply) {
    if (const auto partner = findObject<GamePartner>(reply.partnerId)) {
        if (!partner->getEquipById(reply.tmplId)) partner->addEquip(reply.tmplId, 1, 1, true);
        partner->setPower(reply.power);
        if (reply.collectPower) {
            account.setCollectPower(reply.collectPower);
            partner->calculateCollectAttrGroups(true);
        }
    }
    emit(account, ev::onPartnerEquipUnlock);
}

void addItemReplies(Replies& replies) {
    replies.on(handle_itemCompose);
    replies.on(handle_sellItem);
    replies.on(handle_chipBagExpand);
    replies.on(handle_useItem);
    replies.on(handle_createWeapon);
    replies.on(handle_createPartner);
    replies.on(handle_partnerEquipUnlock);
}

}  // namespace qd
