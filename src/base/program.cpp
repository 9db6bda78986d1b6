/*
 * Sets a program's variables from its command line, and finds its data folder. readOptions() looks
 * up each option and hands the words after it to take(), which uses up those that belong to the
 * option and has read() convert them. The type of the variable picks the overload.
 */
#include "base/program.h"

#include <charconv>
#include <filesystem>
#include <span>

namespace base {
namespace {

using Words = std::span<const char* const>;

bool isOption(std::string_view word) { return word.starts_with("--"); }

bool read(std::string_view word, std::string& text) {
    text = word;
    return true;
}

// The whole word has to be the number: "12x", an empty word or one out of range fails.
bool read(std::string_view word, auto& number) {
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    return error == std::errc() && end == word.data() + word.size();
}

bool read(std::string_view word, std::optional<float>& number) { return read(word, number.emplace()); }

bool read(std::string_view word, std::vector<uint32_t>& numbers) {
    numbers.clear();
    for (size_t begin = 0, end; begin <= word.size(); begin = end + 1) {
        // Behind the last comma find() gives npos, so the end of the word serves. "3,4" is read as
        // 0 to 1 and 2 to 3, then begin is 4 and the loop ends. "3," fails on the empty number at
        // its end.
        end = std::min(word.find(',', begin), word.size());
        if (!read(word.substr(begin, end - begin), numbers.emplace_back())) return false;
    }
    return true;
}

// Takes what belongs to the option from the front of the words.
bool take(Words& words, auto& value) {
    if (words.empty() || !read(words[0], value)) return false;
    words = words.subspan(1);
    return true;
}

// A switch uses up no word.
bool take(Words&, bool& isOn) { return isOn = true; }

// Needs at least one text, and adds to those already there.
bool take(Words& words, std::vector<std::string>& texts) {
    const size_t before = texts.size();
    for (; !words.empty() && !isOption(words[0]); words = words.subspan(1)) texts.emplace_back(words[0]);
    return texts.size() > before;
}

bool take(Words& words, const OptionValue& value) {
    return std::visit([&](auto* place) { return take(words, *place); }, value);
}

}  // namespace

std::string findFolderAboveProgram(const std::string& holding) {
    std::error_code error;
    // Linux's link to the running program. If it can't be read, the path is empty and the loop is
    // skipped.
    std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe", error);
    while (folder.has_relative_path()) {
        folder = folder.parent_path();
        // Joining "" adds the "/" at the end.
        if (std::filesystem::exists(folder / holding, error)) return (folder / "").string();
    }
    return "";
}

bool readOptions(int count, const char* const* all, const std::map<std::string_view, Option>& options) {
    Words words(all + 1, all + count);
    // Skips the program's name, so count must be at least 1.
    while (!words.empty()) {
        const auto option = options.find(words[0]);
        words = words.subspan(1);
        if (option == options.end() || !take(words, option->second.value)) return false;
        const auto& more = option->second.more;
        // Asked for only if the next word isn't an option; a word that is there but doesn't fit is
        // an error. What was set before a failure stays set.
        if (more && !words.empty() && !isOption(words[0]) && !take(words, *more)) return false;
    }
    return true;
}

}  // namespace base
