// The publisher's platform, behind a host that only takes notes.
#include "Launch.h"
#include "net/SDKHelper.h"
#include "net/host_texts.h"

using namespace testing;

namespace {

struct NotingHost : HostActivity {
    std::vector<std::string> calls;
    bool hasQuitScreen = false;

    bool has(int) override { return true; }
    void call(int method) override { calls.push_back(host::JniMethodTable[method].name); }
    void callText(int, Str text) override { calls.push_back(text); }
    bool askFlag(int) override { return hasQuitScreen; }
};

struct Publisher : Launch {
    NotingHost host;
    PublisherAndroidSDKHelper sdk;

    void SetUp() override {
        Launch::SetUp();
        launchIntoUpdate();
        ASSERT_TRUE(play("wait LoginUI"));
        HostActivity::set(&host);
    }
    void TearDown() override {
        HostActivity::set(nullptr);
        Launch::TearDown();
    }
};

TEST_F(Publisher, ItsOwnLoginScreenLeadsToThePlatformLogin) {
    sdk.initAccountLogin();
    EXPECT_FALSE(shows("AccountUI"));
    sdk.accountLogin();
    host.loginCB(1, "", "", "", "", "cancelled");
    EXPECT_TRUE(sdk.isLoggedOut());

    sdk.accountLogin();
    host.loginCB(LoginResultCBData::success, "a-b-c", "ticket", "7", "9", "");
    EXPECT_FALSE(sdk.isLoggedOut());
    EXPECT_THAT(host.calls, ElementsAre("PlatformLogin", "PlatformLogin"));
    EXPECT_EQ(logged("a^b^c"), 1);
    EXPECT_EQ(logged("ticket"), 0);
}

TEST_F(Publisher, AnAccountSwitchOutlivesTheRestartOnce) {
    sdk.accountLogin();
    host.loginCB(LoginResultCBData::success, "first", "ticket", "7", "9", "");
    host.loginCB(LoginResultCBData::success, "second-one", "other ticket", "7", "9", "");
    EXPECT_EQ(host.calls.back(), "restartApp");
    EXPECT_EQ(Secrets::get().read("switchToken"), "other ticket");

    PublisherAndroidSDKHelper().accountLogin();
    EXPECT_EQ(logged("second^one"), 1);
    EXPECT_EQ(Secrets::get().read("switchToken"), "");
    PublisherAndroidSDKHelper().accountLogin();
    EXPECT_EQ(host.calls.back(), "PlatformLogin");
}

TEST_F(Publisher, TheHostAsksBeforeQuittingWhenItCan) {
    host.hasQuitScreen = true;
    sdk.gameQuit(false);
    EXPECT_THAT(host.calls, ElementsAre("PlatformExitGame"));
    host.hasQuitScreen = false;
    sdk.gameQuit(false);
    EXPECT_TRUE(shows("ExitGamePromptUI"));
}

TEST_F(Publisher, HearsOfTheRoleAndTheNoticesInTexts) {
    ASSERT_TRUE(
        play("wait AccountUI\ntype Wren\ntap txtPwd\ntype tallow\ntap btnLogin\ntap btnOK\ntap btnEnter\nwait town"));
    sdk.sendPlatformRoleInfo();
    sdk.push();
    EXPECT_THAT(host.calls,
                ElementsAre(R"({"playerid":"1","rolename":"Wren","rolelevel":"1","viplevel":"0","serverid":"1",)"
                            R"("laborunion":"no join","servername":"Lanternport"})",
                            MatchesRegex(R"(\{"size":"[1-9]","time1":".*","name1":".*","info1":".*)")));
}

}  // namespace
