#pragma once

#include <stdexcept>

// Reading a key that isn't there throws, and so refuses the request; the library would end the program.
[[noreturn]] inline void jsonCheckFailed(const char* what) { throw std::out_of_range(what); }
#define JSON_ASSERT(holds) ((holds) ? void() : jsonCheckFailed(#holds))

#include <nlohmann/json.hpp>

using Json = nlohmann::json;

// Inside a struct: the fields that are stored, under their own names. One that an older save lacks keeps its default.
#define STORED(Type, ...)                                                    \
    friend void to_json(Json& json, const Type& value) {                     \
        NLOHMANN_JSON_EXPAND(NLOHMANN_JSON_PASTE(STORED_WRITE, __VA_ARGS__)) \
    }                                                                        \
    friend void from_json(const Json& json, Type& value) {                   \
        NLOHMANN_JSON_EXPAND(NLOHMANN_JSON_PASTE(STORED_READ, __VA_ARGS__))  \
    }
#define STORED_WRITE(field) json[#field] = value.field;
#define STORED_READ(field) server::readStored(json, #field, value.field);

namespace server {

template <class T>
void readStored(const Json& json, const char* key, T& field) {
    if (const auto found = json.find(key); found != json.end()) field = found->get<T>();
}

// The keys of both; of one that both have, the second's value.
inline Json with(Json keys, const Json& more) {
    if (!more.is_null()) keys.update(more);
    return keys;
}

// The records of a map as a list.
Json listOf(const auto& records) {
    Json list = Json::array();
    for (const auto& [key, record] : records) list.push_back(record);
    return list;
}

// A file of the game's folder server/; an empty object when there is none.
Json readServerFile(const std::string& name);

}  // namespace server
