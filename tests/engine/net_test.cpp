/*
 * Drives the HTTP client, a raw TCP socket, the stored secrets and the settings against real files
 * and a real server in the same process. The fixture binds a port, serves it from a second thread
 * and ends the client before the server. Requests made with send() or download() are answered by
 * callbacks during a frame, so their tests send, pump frames with waitForAnswers() and then look
 * at the results, while perform() hands its answer straight back. The tests of secrets and
 * settings also make writes fail, to see what is kept.
 */
#include <httplib.h>
#include <sys/stat.h>

#include <thread>

#include "base/FullDisk.h"
#include "finger.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// A server of its own on a free port.
struct NetTest : FingerStage {
    httplib::Server server;
    // Has to be joined before the fixture is destroyed, since a std::thread that is still joinable
    // then ends the program.
    std::thread thread;
    int port = 0;

    void SetUp() override {
        FingerStage::SetUp();
        server.Post("/echo", [](const auto& request, auto& reply) { reply.set_content(request.body, "text/plain"); });
        server.Get("/moved", [](const auto&, auto& reply) { reply.set_redirect("/file"); });
        server.Get("/file",
                   [](const auto&, auto& reply) { reply.set_content(std::string(300'000, 'x'), "text/plain"); });
        // The provider writes 65,536 bytes at each call and never reports an end, so the reply
        // goes on until the connection breaks or the server stops.
        server.Get("/endless", [](const auto&, auto& reply) {
            reply.set_chunked_content_provider("text/plain", [](size_t, httplib::DataSink& sink) {
                const std::string more(1 << 16, 'x');
                return sink.write(more.data(), more.size());
            });
        });
        // Binding comes before the thread starts, so that url() has its port. The loop below then
        // holds the test back until the server is running.
        port = server.bind_to_any_port("127.0.0.1");
        thread = std::thread([this] { server.listen_after_bind(); });
        while (!server.is_running()) std::this_thread::yield();
    }

    void TearDown() override {
        // The client goes first, while the server is still there for it. listen_after_bind()
        // returns only after stop(), so an earlier join() would wait for ever.
        HttpClient::get().shutDown();
        server.stop();
        thread.join();
        FingerStage::TearDown();
    }

    std::string url(Str path) const { return "http://127.0.0.1:" + std::to_string(port) + path; }

    // Runs frames because the callbacks are called in them, and sleeps in between to leave time to
    // the other threads. It returns only when nothing is outstanding.
    void waitForAnswers() {
        while (HttpClient::get().getOutstanding() > 0) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            frame();
        }
    }
};

}  // namespace

TEST_F(NetTest, RequestsAnswerInAFrame) {
    std::vector<std::string> bodies;
    for (const char* body : {"a", "b", "c"}) {
        HttpClient::get().send({url("/echo"), body}, [&](const HttpResponse& answer) {
            EXPECT_TRUE(answer.ok);
            bodies.push_back(answer.body);
        });
    }
    // Even a request that is already through must not call back before a frame runs.
    EXPECT_TRUE(bodies.empty());
    waitForAnswers();
    // Three requests under way together may finish in any order.
    EXPECT_THAT(bodies, testing::UnorderedElementsAre("a", "b", "c"));
}

TEST_F(NetTest, FailuresHaveTheirCode) {
    std::vector<long> codes;
    const auto note = [&](const HttpResponse& answer) {
        EXPECT_FALSE(answer.ok);
        EXPECT_FALSE(answer.error.empty());
        codes.push_back(answer.code);
    };
    for (const std::string& address :
         {url("/nowhere"), std::string("http://127.0.0.1:1/"), std::string("file:///etc/passwd")}) {
        // Each request is waited for before the next is sent, so the codes stand in the order of
        // the addresses: 404 from the server, -1 for a refused connection and -1 for a scheme that
        // isn't HTTP.
        HttpClient::get().send({address}, note);
        waitForAnswers();
    }
    EXPECT_THAT(codes, ElementsAre(404, -1, -1));
}

TEST_F(NetTest, ThisComputerIsAskedWithoutProxyAndForNoMoreThanFits) {
    // Nothing is expected to listen on port 1, so a request that went through this proxy would
    // fail.
    for (const char* proxy : {"http_proxy", "ALL_PROXY"}) setenv(proxy, "http://127.0.0.1:1", 1);
    EXPECT_EQ(HttpClient::perform({url("/echo"), "x"}).body, "x");
    // Cleared before the next request, whose failure must come from the endless reply and not from
    // a proxy.
    for (const char* proxy : {"http_proxy", "ALL_PROXY"}) unsetenv(proxy);
    EXPECT_FALSE(HttpClient::perform({.url = url("/endless"), .method = "GET"}).ok);
}

TEST_F(NetTest, ShutDownDropsWhatIsOutstanding) {
    HttpClient::get().send({url("/echo"), "x"}, [](const HttpResponse&) { FAIL(); });
    HttpClient::get().shutDown();
    // Gives a dropped answer the chance to arrive wrongly. The request after it shows that the
    // client can be used again after shutDown().
    frame();
    HttpClient::get().send({url("/echo"), "x"}, [](const HttpResponse& answer) { EXPECT_TRUE(answer.ok); });
    waitForAnswers();
}

TEST_F(NetTest, DownloadsAppearWhole) {
    int64_t lastDone = 0;
    const auto progress = [&](int64_t done, int64_t total) {
        // Progress has to rise strictly, and the total is that of the file behind the redirect,
        // not of the redirect itself.
        EXPECT_GT(done, lastDone);
        EXPECT_EQ(total, 300'000);
        lastDone = done;
    };
    bool ok = false;
    HttpClient::get().download(url("/moved"), "new/file.txt", progress,
                               [&](const HttpResponse& answer) { ok = answer.ok; });
    EXPECT_FALSE(Files::get().exists("new/file.txt"));
    waitForAnswers();
    EXPECT_TRUE(ok);
    EXPECT_EQ(lastDone, 300'000);
    EXPECT_EQ(Files::get().readText("new/file.txt").size(), 300'000u);

    // ok is still true from the first download, so only the callback of this one can make it
    // false.
    HttpClient::get().download(url("/nowhere"), "new/other.txt", {},
                               [&](const HttpResponse& answer) { ok = answer.ok; });
    waitForAnswers();
    EXPECT_FALSE(ok);
    EXPECT_FALSE(Files::get().exists("new/other.txt"));
    EXPECT_FALSE(Files::get().exists("new/other.txt.part"));
}

TEST_F(NetTest, PerformWaitsAndFollows) {
    const HttpResponse answer = HttpClient::perform({.url = url("/moved"), .method = "GET"});
    EXPECT_TRUE(answer.ok);
    EXPECT_EQ(answer.body.size(), 300'000u);
}

TEST_F(NetTest, SocketsTalkAndCloseWakesTheReader) {
    TcpSocket socket;
    EXPECT_FALSE(socket.connect("localhost", port));  // no name look-up
    EXPECT_FALSE(socket.connect("127.0.0.1", 1));
    EXPECT_EQ(socket.lastError(), ECONNREFUSED);
    ASSERT_TRUE(socket.connect("127.0.0.1", port));
    // A request written by hand: Content-Length has to match the two bytes of "hi", or the server
    // would wait for more or cut the body.
    const std::string request = "POST /echo HTTP/1.1\r\nContent-Length: 2\r\n\r\nhi";
    EXPECT_TRUE(socket.send(request.data(), request.size()));
    std::string reply;
    char piece[512];
    // TCP may deliver the reply in pieces, so it is collected until the body shows up.
    while (reply.find("hi") == std::string::npos) {
        const int size = socket.receive(piece, sizeof piece);
        ASSERT_GT(size, 0);
        reply.append(piece, size);
    }
    // The pause lets the main thread get into receive() first. HTTP/1.1 keeps the connection open
    // after the reply, so it is close() that should wake the reader.
    std::thread closer([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        socket.close();
    });
    EXPECT_LE(socket.receive(piece, sizeof piece), 0);
    closer.join();
    EXPECT_FALSE(socket.isOpen());
    EXPECT_FALSE(socket.send("x", 1));
}

TEST_F(NetTest, SecretsAreForTheirOwnerOnly) {
    // The value holds characters that mean something in XML, and has to come back unchanged from a
    // property list.
    EXPECT_TRUE(Secrets::get().store("token", "a<b&c"));
    EXPECT_TRUE(Secrets::get().store("password", "p"));
    Secrets::get().remove("password");
    EXPECT_EQ(Secrets::get().read("token"), "a<b&c");
    EXPECT_EQ(Secrets::get().read("password"), "");
    struct stat file{};
    ASSERT_EQ(stat((folder + "secrets.plist").c_str(), &file), 0);
    // The mask leaves the permission bits alone; 0600 lets the owner read and write and gives
    // others nothing.
    EXPECT_EQ(file.st_mode & 0777, 0600u);

    Files::get().write("secrets.key", "another key");
    EXPECT_EQ(Secrets::get().read("token"), "");
}

TEST_F(NetTest, ASecretIsForgottenAlsoWhenNothingCanBeWritten) {
    ASSERT_TRUE(Secrets::get().store("password", "p"));
    // A file below secrets.plist.new turns that name into a directory, so no new file can be
    // written under it.
    Files::get().write("secrets.plist.new/in the way", "");
    Secrets::get().remove("password");
    EXPECT_EQ(Secrets::get().read("password"), "");
}

TEST_F(NetTest, OnAFullDiskNothingIsLost) {
    ASSERT_TRUE(Secrets::get().store("token", "t"));
    bool ok = true;
    {
        const FullDisk full;
        EXPECT_FALSE(Secrets::get().store("password", "p"));
        HttpClient::get().download(url("/file"), "package", {}, [&](const HttpResponse& answer) { ok = answer.ok; });
        // The answer has to arrive while full still lives, because the disk has room again at the
        // closing brace.
        waitForAnswers();
    }
    EXPECT_EQ(Secrets::get().read("token"), "t");
    EXPECT_FALSE(ok);
    EXPECT_FALSE(Files::get().exists("package"));
}

TEST_F(NetTest, AWindowLeavesAloneWhatAnotherHasSaved) {
    Settings& settings = Settings::get();
    settings.set("player", "Ben");
    settings.set("music", true);
    settings.flush();
    Files::get().write("settings.plist", "<plist><dict><key>player</key><string>Ann</string></dict></plist>");
    settings.set("music", false);
    // Setting the value this window already had is no change, so flush() must leave the other
    // window's "Ann" in the file and write only music.
    settings.set("player", "Ben");  // as it was here
    settings.flush();
    const Value stored = Files::get().readPropertyList(folder + "settings.plist");
    EXPECT_EQ(stored["player"].asText(), "Ann");
    EXPECT_EQ(stored["music"].kind(), Value::boolean);
}

TEST_F(NetTest, SettingsKeepTheirKind) {
    Settings& settings = Settings::get();
    settings.set("flag", false);
    settings.set("count", 7);
    settings.set("volume", 0.5);
    const std::string names[] = {"Mara & Bolt", "<3 Mara </string>", "&lt;", " a\tb ", "\"'%s]]>", "港 é", ""};
    // Each text serves as key and as value, so the escaping is tested in both places.
    for (const std::string& name : names) settings.set("of " + name, name);
    settings.flush();
    const Value stored = Files::get().readPropertyList(folder + "settings.plist");
    EXPECT_EQ(stored["flag"].kind(), Value::boolean);
    EXPECT_EQ(stored["count"].asInt(), 7);
    EXPECT_EQ(stored["volume"].asFloat(), 0.5f);
    for (const std::string& name : names) EXPECT_EQ(stored["of " + name].asText(), name);
    // The defaults are the opposite of what is stored: false can only come from the setting, and
    // true only from the default after removeKey().
    EXPECT_FALSE(settings.getBool("flag", true));
    settings.removeKey("flag");
    EXPECT_TRUE(settings.getBool("flag", true));
    Files::get().write("settings.plist.new/in the way", "");
    settings.flush();
    std::filesystem::remove_all(folder + "settings.plist.new");
    settings.flush();  // what couldn't be written is written now
    EXPECT_TRUE(Files::get().readPropertyList(folder + "settings.plist")["flag"].isNull());
}
