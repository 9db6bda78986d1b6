// A player's name and portrait, settings, statistics and gift codes.
#include <algorithm>
#include <cctype>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "operations.h"

using namespace qd;

namespace {

constexpr int64_t secondsADay = 86400;

// --- The name ---

std::string checkedName(const std::string& typed) {
    const size_t first = typed.find_first_not_of(' ');
    if (first == std::string::npos) throw Refused{Refused::noName};
    const std::string name = typed.substr(first, typed.find_last_not_of(' ') + 1 - first);
    if (std::ranges::any_of(name, [](unsigned char c) { return std::iscntrl(c); })) throw Refused{Refused::noName};
    const auto beginsLetter = [](unsigned char c) { return (c & 0xC0) != 0x80; };
    if (std::ranges::count_if(name, beginsLetter) > getTemplate<ChatTemplate>(1)->nameLength)
        throw Refused{Refused::nameTooLong};
    return name;
}

// Whether it is the free first name is the server's to know, whatever the request says.
int priceOfNewName(const Json& account) {
    if (account["upNameStatus"] == 1) return 0;
    const auto& config = *ServerConfigTemplate::getInstance();
    if (now() - account.value("upNameTime", int64_t(0)) <= int64_t(config.upNameCDTime) * secondsADay)
        throw Refused{Refused::renamedLately};
    const auto* goods = getTemplate<GoodsTemplate>(config.upNameCostGoodsId);
    return goods ? goods->moneyValue : 0;
}

Json changeName(Player& player, const Json& ask) {
    const std::string name = checkedName(ask["newName"]);
    const int price = priceOfNewName(player.data["account"]);
    player.pay("superMoney", price);
    player.data["account"].update({{"name", name}, {"upNameStatus", 0}, {"upNameTime", now()}});
    return {{"name", name}, {"costMoney", price}, {"upNameTime", player.data["account"]["upNameTime"]}};
}

Json suggestName(Player&, const Json&) {
    const Json words = readServerFile("names.json");
    const auto oneOf = [](const Json& list) -> std::string { return list.at(randomBetween(0, int(list.size()) - 1)); };
    return {{"name", oneOf(words["first"]) + " " + oneOf(words["second"])}};
}

// --- The portrait ---

// Everybody has some; the others come with a partner.
bool hasPortrait(Player& player, const AccountIconTemplate& face) {
    const int partner = paramOf(face.paramsObj, "partnerTmplId").getIntValue();
    return face.isDefault || player.seek("partners", "partnerId", partner);
}

Json listPortraits(Player& player, const Json&) {
    Json list = Json::array();
    for (const auto& [id, face] : *TemplateManager<AccountIconTemplate>::getInstance())
        if (hasPortrait(player, *face)) list.push_back({{"faceId", id}, {"choose", int(id == player.portrait())}});
    return {{"list", list}};
}

Json choosePortrait(Player& player, const Json& ask) {
    const auto* face = getTemplate<AccountIconTemplate>(ask["faceId"]);
    if (!face || !hasPortrait(player, *face)) throw Refused{Refused::noSuchThing};
    player.data["faceNow"] = face->tmplId;
    return {{"faceId", face->tmplId}};
}

// --- Settings ---

Json switchComments(Player& player, const Json& ask) {
    player.data["account"]["isOpenBarrage"] = ask["isOpen"].get<bool>();
    return Json::object();
}

// Each code serves each player once, in capitals or not.
Json redeemGiftCode(Player& player, const Json& ask) {
    std::string code = ask["cdkey"];
    std::erase(code, ' ');
    std::ranges::transform(code, code.begin(), [](unsigned char c) { return char(std::toupper(c)); });
    const Json gifts = readServerFile("gift_codes.json");
    if (!gifts.contains(code)) throw Refused{Refused::noSuchCode};
    if (player.hidden["giftCodes"].contains(code)) throw Refused{Refused::codeUsed};
    player.hidden["giftCodes"][code] = now();

    Json reply = {{"items", Json::array()}, {"finance", Json::array()}};
    for (const auto& [item, count] : gifts[code]["items"].items())
        reply["items"].push_back(player.addItem(std::stoi(item), count));
    for (const auto& [currency, amount] : gifts[code]["money"].items()) {
        player.earn(currency.c_str(), amount);
        if (currency == "superMoney")
            reply["superMoney"] = amount;
        else
            reply["finance"].push_back({{"type", getMoneyTmplIdByTypeName(currency)}, {"value", amount}});
    }
    return reply;
}

// --- Statistics ---

int64_t sumOf(const Json& records, const char* key) {
    int64_t sum = 0;
    for (const Json& record : records) sum += record[key].get<int64_t>();
    return sum;
}

// By the types of the statistics table. No maxima are kept.
Json statistics(Player& player, const Json&) {
    enum Type { days = 1, stagesWon = 3, stars, goldSpent, partners };
    const auto line = [](Type type, int64_t ever, int64_t today = 0) {
        const int64_t told = std::min<int64_t>(ever, INT32_MAX);
        return Json{{"type", type}, {"dayAccount", today}, {"dayMax", 0}, {"historyAccount", told}, {"historyMax", 0}};
    };
    const Json& stages = player.data["stages"];
    return {{"info", Json::array({
                         line(days, (now() - player.data["openServerTime"].get<int64_t>()) / secondsADay + 1),
                         line(stagesWon, sumOf(stages, "totalTimes"), sumOf(stages, "todayTimes")),
                         line(stars, sumOf(stages, "star")),
                         line(goldSpent, player.hidden.value("goldSpent", int64_t(0))),
                         line(partners, int64_t(player.data["partners"].size())),
                     })}};
}

}  // namespace

Operations profileOperations() {
    return {
        {242, changeName},    {244, suggestName},    {300, switchComments},  {302, statistics},
        {315, listPortraits}, {316, choosePortrait}, {2039, redeemGiftCode},
    };
}
