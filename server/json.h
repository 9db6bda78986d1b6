#pragma once

#include <stdexcept>

// Reading a key that a request lacks throws, and so refuses the request; the library would end the program.
[[noreturn]] inline void jsonCheckFailed(const char* what) { throw std::out_of_range(what); }
#define JSON_ASSERT(holds) ((holds) ? void() : jsonCheckFailed(#holds))

#include <nlohmann/json.hpp>

// Keeps the order of its keys.
using Json = nlohmann::ordered_json;
