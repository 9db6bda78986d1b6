/*
 * Pins down the exact text of requests and what is read out of replies. Requests go from a typed
 * message, filled by a small lambda, through the fixture's helper to one string that is compared
 * whole, so order of keys, quotes and left-out fields all count. Replies go the other way, from
 * literal JSON through createFormJson, readReply or a list reader into fields, with missing,
 * wrongly typed, repeated and too large values mixed in. The session values set by the fixture's
 * world show up in the expected strings, so both must change together.
 */
#include <gmock/gmock.h>

#include "base/clock.h"
#include "base/md5.h"
#include "core/GameObjectManager.h"
#include "core/lines.h"
#include "proto/MessageGameInit.h"
#include "proto/avatar_messages.h"
#include "proto/counter_messages.h"
#include "proto/formation_messages.h"
#include "proto/login_messages.h"
#include "proto/op_names.h"
#include "proto/replies.h"
#include "proto/stage_messages.h"
#include "world/GameWorld.h"

using namespace qd;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;
using testing::UnorderedElementsAre;

namespace {

// The numbers are the server and a serial number, and they return in the texts below: this one is
// written as "GameAccount-7-1", the next as "GameAvatar-7-2". Changing one here breaks the
// literals.
const Id account = GameObject::buildGameObjectId(ObjectKind::Account, 7, 1);
const Id avatar = GameObject::buildGameObjectId(ObjectKind::Avatar, 7, 2);
const Id partner = GameObject::buildGameObjectId(ObjectKind::Partner, 7, 3);

class Messages : public testing::Test {
 protected:
    // The world is a member, so it is fully built before this body runs and its address can be
    // handed out. The values are short on purpose, as they are repeated in the expected texts;
    // "socket-1" shows up in the socket frame alone.
    Messages() {
        GameWorld::setInstance(&world);
        world.passportId = "P";
        world.sid = "S";
        world.serverId = 7;
        world.socketSession = "socket-1";
    }

    // A request from the account, as it is sent.
    template <class M>
    static std::string sent(const std::function<void(M&)>& fill = {}) {
        // The session fields are copied before the lambda runs, so what a test sets itself has the
        // last word.
        const auto message = M::create(MessageType::request, account);
        message->copySessionFields();
        if (fill) fill(*message);
        return message->toJsonString();
    }

