#pragma once

#include <string>
#include <string_view>

// A request or reply as it may be logged: the values of "password", "token", "sid", "httpSid" and "key" are left out,
// in forms as well as in JSON, and in JSON inside JSON.
std::string withoutSecrets(std::string_view text);

// Logs what was received; long texts come in pieces that the log can take.
void logReceived(const char* what, std::string_view text);
