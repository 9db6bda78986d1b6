#include "moves.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <sstream>
#include <stdexcept>

#include "workshop.h"

namespace {

Turn between(const Turn& a, const Turn& b, double t) {
    auto mix = [t](double from, double to) { return from + (to - from) * t; };
    return {mix(a.angle, b.angle),   mix(a.x, b.x),           mix(a.y, b.y),
            mix(a.scaleX, b.scaleX), mix(a.scaleY, b.scaleY), mix(a.alpha, b.alpha)};
}

const Turn& turnIn(const Pose& pose, const std::string& part) {
    static const Turn none;
    auto found = pose.find(part);
    return found == pose.end() ? none : found->second;
}

std::vector<std::string> splitAt(const std::string& text, char mark) {
    std::vector<std::string> pieces;
    std::istringstream in(text);
    for (std::string piece; std::getline(in, piece, mark);) pieces.push_back(piece);
    return pieces;
}

bool isNumber(const std::string& word) {
    return !word.empty() && word.find_first_not_of("-.0123456789") == std::string::npos;
}

class Reader {
 public:
    Moves result;

    void read(const std::filesystem::path& file) {
        if (!known.insert(file).second) return;
        for (const std::string& line : readLines(file)) {
            try {
                take(file, line);
            } catch (const std::exception& error) {
                throw std::runtime_error(file.string() + ": " + line + ": " + error.what());
            }
        }
        current = nullptr;
    }

 private:
    void take(const std::filesystem::path& file, const std::string& line) {
        const std::vector<std::string> words = splitWords(line);
        if (words[0] == "like") {
            const double before = reach;
            if (words.size() > 2) reach *= std::stod(words[2]);
            read(file.parent_path() / (words.at(1) + ".moves"));
            reach = before;
        } else if (words[0] == "pose") {
            const size_t colon = line.find(':');
            if (colon == std::string::npos) throw std::runtime_error("expected pose NAME: …");
            poses[words.at(1).substr(0, words[1].find(':'))] = parsePose(line.substr(colon + 1));
        } else if (words[0] == "point") {
            const std::string& place = words.at(2);
            const Point point{words[1], std::stod(place), std::stod(place.substr(place.find(',') + 1))};
            for (size_t i = 3; i < words.size(); ++i) {
                for (const std::string& name : expand(words[i])) result.points[name] = point;
            }
        } else if (words[0] == "also") {
            alias(words);
        } else if (isNumber(words[0])) {
            const size_t rest = line.find_first_of(" \t");
            move().keys.push_back({std::stoi(words[0]), parsePose(rest == std::string::npos ? "" : line.substr(rest))});
        } else if (words[0] == "cue") {
            move().cues.push_back({std::stoi(words.at(1)), words.at(2), words.size() > 3 ? words[3] : ""});
        } else if (words[0] == "late") {
            for (size_t i = 2; i < words.size(); ++i) move().late[words[i]] = std::stoi(words.at(1));
        } else {
            begin(words);
        }
    }

    Move& move() {
        if (!current) throw std::runtime_error("stands before any animation");
        return *current;
    }

    void begin(const std::vector<std::string>& words) {
        current = &(result.moves[words[0]] = {});
        for (size_t i = 1; i < words.size(); ++i) {
            if (words[i] == "loop")
                current->loop = true;
            else if (words[i] == "smooth")
                current->smooth = true;
            else
                current->length = std::stoi(words[i]);
        }
    }

    void alias(const std::vector<std::string>& words) {
        const auto equals = std::find(words.begin(), words.end(), "=");
        if (equals == words.end() || equals + 1 == words.end()) throw std::runtime_error("expected also NAME … = NAME");
        Move copy = result.moves.at(*(equals + 1));
        if (equals + 2 != words.end()) keepOnly(copy, {equals + 3, words.end()});
        for (auto name = words.begin() + 1; name != equals; ++name) result.moves.emplace(*name, copy);
    }

    static void keepOnly(Move& move, const std::set<std::string>& parts) {
        for (Key& key : move.keys) std::erase_if(key.pose, [&](const auto& each) { return !parts.count(each.first); });
    }

    Pose parsePose(const std::string& text) const {
        Pose pose;
        for (const std::string& piece : splitAt(text, ';')) {
            const std::vector<std::string> words = splitWords(piece);
            if (words.empty()) continue;
            if (words.size() == 1) {
                auto known = poses.find(words[0]);
                if (known == poses.end()) throw std::runtime_error("no pose " + words[0]);
                for (const auto& [part, turn] : known->second) pose[part] = turn;
            } else {
                pose[words[0]] = parseTurn(words);
            }
        }
        return pose;
    }

    Turn parseTurn(const std::vector<std::string>& words) const {
        Turn turn;
        for (size_t i = 1; i < words.size(); ++i) {
            const std::string& word = words[i];
            const size_t comma = word.find(',');
            if (word[0] == '*') {
                turn.scaleX = std::stod(word.substr(1));
                turn.scaleY = comma == std::string::npos ? turn.scaleX : std::stod(word.substr(comma + 1));
            } else if (word[0] == '~') {
                turn.alpha = std::stod(word.substr(1));
            } else if (comma != std::string::npos) {
                turn.x = std::stod(word) * reach;
                turn.y = std::stod(word.substr(comma + 1)) * reach;
            } else {
                turn.angle = std::stod(word);
            }
        }
        return turn;
    }

    std::set<std::filesystem::path> known;
    std::map<std::string, Pose> poses;
    Move* current = nullptr;
    double reach = 1;
};

}  // namespace

std::vector<std::string> Move::parts() const {
    std::set<std::string> names;
    for (const Key& key : keys) {
        for (const auto& [part, turn] : key.pose) names.insert(part);
    }
    return {names.begin(), names.end()};
}

Turn Move::at(const std::string& part, double frame) const {
    if (keys.empty()) return {};
    const auto shift = late.find(part);
    if (shift != late.end()) frame -= shift->second;
    if (loop && length && (frame < 0 || frame > length)) frame -= std::floor(frame / length) * length;
    const auto next = std::find_if(keys.begin(), keys.end(), [frame](const Key& key) { return key.frame > frame; });
    if (next == keys.begin()) return turnIn(next->pose, part);
    const Key& from = *(next - 1);
    if (next == keys.end() && !loop) return turnIn(from.pose, part);
    const Key& to = next == keys.end() ? keys.front() : *next;
    const int end = next == keys.end() ? length : next->frame;
    return between(turnIn(from.pose, part), turnIn(to.pose, part),
                   (frame - from.frame) / std::max(1, end - from.frame));
}

std::vector<std::pair<int, Turn>> Move::track(const std::string& part) const {
    const auto shift = late.find(part);
    const int behind = shift == late.end() ? 0 : shift->second;
    std::set<int> frames{0};
    if (loop) frames.insert(length);
    for (const Key& key : keys) {
        const int frame = key.frame + behind;
        if (frame <= length)
            frames.insert(frame);
        else if (loop)
            frames.insert(frame - length);
    }
    std::vector<std::pair<int, Turn>> track;
    for (int frame : frames) track.emplace_back(frame, at(part, frame));
    return track;
}

Moves readMoves(const std::filesystem::path& file) {
    Reader reader;
    reader.read(file);
    return std::move(reader.result);
}
