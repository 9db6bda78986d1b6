// The game's end of a match's connection, with a server that does as it likes.
#include "PierPeer.h"
#include "Road.h"
#include "account/survival/events.h"
#include "base/scheduler.h"
#include "net/SocketManager.h"
#include "net/events.h"
#include "net/socket_events.h"

using namespace qd;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

const std::string greeting = "[\"connect\",0,0,\"pier-7\"]\n";
const std::string cancelled = "[5006,\"\",0,0,\"\",0,\"{\\\"financeData\\\":[70,8]}\"]\n";
const std::string ended = "[5005,\"\",0,0,\"\",0,\"{\\\"type\\\":0,\\\"winnerId\\\":\\\"\\\"}\"]\n";

struct Line : Road {
    SocketManager& connection = *SocketManager::getInstance();
    int listener = ::socket(AF_INET, SOCK_STREAM, 0);
    int port = 0;
    std::unique_ptr<PierPeer> peer;

    Line() {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        auto* any = reinterpret_cast<sockaddr*>(&address);
        if (bind(listener, any, size) == 0 && listen(listener, 4) == 0 && getsockname(listener, any, &size) == 0)
            port = ntohs(address.sin_port);
        hear({"socketSendHeaderCBConnectEvent", "fightSocketSendHeaderCBConnectEvent", "survivalCancelMatchEvent",
              "ShowSysMsg", "SocketDisConnectEvent", "SocketDisConnectPassiveEvent", "SocketServerConnectFailEvent",
              "showSocketInDisconnectEvent", "survivalEndEvent"});
    }
    ~Line() override {
        connection.disConnect();
        close(listener);
        pass(0);
    }

    void open(SOCKET_TYPE_T kind = SURVIVAL_MATCH) {
        ASSERT_TRUE(connection.connect("127.0.0.1", port, 1, "1.0.0", kind));
        peer = PierPeer::accept(listener);
    }
    void pass(float seconds) {
        base::Scheduler::get().step(seconds);
        client.settle();
    }
    // The events until this one, or for two seconds.
    std::vector<std::string> until(const std::string& last) {
        for (int i = 0; i < 2000 && std::ranges::count(heard, last) == 0; ++i) {
            pass(0.001f);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        pass(0.001f);
        return std::exchange(heard, {});
    }
};

TEST_F(Line, framesComeInPieces) {
    enter();
    const std::string both = PierPeer::frameOf(greeting + cancelled);
    for (size_t cut = 1; cut < both.size(); ++cut) {
        SCOPED_TRACE(cut);
        open();
        peer->send(std::string_view(both).substr(0, cut));
        std::this_thread::yield();
        peer->send(std::string_view(both).substr(cut));
        ASSERT_THAT(until("survivalCancelMatchEvent"),
                    UnorderedElementsAre("socketSendHeaderCBConnectEvent", "survivalCancelMatchEvent"));
        EXPECT_EQ(account().getGold(), 70u);
        EXPECT_EQ(GameWorld::getInstance()->socketSession, "pier-7");
        connection.disConnect();
        ASSERT_THAT(until("SocketDisConnectEvent"), ElementsAre("SocketDisConnectEvent"));
    }
}

// A good frame follows each; what it brings shows that the stream is still in step.
TEST_F(Line, nonsenseIsSkippedOrTold) {
    enter();
    expectedErrors = {"] reply "};
    const std::string tooLong = "00262145" + std::string(262145, 'x');
    const struct {
        std::string bytes;
        bool isTold = false;
    } cases[] = {
        {tooLong},
        {"00000005hello"},
        {"00000000"},
        {PierPeer::frameOf("not json\n")},
        {PierPeer::frameOf("{}\n")},
        {PierPeer::frameOf("\n\n")},
        {PierPeer::frameOf("[\"hello\"]\n")},
        {PierPeer::frameOf("[]\n"), true},
        {PierPeer::frameOf("[5006]\n"), true},
        {PierPeer::frameOf("[\"connect\",0,0,5]\n"), true},
        {PierPeer::frameOf("[9999,\"\",0,0,\"\",0,\"{}\"]\n"), true},
        {PierPeer::frameOf("[5002,\"\",0,0,\"\",-37,\"\"]\n"), true},
    };
    open(SURVIVAL_FIGHT);
    for (const auto& one : cases) {
        peer->send(one.bytes + PierPeer::frameOf(cancelled));
        std::vector<std::string> events = until("survivalCancelMatchEvent");
        EXPECT_EQ(events.size(), one.isTold ? 2u : 1u) << "case " << &one - cases;
        EXPECT_TRUE(connection.isConnected());
    }
}

// Unless the match is over, the player must hear of it.
TEST_F(Line, theServerGoes) {
    enter();
    const struct {
        const char* what;
        std::string last;
        bool isMissed;
    } cases[] = {
        {"between two frames", "", true},
        {"within a header", "0000", true},
        {"within a frame", "00000100abc", true},
        {"after a length below nothing", "-0000001", true},
        {"after its farewell", PierPeer::frameOf(ended), false},
        {"after the search was called off", PierPeer::frameOf(cancelled), false},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        open();
        peer->hearBody();
        peer->send(one.last);
        peer.reset();
        EXPECT_EQ(std::ranges::count(until("SocketDisConnectEvent"), "SocketDisConnectPassiveEvent"), one.isMissed);
        EXPECT_FALSE(connection.isConnected());
    }
    net().survivalHeartbeat(1);
    EXPECT_THAT(until("showSocketInDisconnectEvent"), ElementsAre("showSocketInDisconnectEvent"));
}

TEST_F(Line, silenceIsAnEndWhileAnAnswerIsDue) {
    enter();
    open();
    peer->send(PierPeer::frameOf(greeting));
    until("socketSendHeaderCBConnectEvent");
    pass(3600);
    EXPECT_TRUE(connection.isConnected());
    net().survivalHeartbeat(1);
    pass(29);
    EXPECT_TRUE(connection.isConnected());
    pass(2);
    EXPECT_THAT(until("SocketDisConnectPassiveEvent"),
                ElementsAre("SocketDisConnectEvent", "SocketDisConnectPassiveEvent"));
}

TEST_F(Line, nobodyIsThere) {
    close(listener);
    EXPECT_FALSE(connection.connect("127.0.0.1", port, 1, "1.0.0", SURVIVAL_MATCH));
    EXPECT_THAT(until("SocketServerConnectFailEvent"), ElementsAre("SocketServerConnectFailEvent"));
}

}  // namespace