    GameWorld world{std::make_unique<MessageScheduler>(std::make_unique<GeneralGameMessageDeliverer>())};
};

// The object is left open: the caller adds further fields and the closing brace, as in
// envelope(12345) + "}".
std::string envelope(int op) {
    return R"({"op":)" + std::to_string(op) + R"(,"passportId":"P","sid":"S","svrId":7,"dest":"GameAccount-7-1")";
}

TEST_F(Messages, requestsSayExactlyThis) {
    // Here stageId stands before dest, so envelope() can't serve as the beginning. This text is
    // left open too.
    const std::string head204 =
        R"({"op":204,"passportId":"P","sid":"S","svrId":7,"stageId":5,"dest":"GameAccount-7-1",)"
        R"("avatarId":"GameAvatar-7-2")";
    // An actType of -1 stands for none: start(0, -1) ends after the avatar, while start(7, 2) adds
    // the actId and a nested context holding the actType.
    const auto start = [](uint32_t actId, int actType) {
        return sent<MessageGameInstance>([=](auto& m) {
            m.stageId = 5, m.destId = account, m.avatarId = avatar, m.actId = actId, m.actType = actType;
        });
    };
    // Some rows are there for an edge. The tmplId 4294967295 must come out unsigned. The battle
    // formation of op 223 leaves out an empty place but keeps the numbers of the others, so "P3"
    // stays at position 3, whereas op 266 writes the empty string in its place.
    const std::pair<std::string, std::string> cases[] = {
        {sent<MessageFightHeartBeat>(), envelope(12345) + "}"},
        {sent<MessageGameInit>(), R"({"op":202,"passportId":"P","sid":"S","svrId":7})"},
        {start(0, -1), head204 + "}"},
        {start(7, 2), head204 + R"(,"actId":7,"context":{"actType":2}})"},
        {sent<MessageGameInstanceEnd>([](auto& m) {
             m.destId = account, m.avatarId = avatar, m.reward.stageId = 5, m.isWin = true, m.reward.star = 3;
             // A count of -1 is left out of the text, so neither attacked nor combo is in the
             // expected string. Zero is a real count and is written, as the next test shows.
             m.attacked = m.combo = -1, m.localCount = 2, m.partnerIds = {partner};
         }),
         R"({"op":210,"passportId":"P","sid":"S","svrId":7,"stageId":5,"avatarId":"GameAvatar-7-2","isWin":true,)"
         R"("cancel":false,"star":3,"localCount":2,"dest":"GameAccount-7-1","limit":[],"partnerId":["GamePartner-7-3"],)"
         R"("wishItemId":0,"monsterList":[]})"},
        {sent<MessageSweepStage>([](auto& m) { m.avatarId = avatar, m.stageId = 5, m.isCost = true; }),
         envelope(255) + R"(,"avatarId":"GameAvatar-7-2","stageId":5,"type":1,"isCost":true,"wishItemId":0})"},
        {sent<MessageAvatarClothesUnlock>([](auto& m) { m.avatarId = avatar, m.position = 3; }),
         envelope(235) + R"(,"avatarId":"GameAvatar-7-2","position":3})"},
        {sent<MessageAvatarUpStepClothes>([](auto& m) { m.avatarId = avatar, m.tmplId = 4294967295; }),
         envelope(222) + R"(,"avatarId":"GameAvatar-7-2","tmplId":4294967295})"},
        {sent<MessageSetBattleFormation>([](auto& m) { m.partnerIds = {"P1", "", "P3"}, m.chipGroupId = 2; }),
         envelope(223) +
             R"(,"partners":[{"partnerId":"P1","position":1},{"partnerId":"P3","position":3}],"chipGroupId":2})"},
        {sent<MessageBattleFormation>([](auto& m) { m.partnerIds = {"P1", ""}, m.number = 1; }),
         envelope(266) + R"(,"avatarId":"","partnerId":["P1",""],"number":1,"chipGroupId":-1})"},
        {sent<MessageCostFinace>([](auto& m) { m.type = 3, m.buyCount = 2; }),
         envelope(240) + R"(,"type":3,"buyCount":2})"},
    };
    for (const auto& [is, expected] : cases) EXPECT_EQ(is, expected);
}

TEST_F(Messages, theEndOfABattleNamesWhatIsCounted) {
    const std::string body = sent<MessageGameInstanceEnd>([](auto& m) { m.actId = 9, m.score = 4; });
    // The space before the closing quote in "attacked " belongs to the key, and the match is
    // exact. The two zeros are defaults that the lambda didn't touch.
    EXPECT_THAT(body, HasSubstr(R"("actId":9,"attacked ":0,"combo":0,"score":4,"limit")"));
}

TEST_F(Messages, platformForms) {
    using M = MessagePlatformLogin;
    // This message is written as a form and not as JSON. Values are percent-encoded, so "a&b+c"
    // can't be taken for two fields. The other rows show which fields win: a list request drops
    // the user, "my" goes before "best" and the range, and a range without its beginning is left
    // out.
    const std::pair<std::string, std::string> cases[] = {
        {sent<M>([](M& m) { m.user = "Ann B", m.password = "a&b+c"; }), "user=Ann%20B&password=a%26b%2Bc"},
        {sent<M>([](M& m) { m.sdkUser = "u", m.channelId = "c", m.gameId = "g", m.token = "t"; }),
         "user=u&channelid=c&gameid=g&token=t"},
        {sent<M>([](M& m) { m.user = "u", m.list = "1"; }), "&list=1"},
        {sent<M>([](M& m) { m.platformSid = "s", m.my = "1", m.best = "1", m.from = 1, m.to = 10; }), "sid=s&my=1"},
        {sent<M>([](M& m) { m.platformSid = "s", m.from = 1, m.to = 10; }), "sid=s&from=1&to=10"},
        {sent<M>([](M& m) { m.platformSid = "s", m.to = 10; }), "sid=s"},
    };
    for (const auto& [is, expected] : cases) EXPECT_EQ(is, expected);
}

TEST_F(Messages, loginCarriesAKeyOfThisSecond) {
    // Two known MD5 values: the empty input, and 80 characters, which are more than one block of
    // 64 bytes and so test the step from block to block.
    EXPECT_EQ(base::md5(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(base::md5("12345678901234567890123456789012345678901234567890123456789012345678901234567890"),
              "57edf4a22be3c955ac49da2e2107b67a");

    // The salt goes into the key, so it must be set before the message is turned into text.
    loginSalt = "abcdefgh";
    const std::string body = sent<MessageLogin>([](auto& m) { m.passportId = "U"; });
    // The time is taken from the message itself and not from the clock, otherwise the test would
    // fail when a second ends between the two readings.
    const int64_t time = JsonText(body.c_str()).root().at("passport").at("time").num<int64_t>();
    std::string key = base::md5("abcdefghU" + std::to_string(time));
    // base::md5 gives small letters, but the key is sent in capitals.
    for (char& c : key) c = char(std::toupper(c));
    // Unlike in the other requests, sid and dest are the plain number 1 here, and the passport id
    // moves into the nested object.
    EXPECT_EQ(body,
              R"({"op":201,"sid":1,"svrId":7,"dest":1,"passport":{"passportId":"U","time":)" + std::to_string(time) +
                  R"(,"svrId":7,"spId":"","phoneModel":"","phoneManufacturer":"","systemVersion":"","machineId":"",)" +
                  R"("key":")" + key + R"("}})");
}

TEST_F(Messages, socketFrameHoldsTheBodyAsText) {
    const auto message = MessageFightHeartBeat::create(MessageType::request, account);
    message->copySessionFields();
    // The last element is the whole JSON body as a string, not as a nested object, hence the
    // escaped quotes.
    EXPECT_EQ(message->toSocketString(),
              R"([12345,"socket-1",7,0,"GameAccount-7-1","","{\"op\":12345,\"passportId\":\"P\",\"sid\":\"S\",)"
              R"(\"svrId\":7,\"dest\":\"GameAccount-7-1\"}"])");
}

TEST_F(Messages, platformReplies) {
    const auto reply = MessagePlatformLogin::createFormJson(
        R"({"user":"U","sid":"s","channelid":5,"allList":[3,1],"serverList":[{"serverId":1,"gameServerId":2,
            "gameServerName":"Local","host":"h","port":"8600","status":1,"isNew":1}],
            "accountList":[{"gameServerId":2,"description":{"name":"Hero","level":9,"iconId":null}}]})");
    EXPECT_EQ(reply->user, "U");
    // The reply has the number 5 where a string is wanted. It isn't converted; the field keeps its
    // default.
    EXPECT_EQ(reply->channelId, "");
    EXPECT_THAT(reply->allList, ElementsAre(3, 1));
    EXPECT_EQ(reply->serverList.at(0).port, "8600");
    EXPECT_EQ(reply->serverList.at(0).socketPort, "");
    // A null counts like a missing value and gives the default icon, 1001.
    EXPECT_EQ(reply->accountList.at(0).iconId, 1001);
    EXPECT_EQ(reply->accountList.at(0).level, 9);
}

