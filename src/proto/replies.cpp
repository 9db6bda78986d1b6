/*
 * Keeps the map from an op to the function that decodes its reply, and uses it when a reply
 * arrives. The lists of replies have to be registered first; then readReply() looks the reader up,
 * lets it build the message and logs the faults gathered in the text meanwhile.
 */
#include "proto/replies.h"

#include "core/log.h"
#include "proto/op_names.h"

namespace qd {

void Replies::addReader(int op, ReplyReader reader) {
    // The same reader may come again, since each handler added for a message registers it anew.
    // Only a different reader for the op is reported, and the first one stays.
    if (readers.try_emplace(op, reader).first->second != reader) reportTwice(op);
}

void Replies::reportTwice(int op) { ErrorLog("reply %s: listed twice", opCodeLogName(op).c_str()); }

ReplyReader Replies::readerOf(int op) const {
    const auto found = readers.find(op);
    return found == readers.end() ? nullptr : found->second;
}

Ref<ServerMessage> readReply(int op, JsonText& text) {
    const ReplyReader reader = Replies::all().readerOf(op);
    if (!reader) {
        ErrorLog("reply %s: nobody reads it", opCodeLogName(op).c_str());
        return nullptr;
    }
    auto message = reader(text.root());
    reportFaults(op, text.faults);
    return message;
}

void reportFaults(int op, const ReplyFaults& faults) {
    if (faults.count == 0) return;
    // With a count of 3 the line shows the first fault and ", and 2 more". The joined text is a
    // temporary that lives until the call is over.
    ErrorLog("reply %s: %s%s", opCodeLogName(op).c_str(), faults.first.c_str(),
             faults.count > 1 ? (", and " + std::to_string(faults.count - 1) + " more").c_str() : "");
}

}  // namespace qd
