/*
 * Walks a folder tree, packs each skeleton that has an atlas, and deletes packed files whose JSON
 * is gone.
 */
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <vector>

#include "engine/skeletons/skeleton_files.h"

namespace fs = std::filesystem;

// Writes the binary form beside a skeleton's JSON form, unless that is done already.
static bool pack(const fs::path& file) {
    const fs::path packed = fs::path(file).replace_extension(".skel");
    // Equal times count as stale, so the file is packed again.
    if (fs::exists(packed) && fs::last_write_time(packed) > fs::last_write_time(file)) return true;
    std::ostringstream text;
    text << std::ifstream(file).rdbuf();
    const auto bytes = engine::packSkeleton(text.str(), file.string());
    // An empty result means failure; it leaves an older packed file untouched.
    if (bytes.empty()) return false;
    std::ofstream out(packed, std::ios::binary);
    out.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    return out.good();
}

int main(int count, char** arguments) {
    if (count != 2) {
        std::fprintf(stderr,
                     "usage: packskeleton FOLDER\nPacks each skeleton that has an atlas beside it, and removes the "
                     "packed form of those that are gone.\n");
        return 2;
    }
    bool good = true;
    // Removed only after the walk, so that the iterator never runs over a folder that is changing.
    std::vector<fs::path> left;
    for (const auto& entry : fs::recursive_directory_iterator(arguments[1])) {
        const fs::path& file = entry.path();
        if (file.extension() == ".skel" && !fs::exists(fs::path(file).replace_extension(".json"))) left.push_back(file);
        // One failure does not stop the others; it only turns the exit code to 1.
        if (file.extension() == ".json" && fs::exists(fs::path(file).replace_extension(".atlas"))) good &= pack(file);
    }
    for (const fs::path& file : left) fs::remove(file);
    return good ? 0 : 1;
}
