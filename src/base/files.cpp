/*
 * Looks up files in the search folders, reads them whole and writes them below the writable path.
 * Lookups by path go through fullPath(), and its "" for a missing file makes the reads come back
 * empty. The folders are one shared state behind a mutex: lookups hold it shared, the setters
 * alone. Property lists are built from XML events on a stack of containers still open.
 */
#include "base/files.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <set>
#include <shared_mutex>
#include <system_error>

#include "base/log.h"

namespace base {
namespace {

namespace fs = std::filesystem;

// The setters pass folders through withSlash(), so a path is made by plain joining: "data/" +
// "a.txt".
struct Folders {
    std::shared_mutex mutex;
    std::vector<std::string> search;
    std::string writable;

    // Allocated and left for the life of the process, so destructors of static objects can still
    // use it.
    static Folders& get() {
        static auto* only = new Folders;
        return *only;
    }
};

// An empty folder stays empty and so means the current one; a "/" in its place would mean the root
// of the file system.
std::string withSlash(std::string folder) {
    if (!folder.empty() && folder.back() != '/') folder += '/';
    return folder;
}

// An empty variable counts as unset. With HOME as "/home/me" and no XDG_DATA_HOME this gives
// "/home/me/.local/share/lanternport/".
std::string defaultWritablePath() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return withSlash(data) + "lanternport/";
    const char* home = std::getenv("HOME");
    return withSlash(home && *home ? home : "/tmp") + ".local/share/lanternport/";
}

// Takes the mutex by way of getWritablePath(), so no caller may hold it already.
std::string toWrite(Str path) { return path.starts_with("/") ? path : Files::get().getWritablePath() + path; }

template <class Bytes>
Bytes readWhole(const std::string& path) {
    std::error_code error;
    // Opened at its end, so that tellg() gives the size at once.
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    // Linux opens a folder for reading as if it were a file, and the end it reports is no length
    // to allocate. A failing tellg() gives -1, which ends below as empty.
    const std::streamoff size = file && !fs::is_directory(path, error) ? static_cast<std::streamoff>(file.tellg()) : 0;
    if (size <= 0) return {};
    Bytes bytes(static_cast<size_t>(size), {});
    file.seekg(0);
    file.read(reinterpret_cast<char*>(bytes.data()), size);
    // Drops the tail if fewer bytes came than were measured, as when the file shrank in between.
    bytes.resize(static_cast<size_t>(file.gcount()));
    return bytes;
}

// The elements of a property list, collected from the inside out.
class PropertyListReader : public XmlHandler {
 public:
    Value result;

    // Clearing the text keeps the blanks and line ends between elements out of the next value.
    // Other elements, such as the outer plist, open nothing, so the value inside them ends up as
    // the result.
    void startElement(const char* name, const char**) override {
        text.clear();
        const std::string_view kind = name;
        if (kind == "dict" || kind == "array") open.push_back({kind == "dict", {}, {}, {}});
    }

    void endElement(const char* name) override {
        const std::string_view kind = name;
        if (kind == "key") {
            if (!open.empty()) open.back().key = text;
        } else if (kind == "string") {
            put(Value(text));
        } else if (kind == "integer") {
            put(Value(Value(text).asInt64()));
        } else if (kind == "real") {
            put(Value(Value(text).asDouble()));
        } else if (kind == "true" || kind == "false") {
            put(Value(kind == "true"));
        } else if (kind == "dict" || kind == "array") {
            // Taken off the stack before put(), so that it lands in its parent. For a dict with
            // key "a" and an array of 3: the 3 goes into the array, the closed array under "a",
            // and the dict, with nothing left open, becomes the result.
            Open closed = std::move(open.back());
            open.pop_back();
            put(closed.isMap ? Value(std::move(closed.map)) : Value(std::move(closed.list)));
        }
        text.clear();
    }

    // The parser may deliver one text in several pieces, hence append.
    void textHandler(const char* piece, int length) override { text.append(piece, length); }

 private:
    struct Open {
        bool isMap;
        std::string key;
        ValueMap map;
        ValueList list;
    };

    // Inside a map the value goes under the last key read, and a repeated key keeps its last
    // value.
    void put(Value value) {
        if (open.empty()) {
            result = std::move(value);
        } else if (open.back().isMap) {
            open.back().map[open.back().key] = std::move(value);
        } else {
            open.back().list.push_back(std::move(value));
        }
    }

    std::vector<Open> open;
    std::string text;
};

}  // namespace

Files& Files::get() {
    static Files only;
    return only;
}

// The set sorts the paths and merges a file found in several search folders into one. A search
// folder without this subfolder only sets the error and adds nothing. The paths keep the folder in
// front, so they can be passed to readText() as they are.
std::vector<std::string> Files::list(Str folder) const {
    std::set<std::string> paths;
    std::error_code error;
    std::shared_lock lock(Folders::get().mutex);
    for (const std::string& root : Folders::get().search)
        for (const auto& entry : fs::directory_iterator(root + folder, error))
            if (entry.is_regular_file(error)) paths.insert(withSlash(folder) + entry.path().filename().string());
    return {paths.begin(), paths.end()};
}

