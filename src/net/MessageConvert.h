#pragma once

#include "proto/ServerMessage.h"

// Turns what a server sent into the message of its op. Null when it isn't a reply that anybody reads; one with an error
// code becomes a bare message that only carries the code.
class MessageConvert {
 public:
    static int errorOf(const char* text);  // 0 when all is well, or when it is no reply
    static qd::Ref<qd::ServerMessage> convertMessage(const char* text);
    // From any thread.
    static qd::Ref<qd::ServerMessage> convertSocketMessage(int op, int err, const char* payload);
};

// Some errors have a reaction of their own: a battle that can't be settled closes, and a full chip bag is shown.
class MessageErrorHandler {
 public:
    static bool isBattleEnd(int op);
    // The server couldn't write. It has done nothing, and does it when it is asked once more and can.
    static bool isNotSaved(int errorCode);
    // Raises the events of a reply that failed; false when its text should be shown too.
    static bool checkError(qd::ServerMessage& message);
    // The same, and shows the text.
    static void report(qd::ServerMessage& message);
};
