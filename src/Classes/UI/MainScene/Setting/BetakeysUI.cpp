#include "Classes/UI/MainScene/Setting/BetakeysUI.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "account/events.h"
#include "net/NetHandler.h"

void BetakeysUI::initFields() {
    tap(ok, [this] { send(); });
    tap(closeButton, [this] { body.close(); });
    on(qd::ev::activityBetakeysCallBackEvent, [this](int error) { onAnswer(error); });
}

void BetakeysUI::send() {
    if (code->getString().empty()) return SystemMessageUI::showText(getUIString("STR_BETAKEYS_KEY_EMPTY"));
    net().giftExchange(code->getString());
}

void BetakeysUI::onAnswer(int error) {
    if (error == 0) body.close();  // its sheet says the rest
}
