// The town's speaking tubes.
#include "Classes/UI/MainScene/Chat/ChatPanelUI.h"
#include "Classes/UI/MainScene/Chat/events.h"
#include "Classes/UI/MainScene/Chat/read_messages.h"
#include "Pages.h"
#include "account/chat/AccountChat.h"
#include "frame/Turn.h"

using testing::Contains;
using testing::Not;
using testing::StartsWith;

namespace {

struct Chat : Pages {
    static constexpr qd::Id puffin = 77, heron = 78;

    void hearFrom(qd::Id who, uint8_t channel, const std::string& words, int second = 0) {
        account().chat().addChatMsg({.type = channel,
                                     .sendTime = clock.startMs + second * 1000,
                                     .content = words,
                                     .sender = {.accountId = who, .name = "Somebody"}});
    }
    Node* listen(uint8_t channel) {
        return open<ChatPanelUI>([=](auto& tubes) { tubes.open({.channel = channel}); });
    }
};

TEST_F(Chat, TenWordsADayAreFreeAndTheNextOnesAskForTheirPrice) {
    Node* tubes = listen(qd::ChatChannel::world);
    pass();
    for (int word = 1; word <= 12; ++word) {
        SCOPED_TRACE(word);
        later(11);  // the tube has to cool down
        const uint64_t gems = account().getSuperMoney();
        tubes->getChild<TextField>("panelWorld/textFieldBg/textField")->setString("Fog!");
        touch(tubes, "panelWorld/btnSend");
        if (word <= 10) {
            EXPECT_EQ(asked(), "");
            EXPECT_EQ(account().getSuperMoney(), gems);
            continue;
        }
        const std::string question = asked();
        EXPECT_THAT(question, StartsWith("Talking to the town costs"));
        agree();
        EXPECT_EQ(gems - account().getSuperMoney(), numberIn(question));
    }
}

TEST_F(Chat, WhoeverIsBlockedIsHeardNoMore) {
    hearFrom(puffin, qd::ChatChannel::world, "Buy my umbrellas");
    hearFrom(heron, qd::ChatChannel::world, "Fog on Thursday");
    account().chat().addBlacklist({.accountId = puffin});
    hearFrom(puffin, qd::ChatChannel::world, "Cheap umbrellas");
    const auto words = textsIn(listen(qd::ChatChannel::world));
    EXPECT_THAT(words, Contains("Fog on Thursday"));
    EXPECT_THAT(words, Not(Contains(testing::HasSubstr("umbrellas"))));
}

TEST_F(Chat, AWhisperGoesToWhomItWasBegunFor) {
    qd::Id cook = 0;
    server->getTown().act(account().getStringId(),
                          [&](server::Turn& turn) { cook = qd::GameObject::getObjectId(turn.townsfolk().front()); });
    constexpr const char* field = "panelPrivate/textFieldBg/textField";
    const ChatRequest toTheCook{.channel = qd::ChatChannel::personal, .id = cook, .name = "The cook"};
    const auto listenToTheCook = [&] { return open<ChatPanelUI>([&](auto& tubes) { tubes.open(toTheCook); }); };
    Node* tubes = listenToTheCook();
    tubes->getChild<TextField>(field)->setString("Is there soup?");
    touch(tubes, "ImgChatBg/btnChatClose");
    pass(1);
    tubes = listenToTheCook();
    EXPECT_EQ(tubes->getChild<TextField>(field)->getString(), "Is there soup?");

    hearFrom(heron, qd::ChatChannel::personal, "Fresh rolls!", -1);
    touch(tubes, "ImgChatBg/menu/btnWorld");
    touch(tubes, "ImgChatBg/menu/btnPrivate");
    touch(tubes, "panelPrivate/btnSend");
    EXPECT_EQ(tubes->getChild<TextField>(field)->getString(), "");
    net().getChatMsg();
    pass();
    const auto whispers = account().chat().getGameChatMsgList(qd::ChatChannel::personal);
    EXPECT_EQ(whispers.back()->partnerOf(account().getId()).accountId, cook) << "who answers";
}

TEST_F(Chat, WhatWasReadIsntNewAfterTheNextLogin) {
    const auto whisper = [this](int second) {
        hearFrom(heron, qd::ChatChannel::personal, "Raid at eight?", second);
        recallRead();
    };
    whisper(0);
    EXPECT_TRUE(isChatWaiting());
    listen(qd::ChatChannel::personal);
    EXPECT_FALSE(isChatWaiting());
    screens.hideAll();
    logIn();
    whisper(0);
    EXPECT_FALSE(isChatWaiting());
    whisper(1);
    EXPECT_TRUE(isChatWaiting());
}

}  // namespace
