/*
 * Unpacks a zip archive on a thread of its own and reports the result through the main thread's
 * queue. The entries first go into a folder beside the target, with their names, sizes and
 * checksums tested, and are moved over once the whole archive has passed. A bad archive thus
 * leaves the target's files as they were; a failure while moving can leave part of the new ones
 * there.
 */
#include <minizip/unzip.h>

#include <array>
#include <filesystem>
#include <fstream>
#include <memory>
#include <system_error>
#include <thread>

#include "base/files.h"
#include "base/log.h"
#include "base/scheduler.h"

namespace base {
namespace {

namespace fs = std::filesystem;

constexpr uint64_t largestUnpacked = uint64_t{1} << 30;  // bytes of one archive

bool staysInside(const std::string& entry) {
    if (entry.empty() || entry[0] == '/' || entry.find('\\') != std::string::npos ||
        entry.find(':') != std::string::npos) {
        return false;
    }
    // Compared part by part: "a/../b" is refused, "a..b/c" is not.
    for (const fs::path& part : fs::path(entry)) {
        if (part == "..") return false;
    }
    return true;
}

// Writes the entry the archive stands at below the folder.
bool unpackEntry(unzFile zip, const std::string& name, const fs::path& folder) {
    std::error_code error;
    const fs::path target = folder / name;
    // A slash at the end marks a folder. The name must not be empty here, which staysInside has
    // ruled out.
    if (name.back() == '/') {
        fs::create_directories(target, error);
        return !error;
    }
    fs::create_directories(target.parent_path(), error);
    if (error || unzOpenCurrentFile(zip) != UNZ_OK) return false;
    std::ofstream file(target, std::ios::binary | std::ios::trunc);
    std::array<char, 1 << 16> buffer;
    int read = 0;
    while ((read = unzReadCurrentFile(zip, buffer.data(), buffer.size())) > 0 && file) file.write(buffer.data(), read);
    // Closed before the test below, so that a failure to write the last buffered bytes shows in
    // the stream's state.
    file.close();
    // minizip reports a wrong checksum when an entry that was read to its end is closed.
    const bool soundSum = unzCloseCurrentFile(zip) == UNZ_OK;
    return read == 0 && file && soundSum;
}

// An archive that is cut off in its last bytes seems to have no entries, too.
bool isEmpty(const std::string& archive) {
    constexpr uintmax_t closingRecord = 22;  // bytes
    std::error_code error;
    return fs::file_size(archive, error) == closingRecord;
}

bool unpackAll(const std::string& archive, const fs::path& folder) {
    const std::unique_ptr<void, int (*)(unzFile)> zip(unzOpen64(archive.c_str()), unzClose);
    unz_global_info64 info;
    if (!zip || unzGetGlobalInfo64(zip.get(), &info) != UNZ_OK || (info.number_entry == 0 && !isEmpty(archive))) {
        logError("%s: not an archive", archive.c_str());
        return false;
    }
    uint64_t room = largestUnpacked;
    for (uint64_t i = 0; i < info.number_entry; ++i) {
        // Zeroed, and filled up to one byte less than its size, so the name ends in a null; a name
        // of 1024 bytes or more is refused below.
        std::array<char, 1024> name{};
        unz_file_info64 entry;
        const bool readable =
            (i == 0 || unzGoToNextFile(zip.get()) == UNZ_OK) &&
            unzGetCurrentFileInfo64(zip.get(), &entry, name.data(), name.size() - 1, nullptr, 0, nullptr, 0) == UNZ_OK;
        if (!readable || entry.size_filename >= name.size() || !staysInside(name.data())) {
            logError("%s: refused, entry \"%s\"", archive.c_str(), name.data());
            return false;
        }
        if (entry.uncompressed_size > room) {  // no entry is read beyond the size that it tells
            logError("%s: refused, too large", archive.c_str());
            return false;
        }
        // Subtracting from what is left cannot overflow, as a sum could. After 700 MiB, 324 MiB
        // remain, so an entry of 400 MiB is refused.
        room -= entry.uncompressed_size;
        if (!unpackEntry(zip.get(), name.data(), folder)) {
            logError("%s: could not unpack \"%s\"", archive.c_str(), name.data());
            return false;
        }
    }
    return true;
}

// Moves each file to its place below the folder, over an older one.
bool moveInto(const fs::path& from, const fs::path& folder) {
    std::error_code error;
    fs::create_directories(folder, error);
    for (const auto& entry : fs::recursive_directory_iterator(from, error)) {
        const fs::path target = folder / entry.path().lexically_relative(from);
        if (entry.is_directory()) {
            fs::create_directories(target, error);
        } else {
            fs::rename(entry.path(), target, error);
        }
        if (error) {
            logError("%s: %s", target.c_str(), error.message().c_str());
            return false;
        }
    }
    return !error;
}

bool unpack(const std::string& archive, fs::path folder) {
    // "out/" becomes "out"; otherwise the folder beside it would be "out/.unpacking", within the
    // target.
    if (!folder.has_filename()) folder = folder.parent_path();
    const fs::path beside = folder.string() + ".unpacking";
    std::error_code error;
    // Clears what an interrupted run left. The name depends on the folder alone, so two archives
    // must not go into one folder at the same time.
    fs::remove_all(beside, error);
    fs::create_directories(beside, error);
    const bool ok = !error && unpackAll(archive, beside) && moveInto(beside, folder);
    fs::remove_all(beside, error);
    return ok;
}

}  // namespace

void unpackZip(Str archive, Str folder, Fn<bool> done) {
    std::thread([archive, folder, done = std::make_shared<Fn<bool>>(std::move(done))]() mutable {
        const bool ok = unpack(archive, folder);
        // Moved on, so the thread keeps no share of the callback, and what it captured is freed
        // where the queue runs.
        runOnMainThread([ok, done = std::move(done)] {
            if (*done) (*done)(ok);
        });
    }).detach();
}

}  // namespace base
