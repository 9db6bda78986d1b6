#include "proto/GameInitMessage.h"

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
    data.get<int64_t>("openServerTime", openServerTime);
    data.raw("sysTime", sysTime);
    for (const In card : data.items("monthCardTime")) {
        uint64_t& end = monthCardTime[card.at("tmplId").num<uint32_t>()];
        card.raw("endTime", end);
    }
    readSurvival(data.at("survival"));
    readThings(data);
    readChipGroups(data.at("equips"));
    readProgress(data);
    readShops(data);
    readFormations(data.at("fightFormation"));
    readSocial(data);
}

void MessageGameInit::readAccount(In account) {
    account.text("gId", gId);
    account.raw("status", status);
    account.text("name", name);
    account.raw("level", level);
    account.raw("exp", exp);
    account.raw("vipLevel", vipLevel);
    account.raw("vipPoints", vipPoints);
    account.raw("superMoney", superMoney);
    account.get("collectPower", collectPower);
    account.get("expandTimes", expandTimes);
    for (const In entry : account.items("finance"))
        finance[entry.at("type").num<uint32_t>()] += entry.at("value").num<uint64_t>();
    account.get("firstPayStatus", firstPayStatus);
    if (account.at("isOpenBarrage")) account.flag("isOpenBarrage", isOpenBarrage);
    account.get("upNameStatus", upNameStatus);
    account.get<int64_t>("upNameTime", upNameTime);
}

void MessageGameInit::readSurvival(In survival) {
    survival.get("grade", grade);
    survival.get("star", star);
    survival.get("season", season);
    survival.get("winStreak", winStreak);
    survival.get("dailyScore", dailyScore);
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
        in.get("stageId", stage.stageId);
        in.get("star", stage.star);
        in.get("todayTimes", stage.todayTimes);
        in.get("totalTimes", stage.totalTimes);
        in.get("costCount", stage.costCount);
        in.get<int64_t>("costCountDate", stage.costCountDate);
    }
    for (const In task : data.items("tasks")) tasks.push_back(readTask(task));
    for (const In task : data.items("partnerTask")) partnerTask.push_back(readPartnerTask(task));
    for (const In in : data.items("guide")) {
        _GuideProcessInfo block;
        in.raw("tmplId", block.tmplId);
        in.raw("step", block.step);
        in.raw("index", block.index);
        in.flag("isComplete", block.isComplete);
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
        in.raw("traderId", trader.traderId);
        in.raw("type", trader.type);
        in.raw("startTime", trader.startTime);
        in.raw("refreshTimes", trader.refreshTimes);
        in.raw("refreshTime", trader.refreshTime);
        for (const In entry : in.items("goodsList")) {
            GameGoods& goods = trader.goodsList.emplace_back();
            entry.flag("sold", goods.sold);
            entry.raw("type", goods.type);
            entry.raw("goodsId", goods.goodsId);
            entry.raw("amount", goods.amount);
            goods.traderId = trader.traderId;
        }
    }
    for (const In vendor : data.items("vendInfo")) vendInfo.push_back(readVendor(vendor));
    for (const In fund : data.items("investInfo")) investInfo.push_back(readFund(fund));
}

void MessageGameInit::readFormations(In formations) {
    for (const auto& [name, in] : formations.members()) {
        BattleFormation formation;
        in.id("avatarId", formation.avatarId);
        for (const In partner : in.items("partnerId")) formation.partnerIds.push_back(partner.id());
        in.get("chipGroupId", formation.chipGroupId);
        fightFormation[in.at("number").num<uint32_t>()] = formation;
    }
}

void MessageGameInit::readSocial(In data) {
    for (const In mail : data.items("mails")) mails.push_back(readMail(mail));
    if (std::string guild; data.text("guildId", guild)) guildId = GameObject::getObjectId(guild);
    data.text("guildName", guildName);
    data.get("worshipCount", worshipCount);
    data.get("worshipRewardGold", worshipRewardGold);
    for (const In entry : data.items("blacklist")) blacklist.push_back(readBlacklistEntry(entry));
    data.get("chatSystemCount", chatSystemCount);
    data.get<uint32_t>("faceNow", faceNow);
    data.get<uint32_t>("dailySignTip", dailySignTip);
    for (const In in : data.items("systemNotice")) {
        SystemNoticeTmp& notice = systemNotice.emplace_back();
        in.text("title", notice.title);
        in.text("content", notice.content);
        in.text("image", notice.image);
        in.text("eventName", notice.eventName);
    }
    for (const In notice : data.items("revolvingLantern")) revolvingLantern.push_back(readRevolvingLantern(notice));
}

}  // namespace qd
