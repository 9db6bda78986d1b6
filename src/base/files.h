#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "base/value.h"

namespace base {

// Files of the game and of the player. Relative paths are looked for in the search folders, in
// order, and written below the writable path. Reading is allowed from any thread.
class Files {
 public:
    static Files& get();

    std::string readText(Str path) const;            // whole; empty when missing
    std::vector<uint8_t> readBytes(Str path) const;  // whole; empty when missing
    Value readPropertyList(Str path) const;          // null when missing or broken
    bool exists(Str path) const;
    std::vector<std::string> list(Str folder) const;  // the paths of its files in all search folders, sorted
    std::string fullPath(Str path) const;             // "" when there is none

    void addSearchPath(Str folder, bool front = false);
    void setSearchPaths(std::vector<std::string> folders);

    std::string getWritablePath() const;  // ends in "/"
    void setWritablePath(Str folder);
    bool write(Str path, std::string_view data);  // all of it or nothing
    bool createDirectory(Str path);               // each level
    bool removeDirectory(Str path);               // with all in it; only below the writable path, never through a link
};

// Unpacks in the background: beside the folder first, into it when complete. An archive with an
// entry that points outside is refused.
void unpackZip(Str archive, Str folder, Fn<bool /*ok*/> done);

}  // namespace base
