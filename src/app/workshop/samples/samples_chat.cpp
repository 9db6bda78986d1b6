/*
 * Fills the chat of the sample account with a short talk in three channels and opens the panel on
 * one of them, along with the player card and the blacklist. Messages and blacklist stay in the
 * account from one sample to the next, so both are filled just when they are found empty. The same
 * made-up people turn up throughout, with misty as the other side of the private talk.
 */
#include "Classes/UI/MainScene/Chat/ChatBlacklistPanelUI.h"
#include "Classes/UI/MainScene/Chat/ChatPanelUI.h"
#include "Classes/UI/MainScene/Chat/ChatPlayerInformationUI.h"
#include "Classes/UI/MainScene/Chat/events.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/chat/AccountChat.h"
#include "app/workshop/samples/samples.h"
#include "core/clock.h"

namespace {

const qd::ChatAccountInfo misty{
    .accountId = 2, .vip = 1, .level = 36, .icon = 6, .name = "Misty Tern", .guildName = "Tide Turners"};

// Messages of a channel are a minute apart, by how many it holds already: the first is at 19:02,
// the third, with two before it, at 19:04. Each channel counts for itself, so the order of calls
// within a channel is the order of the talk.
void hear(uint8_t channel, const qd::ChatAccountInfo& sender, Str text) {
    // Seconds made into milliseconds, the unit of sendTime, as are the 60'000 of a minute.
    const int64_t evening = qd::strToTime("2026-9-12 19:2:0") * 1000;
    const auto minutes = static_cast<int64_t>(account().chat().getGameChatMsgsCountByType(channel));
    account().chat().addChatMsg(
        {.type = channel, .sendTime = evening + minutes * 60'000, .content = text, .sender = sender, .target = misty});
}

// Takes plain ints to keep the calls short and narrows them, so vip and role must stay below 256
// and level below 65536.
qd::ChatAccountInfo person(qd::Id id, Str name, int level, int icon, int vip = 0, int role = 0) {
    return {.accountId = id,
            .vip = static_cast<uint8_t>(vip),
            .guildAuthority = static_cast<uint8_t>(role),
            .level = static_cast<uint16_t>(level),
            .icon = icon,
            .name = name,
            .guildName = "Tide Turners"};
}

void hearTheTown() {
    using namespace qd::ChatChannel;
    // The world channel stands for all three: if it has a single message, the guild and private
    // talks are not added either. Without this, each chat sample would repeat the whole talk.
    if (account().chat().getGameChatMsgsCountByType(world)) return;
    const auto heron = person(3, "Brass Heron", 41, 8, 3, 1);
    hear(world, person(4, "Foggy Keel", 38, 3), "Who left a Stoker in my tea kettle?");
    hear(world, person(5, "Amber Petrel", 52, 2, 5),
         "Floor 10 at last! Keep Tansy behind you and jump when the ring fills.");
    hear(world, heron,
         "Tide Turners have five bunks free. We raid at eight, we are kind to beginners and we hardly ever sing. Level "
         "20 and up, knock at the guild hall.");
    hear(world, person(6, "Sly Puffin", 47, 7), "They sing every night.");
    hear(world, person(7, "Brisk Wren", 32, 1, 2), "Only when we win. Anyone for the pier?");
    hear(guild, heron, "Old Barnacle is back on the boiler pier.");
    hear(guild, person(2, "Misty Tern", 36, 6, 1, 2), "I bring the dry socks.");
    // Built from the account itself, so that these lines carry the player's own id and name.
    const auto me = person(account().getId(), account().name, account().getLevel(), 1);
    hear(personal, misty, "Have you got any cartridges to spare? Mine went in the harbour.");
    hear(personal, me, "Again?");
    hear(personal, misty, "A Drifter took the whole crate. It waved.");
    hear(personal, me, "Floor 3 has a chest full of them.");
    hear(personal, misty, "You are a lamp in the dark. Raid at eight?");
}

// The panel gets misty's id and name for each channel, though they belong to the private one.
template <uint8_t channel>
void showChat() {
    hearTheTown();
    showFilled<ChatPanelUI>(
        [](ChatPanelUI& chat) { chat.open({.channel = channel, .id = misty.accountId, .name = misty.name}); });
}

void showBlacklist() {
    if (account().chat().getBlacklist().empty())
        for (const auto& [name, level] : {std::pair("Sly Puffin", 47), std::pair("Foggy Keel", 8)})
            account().chat().addBlacklist({.accountId = static_cast<qd::Id>(level),
                                           .vip = 2,
                                           .level = static_cast<uint16_t>(level),
                                           .iconId = 3,
                                           .name = name});
    showScreen("ChatBlacklistPanelUI");
}

}  // namespace

Samples chatSamples() {
    return {
        {"ChatPanelUI", showChat<qd::ChatChannel::world>},
        {"ChatPanelUI.guild", showChat<qd::ChatChannel::guild>},
        {"ChatPanelUI.private", showChat<qd::ChatChannel::personal>},
        {"ChatPlayerInformationUI",
         [] { showFilled<ChatPlayerInformationUI>([](auto& card) { card.refreashData(misty); }); }},
        {"ChatBlacklistPanelUI", showBlacklist},
    };
}
