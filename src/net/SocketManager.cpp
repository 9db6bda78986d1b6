#include "net/SocketManager.h"

#include <algorithm>
#include <thread>

#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "account/events.h"
#include "base/log.h"
#include "base/scheduler.h"
#include "engine/input.h"
#include "engine/system/net.h"
#include "net/MessageConvert.h"
#include "net/events.h"
#include "net/secrets.h"
#include "net/socket_events.h"
#include "proto/op_names.h"
#include "proto/survival_messages.h"
#include "wire/packing.h"
#include "world/GameWorld.h"

using namespace qd;

namespace {

constexpr long longestBody = 262144;
constexpr long longestSkipped = 16 << 20;
constexpr float longestSilence = 30;
constexpr int connectHeader = 0;  // in place of an op

// Everything but the state of a fight, which is passed on to the other side.
bool isAnswered(int op) { return op != MessageSurvivalSynchronous::op; }

std::string withoutSession(const std::string& frame) {
    std::string text = withoutSecrets(frame);
    const auto* world = GameWorld::getInstance();
    const std::string session = world ? world->socketSession : "";
    for (size_t at; !session.empty() && (at = text.find(session)) != text.npos;) text.erase(at, session.size());
    return text;
}

bool receiveAll(engine::TcpSocket& socket, char* data, size_t size) {
    while (size > 0) {
        const int received = socket.receive(data, size);
        if (received <= 0) return false;
        data += received;
        size -= received;
    }
    return true;
}

bool skip(engine::TcpSocket& socket, long size) {
    char ignored[4096];
    for (long part; size > 0; size -= part) {
        part = std::min<long>(size, sizeof ignored);
        if (!receiveAll(socket, ignored, part)) return false;
    }
    return true;
}

}  // namespace

struct SocketManager::Connection {
    engine::TcpSocket socket;
    SOCKET_TYPE_T kind = SURVIVAL_MATCH;
};

SocketManager* SocketManager::getInstance() {
    static auto* only = new SocketManager;
    return only;
}

SocketManager::SocketManager() {
    base::Scheduler::get().schedule(this, "dispatchHandOff", [this](float seconds) {
        dispatchHandOff();
        breakSilence(seconds);
    });
}

// --- Opening and closing ---

bool SocketManager::connect(const std::string& host, int port, int serverId, const std::string& clientVersion,
                            SOCKET_TYPE_T kind) {
    this->host = host;
    this->port = port;
    this->serverId = serverId;
    this->clientVersion = clientVersion;
    this->kind = kind;
    if (!open()) {
        emitEventWithStrData(ev::SocketServerConnectFailEvent.name);
        return false;
    }
    base::log("%s", "connect success");
    sendHeader();
    return true;
}

bool SocketManager::reConnect() {
    {
        std::lock_guard guard(lock);
        if (opened) closeConnection();
    }
    if (!open()) return false;
    base::log("%s", "reconnect success");
    sendHeader();
    return true;
}

bool SocketManager::open() {
    auto made = std::make_shared<Connection>();
    made->kind = kind;
    if (!made->socket.connect(host, port)) return false;
    {
        std::lock_guard guard(lock);
        if (opened) closeConnection();
        opened = made;
        isOver = false;
    }
    std::thread([this, made] { receiveThread(made); }).detach();
    return true;
}

void SocketManager::disConnect() {
    {
        std::lock_guard guard(lock);
        if (!opened) return;
        closeConnection();
    }
    emitEventWithStrData(ev::SocketDisConnectEvent.name);
    base::log("%s", "connect close");
}

void SocketManager::closeConnection() {
    opened->socket.close();
    opened.reset();
    due.clear();
}

bool SocketManager::isConnected() const {
    std::lock_guard guard(lock);
    return opened != nullptr;
}

bool SocketManager::isAnswerDue() const {
    std::lock_guard guard(lock);
    return !due.empty();
}

// --- Sending ---

