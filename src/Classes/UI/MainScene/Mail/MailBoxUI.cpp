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
    sheet->setTouchEnabled(true);
    press(backdrop, [this] { close(); });
    tap(closeButton, [this] { close(); });
    for (const Tab& tab : tabs) tap(tab.button, 1, [this, type = tab.type] { openTab(type); });

    mails.fill = [](MailItemUI& row, uint64_t mailId) { row.setData(account().mail().getGameMail(mailId)); };
    mails.tapped = openMail;
    mails.after = fade;
    mails.addScrollBar(true);
    on(qd::ev::frequencyServerChatMsg, [] { net().getMail(false); });  // sooner than with the box closed
    refreshOn(qd::ev::noticeMailEvent, qd::ev::readMailOver, qd::ev::getAttachmentOver);
}

void MailBoxUI::openTab(int type) {
    openType = type;
    mails.show({});
    refresh();
}

void MailBoxUI::refresh() {
    qd::AccountMail& box = account().mail();
    box.removeAllGameMailByDelTime();
    for (const Tab& tab : tabs) {
        tab.button->setTouchEnabled(tab.type != openType);
        tab.plainLook->setVisible(tab.type != openType);
        tab.chosenLook->setVisible(tab.type == openType);
        tab.unreadMark->setVisible(box.isGameMailCanOperation(tab.type));
    }
    std::vector<uint64_t> listed = box.getGameMailList(openType);
    emptyNote->setVisible(listed.empty());
    mails.show(std::move(listed));
}
