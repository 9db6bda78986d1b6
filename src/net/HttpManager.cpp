#include "net/HttpManager.h"

#include <algorithm>

#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "base/clock.h"
#include "base/log.h"
#include "core/clock.h"
#include "core/log.h"
#include "engine/input.h"
#include "engine/system/net.h"
#include "net/MessageConvert.h"
#include "net/ServerManager.h"
#include "net/events.h"
#include "net/secrets.h"
#include "proto/counter_messages.h"
#include "proto/login_messages.h"
#include "proto/op_names.h"
#include "proto/weapon_messages.h"
#include "wire/headers.h"
#include "wire/packing.h"
#include "world/GameWorld.h"

using namespace qd;
using engine::HttpClient;

namespace {

constexpr int readSeconds = 30;
constexpr int64_t longestWaitMs = 60'000;  // what took longer has slept with the computer
constexpr long longestReply = 102399;      // packed

// The delay that has a reply booked in the frame in which its wait indicator goes. A tap between the two would find
// the screen as it was, and ask again.
constexpr int64_t inThisFrame = -1;

std::string platformSession() {
    return HeaderName::platformSession + (": " + encodeFormValue(ServerManager::getInstance()->sid));
}

void showText(std::string text) { raise(ev::ShowSysMsg, &text); }

// A reply that belongs to another request, as a repeated one may after a broken connection, is never booked.
bool answers(const ServerMessage& message, int op) {
    const int answered = message.getOpCode();
    if (message.errorCode != 0) return true;
    const bool isOther = answered == MessageVipPoints::op || answered == MessageCreateWeapon::op;  // may come instead
    return !message.lacksAnswer && (answered == op || isOther);
}

}  // namespace

HttpManager::HttpManager() { HttpClient::get().setReadTimeout(readSeconds); }

HttpManager::~HttpManager() { HttpClient::get().shutDown(); }

// Sending.

void HttpManager::sendMessage(const ServerMessage& message, bool wait) {
    post({message.toJsonString(), url, toTheWorld, message.getOpCode(), message.packed, wait, message.sid});
}

void HttpManager::sendMessage(const ServerMessage& message, MessageCallback callback, bool wait) {
    messageCallbacks[++requestId] = std::move(callback);
    post({message.toJsonString(), url, requestId, message.getOpCode(), message.packed, wait, message.sid});
}

void HttpManager::sendMessage(const std::string& text, TextCallback callback, bool wait) {
    textCallbacks[++requestId] = std::move(callback);
    post({text, url, requestId, textRequest, false, wait});
}

void HttpManager::sendMessageNoCallBack(const std::string& text, const std::string& url) {
    base::log("send no callback message: %s", withoutSecrets(text).c_str());
    HttpClient::get().send({.url = url.empty() ? this->url : url, .body = text});
}

void HttpManager::post(Post request) {
    if (request.wait) engine::Input::get().hearOnce();
    if (request.op == textRequest)
        base::log("send string message: %s", withoutSecrets(request.text).c_str());
    else
        base::log("send op: \"%s\", message: %s", opCodeLogName(request.op).c_str(),
                  withoutSecrets(request.text).c_str());
    request.number = ++requestNumber;
    last = request;
    if (request.wait && !isResendOffered) failed.clear();
    showWait(request);
    sendStr(request);
}

void HttpManager::reSendMessage() {
    if (failed.empty() && !last.packed && !last.text.empty()) failed.push_back(last);
    for (Post& request : failed) request.wait = true;
    sendAgain();
}

// What nobody waited for still covers nothing: a battle may have begun.
void HttpManager::resendUnasked() {
    if (!std::exchange(isResendOffered, false)) return;
    getCurrentGameAccount() ? sendAgain() : failed.clear();
}

void HttpManager::sendAgain() {
    isResendOffered = false;
    raise(ev::SendingAgain);
    for (Post& request : std::exchange(failed, {})) {
        base::log("reSendMessage : \"%s\"", withoutSecrets(request.text).c_str());
        request.isRepeat = false;
        showWait(request);
        sendStr(request);
    }
}

// What may rely on a request that got lost, as a battle does on its team, doesn't overtake it.
void HttpManager::offerResend(const Post& request) {
    isResendOffered = true;
    keepForResend(request);
    if (!awaited.isBusy) std::ranges::move(std::exchange(awaited.queue, {}), std::back_inserter(failed));
}

// A poll that fails again and again is kept once.
void HttpManager::keepForResend(const Post& request) {
    std::erase_if(failed, [&](const Post& kept) { return kept.text == request.text; });
    failed.push_back(request);
}

void HttpManager::sendStr(const Post& request) {
    if (request.packed) {
        if (isAskedAlready(request)) return;
        (request.wait ? awaited : polls).queue.push_back(request);
        return sendNextPacked();
    }
    HttpClient::get().send({.url = request.url, .body = request.text, .headers = {platformSession()}},
                           [this, request](const auto& response) {
                               response.ok ? take(request, read(request, response.body)) : fail(request, response);
                           });
}

// By a poll that still waits for its turn: its answer will be as new.
bool HttpManager::isAskedAlready(const Post& request) const {
    if (request.wait || request.id != toTheWorld) return false;
    return std::any_of(polls.queue.begin() + polls.isBusy, polls.queue.end(),
                       [&](const Post& other) { return other.text == request.text; });
}

void HttpManager::sendNextPacked() {
    if (!polls.isBusy) forgetPollsOfEarlierLogins();
    sendFirstOf(awaited.queue.empty() ? polls : awaited);
}

// Their answers would tell another player's news, or that this login is over.
void HttpManager::forgetPollsOfEarlierLogins() {
    const auto* world = GameWorld::getInstance();
    std::erase_if(polls.queue, [world](const Post& poll) { return world && poll.sid != world->sid; });
}

