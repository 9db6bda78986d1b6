// Name, portrait, settings and announcements.
#include "net/send.h"
#include "proto/notice_messages.h"
#include "proto/profile_messages.h"
#include "proto/task_messages.h"

using namespace qd;

void NetHandler::updateAccountName(const std::string& newName, uint8_t upNameStatus) {
    send<MessageUpdateName>({}, [&](auto& m) {
        m.name = newName;
        m.upNameStatus = upNameStatus;
    });
}

void NetHandler::getRandomAccountName() { send<MessageGetRandomName>(); }

void NetHandler::getAccountIconInfo() { send<MessageAccountIconList>(); }

void NetHandler::changeAccountIcon(uint32_t faceId) {
    send<MessageChangeAccountIcon>({}, [&](auto& m) { m.faceId = faceId; });
}

void NetHandler::getStatisticsInfo() { send<MessageStatisticsInfo>(); }

void NetHandler::barrageSwitch(bool isOpen) {
    send<MessageBarrageSwitch>({.wait = false}, [&](auto& m) { m.isOpen = isOpen; });
}

void NetHandler::giftExchange(const std::string& cdkey) {
    send<MessageGiftExchange>({}, [&](auto& m) { m.cdkey = cdkey; });
}

void NetHandler::getRevolvingLantern() { send<MessageRevolvingLantern>({.wait = false}); }
