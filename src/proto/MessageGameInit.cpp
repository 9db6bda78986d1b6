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
    data.REQUIRED(sysTime);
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
    account.OPTIONAL(gId);
    account.REQUIRED(status);
    account.OPTIONAL(name);
    account.REQUIRED(level, exp, vipLevel, vipPoints, superMoney);
    account.OPTIONAL(collectPower, expandTimes);
    for (const In entry : account.items("finance"))
        finance[entry.at("type").num<uint32_t>()] += entry.at("value").num<uint64_t>();
    account.OPTIONAL(firstPayStatus);
    if (account.at("isOpenBarrage")) account.flagOrFalse("isOpenBarrage", isOpenBarrage);
    account.OPTIONAL(upNameStatus);
    account.optional<int64_t>("upNameTime", upNameTime);
}

void MessageGameInit::readSurvival(In survival) { survival.OPTIONAL(grade, star, season, winStreak, dailyScore); }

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
        in.OPTIONAL(stage.stageId, stage.star, stage.starMarks, stage.todayTimes, stage.totalTimes, stage.costCount);
        in.optional<int64_t>("costCountDate", stage.costCountDate);
    }
    for (const In task : data.items("tasks")) tasks.push_back(readTask(task));
    for (const In task : data.items("partnerTask")) partnerTask.push_back(readPartnerTask(task));
    for (const In in : data.items("guide")) {
        _GuideProcessInfo block;
        in.REQUIRED(block.tmplId, block.step, block.index);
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
        in.REQUIRED(trader.traderId, trader.type, trader.startTime, trader.refreshTimes, trader.refreshTime);
        for (const In entry : in.items("goodsList")) {
            GameGoods& goods = trader.goodsList.emplace_back();
            entry.flagOrFalse("sold", goods.sold);
            entry.REQUIRED(goods.type, goods.goodsId, goods.amount);
            goods.traderId = trader.traderId;
        }
    }
    for (const In vendor : data.items("vendInfo")) vendInfo.push_back(readVendor(vendor));
    for (const In fund : data.items("investInfo")) investInfo.push_back(readFund(fund));
}

void MessageGameInit::readSocial(In data) {
    for (const In mail : data.items("mails")) mails.push_back(readMail(mail));
    if (std::string guild; data.optionalText("guildId", guild)) guildId = GameObject::getObjectId(guild);
    data.OPTIONAL(guildName, worshipCount, worshipRewardGold);
    for (const In entry : data.items("blacklist")) blacklist.push_back(readBlacklistEntry(entry));
    data.OPTIONAL(chatSystemCount);
    data.optional<uint32_t>("faceNow", faceNow);
    data.optional<uint32_t>("dailySignTip", dailySignTip);
    for (const In in : data.items("systemNotice")) {
        SystemNoticeTmp& notice = systemNotice.emplace_back();
        in.OPTIONAL(notice.title, notice.content, notice.image, notice.eventName);
    }
    for (const In notice : data.items("revolvingLantern")) revolvingLantern.push_back(readRevolvingLantern(notice));
}

}  // namespace qd
