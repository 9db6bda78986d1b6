// Mail.
#include "net/send.h"
#include "proto/mail_messages.h"

using namespace qd;

void NetHandler::getMail(bool wait) { send<MessageMail>({.wait = wait}); }

void NetHandler::readMail(const std::string& mailId) {
    send<MessageReadMail>({}, [&](auto& request) { request.mailId = mailId; });
}

void NetHandler::getAttachment(const std::string& mailId) {
    send<MeaasgeGetAttachment>({}, [&](auto& request) { request.mailId = mailId; });
}
