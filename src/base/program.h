#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace base {

// The nearest folder, from the running program's own upwards, that holds this relative path. Ends in "/"; "" when there
// is none. So a program finds its data from wherever it is started.
std::string findFolderAboveProgram(const std::string& holding);

// What an option of the command line sets. A switch stands alone, a list of numbers is "3,4", and a list of texts takes
// all words up to the next option.
using OptionValue = std::variant<bool*, int*, uint32_t*, float*, std::optional<float>*, std::string*,
                                 std::vector<uint32_t>*, std::vector<std::string>*>;
struct Option {
    OptionValue value;
    std::optional<OptionValue> more{};  // of a switch: what may follow it
};

// Reads the words after a program's name:
//
//     readOptions(count, words, {{"--port", {&port}}, {"--log", {&log}}, {"--check", {&check, &only}}})
//
// False when one of them isn't an option, or lacks its value.
bool readOptions(int count, const char* const* words, const std::map<std::string_view, Option>& options);

}  // namespace base