void HttpManager::sendFirstOf(Lane& lane) {
    if (lane.queue.empty() || std::exchange(lane.isBusy, true)) return;
    isPollOvertaken = &lane == &awaited;
    const Post& request = lane.queue.front();
    engine::HttpRequest packed{.url = request.url, .body = packText(request.text)};
    packed.headers.push_back(HeaderName::requestNumber + (": " + std::to_string(request.number)));
    if (request.op == MessageLogin::op) packed.headers.push_back(platformSession());
    HttpClient::get().send(std::move(packed), [this, &lane, sentAt = GetCurrentTime()](const auto& response) {
        lane.isBusy = false;
        const bool hasSlept = GetCurrentTime() - sentAt > longestWaitMs;
        if (&lane == &polls && (isPollOvertaken || hasSlept)) return sendNextPacked();
        const Answer answer = response.ok ? read(lane.queue.front(), response.body) : Answer();
        const bool isWorthARepeat = response.ok ? !answer.message : response.code == -1 && engine::findOwnServer;
        if (isWorthARepeat && !std::exchange(lane.queue.front().isRepeat, true)) {  // before newer balances come
            raise(ev::SendingAgain);
            return sendFirstOf(lane);
        }
        const Post answered = std::move(lane.queue.front());
        lane.queue.pop_front();
        response.ok ? take(answered, answer) : fail(answered, response);
        sendNextPacked();
    });
}

// The wait indicator.

int HttpManager::addWaitOpCode(int code) {
    waiting.push_back(code);
    return int(waiting.size());
}

int HttpManager::removeWaitOpCode(int code) {
    const auto found = std::ranges::find(waiting, code);
    if (found != waiting.end()) waiting.erase(found);
    return int(waiting.size());
}

void HttpManager::showWait(const Post& request) {
    if (!request.wait) return;
    addWaitOpCode(request.op);
    raise(ev::ShowNetWait);
}

void HttpManager::hideWait() {
    clearWaitOpCode();
    raise(ev::HideNetWait);
}

void HttpManager::hideWaitFor(int op) {
    if (removeWaitOpCode(op) == 0) raise(ev::HideNetWait);
}

// Answers.

HttpManager::Answer HttpManager::read(const Post& request, const std::string& reply) const {
    Answer answer{request.packed ? extract(reply) : reply};
    if (textCallbacks.contains(request.id)) return answer;
    answer.message = MessageConvert::convertMessage(answer.text.c_str());
    if (answer.message && !answers(*answer.message, request.op)) answer.message = nullptr;
    return answer;
}

void HttpManager::take(const Post& request, const Answer& answer) {
    logReceived("receive message", answer.text);
    const int error = MessageConvert::errorOf(answer.text.c_str());
    if (MessageErrorHandler::isNotSaved(error)) return failToSave(request, getErrorString(error));
    if (!answerText(request, answer.text)) answerMessage(request, answer.message);
}

void HttpManager::fail(const Post& request, const engine::HttpResponse& response) {
    base::log("ResponseCode : %ld", response.code);
    base::log("ErrorBuffer : %s", response.error.c_str());
    const bool isLogin = response.code == -1 && request.op == MessageLogin::op;
    isLogin ? keepForResend(request) : offerResend(request);
    endUnanswered();
    if (isLogin) return showText("server no start");
    raise(response.code != -1 ? ev::ShowTimeOut : ev::ShowNoNetwork);
}

void HttpManager::failToSave(const Post& request, std::string reason) {
    offerResend(request);
    endUnanswered();
    raise(ev::ShowNotSaved, &reason);
}

void HttpManager::endUnanswered() {
    hideWait();
    raise(ev::MessageError);
}

bool HttpManager::answerText(const Post& request, const std::string& text) {
    const auto callback = textCallbacks.extract(request.id);
    if (!callback) return false;
    callback.mapped()(text.c_str());
    hideWaitFor(textRequest);
    return true;
}

void HttpManager::answerMessage(const Post& request, const Ref<ServerMessage>& message) {
    if (!message) {
        hideWait();
        if (MessageErrorHandler::isBattleEnd(request.op)) {  // no page lies there to open anew: the town asks again
            const auto* world = GameWorld::getInstance();
            if (!world || !world->getRunningInstance()) return;  // it has been left, and the next may be on its way
            offerResend(request);
            return raise(ev::ExitInstance);
        }
        keepForResend(request);
        return showText(request.packed ? getUIString("UI_OPEN_PAGE_ANEW") : "message convert error");
    }
    hideWaitFor(request.op);
    if (message->errorCode != 0) {
        hideWait();
        return MessageErrorHandler::report(*message);
    }
    base::log("convert op: \"%s\"", opCodeLogName(message->getOpCode()).c_str());
    deliver(request, message);
}

void HttpManager::deliver(const Post& request, ServerMessage* message) {
    if (request.id == toTheWorld) {
        if (auto* world = GameWorld::getInstance()) world->enqueueMessage(message, inThisFrame);
    } else if (const auto callback = messageCallbacks.extract(request.id)) {
        callback.mapped()(message);
    }
}

// The first line of a packed reply; empty when it is damaged.
std::string HttpManager::extract(const std::string& reply) const {
    if (reply.size() <= packedHeaderSize) return {};
    const long length = readPackedLength(reply);
    if (length < 1 || length > longestReply) {
        DebugLog("invalid data size");
        return {};
    }
    if (reply.size() < packedHeaderSize + length) {
        DebugLog("data pkt size error");
        return {};
    }
    std::string text;
    if (!unpackText(std::string_view(reply).substr(packedHeaderSize, length), text)) {
        DebugLog("decrypt str error");
        return {};
    }
    return text.substr(0, text.find('\n') + 1);
}
