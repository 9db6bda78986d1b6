#include "wire/server_folder.h"

#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "base/log.h"

namespace {

constexpr int highestPort = 65535;

int checked(int port) { return port > 0 && port <= highestPort ? port : 0; }

// In place: a full disk has room for that.
void write(const std::string& file, const ServerSign& sign) {
    char line[100];
    const int size = std::snprintf(line, sizeof line, "%5d %5d %s %s\n", sign.port, sign.pierPort, sign.key.c_str(),
                                   sign.program.c_str());
    const int handle = open(file.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
    if (pwrite(handle, line, size, 0) != size || ftruncate(handle, size) != 0)
        base::logError("%s can't be written: no game will find this server", file.c_str());
    close(handle);
}

}  // namespace

ServerSign ServerSign::ofLast(const std::string& folder) {
    ServerSign sign;
    std::ifstream(folder + ServerFile::port) >> sign.port >> sign.pierPort >> sign.key >> sign.program;
    sign.port = checked(sign.port);
    sign.pierPort = checked(sign.pierPort);
    return sign;
}

ServerSign ServerSign::ofRunning(const std::string& folder) {
    const bool isHeld = !base::FileLock(folder + ServerFile::port).tryToTake(base::FileLock::shared);
    return isHeld ? ofLast(folder) : ServerSign();
}

// There must be room for a new store, and each file there must be open to us: some may be left by another user's game.
int obstacleIn(const std::string& folder) {
    std::error_code problem;
    std::filesystem::create_directories(folder, problem);
    if (problem) return problem.value();
    for (const auto& file : std::filesystem::directory_iterator(folder, problem))
        if (access(file.path().c_str(), R_OK | W_OK) != 0 && errno != ENOENT) return errno;
    const std::string probe = folder + "/probe";
    const int file = open(probe.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
    if (file < 0) return errno;
    const int obstacle = posix_fallocate(file, 0, 2 << 20);
    close(file);
    unlink(probe.c_str());
    return obstacle;
}

std::string markOf(const std::string& program) {
    std::error_code ignored;
    const auto time = std::filesystem::last_write_time(program, ignored).time_since_epoch().count();
    return std::to_string(time) + "-" + std::to_string(std::filesystem::file_size(program, ignored));
}

HungSign::HungSign(const std::string& folder, ServerSign sign) : held(folder + ServerFile::port) {
    sign.program = markOf("/proc/self/exe");
    write(folder + ServerFile::port, sign);
    held.waitFor(base::FileLock::alone);
}
