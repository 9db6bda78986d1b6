#include "Classes/UI/MainScene/Account/StatisticsUI.h"

#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/events.h"

namespace {

// Which of its type's four numbers a line shows.
enum Content { today = 1, mostToday, ever, mostEver };

int numberFor(const qd::StatisticsTemplate& line) {
    if (!account().getStatisticsInfo().contains(line.type)) return 0;
    const qd::StatisticsInfo& counted = account().getStatisticsInfo().at(line.type);
    switch (line.contentType) {
        case today:
            return counted.dayAccount;
        case mostToday:
            return counted.dayMax;
        case ever:
            return counted.historyAccount;
        case mostEver:
            return counted.historyMax;
        default:
            return 0;
    }
}

}  // namespace

void StatisticsRowUI::setLine(const qd::StatisticsTemplate& line) {
    description->setString(line.desc);
    number->setString(std::to_string(numberFor(line)));
}

void StatisticsUI::initFields() {
    body.closeBy(closeButton, backdrop);
    lines.fill = &StatisticsRowUI::setLine;
    refreshOn(qd::ev::GetStatisticsFinished);
}

void StatisticsUI::refresh() { lines.show(qd::StatisticsTemplateManager::getInstance()->getData()); }
