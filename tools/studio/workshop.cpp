/*
 * Makes files only when their key differs from the one noted in the diary, a text file in the
 * target folder. A key is a hash of the recipe number, the name and the ingredients, so file times
 * play no part. A run reads the diary, makes what is due on a few threads, removes what is left
 * over and writes the diary anew, in that order. The free functions read text files and unfold
 * lines with braces.
 */
#include "workshop.h"

#include <algorithm>
#include <atomic>
#include <fstream>
#include <iostream>
#include <iterator>
#include <mutex>
#include <sstream>
#include <stdexcept>
#include <thread>

namespace fs = std::filesystem;

namespace {

// Raise it when the same ingredients give another result.
constexpr const char* recipe = "2";

// FNV-1a with 64 bits. The diary keeps its results between runs, so another hash would make the
// known files due again.
uint64_t hash(const std::string& text) {
    uint64_t value = 14695981039346656037ull;
    for (unsigned char c : text) value = (value ^ c) * 1099511628211ull;
    return value;
}

}  // namespace

Workshop::Workshop(fs::path source, fs::path target) : source(std::move(source)), target(std::move(target)) {}

void Workshop::add(const std::string& name, const std::string& ingredients, std::function<void()> make) {
    jobs.push_back({name, hash(recipe + name + ingredients), std::move(make)});
}

// Without a diary the map is empty and all jobs are due. The get() takes the one blank behind the
// key, and the name is the rest of the line, so it may hold blanks itself.
std::map<std::string, uint64_t> Workshop::readDiary() const {
    std::map<std::string, uint64_t> made;
    std::ifstream in(diary());
    uint64_t key;
    std::string name;
    while (in >> key && in.get() && std::getline(in, name)) made[name] = key;
    return made;
}

int Workshop::run() {
    std::map<std::string, uint64_t> before = readDiary();
    std::vector<const Job*> due;
    std::map<std::string, uint64_t> now;
    for (const Job& job : jobs) {
        auto old = before.find(job.name);
        // Due when new, when its key changed, or when the file is gone although the diary knows
        // it. The pointers into jobs hold only as long as nothing is added during the run.
        if (old == before.end() || old->second != job.key || !fs::exists(target / job.name)) due.push_back(&job);
        now[job.name] = job.key;
    }

    std::mutex guard;
    std::atomic<size_t> next = 0;
    int failed = 0;
    auto work = [&] {
        // The counter is atomic, so no two threads get the same job. The make functions run side
        // by side and have to guard whatever they share.
        for (size_t at; (at = next++) < due.size();) {
            try {
                fs::create_directories((target / due[at]->name).parent_path());
                due[at]->make();
            } catch (const std::exception& error) {
                std::lock_guard lock(guard);
                std::cerr << due[at]->name << ": " << error.what() << "\n";
                // Without its key here, a file from an earlier run is removed below, and the job
                // is due again next time.
                now.erase(due[at]->name);
                ++failed;
            }
        }
    };
    std::vector<std::thread> hands;
    // Half the cores, but one to four: 6 give 3 threads, 16 give 4, and 0, which means unknown,
    // gives 1.
    for (unsigned i = 0; i < std::clamp(std::thread::hardware_concurrency() / 2, 1u, 4u); ++i) hands.emplace_back(work);
    for (std::thread& hand : hands) hand.join();

    for (const auto& [name, key] : before) {
        if (!now.count(name)) fs::remove(target / name);
    }
    std::ofstream out(diary());
    for (const auto& [name, key] : now) out << key << " " << name << "\n";
    if (!due.empty()) std::cout << due.size() - failed << " files made\n";
    return failed;
}

std::string readText(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

std::vector<std::string> readLines(const fs::path& file) {
    std::vector<std::string> lines;
    std::istringstream in(readText(file));
    for (std::string line; std::getline(in, line);) {
        const size_t first = line.find_first_not_of(" \t\r");
        if (first == std::string::npos || line[first] == '#') continue;
        lines.push_back(line.substr(first, line.find_last_not_of(" \t\r") - first + 1));
    }
    return lines;
}

std::vector<std::string> splitWords(const std::string& line) {
    std::istringstream in(line);
    return {std::istream_iterator<std::string>(in), {}};
}

std::vector<std::string> filesBelow(const fs::path& folder, const std::string& ending) {
    std::vector<std::string> names;
    if (!fs::exists(folder)) return names;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        // The ending includes its dot, as extension() does: with ".txt", "a/b.txt" becomes "a/b".
        if (entry.path().extension() != ending) continue;
        std::string name = fs::relative(entry.path(), folder).string();
        names.push_back(name.substr(0, name.size() - ending.size()));
    }
    std::sort(names.begin(), names.end());
    return names;
}

std::string replaced(std::string text, const std::string& from, const std::string& to) {
    // The search goes on behind the inserted text, so the new text may contain the old: "a" to
    // "aa" turns "aba" into "aabaa". The old text must not be empty, or the loop never ends.
    for (size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size())
        text.replace(at, from.size(), to);
    return text;
}

namespace {

std::vector<std::string> valuesOf(const std::string& braces) {
    std::vector<std::string> values;
    if (const size_t dots = braces.find(".."); dots != std::string::npos) {
        const std::string first = braces.substr(0, dots);
        for (int value = std::stoi(first); value <= std::stoi(braces.substr(dots + 2)); ++value) {
            std::string text = std::to_string(value);
            // A zero in front of the first number sets the width: "08..11" gives 08, 09, 10, 11.
            if (first[0] == '0' && first.size() > text.size()) text.insert(0, first.size() - text.size(), '0');
            values.push_back(text);
        }
        return values;
    }
    std::istringstream in(braces);
    for (std::string value; std::getline(in, value, ',');) values.push_back(value);
    return values;
}

}  // namespace

std::vector<std::string> expand(const std::string& line) {
    std::vector<std::string> lines{""};
    for (size_t at = 0; at < line.size();) {
        const size_t open = line.find('{', at);
        const size_t close = line.find('}', open);
        const std::string plain = line.substr(at, close == std::string::npos ? close : open - at);
        for (std::string& each : lines) each += plain;
        if (close == std::string::npos) break;
        const std::vector<std::string> values = valuesOf(line.substr(open + 1, close - open - 1));
        // The line splits at the first braces with several values, and later ones must have as
        // many: "a{0..2}b{x,y,z}" gives a0bx, a1by and a2bz.
        if (lines.size() == 1) lines.resize(values.size(), lines[0]);
        if (values.size() != lines.size()) throw std::runtime_error("braces of different length: " + line);
        for (size_t i = 0; i < lines.size(); ++i) lines[i] += values[i];
        at = close + 1;
    }
    return lines;
}