// The first folder that has the path wins, so one added at the front hides files of the same name
// further back. A relative path found in none is tried from the current directory last.
std::string Files::fullPath(Str path) const {
    std::error_code error;
    if (path.starts_with("/")) return fs::exists(path, error) ? path : "";
    std::shared_lock lock(Folders::get().mutex);
    for (const std::string& folder : Folders::get().search) {
        std::string candidate = folder + path;
        if (fs::exists(candidate, error)) return candidate;
    }
    return fs::exists(path, error) ? path : "";
}

std::string Files::readText(Str path) const { return readWhole<std::string>(fullPath(path)); }

std::vector<uint8_t> Files::readBytes(Str path) const { return readWhole<std::vector<uint8_t>>(fullPath(path)); }

Value Files::readPropertyList(Str path) const {
    const std::string text = readText(path);
    // A missing file gives null without a word; one that is there but empty goes on to the parser.
    if (text.empty() && !exists(path)) return {};
    PropertyListReader reader;
    if (!parseXml(text, reader) || reader.result.isNull()) {
        logError("%s: not a property list", path.c_str());
        return {};
    }
    return reader.result;
}

bool Files::exists(Str path) const { return !fullPath(path).empty(); }

void Files::addSearchPath(Str folder, bool front) {
    std::unique_lock lock(Folders::get().mutex);
    auto& search = Folders::get().search;
    search.insert(front ? search.begin() : search.end(), withSlash(folder));
}

void Files::setSearchPaths(std::vector<std::string> folders) {
    for (std::string& folder : folders) folder = withSlash(std::move(folder));
    std::unique_lock lock(Folders::get().mutex);
    Folders::get().search = std::move(folders);
}

// Returns a copy made under the lock. The default is worked out anew at each call while none is
// set.
std::string Files::getWritablePath() const {
    std::shared_lock lock(Folders::get().mutex);
    return Folders::get().writable.empty() ? defaultWritablePath() : Folders::get().writable;
}

void Files::setWritablePath(Str folder) {
    std::unique_lock lock(Folders::get().mutex);
    Folders::get().writable = withSlash(folder);
}

// Writes a neighbour with ".new" at its end and renames it over the target. Until the rename the
// old content stays in place, so a failed write leaves it as it was.
bool Files::write(Str path, std::string_view data) {
    const std::string target = toWrite(path);
    const std::string unfinished = target + ".new";
    std::error_code error;
    // An error here isn't looked at: without the folder the file below doesn't open, and that is
    // reported.
    fs::create_directories(fs::path(target).parent_path(), error);
    {
        std::ofstream file(unfinished, std::ios::binary | std::ios::trunc);
        file.write(data.data(), static_cast<std::streamsize>(data.size()));
        // Closed before the check, because buffered bytes may only fail to be written now, as on a
        // full disk.
        file.close();
        if (!file) {
            logError("%s: could not be written", target.c_str());
            fs::remove(unfinished, error);
            return false;
        }
    }
    fs::rename(unfinished, target, error);
    if (error) logError("%s: %s", target.c_str(), error.message().c_str());
    return !error;
}

bool Files::createDirectory(Str path) {
    std::error_code error;
    fs::create_directories(toWrite(path), error);
    // Asks for the outcome, since create_directories() also returns false when the folder was
    // there before.
    return fs::is_directory(toWrite(path), error);
}

// A folder that doesn't exist counts as removed: remove_all() then finds nothing and reports no
// error.
bool Files::removeDirectory(Str path) {
    std::error_code error;
    const fs::path root = fs::weakly_canonical(getWritablePath(), error);
    // With the slash added, parent_path() cuts off just that: "/w/a/" becomes "/w/a", whether or
    // not the caller wrote the slash. Any ".." is resolved in the text before.
    const fs::path named = fs::path(withSlash(toWrite(path))).lexically_normal().parent_path();
    const fs::path real = fs::weakly_canonical(named, error);
    const fs::path inside = real.lexically_relative(root);
    // Seen from the root "/w", "/w/a/b" is "a/b" and passes, "/w" itself is "." and "/x" is
    // "../x", which are refused.
    const bool below = !inside.empty() && inside != "." && *inside.begin() != "..";
    // The second half compares the resolved folder with its resolved parent plus its own name;
    // they differ when the last step leads elsewhere.
    if (error || !below || fs::is_symlink(named) ||
        real != fs::weakly_canonical(named.parent_path(), error) / named.filename()) {
        logError("%s: not a folder that may be removed", path.c_str());
        return false;
    }
    fs::remove_all(real, error);
    return !error;
}

}  // namespace base
