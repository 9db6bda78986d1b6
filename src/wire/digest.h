#pragma once

#include <string>

// The SHA-256 of a file as 64 lower-case hexadecimal digits; "" when it can't be read. From any thread.
std::string sha256OfFile(const std::string& path);