TEST_F(Messages, battleReplies) {
    const auto start = MessageGameInstance::createFormJson(
        R"({"stageId":5,"promiseId":"x","power":100,"stageLevel":2,"reward":{"goldCopy":10,"drop":[
            {"monsterId":5,"reward":[[{"itemId":1,"count":2},{"itemId":1,"count":9},{"itemId":0,"count":1}],7]},
            {"monsterId":5,"reward":[]}],"finish":[{"itemId":3,"count":1}]},
            "limitKill":[{"monsterId":8,"count":2,"second":30}],"monsterList":[{"monsterId":9,"itemList":[{"itemId":4,"count":1}]}]})");
    EXPECT_EQ(start->receiverId, 0u);
    // Of the three items in the first list, the repeated item 1 keeps its first count, 2, and item
    // 0 is dropped. The 7 beside the list is no list and is passed over, and the second, empty
    // entry for monster 5 doesn't wipe out the first.
    EXPECT_THAT(start->dropItems, ElementsAre(Pair(5, ElementsAre(ElementsAre(Pair(1, 2))))));
    EXPECT_THAT(start->finishBoxItems, ElementsAre(Pair(3, 1)));
    EXPECT_EQ(start->limitKills.at(0).second, 30);
    EXPECT_THAT(start->fleeMonsters.at(0).drops, ElementsAre(Pair(4, 1)));
    // A missing actType becomes -1, the same value that means "none" in the request.
    EXPECT_EQ(start->actType, -1);

    const auto end = MessageGameInstanceEnd::createFormJson(
        R"({"isWin":1,"finance":[{"type":1,"value":10},{"type":1,"value":5}],"limitItems":[{"itemId":9,"count":1},{"itemId":9,"count":2}],
            "powerList":{"GameAvatar-7-2":5,"GameAvatar-7-2":6}})");
    // The number 1 is not taken for true; a flag must be a JSON boolean.
    EXPECT_FALSE(end->isWin);
    // What happens to duplicates depends on the field: money of one type is added up (10 + 5), a
    // limited item keeps its first count, and the power list keeps its last value.
    EXPECT_THAT(end->reward.finances, ElementsAre(Pair(1, 15)));
    EXPECT_THAT(end->reward.limitItems, ElementsAre(Pair(9, 1)));
    EXPECT_THAT(end->powerList, ElementsAre(Pair(avatar, 6)));

    const auto sweep = MessageSweepStage::createFormJson(
        R"({"rewardList":[{"exp":3,"gold":4,"itemReward":[{"itemId":1,"count":5}]}],"extraReward":[{"itemId":2},{"itemId":3}],
            "consumeItemsRemain":{"a":{"itemId":7,"items":[{"gId":"GameItem-7-9","stack":65537}]},"b":{"itemId":8}}})");
    // One reward comes from rewardList, and the whole extraReward list makes up the second. The
    // test stops here on another size, as the lines below index into the list.
    ASSERT_EQ(sweep->rewards.size(), 2u);
    EXPECT_EQ(sweep->rewards[0].items.at(0).stack, 5);
    EXPECT_TRUE(sweep->rewards[1].isExtra);
    EXPECT_EQ(sweep->rewards[1].items.size(), 2u);
    // isTold keeps "not mentioned" apart from a real zero.
    EXPECT_FALSE(sweep->superMoney.isTold);
    ASSERT_EQ(sweep->consumeItemsRemain.size(), 2u);
    // The stack has 16 bits, so 65537 wraps round to 65537 - 65536 = 1. The keys "a" and "b" play
    // no part; the values are taken in their order.
    EXPECT_THAT(sweep->consumeItemsRemain[0].items, ElementsAre(Pair(GameObject::getObjectId("GameItem-7-9"), 1)));
    EXPECT_THAT(sweep->consumeItemsRemain[1].items, IsEmpty());
}

