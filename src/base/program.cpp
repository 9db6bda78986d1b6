#include "base/program.h"

#include <filesystem>

namespace base {

std::string findFolderAboveProgram(const std::string& holding) {
    std::error_code error;
    std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe", error);
    while (folder.has_relative_path()) {
        folder = folder.parent_path();
        if (std::filesystem::exists(folder / holding, error)) return (folder / "").string();
    }
    return "";
}

}  // namespace base
