// The update between the start pictures and the login.
#include <httplib.h>
#include <minizip/zip.h>

#include <cstring>
#include <thread>

#include "Classes/Scene/UpgradeUI.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Launch.h"

using namespace testing;

namespace {

using Entries = std::map<std::string, std::string>;

void pack(const std::string& file, const Entries& entries) {
    zipFile zip = zipOpen(file.c_str(), APPEND_STATUS_CREATE);
    for (const auto& [name, text] : entries) {
        zipOpenNewFileInZip(zip, name.c_str(), nullptr, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED, 6);
        zipWriteInFileInZip(zip, text.data(), text.size());
        zipCloseFileInZip(zip);
    }
    zipClose(zip, nullptr);
}

struct Update : Launch {
    static std::string storedVersion() { return Settings::get().getString("current-version-codelocal"); }
    static std::string news() { return Files::get().readText("news.txt"); }
    // A package that fails says so in the log too, whenever its thread gets there.
    bool play(const std::string& tour) {
        return Launch::play("error update \nerror .zip\nerror downloaded-dir\n" + tour);
    }

    void startAgain() {
        quit();
        launchIntoUpdate();
        ASSERT_TRUE(play("wait LoginUI"));
    }
};

TEST_F(Update, TheGamesOwnPackageShowsAtOnceAndIsFetchedOnce) {
    const std::string banner = "Every lantern counts tonight!";
    startAgain();
    EXPECT_FALSE(shows(banner));

    std::filesystem::copy(SOURCE_DIR "/build/updates", updates);
    quit();
    launchIntoUpdate();
    ASSERT_TRUE(play("wait Newest version: 0.01.02"));
    EXPECT_THAT(textOf("Text_shuoming"), StartsWith("Fetching version 0.01.02"));
    ASSERT_TRUE(play("wait LoginUI"));
    EXPECT_TRUE(shows(banner));

    startAgain();
    EXPECT_TRUE(shows(banner));
    EXPECT_EQ(logged("onDownload"), 1);
}

TEST_F(Update, PackagesComeInOrderAndLeaveWithANewerGame) {
    pack(updates + "101.zip", {{"news.txt", "first"}, {"more.txt", "kept"}});
    pack(updates + "102.zip", {{"news.txt", "second"},
                               {"template/tpl_uistring.json", R"([{"strId": "UI_LOG_IN", "strContent": "Aboard"}])"}});
    startAgain();
    EXPECT_EQ(news() + " " + Files::get().readText("more.txt"), "second kept");
    EXPECT_EQ(storedVersion(), "102");
    EXPECT_TRUE(play("wait Aboard"));

    put(overlay + "template/tpl_upgrade.json",
        R"([{"resVersion": "102", "url": "http://host/update", "key": "local"}])");
    startAgain();
    EXPECT_EQ(news(), "");
    EXPECT_TRUE(play("wait Log in"));
}

TEST_F(Update, PicturesThatComeWithAPackageShowAtOnce) {
    const std::string list = "template/tpl_allplistfiles.json", content = SOURCE_DIR "/build/content";
    std::string sheets = Files::get().readText(content + "/" + list);
    sheets.insert(sheets.rfind(']'), R"(, {"fileName": "ui/new.plist"})");
    pack(updates + "101.zip", {{list, sheets}, {"ui/new.plist", R"(<plist><dict><key>frames</key><dict>
        <key>ui/new/flag.png</key><dict><key>rect</key><string>0 0 1 1</string></dict></dict></dict></plist>)"}});
    startAgain();
    SpriteFactory::getInstance()->addSpriteFrames("ui/new/flag.png");
    EXPECT_TRUE(SpriteFrames::get().find("ui/new/flag.png"));

    Files::get().setSearchPaths({content});
    SpriteFactory::getInstance()->readSheets();
}

TEST_F(Update, APackageThatFailsIsToldAndTriedAgain) {
    put(updates + "101.zip", "no archive");
    launchIntoUpdate();
    ASSERT_TRUE(play("wait " + getUIString("UI_UPDATE_BROKEN")));
    EXPECT_EQ(logged("onDownload"), 4);

    pack(updates + "101.zip", {{"news.txt", "too late: another one was announced"}});
    ASSERT_TRUE(play("pass 0.5\ntap Try again\nwait PromptUI"));
    EXPECT_THAT(reported(), ElementsAre(1, 8, 15, 15, 15, 15, 17, 17, 17, 17));

    ASSERT_TRUE(play("pass 0.5\ntap Play without it\nwait LoginUI"));
    EXPECT_EQ(news(), "");
    startAgain();
    EXPECT_THAT(news(), StartsWith("too late"));
}

TEST_F(Update, AFullDiskIsToldAndTheUpdateGoesOnWhenThereIsRoom) {
    pack(updates + "101.zip", {{"news.txt", "here"}});
    std::filesystem::create_directory(folder + "full");
    std::filesystem::create_directory_symlink(folder + "full", home + "temp-downloaded-dir");
    const auto fillDisk = [this] {
        std::error_code there;
        std::filesystem::create_symlink("/dev/full", folder + "full/101.zip.part", there);
    };
    fillDisk();
    setLogSink([&](const char* line) { std::strstr(line, "error") ? fillDisk() : void(); });
    launchIntoUpdate();
    ASSERT_TRUE(play("wait " + getUIString("UI_UPDATE_DISK_FULL")));
    EXPECT_EQ(storedVersion(), "100");

    setLogSink([](const char*) {});
    std::filesystem::remove(home + "temp-downloaded-dir");
    ASSERT_TRUE(play("pass 0.5\ntap Try again\nwait LoginUI"));
    EXPECT_EQ(news(), "here");
}

TEST_F(Update, NothingOfAPackageThatReachesOutsideIsKept) {
    pack(updates + "101.zip", {{"news.txt", "bait"}, {"z/../../escaped.txt", "out"}});
    launchIntoUpdate();
    ASSERT_TRUE(play("wait PromptUI\npass 0.5\ntap Play without it\nwait LoginUI"));
    EXPECT_EQ(news(), "");
    EXPECT_FALSE(std::filesystem::exists(home + "escaped.txt"));
    EXPECT_EQ(storedVersion(), "100");
}

TEST_F(Update, AMissingLayoutHoldsNoUpdateUp) {
    put(overlay + "csd/login/loading.lay", "nothing node 0,0");
    pack(updates + "101.zip", {{"news.txt", "here"}});
    startAgain();
    EXPECT_EQ(news(), "here");
}

TEST_F(Update, WhatOtherServersAnswer) {
    struct Case {
        int status;
        std::string reply;
        int checks;
        std::string endsWith;
    };
    const std::string tooOld = "This version is too old. Please leave the game and install the new one.";
    const Case cases[] = {
        {200, R"({"op":1,"err":0,"path":"","list":[]})", 1, "LoginUI"},
        {200, R"({"op":1,"err":-1})", 1, tooOld},
        {200, "<html>Stop: an error occurred</html>", 4, "LoginUI"},
        {500, R"({"op":1,"err":-1})", 4, "LoginUI"},
        {200, R"({"op":1,"err":0,"path":"HERE/","list":[{"ver":101,"res":"gone.zip"}]})", 1, "Play without it"},
        {200, R"({"op":1,"err":0,"path":"HERE/","list":[{"ver":101,"res":"a.zip","size":999999999999999999}]})", 1,
         "Play without it"},
        {200, R"({"op":1,"err":0,"path":"HERE/","list":[{"ver":101,"sha256":"00","res":"a.zip","size":9}]})", 1,
         "Play without it"},
        {200, R"({"op":1,"err":0,"path":"HERE/","list":[{"ver":101,"res":"a.zip"}]})", 1, "LoginUI"},
    };
    pack(updates + "a.zip", {{"news.txt", "without size and digest"}});
    for (Case each : cases) {
        httplib::Server other;
        app.localPort = other.bind_to_any_port("127.0.0.1");
        if (const size_t here = each.reply.find("HERE"); here != std::string::npos) {
            each.reply.replace(here, 4, "http://127.0.0.1:" + std::to_string(app.localPort));
        }
        std::atomic<int> checks = 0;
        other.set_mount_point("/", updates);
        other.Post("/update", [&](const httplib::Request& request, httplib::Response& response) {
            checks += request.body == "ver=100&ser=0";
            response.status = each.status;
            response.set_content(each.reply, "text/plain");
        });
        std::jthread serving([&] { other.listen_after_bind(); });

        launchIntoUpdate();
        EXPECT_TRUE(play("wait " + each.endsWith + "\npass 1") && shows(each.endsWith)) << each.reply;
        EXPECT_EQ(checks, each.checks) << each.reply;
        quit();
        other.stop();
    }
    EXPECT_EQ(news(), "without size and digest");
}

TEST_F(Update, TheProgressScreenWritesSizesAndVersions) {
    startAgain();
    auto* screen = newWidget<UpgradeUI>();
    Director::get().getRunningScene()->addChild(screen);
    screen->setCurInfo("7");
    screen->setNewInfo("10203");
    EXPECT_EQ(textOf("Text_dangqian"), "Your version: 0.00.07");
    EXPECT_EQ(textOf("Text_zuixin"), "Newest version: 1.02.03");
    screen->showProgress(37, 50'000, 18'500);
    EXPECT_EQ(textOf("Text_jindu"), "37%(18.1K/48.8K)");
    screen->showProgress(50, 2'000'000, 1'000'000);
    EXPECT_EQ(textOf("Text_jindu"), "50%(1.0M/1.9M)");
    screen->showUnpacking("灯灯灯灯灯灯灯灯灯灯灯灯.zip");
    EXPECT_EQ(textOf("Text_jindu"), "Unpacking update 灯灯灯灯灯灯灯");
}

}  // namespace
