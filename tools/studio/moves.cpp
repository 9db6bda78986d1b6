/*
 * Reads the text of a .moves file, with the files it includes, into finished animations. Reader
 * takes it line by line: keys, cues and the like go into the open Draft, and any other line first
 * closes that draft, which turns its keys into tracks and stores the move under its names. Limbs,
 * poses and animations must therefore stand above the lines that use them. finish then drops the
 * helpers and adds the constant sways. movesText follows the same includes but only gathers their
 * raw text.
 */
#include "moves.h"

#include <algorithm>
#include <span>
#include <sstream>
#include <stdexcept>

#include "workshop.h"

namespace fs = std::filesystem;

namespace {

using Words = std::span<const std::string>;

constexpr const char* blowCue = "onAttack";

// Tests the characters alone, so a lone - or .. passes as well; numberOf then asks for a digit.
bool isNumber(const std::string& word) {
    return !word.empty() && word.find_first_not_of("-.0123456789") == std::string::npos;
}

double numberOf(const std::string& word) {
    if (!isNumber(word) || word.find_first_of("0123456789") == std::string::npos)
        throw std::runtime_error("\"" + word + "\" is no number");
    return std::stod(word);
}

// "3,4" or "0..12"
std::pair<double, double> pairOf(const std::string& word, const std::string& mark) {
    const size_t at = word.find(mark);
    if (at == std::string::npos) throw std::runtime_error("expected two numbers with " + mark + " in " + word);
    return {numberOf(word.substr(0, at)), numberOf(word.substr(at + mark.size()))};
}

const std::string& wordAt(Words words, size_t index) {
    if (index >= words.size()) throw std::runtime_error("the line ends too early");
    return words[index];
}

// The lines with their for … done written out.
std::vector<std::string> unrolled(const std::vector<std::string>& lines) {
    std::vector<std::string> result;
    for (auto line = lines.begin(); line != lines.end(); ++line) {
        if (!line->starts_with("for ")) {
            result.push_back(*line);
            continue;
        }
        const auto end = std::find(line, lines.end(), "done");
        if (end == lines.end()) throw std::runtime_error(*line + ": is never done");
        // The $ of a loop is filled in here, before read puts in the kind, so inside a loop it
        // means the word: for a b around late 2 arm-$ gives late 2 arm-a and late 2 arm-b.
        for (const std::string& word : splitWords(line->substr(4))) {
            for (auto inner = line + 1; inner != end; ++inner) result.push_back(replaced(*inner, "$", word));
        }
        line = end;
    }
    return result;
}

// Where it comes out of nothing, it does so at the last moment.
Track appearingSuddenly(const Track& track) {
    constexpr double lead = 1.5;
    Track sudden;
    for (const Key& key : track) {
        if (!sudden.empty() && sudden.back().turn.alpha == 0 && key.turn.alpha > 0) {
            // With keys at 0 (unseen) and 10 (seen) this adds an unseen one at 8.5 that already
            // has the place and angle of the coming key, so the part fades in there and isn't seen
            // travelling. If the keys are close, as 0 and 1, it goes to 0.01 to stay behind the
            // earlier one.
            Key before{std::max(sudden.back().frame + 0.01, key.frame - lead), key.turn};
            before.turn.alpha = 0;
            sudden.push_back(before);
        }
        sudden.push_back(key);
    }
    return sudden;
}

// An animation while its lines are read.
struct Draft {
    std::vector<std::string> names;
    // False for "also": a name that is already taken then keeps its animation.
    bool replaces = true;
    bool smooth = false;
    Move move;
    // By frame, so a second line for the same frame replaces the first.
    std::map<double, Pose> keys;
    // How many frames a part lags behind the written keys.
    std::map<std::string, double> late;

    struct Shake {
        Sway sway;
        double from = 0;
        double to = 0;
    };
    std::vector<Shake> shakes;

