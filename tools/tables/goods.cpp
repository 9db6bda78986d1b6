/*
 * Looks for loose ends in the game's economy: items, goods, stages and pictures that don't fit
 * together. The tables of places say where ids stand in the JSON files; idsAt collects them,
 * openBoxes adds what comes out of boxes, and the checks of Trade compare the sets with the loaded
 * templates. The checks share nothing but the list of faults, so their order decides only the
 * order of the lines. The template managers must be filled first.
 */
#include "goods.h"

#include <rapidjson/document.h>
#include <rapidjson/pointer.h>

#include <algorithm>
#include <map>
#include <set>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/EffectTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "base/files.h"
#include "proto/shop_messages.h"

namespace {

using namespace qd;
using Ids = std::set<int64_t>;

// Where ids stand in a file: "rewardList.itemId". Lists are gone through, "*" is any key.
struct Place {
    const char* file;
    // The steps are joined by dots, and the last one leads to a number or a list of numbers. Other
    // values there are ignored.
    const char* path;
};

// Places that put an item into the bag, directly or inside a box. A new way to get items needs its
// line here, or checkItems reports them as having no source.
constexpr Place givers[] = {
    {"template/tpl_stage.json", "finishChestTmplId"},
    {"template/tpl_stage.json", "firstRewardTmplId"},
    {"template/tpl_stage.json", "highRewardDropTmplId"},
    {"template/tpl_stage.json", "dropDeclarations.dropTmplId"},
    {"template/tpl_stage.json", "limitKill.itemId"},
    {"template/tpl_dailySign.json", "rewardList.itemId"},
    {"template/tpl_reward.json", "itemList.itemId"},
    {"template/tpl_reward.json", "dropList.itemId"},
    {"template/tpl_task.json", "items.itemId"},
    {"template/tpl_task_partner_chapter.json", "baseChestId"},
    {"template/tpl_task_partner_chapter.json", "extraChestId"},
    {"template/tpl_invest_prize.json", "itemList.itemId"},
    {"template/tpl_groupStageChapter.json", "stageList.rewardList.rewardId"},
    {"template/tpl_compoundRecipe.json", "targetItemList.itemTmplId"},
    {"template/tpl_weapon.json", "rankInfoMap.itemsDecom.type"},
    {"template/tpl_vendor.json", "vendItemId"},
    {"template/tpl_vendor.json", "firstVendItemId"},
    {"template/tpl_vendor.json", "firstTenVendItemId"},
    {"server/draws.json", "*.common.itemId"},
    {"server/draws.json", "*.rare.itemId"},
    {"server/mall.json", "goods.*.itemId"},
};

// Places that use an item up or need it. The last line names the equipment table's own ids, so a
// piece of equipment counts as useful by being one.
constexpr Place takers[] = {
    {"template/tpl_compoundRecipe.json", "recipeItemList.itemTmplId"},
    {"template/tpl_clothes.json", "levelUpItemList.itemList.tmplId"},
    {"template/tpl_clothes.json", "stepUpItemList.itemList.tmplId"},
    {"template/tpl_gene.json", "geneEquipList.geneEquipId"},
    {"template/tpl_avatar.json", "starItemId"},
    {"template/tpl_partner.json", "starItemId"},
    {"template/tpl_weapon.json", "upstarConsumeItemId"},
    {"template/tpl_weapon.json", "levelUpItemConsume.items.tmplId"},
    {"template/tpl_weapon.json", "rankInfoMap.itemsConsume.type"},
    {"template/tpl_partnerWeapon.json", "upstarConsumeItemId"},
    {"template/tpl_partnerWeapon.json", "levelItemList.itemList.itemId"},
    {"template/tpl_partnerWeapon.json", "rankItemList.itemList.itemId"},
    {"template/tpl_equip.json", "tmplId"},
};

// Places from which a stage can be entered. A stage that is named in none of them is reported by
// checkStages, so a new mode needs its line here.
constexpr Place doors[] = {
    {"template/tpl_stagechapter.json", "stageChapter.stageTmplId"},
    {"template/tpl_stagechapter.json", "eliteStageChapter.stageTmplId"},
    {"template/tpl_scoreact.json", "stageList.stageId"},
    {"template/tpl_activity.json", "stageList.stageId"},
    {"template/tpl_adventureDifficulty.json", "monsterStageList.stageId"},
    {"template/tpl_adventureDifficulty.json", "bossStageList.stageId"},
    {"template/tpl_climbStage.json", "stageList.stageId"},
    {"template/tpl_elementStageGroupList.json", "stageList.stageId"},
    {"template/tpl_groupStageChapter.json", "stageList.stageId"},
    {"template/tpl_survivalChallenge.json", "SurvivalStage.tmplId"},
    {"template/tpl_serverconfig.json", "probationAvatarStageId"},
    {"template/tpl_serverconfig.json", "probationWeaponStageId"},
    {"template/tpl_guide.json", "contents.contents.contentLogicParam.stageId"},  // the first evening's
};

// What the bag offers to use, and the server then does.
const std::set<std::string> usesFromTheBag = {"ExpSupplyLogic", "OpenItemBox",  "AddFinanceNormal",
                                              "AddVigour",      "AddVipPoints", "ScoreExchange"};

// Follows the path one step per object, while lists use up no step. "goods.*.itemId" goes into
// goods, then into each of its members with "itemId" left, and there with nothing left, which is
// where the number is taken.
void gather(const rapidjson::Value& value, std::string_view path, Ids& ids) {
    if (value.IsArray()) {
        for (const auto& element : value.GetArray()) gather(element, path, ids);
    } else if (path.empty()) {
        // Zero and negative numbers are no ids in these tables and are left out, as are texts and
        // fractions.
        if (value.IsInt64() && value.GetInt64() > 0) ids.insert(value.GetInt64());
    } else if (value.IsObject()) {
        const std::string_view step = path.substr(0, path.find('.'));
        // The last step has no dot behind it: for "itemId" the rest would start at 7 in a text of
        // 6 characters and substr would throw. The minimum makes it 6, which gives an empty rest.
        const std::string_view rest = path.substr(std::min(path.size(), step.size() + 1));
        for (const auto& [key, member] : value.GetObject())
            if (step == "*" || step == key.GetString()) gather(member, rest, ids);
    }
}

Ids idsAt(const auto& places) {
    Ids ids;
    for (const Place& place : places) {
        rapidjson::Document document;
        document.Parse<rapidjson::kParseIterativeFlag>(base::Files::get().readText(place.file).c_str());
        // A file that can't be parsed adds no ids. What it would have named then shows up in the
        // checks as missing.
        if (!document.HasParseError()) gather(document, place.path, ids);
    }
    return ids;
}

// Adds the contents of boxes, and of boxes within boxes, to the set. A drop list has the same id
// as the item that opens it, so an id without a list is a plain thing. Only ids that are new to
// the set are looked into, which ends the loop even when two boxes hold each other.
void openBoxes(Ids& given) {
    std::vector<int64_t> boxes(given.begin(), given.end());
    while (!boxes.empty()) {
        const auto* list = getTemplate<DropListTempLate>(unsigned(boxes.back()));
        boxes.pop_back();
        if (!list) continue;
        for (const DropItem& entry : list->dropItemList)
            if (given.insert(entry.itemTmplId).second) boxes.push_back(entry.itemTmplId);
    }
}

std::string nameOf(const ItemTemplate& item) { return item.name + " " + std::to_string(item.tmplId); }

class Trade {
 public:
    std::vector<std::string> faults;

