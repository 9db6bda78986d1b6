#include "net/secrets.h"

#include <array>
#include <cctype>

#include "base/log.h"

namespace {

constexpr size_t logPieceSize = 10000;
constexpr std::array<std::string_view, 5> secretNames = {"password", "token", "sid", "httpSid", "key"};

struct Span {
    size_t begin = 0, end = 0;
};

bool isNamePart(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

size_t endOfFormValue(std::string_view text, size_t at) {
    const size_t end = text.find('&', at);
    return end == text.npos ? text.size() : end;
}

// The quote that ends a string: as deeply escaped as the one that began it.
size_t endOfText(std::string_view text, size_t at, size_t slashes) {
    for (size_t quote = text.find('"', at); quote != text.npos; quote = text.find('"', quote + 1)) {
        size_t before = 0;
        while (before < quote - at && text[quote - before - 1] == '\\') ++before;
        if (before <= slashes) return quote - before;
    }
    return text.size();
}

// The value behind a name that ends at `at`; empty when it isn't a name but part of a text.
Span findValue(std::string_view text, size_t at) {
    if (at < text.size() && text[at] == '=') return {at + 1, endOfFormValue(text, at + 1)};
    const auto skip = [&](std::string_view what) {
        while (at < text.size() && what.find(text[at]) != what.npos) ++at;
    };
    skip("\\");
    if (at >= text.size() || text[at] != '"') return {};
    ++at;
    skip(" ");
    if (at >= text.size() || text[at] != ':') return {};
    ++at;
    skip(" ");
    const size_t begin = at;
    skip("\\");
    if (at < text.size() && text[at] == '"') return {at + 1, endOfText(text, at + 1, at - begin)};
    const size_t end = text.find_first_of(",}]", begin);
    return {begin, end == text.npos ? text.size() : end};
}

// The next secret value at or after `from`.
Span findSecret(std::string_view text, size_t from, std::array<size_t, secretNames.size()>& next) {
    Span first{text.size(), text.size()};
    for (size_t i = 0; i < secretNames.size(); ++i) {
        const std::string_view name = secretNames[i];
        if (next[i] < from) next[i] = text.find(name, from);
        for (; next[i] < first.begin; next[i] = text.find(name, next[i] + 1)) {
            if (next[i] > 0 && isNamePart(text[next[i] - 1])) continue;
            const Span value = findValue(text, next[i] + name.size());
            if (value.begin == value.end) continue;
            if (value.begin < first.begin) first = value;
            break;
        }
    }
    return first;
}

}  // namespace

std::string withoutSecrets(std::string_view text) {
    std::string kept;
    std::array<size_t, secretNames.size()> next;
    for (size_t i = 0; i < secretNames.size(); ++i) next[i] = text.find(secretNames[i]);
    for (size_t at = 0; at < text.size();) {
        const Span secret = findSecret(text, at, next);
        kept += text.substr(at, secret.begin - at);
        at = secret.end;
    }
    return kept;
}

void logReceived(const char* what, std::string_view text) {
    const std::string line = withoutSecrets(text);
    if (line.size() < logPieceSize) return base::log("%s: %s", what, line.c_str());
    base::log("receive big message:");
    for (size_t at = 0; at < line.size(); at += logPieceSize) base::log("%s", line.substr(at, logPieceSize).c_str());
}
