#include "proto/account_record_readers.h"

namespace qd {

PartnerTmp readPartner(In in) {
    PartnerTmp partner;
    in.optionalText("gId", partner.gId);
    in.optionalText("owner", partner.owner);
    in.required("partnerId", partner.partnerId);
    in.required("star", partner.star);
    in.required("level", partner.level);
    in.required("exp", partner.exp);
    in.required("position", partner.position);
    in.required("status", partner.status);
    in.required("weaponId", partner.weaponId);
    in.required("weaponRank", partner.weaponRank);
    in.required("weaponLevel", partner.weaponLevel);
    in.optional("weaponStar", partner.weaponStar);
    for (const In equip : in.items("equips")) {
        PartnerEquipTmp& piece = partner.equips.emplace_back();
        equip.required("tmplId", piece.tmplId);
        equip.required("rank", piece.rank);
        equip.required("level", piece.level);
    }
    in.optional("geneRank", partner.geneRank);
    partner.spells = readSpells(in.at("spells"));
    partner.genes = readGenes(in.at("genes"));
    in.optional("power", partner.power);
    return partner;
}

PartnerTaskData readPartnerTask(In in) {
    PartnerTaskData task;
    in.required("baseChestNum", task.baseChestNum);
    in.required("extraChestNum", task.extraChestNum);
    in.required("chapterId", task.chapterId);
    in.required("quality", task.quality);
    in.required("taskNameId", task.taskNameId);
    in.required("status", task.status);
    in.required("refreshTimes", task.refreshTimes);
    in.required("resetTime", task.resetTime);
    in.required("finishTime", task.finishTime);
    in.required("period", task.period);
    in.required("gold", task.gold);
    in.required("superMoney", task.superMoney);
    task.exp = in.at("exp").num<uint32_t>();
    for (const auto& [partner, unused] : in.members("recommendPartnerList"))
        task.recommendPartnerList.push_back(leadingInt(partner));
    for (const auto& [partner, unused] : in.members("taskPartnerList"))
        task.taskPartnerList.push_back(leadingInt(partner));
    return task;
}

MailTmp readMail(In in) {
    MailTmp mail;
    in.optionalText("gId", mail.gId);
    in.optionalText("src", mail.src);
    in.required("sendTime", mail.sendTime);
    in.required("delTime", mail.delTime);
    in.optional<int64_t>("superMoney", mail.superMoney);
    in.required("status", mail.status);
    in.required("type", mail.type);
    in.optionalText("title", mail.title);
    in.optionalText("content", mail.content);
    for (const In item : in.items("items"))
        mail.items.push_back({item.at("itemId").num<uint32_t>(), item.at("count").num<uint32_t>()});
    for (const In finance : in.items("finance"))
        mail.finance.push_back({finance.at("type").num<uint32_t>(), finance.at("value").num<uint32_t>()});
    return mail;
}

TaskTmp readTask(In in) {
    TaskTmp task;
    in.required("taskLineId", task.taskLineId);
    in.required("taskId", task.taskId);
    in.required("current", task.current);
    in.required("status", task.status);
    return task;
}

BlacklistTmp readBlacklistEntry(In in) {
    BlacklistTmp entry;
    in.idOrZero("accountId", entry.accountId);
    in.required("vip", entry.vip);
    in.required("level", entry.level);
    in.required("iconId", entry.iconId);
    in.optionalText("name", entry.name);
    return entry;
}

RevolvingLanternTmp readRevolvingLantern(In in) {
    RevolvingLanternTmp notice;
    in.optional<int64_t>("beginTime", notice.beginTime);
    in.optional<int64_t>("endTime", notice.endTime);
    in.optional<int64_t>("noticeAccount", notice.noticeAccount);
    in.optional<int64_t>("noticeInterval", notice.noticeInterval);
    in.optional<int64_t>("noticeLevel", notice.noticeLevel);
    in.optionalText("noticeContent", notice.noticeContent);
    return notice;
}

VendorInfoData readVendor(In in) {
    VendorInfoData vendor;
    in.required("tmplId", vendor.tmplId);
    in.required("dayAccount", vendor.dayAccount);
    in.required("vendAccount", vendor.vendAccount);
    in.required("tenVendAccount", vendor.tenVendAccount);
    vendor.firstVendPending = vendor.vendAccount == 0;
    vendor.firstTenVendPending = vendor.tenVendAccount == 0;
    in.required("lastTime", vendor.lastTime);
    in.flagOrFalse("canFree", vendor.canFree);
    return vendor;
}

GameFund readFund(In in) {
    GameFund fund;
    in.required("investTmplId", fund.investTmplId);
    in.flagOrFalse("isOpen", fund.isOpen);
    if (!fund.isOpen) return fund;
    for (const In entry : in.items("prizeInfo")) {
        GameFundPrize prize;
        entry.required("prizeTmplId", prize.prizeTmplId);
        prize.investTmplId = fund.investTmplId;
        entry.flagOrFalse("isWin", prize.isWin);
        entry.flagOrFalse("isReward", prize.isReward);
        fund.prizes.try_emplace(prize.prizeTmplId, prize);
    }
    return fund;
}

std::map<uint32_t, BattleFormation> readFormations(In in) {
    std::map<uint32_t, BattleFormation> formations;
    for (const auto& [name, entry] : in.members()) {
        BattleFormation& formation = formations[entry.at("number").num<uint32_t>()];
        formation = {};
        entry.idOrZero("avatarId", formation.avatarId);
        for (const In partner : entry.items("partnerId")) formation.partnerIds.push_back(partner.id());
        entry.optional("chipGroupId", formation.chipGroupId);
    }
    return formations;
}

}  // namespace qd