    // A monster's drop list id must name two things at once: a drop list and an item of a fitting
    // type. What the list holds must be used on pickup, as the rest would be lost.
    void checkDrops() {
        for (const auto& [id, monster] : *TemplateManager<MonsterTemplate>::getInstance()) {
            const auto* pack = getTemplate<ItemTemplate>(monster->dropListId);
            const auto* list = getTemplate<DropListTempLate>(monster->dropListId);
            if (monster->dropListId <= 0) continue;
            const std::string whose = monster->name + " " + std::to_string(id) + "'s drop list ";
            if (!pack || !list || (pack->type != ITEM_PACK && pack->type != ITEM_BOX))
                fault(whose + std::to_string(monster->dropListId) + " has no item of type 4 or 5");
            // Without a list the loop runs over an empty one, so the fault above is the only line
            // for this monster.
            for (const DropItem& entry : list ? list->dropItemList : std::vector<DropItem>()) {
                const auto* item = getTemplate<ItemTemplate>(entry.itemTmplId);
                if (item && !item->useOnPickup) fault(whose + "holds " + nameOf(*item) + ", which never gets home");
            }
        }
    }

    void checkItems() {
        Ids given = idsAt(givers);
        // Shelves hold ids of goods, which are turned into the items behind them before they
        // count.
        for (const int64_t id : idsAt(shelves))
            if (const auto* goods = getTemplate<GoodsTemplate>(unsigned(id))) given.insert(goods->itemId);
        // This has to follow the shelves, so that boxes which can be bought are opened too.
        openBoxes(given);
        Ids taken = idsAt(takers);
        for (const int64_t id : idsAt(prices))
            if (const auto* goods = getTemplate<GoodsTemplate>(unsigned(id))) taken.insert(goods->itemId);
        for (const auto& [id, item] : *TemplateManager<ItemTemplate>::getInstance()) {
            // A box with a logicType is judged like other items. One without it is only a wrapping
            // for its drop list and needs neither source nor use.
            const bool isPack = item->type == ITEM_PACK || (item->type == ITEM_BOX && item->logicType.empty());
            if (isPack || item->type == ITEM_FIGHTER) continue;
            if (item->useOnPickup) {
                // For these the rule is turned round: they take effect where they lie, so a source
                // that puts them into the bag is the fault. Source and use are not asked for.
                if (given.contains(id)) fault(nameOf(*item) + " is used where it lies, but comes into the bag");
                continue;
            }
            if (!given.contains(id)) fault(nameOf(*item) + " has no source");
            const bool hasUse = taken.contains(id) || usesFromTheBag.contains(item->logicType) || item->isAutoSold;
            // An item can lack both and then gives two lines. Being sold automatically counts as a
            // use.
            if (!hasUse) fault(nameOf(*item) + " has no use");
        }
    }

