#include "proto/account_record_readers.h"

namespace qd {

PartnerTmp readPartner(In in) {
    PartnerTmp partner;
    in.text("gId", partner.gId);
    in.text("owner", partner.owner);
    in.raw("partnerId", partner.partnerId);
    in.raw("star", partner.star);
    in.raw("level", partner.level);
    in.raw("exp", partner.exp);
    in.raw("position", partner.position);
    in.raw("status", partner.status);
    in.raw("weaponId", partner.weaponId);
    in.raw("weaponRank", partner.weaponRank);
    in.raw("weaponLevel", partner.weaponLevel);
    in.get("weaponStar", partner.weaponStar);
    for (const In equip : in.items("equips")) {
        PartnerEquipTmp& piece = partner.equips.emplace_back();
        equip.raw("tmplId", piece.tmplId);
        equip.raw("rank", piece.rank);
        equip.raw("level", piece.level);
    }
    in.get("geneRank", partner.geneRank);
    partner.spells = readSpells(in.at("spells"));
    partner.genes = readGenes(in.at("genes"));
    in.get("power", partner.power);
    return partner;
}

PartnerTaskData readPartnerTask(In in) {
    PartnerTaskData task;
    in.raw("baseChestNum", task.baseChestNum);
    in.raw("extraChestNum", task.extraChestNum);
    in.raw("chapterId", task.chapterId);
    in.raw("quality", task.quality);
    in.raw("taskNameId", task.taskNameId);
    in.raw("status", task.status);
    in.raw("refreshTimes", task.refreshTimes);
    in.raw("resetTime", task.resetTime);
    in.raw("finishTime", task.finishTime);
    in.raw("period", task.period);
    in.raw("gold", task.gold);
    in.raw("superMoney", task.superMoney);
    task.exp = in.at("exp").num<int32_t>();
    for (const auto& [partner, unused] : in.members("recommendPartnerList"))
        task.recommendPartnerList.push_back(leadingInt(partner));
    for (const auto& [partner, unused] : in.members("taskPartnerList"))
        task.taskPartnerList.push_back(leadingInt(partner));
    return task;
}

MailTmp readMail(In in) {
    MailTmp mail;
    in.text("gId", mail.gId);
    in.text("src", mail.src);
    in.raw("sendTime", mail.sendTime);
    in.raw("delTime", mail.delTime);
    in.get<int64_t>("superMoney", mail.superMoney);
    in.raw("status", mail.status);
    in.raw("type", mail.type);
    in.text("title", mail.title);
    in.text("content", mail.content);
    for (const In item : in.items("items"))
        mail.items.push_back({item.at("itemId").num<uint32_t>(), item.at("count").num<uint32_t>()});
    for (const In finance : in.items("finance"))
        mail.finance.push_back({finance.at("type").num<uint32_t>(), finance.at("value").num<uint32_t>()});
    return mail;
}

TaskTmp readTask(In in) {
    TaskTmp task;
    in.raw("taskLineId", task.taskLineId);
    in.raw("taskId", task.taskId);
    in.raw("current", task.current);
    in.raw("status", task.status);
    return task;
}

BlacklistTmp readBlacklistEntry(In in) {
    BlacklistTmp entry;
    in.id("accountId", entry.accountId);
    in.raw("vip", entry.vip);
    in.raw("level", entry.level);
    in.raw("iconId", entry.iconId);
    in.text("name", entry.name);
    return entry;
}

RevolvingLanternTmp readRevolvingLantern(In in) {
    RevolvingLanternTmp notice;
    in.get<int64_t>("beginTime", notice.beginTime);
    in.get<int64_t>("endTime", notice.endTime);
    in.get<int64_t>("noticeAccount", notice.noticeAccount);
    in.get<int64_t>("noticeInterval", notice.noticeInterval);
    in.get<int64_t>("noticeLevel", notice.noticeLevel);
    in.text("noticeContent", notice.noticeContent);
    return notice;
}

VendorInfoData readVendor(In in) {
    VendorInfoData vendor;
    in.raw("tmplId", vendor.tmplId);
    in.raw("dayAccount", vendor.dayAccount);
    in.raw("vendAccount", vendor.vendAccount);
    in.raw("tenVendAccount", vendor.tenVendAccount);
    vendor.firstVendPending = vendor.vendAccount == 0;
    vendor.firstTenVendPending = vendor.tenVendAccount == 0;
    in.raw("lastTime", vendor.lastTime);
    in.flag("canFree", vendor.canFree);
    return vendor;
}

GameFund readFund(In in) {
    GameFund fund;
    in.raw("investTmplId", fund.investTmplId);
    in.flag("isOpen", fund.isOpen);
    if (!fund.isOpen) return fund;
    for (const In entry : in.items("prizeInfo")) {
        GameFundPrize prize;
        entry.raw("prizeTmplId", prize.prizeTmplId);
        prize.investTmplId = fund.investTmplId;
        entry.flag("isWin", prize.isWin);
        entry.flag("isReward", prize.isReward);
        fund.prizes.try_emplace(prize.prizeTmplId, prize);
    }
    return fund;
}

}  // namespace qd
