#include "Classes/UI/MainScene/Mail/MailBoxUI.h"

#include "Classes/UI/MainScene/Mail/MailInfoUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/mail/AccountMail.h"
#include "account/mail/events.h"

namespace {

void openMail(uint64_t mailId) {
    openScreen<MailInfoUI>([mailId](MailInfoUI& letter) {
        if (letter.setData(mailId)) letter.show();
    });
}

}  // namespace

void MailBoxUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    press(backdrop, [this] { close(); });
    tap(closeButton, [this] { close(); });
    tabs.tapped = [this](int tab) {
        tabs.open(tab);
        mails.show({});
        refresh();
    };

    mails.fill = [](MailItemUI& row, uint64_t mailId) { row.setData(account().mail().getGameMail(mailId)); };
    mails.tapped = openMail;
    mails.after = fade;
    mails.addScrollBar(true);
    on(qd::ev::frequencyServerChatMsg, [] { net().getMail(false); });  // sooner than with the box closed
    refreshOn(qd::ev::noticeMailEvent, qd::ev::readMailOver, qd::ev::getAttachmentOver);
}

void MailBoxUI::refresh() {
    qd::AccountMail& box = account().mail();
    box.removeAllGameMailByDelTime();
    for (int type = 1; Node * mark : unreadMarks) mark->setVisible(box.isGameMailCanOperation(type++));
    std::vector<uint64_t> listed = box.getGameMailList(tabs.getOpen() + 1);
    emptyNote->setVisible(listed.empty());
    mails.show(std::move(listed));
}
