#include "app/workshop/checks/chores.h"

#include <algorithm>
#include <cctype>
#include <sstream>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/MainScene/Growth/answers.h"
#include "Classes/UI/MainScene/Hero/TeamMember.h"
#include "Classes/UI/MainScene/Shop/wares.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/GameEquip.h"
#include "account/GameGene.h"
#include "account/GamePartnerWeapon.h"
#include "account/bonuses/AccountBonuses.h"
#include "account/chips/AccountChips.h"
#include "account/draws/AccountDraws.h"
#include "account/errands/AccountErrands.h"
#include "account/mail/AccountMail.h"
#include "account/names.h"
#include "account/schedules/AccountSchedules.h"
#include "account/schedules/LimitActivityScheduleStatus.h"
#include "account/shops/AccountShops.h"
#include "account/shops/GameMall.h"
#include "account/terms/trade.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/BattleEntranceData.h"
#include "world/partner/GamePartner.h"

using namespace qd;

namespace {

constexpr int composedItem = 3;  // a source type

std::string words(const auto&... parts) {
    std::ostringstream text;
    (text << ... << parts);
    return text.str();
}

class List {
 public:
    std::vector<Chore> chores;

    void growth();
    void weapons();
    void calls();
    void bag();
    void chips();
    void formations();
    void shops();
    void counters();
    void patrols();
    void errands();
    void gifts();
    void profile();

