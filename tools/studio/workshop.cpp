#include "workshop.h"

#include <algorithm>
#include <atomic>
#include <fstream>
#include <iostream>
#include <iterator>
#include <mutex>
#include <sstream>
#include <thread>

namespace fs = std::filesystem;

namespace {

// Raise it when the same ingredients give another result.
constexpr const char* kRecipe = "2";

uint64_t hash(const std::string& text) {
    uint64_t value = 14695981039346656037ull;
    for (unsigned char c : text) value = (value ^ c) * 1099511628211ull;
    return value;
}

}  // namespace

Workshop::Workshop(fs::path source, fs::path target) : source(std::move(source)), target(std::move(target)) {}

void Workshop::add(const std::string& name, const std::string& ingredients, std::function<void()> make) {
    jobs.push_back({name, hash(kRecipe + name + ingredients), std::move(make)});
}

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
        if (old == before.end() || old->second != job.key || !fs::exists(target / job.name)) due.push_back(&job);
        now[job.name] = job.key;
    }

    std::mutex guard;
    std::atomic<size_t> next = 0;
    int failed = 0;
    auto work = [&] {
        for (size_t at; (at = next++) < due.size();) {
            try {
                fs::create_directories((target / due[at]->name).parent_path());
                due[at]->make();
            } catch (const std::exception& error) {
                std::lock_guard lock(guard);
                std::cerr << due[at]->name << ": " << error.what() << "\n";
                now.erase(due[at]->name);
                ++failed;
            }
        }
    };
    std::vector<std::thread> hands;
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
        if (entry.path().extension() != ending) continue;
        std::string name = fs::relative(entry.path(), folder).string();
        names.push_back(name.substr(0, name.size() - ending.size()));
    }
    std::sort(names.begin(), names.end());
    return names;
}

std::string replaced(std::string text, const std::string& from, const std::string& to) {
    for (size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size()) text.replace(at, from.size(), to);
    return text;
}

std::vector<std::string> expand(const std::string& line) {
    const size_t open = line.find('{');
    const size_t close = line.find('}', open);
    if (open == std::string::npos || close == std::string::npos) return {line};
    const std::string braces = line.substr(open, close - open + 1);
    const std::string inside = braces.substr(1, braces.size() - 2);
    std::vector<std::string> values;
    if (const size_t dots = inside.find(".."); dots != std::string::npos) {
        const std::string first = inside.substr(0, dots);
        for (int value = std::stoi(first); value <= std::stoi(inside.substr(dots + 2)); ++value) {
            std::string text = std::to_string(value);
            if (first[0] == '0' && first.size() > text.size()) text.insert(0, first.size() - text.size(), '0');
            values.push_back(text);
        }
    } else {
        std::istringstream in(inside);
        for (std::string value; std::getline(in, value, ',');) values.push_back(value);
    }
    std::vector<std::string> lines;
    for (const std::string& value : values) {
        for (std::string& each : expand(replaced(line, braces, value))) lines.push_back(std::move(each));
    }
    return lines;
}