    // Builds the track of one part from all keys. A pose that doesn't name the part puts it at
    // rest there; it does not hold the pose before. A loop gets its first key again at the end,
    // unless a key already stands there. Needs at least one key.
    Track trackOf(const std::string& part, const Turn& rest) const {
        const double behind = late.contains(part) ? late.at(part) : 0;
        Track track;
        for (const auto& [frame, pose] : keys)
            track.push_back({frame + behind, pose.contains(part) ? pose.at(part) : rest, smooth});
        if (move.loop && keys.rbegin()->first < move.length)
            track.push_back({move.length + track.front().frame, track.front().turn, smooth});
        if (behind == 0) return track;

        Track within;
        // The lag pushes keys past the end. A loop takes its turn at the seam from there and uses
        // it at both 0 and the end, so it closes. Otherwise the part reaches its final turn at the
        // end after all, and waits in its first one at the start.
        const Turn last = turnAt(track, move.loop ? move.length : move.length + behind);
        within.push_back({0, move.loop ? last : track.front().turn, smooth});
        for (const Key& key : track) {
            // Wraps what ran over the end of a loop: with length 20 and a lag of 3, a key written
            // at 19 falls on 22 and comes back at 2. The repeated first key, at 23, is left out,
            // as the original already stands at 3.
            if (move.loop && key.frame > move.length && key.frame - move.length < behind)
                within.push_back({key.frame - move.length, key.turn, smooth});
        }
        for (const Key& key : track) {
            if (key.frame < move.length) within.push_back(key);
        }
        within.push_back({move.length, last, smooth});
        return within;
    }
};

class Reader {
 public:
    Reader(Rig& rig, const std::string& kind) : rig(rig), kind(kind) {}

    void read(const fs::path& file) {
        // A file counts once, which also ends circles of includes. A second include changes
        // nothing, even with another reach.
        if (!known.insert(file).second) return;
        if (!fs::exists(file)) throw std::runtime_error("there is no " + file.filename().string());
        for (const std::string& line : unrolled(readLines(file))) {
            try {
                take(file, replaced(line, "$", kind));
            } catch (const std::exception& error) {
                // Errors from an included file pass through here once for each file around it, so
                // the message shows the whole way down to the line.
                throw std::runtime_error(file.filename().string() + ": " + line + ": " + error.what());
            }
        }
        finishDraft();
    }

    Moves finish() {
        // Names with a leading _ serve as material for other animations and can go only now that
        // all lines are read.
        std::erase_if(moves, [](const auto& each) { return each.first.starts_with('_'); });
        for (auto& [name, move] : moves) {
            // Added last, so that derived animations don't inherit a sway already cut or stretched
            // and then get another on top; each gets whole swings for its final length.
            for (const Sway& sway : constantSways) {
                if (!move.still && (move.layer.empty() || move.layer.contains(sway.part)))
                    move.sway(sway, 0, move.length, rig);
            }
        }
        return std::move(moves);
    }

 private:
    void take(const fs::path& file, const std::string& line) {
        const std::vector<std::string> all = splitWords(line);
        const std::string& first = all[0];
        const Words words = Words(all).subspan(1);
        if (isNumber(first)) return addKey(numberOf(first), line.substr(first.size()));
        if (first == "cue") return addCue(words);
        if (first == "late") return addLate(words);
        if (first == "shake") return addShake(words);
        if (first == "only") return keepOnly(words);

        // The lines above belong to the open animation, those below end it. It has to be stored
        // before derive looks it up by name. Limb is tested before the search for "=", since its
        // lines have one too.
        finishDraft();
        if (first == "like") return include(file.parent_path(), words);
        if (first == "optional") return optional.insert(words.begin(), words.end());
        if (first == "sudden") return sudden.insert(words.begin(), words.end());
        if (first == "point") return addPoints(words);
        if (first == "limb") return addLimb(words);
        if (first == "always") return addConstantSway(words);
        if (first == "pose") return addPose(line.substr(first.size()));
        if (std::ranges::find(all, "=") != all.end()) return derive(first == "also" ? words : all, first != "also");
        begin(all);
    }

    void include(const fs::path& folder, Words words) {
        const double before = reach;
        // Factors multiply through nested includes, 2 within 1.5 making 3, and apply to offsets
        // and to goals without a part, not to angles. Poses keep the reach they were read with.
        if (words.size() > 1) reach *= numberOf(words[1]);
        read(folder / (wordAt(words, 0) + ".moves"));
        reach = before;
    }

    // False means a part that is declared optional and that this figure lacks, so callers skip it;
    // a part that is neither there nor optional is an error.
    bool has(const std::string& part) const {
        if (rig.find(part)) return true;
        if (optional.contains(part)) return false;
        throw std::runtime_error("the figure has no part " + part);
    }

