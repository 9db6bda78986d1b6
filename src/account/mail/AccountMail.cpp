/*
 * Keeps the player's mails in step with the server and answers questions about them. Login and
 * polls both feed addMail(), which creates or updates a mail, and the reply handlers then change
 * or remove mails and announce it. Each mail is held both here and in the world, so additions and
 * removals must reach the two together.
 */
#include "account/mail/AccountMail.h"

#include <algorithm>

#include "account/GameAccount.h"
#include "account/events.h"
#include "account/mail/events.h"
#include "core/clock.h"
#include "core/log.h"
#include "proto/MessageGameInit.h"
#include "proto/mail_messages.h"
#include "proto/replies.h"
#include "world/GameWorld.h"

namespace qd {

// The type must match exactly, so GameMail::anyType finds nothing here. Mails sent in the same
// second are ordered by id, the higher first, which keeps the list steady between calls.
std::vector<Id> AccountMail::getGameMailList(int type) const {
    auto listed = mails.list([type](const GameMail* mail) { return mail->type == type; });
    std::ranges::sort(listed, std::greater(),
                      [](const auto& mail) { return std::pair(mail->sendTime, mail->getId()); });
    std::vector<Id> ids;
    for (const auto& mail : listed) ids.push_back(mail->getId());
    return ids;
}

bool AccountMail::isGameMailCanOperation(int type) const {
    // Type 0 is never operable, a negative type matches every mail, and a positive one only its
    // own kind. A mail that has been read still counts while it holds gifts.
    return type != 0 && mails.find([type](const GameMail* mail) {
        return (mail->isNew() || mail->hasAttachments()) && (type < 0 || mail->type == type);
    });
}

void AccountMail::addMail(const MailTmp& record) {
    const Id id = GameObject::getObjectId(record.gId);
    if (GameObject::extractType(id) != ObjectKind::Mail) return ErrorLog("\"%s\" is no mail", record.gId.c_str());
    // A known mail is updated in place, so pointers to it stay good and the world gets no second
    // object.
    Ref<GameMail> mail = mails.get(id);
    if (!mail) {
        mail = GameMail::create(id);
        mails.add(mail);
        GameWorld::getInstance()->addGameObject(mail);
    }
    mail->title = record.title;
    mail->content = record.content;
    mail->sender = record.src;
    mail->receiverName = account.name;
    mail->sendTime = record.sendTime;
    mail->delTime = record.delTime;
    mail->status = record.status;
    mail->type = record.type;
    mail->items = record.items;
    mail->finances = record.finance;
    mail->superMoney = record.superMoney;
}

// An unknown id stops at the first half and leaves the world alone.
bool AccountMail::removeGameMail(Id id) { return mails.remove(id) && GameWorld::getInstance()->removeGameObject(id); }

void AccountMail::removeAllGameMailByDelTime() {
    // The last second still counts: a mail with delTime 100 stays at 100 and goes at 101.
    const uint64_t now = serverSeconds();
    for (const auto& mail : mails.list([now](const GameMail* mail) { return mail->delTime < now; }))
        removeGameMail(mail->getId());
}

void AccountMail::load(const MessageGameInit& snapshot) {
    for (const MailTmp& record : snapshot.mails) addMail(record);
}

// --- Replies ---

static void handle_get_mail(GameAccount& account, MessageMail& reply) {
    for (const MailTmp& record : reply.mails) account.mail().addMail(record);
    // One announcement for the whole batch, and none for an empty poll.
    if (!reply.mails.empty()) emit(account, ev::noticeMailEvent);
    account.updateMail(false);
}

static void handle_read_mail(GameAccount& account, MessageReadMail& reply) {
    // The mail may have been removed before the reply came; the event goes out all the same.
    if (GameMail* mail = account.mail().getGameMail(GameObject::getObjectId(reply.mailId)))
        mail->status = GameMail::read;
    emit(account, ev::readMailOver);
}

static void handle_get_attachment(GameAccount& account, MeaasgeGetAttachment& reply) {
    account.takeReward(reply.reward);
    // Removed before the events, so their listeners no longer find the mail.
    account.mail().removeGameMail(GameObject::getObjectId(reply.mailId));
    emit(account, ev::getAttachmentOver);
    emit(account, ev::GetRewardUnityMessage, reply.reward);
    account.updateMail(true);  // a letter that tells a story stays, without its gift
}

void AccountMail::addReplies(Replies& replies) {
    replies.on(handle_get_mail);
    replies.on(handle_read_mail);
    replies.on(handle_get_attachment);
}

}  // namespace qd
