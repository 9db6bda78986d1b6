// Heroes and partners: who goes into battle, and what their levels open.
#include "basics/fighters.h"

#include <algorithm>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "account/terms/chips.h"
#include "account/terms/levels.h"
#include "collection/collection.h"
#include "frame/Feature.h"
#include "proto/avatar_messages.h"
#include "proto/formation_messages.h"
#include "proto/partner_messages.h"
#include "world/instance/BattleEntranceData.h"

namespace server {

using namespace qd;

namespace {

constexpr int formationSlots = 4, lastFormation = 63, lastChipGroup = 9, lastGearPlace = 6;

// Who goes into the battles of one mode.
struct Formation {
    int number = 0;
    std::string avatarId;
    std::vector<std::string> partnerId;  // one a slot, empty for a free one
    int chipGroupId = noChipGroup;
    STORED(Formation, number, avatarId, partnerId, chipGroupId)
};

struct Formations {
    static constexpr const char* kind = "formations";
    std::map<int, Formation> byNumber;
    STORED(Formations, byNumber)
};

Json setFormation(Turn& turn, Ask ask) {
    Team& team = turn.me.team();
    if (ask.has("avatarId")) {
        const Hero& chosen = turn.me.hero(ask.id("avatarId"));
        for (auto& [gId, hero] : team.heroes) hero.status = &hero == &chosen;
    }
    for (auto& [gId, partner] : team.partners) partner.position = 0;
    std::set<int> taken;
    for (const Ask place : ask.objects("partners", formationSlots)) {
        Partner& partner = turn.me.partner(place.id("partnerId"));
        const int position = place.number("position", 1, formationSlots);
        require(partner.position == 0 && taken.insert(position).second, Refused::nonsense);
        partner.position = position;
    }
    turn.did(Deed::powerChanged);
    return {};
}

Json saveFormation(Turn& turn, Ask ask) {
    const Formation formation{ask.number("number", 0, lastFormation), ask.id("avatarId"),
                              ask.ids("partnerId", formationSlots),
                              ask.number("chipGroupId", noChipGroup, lastChipGroup)};
    if (!formation.avatarId.empty()) turn.me.hero(formation.avatarId);
    for (const std::string& gId : formation.partnerId)
        if (!gId.empty())
            require(std::ranges::count(formation.partnerId, turn.me.partner(gId).gId) == 1, Refused::nonsense);
    turn.me.state<Formations>().byNumber[formation.number] = formation;
    return {{"fightFormation", formation}};
}

Json describe(const Formations& formations) {
    Json told = Json::object();
    for (const auto& [number, formation] : formations.byNumber) told[std::to_string(number)] = formation;
    return told;
}

void tellFormations(Player& player, Json& data) { data["fightFormation"] = describe(player.state<Formations>()); }

// As long as none was saved, the fighters themselves know who goes into the stages.
Formation storyTeam(const Team& team) {
    Formation formation{.number = storyFormation, .partnerId = std::vector<std::string>(formationSlots)};
    for (const auto& [gId, hero] : team.heroes)
        if (hero.status) formation.avatarId = gId;
    for (const auto& [gId, partner] : team.partners)
        if (partner.position > 0) formation.partnerId.at(partner.position - 1) = gId;
    return formation;
}

// Puts on the piece that belongs into a place which the wearer's level has opened.
Json openPlace(Ask ask, FighterKind kind, int level, const auto& pieces, std::vector<Gear>& worn) {
    const int position = ask.number("position", 1, lastGearPlace);
    const int needed = gearOpeningLevel(kind, position);
    require(position <= int(pieces.size()) && needed > 0, Refused::noSuchThing);
    require(level >= needed, Refused::levelTooLow);
    const uint32_t tmplId = pieces[position - 1];
    if (!std::ranges::count(worn, tmplId, &Gear::tmplId)) worn.push_back({tmplId});
    return {{"position", position}, {"tmplId", tmplId}};
}

Json unlockClothes(Turn& turn, Ask ask) {
    Hero& hero = turn.me.hero(ask.id("avatarId"));
    const auto& pieces = existing(getTemplate<AvatarTemplate>(hero.tplId)).clothesList;
    const Json place = openPlace(ask, FighterKind::hero, hero.level, pieces, hero.clothes);
    return withCollectPower(turn.me, with(place, {{"avatarId", hero.gId}, {"power", turn.me.updatePower(hero)}}));
}

Json unlockPartnerEquip(Turn& turn, Ask ask) {
    Partner& partner = turn.me.partner(ask.id("partnerId"));
    const auto& pieces = existing(getTemplate<PartnerTemplate>(partner.partnerId)).equipTmplIds;
    const Json place = openPlace(ask, FighterKind::partner, partner.level, pieces, partner.equips);
    return withCollectPower(turn.me,
                            with(place, {{"partnerId", partner.gId}, {"power", turn.me.updatePower(partner)}}));
}

}  // namespace

Json takeChipsAlong(Player& player, int groupId) {
    auto& formations = player.state<Formations>();
    formations.byNumber.try_emplace(storyFormation, storyTeam(player.team()));
    for (auto& [number, formation] : formations.byNumber)
        if (formation.chipGroupId == noChipGroup) formation.chipGroupId = groupId;
    return describe(formations);
}

Feature fightersFeature() {
    return {.name = "fighters",
            .operations =
                {
                    answer<MessageSetBattleFormation>(setFormation),
                    answer<MessageBattleFormation>(saveFormation),
                    doOnce<MessageAvatarClothesUnlock>(unlockClothes),
                    doOnce<MessagePartnerEquipUnlock>(unlockPartnerEquip),
                },
            .snapshot = tellFormations};
}

}  // namespace server
