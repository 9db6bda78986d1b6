// Bodies as they come and go. Nothing here trusts what it reads.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "frame/json.h"

namespace server {

inline constexpr size_t longestBody = 64 << 10;

std::map<std::string, std::string> readForm(const std::string& body);
std::string valueOf(const std::map<std::string, std::string>& form, const char* key);  // empty when it is missing

Json unpackRequest(const std::string& body);  // an empty object for whatever is damaged, too long or too deep
Json unpackJson(std::string_view packed);     // what follows a header; null for the same
Json parseJson(const std::string& text);
std::string packReply(const Json& reply);

}  // namespace server
