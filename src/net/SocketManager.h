#pragma once

#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "core/GameMessage.h"
#include "proto/ServerMessage.h"

namespace engine {
struct TcpSocket;
}

enum SOCKET_TYPE_T {
    SURVIVAL_MATCH = 0,  // finds an opponent
    SURVIVAL_FIGHT = 1,  // carries the match
};

// The connection to the survival server. A thread for each connection reads what comes; all that follows from it
// happens on the main thread, once a frame. What the screens hear is listed in net/socket_events.h.
class SocketManager {
 public:
    static SocketManager* getInstance();
    SocketManager(const SocketManager&) = delete;

    // False when nobody answers there. Close an earlier connection first.
    bool connect(const std::string& host, int port, int serverId, const std::string& clientVersion, SOCKET_TYPE_T kind);
    void disConnect();
    bool isConnected() const;

    // With `wait` the wait indicator shows until the next reply.
    void sendMessage(const qd::ServerMessage& message, bool wait, bool pack);

    // For those who stop the clock meanwhile: an answer is on its way.
    bool isAnswerDue() const;

    // --- Kept for other callers ---
    bool reConnect();

 private:
    struct Connection;
    using Opened = std::shared_ptr<Connection>;

    // Something that has been received, for the main thread: one of the three.
    struct HandOff {
        qd::Ref<qd::EventDelayMessage> event;
        qd::Ref<qd::ServerMessage> reply;
        std::optional<std::string> session;
    };

    SocketManager();
    bool open();
    void sendHeader();
    void sendPacket(const std::string& text, bool pack);
    void expectAnswer(int op);
    void emitEventWithStrData(const std::string& name, const std::string& text = "");

    void receiveThread(const Opened& connection);
    enum class Received { frame, farewell, nothing };  // closed in order; broken
    static Received receiveFrame(engine::TcpSocket& socket, std::string& body);
    static std::vector<std::string> extract(const std::string& body);
    void breakOff(const Opened& connection, bool hasFailed);

    // Under the lock.
    void closeConnection();
    void explain(const std::string& line, SOCKET_TYPE_T kind);
    void explainServerMessage(int op, int err, const std::string& payload);
    void noteAnswer(int op);
    void handOffEvent(const std::string& name, const std::string& text = "");

    void dispatchHandOff();
    void act(const HandOff& entry);
    void breakSilence(float seconds);

    std::string host, clientVersion;
    int port = 0;
    int serverId = 0;
    SOCKET_TYPE_T kind = SURVIVAL_MATCH;

    mutable std::mutex lock;  // of all below
    Opened opened;            // null while closed
    std::vector<HandOff> handOffs;
    std::vector<int> due;    // ops that the server has yet to answer
    float quietSeconds = 0;  // that it has let pass
    bool hasHeard = false;   // something since the last frame
    bool isOver = false;     // the match has ended or was cancelled: the server may close now
};
