// A player's name and portrait, settings, statistics and gift codes.
#include "basics/profile.h"

#include <algorithm>
#include <cctype>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "account/names.h"
#include "basics/stages.h"
#include "frame/Feature.h"
#include "frame/dice.h"
#include "proto/profile_messages.h"
#include "proto/task_messages.h"
#include "tasks/tasks.h"

namespace server {

using namespace qd;

namespace {

constexpr int renamedLately = 318, noSuchCode = 1006, codeUsed = 1007;
constexpr size_t longestTyping = 200;

// The name.

// Whether it is the free first name is the server's to know, whatever the request says.
int priceOfNewName(const Account& account) {
    if (account.upNameStatus == 1) return 0;
    const auto& config = *ServerConfigTemplate::getInstance();
    require(now() - pastMoment(account.upNameTime) > int64_t(config.upNameCDTime) * secondsADay, renamedLately);
    const auto* goods = getTemplate<GoodsTemplate>(config.upNameCostGoodsId);
    return goods ? goods->moneyValue : 0;
}

Json changeName(Turn& turn, Ask ask) {
    Account& account = turn.me.account;
    account.name = checkedName(ask.text("newName", longestTyping), existing(getTemplate<ChatTemplate>(1)).nameLength);
    const int price = priceOfNewName(account);
    require(turn.store.takeName(Account::kind, account.name, account.gId), Refused::nameTaken);
    turn.me.pay(FinanceName::superMoney, price);
    account.upNameStatus = 0;
    account.upNameTime = now();
    return {{"name", account.name}, {"costMoney", price}, {"upNameTime", account.upNameTime}};
}

Json suggestName(Turn& turn, Ask) {
    const Json words = readServerFile("names.json");
    const auto oneOf = [](const Json& list) -> std::string { return list.at(randomBetween(0, int(list.size()) - 1)); };
    std::string name;
    for (int tries = 0; tries < 50 && (name.empty() || turn.playerNamed(name)); ++tries)
        name = oneOf(words["first"]) + " " + oneOf(words["second"]);
    return {{"name", name}};
}

// The portrait. Everybody has some; the others come with a partner.

bool hasPortrait(Player& player, const AccountIconTemplate& face) {
    return face.isDefault || player.partnerOfKind(paramOf(face.paramsObj, "partnerTmplId").getIntValue());
}

Json listPortraits(Turn& turn, Ask) {
    Json list = Json::array();
    for (const auto& [id, face] : *TemplateManager<AccountIconTemplate>::getInstance())
        if (hasPortrait(turn.me, *face))
            list.push_back({{"faceId", id}, {"choose", int(id == turn.me.account.faceNow)}});
    return {{"list", list}};
}

Json choosePortrait(Turn& turn, Ask ask) {
    const auto& face = ask.row<AccountIconTemplate>("faceId");
    require(hasPortrait(turn.me, face), Refused::noSuchThing);
    turn.me.account.faceNow = face.tmplId;
    return {{"faceId", face.tmplId}};
}

// Settings.

Json switchComments(Turn& turn, Ask ask) {
    turn.me.account.isOpenBarrage = ask.flag("isOpen");
    return {};
}

// Each code serves each player once, in capitals or not.
Json redeemGiftCode(Turn& turn, Ask ask) {
    std::string code = ask.text("cdkey", longestTyping);
    std::erase(code, ' ');
    std::ranges::transform(code, code.begin(), [](unsigned char c) { return char(std::toupper(c)); });
    const Json gifts = readServerFile("gift_codes.json");
    require(gifts.contains(code), noSuchCode);
    require(turn.me.state<GiftCodes>().used.try_emplace(code, now()).second, codeUsed);
    if (gifts[code].contains("task")) handOverTask(turn.me, gifts[code]["task"]);  // a gift cannot raise the level
    return turn.me.give(readReward(gifts[code]));
}

// Statistics: the tally of each deed that the table names. Days, stars and partners are counted as they stand, and
// elite stages are stages too; what isn't on the map is none. Stars are those that the map shows: a lamp has none.

Tally statisticOf(Player& player, Deed deed) {
    Tally tally = player.tally(deed);
    const auto& stages = player.state<Progress>().stages;
    if (deed == Deed::loggedIn) tally.ever = std::max<int64_t>(0, today() - dayOf(player.account.createTime)) + 1;
    if (deed == Deed::partnerJoined) tally.ever = int64_t(player.team().partners.size());
    if (deed == Deed::starsEarned || deed == Deed::stageWon) tally.ever = 0;
    for (const auto& [id, stage] : stages) {
        const auto* row = getTemplate<StageTemplate>(id);
        if (!row || !isOnMap(*row)) continue;
        if (deed == Deed::starsEarned && !row->isLamp()) tally.ever += stage.star;
        if (deed == Deed::stageWon) tally.ever += stage.totalTimes;
    }
    if (deed == Deed::stageWon) tally.today.add(player.tally(Deed::eliteStageWon).today.get());
    return tally;
}

Json tellStatistics(Turn& turn, Ask) {
    const auto told = [](int64_t value) { return std::min<int64_t>(value, INT32_MAX); };
    Json lines = Json::array();
    for (const StatisticsTemplate& line : StatisticsTemplateManager::getInstance()->getData()) {
        const Tally tally = statisticOf(turn.me, Deed(line.type));
        lines.push_back({{"type", line.type},
                         {"dayAccount", told(tally.today.get())},
                         {"dayMax", told(tally.mostToday.get())},
                         {"historyAccount", told(tally.ever)},
                         {"historyMax", told(tally.mostEver)}});
    }
    return {{"info", lines}};
}

}  // namespace

Feature profileFeature() {
    return {.name = "profile",
            .operations = {
                answer<MessageUpdateName>(changeName),
                answer<MessageGetRandomName>(suggestName),
                answer<MessageBarrageSwitch>(switchComments),
                answer<MessageStatisticsInfo>(tellStatistics),
                answer<MessageAccountIconList>(listPortraits),
                answer<MessageChangeAccountIcon>(choosePortrait),
                answer<MessageGiftExchange>(redeemGiftCode),
            }};
}

}  // namespace server
