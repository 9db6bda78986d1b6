#include "newcomer.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Player.h"
#include "base/files.h"

using namespace qd;

namespace {

constexpr int firstId = 1000001;  // the game numbers objects of its own from 1

Json emptyProgress(const std::string& name, int accountNumber) {
    Json account = {{"gId", "GameAccount-1-" + std::to_string(accountNumber)},
                    {"status", 1},
                    {"name", name},
                    {"level", 1},
                    {"exp", 0},
                    {"vipLevel", 0},
                    {"vipPoints", 0},
                    {"superMoney", 0},
                    {"isOpenBarrage", false},
                    {"expandTimes", 0},
                    {"upNameStatus", 1},
                    {"finance", Json::array()}};
    Json data = {{"openServerTime", now()}, {"account", account}};
    for (const char* list : {"avatars", "weapons", "items", "stages", "partners", "guide", "traders", "cost", "mails"})
        data[list] = Json::array();
    data["fightFormation"] = Json::object();
    return {{"data", data}, {"hidden", {{"nextId", firstId}, {"day", now()}, {"recovery", Json::object()}}}};
}

template <class Unlock>
void addSpell(Json& spells, unsigned spellId, const Unlock& unlock, int star, int index) {
    if (unlock.unlockQuality <= star) spells.push_back({{"spellId", spellId}, {"index", index}, {"level", 1}});
}

}  // namespace

void addAvatar(Player& player, uint32_t tmplId) {
    const auto* hero = getTemplate<AvatarTemplate>(tmplId);
    if (!hero) throw Refused{Refused::noSuchThing};
    const std::string weapon = player.newId("GameWeapon");
    player.data["weapons"].push_back({{"gId", weapon},
                                      {"owner", player.accountId()},
                                      {"weaponId", hero->specialWeaponId},
                                      {"rank", 1},
                                      {"level", 1},
                                      {"star", 0}});
    Json spells = Json::array();
    for (const auto& [id, unlock] : hero->spells) addSpell(spells, id, unlock, hero->star, unlock._index + 1);
    Json avatar = {{"gId", player.newId("GameAvatar")},
                   {"accountId", player.accountId()},
                   {"tplId", tmplId},
                   {"level", 1},
                   {"star", hero->star},
                   {"exp", 0},
                   {"status", player.data["avatars"].empty() ? 1 : 0},
                   {"generalWeaponId", ""},
                   {"specialWeaponId", weapon},
                   {"clothes", Json::array()},
                   {"spells", spells}};
    player.updatePower(avatar);
    player.data["avatars"].push_back(avatar);
}

void addPartner(Player& player, uint32_t tmplId) {
    const auto* friendly = getTemplate<PartnerTemplate>(tmplId);
    if (!friendly) throw Refused{Refused::noSuchThing};
    Json spells = Json::array();
    for (const auto& unlock : friendly->partnerSpellList)
        addSpell(spells, unlock.spellTmplId, unlock, friendly->star, int(spells.size()));
    const size_t slot = player.data["partners"].size() + 1;
    Json partner = {{"gId", player.newId("GamePartner")},
                    {"owner", player.accountId()},
                    {"partnerId", tmplId},
                    {"star", friendly->star},
                    {"level", 1},
                    {"exp", 0},
                    {"position", slot <= 4 ? slot : 0},
                    {"status", 1},
                    {"weaponId", friendly->initWeaponTmplId},
                    {"weaponRank", 1},
                    {"weaponLevel", 1},
                    {"weaponStar", 0},
                    {"equips", Json::array()},
                    {"spells", spells}};
    player.updatePower(partner);
    player.data["partners"].push_back(partner);
}

Json makeNewcomer(const std::string& name, int accountNumber, const std::string& giftsFile) {
    Player player(emptyProgress(name, accountNumber));
    const Json gifts = Json::parse(base::Files::get().readText(giftsFile));
    player.data["account"].update(gifts.value("account", Json::object()));
    player.data["stages"] = gifts.value("stages", Json::array());
    for (const auto& [currency, amount] : gifts["money"].items()) player.setMoney(currency.c_str(), amount);
    for (const uint32_t avatar : gifts["avatars"]) addAvatar(player, avatar);
    for (const uint32_t partner : gifts["partners"]) addPartner(player, partner);
    for (const auto& [item, count] : gifts["items"].items()) player.addItem(std::stoi(item), count);
    return player.toJson();
}
