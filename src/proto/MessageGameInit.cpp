#include "proto/MessageGameInit.h"

#include "core/GameObject.h"
#include "core/log.h"
#include "proto/account_record_readers.h"

namespace qd {

std::string MessageGameInit::toJsonString() const {
    Body body;
    body.head(*this);
    return body.text();
}

Ref<MessageGameInit> MessageGameInit::decode(In in) {
    if (GameObject::extractType(in.at("data").at("account").at("gId").id()) != ObjectKind::Account) {
        ErrorLog("the login snapshot names no account");
        return nullptr;
    }
    return Message::decode(in);
}

void MessageGameInit::read(In in) {
    const In data = in.at("data");
    readAccount(data.at("account"));
    data.optional<int64_t>("openServerTime", openServerTime);
    data.required("sysTime", sysTime);
    for (const In card : data.items("monthCardTime")) {
        uint64_t& end = monthCardTime[card.at("tmplId").num<uint32_t>()];
        card.required("endTime", end);
    }
    readSurvival(data.at("survival"));
    readThings(data);
    readChipGroups(data.at("equips"));
    readProgress(data);
    readShops(data);
    fightFormation = readFormations(data.at("fightFormation"));
    readSocial(data);
}

void MessageGameInit::readAccount(In account) {
    account.optionalText("gId", gId);
    account.required("status", status);
    account.optionalText("name", name);
    account.required("level", level);
    account.required("exp", exp);
    account.required("vipLevel", vipLevel);
    account.required("vipPoints", vipPoints);
    account.required("superMoney", superMoney);
    account.optional("collectPower", collectPower);
    account.optional("expandTimes", expandTimes);
    for (const In entry : account.items("finance"))
        finance[entry.at("type").num<uint32_t>()] += entry.at("value").num<uint64_t>();
    account.optional("firstPayStatus", firstPayStatus);
    if (account.at("isOpenBarrage")) account.flagOrFalse("isOpenBarrage", isOpenBarrage);
    account.optional("upNameStatus", upNameStatus);
    account.optional<int64_t>("upNameTime", upNameTime);
}

void MessageGameInit::readSurvival(In survival) {
    survival.optional("grade", grade);
    survival.optional("star", star);
    survival.optional("season", season);
    survival.optional("winStreak", winStreak);
    survival.optional("dailyScore", dailyScore);
}

void MessageGameInit::readThings(In data) {
    for (const In avatar : data.items("avatars")) avatars.push_back(readAvatar(avatar));
    items = readItems(data.at("items"));
    weapons = readWeapons(data.at("weapons"));
    partners.reserve(data.items("partners").size());
    for (const In partner : data.items("partners")) partners.push_back(readPartner(partner));
}

void MessageGameInit::readChipGroups(In groups) {
    for (const In in : groups.items()) {
        const auto group = in.at("groupId").num<uint8_t>();
        auto& equips = chipGroupEquips[group];
        equips.clear();
        for (int place = 1; place <= 6; ++place)
            equips.push_back(in.at(("position" + std::to_string(place)).c_str()).text());
        if (std::string avatar; in.at("avatarId").to(avatar)) chipGroupAvatars[group] = GameObject::getObjectId(avatar);
    }
}

void MessageGameInit::readProgress(In data) {
    stages.reserve(data.items("stages").size());
    for (const In in : data.items("stages")) {
        StageProgressTmp& stage = stages.emplace_back();
        in.optional("stageId", stage.stageId);
        in.optional("star", stage.star);
        in.optional("starMarks", stage.starMarks);
        in.optional("todayTimes", stage.todayTimes);
        in.optional("totalTimes", stage.totalTimes);
        in.optional("costCount", stage.costCount);
        in.optional<int64_t>("costCountDate", stage.costCountDate);
    }
    for (const In task : data.items("tasks")) tasks.push_back(readTask(task));
    for (const In task : data.items("partnerTask")) partnerTask.push_back(readPartnerTask(task));
    for (const In in : data.items("guide")) {
        _GuideProcessInfo block;
        in.required("tmplId", block.tmplId);
        in.required("step", block.step);
        in.required("index", block.index);
        in.flagOrFalse("isComplete", block.isComplete);
        guide.try_emplace(block.tmplId, block);
    }
    for (const auto& [name, limited] : data.members("functionLimits"))
        if (limited.yes()) functionLimits.push_back(name);
}

void MessageGameInit::readShops(In data) {
    for (const In in : data.items("cost")) {
        const CostCount count{in.at("costCount").num<uint32_t>(), in.at("costDate").num<uint32_t>()};
        cost.try_emplace(in.at("costType").num<uint32_t>(), count);
    }
    for (const In in : data.items("traders")) {
        TraderTmp& trader = traders.emplace_back();
        in.required("traderId", trader.traderId);
        in.required("type", trader.type);
        in.required("startTime", trader.startTime);
        in.required("refreshTimes", trader.refreshTimes);
        in.required("refreshTime", trader.refreshTime);
        for (const In entry : in.items("goodsList")) {
            GameGoods& goods = trader.goodsList.emplace_back();
            entry.flagOrFalse("sold", goods.sold);
            entry.required("type", goods.type);
            entry.required("goodsId", goods.goodsId);
            entry.required("amount", goods.amount);
            goods.traderId = trader.traderId;
        }
    }
    for (const In vendor : data.items("vendInfo")) vendInfo.push_back(readVendor(vendor));
    for (const In fund : data.items("investInfo")) investInfo.push_back(readFund(fund));
}

void MessageGameInit::readSocial(In data) {
    for (const In mail : data.items("mails")) mails.push_back(readMail(mail));
    if (std::string guild; data.optionalText("guildId", guild)) guildId = GameObject::getObjectId(guild);
    data.optionalText("guildName", guildName);
    data.optional("worshipCount", worshipCount);
    data.optional("worshipRewardGold", worshipRewardGold);
    for (const In entry : data.items("blacklist")) blacklist.push_back(readBlacklistEntry(entry));
    data.optional("chatSystemCount", chatSystemCount);
    data.optional<uint32_t>("faceNow", faceNow);
    data.optional<uint32_t>("dailySignTip", dailySignTip);
    for (const In in : data.items("systemNotice")) {
        SystemNoticeTmp& notice = systemNotice.emplace_back();
        in.optionalText("title", notice.title);
        in.optionalText("content", notice.content);
        in.optionalText("image", notice.image);
        in.optionalText("eventName", notice.eventName);
    }
    for (const In notice : data.items("revolvingLantern")) revolvingLantern.push_back(readRevolvingLantern(notice));
}

}  // namespace qd
