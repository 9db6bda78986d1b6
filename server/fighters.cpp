// Heroes and companions: who goes into battle, and what their levels open.
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "operations.h"

using namespace qd;

namespace {

void useAvatar(Player& player, const Json& id) {
    player.find("avatars", "gId", id);
    for (Json& avatar : player.data["avatars"]) avatar["status"] = avatar["gId"] == id ? 1 : 0;
}

// The formation for the stages of the map.
Json setFormation(Player& player, const Json& ask) {
    if (ask.contains("avatarId")) useAvatar(player, ask["avatarId"]);
    for (const Json& place : ask["partners"]) player.find("partners", "gId", place["partnerId"]);
    for (Json& partner : player.data["partners"]) partner["position"] = 0;
    for (const Json& place : ask["partners"])
        player.find("partners", "gId", place["partnerId"])["position"] = place["position"];
    return Json::object();
}

Json saveFormation(Player& player, const Json& ask) {
    for (const Json& partner : ask["partnerId"])
        if (partner != "") player.find("partners", "gId", partner);
    if (ask["avatarId"] != "") player.find("avatars", "gId", ask["avatarId"]);
    const Json formation = {{"avatarId", ask["avatarId"]},
                            {"partnerId", ask["partnerId"]},
                            {"number", ask["number"]},
                            {"chipGroupId", ask["chipGroupId"]}};
    player.data["fightFormation"][ask["number"].dump()] = formation;
    return {{"fightFormation", formation}};
}

// The piece that belongs into a place which a level has opened.
template <class Pieces>
uint32_t addPiece(Json& worn, const Pieces& pieces, int position) {
    if (position < 1 || position > int(pieces.size())) throw Refused{Refused::noSuchThing};
    const uint32_t tmplId = pieces[position - 1];
    for (const Json& piece : worn)
        if (piece["tmplId"] == tmplId) return tmplId;
    worn.push_back({{"tmplId", tmplId}, {"rank", 1}, {"level", 1}});
    return tmplId;
}

Json unlockClothes(Player& player, const Json& ask) {
    Json& avatar = player.find("avatars", "gId", ask["avatarId"]);
    const auto* hero = getTemplate<AvatarTemplate>(avatar["tplId"]);
    if (!hero) throw Refused{Refused::noSuchThing};
    const uint32_t tmplId = addPiece(avatar["clothes"], hero->clothesList, ask["position"]);
    return {{"avatarId", ask["avatarId"]},
            {"position", ask["position"]},
            {"tmplId", tmplId},
            {"power", player.updatePower(avatar)}};
}

Json unlockPartnerEquip(Player& player, const Json& ask) {
    Json& partner = player.find("partners", "gId", ask["partnerId"]);
    const auto* friendly = getTemplate<PartnerTemplate>(partner["partnerId"]);
    if (!friendly) throw Refused{Refused::noSuchThing};
    const uint32_t tmplId = addPiece(partner["equips"], friendly->equipTmplIds, ask["position"]);
    return {{"partnerId", ask["partnerId"]},
            {"position", ask["position"]},
            {"tmplId", tmplId},
            {"power", player.updatePower(partner)}};
}

}  // namespace

Operations fighterOperations() {
    return {
        {223, setFormation},
        {235, unlockClothes},
        {236, unlockPartnerEquip},
        {266, saveFormation},
    };
}