TEST_F(Messages, rewardsHoldItemsAndWhatCameInstead) {
    JsonText text(R"([{"gId":"GameItem-7-1","itemId":1,"count":5,"baseAttrs":{"3":[1,2.5],"x":[7]}},
        {"templateId":6,"templateType":2,"data":{"gId":"GamePartner-7-3","partnerId":6,"level":2,"collectPower":40}},
        {"data":{"gId":"GameAvatar-7-2","tplId":2,"geneRank":"4","genes":[{"geneEquipPosition":2,"isActive":true},
            {"geneEquipPosition":2,"isActive":false}],"weapons":[{"gId":"GameWeapon-7-4","weaponId":11}]}},
        {"data":{"gId":"GameMonster-7-9"}}])");
    RewardData reward;
    readRewardList(text.root(), reward);
    ASSERT_EQ(reward.rewardItems.size(), 4u);
    // In this list "count" is not read as the stack, and no stack is given, so it stays 0.
    EXPECT_EQ(reward.rewardItems[0].item.stack, 0);
    // The keys become floats, and one that is no number, like "x", becomes 0.
    EXPECT_THAT(reward.rewardItems[0].item.baseAttrs,
                UnorderedElementsAre(Pair(3.0f, ElementsAre(1.0f, 2.5f)), Pair(0.0f, ElementsAre(7.0f))));
    EXPECT_EQ(reward.rewardItems[1].partner->id, partner);
    EXPECT_EQ(reward.collectPower, 40);
    // The rank comes as the string "4", which is not accepted, so the default of 1 stays.
    EXPECT_EQ(reward.rewardItems[2].avatar->geneRank, 1u);
    // For a repeated gene position the later entry wins.
    EXPECT_THAT(reward.rewardItems[2].avatar->genes, ElementsAre(Pair(2, false)));
    EXPECT_EQ(reward.rewardItems[2].avatarWeapons.at(0).weaponId, 11u);
    // The id tells which kind of thing an entry holds. A monster is no reward, so its entry stays
    // in the list with nothing in it.
    EXPECT_FALSE(reward.rewardItems[3].partner || reward.rewardItems[3].avatar || reward.rewardItems[3].weapon);

    JsonText finances(R"([{"type":2,"count":5},{"type":2,"value":9}])");
    readFinanceList(finances.root(), reward);
    // The amount is read from "count" here, and the second entry, which has "value", adds nothing
    // to the 5.
    EXPECT_THAT(reward.finances, ElementsAre(Pair(2, 5)));
}

