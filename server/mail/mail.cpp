// The players' mail boxes.
#include "mail/mail.h"

#include <algorithm>
#include <deque>
#include <ranges>

#include "Classes/Template/AccountTemplate.h"
#include "account/names.h"
#include "activities/contests.h"
#include "bag/bag.h"
#include "frame/Feature.h"
#include "guild/guild.h"
#include "modes/tower.h"
#include "proto/mail_messages.h"

namespace server {
namespace {

constexpr int mailIsGone = 450;  // a row of tpl_error.json
constexpr size_t mostMails = 200;

struct Mail {
    std::string gId;
    Letter letter;
    int64_t sendTime = 0;
    bool isRead = false;
    STORED(Mail, gId, letter, sendTime, isRead)

    int64_t lastSecond() const { return sendTime + letter.days * secondsADay; }
    bool isTooOld() const { return lastSecond() < now(); }
    bool hasGift() const { return !letter.gift.money.empty() || !letter.gift.items.empty(); }
};

struct Mailbox {
    static constexpr const char* kind = "mailbox";
    std::vector<Mail> mails;  // the oldest first
    STORED(Mailbox, mails)
};

// --- Telling ---

Json describe(const Mail& mail) {
    Json told = {{"gId", mail.gId},
                 {"src", mail.letter.from},
                 {"title", mail.letter.title},
                 {"content", mail.letter.text},
                 {"type", mail.letter.type},
                 {"status", mail.isRead ? 2 : 1},
                 {"sendTime", mail.sendTime},
                 {"delTime", mail.lastSecond()},
                 {"items", toList(mail.letter.gift.items)}};
    for (const auto& [currency, amount] : mail.letter.gift.money) {
        if (currency == qd::FinanceName::superMoney)
            told["superMoney"] = amount;
        else
            told["finance"].push_back(toldMoney(currency, amount));
    }
    return told;
}

// Old mails are only left out here: a poll must change nothing. So are the oldest letters without a gift when all would
// make the reply longer than the game takes.
void tellMails(Player& player, Json& data) {
    constexpr size_t mostText = 75'000;
    // Whoever has won the last contests, was in a guild that has ended, or left a chest in the tower is written to
    // first.
    todaysContests(player.turn);
    endIfOver(player.turn, player.state<Membership>().guild);
    sendLeftChest(player);
    std::deque<Json> told;
    size_t text = 0;
    for (const Mail& mail : player.state<Mailbox>().mails | std::views::reverse) {
        if (mail.isTooOld()) continue;
        text += mail.letter.title.size() + mail.letter.text.size();
        if (mail.hasGift() || text <= mostText) told.push_front(describe(mail));
    }
    data["mails"] = told;
}

// --- Answers ---

Json getMail(Turn& turn, Ask) {
    Json reply = {{"dest", toTheWorld}};
    tellMails(turn.me, reply);
    return reply;
}

std::vector<Mail>::iterator askedMail(Mailbox& box, Ask ask) {
    const auto mail = std::ranges::find(box.mails, ask.id("mailId"), &Mail::gId);
    require(mail != box.mails.end() && !mail->isTooOld(), mailIsGone);
    return mail;
}

Json readMail(Turn& turn, Ask ask) {
    Mail& mail = *askedMail(turn.me.state<Mailbox>(), ask);
    mail.isRead = true;
    return {{"dest", toTheWorld}, {"mailId", mail.gId}};
}

// The answer names the letter that goes with its gift. One that tells a story stays, and the next answer brings it
// empty. What passes an item's cap is lost; the game has warned of that.
Json takeAttachment(Turn& turn, Ask ask) {
    Mailbox& box = turn.me.state<Mailbox>();
    const auto place = askedMail(box, ask);
    const Mail mail = *place;
    require(mail.hasGift(), mailIsGone);
    requireRoomForChips(turn.me, mail.letter.gift.items);
    if (mail.letter.isStory) {
        place->letter.gift = {};
        place->isRead = true;
    } else {
        box.mails.erase(place);
    }
    return with(turn.me.give(mail.letter.gift),
                {{"dest", toTheWorld}, {"mailId", mail.letter.isStory ? "" : mail.gId}});
}

void sendWritten(Player& player, const Json& letters, bool areStories) {
    for (const Json& written : letters) {
        Letter letter = with(written, {{"gift", Json::object()}});
        letter.gift = readReward(written.value("gift", Json::object()));
        letter.isStory = areStories;
        sendMail(player, letter);
    }
}

// The "mails" of newcomer.json and the like.
void sendFirstMails(Player& player, const Json& gifts) {
    sendWritten(player, gifts.value("mails", Json::array()), false);
}

// After the first win of a stage of letters.json somebody writes.
void sendThanks(Player& player, const Done& done) {
    if (done.deed != Deed::stageWon && done.deed != Deed::eliteStageWon) return;
    if (player.stage(done.subject).totalTimes != 1) return;
    for (const Json& stage : readServerFile("letters.json"))
        if (stage.at("stage") == done.subject) sendWritten(player, stage.at("mails"), true);
}

}  // namespace

void sendMail(Player& player, const Letter& letter) {
    if (player.account.isTownsfolk) return;
    std::vector<Mail>& mails = player.state<Mailbox>().mails;
    if (mails.size() >= mostMails) std::erase_if(mails, &Mail::isTooOld);  // not before: the clock may be wrong
    if (mails.size() >= mostMails) {
        const auto plain = std::ranges::find(mails, false, &Mail::hasGift);
        mails.erase(plain != mails.end() ? plain : mails.begin());
    }
    mails.push_back({player.turn.newId("GameMail"), letter, now()});
    mails.back().letter.gift.exp = 0;
}

Feature mailFeature() {
    return {.name = "mail",
            .operations =
                {
                    tell<qd::MessageMail>(getMail),
                    answer<qd::MessageReadMail>(readMail),
                    answer<qd::MeaasgeGetAttachment>(takeAttachment),
                },
            .snapshot = tellMails,
            .onDeed = sendThanks,
            .welcome = sendFirstMails};
}

}  // namespace server
