#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "proto/ServerMessage.h"

namespace engine {
struct HttpResponse;
}

// Posts requests and turns each answer into a message for the game world or for the callback that waits for it; what
// goes wrong is announced by the events of net/events.h.
//
// Packed requests, those to the game server, are numbered, and their replies carry balances: an older one must not
// overtake a newer one. So what the player waits for goes out one after the other, and so do polls, which let the
// player go first. A poll that is on its way meanwhile holds nobody up; its reply may be stale, so it is asked again,
// and so is one that was on its way while the computer slept.
class HttpManager {
 public:
    using MessageCallback = std::function<void(qd::ServerMessage*)>;
    using TextCallback = std::function<void(const char*)>;

    HttpManager();
    ~HttpManager();
    HttpManager(const HttpManager&) = delete;

    // Where requests go that name no address of their own.
    void setUrl(std::string url) { this->url = std::move(url); }

    // With `wait`, the wait indicator shows until the answer. Without a callback the reply goes to the object that its
    // "dest" names. Of a series of quick taps only the first is heard then, unless its button goes step by step.
    void sendMessage(const qd::ServerMessage& message, bool wait);
    void sendMessage(const qd::ServerMessage& message, MessageCallback callback, bool wait);
    void sendMessage(const std::string& text, TextCallback callback, bool wait);
    // Nobody reads the answer, and a resend never repeats it.
    void sendMessageNoCallBack(const std::string& text, const std::string& url);

    // Repeats the requests that failed, or else the last one, under their old ids: their callbacks still wait. What the
    // game server has answered is never repeated, for its reply would be booked twice.
    void reSendMessage();
    // The dialog that offers that has gone with its scene, or never came: it is done by itself, unless the player has
    // left.
    void resendUnasked();

    int addWaitOpCode(int code);
    int removeWaitOpCode(int code);  // how many are left
    void clearWaitOpCode() { waiting.clear(); }

 private:
    static constexpr int toTheWorld = 0;
    static constexpr int textRequest = -1;  // in place of an op

    struct Post {
        std::string text, url;
        int id = toTheWorld;
        int op = textRequest;
        bool packed = false;
        bool wait = false;
        std::string sid{};  // the login that it belongs to
        int64_t number = 0;
        bool isRepeat = false;  // the first answer could not be read
    };

    struct Lane {
        std::deque<Post> queue;
        bool isBusy = false;  // the first is on its way
    };

    struct Answer {
        std::string text;
        qd::Ref<qd::ServerMessage> message;  // null when it can't be read, or only its text is wanted
    };

    void post(Post request);
    void sendStr(const Post& request);
    bool isAskedAlready(const Post& request) const;
    void sendNextPacked();
    void sendFirstOf(Lane& lane);
    void forgetPollsOfEarlierLogins();
    void offerResend(const Post& request);
    void sendAgain();
    void keepForResend(const Post& request);
    void showWait(const Post& request);
    void hideWait();
    void hideWaitFor(int op);

    Answer read(const Post& request, const std::string& reply) const;
    void take(const Post& request, const Answer& answer);
    void fail(const Post& request, const engine::HttpResponse& response);
    void failToSave(const Post& request, std::string reason);
    void endUnanswered();
    bool answerText(const Post& request, const std::string& text);
    void answerMessage(const Post& request, const qd::Ref<qd::ServerMessage>& message);
    void deliver(const Post& request, qd::ServerMessage* message);
    std::string extract(const std::string& reply) const;

    std::string url;
    Post last;
    std::vector<Post> failed;      // since the player last asked for something, and what was asked behind it
    bool isResendOffered = false;  // by a dialog, behind which only pages ask, for news, or by the next scene
    int requestId = toTheWorld;
    std::map<int, MessageCallback> messageCallbacks;
    std::map<int, TextCallback> textCallbacks;
    std::vector<int> waiting;  // ops whose indicator shows
    int64_t requestNumber = 0;
    Lane awaited, polls;
    bool isPollOvertaken = false;
};