TEST_F(Messages, snapshotReadsEverySectionByItsRules) {
    const auto login = MessageGameInit::createFormJson(
        R"({"data":{"sysTime":1700000000,"account":{"gId":"GameAccount-7-1","status":1,"name":"Hero","level":3,"exp":0,
            "vipLevel":0,"vipPoints":0,"superMoney":5,"isOpenBarrage":1,"finance":[{"type":3,"value":10},{"type":3,"value":5}]},
            "avatars":[],"items":[],"weapons":[],"partners":[],"traders":[{"traderId":2,"type":1,"startTime":1,"refreshTimes":0,
            "refreshTime":0,"goodsList":[{"goodsId":99999,"amount":1,"sold":false,"type":1}]}],
            "stages":[{"stageId":1}],"survival":{"star":2,"rank":9},"functionLimits":{"FunctionChip":true,"FunctionGene":false},
            "guide":[{"tmplId":1,"step":2,"index":0,"isComplete":true},{"tmplId":1,"step":9,"index":0,"isComplete":true}],
            "fightFormation":{"a":{"avatarId":"GameAvatar-7-2","partnerId":[],"number":1},"b":{"avatarId":"","partnerId":["GamePartner-7-3"],"number":1}},
            "monthCardTime":[{"tmplId":1,"endTime":5},{"tmplId":1,"endTime":6}],
            "partnerTask":[{"chapterId":4,"recommendPartnerList":{"1203":0,"1207":1}}],
            "equips":[{"groupId":1,"position2":"GameItem-7-5","avatarId":3}],
            "investInfo":[{"investTmplId":1,"isOpen":false,"prizeInfo":[{"prizeTmplId":1}]}]}})");
    ASSERT_TRUE(login);
    EXPECT_THAT(login->finance, ElementsAre(Pair(3, 15)));
    EXPECT_FALSE(login->isOpenBarrage);
    EXPECT_EQ(login->upNameStatus, 1);
    EXPECT_EQ(login->star, 2);
    EXPECT_EQ(login->season, -1);
    EXPECT_THAT(login->functionLimits, ElementsAre("FunctionChip"));
    // The first of two guide entries with one tmplId stands. Formations and month cards do the
    // opposite below: there the later entry replaces the earlier.
    EXPECT_EQ(login->guide.at(1).step, 2);
    EXPECT_THAT(login->fightFormation.at(1).partnerIds, ElementsAre(partner));
    EXPECT_EQ(login->fightFormation.at(1).chipGroupId, -1);
    EXPECT_THAT(login->monthCardTime, ElementsAre(Pair(1, 6)));
    // The partners are the keys of the object. Their values are ignored, so 1203 is in the list
    // although it has a 0.
    EXPECT_THAT(login->partnerTask.at(0).recommendPartnerList, ElementsAre(1203, 1207));
    // "position2" lands at index 1, as places are counted from 0 in the group.
    EXPECT_EQ(login->chipGroupEquips.at(1).at(1), "GameItem-7-5");
    // The avatarId is the number 3 and not an id in text form, so no avatar is entered for the
    // group.
    EXPECT_THAT(login->chipGroupAvatars, IsEmpty());
    EXPECT_THAT(login->investInfo.at(0).prizes, IsEmpty());
    EXPECT_EQ(login->traders.at(0).goodsList.at(0).index, -1);
    EXPECT_EQ(login->stages.at(0).totalTimes, 0);
}