void SocketManager::sendMessage(const ServerMessage& message, bool wait, bool pack) {
    if (wait) engine::Input::get().hearOnce();  // what a fight tells goes on beside its taps
    const int op = message.getOpCode();
    if (!isConnected()) {
        emitEventWithStrData(ev::showSocketInDisconnectEvent.name);
        return base::log("showSocketInDisconnectEvent send op: \"%s\"", opCodeLogName(op).c_str());
    }
    if (wait) emitEventWithStrData(ev::ShowNetWait.name);
    const std::string text = message.toSocketString();
    if (isAnswered(op)) expectAnswer(op);
    sendPacket(text, pack);
    base::log("send op: \"%s\", message: %s", opCodeLogName(op).c_str(), withoutSession(text).c_str());
}

void SocketManager::sendHeader() {
    expectAnswer(connectHeader);
    sendPacket("[\"connect\"," + std::to_string(serverId) + ",-1,\"Client\",\"" + clientVersion + "\"]", true);
}

void SocketManager::sendPacket(const std::string& text, bool pack) {
    const std::string packet = pack ? packText(text) : frameText(text);
    Opened connection;
    {
        std::lock_guard guard(lock);
        connection = opened;
    }
    if (!packet.empty() && connection && connection->socket.send(packet.data(), packet.size())) return;
    emitEventWithStrData(ev::ShowSysMsg.name, getUIString("STR_SURVIVAL_SEND_FAIL"));
}

void SocketManager::expectAnswer(int op) {
    std::lock_guard guard(lock);
    if (!opened) return;  // the other side has hung up meanwhile
    if (due.empty()) quietSeconds = 0;
    due.push_back(op);
}

// --- Receiving, on the thread of a connection ---

void SocketManager::receiveThread(const Opened& connection) {
    std::string body;
    Received received;
    while ((received = receiveFrame(connection->socket, body)) == Received::frame) {
        std::lock_guard guard(lock);
        if (opened != connection) return;
        for (const std::string& line : extract(body)) explain(line, connection->kind);
    }
    breakOff(connection, received == Received::nothing);
}

// A frame that is too long gives an empty body.
SocketManager::Received SocketManager::receiveFrame(engine::TcpSocket& socket, std::string& body) {
    char header[packedHeaderSize];
    const int begun = socket.receive(header, sizeof header);
    if (begun <= 0) {
        base::log("headLength=%d, error = %d", begun, socket.lastError());
        return begun == 0 ? Received::farewell : Received::nothing;
    }
    if (!receiveAll(socket, header + begun, sizeof header - begun)) {
        base::log("packet reader fail");
        return Received::nothing;
    }
    const long length = readPackedLength({header, sizeof header});
    if (length < 0 || length > longestBody) {
        base::log("reader max buffer error");
        body.clear();
        const bool isSkipped = length >= 0 && length <= longestSkipped && skip(socket, length);
        return isSkipped ? Received::frame : Received::nothing;
    }
    body.resize(length);
    if (receiveAll(socket, body.data(), length)) return Received::frame;
    base::log("networkThread fail");
    return Received::nothing;
}

// The complete lines; none when the body is damaged.
std::vector<std::string> SocketManager::extract(const std::string& body) {
    std::vector<std::string> lines;
    std::string text;
    if (body.empty() || !unpackText(body, text)) return lines;
    for (size_t begin = 0, end; (end = text.find('\n', begin)) != text.npos; begin = end + 1)
        lines.push_back(text.substr(begin, end - begin));
    return lines;
}

