// The chat with three full channels of the longest lines. Limit: a frame.
#include "account/terms/chat.h"

#include <benchmark/benchmark.h>

#include "../rounds.h"
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/UI/MainScene/Chat/ChatPanelUI.h"
#include "Classes/UI/player.h"
#include "OpenGame.h"
#include "account/GameAccount.h"
#include "account/chat/AccountChat.h"

namespace {

struct TalkativeTown : OpenGame {
    TalkativeTown() {
        std::string longest;
        while (longest.size() < size_t(qd::longestChatMessage)) longest += "Lanterns and ladders ";
        longest.resize(qd::longestChatMessage);
        for (const uint8_t channel : {qd::ChatChannel::world, qd::ChatChannel::guild, qd::ChatChannel::personal})
            for (int line = 0; line < qd::AccountChat::getChatTemplate()->messageMax; ++line)
                account().chat().addChatMsg({.type = channel,
                                             .sendTime = line * 1000,
                                             .content = longest,
                                             .sender = {.accountId = 7, .level = 30}});
    }
};

void openChat(benchmark::State& state) {
    TalkativeTown town;
    town.open("ChatPanelUI");
    for (auto _ : state) town.open("ChatPanelUI");
    state.counters["limit_ms"] = 16;
}
BENCHMARK(openChat)->Iterations(rounds(20))->Unit(benchmark::kMillisecond);

void changeChannel(benchmark::State& state) {
    TalkativeTown town;
    auto& chat = static_cast<ChatPanelUI&>(town.open("ChatPanelUI"));
    uint8_t channel = 0;
    for (auto _ : state) {
        chat.refreashData(1 + channel++ % 3);
        town.draw();
    }
    state.counters["limit_ms"] = 16;
}
BENCHMARK(changeChannel)->Iterations(rounds(60))->Unit(benchmark::kMillisecond);

void scrollChat(benchmark::State& state) {
    TalkativeTown town;
    KLWidget& chat = town.open("ChatPanelUI");
    TableView* list = nullptr;
    for (Node* child : chat.getChild<Node>("ImgChatBg/tableViewBg")->getChildren())
        if (auto* table = dynamic_cast<TableView*>(child)) list = table;
    float offset = 0;
    for (auto _ : state) {
        list->setContentOffset({0, offset -= 40});
        town.draw();
    }
    state.counters["limit_ms"] = 16;
}
BENCHMARK(scrollChat)->Iterations(rounds(100))->Unit(benchmark::kMillisecond);

}  // namespace