TEST_F(Messages, badRepliesGiveDefaultsAndOneLine) {
    // Collects what is logged, so it must be there before the first reply is read.
    Lines lines;
    const auto star = MessageAvatarUpStar::createFormJson(R"({"star":300,"consumeItemsRemain":{},"gold":"12"})");
    // The star is kept in 8 bits: 300 - 256 = 44. This wrap brings no line in the log.
    EXPECT_EQ(star->star, 44);
    EXPECT_FALSE(star->gold.isTold);
    EXPECT_THAT(lines.all, ElementsAre(HasSubstr(R"(reply avatarUpStar: "gold" has an unexpected value)")));

    // The snapshot is all or nothing: without an object in "data", or with an account id of
    // another kind, there is no message at all. The other replies still give an object with
    // defaults for the same texts. Reading the snapshot logs exactly one line for each text.
    for (const char* text : {"", "7", "[]", R"({"data":[]})", R"({"data":{"account":{"gId":"GameItem-7-1"}}})"}) {
        lines.all.clear();
        EXPECT_FALSE(MessageGameInit::createFormJson(text)) << text;
        EXPECT_EQ(lines.all.size(), 1u) << text;
        for (const int op : {204, 210, 255, 240, 266, 1003}) {
            JsonText reply(text);
            EXPECT_TRUE(readReply(op, reply)) << op << text;
        }
    }
    JsonText unknown("{}");
    // No reply belongs to op 203, so the result is null however good the text is.
    EXPECT_FALSE(readReply(203, unknown));
}

TEST_F(Messages, repliesGoToWhomTheyName) {
    // The accountId decides who receives the reply, and the unusable dest doesn't matter.
    EXPECT_EQ(MessageVipPoints::createFormJson(R"({"accountId":"GameAccount-7-1","dest":"x"})")->receiverId, account);
    EXPECT_EQ(MessageEnergy::createFormJson(R"({"dest":"","sysTime":"5"})")->sysTime, -1);
    // The type has one byte: 258 - 256 = 2.
    EXPECT_EQ(MessageCostFinace::createFormJson(R"({"type":258,"buyList":[{"ratio":1.5,"addMoney":150}]})")->type, 2);
    EXPECT_EQ(opCodeLogName(258), "avatarUpStar");
    EXPECT_EQ(opCodeLogName(-3), "customOpCode(-3)");
}

}  // namespace
