#include "base/files.h"

#include <gtest/gtest.h>
#include <minizip/zip.h>
#include <unistd.h>

#include <filesystem>
#include <optional>
#include <set>
#include <thread>

#include "base/FullDisk.h"
#include "base/log.h"
#include "base/scheduler.h"

using namespace base;
namespace fs = std::filesystem;

class FilesTest : public testing::Test {
 protected:
    std::string folder = fs::temp_directory_path() / ("files_test." + std::to_string(getpid()));

    void SetUp() override {
        fs::create_directories(folder);
        Files::get().setWritablePath(folder);
        setLogSink([this](const char* line) { log += line; });
    }
    void TearDown() override {
        setLogSink({});
        Files::get().setSearchPaths({});
        fs::remove_all(folder);
    }

    std::string zip(const std::vector<std::string>& names) {
        const std::string path = folder + "/a.zip";
        zipFile file = zipOpen64(path.c_str(), APPEND_STATUS_CREATE);
        for (const std::string& name : names) {
            zipOpenNewFileInZip(file, name.c_str(), nullptr, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED, 9);
            zipWriteInFileInZip(file, name.data(), name.size());
            zipCloseFileInZip(file);
        }
        zipClose(file, nullptr);
        return path;
    }

    bool unpack(const std::string& archive) {
        std::optional<bool> result;
        unpackZip(archive, folder + "/out", [&result](bool ok) { result = ok; });
        while (!result) {
            runMainThreadQueue();
            std::this_thread::yield();
        }
        return *result;
    }

    std::string log;
};

TEST_F(FilesTest, SearchFoldersGoInOrder) {
    Files& files = Files::get();
    ASSERT_TRUE(files.createDirectory("base/x") && files.createDirectory("update/x"));
    ASSERT_TRUE(files.write("base/x/a", "old") && files.write("base/x/b", "b") && files.write("update/x/a", "new"));
    files.addSearchPath(folder + "/base");
    files.addSearchPath(folder + "/update", true);
    EXPECT_EQ(files.readText("x/a"), "new");
    EXPECT_EQ(files.readText("x/b"), "b");
    EXPECT_EQ(files.readText("x/c"), "");
    EXPECT_EQ(files.readText("x"), "");
}

TEST_F(FilesTest, RemovesFoldersOnlyBelowTheWritablePath) {
    Files& files = Files::get();
    ASSERT_TRUE(files.createDirectory("mine/deep") && files.createDirectory("target"));
    fs::create_directory_symlink(folder + "/target", folder + "/link");
    for (const char* refused : {"", ".", "..", "/tmp", "mine/../..", "link", "link/"}) {
        EXPECT_FALSE(files.removeDirectory(refused)) << refused;
    }
    EXPECT_TRUE(files.removeDirectory("mine"));
    EXPECT_FALSE(files.exists(folder + "/mine"));
    EXPECT_TRUE(files.exists(folder + "/target"));
}

TEST_F(FilesTest, UnpacksOnlyWhatStaysInside) {
    EXPECT_TRUE(unpack(zip({"a.txt", "b/c.txt"})));
    EXPECT_EQ(Files::get().readText(folder + "/out/b/c.txt"), "b/c.txt");
    EXPECT_TRUE(unpack(zip({"b/d.txt"})));  // a second package joins the first
    EXPECT_TRUE(Files::get().exists(folder + "/out/a.txt"));
    for (const char* outside : {"../x", "b/../../x", "/tmp/x", "..\\x"}) {
        log.clear();
        EXPECT_FALSE(unpack(zip({"fresh", outside}))) << outside;
        EXPECT_NE(log.find("refused"), std::string::npos);
        EXPECT_FALSE(Files::get().exists(folder + "/out/fresh"));
    }
    Files::get().write("broken.zip", "no archive");
    EXPECT_FALSE(unpack(folder + "/broken.zip"));
}

TEST_F(FilesTest, AnArchiveOfGigabytesIsRefused) {
    std::string archive = Files::get().readText(zip({"a.txt"}));
    archive[archive.rfind("PK\1\2") + 27] = 0x7f;  // the highest byte of the entry's unpacked size
    Files::get().write("huge.zip", archive);
    EXPECT_FALSE(unpack(folder + "/huge.zip"));
    EXPECT_NE(log.find("too large"), std::string::npos);
}

TEST_F(FilesTest, ADamagedArchiveGivesAllOrNothing) {
    const std::string whole = Files::get().readText(zip({"a.txt", "b/c.txt"}));
    for (size_t at = 0; at < whole.size(); ++at) {
        std::string flipped = whole;
        flipped[at] ^= 0x55;
        for (const std::string& damaged : {flipped, whole.substr(0, at)}) {
            log.clear();
            fs::remove_all(folder + "/out");
            Files::get().write("damaged.zip", damaged);
            if (unpack(folder + "/damaged.zip")) {
                std::set<std::string> contents;  // the format has no sum over the names
                for (const auto& entry : fs::recursive_directory_iterator(folder + "/out")) {
                    if (entry.is_regular_file()) contents.insert(Files::get().readText(entry.path()));
                }
                EXPECT_EQ(contents, (std::set<std::string>{"a.txt", "b/c.txt"})) << at;
            } else {
                EXPECT_NE(log.find("damaged.zip"), std::string::npos) << at;
                EXPECT_FALSE(fs::exists(folder + "/out")) << at;
            }
        }
    }
}

TEST_F(FilesTest, TheFirstFileMakesItsFolder) {
    Files::get().setWritablePath(folder + "/new/player");
    EXPECT_TRUE(Files::get().write("settings", "x"));
}

TEST_F(FilesTest, OnAFullDiskTheOldFileStays) {
    ASSERT_TRUE(Files::get().write("settings", "good"));
    const std::string archive = zip({"package"});
    {
        const FullDisk full;
        EXPECT_FALSE(Files::get().write("settings", "better"));
        EXPECT_FALSE(unpack(archive));
    }
    fs::remove(archive);
    EXPECT_EQ(Files::get().readText(folder + "/settings"), "good");
    EXPECT_EQ(std::distance(fs::directory_iterator(folder), {}), 1) << "nothing unfinished is left to fill it further";
}

TEST_F(FilesTest, ReadsPropertyLists) {
    Files::get().write("p",
                       "<plist><dict><key>a</key><array><integer>3</integer><true/></array>"
                       "<key>b</key><string>x &amp; y</string></dict></plist>");
    const Value list = Files::get().readPropertyList(folder + "/p");
    EXPECT_EQ(list["a"].asList()[0].asInt(), 3);
    EXPECT_EQ(list["a"].asList()[1].kind(), Value::boolean);
    EXPECT_EQ(list["b"].asText(), "x & y");
    Files::get().write("p", "<plist><dict>");
    EXPECT_TRUE(Files::get().readPropertyList(folder + "/p").isNull());
    EXPECT_NE(log.find("/p"), std::string::npos);
}
