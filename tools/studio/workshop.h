#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <vector>

// Makes files, but only those whose ingredients changed since the last time.
// Files that nobody asks for any more are removed.
class Workshop {
 public:
    Workshop(std::filesystem::path source, std::filesystem::path target);

    // ingredients: everything the result depends on, as text.
    void add(const std::string& name, const std::string& ingredients, std::function<void()> make);

    // Returns the number of files that could not be made; each gives one line on stderr.
    int run();

    std::filesystem::path source;
    std::filesystem::path target;

 private:
    struct Job {
        std::string name;
        uint64_t key;
        std::function<void()> make;
    };
    std::filesystem::path diary() const { return target / ".made"; }
    std::map<std::string, uint64_t> readDiary() const;

    std::vector<Job> jobs;
};

std::string readText(const std::filesystem::path& file);

// Lines without comments and blanks at their ends.
std::vector<std::string> readLines(const std::filesystem::path& file);
std::vector<std::string> splitWords(const std::string& line);

// All files below the folder with this ending, sorted; names are relative to it and without the ending.
std::vector<std::string> filesBelow(const std::filesystem::path& folder, const std::string& ending);

std::string replaced(std::string text, const std::string& from, const std::string& to);

// "{0..9}" or "{red,blue}": the line once for each value. Several braces go through theirs together.
std::vector<std::string> expand(const std::string& line);
