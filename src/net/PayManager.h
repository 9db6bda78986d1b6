#pragma once

#include <memory>

// Would hand an amount to the payer of the system that the game runs on. So far each only takes note: what the player
// buys goes through SDKHelper.
class PayBase {
 public:
    virtual ~PayBase() = default;
    virtual void pay(int amount) = 0;
};

class PayForAndroid : public PayBase {
 public:
    void pay(int amount) override;
};

class PayForIOS : public PayBase {
 public:
    void pay(int amount) override;
};

class PayForMac : public PayBase {
 public:
    void pay(int amount) override;
};

class PayForWin32 : public PayBase {
 public:
    void pay(int amount) override;
};

class PayManager {
 public:
    static PayManager* getInstance();

    void pay(int amount, int payType);

    // --- Kept for other callers ---
    void checkFromServer() {}
    void handleForAccount() {}

 private:
    const std::unique_ptr<PayBase> payer = std::make_unique<PayForAndroid>();
};
