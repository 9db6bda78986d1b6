#pragma once
#include "proto/account_records.h"
#include "proto/record_readers.h"

namespace qd {

PartnerTmp readPartner(In partner);
PartnerTaskData readPartnerTask(In task);
MailTmp readMail(In mail);
TaskTmp readTask(In task);
BlacklistTmp readBlacklistEntry(In entry);
RevolvingLanternTmp readRevolvingLantern(In notice);
VendorInfoData readVendor(In vendor);
GameFund readFund(In fund);
std::map<uint32_t, BattleFormation> readFormations(In formations);  // by number

}  // namespace qd