    // The page that says where to find a thing names each trader who has it, and nobody else.
    void checkSellers() {
        rapidjson::Document traders;
        traders.Parse<rapidjson::kParseIterativeFlag>(base::Files::get().readText("server/traders.json").c_str());
        // The market has a fixed name, and the traders are added under the names of their
        // templates. Traders of the same name share one set.
        std::map<std::string, Ids> wares = {{"the market", idsAt(stalls)}};
        // For trader 12 this looks up "/12/wares". A trader without such an entry isn't added, so
        // descriptions aren't checked against him.
        for (const auto& [id, trader] : *TemplateManager<ShopTemplate>::getInstance())
            if (const auto* shelf = rapidjson::Pointer(("/" + std::to_string(id) + "/wares").c_str()).Get(traders))
                for (const auto& ware : shelf->GetArray()) wares[trader->name].insert(itemOf(ware));
        for (const auto& [id, item] : *TemplateManager<ItemTemplate>::getInstance())
            for (const auto& [seller, sold] : wares) {
                // The first letter is dropped because its case can differ: "he market" is found in
                // "The market" and in "the market".
                const bool isNamed = item->sourceDescription.find(seller.substr(1)) != std::string::npos;  // "The …"
                // Unequal means either named without selling it or selling it without being named.
                // Items whose sourceType is zero are passed over.
                if (item->sourceType && isNamed != sold.contains(id))
                    fault(nameOf(*item) + (isNamed ? " isn't sold by " : " doesn't say that it is sold by ") + seller);
            }
    }

    // Nor does it name a stage without it.
    void checkPlaces() {
        for (const auto& [id, item] : *TemplateManager<ItemTemplate>::getInstance())
            for (const unsigned stageId : item->stageList) {
                const auto* stage = getTemplate<StageTemplate>(stageId);
                // Only the finish chest and what comes out of it count. If chest 50 holds box 51
                // and that holds item 52, all three are found there. An unknown stage has no
                // chest, so the item is reported.
                Ids found = {stage ? stage->finishChestTmplId : 0};
                openBoxes(found);
                if (!found.contains(id)) fault(nameOf(*item) + " isn't found in stage " + std::to_string(stageId));
            }
    }

    void checkPortraits() {
        for (const auto& [id, partner] : *TemplateManager<PartnerTemplate>::getInstance()) {
            const auto& faces = *TemplateManager<AccountIconTemplate>::getInstance();
            const auto shows = [key = int(id)](const auto& face) {
                return paramOf(face.second->paramsObj, "partnerTmplId").getIntValue() == key;
            };
            // One icon that names the partner in its parameters is enough.
            if (std::ranges::none_of(faces, shows)) fault("there is no portrait of " + partner->name);
        }
    }

