#include "Classes/UI/MainScene/Errand/ErrandPay.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/errands/AccountErrands.h"

void ErrandPay::show(uint64_t value) {
    amount->setString(std::to_string(value));
    for (Node* part : std::initializer_list<Node*>{picture, times, amount}) part->setVisible(value != 0);
}

void showErrandPay(ErrandPay (&kinds)[4], const qd::PartnerTaskData& errand) {
    kinds[0].show(errand.exp);
    kinds[1].show(errand.gold);
    kinds[2].show(errand.superMoney);
    kinds[3].show(errand.baseChestNum);
}

qd::GamePartnerTask* findErrand(uint32_t chapterId) { return account().errands().getPartnerTaskByTmplId(chapterId); }

std::string hoursOfErrand(const qd::PartnerTaskData& errand) {
    return std::to_string(errand.period / 3600) + getUIString("STR_TIME_HOUR2");
}

std::string errandTimeLeft(int64_t seconds, bool zeroHours) {
    const int64_t minutes = std::max<int64_t>(0, seconds) / 60, hours = minutes / 60 % 24;
    return (hours > 0 || zeroHours ? std::to_string(hours) + getUIString("STR_TIME_HOUR2") : "") +
           std::to_string(minutes % 60) + getUIString("STR_TIME_MINUTE2");
}
