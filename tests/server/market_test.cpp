// The bag and the mail.
#include "InTown.h"
#include "mail/mail.h"
#include "wire.h"

namespace server {
namespace {

// Covers selling, composing and the mail: each gift is paid once, to its receiver, and a request
// that can't be done whole changes nothing. Tests put letters into the box with sendMail, then use
// newestMail to find the last one and its id for the requests that follow. Limits are tried from
// both sides, in hours for a letter's life and in numbers for the box, the cabinet and the size of
// a login.
constexpr int sell = 212, compose = 238, getMail = 245, readMail = 246, takeMail = 247;

// Letters are listed from the oldest to the newest, so the last one is the one just sent.
Json newestMail(InTown& town) { return town.ask(getMail)["mails"].back(); }
Json newestMailsId(InTown& town) { return {{"mailId", newestMail(town)["gId"]}}; }

INSTANTIATE_TEST_SUITE_P(Market, Spoilt,
                         testing::Values(Good{sell, R"({"equips": [], "props": [{"gId": "$2001", "count": 2}]})"},
                                         Good{compose, R"({"composeId": 1})"},
                                         Good{.op = readMail, .moreKeys = newestMailsId},
                                         Good{.op = takeMail, .moreKeys = newestMailsId}));

TEST_F(InTown, aSaleOrRecipeThatCannotBeDoneWholeChangesNothing) {
    // Leaves exactly 99 gold, too little for recipe 1.
    act([](Turn& turn) { turn.me.pay("gold", turn.me.money("gold") - 99); });
    const std::string before = stored();
    // 65 of $2001 are too many, and so are 64 when the same pile is also named under equips. In
    // the fourth case the first item could be sold and the second can't; selling the first alone
    // would show in the store.
    const std::tuple<int, const char*, int> cases[] = {
        {sell, R"({"equips": [], "props": [{"gId": "$2001", "count": 0}]})", Refused::nonsense},
        {sell, R"({"equips": [], "props": [{"gId": "$2001", "count": 65}]})", Refused::missingMaterials},
        {sell, R"({"equips": ["$2001"], "props": [{"gId": "$2001", "count": 64}]})", Refused::missingMaterials},
        {sell, R"({"equips": [], "props": [{"gId": "$2001", "count": 1}, {"gId": "$1001", "count": 1}]})", 440},
        {compose, R"({"composeId": 1})", Refused::notEnoughGold},
        {compose, R"({"composeId": 3})", Refused::missingMaterials},
    };
    for (const auto& [op, keys, error] : cases) EXPECT_EQ(refusal(op, keys), error) << keys;
    EXPECT_EQ(stored(), before);
}

TEST_F(InTown, aMailIsPaidOnceToItsReceiverWhileItLasts) {
    constexpr int gone = 450;
    // Returns the id at once, while the letter is still the newest, so that both letters can be
    // told apart later.
    const auto send = [this] {
        act([](Turn& turn) {
            sendMail(turn.me, {.title = "Pay", .gift = {{{"gold", 7}, {"superMoney", 2}}}, .days = 1});
        });
        EXPECT_EQ(newestMail(*this)["superMoney"], 2);
        return newestMailsId(*this).dump();
    };
    const int64_t gold = money("gold");
    const std::string first = send();
    const std::string second = send();
    // To a stranger the letter is simply gone, the same answer as for one that was taken or ran
    // out.
    EXPECT_EQ(askAs(other, takeMail, first)["err"], -gone);
    EXPECT_EQ(refusal(readMail, second), 0);
    EXPECT_EQ(newestMail(*this)["status"], 2);
    // At exactly 24 hours a letter of one day can still be taken; an hour later it can't.
    passHours(24);
    EXPECT_EQ(refusal(takeMail, first), 0);
    EXPECT_EQ(refusal(takeMail, first), gone);
    passHours(1);
    EXPECT_EQ(refusal(takeMail, second), gone);
    EXPECT_NE(newestMail(*this)["title"], "Pay");
    // Just one of the two gifts of 7 was paid, in spite of four attempts.
    EXPECT_EQ(money("gold"), gold + 7);
}

TEST_F(InTown, aStoryCanBeReadAgainAfterItsGiftWasTaken) {
    act([](Turn& turn) { sendMail(turn.me, {.title = "My hat", .gift = {{{"gold", 7}}}, .isStory = true}); });
    const std::string mail = newestMailsId(*this).dump();
    EXPECT_EQ(ask(takeMail, mail)["mailId"], "") << "the game must not put it away";
    EXPECT_EQ(newestMail(*this)["title"], "My hat");
    // The story stays, but its gift is no longer shown and can't be taken again.
    EXPECT_FALSE(newestMail(*this).contains("finance"));
    EXPECT_EQ(newestMail(*this)["status"], 2);
    EXPECT_NE(refusal(takeMail, mail), 0);
}

TEST_F(InTown, chipsWaitInTheirMailUntilTheCabinetHasRoom) {
    const int owned = count(3006);
    act([](Turn& turn) { sendMail(turn.me, {.gift = {.items = {{3006, 361}}}}); });
    const std::string mail = newestMailsId(*this).dump();
    // The refusal must leave the letter and its whole gift in place.
    EXPECT_EQ(refusal(takeMail, mail), 475);
    // After this request the same letter can be taken, with its 361 chips complete.
    EXPECT_EQ(refusal(336), 0);
    EXPECT_EQ(refusal(takeMail, mail), 0);
    EXPECT_EQ(count(3006), owned + 361);
}

TEST_F(InTown, aFullMailBoxKeepsItsGifts) {
    act([](Turn& turn) {
        for (int count = 0; count < 300; ++count) sendMail(turn.me, {.title = "News"});
    });
    const Json mails = ask(getMail)["mails"];
    // Of 300 letters 200 remain. The welcome is older than the news, yet it stays first, so the
    // box doesn't just drop the oldest.
    EXPECT_EQ(mails.size(), 200u);
    EXPECT_EQ(mails[0]["title"], "Welcome to Lanternport");
}

// The worst that others may write to her, beside the fullest cabinet: letters that nothing makes shorter.
TEST_F(InTown, aFullMailBoxFitsIntoALogin) {
    constexpr size_t longestReply = 102399;
    base::Random luck;
    const auto write = [&luck](int letters) {
        std::string text;
        for (; letters > 0; --letters) {
            // Gives 0x4E00 to 0x9DFF, a range in which each letter takes three bytes in UTF-8. For
            // example 0x4E00 becomes E4 B8 80.
            const uint32_t letter = 0x4E00 + luck.next() % 0x5000;
            for (const uint32_t byte : {0xE0 | letter >> 12, 0x80 | (letter >> 6 & 63), 0x80 | (letter & 63)})
                text += char(byte);
        }
        return text;
    };
    act([&](Turn& turn) {
        turn.me.giveItems({{3026, 2300}});
        // A title of 24 letters and a text of 200 make 672 bytes, so 200 such letters come to
        // 134,400. That is more than longestReply, and packReply has to bring it below.
        for (int count = 0; count < 200; ++count) sendMail(turn.me, {.title = write(24), .text = write(200)});
    });
    const Json snapshot = ask(202);
    EXPECT_LT(packReply(snapshot).size(), longestReply);
    EXPECT_EQ(snapshot["data"]["mails"][0]["title"], "Welcome to Lanternport") << "it has a gift";
}

}  // namespace
}  // namespace server
