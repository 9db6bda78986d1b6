// The collection.
#include "net/send.h"
#include "proto/collection_messages.h"

void NetHandler::initialPower() {
    send<qd::MessageInitialCollect>({.wait = false}, [](auto&) {});
}
