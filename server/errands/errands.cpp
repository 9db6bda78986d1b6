// Errands: each won chapter offers one, partners are away for some hours, and come back with chests.
#include "account/terms/errands.h"

#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/TaskTemplate.h"
#include "account/names.h"
#include "collection/collection.h"
#include "frame/Feature.h"
#include "frame/dice.h"
#include "proto/errand_messages.h"

namespace server {

using namespace qd;

namespace {

constexpr int partnerIsAway = 480, placeIsEmpty = 481;
constexpr int mostRichChests = 6;
constexpr int64_t clockSlack = 3;  // seconds that the game may ask too early; it doesn't ask twice

// By quality, from 1.
struct Length {
    int weight;
    int hours;
    size_t partners;
    int chests;
};
constexpr Length lengths[] = {{40, 1, 1, 1}, {32, 2, 2, 1}, {20, 4, 2, 2}, {8, 8, 3, 3}};

struct Errand {
    uint32_t chapterId = 0;
    int quality = 1;
    uint32_t taskNameId = 0;
    int refreshTimes = 0;
    int64_t resetTime = 0;
    int64_t finishTime = 0;  // 0 until it is begun
    int64_t period = 0;
    int64_t gold = 0;
    int64_t superMoney = 0;
    int64_t exp = 0;
    int baseChestNum = 0;
    int extraChestNum = 0;
    std::set<uint32_t> recommended;
    std::set<uint32_t> partners;
    STORED(Errand, chapterId, quality, taskNameId, refreshTimes, resetTime, finishTime, period, gold, superMoney, exp,
           baseChestNum, extraChestNum, recommended, partners)