    void addPoints(Words words) {
        const auto [x, y] = pairOf(wordAt(words, 1), ",");
        const std::string parent = has(words[0]) ? words[0] : "root";
        for (const std::string& pattern : words.subspan(2)) {
            for (const std::string& name : expand(pattern)) {
                // A point replaces a joint of the same name. As it goes to the end of the list,
                // the joints that hang directly in it are moved behind it, so that it still comes
                // before them.
                std::erase_if(rig.joints, [&](const Joint& joint) { return joint.name == name; });
                rig.joints.push_back({name, parent, x, y});
                std::ranges::stable_partition(rig.joints, [&](const Joint& joint) { return joint.parent != name; });
            }
        }
    }

    void addLimb(Words words) {
        if (wordAt(words, 1) != "=") throw std::runtime_error("expected limb NAME = PART …");
        limbs[words[0]].assign(words.begin() + 2, words.end());
    }

    void addConstantSway(Words words) {
        const std::string& part = wordAt(words, 1);
        if (has(part)) constantSways.push_back({part, wishOf(part, words.subspan(2)).turn, numberOf(words[0])});
    }

    // --- Poses ---

    void addPose(const std::string& text) {
        const size_t colon = text.find(':');
        const std::vector<std::string> name = splitWords(text.substr(0, colon));
        if (colon == std::string::npos || name.size() != 1) throw std::runtime_error("expected pose NAME: …");
        // Resolved right away, so a pose can build on earlier ones only, and changing one of those
        // later doesn't alter it.
        poses[name[0]] = wishesOf(text.substr(colon + 1));
    }

    Wishes wishesOf(const std::string& text) const {
        Wishes wishes;
        std::istringstream in(text);
        for (std::string piece; std::getline(in, piece, ';');) {
            const std::vector<std::string> words = splitWords(piece);
            if (words.empty()) continue;
            const Words values = Words(words).subspan(1);
            if (values.empty()) {
                if (!poses.contains(words[0])) throw std::runtime_error("there is no pose " + words[0]);
                // Goals go in after the rest: set lets the later of a goal and an angle above it
                // win, so a plain wish must not come second and clear a goal of the same pose.
                for (const bool reaching : {false, true}) {
                    for (const auto& [part, wish] : poses.at(words[0])) {
                        if (wish.goal.has_value() == reaching) set(wishes, part, wish);
                    }
                }
            } else if (limbs.contains(words[0])) {
                const std::vector<std::string>& parts = limbs.at(words[0]);
                if (values.size() > parts.size()) throw std::runtime_error("too many angles for " + words[0]);
                // Angles go to the parts in the order of the limb: with arm = upper lower hand,
                // "arm 10 _ 30" sets upper and hand and leaves lower as it was. Fewer angles than
                // parts are fine.
                for (size_t i = 0; i < values.size(); ++i) {
                    if (values[i] != "_" && has(parts[i]))
                        set(wishes, parts[i], wishOf(parts[i], values.subspan(i, 1)));
                }
            } else if (has(words[0])) {
                set(wishes, words[0], wishOf(words[0], values));
            }
        }
        return wishes;
    }

    // Of a goal and the angles of the parts that reach for it, the later one holds.
    void set(Wishes& wishes, const std::string& part, const Wish& wish) const {
        const auto above = [this](const std::string& name) { return rig.find(name) ? rig.find(name)->parent : ""; };
        for (auto& [other, earlier] : wishes) {
            if (above(other) == part || above(above(other)) == part) earlier.goal.reset();
        }
        if (wish.goal) {
            wishes.erase(above(part));
            wishes.erase(above(above(part)));
        }
        // Replaces the earlier wish as a whole: "hand 20; hand ~0" leaves the angle of hand at
        // rest.
        wishes[part] = wish;
    }

    // Starts from rest and lets each word change one thing, told by its first character. With
    // reach 2, "30 4,-2 ~0.5" gives angle 30, offset 8,-4 and alpha 0.5. The marked words are
    // tested before plain pairs, because scales and goals have commas too.
    Wish wishOf(const std::string& part, Words words) const {
        Wish wish;
        Turn& turn = wish.turn = rig.restOf(part);
        for (const std::string& word : words) {
            const std::string value = word.substr(1);
            const bool isPair = word.find(',') != std::string::npos;
            if (word == "<>") {
                turn.flipped = true;
            } else if (word[0] == '*') {
                std::tie(turn.scaleX, turn.scaleY) = pairOf(isPair ? value : value + "," + value, ",");
            } else if (word[0] == '~') {
                turn.alpha = numberOf(value);
            } else if (word[0] == ':') {
                turn.picture = pictureOf(part, value);
            } else if (word[0] == '@') {
                wish.goal = goalOf(value);
            } else if (isPair) {
                const auto [x, y] = pairOf(word, ",");
                turn.x = x * reach;
                turn.y = y * reach;
            } else {
                // "=30" and "30" store the same angle and differ in this flag alone; the last
                // angle on the line decides both.
                wish.absolute = word[0] == '=';
                turn.angle = numberOf(wish.absolute ? value : word);
            }
        }
        return wish;
    }

