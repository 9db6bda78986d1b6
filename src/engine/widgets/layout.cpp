#include "engine/widgets/layout.h"

#include <zlib.h>

#include <algorithm>
#include <charconv>
#include <cmath>

#include "base/files.h"
#include "base/log.h"
#include "engine/input.h"

namespace engine {
namespace {

constexpr size_t deepest = 64;
constexpr int mostNames = 1000;    // of one line
constexpr int mostNodes = 20'000;  // of one file
constexpr size_t largestFile = 16 << 20;
constexpr float rowGap = 8;
constexpr std::string_view packedMark = "LAY1";

constexpr std::string_view stockKinds[] = {"node",   "sprite", "particle", "button", "check",  "image", "text",
                                           "bitmap", "field",  "bar",      "panel",  "scroll", "page",  "list",
                                           "single", "map",    "atlas",    "slider", "layout", "audio"};

struct Word {
    std::string text;
    bool quoted = false;  // begins with a quote: a text or a name as it stands
};

struct Line {
    int number = 0;
    size_t depth = 0;
    std::vector<Word> words;
};

bool readNumber(std::string_view text, float& number) {
    const char* end = text.data() + text.size();
    const auto [stopped, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && stopped == end && std::isfinite(number);
}

bool readWhole(std::string_view text, int& number) {
    const char* end = text.data() + text.size();
    const auto [stopped, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && stopped == end;
}

// "a,b" or "axb"
bool readPair(std::string_view text, char between, float& first, float& second) {
    const size_t middle = text.find(between);
    return middle != std::string_view::npos && readNumber(text.substr(0, middle), first) &&
           readNumber(text.substr(middle + 1), second);
}

bool readColor(std::string_view text, Color3& color) {
    uint32_t rgb = 0;
    const char* end = text.data() + text.size();
    const auto [stopped, error] = std::from_chars(text.data(), end, rgb, 16);
    if (text.size() != 6 || error != std::errc() || stopped != end) return false;
    color = {static_cast<uint8_t>(rgb >> 16), static_cast<uint8_t>(rgb >> 8), static_cast<uint8_t>(rgb)};
    return true;
}

// "back,enter", or "7"
bool readKeys(std::string_view text, ValueList& keys) {
    static const std::map<std::string_view, int> codes = {{"back", keyBack}, {"enter", '\r'}};
    while (!text.empty()) {
        const std::string_view key = text.substr(0, text.find(','));
        const auto found = codes.find(key);
        if (found == codes.end() && key.size() != 1) return false;
        keys.push_back(found != codes.end() ? found->second : key.front());
        text.remove_prefix(std::min(key.size() + 1, text.size()));
    }
    return true;
}

bool mayHoldText(Str kind) { return kind != "node" && kind != "layout" && kind != "audio" && kind != "particle"; }

class LayoutParser {
 public:
    LayoutParser(std::string_view text, Str name) : rest(text), name(name) {}

    std::unique_ptr<LayoutFile> run() {
        auto file = std::make_unique<LayoutFile>();
        std::vector<Line> lines;
        for (int number = 1; !rest.empty(); ++number) {
            at = number;
            Line line = readLine();
            line.number = number;
            if (!line.words.empty()) lines.push_back(std::move(line));
        }
        size_t next = 0;
        for (; next < lines.size() && isSheet(lines[next]); ++next) file->sheets.push_back(lines[next].words[1].text);
        if (next < lines.size()) {
            std::vector<LayoutNode> roots = readNodes(lines, next, {}, 0);
            if (!roots.empty()) file->root = std::move(roots[0]);
        } else {
            mistake("there is no node");
        }
        for (; next < lines.size(); ++next) {
            at = lines[next].number;
            readTrack(lines[next], *file);
        }
        if (mistakes > 1) first += " (and " + std::to_string(mistakes - 1) + " more)";
        if (mistakes) logError("%s", first.c_str());
        return file;
    }

 private:
    void mistake(Str what) {
        if (mistakes++ == 0) first = name + ":" + std::to_string(at) + ": " + what;
    }

    static bool isSheet(const Line& line) {
        return line.depth == 0 && line.words.size() == 2 && line.words[0].text == "sheet" && !line.words[0].quoted &&
               line.words[1].text.ends_with(".plist");
    }

    // --- Words ---

    Line readLine() {
        const size_t end = std::min(rest.find('\n'), rest.size());
        std::string_view text = rest.substr(0, end);
        rest.remove_prefix(std::min(end + 1, rest.size()));

        Line line;
        const size_t blanks = std::min(text.find_first_not_of(' '), text.size());
        line.depth = blanks / 2;
        text.remove_prefix(blanks);
        while (!text.empty() && text[0] != '#') {
            if (text[0] == ' ' || text[0] == '\t' || text[0] == '\r')
                text.remove_prefix(1);
            else
                line.words.push_back(readWord(text));
        }
        return line;
    }

    // Up to the next blank outside quotes. The quotes themselves go, \" and \n stand for what they say.
    Word readWord(std::string_view& text) {
        Word word;
        word.quoted = text[0] == '"';
        bool inside = false;
        size_t i = 0;
        for (; i < text.size(); ++i) {
            const char c = text[i];
            if (c == '"') {
                inside = !inside;
            } else if (inside && c == '\\' && i + 1 < text.size()) {
                const char next = text[++i];
                word.text += next == 'n' ? '\n' : next;
            } else if (!inside && (c == ' ' || c == '\t' || c == '\r')) {
                break;
            } else {
                word.text += c;
            }
        }
        if (inside) mistake("a quote is not closed");
        text.remove_prefix(i);
        return word;
    }

    // --- Names ---

    // name · a,b,c · stem{1..7}rest
    std::vector<std::string> readNames(const Word& word) {
        if (word.quoted) return {word.text};
        std::vector<std::string> names;
        std::string_view all = word.text;
        while (true) {
            const size_t comma = std::min(all.find(','), all.size());
            addNumbered(all.substr(0, comma), names);
            if (comma == all.size()) return names;
            all.remove_prefix(comma + 1);
        }
    }

    void addNumbered(std::string_view pattern, std::vector<std::string>& names) {
        const size_t open = pattern.find('{');
        const size_t dots = pattern.find("..", open);
        const size_t close = pattern.find('}', dots);
        if (open == std::string_view::npos || close == std::string_view::npos) {
            names.emplace_back(pattern);
            return;
        }
        int from = 0;
        int to = 0;
        if (!readWhole(pattern.substr(open + 1, dots - open - 1), from) ||
            !readWhole(pattern.substr(dots + 2, close - dots - 2), to) || to < from ||
            int64_t{to} - from >= mostNames) {
            return mistake("numbers like {1..7} expected in " + std::string(pattern));
        }
        for (int64_t i = from; i <= to; ++i) {
            names.push_back(std::string(pattern.substr(0, open)) + std::to_string(i) +
                            std::string(pattern.substr(close + 1)));
        }
    }

    // --- Nodes ---

    struct Step {
        Vec2 position;
        bool countTags = false;
    };

    // The nodes of the line at next and of those below it that belong to it.
    std::vector<LayoutNode> readNodes(const std::vector<Line>& lines, size_t& next, Size parent, size_t depth) {
        const Line& line = lines[next++];
        at = line.number;
        LayoutNode node;
        Step step;
        bool placed = true;
        std::vector<std::string> names;
        if (line.words.size() < 2) {
            mistake("a name and a kind expected");
        } else {
            names = readNames(line.words[0]);
            readKind(line.words[1].text, node);
            size_t word = 2;
            placed = readPlace(line.words, word, node, parent);
            for (; word < line.words.size(); ++word) readOption(line.words[word], node, step);
        }

        if (node.size == Size{} && node.cls == "button") node.size = {120, 40};
        if (node.size == Size{} && node.cls == "image") node.size = {48, 48};
        const Size own = node.size;
        while (next < lines.size() && lines[next].depth > line.depth) {
            if (depth + 1 >= deepest) {
                at = lines[next++].number;
                mistake("too deep");
                continue;
            }
            for (LayoutNode& child : readNodes(lines, next, own, depth + 1)) node.children.push_back(std::move(child));
        }
        placeInRows(node.children, own);
        if (node.size == Size{} && isCornered(node.cls)) node.size = extentOf(node.children);

        const int weight = countNodes(node);
        std::vector<LayoutNode> nodes;
        for (size_t i = 0; i < names.size(); ++i) {
            if (const int cost = i == 0 ? 1 : weight; !afford(cost, depth)) {
                mistake("too many nodes");
                break;
            }
            LayoutNode& copy = nodes.emplace_back(node);
            copy.name = names[i];
            copy.position = node.position + step.position * static_cast<float>(i);
            if (step.countTags) copy.tag = static_cast<int>(node.tag + static_cast<int64_t>(i));
            if (!placed && depth > 0) copy.own["placed"] = false;
        }
        return nodes;
    }

    // The children of a line's first node are paid for already. The root always stands.
    bool afford(int nodes, size_t depth) {
        if (nodes > nodesLeft) return depth == 0 && nodes == 1;
        nodesLeft -= nodes;
        return true;
    }

    static void readKind(Str kind, LayoutNode& node) {
        if (std::find(std::begin(stockKinds), std::end(stockKinds), kind) != std::end(stockKinds))
            node.cls = kind;
        else
            node.custom = kind;
    }

    static int countNodes(const LayoutNode& node) {
        int count = 1;
        for (const LayoutNode& child : node.children) count += countNodes(child);
        return count;
    }

    // Kinds that are placed by their lower left corner, and are as large as what they hold unless told otherwise.
    static bool isCornered(Str kind) {
        return kind == "panel" || kind == "scroll" || kind == "page" || kind == "list" || kind == "node";
    }

    static Vec2 anchorOf(const LayoutNode& node) {
        return node.anchor.value_or(isCornered(node.cls) ? Vec2{0, 0} : Vec2{0.5f, 0.5f});
    }

    static Size extentOf(const std::vector<LayoutNode>& children) {
        Size extent;
        for (const LayoutNode& child : children) {
            const Vec2 anchor = anchorOf(child);
            extent.width = std::max(extent.width, child.position.x + child.size.width * (1 - anchor.x));
            extent.height = std::max(extent.height, child.position.y + child.size.height * (1 - anchor.y));
        }
        return extent;
    }

    // x,y [WxH] · fill · - [WxH] · nothing. False: the place is left to the row.
    bool readPlace(const std::vector<Word>& words, size_t& next, LayoutNode& node, Size parent) {
        auto word = [&] {
            return next < words.size() && !words[next].quoted ? std::string_view(words[next].text) : "";
        };
        if (word() == "fill") {
            ++next;
            node.size = parent;
            node.anchor = Vec2{0, 0};
            return true;
        }
        const bool placed = readPair(word(), ',', node.position.x, node.position.y);
        if (placed || word() == "-") ++next;
        if (readPair(word(), 'x', node.size.width, node.size.height)) ++next;
        return placed;
    }

    // Nodes without a place stand side by side from the upper left, in new rows below where the parent is full.
    static void placeInRows(std::vector<LayoutNode>& children, Size parent) {
        float x = 0;
        float top = parent.height;
        float rowHeight = 0;
        for (LayoutNode& child : children) {
            if (!child.own.erase("placed")) continue;
            const Size room{child.size.width > 0 ? child.size.width : 100,
                            child.size.height > 0 ? child.size.height : 24};
            if (x > 0 && parent.width > 0 && x + room.width > parent.width) {
                x = 0;
                top -= rowHeight + rowGap;
                rowHeight = 0;
            }
            const Vec2 anchor = anchorOf(child);
            child.position = {x + room.width * anchor.x, top - room.height * (1 - anchor.y)};
            x += room.width + rowGap;
            rowHeight = std::max(rowHeight, room.height);
        }
    }

    // --- Options ---

    void readOption(const Word& word, LayoutNode& node, Step& step) {
        if (word.quoted) {
            if (node.custom.empty() && !mayHoldText(node.cls)) return mistake("a " + node.cls + " has no text");
            node.own["text"] = word.text;
            return;
        }
        const size_t equals = word.text.find('=');
        const std::string key = word.text.substr(0, equals);
        const std::string value = equals == std::string::npos ? "" : word.text.substr(equals + 1);
        const bool understood = equals == std::string::npos
                                    ? readFlag(key, node)
                                    : readCommon(key, value, node, step) || readOwn(key, value, node);
        if (!understood) mistake("\"" + word.text + "\" is not understood");
    }

    static bool readFlag(Str key, LayoutNode& node) {
        if (key == "hide")
            node.visible = false;
        else if (key == "off")
            node.off = true;
        else if (key == "through")
            node.through = true;
        else if (key == "password" || key == "loop")
            node.own[key] = true;
        else
            return false;
        return true;
    }

    static bool readCommon(Str key, Str value, LayoutNode& node, Step& step) {
        if (key == "anchor") {
            Vec2 anchor;
            if (!readPair(value, ',', anchor.x, anchor.y)) return false;
            node.anchor = anchor;
            return true;
        }
        if (key == "scale") {
            if (readPair(value, ',', node.scale.x, node.scale.y)) return true;
            if (!readNumber(value, node.scale.x)) return false;
            node.scale.y = node.scale.x;
            return true;
        }
        if (key == "alpha") {
            int opacity = 0;
            if (!readWhole(value, opacity)) return false;
            node.opacity = static_cast<uint8_t>(std::clamp(opacity, 0, 255));
            return true;
        }
        if (key == "tag") {
            step.countTags = value.ends_with("..");
            return readWhole(std::string_view(value).substr(0, value.size() - (step.countTags ? 2 : 0)), node.tag);
        }
        if (key == "click" || key == "touch" || key == "event") {
            node.callbackType = key == "click" ? "Click" : key == "touch" ? "Touch" : "Event";
            node.callbackName = value;
            return true;
        }
        if (key == "rot") return readNumber(value, node.rotation);
        if (key == "z") return readWhole(value, node.z);
        if (key == "step") return readPair(value, ',', step.position.x, step.position.y);
        if (key == "col") return readColor(value, node.color);
        return false;
    }

    static bool readOwn(Str key, Str value, LayoutNode& node) {
        float number = 0;
        float second = 0;
        Color3 color;
        const size_t colon = value.find(':');
        if (key == "pic" || key == "pressed" || key == "disabled" || key == "face" || key == "file" || key == "hint") {
            node.own[key] = value;
        } else if (key == "font" || key == "box" || key == "pct" || key == "vol" || key == "cover") {
            if (!readNumber(value, number)) return false;
            node.own[key] = double{number};
        } else if (key == "inner") {
            if (!readPair(value, 'x', number, second)) return false;
            node.own[key] = ValueList{double{number}, double{second}};
        } else if (key == "slice") {
            return readSlice(value, node);
        } else if (key == "outline" || key == "bg") {
            if (colon == std::string::npos || !readColor(value.substr(0, colon), color)) return false;
            if (!readNumber(value.substr(colon + 1), number)) return false;
            node.own[key] = ValueList{int{color.r}, int{color.g}, int{color.b}, double{number}};
        } else if (key == "keys") {
            ValueList keys;
            if (!readKeys(value, keys)) return false;
            node.own[key] = keys;
        } else if (key == "align") {
            if (value != "left" && value != "centre" && value != "right") return false;
            node.own[key] = value;
        } else if (key == "dir") {
            if (value != "vertical" && value != "horizontal" && value != "both") return false;
            node.own[key] = value;
        } else {
            return false;
        }
        return true;
    }

    static bool readSlice(std::string_view value, LayoutNode& node) {
        ValueList borders;
        while (borders.size() < 4) {
            const size_t comma = std::min(value.find(','), value.size());
            float border = 0;
            if (!readNumber(value.substr(0, comma), border) || border < 0) return false;
            borders.push_back(double{border});
            value.remove_prefix(std::min(comma + 1, value.size()));
        }
        node.own["slice"] = borders;
        return value.empty();
    }

    // --- Tracks ---

    // move path property frame=value …
    void readTrack(const Line& line, LayoutFile& file) {
        static const std::string_view properties[] = {"x", "y", "scaleX", "scaleY", "rot", "alpha", "show"};
        const std::vector<Word>& words = line.words;
        if (words[0].text != "move" || words.size() < 4)
            return mistake("only one node may stand at the edge, and \"move\" lines");
        if (std::find(std::begin(properties), std::end(properties), words[2].text) == std::end(properties)) {
            return mistake("\"" + words[2].text + "\" can't be moved");
        }
        LayoutTrack track{words[1].text == file.root.name ? "" : words[1].text, words[2].text, {}};
        for (size_t i = 3; i < words.size(); ++i) {
            const std::string_view key = words[i].text;
            const size_t equals = std::min(key.find('='), key.size());
            int frame = 0;
            float value = 0;
            const bool right = readWhole(key.substr(0, equals), frame) && equals < key.size() &&
                               readNumber(key.substr(equals + 1), value);
            if (!right || (!track.keys.empty() && frame <= track.keys.back().first)) {
                return mistake("frame=value in rising order expected, not " + std::string(key));
            }
            track.keys.emplace_back(frame, value);
        }
        file.tracks.push_back(std::move(track));
    }

    std::string_view rest;
    std::string name;
    int at = 0;
    int nodesLeft = mostNodes;
    int mistakes = 0;
    std::string first;
};

bool unpack(std::string_view packed, std::string& text) {
    z_stream stream{};
    if (inflateInit(&stream) != Z_OK) return false;
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = static_cast<uInt>(packed.size());
    int result = Z_OK;
    while (result == Z_OK && text.size() < largestFile) {
        char piece[16384];
        stream.next_out = reinterpret_cast<Bytef*>(piece);
        stream.avail_out = sizeof piece;
        result = inflate(&stream, Z_NO_FLUSH);
        text.append(piece, sizeof piece - stream.avail_out);
    }
    inflateEnd(&stream);
    return result == Z_STREAM_END;
}

std::unique_ptr<LayoutFile> unreadable(Str path) {
    logError("%s: not a layout", path.c_str());
    auto file = std::make_unique<LayoutFile>();
    file->root.cls = "image";
    file->root.name = path;
    return file;
}

}  // namespace

std::unique_ptr<LayoutFile> parseLayout(std::string_view text, Str nameInLog) {
    return LayoutParser(text, nameInLog).run();
}

std::unique_ptr<LayoutFile> readLayout(Str path) {
    const Files& files = Files::get();
    const std::string beside = path.substr(0, path.rfind('.')) + ".lay";
    const std::string found = path.ends_with(".csb") && files.exists(path) ? path : beside;
    if (!files.exists(found)) return nullptr;
    std::string text = files.readText(found);
    if (found == path && path.ends_with(".csb")) {
        std::string unpacked;
        if (!text.starts_with(packedMark) || !unpack(std::string_view(text).substr(packedMark.size()), unpacked)) {
            return unreadable(found);
        }
        text = std::move(unpacked);
    }
    if (text.empty() || text.find('\0') != std::string::npos) return unreadable(found);
    return parseLayout(text, found);
}

std::string packLayout(Str text) {
    uLongf size = compressBound(text.size());
    std::string packed(packedMark.size() + size, '\0');
    packed.replace(0, packedMark.size(), packedMark);
    compress(reinterpret_cast<Bytef*>(&packed[packedMark.size()]), &size, reinterpret_cast<const Bytef*>(text.data()),
             text.size());
    packed.resize(packedMark.size() + size);
    return packed;
}

}  // namespace engine