    ErrandStatus status() const {
        if (finishTime == 0) return errandOffered;
        return pastMoment(finishTime - period) && now() + clockSlack < finishTime ? errandRunning : errandFinished;
    }
    bool hasExpired() const {
        return status() == errandOffered &&
               now() + clockSlack >= pastMoment(resetTime) + existing(errandRules()).expireTime * secondsAnHour;
    }
};

struct Errands {
    static constexpr const char* kind = "errands";
    std::map<uint32_t, Errand> byChapter;
    STORED(Errands, byChapter)
};

Json told(const Errand& errand) {
    const auto asKeys = [](const std::set<uint32_t>& partners) {
        Json keys = Json::object();
        for (const uint32_t partner : partners) keys[std::to_string(partner)] = 1;
        return keys;
    };
    Json keys = errand;
    keys.erase("recommended");
    keys.erase("partners");
    return with(keys, {{"status", int{errand.status()}},
                       {"extraChestNum", errand.status() == errandFinished ? errand.extraChestNum : 0},
                       {"recommendPartnerList", asKeys(errand.recommended)},
                       {"taskPartnerList", asKeys(errand.partners)}});
}

auto anyKeyOf(const auto& map) {
    require(map.size() > 0, Refused::noSuchThing);
    return std::next(map.begin(), randomBetween(0, int(map.size()) - 1))->first;
}

// It recommends partners whom the player has, and so never asks for more than there are.
Errand newOffer(Player& player, const PartnerTaskTemplate& chapter) {
    const Length& length = *drawByWeight(lengths);
    const int quality = int(&length - lengths) + 1;
    const auto* terms = seek(existing(errandRules()).qualityParamList, unsigned(quality));
    const auto scaled = [&](int base) { return int64_t(float(base) * (terms ? terms->rewardRatio : 1)); };
    Errand offer{.chapterId = chapter.tmplId,
                 .quality = quality,
                 .taskNameId = anyKeyOf(chapter.taskNameList),
                 .resetTime = now(),
                 .period = length.hours * secondsAnHour,
                 .gold = scaled(chapter.goldBase),
                 .superMoney = scaled(chapter.superMoneyBase),
                 .exp = scaled(chapter.expBase),
                 .baseChestNum = length.chests};
    std::map<uint32_t, bool> candidates;
    for (const auto& [id, partner] : player.team().partners) candidates[partner.partnerId] = true;
    if (candidates.empty()) candidates[anyKeyOf(*TemplateManager<PartnerTemplate>::getInstance())] = true;
    while (offer.recommended.size() < std::min(length.partners, candidates.size()))
        offer.recommended.insert(anyKeyOf(candidates));
    return offer;
}

const PartnerTaskTemplate& chapterOf(const Errand& errand) {
    return existing(getTemplate<PartnerTaskTemplate>(errand.chapterId));
}

Errand& askedErrand(Turn& turn, Ask ask) {
    return existing(seek(turn.me.state<Errands>().byChapter, ask.row<PartnerTaskTemplate>("chapterId").tmplId));
}

Json toldErrands(Player& player) {
    Json list = Json::array();
    for (const auto& [id, errand] : player.state<Errands>().byChapter) list.push_back(told(errand));
    return list;
}

Json listErrands(Turn& turn, Ask) {
    turn.me.requireOpen(FunctionName::partnerTask);
    auto& errands = turn.me.state<Errands>().byChapter;
    for (const auto& [id, chapter] : *TemplateManager<PartnerTaskTemplate>::getInstance())
        if (turn.me.hasWon(chapter->stageId) && (!errands.contains(id) || errands.at(id).hasExpired()))
            errands[id] = newOffer(turn.me, *chapter);
    return {{"list", toldErrands(turn.me)}};
}

Json buyAnotherOffer(Turn& turn, Ask ask) {
    Errand& errand = askedErrand(turn, ask);
    require(errand.status() == errandOffered, Refused::notNow);
    const int nth = errand.refreshTimes + 1;
    const auto& goods = existing(getTemplate<GoodsTemplate>(errandRefreshGoods(nth).value_or(0)));
    turn.me.pay(currencyName(goods.moneyType), goods.moneyValue);
    errand = newOffer(turn.me, chapterOf(errand));
    errand.refreshTimes = nth;
    return {{"partnerTask", told(errand)}};
}

Json renewOffer(Turn& turn, Ask ask) {
    Errand& errand = askedErrand(turn, ask);
    if (errand.hasExpired()) errand = newOffer(turn.me, chapterOf(errand));
    return {{"partnerTask", told(errand)}};
}

bool isAway(Player& player, uint32_t partner) {
    return std::ranges::any_of(player.state<Errands>().byChapter,
                               [partner](const auto& entry) { return entry.second.partners.contains(partner); });
}

Json startErrand(Turn& turn, Ask ask) {
    Errand& errand = askedErrand(turn, ask);
    require(errand.status() == errandOffered, Refused::notNow);
    ErrandParty party;
    for (const uint32_t tmplId : ask.numbers("partnerList", errand.recommended.size(), 1, INT32_MAX)) {
        party.strength += existing(turn.me.partnerOfKind(tmplId)).power + collectPower(turn.me);
        party.recommended += errand.recommended.contains(tmplId);
        ++party.partners;
        require(!isAway(turn.me, tmplId), partnerIsAway);
        errand.partners.insert(tmplId);
    }
    require(errand.partners.size() == errand.recommended.size(), placeIsEmpty);
    const int luck = int(errandLuck(chapterOf(errand), errand.quality, party));
    errand.extraChestNum = std::min(mostRichChests, luck / 100 + (randomBetween(1, 100) <= luck % 100));
    errand.finishTime = now() + errand.period;
    return {{"partnerTask", told(errand)}};
}

Json tellStatus(Turn& turn, Ask ask) { return {{"partnerTaskFinish", told(askedErrand(turn, ask))}}; }

Json payErrand(Turn& turn, Ask ask) {
    Errand& errand = askedErrand(turn, ask);
    require(errand.status() == errandFinished, Refused::notNow);
    const PartnerTaskTemplate& chapter = chapterOf(errand);
    const Errand done = std::exchange(errand, newOffer(turn.me, chapter));

    Json powers = Json::array();
    for (const uint32_t tmplId : done.partners) {
        Partner& partner = existing(turn.me.partnerOfKind(tmplId));
        turn.me.addExp(partner, done.exp);
        powers.push_back({{"partnerId", tmplId}, {"power", partner.power}});
    }
    Json finance = Json::array();
    for (const auto& [currency, amount] :
         {std::pair(FinanceName::gold, done.gold), std::pair(FinanceName::superMoney, done.superMoney)}) {
        turn.me.earn(currency, amount);
        finance.push_back(toldMoney(currency, amount));
    }
    Drops found;
    for (int i = 0; i < done.baseChestNum; ++i) draw(chapter.baseChestId, found);
    for (int i = 0; i < done.extraChestNum; ++i) draw(chapter.extraChestId, found);
    turn.did(Deed::errandDone);
    return {{"items", turn.me.giveItems(found)},
            {"finance", finance},
            {"powerList", powers},
            {"exp", done.exp},
            {"partnerTask", told(errand)}};
}

void addErrands(Player& player, Json& data) { data["partnerTask"] = toldErrands(player); }

}  // namespace

Feature errandsFeature() {
    return {.name = "errands",
            .operations =
                {
                    answer<MessagePartnerTaskList>(listErrands),
                    answer<MessagePartnerTaskRefresh>(buyAnotherOffer),
                    answer<MessagePartnerTaskStart>(startErrand),
                    answer<MessagePartnerTaskReward>(payErrand),
                    answer<MessagePartnerTaskExpriedUpdate>(renewOffer),
                    tell<MessagePartnerTaskStatus>(tellStatus),
                },
            .snapshot = addErrands};
}

}  // namespace server