    std::string pictureOf(const std::string& part, const std::string& picture) const {
        const auto offered = rig.pictures.find(part);
        if (picture == "none" || (offered != rig.pictures.end() && std::ranges::count(offered->second, picture)))
            return picture;
        // An optional picture that the figure lacks falls back to the usual one, whose name is
        // empty.
        if (optional.contains(part + ":" + picture)) return "";
        throw std::runtime_error(part + " has no picture " + picture);
    }

    // "3,4" is a goal without a part and grows with reach; "hand:3,4" is tied to hand and doesn't.
    // If that part is optional and missing, there is no goal and the rest of the wish still
    // counts.
    std::optional<Wish::Goal> goalOf(const std::string& text) const {
        const size_t colon = text.find(':');
        const auto [x, y] = pairOf(text.substr(colon + 1), ",");
        if (colon == std::string::npos) return Wish::Goal{"", x * reach, y * reach};
        if (!has(text.substr(0, colon))) return std::nullopt;
        return Wish::Goal{text.substr(0, colon), x, y};
    }

    // --- Animations ---

    Draft& current() {
        if (!draft) throw std::runtime_error("belongs to no animation");
        return *draft;
    }

    // Any word that isn't an option must be the length. Without one it is 0, and then frame 0 is
    // the only one a key can have.
    void begin(Words words) {
        draft.emplace().names = {words[0]};
        for (const std::string& word : words.subspan(1)) {
            if (word == "loop")
                draft->move.loop = true;
            else if (word == "smooth")
                draft->smooth = true;
            else if (word == "still")
                draft->move.still = true;
            else
                draft->move.length = numberOf(word);
        }
    }

    const Move& moveNamed(const std::string& name) const {
        if (!moves.contains(name)) throw std::runtime_error("there is no animation " + name);
        return moves.at(name);
    }

    // Copies the source and applies the words from left to right, so their order matters: on 30
    // frames, "cut 0..10 speed 2" lasts 5, "speed 2 cut 0..10" lasts 10. cut and then switch
    // looping off, so loop has to follow them. only takes the rest of the line as its parts.
    void derive(Words words, bool replaces) {
        draft.emplace().replaces = replaces;
        size_t at = 0;
        for (; words[at] != "="; ++at) {
            for (const std::string& name : expand(words[at])) draft->names.push_back(name);
        }
        Move& move = draft->move = moveNamed(wordAt(words, ++at));
        while (++at < words.size()) {
            const std::string& word = words[at];
            if (word == "only") return keepOnly(words.subspan(at + 1));
            if (word == "cut") {
                const auto [from, to] = pairOf(wordAt(words, ++at), "..");
                move.cut(from, to);
            } else if (word == "speed" || word == "lasts") {
                const double value = numberOf(wordAt(words, ++at));
                if (value <= 0 || move.length <= 0) throw std::runtime_error("needs a time above 0");
                // Both become a factor on time: speed 2 gives 0.5, and lasts 12 on 30 frames gives
                // 0.4. The check above keeps either division from meeting 0.
                move.stretch(word == "speed" ? 1 / value : value / move.length);
            } else if (word == "then") {
                move.append(moveNamed(wordAt(words, ++at)), rig);
            } else if (word == "as") {
                renameBlows(move, wordAt(words, ++at));
            } else if (word == "quiet") {
                move.cues.clear();
            } else if (word == "back") {
                move.reverse();
            } else if (word == "loop" || word == "still") {
                (word == "loop" ? move.loop : move.still) = true;
            } else {
                throw std::runtime_error("what is " + word + "?");
            }
        }
    }

    static void renameBlows(Move& move, const std::string& name) {
        if (!std::ranges::count(move.cues, blowCue, &Cue::name)) throw std::runtime_error("it has no blow to rename");
        for (Cue& cue : move.cues) {
            if (cue.name == blowCue) cue.name = name;
        }
    }

    // Measures against the open animation, so its length must be known from its first line; both
    // ends are allowed.
    double frameWithin(double frame) {
        if (frame < 0 || frame > current().move.length) throw std::runtime_error("lies outside its animation");
        return frame;
    }

