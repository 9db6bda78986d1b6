// What the players of the town say to each other, and whom they don't want to hear.
#include "chat/chat.h"

#include <algorithm>

#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "account/names.h"
#include "account/terms/chat.h"
#include "frame/Feature.h"
#include "frame/dice.h"
#include "guild/guild.h"
#include "player/townsfolk.h"
#include "proto/chat_messages.h"

namespace server {

using namespace qd;

namespace {

constexpr int blocksEnough = 220;  // a row of tpl_error.json

// A list of lines that a player follows. In the guild's, only what was said since the player came is for them.
struct Ear {
    std::string channel;
    int64_t first = 0;  // the last line before the player's time
    int64_t heard = 0;
    STORED(Ear, channel, first, heard)
};

struct Chatting {
    static constexpr const char* kind = "chatting";
    std::array<Ear, 3> ears;  // by ChatChannel
    DailyCount toTheWorld;
    int64_t lastToTheWorld = 0;
    std::vector<std::string> blocked;
    STORED(Chatting, ears, toTheWorld, lastToTheWorld, blocked)

    bool blocks(const std::string& account) const { return std::ranges::count(blocked, account) != 0; }
};

const ChatTemplate& rules() { return existing(getTemplate<ChatTemplate>(1)); }

// --- Lines ---

const std::string worldChannel = "chat/world";
std::string guildChannel(const Guild& guild) { return "chat/" + guild.gId; }
std::string personalChannel(const Player& player) { return "chat/" + player.id; }

std::string guildChannelOf(Player& player) {
    const Guild* guild = guildOf(player);
    return guild ? guildChannel(*guild) : "";
}

Json describe(Player& player) {
    const Account& account = player.account;
    const Guild* guild = guildOf(player);
    return {{"accountId", account.gId},
            {"name", account.name},
            {"level", account.level},
            {"icon", account.faceNow},
            {"vip", account.vipLevel},
            {"guildName", guild ? guild->name : ""},
            {"guildAuthority", guild ? int(roleIn(*guild, player.id)) : 0}};
}

Json lineOf(Player& speaker, const std::string& text, int64_t time = now()) {
    noteDoing(speaker, time);
    return {{"sendTime", time * 1000}, {"content", text}, {"sender", describe(speaker)}};
}

void say(Turn& turn, const std::string& channel, const Json& line) {
    turn.store.addLine(channel, line, rules().messageMax);
}

void whisper(Player& speaker, Player& listener, const std::string& text) {
    const Json line = with(lineOf(speaker, text), {{"target", describe(listener)}});
    say(speaker.turn, personalChannel(speaker), line);
    if (!listener.state<Chatting>().blocks(speaker.id)) say(listener.turn, personalChannel(listener), line);
}

// --- The made-up people ---

struct Gossip {
    static constexpr const char* kind = "gossip";
    int64_t time = 0;  // of the last line
    size_t next = 0;
    STORED(Gossip, time, next)
};

std::string fill(std::string text, const Player& listener) {
    if (const size_t at = text.find("{name}"); at != std::string::npos) text.replace(at, 6, listener.account.name);
    return text;
}

std::string oneOf(const char* list, const Player& listener) {
    const Json lines = readServerFile("gossip.json").at(list);
    return fill(lines.at(randomBetween(0, int(lines.size()) - 1)), listener);
}

// They talk all the time, but only what was said of late is worth hearing.
void gossip(Turn& turn) {
    constexpr int64_t pause = 120, mostAtOnce = 5;
    auto& talk = turn.doc<Gossip>();
    const int64_t due = std::min((now() - pastMoment(talk.time)) / pause, mostAtOnce);
    if (due <= 0) return;
    const Json lines = readServerFile("gossip.json").at("lines");
    const auto& folk = turn.townsfolk();
    for (int64_t left = due; left-- > 0; ++talk.next) {
        Player& speaker = turn.player(folk.at(randomBetween(0, int(folk.size()) - 1)));
        say(turn, worldChannel, lineOf(speaker, lines.at(talk.next % lines.size()), now() - left * pause));
    }
    talk.time = now();
}

// --- Hearing ---

int64_t lastLineOf(Turn& turn, const std::string& channel) {
    const auto newest = turn.store.linesAfter(channel, 0, 1);
    return newest.empty() ? 0 : newest.back().number;
}

Ear& earFor(Player& player, uint8_t kind) {
    const std::string channel = kind == ChatChannel::world   ? worldChannel
                                : kind == ChatChannel::guild ? guildChannelOf(player)
                                                             : personalChannel(player);
    Ear& ear = player.state<Chatting>().ears.at(kind - 1);
    if (ear.channel == channel) return ear;
    ear = {.channel = channel};
    if (kind == ChatChannel::guild && !channel.empty()) ear.first = ear.heard = lastLineOf(player.turn, channel);
    return ear;
}

Json tellNewLines(Turn& turn, Ask) {
    gossip(turn);
    Json messages = {{"sysCount", turn.me.state<Chatting>().toTheWorld.get()}};
    for (const uint8_t kind : {ChatChannel::world, ChatChannel::guild, ChatChannel::personal}) {
        Json& told = messages[std::to_string(kind)] = Json::array();
        Ear& ear = earFor(turn.me, kind);
        if (ear.channel.empty()) continue;
        for (const Store::Line& line : turn.store.linesAfter(ear.channel, ear.heard, rules().messageMax)) {
            told.push_back(line.content);
            ear.heard = line.number;
        }
    }
    return {{"messages", messages}};
}

// --- Speaking ---

void speakToTheWorld(Player& speaker, const std::string& text) {
    speaker.requireOpen(FunctionName::worldChat);
    auto& chatting = speaker.state<Chatting>();
    require(now() - pastMoment(chatting.lastToTheWorld) >= rules().worldSendInterval, Refused::notNow);
    if (chatting.toTheWorld.get() >= rules().worldFreeCount)
        speaker.pay(FinanceName::superMoney, existing(getTemplate<GoodsTemplate>(rules().worldCostGoodsId)).moneyValue);
    chatting.toTheWorld.add();
    chatting.lastToTheWorld = now();
    say(speaker.turn, worldChannel, lineOf(speaker, text));
}

void speakTo(Player& speaker, Player& listener, const std::string& text) {
    require(&speaker != &listener, Refused::nonsense);
    whisper(speaker, listener, text);
    if (listener.account.isTownsfolk) whisper(listener, speaker, oneOf("answers", speaker));
}

Json speak(Turn& turn, Ask ask) {
    const int kind = ask.number("type", ChatChannel::world, ChatChannel::personal);
    const std::string text = ask.text("content", longestChatMessage);
    require(text.find_first_not_of(' ') != std::string::npos, Refused::nonsense);
    if (kind == ChatChannel::world) speakToTheWorld(turn.me, text);
    if (kind == ChatChannel::guild) say(turn, guildChannel(myGuild(turn)), lineOf(turn.me, text));
    if (kind == ChatChannel::personal) speakTo(turn.me, turn.player(ask.id("destAccountId")), text);
    return {{"type", kind}};
}

// --- The blacklist ---

Json describeBlocked(Player& player) {
    const Account& account = player.account;
    return {{"name", account.name}, {"level", account.level}, {"vip", account.vipLevel}, {"iconId", account.faceNow}};
}

Json block(Turn& turn, Ask ask) {
    Player& player = turn.player(ask.id("destAccountId"));
    auto& blocked = turn.me.state<Chatting>().blocked;
    require(&player != &turn.me && !std::ranges::count(blocked, player.id), Refused::noSuchThing);
    require(int(blocked.size()) < rules().blacklistMax, blocksEnough);
    blocked.push_back(player.id);
    return with(describeBlocked(player), {{"destAccountId", player.id}});
}

Json unblock(Turn& turn, Ask ask) {
    const std::string id = ask.id("destAccountId");
    require(std::erase(turn.me.state<Chatting>().blocked, id) != 0, Refused::noSuchThing);
    return {{"destAccountId", id}};
}

// A game that begins has heard nothing yet.
void tellChat(Player& player, Json& data) {
    auto& chatting = player.state<Chatting>();
    for (Ear& ear : chatting.ears) ear.heard = ear.first;
    Json& blacklist = data["blacklist"] = Json::array();
    for (const std::string& id : chatting.blocked)
        blacklist.push_back(with(describeBlocked(player.turn.player(id)), {{"accountId", id}}));
    data["chatSystemCount"] = chatting.toTheWorld.get();
}

}  // namespace

void welcomeToTalk(Player& newcomer, const Guild& guild) {
    if (newcomer.account.isTownsfolk) return;
    newcomer.state<Chatting>().ears.at(ChatChannel::guild - 1) = {};
    earFor(newcomer, ChatChannel::guild);
    Turn& turn = newcomer.turn;
    const std::vector<std::string> mates = folkIn(turn, guild);
    if (mates.empty()) return;
    Player& mate = turn.player(mates.at(randomBetween(0, int(mates.size()) - 1)));
    say(turn, guildChannel(guild), lineOf(mate, oneOf("greetings", newcomer)));
}

void endTalk(Turn& turn, const Guild& guild) { turn.store.eraseLines(guildChannel(guild)); }

Feature chatFeature() {
    return {.name = "chat",
            .operations =
                {
                    answer<MessageChatSendMsg>(speak),
                    answer<MessageChatGetMsgList>(tellNewLines),
                    answer<MessageChatAddBlacklist>(block),
                    answer<MessageChatDeleteBlacklist>(unblock),
                },
            .snapshot = tellChat};
}

}  // namespace server
