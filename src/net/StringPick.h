#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// One package of the update server.
struct UpdateItem {
    int version = 0;
    std::string path;  // its address is this, then the file
    std::string res;
    // Not every server tells these.
    int64_t size = 0;
    std::string sha256;
};

struct UpdateReply {
    static constexpr int outdated = -1;  // only a whole new game will do

    int op = 0;
    int err = 0;
    std::vector<UpdateItem> items;
};

// Reads the update server's answer. That looks like JSON but is read by searching: its fields keep their order.
class StringPick {
 public:
    static std::optional<UpdateReply> parse(std::string_view reply);  // none: this is no such answer

 private:
    explicit StringPick(std::string_view text) : rest(text) {}
    // What stands between the key with its `":` and the end mark; goes on behind that. Empty when the key is missing.
    std::string pick(std::string_view key, char end);
    static UpdateItem readItem(std::string_view entry, const std::string& path);

    std::string_view rest;
};