    void addKey(double frame, const std::string& text) {
        current().keys[frameWithin(frame)] = rig.solve(wishesOf(text));
    }

    void addCue(Words words) {
        Cue cue;
        cue.name = wordAt(words, 1);
        cue.frame = frameWithin(numberOf(words[0]));
        // A number and a text may follow in either order; of two alike the last one holds.
        for (const std::string& word : words.subspan(2)) {
            if (isNumber(word))
                cue.number = numberOf(word);
            else
                cue.text = word;
        }
        current().move.cues.push_back(cue);
    }

    void addLate(Words words) {
        const double frames = numberOf(wordAt(words, 0));
        for (const std::string& part : words.subspan(1)) {
            if (has(part)) current().late[part] = frames;
        }
    }

    // "shake 10..22/4 head 5" swings head by 5 degrees three times, 12 frames at a period of 4.
    // Without the slash the period is 3.
    void addShake(Words words) {
        const std::string& part = wordAt(words, 1);
        const size_t slash = words[0].find('/');
        const auto [from, to] = pairOf(words[0].substr(0, slash), "..");
        const double period = slash == std::string::npos ? 3 : numberOf(words[0].substr(slash + 1));
        if (has(part))
            current().shakes.push_back({{part, wishOf(part, words.subspan(2)).turn, period}, from, frameWithin(to)});
    }

    void keepOnly(Words parts) {
        // Starts afresh with root, so a derived animation loses the layer it copied. Names may be
        // limbs, which stand for all their parts.
        std::set<std::string>& layer = current().move.layer = {"root"};
        for (const std::string& name : parts) {
            for (const std::string& part : limbs.contains(name) ? limbs.at(name) : std::vector{name}) {
                if (has(part)) layer.insert(part);
            }
        }
    }

    // Turns the open draft into a stored move; without one it does nothing, so it may be called at
    // each line that could end an animation. In a derived one the copied tracks stay, except those
    // of parts that its own keys name.
    void finishDraft() {
        if (!draft) return;
        Move& move = draft->move;
        std::set<std::string> parts;
        for (const auto& [frame, pose] : draft->keys) {
            move.moments.push_back(frame);
            for (const auto& [part, turn] : pose) parts.insert(part);
        }
        for (const std::string& part : parts) {
            const Track track = draft->trackOf(part, rig.restOf(part));
            move.tracks[part] = sudden.contains(part) ? appearingSuddenly(track) : track;
        }
        // Shakes swing around the finished tracks and may create new ones, so they come after the
        // keys and before the layer is cut down.
        for (const Draft::Shake& shake : draft->shakes) move.sway(shake.sway, shake.from, shake.to, rig);
        if (!move.layer.empty())
            std::erase_if(move.tracks, [&](const auto& each) { return !move.layer.contains(each.first); });
        // Cues may be written in any order; those on the same frame keep the written one.
        std::ranges::stable_sort(move.cues, {}, &Cue::frame);
        for (const std::string& name : draft->names) {
            if (draft->replaces || !moves.contains(name)) moves[name] = move;
        }
        draft.reset();
    }

    Rig& rig;
    const std::string kind;
    Moves moves;
    std::set<fs::path> known;
    std::set<std::string> optional;
    std::set<std::string> sudden;
    std::map<std::string, std::vector<std::string>> limbs;
    std::map<std::string, Wishes> poses;
    std::vector<Sway> constantSways;
    std::optional<Draft> draft;
    double reach = 1;
};

// Puts the text of an included file right after the line that names it, so a change in any of them
// changes the whole. The set of known files keeps circles from running on forever.
void collectText(const fs::path& file, std::set<fs::path>& known, std::string& text) {
    if (!known.insert(file).second) return;
    for (const std::string& line : readLines(file)) {
        text += line + "\n";
        if (line.starts_with("like ")) collectText(file.parent_path() / (splitWords(line)[1] + ".moves"), known, text);
    }
}

}  // namespace

// Changes the rig as well: point lines add or replace joints in it, so whoever goes on to use
// these moves needs this same rig, not an earlier copy.
Moves readMoves(const fs::path& file, Rig& rig, const std::string& kind) {
    Reader reader(rig, kind);
    reader.read(file);
    return reader.finish();
}

std::string movesText(const fs::path& file) {
    std::set<fs::path> known;
    std::string text;
    collectText(file, known, text);
    return text;
}