    // A harmful effect has a ring of its own colour.
    void checkEffects() {
        constexpr int helpful = 1;
        std::map<std::string, int> kinds;
        for (const auto& [id, effect] : *TemplateManager<EffectTemplate>::getInstance()) {
            if (effect->icon.empty()) continue;
            // The first effect with an icon settles the kind of that ring, and try_emplace leaves
            // it alone afterwards. If the first is of type 1 and the next of type 2, the second
            // one is reported.
            const int kind = kinds.try_emplace(effect->icon, effect->type).first->second;
            // The second half catches an effect that takes control away but is listed as helpful,
            // even when its ring agrees with its type.
            if (kind != effect->type || (effect->isControlDebuff && effect->type == helpful))
                fault("the effect " + effect->name + " " + std::to_string(id) + " wears the ring of another kind");
        }
    }

    // What a crew of chips gives for a while says for how long.
    void checkCrews() {
        for (const auto& [id, crew] : *TemplateManager<ChipGroupEffectTemplate>::getInstance())
            for (const GroupEffect& gift : crew->effectList) {
                const auto* info = getTemplate<EffectInfoTemplate>(gift.effectInfoTmplId);
                const auto* effect = info ? getTemplate<EffectTemplate>(info->effectId) : nullptr;
                // A broken chain from gift to effect gives 0, as does a duration below 1000, and
                // then nothing is asked of the text. The division drops the rest: 2500 gives 2.
                const int seconds = effect ? effect->duration / 1000 : 0;
                // The blank in front keeps "5 seconds" from being found in "15 seconds".
                if (seconds > 0 && gift.desc.find(" " + std::to_string(seconds) + " seconds") == std::string::npos)
                    fault(crew->name + " doesn't say that its gift lasts " + std::to_string(seconds) + " seconds");
            }
    }

    void checkStages() {
        const Ids open = idsAt(doors);
        for (const auto& [id, stage] : *TemplateManager<StageTemplate>::getInstance())
            if (!open.contains(id)) fault("nothing leads to the stage " + std::to_string(id) + ", " + stage->name);
    }

    void checkGoods() {
        const Ids sold = idsAt(shelves), priced = idsAt(prices);
        for (const auto& [id, goods] : *TemplateManager<GoodsTemplate>::getInstance())
            if (goods->itemId && !sold.contains(id) && !priced.contains(id))
                fault("nobody sells the goods " + std::to_string(id) + ", " + goods->name);
    }

 private:
    // Shelves and prices hold ids of goods, stalls hold ids of items. They must not be mixed,
    // since only the first kind goes through GoodsTemplate.
    static constexpr Place shelves[] = {{"server/traders.json", "*.wares.goodsId"}};
    static constexpr Place stalls[] = {{"server/mall.json", "goods.*.itemId"}};
    static constexpr Place prices[] = {{"template/tpl_serverconfig.json", "costPassStagGoodsId"}};

    // The type of a ware decides what its goodsId means: a recipe for goodsForItems, else an entry
    // of the goods. A ware without a type is of the second sort. The result is 0 when nothing is
    // found, and a recipe counts with its first target alone.
    static int64_t itemOf(const rapidjson::Value& ware) {
        const unsigned id = ware["goodsId"].GetUint();
        if (ware.HasMember("type") && ware["type"].GetInt() == goodsForItems) {
            const auto* recipe = getTemplate<RecipeTemplate>(id);
            return recipe && !recipe->targetItemList.empty() ? recipe->targetItemList.begin()->first : 0;
        }
        const auto* goods = getTemplate<GoodsTemplate>(id);
        return goods ? goods->itemId : 0;
    }

    void fault(std::string line) { faults.push_back(std::move(line)); }
};

}  // namespace

std::vector<std::string> whatNobodyGetsOrNeeds() {
    Trade trade;
    trade.checkDrops();
    trade.checkItems();
    trade.checkSellers();
    trade.checkPlaces();
    trade.checkGoods();
    trade.checkStages();
    trade.checkPortraits();
    trade.checkEffects();
    trade.checkCrews();
    return trade.faults;
}