void SocketManager::explain(const std::string& line, SOCKET_TYPE_T kind) {
    JsonText parsed(line.c_str());
    const In frame = parsed.root();
    if (!frame) return base::log("socket ParseError!!!!!!!!!!!!!!!!!");
    if (!frame.isArray()) return base::log("socket send no array!!!!!!!!!!!!!!!!!");
    std::vector<In> fields;
    for (const In field : frame.items()) fields.push_back(field);
    hasHeard = true;

    std::string word;
    if (!fields.empty() && fields[0].to(word)) {
        std::string session;
        if (word != "connect") return logReceived("receive socket message", line);
        base::log("receive socket message: [\"connect\"]");
        if (fields.size() < 4 || !fields[3].to(session)) return explainServerMessage(0, 0, "");
        noteAnswer(connectHeader);
        handOffs.push_back({.session = session});
        handOffEvent(kind == SURVIVAL_MATCH ? ev::socketSendHeaderCBConnectEvent.name
                                            : ev::fightSocketSendHeaderCBConnectEvent.name);
        return;
    }
    logReceived("receive socket message", line);
    int op = 0, err = 0;
    std::string payload;
    const bool isReply = fields.size() > 5 && fields[0].to(op) && fields[5].to(err) &&
                         (err != 0 || (fields.size() > 6 && fields[6].to(payload)));
    explainServerMessage(isReply ? op : 0, err, payload);
}

void SocketManager::explainServerMessage(int op, int err, const std::string& payload) {
    noteAnswer(op);
    const Ref<ServerMessage> reply = op != 0 ? MessageConvert::convertSocketMessage(op, err, payload.c_str()) : nullptr;
    handOffEvent(ev::HideNetWait.name);
    if (!reply) return handOffEvent(ev::ShowSysMsg.name, "message convert error");
    if (err == 0 && (op == MessageSurvivalEnd::op || op == MessageSurvivalCacelMatch::op)) isOver = true;
    handOffs.push_back({.reply = reply});
}

void SocketManager::noteAnswer(int op) {
    const auto answered = std::ranges::find(due, op);
    if (answered != due.end()) due.erase(answered);
}

// The server has gone, or has fallen silent. Before a match's end the player must know.
void SocketManager::breakOff(const Opened& connection, bool hasFailed) {
    std::lock_guard guard(lock);
    if (opened != connection) return;
    closeConnection();
    handOffEvent(ev::SocketDisConnectEvent.name);
    if (hasFailed || !isOver) handOffEvent(ev::SocketDisConnectPassiveEvent.name);
    base::log("%s", "connection break");
}

// --- What has come, on the main thread ---

void SocketManager::emitEventWithStrData(const std::string& name, const std::string& text) {
    std::lock_guard guard(lock);
    handOffEvent(name, text);
}

void SocketManager::handOffEvent(const std::string& name, const std::string& text) {
    const auto event = EventDelayMessage::create();
    event->eventName = name;
    event->text = text;
    handOffs.push_back({.event = event});
}

void SocketManager::dispatchHandOff() {
    std::vector<HandOff> entries;
    {
        std::lock_guard guard(lock);
        entries.swap(handOffs);
    }
    if (!GameWorld::getInstance()) return;
    for (const HandOff& entry : entries) act(entry);
}

void SocketManager::act(const HandOff& entry) {
    GameWorld& world = *GameWorld::getInstance();
    if (entry.event) return world.enqueueClientMessage(entry.event);
    if (entry.session) {
        world.socketSession = *entry.session;
        return;
    }
    ServerMessage& reply = *entry.reply;
    if (reply.errorCode != 0) {
        if (!MessageErrorHandler::checkError(reply))
            emitEventWithStrData(ev::ShowSysMsg.name, getErrorString(reply.errorCode));
        return;
    }
    base::log("convert op: \"%s\"", opCodeLogName(reply.getOpCode()).c_str());
    world.enqueueMessage(&reply, 0);
}

void SocketManager::breakSilence(float seconds) {
    Opened connection;
    {
        std::lock_guard guard(lock);
        quietSeconds = std::exchange(hasHeard, false) || due.empty() ? 0 : quietSeconds + seconds;
        if (quietSeconds > longestSilence) connection = opened;
    }
    if (connection) breakOff(connection, true);
}
