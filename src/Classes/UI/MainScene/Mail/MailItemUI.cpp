#include "Classes/UI/MainScene/Mail/MailItemUI.h"

#include <chrono>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/UI/Widget/FrameWidget.h"
#include "Classes/Utils/SpriteFactory.h"
#include "account/mail/GameMail.h"
#include "account/names.h"
#include "base/text.h"
#include "engine/widgets/key_mark.h"

namespace {

const Color4 newTitle{0, 87, 184, 255};
const Color4 readTitle{110, 110, 120, 255};
const Color4 giftTitle{27, 31, 59, 255};

}  // namespace

std::string MailItemUI::dayInUtc(uint64_t time) {
    using namespace std::chrono;
    const year_month_day date = floor<days>(sys_seconds(seconds(time)));
    return base::format("%d-%d-%d", {int(date.year()), int(unsigned(date.month())), int(unsigned(date.day()))});
}

void MailItemUI::setData(const qd::GameMail* mail) {
    if (!mail) return;
    title->setString(mail->title);
    title->setTextColor(mail->hasAttachments() ? giftTitle : mail->isNew() ? newTitle : readTitle);
    sender->setString(mail->sender);
    day->setString(dayInUtc(mail->sendTime));
    newMark->setVisible(mail->isNew() || mail->hasAttachments());
    KeyMark::putEnter(*this, newMark->isVisible());
    showPicture(*mail);
}

void MailItemUI::showPicture(const qd::GameMail& mail) {
    sealedEnvelope->setVisible(!mail.hasAttachments() && mail.isNew());
    openEnvelope->setVisible(!mail.hasAttachments() && !mail.isNew());
    moneyIcon->setVisible(mail.hasAttachments() && mail.items.empty());
    itemPlace->removeAllChildren();
    if (!mail.items.empty()) {
        FrameWidget* frame = FrameWidget::createItemFrame(mail.items.front().itemId);
        frame->setAnchorPoint({0.5f, 0.5f});
        frame->setTouchListener(nullptr);  // a tap on it opens the mail
        itemPlace->addChild(frame);
    } else if (moneyIcon->isVisible()) {
        const unsigned gems = qd::getMoneyTmplIdByTypeName(qd::FinanceName::superMoney);
        const auto* money =
            qd::getTemplate<qd::MoneyTemplate>(mail.finances.empty() ? gems : mail.finances.front().type);
        if (money) SpriteFactory::getInstance()->loadTexture(moneyIcon, money->bigIcon);
    }
}
