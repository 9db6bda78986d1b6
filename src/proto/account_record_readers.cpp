#include "proto/account_record_readers.h"

namespace qd {

PartnerTmp readPartner(In in) {
    PartnerTmp partner;
    in.OPTIONAL(partner.gId, partner.owner);
    in.REQUIRED(partner.partnerId, partner.star, partner.level, partner.exp, partner.position, partner.status,
                partner.weaponId, partner.weaponRank, partner.weaponLevel);
    in.OPTIONAL(partner.weaponStar);
    for (const In equip : in.items("equips")) {
        PartnerEquipTmp& piece = partner.equips.emplace_back();
        equip.REQUIRED(piece.tmplId, piece.rank, piece.level);
    }
    in.OPTIONAL(partner.geneRank);
    partner.spells = readSpells(in.at("spells"));
    partner.genes = readGenes(in.at("genes"));
    in.OPTIONAL(partner.power);
    return partner;
}

PartnerTaskData readPartnerTask(In in) {
    PartnerTaskData task;
    in.REQUIRED(task.baseChestNum, task.extraChestNum, task.chapterId, task.quality, task.taskNameId, task.status,
                task.refreshTimes, task.resetTime, task.finishTime, task.period, task.gold, task.superMoney);
    task.exp = in.at("exp").num<uint32_t>();
    for (const auto& [partner, unused] : in.members("recommendPartnerList"))
        task.recommendPartnerList.push_back(leadingInt(partner));
    for (const auto& [partner, unused] : in.members("taskPartnerList"))
        task.taskPartnerList.push_back(leadingInt(partner));
    return task;
}

MailTmp readMail(In in) {
    MailTmp mail;
    in.OPTIONAL(mail.gId, mail.src);
    in.REQUIRED(mail.sendTime, mail.delTime);
    in.optional<int64_t>("superMoney", mail.superMoney);
    in.REQUIRED(mail.status, mail.type);
    in.OPTIONAL(mail.title, mail.content);
    for (const In item : in.items("items"))
        mail.items.push_back({item.at("itemId").num<uint32_t>(), item.at("count").num<uint32_t>()});
    for (const In finance : in.items("finance"))
        mail.finance.push_back({finance.at("type").num<uint32_t>(), finance.at("value").num<uint32_t>()});
    return mail;
}

TaskTmp readTask(In in) {
    TaskTmp task;
    in.REQUIRED(task.taskLineId, task.taskId, task.current, task.status);
    return task;
}

BlacklistTmp readBlacklistEntry(In in) {
    BlacklistTmp entry;
    in.idOrZero("accountId", entry.accountId);
    in.REQUIRED(entry.vip, entry.level, entry.iconId);
    in.OPTIONAL(entry.name);
    return entry;
}

RevolvingLanternTmp readRevolvingLantern(In in) {
    RevolvingLanternTmp notice;
    in.optional<int64_t>("beginTime", notice.beginTime);
    in.optional<int64_t>("endTime", notice.endTime);
    in.optional<int64_t>("noticeAccount", notice.noticeAccount);
    in.optional<int64_t>("noticeInterval", notice.noticeInterval);
    in.optional<int64_t>("noticeLevel", notice.noticeLevel);
    in.OPTIONAL(notice.noticeContent);
    return notice;
}

VendorInfoData readVendor(In in) {
    VendorInfoData vendor;
    in.REQUIRED(vendor.tmplId, vendor.dayAccount, vendor.vendAccount, vendor.tenVendAccount);
    vendor.firstVendPending = vendor.vendAccount == 0;
    vendor.firstTenVendPending = vendor.tenVendAccount == 0;
    in.REQUIRED(vendor.lastTime);
    in.flagOrFalse("canFree", vendor.canFree);
    return vendor;
}

GameFund readFund(In in) {
    GameFund fund;
    in.REQUIRED(fund.investTmplId);
    in.flagOrFalse("isOpen", fund.isOpen);
    if (!fund.isOpen) return fund;
    for (const In entry : in.items("prizeInfo")) {
        GameFundPrize prize;
        entry.REQUIRED(prize.prizeTmplId);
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
        entry.OPTIONAL(formation.chipGroupId);
    }
    return formations;
}

}  // namespace qd
