#include "net/PayManager.h"

#include "base/log.h"

void PayForAndroid::pay(int amount) { base::log("pay android -->%d", amount); }
void PayForIOS::pay(int amount) { base::log("pay ios -->%d", amount); }
void PayForMac::pay(int amount) { base::log("pay mac -->%d", amount); }
void PayForWin32::pay(int amount) { base::log("pay win32 -->%d", amount); }

PayManager* PayManager::getInstance() {
    static PayManager only;
    return &only;
}

void PayManager::pay(int amount, int) {
    base::log("paying for  the money: %d", amount);
    payer->pay(amount);
}
