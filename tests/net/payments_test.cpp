// What has been paid for reaches the player, also when nobody tells the game that it is there.
#include "Classes/Template/IpTemplate.h"
#include "Road.h"
#include "account/events.h"
#include "net/SDKHelper.h"
#include "proto/payment_messages.h"

namespace {

constexpr int hundredGems = 2;

TEST_F(Road, gemsAreThereAlsoWhenTheShopsAnswerIsLost) {
    enter();
    ipTemplate.storeUrl = "http://127.0.0.1:" + std::to_string(relay.getPort()) + "/store";
    relay.behave([](const Exchange& exchange) {
        const std::string answer = Relay::passOn(exchange);
        return exchange.path == "/store" ? "" : answer;
    });
    const uint64_t gems = account().getSuperMoney();
    PlayMoneySDKHelper().pay({.tmplId = hundredGems});
    client.settle();
    EXPECT_EQ(account().getSuperMoney(), gems + 200) << "the first purchase counts twice";
    EXPECT_EQ(client.complaints.size(), 1u);
    expectAgreement();
}

TEST_F(Road, whatThePlatformHasBeenPaidIsAskedForUntilItIsThere) {
    enter();
    hear({qd::ev::frequencyServerRechargeMsg.name});
    PublisherAndroidSDKHelper sdk;
    sdk.payCB(12);  // given up
    client.passTime(60);
    EXPECT_EQ(heard.size(), 0u);
    sdk.payCB(11);
    client.passTime(6);
    EXPECT_EQ(heard.size(), 1u);
}

}  // namespace
