#include "net/StringPick.h"

#include <algorithm>
#include <cctype>
#include <charconv>

namespace {

std::string withoutQuotes(std::string text) {
    std::erase(text, '"');
    return text;
}

// The value of a field that may stand anywhere in an entry, in lower case and without quotes and blanks.
std::string valueIn(std::string_view entry, const std::string& name) {
    const std::string key = name + "\":";
    const size_t found = entry.find(key);
    if (found == entry.npos) return "";
    std::string value;
    for (const unsigned char c : entry.substr(found + key.size())) {
        if (c == ',') break;
        if (c != '"' && !std::isspace(c)) value += static_cast<char>(std::tolower(c));
    }
    return value;
}

template <class Number>
std::optional<Number> numberIn(const std::string& text) {
    const size_t begin = std::min(text.find_first_not_of(" \""), text.size());
    Number number = 0;
    if (std::from_chars(text.data() + begin, text.data() + text.size(), number).ec != std::errc()) return {};
    return number;
}

}  // namespace

std::string StringPick::pick(std::string_view key, char end) {
    const size_t found = rest.find(key);
    if (found == rest.npos) return "";
    const size_t begin = std::min(found + key.size() + (key == "{" ? 1 : 2), rest.size());
    const size_t stop = std::min(rest.find(end, begin), rest.size());
    const std::string value(rest.substr(begin, stop - begin));
    rest.remove_prefix(std::min(stop + 1, rest.size()));
    return value;
}

UpdateItem StringPick::readItem(std::string_view entry, const std::string& path) {
    StringPick fields(entry);
    UpdateItem item;
    item.path = path;
    item.version = numberIn<int>(fields.pick("ver", ',')).value_or(0);
    item.res = withoutQuotes(fields.pick("res", ','));
    item.size = numberIn<int64_t>(valueIn(entry, "size")).value_or(0);
    item.sha256 = valueIn(entry, "sha256");
    return item;
}

std::optional<UpdateReply> StringPick::parse(std::string_view text) {
    StringPick fields(text);
    const auto op = numberIn<int>(fields.pick("op", ','));
    const auto err = numberIn<int>(fields.pick("err", ','));
    if (!op || !err) return {};
    UpdateReply reply{*op, *err};
    if (reply.err == UpdateReply::outdated) return reply;

    const std::string path = withoutQuotes(fields.pick("path", ','));
    const std::string list = fields.pick("\"list\"", ']');
    StringPick entries(list);
    for (std::string entry = entries.pick("{", '}'); !entry.empty(); entry = entries.pick("{", '}')) {
        reply.items.push_back(readItem(entry, path));
    }
    return reply;
}
