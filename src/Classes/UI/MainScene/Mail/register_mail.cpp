#include "Classes/UI/MainScene/Mail/MailBoxUI.h"
#include "Classes/UI/MainScene/Mail/MailInfoUI.h"
#include "Classes/UI/MainScene/Mail/WarningOverflowUI.h"
#include "Classes/UI/MainScene/Mail/events.h"
#include "Classes/UI/MainScene/Router.h"

void registerMailScreens() {
    registerScreen<MailBoxUI>("MailBoxUI", "csd/mail/mailBox.csb");
    registerScreen<MailInfoUI>("MailInfoUI", "csd/mail/mailInfo.csb");
    registerScreen<MailItemUI>("MailItemUI", "csd/mail/mailItem.csb");
    registerScreen<WarningOverflowUI>("WarningOverflowUI", "csd/mail/warningOverflow.csb", "warningOverflowUI");
}

void routeMail(Router on) { on(ev::EventEmailEntrancePage).open("MailBoxUI"); }
