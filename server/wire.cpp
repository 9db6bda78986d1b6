#include "wire.h"

#include <algorithm>
#include <cctype>

#include "wire/packing.h"

namespace server {
namespace {

constexpr size_t longestText = 128 << 10;  // unpacked
constexpr int deepestRequest = 16;
constexpr size_t mostGrowth = 30;  // a client unpacks no text that is larger than so many times its packed form

std::string unescape(const std::string& text) {
    const auto isDigit = [](unsigned char letter) { return std::isxdigit(letter) != 0; };
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        const bool isCode = text[i] == '%' && i + 2 < text.size() && isDigit(text[i + 1]) && isDigit(text[i + 2]);
        plain += isCode ? char(std::stoi(text.substr(i + 1, 2), nullptr, 16)) : text[i];
        if (isCode) i += 2;
    }
    return plain;
}

bool isTooDeep(const std::string& json) {
    int depth = 0;
    bool isInText = false;
    for (size_t i = 0; i < json.size() && depth <= deepestRequest; ++i) {
        const char c = json[i];
        if (c == '\\') ++i;
        if (c == '"') isInText = !isInText;
        if (!isInText) depth += (c == '[' || c == '{') - (c == ']' || c == '}');
    }
    return depth > deepestRequest;
}

}  // namespace

std::map<std::string, std::string> readForm(const std::string& body) {
    std::map<std::string, std::string> form;
    for (size_t begin = 0; begin < body.size();) {
        const size_t end = std::min(body.find('&', begin), body.size());
        const std::string field = body.substr(begin, end - begin);
        const size_t equals = std::min(field.find('='), field.size());
        form[field.substr(0, equals)] = equals < field.size() ? unescape(field.substr(equals + 1)) : "";
        begin = end + 1;
    }
    return form;
}

std::string valueOf(const std::map<std::string, std::string>& form, const char* key) {
    const auto found = form.find(key);
    return found == form.end() ? "" : found->second;
}

// A key may come more than once with an object, such as "boss": the next is called "boss2", then "boss3".
Json parseJson(const std::string& text) {
    if (text.size() > longestText || isTooDeep(text)) return {};
    std::string key;
    std::map<std::string, std::vector<Json>> objects;
    const auto collect = [&](int depth, Json::parse_event_t event, Json& parsed) {
        if (depth == 1 && event == Json::parse_event_t::key) key = parsed.get<std::string>();
        if (depth == 1 && event == Json::parse_event_t::object_end) objects[key].push_back(parsed);
        return true;
    };
    Json json = Json::parse(text, collect, false);
    if (!json.is_object()) return json.is_discarded() ? Json() : json;
    for (auto& [name, all] : objects)
        for (size_t i = 0; i < all.size(); ++i) json[i ? name + std::to_string(i + 1) : name] = std::move(all[i]);
    return json;
}

Json unpackJson(std::string_view packed) {
    std::string text;
    return unpackText(packed, text) ? parseJson(text) : Json();
}

Json unpackRequest(const std::string& body) {
    const bool hasHeader = body.size() > packedHeaderSize;
    Json request = hasHeader ? unpackJson(std::string_view(body).substr(packedHeaderSize)) : Json();
    return request.is_object() ? request : Json::object();
}

std::string packReply(const Json& reply) {
    const std::string text = reply.dump() + "\n";
    std::string body = packText(text);
    if (text.size() > mostGrowth * (body.size() - packedHeaderSize)) body = packTextLoosely(text);
    return body;
}

}  // namespace server
