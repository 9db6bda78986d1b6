#pragma once

#include <functional>
#include <string>

#include "Classes/Template/TemplateManager.h"
#include "base/event.h"

namespace qd {
struct PayGoodsServerData;
}

// What the host tells about a login in the publisher's own screen.
struct LoginResultCBData {
    static constexpr int success = 4;

    int code = 0;
    std::string uid, token, channelId, gameId, msg;
};

// One purchase, as the host's payment screen wants it.
struct PayInfo {
    std::string productId, productName, productDesc, price, buyNum, coinNum, currency, rate, extension;

    static PayInfo of(const qd::PayGoodsServerData& goods);
    std::string toJson() const;
};

// The game's only way to the platform it runs on: login, payment, notices, device queries. The base does what a build
// without any platform needs; "config.json" names the class that is used.
class SDKHelper {
 public:
    static void setType(const std::string& name);  // before the first getInstance()
    static SDKHelper* getInstance();

    virtual ~SDKHelper() = default;

    virtual void init() {}
    virtual void initAccountLogin() {}
    virtual void accountLogin() {}
    virtual bool isLoggedOut() const { return false; }  // of a platform that logs in by itself
    virtual void accountLoginOut();
    virtual void gameLogin();
    virtual void gameQuit(bool inBattle);
    virtual void showAccountCenter() {}
    virtual void showWindowManager() {}
    virtual void sendPlatformRoleInfo() {}
    virtual void pay(const qd::PayGoodsServerData& goods);
    virtual void payCB(int /*code*/) {}
    virtual void restart() {}
    virtual void onRestartGame() {}
    virtual float getWaitTime() { return 0; }  // seconds before the login step
    virtual std::string getSDCardInfo() { return {}; }
    virtual std::string getCapacitySize() { return {}; }
    virtual bool isWIFI() { return true; }
    virtual void showAccountUI() {}
    virtual void push() {}
    virtual bool takesPlayMoney() const { return false; }  // then the screens must say so
    virtual bool isVisiableGoods(const std::string& /*name*/) { return true; }
    virtual bool canVisiableLoginUI() { return loginUIVisible; }
    virtual void playVideo();

    // Asks whether to leave the game; the screens put their dialog here.
    static inline std::function<void(bool inBattle)> askToQuit;

    // Of this device; the host tells them.
    std::string phoneModel, phoneManufacturer, systemVersion, machineId;

    // --- Kept for other callers ---
    virtual void setVisiableLoginUI(bool visible) { loginUIVisible = visible; }

 private:
    void listenToHost();

    bool loginUIVisible = true;
    base::Listeners listeners;
};

using SDKHelperManager = qd::TemplateManager<SDKHelper, std::string>;

// Builds without a platform SDK: the game's own account screen and login.
class GameSDKHelper : public SDKHelper {
 public:
    void initAccountLogin() override { showAccountUI(); }
    void accountLogin() override;
    void showAccountUI() override;
};

// The same, and a store that takes play money: the local server hears of each purchase, and nobody is charged.
class PlayMoneySDKHelper : public GameSDKHelper {
 public:
    bool takesPlayMoney() const override { return true; }
    void pay(const qd::PayGoodsServerData& goods) override;
};

// Android without the publisher's SDK: the first, and the host's restart, notices and video.
class GameAndroidSDKHelper : public GameSDKHelper {
 public:
    void restart() override;
    void push() override;
    void playVideo() override;
};

// Android with the publisher's SDK behind the host.
class PublisherAndroidSDKHelper : public SDKHelper {
 public:
    void init() override;
    void initAccountLogin() override;
    void accountLogin() override;
    bool isLoggedOut() const override { return status == loggedOut; }
    void accountLoginOut() override {}
    void gameQuit(bool inBattle) override;
    void showAccountCenter() override;
    void showWindowManager() override;
    void sendPlatformRoleInfo() override;
    void pay(const qd::PayGoodsServerData& goods) override;
    void payCB(int code) override;
    void restart() override;
    float getWaitTime() override { return 2; }
    std::string getSDCardInfo() override;
    std::string getCapacitySize() override;
    bool isWIFI() override;
    void push() override;
    void playVideo() override;

 private:
    enum Status { loggedIn, loggedOut, switching };

    void platformGameQuit();
    void showLoginUI();
    void onLogin(const LoginResultCBData& result);
    void loginToPlatform();

    // Kept across the restart that follows when the player changes the account in the publisher's screen.
    void storeSwitch() const;
    void takeStoredSwitch();

    Status status = loggedOut;
    bool waiting = false;  // for the publisher's login screen
    LoginResultCBData last;
};