 private:
    void add(std::string name, std::function<void()> ask) { chores.push_back({std::move(name), std::move(ask)}); }
    void raiseFighter(const std::string& who, Id id);
};

bool isOpen(const char* feature) { return account().isOpenByFunctionName(feature); }
int64_t gems() { return int64_t(account().getSuperMoney()); }

// Fighters and weapons.

void List::raiseFighter(const std::string& who, Id id) {
    const TeamMember member = *TeamMember::of(id);
    const bool isHero = member.avatar;
    for (uint32_t place = 0; member.gene->getSlot(place); ++place)
        if (member.gene->canEquip(place) == UPGRADE_POSSIBLE)
            add(words(who, "fill the talisman's slot ", place),
                [=, item = member.gene->getSlot(place)->geneEquipId] { net().addGeneEquip(id, place, item); });
    if (member.gene->getRank() < member.gene->getMaxRank() && member.gene->canUpRank() == UPGRADE_POSSIBLE)
        add(who + "raise the talisman", [=] { net().upGeneRank(id); });
    for (int position = 1; position <= TeamMember::places; ++position) {
        const auto piece = member.wornAt(position);
        if (!piece) continue;
        const uint32_t row = piece->row->tmplId;
        if (piece->checkLevel() == UPGRADE_POSSIBLE)
            add(words(who, "raise garment ", position),
                [=] { isHero ? net().avatarUpgradeClothes(id, row) : net().upgradePartnerEquip(id, row); });
        if (piece->checkRank() == UPGRADE_POSSIBLE)
            add(words(who, "better garment ", position),
                [=] { isHero ? net().avatarUpstepClothes(id, row) : net().uprankPartnerEquip(id, row); });
    }
    for (const auto& spell : member.object->getGameSpellList())
        if (spell->canOperation())
            add(words(who, "train skill ", spell->getTmplId()),
                [=, row = spell->getTmplId()] { net().upgradeAvatarSpell(id, row); });
    if (member.visit([](auto& fighter) { return fighter.canUpStar(); }) == UPGRADE_POSSIBLE)
        add(who + "one more star", [=] { isHero ? net().upAvatarStar(id) : net().upPartnerStar(id); });
    for (const auto& potion : account().getGameItemList())
        if (potion->getTemplate()->logicType == "ExpSupplyLogic" && potion->canUse(id, 1))
            add(words(who, "potion ", potion->getItemTemplateId()),
                [=, item = potion->getId()] { net().useItem(id, item, 1); });
}

void List::growth() {
    for (const auto& hero : account().getGameAvatarList())
        raiseFighter(words("hero ", hero->getTmplId(), ": "), hero->getId());
    for (const auto& partner : account().getGamePartnerList())
        raiseFighter(words("partner ", partner->getTmplId(), ": "), partner->getId());
}

void List::weapons() {
    for (const auto& weapon : account().getGameWeaponList()) {
        const std::string id = weapon->getStringId();
        const auto can = [&](void (GameWeapon::*check)(WeaponError&) const) {
            WeaponError error;
            ((*weapon).*check)(error);
            return error.code == WeaponError::possible;
        };
        const uint32_t kind = weapon->getTmplId();
        const Price level = weaponLevelPrice(*weapon->getTemplate(), weapon->getLevel());
        if (can(&GameWeapon::checkLevelUp) && level.gems <= gems())
            add(words("weapon ", kind, ": raise"), [=] { net().upgradeWeapon(id); });
        if (can(&GameWeapon::checkRankUp)) add(words("weapon ", kind, ": better"), [=] { net().uprankWeapon(id); });
        if (can(&GameWeapon::checkStarUp))
            add(words("weapon ", kind, ": one more star"), [=] { net().upstarWeapon(id); });
        if (weapon->getTemplate()->isPrivate || !isOpen(FunctionName::generalWeapon)) continue;
        for (const auto& hero : account().getGameAvatarList())
            add(words("hero ", hero->getTmplId(), ": take weapon ", kind),
                [=, weapon = weapon->getId(), hero = hero->getId()] {
                    const auto* second = account().getGameAvatar(hero)->getGeneralWeapon();
                    net().exGeneralWeapon(second && second->getId() == weapon ? 0 : weapon, hero);
                });
    }
    for (const auto& partner : account().getGamePartnerList()) {
        const GamePartnerWeapon* weapon = partner->getWeapon();
        if (!weapon) continue;
        const Id id = partner->getId();
        const uint32_t row = weapon->getTmplId(), kind = partner->getTmplId();
        if (weapon->canUpLevel() == UPGRADE_POSSIBLE)
            add(words("partner ", kind, ": raise the weapon"), [=] { net().upgradePartnerWeapon(id, row); });
        if (weapon->canUpRank() == UPGRADE_POSSIBLE)
            add(words("partner ", kind, ": better the weapon"), [=] { net().uprankPartnerWeapon(id, row); });
        if (weapon->canUpStar() == UPGRADE_POSSIBLE)
            add(words("partner ", kind, ": one more star for the weapon"), [=] { net().upstarPartnerWeapon(id, row); });
    }
}

void List::calls() {
    const auto callWith = [this](const char* name, uint32_t id, uint32_t piece, Price price) {
        const int needed = price.items[piece];
        if (needed > 0 && account().getItemStack(piece) >= needed)
            add(words(name, id), [=] { usePieces(piece, needed); });
    };
    for (const auto& [id, hero] : *TemplateManager<AvatarTemplate>::getInstance())
        if (!account().findGameAvatar(id)) callWith("call hero ", id, hero->starItemId, callingPrice(*hero));
    for (const auto& [id, partner] : *TemplateManager<PartnerTemplate>::getInstance())
        if (!account().findGamePartner(id)) callWith("call partner ", id, partner->starItemId, callingPrice(*partner));
    for (const auto& [id, weapon] : *TemplateManager<WeaponTemplate>::getInstance())
        if (GameWeapon::isCanCompose(id) == WeaponError::possible)
            callWith("build weapon ", id, weapon->upstarConsumeItemId, weaponPrice(*weapon));
}

// The bag and what is in it.

void List::bag() {
    for (const auto& item : account().getGameItemList()) {
        const Id id = item->getId();
        const uint32_t kind = item->getItemTemplateId();
        if (item->getItemType() == ITEM_CHIP || item->isExpired()) continue;
        const ItemTemplate& row = *item->getTemplate();
        const bool isLog = row.logicType == "ExpSupplyLogic";
        if (row.isHaveItemLogic() && !row.useOnPickup && !isLog && item->canUse(account().getId(), 1))
            add(words("use item ", kind), [=] { net().useItem(account().getId(), id, 1); });
        if (item->isSalable(1)) add(words("sell item ", kind), [=] { net().sellItem({{id, 1}}); });
    }
    for (const auto& [id, item] : *TemplateManager<ItemTemplate>::getInstance())
        if (item->sourceType == composedItem && account().isCanCompose(item->recipeTmplId) == UPGRADE_POSSIBLE)
            add(words("compose item ", id), [recipe = item->recipeTmplId] { net().itemCompose(recipe); });
}

void List::chips() {
    if (!isOpen(FunctionName::chip)) return;
    std::vector<Id> spare;
    for (const auto& item : account().getGameItmeList(ITEM_CHIP)) {
        const Id id = item->getId();
        const GameEquip& chip = *account().chips().getChip(id);
        const std::string name = "chip " + chip.getStringId() + ": ";
        if (!chip.isInAnyGroup()) spare.push_back(id);
        for (int group = 0; group < chipGroupCount; ++group) {
            if (!isOpen(chipGroupFeatures[group])) continue;
            if (chip.getIsEquip(uint8_t(group)))
                add(words(name, "out of group ", group), [=] { net().unEquip(id, group); });
            else if (chip.getRequireLevel() <= account().getLevel())
                add(words(name, "into group ", group), [=] { net().equip(id, group); });
        }
        if (!chip.isInAnyGroup() && chip.isSalable(1)) add(name + "sell", [=] { net().sellItem({{id, 1}}); });
    }
    for (int group = 0; group < chipGroupCount; ++group)
        for (const auto& hero : account().getGameAvatarList())
            if (isOpen(chipGroupFeatures[group]))
                add(words("chip group ", group, " for hero ", hero->getTmplId()), [=, hero = hero->getId()] {
                    account().chips().setChipGroupDefaultAvatar(group, hero);
                    net().setChipGroupAvatar(uint8_t(group), hero);
                });
    if (spare.size() >= 2) add("melt two chips", [=] { net().chipSmelt({spare[0], spare[1]}); });
    if (const int price = account().getExpandConsumes(); price > 0 && price <= gems())
        add("more room for chips", [] { net().chipBagExpand(); });
}

// A team differs from the last in one place.
void List::formations() {
    for (const int number : {storyFormation, towerFormation, adventureFormation}) {
        BattleFormation team = account().getBattleFormation(number);
        team.partnerIds.resize(account().getLevel() >= ServerConfigTemplate::getInstance()->PartnerGroupExLevel ? 4
                                                                                                                : 2);
        const auto form = [=](BattleFormation formation) {
            return [=] {
                std::vector<std::string> partners;
                for (const Id id : formation.partnerIds) partners.push_back(id ? GameObject::getStringId(id) : "");
                account().switchBattleFormation(number);
                net().exBattleFormation(number, GameObject::getStringId(formation.avatarId), partners,
                                        formation.chipGroupId);
            };
        };
        for (const auto& hero : account().getGameAvatarList()) {
            BattleFormation other = team;
            other.avatarId = hero->getId();
            add(words("team ", number, ": hero ", hero->getTmplId()), form(other));
        }
        if (!team.avatarId) continue;
        for (const auto& partner : account().getGamePartnerList())
            for (size_t slot = 0; slot < team.partnerIds.size(); ++slot) {
                BattleFormation other = team;
                std::ranges::replace(other.partnerIds, partner->getId(), Id(0));
                other.partnerIds[slot] = partner->getId();
                add(words("team ", number, ": partner ", partner->getTmplId(), " in place ", int(slot)), form(other));
            }
        for (int group = 0; group < chipGroupCount; ++group) {
            BattleFormation other = team;
            other.chipGroupId = group;
            if (isOpen(chipGroupFeatures[group])) add(words("team ", number, ": chips ", group), form(other));
        }
    }
}

// Trade.

bool isAffordable(const GoodsTemplate* price) {
    return price && account().getFinance(uint8_t(price->moneyType)) >= uint64_t(price->moneyValue);
}

bool hasRoomFor(const Deal& deal) { return account().isCanAddGameItem(deal.item->tmplId, int(deal.count)); }

void List::shops() {
    for (const auto& shop : account().shops().getGameShops()) {
        const ShopTemplate& trader = shop->getTemplate();
        if (account().getLevel() < trader.level || account().getVipLevel() < trader.vip) continue;
        add(words("look at trader ", trader.tmplId), [id = trader.tmplId] { net().getTraderInfo(id); });
        for (const GameGoods& goods : shop->goods)
            if (const auto deal = dealOf(goods); deal && !goods.sold && !deal->isShort() && hasRoomFor(*deal))
                add(words("trader ", trader.tmplId, ": buy place ", goods.index),
                    [=] { net().buyTrader(goods.traderId, goods.goodsId, goods.amount, goods.index); });
        const bool isAllThere = std::ranges::none_of(shop->goods, &GameGoods::sold);
        if (!isAllThere && valueAtOrBelow(trader.refreshDict, shop->getRefreshTimes() + 1) != 0 &&
            isAffordable(restockPrice(trader, shop->getRefreshTimes() + 1)))
            add(words("trader ", trader.tmplId, ": restock"), [id = trader.tmplId] { net().refreshTrader(id); });
    }
    add("look at the mall", [] { net().getMallShelfInfo(); });
    for (const auto& shelf : GameMall::getInstance()->getAllShelfs())
        for (const uint32_t id : shelf->getGoodsIds()) {
            const GameGoods* goods = GameMall::getInstance()->getGameGoodsByTmplId(id);
            const auto deal = goods ? dealOf(*goods) : std::nullopt;
            if (!deal || goods->sold || deal->isShort() || !hasRoomFor(*deal)) continue;
            const auto* price = getTemplate<GoodsTemplate>(id);
            if (price && account().getVipLevel() < price->vipLevel) continue;
            if (isLimitBuy(*goods) && int(goods->buyTimes) >= goods->limit) continue;
            const auto& row = shelf->getTemplate();
            add(words("mall: buy ", id),
                [=, shelf = row.tmplId, type = row.shelfType] { net().buyMallShelfGoods(shelf, type, id, 1); });
        }
    if (!isOpen(FunctionName::vendor)) return;
    add("look at the luck draw", [] { net().getVendorInfo(); });
    for (const auto& [id, machine] : *TemplateManager<VendorTemplate>::getInstance())
        for (const bool isTen : {false, true})
            if (account().getVipLevel() >= machine->needVipLevel &&
                int64_t(account().getFinance(uint8_t(machine->consumeFinanceType))) >= drawPrice(*machine, isTen))
                add(words(isTen ? "ten turns" : "a turn", " of draw ", id),
                    [=, id = id] { net().getVendorBuy(id, isTen); });
}

void List::counters() {
    const auto buy = [this](const char* currency, const Offer& offer) {
        const int bought = account().getFinanceCostCount(currency);
        if (offer.gems > 0 && offer.gems <= gems() && bought < account().getFinanceCostCountLimit(currency))
            add(words("buy ", currency), [=] { net().reqCostFinace(uint8_t(getMoneyTmplIdByTypeName(currency)), 1); });
    };
    const auto& rules = *ServerConfigTemplate::getInstance();
    const auto bought = [](const char* currency) { return account().getFinanceCostCount(currency); };
    if (int(account().getEnergy()) < rules.energyBuyLimit)
        buy(FinanceName::energy, energyOffer(bought(FinanceName::energy)));
    if (int(account().getFinance(FinanceName::vigour)) < rules.vigourBuyLimit)
        buy(FinanceName::vigour, vigourOffer(bought(FinanceName::vigour)));
    buy(FinanceName::gold, goldOffer(bought(FinanceName::gold), account().getVipLevel()));
}

void List::patrols() {
    constexpr uint32_t once = 1;
    constexpr int allStars = 3;
    account().forEachGameStage([&](GameStage* stage) {
        const StageTemplate& row = *stage->getTemplate();
        const uint32_t id = row.tmplId;
        if (stage->star < allStars || row.isLamp()) return;
        if (stage->getCurCanBattleCount() == 0) {
            const auto* vip = account().getVipTemplate();
            if (vip && stage->getCostCount() < int(vip->resetEliteStageCount) &&
                stageCountPrice(stage->getCostCount()) <= gems())
                add(words("more battles at stage ", id), [=] { net().reqStageCostCount(id); });
        } else if (std::cmp_greater_equal(account().getEnergy(), row.consumeResourceAmount)) {
            const auto* pass = getTemplate<GoodsTemplate>(ServerConfigTemplate::getInstance()->costPassStagGoodsId);
            const bool hasPass = pass && account().getItemStack(pass->itemId) > 0;
            if (hasPass) add(words("patrol stage ", id), [=] { net().sweepStage(id, once, false); });
        }
    });
}

void List::errands() {
    if (!isOpen(FunctionName::partnerTask)) return;
    add("look at the errands", [] { net().getPartnerTaskList(true); });
    for (const auto& task : account().errands().getPartnerTasks()) {
        if (!task) continue;
        const uint32_t chapter = task->getTmplId();
        const PartnerTaskData& errand = task->getTaskData();
        if (errand.status == errandFinished)
            add(words("errand ", chapter, ": collect"), [=] { net().getPartnerTaskReward(chapter, true); });
        const size_t needed = errand.recommendPartnerList.size();  // none before the server has told of it
        if (errand.status != errandOffered || needed == 0) continue;
        const auto price = errandRefreshGoods(errand.refreshTimes + 1);
        if (price && isAffordable(getTemplate<GoodsTemplate>(*price)))
            add(words("errand ", chapter, ": another"), [=] { net().refreshPartnerTask(chapter, true); });
        std::vector<uint32_t> free;
        for (const auto& partner : account().getGamePartnerList())
            if (account().errands().getPartnerTaskId(partner->getTmplId()) == 0) free.push_back(partner->getTmplId());
        for (size_t first = 0; first + needed <= free.size(); ++first) {
            const std::vector going(free.begin() + first, free.begin() + first + needed);
            add(words("errand ", chapter, ": led by partner ", going[0]),
                [=] { net().startPartnerTask(chapter, going, true); });
        }
    }
}

// What is free.

void List::gifts() {
    enum { story = 1, daily = 2, rewards = 3 };
    for (const int type : {story, daily, rewards}) {
        add(words("look at tasks ", type), [=] { net().getTaskInfo(uint8_t(type)); });
        for (const TaskTmp& task : account().getTaskList(type))
            if (task.status) add(words("task ", task.taskLineId), [id = task.taskLineId] { net().getTaskReward(id); });
    }
    add("look at the mail", [] { net().getMail(true); });
    for (const Id mail : account().mail().getGameMailList(GameMail::systemMail))
        if (account().mail().getGameMail(mail)->hasAttachments())
            add("empty mail " + GameObject::getStringId(mail), [=] {
                net().getAttachment(GameObject::getStringId(mail));
                net().getMail(true);  // a letter that tells a story stays, without its gift
            });
    if (isOpen(FunctionName::signIn)) {
        add("look at the day book", [] { net().getSignInInfo(); });
        if (account().getSignInStatus() == 0 && account().bonuses().getSignInTmplId())
            add("sign in", [] { net().getSignInRewardInfo(); });
    }
    for (const auto* schedules :
         {&account().schedules().getShowOpenServer(), &account().schedules().getShowLimitActivity()})
        for (const LimitActivityScheduleStatus& schedule : *schedules)
            if (const auto* activity = schedule.getActTmpl())
                for (const LimitActivityContent& step : activity->contentList)
                    if (schedule.status != LimitActivityScheduleStatus::over && schedule.canReward(step.contentId))
                        add(words("activity ", schedule.scheduleId, ": step ", step.contentId),
                            [id = schedule.scheduleId, activity = activity->tmplId, content = step.contentId] {
                                net().getLimitActivityReward(id, activity, content);
                                net().getLimitActivityInfo(true);
                            });
    if (account().getFirstPayStatus() == GameAccount::firstPayWaiting)
        add("first payment's gift", [] { net().getFirstPayReward(); });
}

void List::profile() {
    add("look at the portraits", [] { net().getAccountIconInfo(); });
    for (const uint32_t face : account().getUnLockFaceIds())
        add(words("portrait ", face), [=] { net().changeAccountIcon(face); });
}

}  // namespace

std::string Chore::kind() const {
    std::string kind = name;
    std::erase_if(kind, [](unsigned char letter) { return std::isdigit(letter); });
    return kind;
}

std::vector<Chore> possibleChores() {
    List list;
    for (const auto part :
         {&List::growth, &List::weapons, &List::calls, &List::bag, &List::chips, &List::formations, &List::shops,
          &List::counters, &List::patrols, &List::errands, &List::gifts, &List::profile})
        (list.*part)();
    return std::move(list.chores);
}
