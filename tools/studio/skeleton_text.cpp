/*
 * Writes a figure and its moves as one JSON text with bones, slots, skin, events and animations.
 * For the animations, the tracks of a move become key lists by part and channel, first for bones
 * and then for slots; lists that equal the resting pose in all moves are then dropped together.
 * That comparison is made on finished text, so the resting pose has to pass through the same
 * methods as the moves. Angles and y change their sign on the way out, since the output counts
 * anticlockwise and upwards.
 */
#include <algorithm>
#include <cmath>

#include "figure.h"

namespace {

constexpr double frameRate = 30;

std::string quoted(const std::string& text) { return "\"" + text + "\""; }

// A JSON object or list, piece by piece.
class Json {
 public:
    explicit Json(char open) : close(open == '{' ? '}' : ']') { out += open; }
    Json& key(const std::string& name) {
        // The comma belongs before the key; fresh then keeps the value from getting one of its
        // own.
        comma();
        out += quoted(name) + ":";
        fresh = true;
        return *this;
    }
    Json& text(const std::string& value) { return raw(quoted(value)); }
    Json& number(double value) {
        char digits[24];
        // Tiny values become a plain 0, which also gets rid of the "-0" that a negated zero angle
        // would print.
        std::snprintf(digits, sizeof digits, "%.6g", std::abs(value) < 1e-6 ? 0 : value);
        return raw(digits);
    }
    Json& raw(const std::string& value) {
        comma();
        out += value;
        return *this;
    }
    bool empty() const { return !any; }
    // Adds the closing bracket to a copy, so the object can still grow afterwards.
    std::string str() const { return out + close; }

 private:
    void comma() {
        if (any && !fresh) out += ",";
        any = true;
        fresh = false;
    }
    std::string out;
    char close;
    bool any = false;
    bool fresh = false;
};

std::string colour(double alpha) {
    char text[16];
    // Half solid is 127.5, which rounds to 128 and gives FFFFFF80.
    std::snprintf(text, sizeof text, "FFFFFF%02X", int(std::lround(std::clamp(alpha, 0.0, 1.0) * 255)));
    return text;
}

// One thing that an animation can do to a part: writes a key's value.
using Channel = void (*)(Json&, const Turn&);

void rotation(Json& key, const Turn& turn) { key.key("angle").number(-turn.angle); }
void shift(Json& key, const Turn& turn) { key.key("x").number(turn.x).key("y").number(-turn.y); }
void size(Json& key, const Turn& turn) { key.key("x").number(turn.scaleX).key("y").number(turn.scaleY); }
void flip(Json& key, const Turn& turn) { key.key("value").raw(turn.flipped ? "true" : "false"); }
void fade(Json& key, const Turn& turn) { key.key("color").text(colour(turn.alpha)); }
// A null takes the picture away; a missing name wouldn't say so.
void swap(Json& key, const Turn& turn) { key.key("name").raw(turn.picture.empty() ? "null" : quoted(turn.picture)); }

// Keys within a run of equal values are left out.
std::string keysOf(const Track& track, Channel channel) {
    std::vector<std::string> values;
    for (const Key& key : track) {
        Json value('{');
        channel(value, key.turn);
        values.push_back(value.str());
    }
    // Pictures and flips switch at their key with nothing in between, so the end of a run needs no
    // key.
    const bool jumps = channel == swap || channel == flip;
    Json keys('[');
    for (size_t i = 0; i < track.size(); ++i) {
        // The last key counts as staying, for nothing comes after it.
        const bool stays = i + 1 == track.size() || values[i + 1] == values[i];
        // The values A A A B at frames 0, 10, 20 and 30 keep 0, 20 and 30, because the change must
        // start at 20 and not at 0. A channel that jumps keeps just 0 and 30.
        if (i > 0 && values[i - 1] == values[i] && (stays || jumps)) continue;
        Json key('{');
        // The first key always stands at time 0, so that the part is set from the start.
        key.key("time").number(i == 0 ? 0 : track[i].frame / frameRate);
        channel(key, track[i].turn);
        if (track[i].smooth && !stays && !jumps) key.key("curve").raw("[0.37,0,0.63,1]");
        keys.raw(key.str());
    }
    return keys.str();
}

// Angles take the shortest way between two keys, so wide turns get keys on their way.
Track withSmallSteps(const Track& track) {
    Track steps;
    // Holds the first turn from frame 0 on. Without it keysOf would move that key to 0 and the
    // motion would begin too early. The track must have at least one key.
    if (track.front().frame > 0) steps.push_back({0, track.front().turn});
    for (size_t i = 0; i < track.size(); ++i) {
        steps.push_back(track[i]);
        const double way = i + 1 < track.size() ? std::abs(track[i + 1].turn.angle - track[i].turn.angle) : 0;
        // Stays below 180, from where the shortest way would lead round the other side.
        if (way < 170) continue;
        // Just the copy loses its easing; turnAt still reads the untouched track for the steps
        // between.
        steps.back().smooth = false;
        // A way of 360 makes 10 parts and thus 9 new keys, so from frame 0 to 20 there is one
        // every 2 frames.
        const int parts = int(way / 40) + 1;
        for (int part = 1; part < parts; ++part) {
            const double frame = std::lerp(track[i].frame, track[i + 1].frame, double(part) / parts);
            steps.push_back({frame, turnAt(track, frame)});
        }
    }
    return steps;
}

class Writer {
 public:
    Writer(const Figure& figure, const Moves& moves) : figure(figure), rig(figure.rig), moves(moves) {}

    std::string text() const {
        Json skeleton('{');
        skeleton.key("bones").raw(bones()).key("slots").raw(slots());
        skeleton.key("skins").raw(Json('{').key("default").raw(skin()).str());
        skeleton.key("events").raw(events()).key("animations").raw(animations());
        return skeleton.str() + "\n";
    }

 private:
    // What an animation does to bones or to slots: the keys by name and channel.
    using Lines = std::map<std::string, std::map<std::string, std::string>>;

    std::string bones() const {
        Json list('[');
        if (figure.mirrored) list.raw(R"({"name":"mirror","flipX":true})");
        for (const Joint& joint : rig.joints) {
            Json bone('{');
            bone.key("name").text(joint.name);
            // With a mirrored figure the roots hang on the extra bone, so its flip turns the whole
            // figure round.
            if (!joint.parent.empty() || figure.mirrored)
                bone.key("parent").text(joint.parent.empty() ? "mirror" : joint.parent);
            bone.key("x").number(joint.x).key("y").number(-joint.y).key("rotation").number(-joint.angle);
            if (joint.scaleX != 1 || joint.scaleY != 1)
                bone.key("scaleX").number(joint.scaleX).key("scaleY").number(joint.scaleY);
            list.raw(bone.str());
        }
        return list.str();
    }

    std::string slots() const {
        Json list('[');
        for (const Figure::Piece& piece : figure.pieces) {
            // An empty move leaves every part at rest, so its first key is how the slot looks when
            // nothing is played.
            const Turn rest = lookOf(piece, {}).front().turn;
            Json slot('{');
            slot.key("name").text(piece.name).key("bone").text(piece.bone);
            if (!rest.picture.empty()) slot.key("attachment").text(rest.picture);
            if (rest.alpha != 1) slot.key("color").text(colour(rest.alpha));
            if (piece.light) slot.key("additive").raw("true");
            list.raw(slot.str());
        }
        return list.str();
    }

    std::string skin() const {
        Json all('{');
        for (const Figure::Piece& piece : figure.pieces) {
            Json regions('{');
            for (const auto& [key, picture] : piece.pictures) {
                const Box& box = picture.box;
                Json region('{');
                region.key("type").text("region");
                // The box gives its top left corner, the region wants its middle with y upwards: y
                // -20 and height 30 become 20 - 15 = 5.
                region.key("x").number(box.x + box.width / 2).key("y").number(-box.y - box.height / 2);
                region.key("width").number(box.width).key("height").number(box.height);
                // The same name that lookOf puts into the attachment keys; the two must agree or
                // the picture isn't found.
                regions.key(picture.name).raw(region.str());
            }
            all.key(piece.name).raw(regions.str());
        }
        return all.str();
    }

    std::string events() const {
        // A set, since many moves may share a cue but an object can hold its name just once.
        std::set<std::string> names;
        for (const auto& [name, move] : moves) {
            for (const Cue& cue : move.cues) names.insert(cue.name);
        }
        Json all('{');
        for (const std::string& name : names) all.key(name).raw("{}");
        return all.str();
    }

    // A piece fades with the bones it hangs on; while it is faded out, it shows no picture.
    Track lookOf(const Figure::Piece& piece, const Move& move) const {
        std::vector<Track> chain;
        // Frame 0 is always there, so the look is never empty and slots can take its front.
        std::map<double, bool> frames{{0, false}};
        // Goes from the piece's own bone up to the root, so the front of the chain is the bone
        // that chooses the picture. The bone must be in the rig, or the chain stays empty.
        for (const Joint* joint = rig.find(piece.bone); joint; joint = rig.find(joint->parent)) {
            const auto own = move.tracks.find(joint->name);
            chain.push_back(own == move.tracks.end() ? Track{{0, rig.restOf(joint->name)}} : own->second);
            const Turn& first = chain.back().front().turn;
            const bool changes = std::ranges::any_of(chain.back(), [&](const Key& key) {
                return key.turn.alpha != first.alpha || key.turn.picture != first.picture;
            });
            // A part that merely turns or moves adds no frames here. Where two parts have a key on
            // the same frame, the one higher up decides whether it is smooth.
            if (!changes) continue;
            for (const Key& key : chain.back()) frames[key.frame] = key.smooth;
        }
        Track look;
        for (const auto& [frame, smooth] : frames) {
            Key& key = look.emplace_back(Key{frame, {}, smooth});
            // Half solid under a half solid parent leaves 0.25.
            for (const Track& track : chain) key.turn.alpha *= turnAt(track, frame).alpha;
            if (const auto* picture = piece.shown(turnAt(chain.front(), frame))) key.turn.picture = picture->name;
        }
        for (size_t i = 0; i < look.size(); ++i) {
            // The picture must be back at the key where fading in starts, as it can't appear in
            // between. With alphas 1, 0, 0, 1 only the second key loses it. The last key is
            // compared with itself.
            if (look[i].turn.alpha == 0 && look[std::min(i + 1, look.size() - 1)].turn.alpha == 0)
                look[i].turn.picture.clear();
        }
        return look;
    }

    Lines boneLines(const Move& move) const {
        Lines lines;
        for (const Joint& joint : rig.joints) {
            // A layer leaves the roots alone even when it names them, so the animation below keeps
            // moving the figure as a whole.
            if (!move.layer.empty() && (!move.layer.contains(joint.name) || joint.parent.empty())) continue;
            const auto own = move.tracks.find(joint.name);
            // A part without a track gets one key with nothing changed, so each channel has text
            // to compare with the resting pose.
            const Track track = own == move.tracks.end() ? Track(1) : withSmallSteps(own->second);
            lines[joint.name] = {{"rotate", keysOf(track, rotation)},
                                 {"translate", keysOf(track, shift)},
                                 {"scale", keysOf(track, size)},
                                 {"flipX", keysOf(track, flip)}};
        }
        return lines;
    }

    // A layer chooses pictures, and leaves the fading to what is played below it.
    Lines slotLines(const Move& move) const {
        Lines lines;
        for (const Figure::Piece& piece : figure.pieces) {
            if (!move.layer.empty() && (!move.layer.contains(piece.bone) || piece.bone == "root")) continue;
            const Track look = lookOf(piece, move);
            lines[piece.name]["attachment"] = keysOf(look, swap);
            if (move.layer.empty()) lines[piece.name]["color"] = keysOf(look, fade);
        }
        return lines;
    }

    // The game never resets a pose, so each animation has keys for all that any of them changes.
    static std::map<std::string, std::string> withoutIdleLines(const std::map<std::string, Lines>& all,
                                                               const Lines& rest) {
        std::set<std::pair<std::string, std::string>> used;
        for (const auto& [animation, lines] : all) {
            for (const auto& [name, channels] : lines) {
                for (const auto& [channel, keys] : channels) {
                    // The resting lines come from a move without a layer and thus hold each part
                    // and channel, so at() finds them.
                    if (keys != rest.at(name).at(channel)) used.emplace(name, channel);
                }
            }
        }
        std::map<std::string, std::string> texts;
        for (const auto& [animation, lines] : all) {
            Json owners('{');
            for (const auto& [name, channels] : lines) {
                Json kept('{');
                for (const auto& [channel, keys] : channels) {
                    // If a single animation turns the head, the others keep their resting key for
                    // it too; otherwise the head would stay turned after a change of animation. A
                    // layer has no lines for parts outside it and gets none here.
                    if (used.contains({name, channel})) kept.key(channel).raw(keys);
                }
                if (!kept.empty()) owners.key(name).raw(kept.str());
            }
            texts[animation] = owners.str();
        }
        return texts;
    }

    static std::string cuesOf(const Move& move) {
        Json list('[');
        for (const Cue& cue : move.cues) {
            Json key('{');
            // Frame 12 is 0.4 seconds.
            key.key("time").number(cue.frame / frameRate).key("name").text(cue.name);
            // The number is given in both forms; the whole one drops the fraction, so 2.7 is 2
            // there.
            if (cue.number) key.key("int").raw(std::to_string(int(*cue.number))).key("float").number(*cue.number);
            if (!cue.text.empty()) key.key("string").text(cue.text);
            list.raw(key.str());
        }
        return list.str();
    }

    std::string animations() const {
        std::map<std::string, Lines> onBones;
        std::map<std::string, Lines> onSlots;
        // The lines of all moves have to be ready before the idle ones can be told from the rest.
        for (const auto& [name, move] : moves) {
            onBones[name] = boneLines(move);
            onSlots[name] = slotLines(move);
        }
        const auto boneTexts = withoutIdleLines(onBones, boneLines({}));
        const auto slotTexts = withoutIdleLines(onSlots, slotLines({}));
        Json all('{');
        for (const auto& [name, move] : moves) {
            Json animation('{');
            animation.key("bones").raw(boneTexts.at(name)).key("slots").raw(slotTexts.at(name));
            // This key changes nothing: it gives the animation its length, also when it ends in a held pose.
            const std::string end = Json('{').key("time").number(move.length / frameRate).str();
            animation.key("drawOrder").raw("[" + end + "]");
            if (!move.cues.empty()) animation.key("events").raw(cuesOf(move));
            all.key(name).raw("\n" + animation.str());
        }
        return all.str();
    }

    const Figure& figure;
    const Rig& rig;
    const Moves& moves;
};

}  // namespace

// The writer only refers to the figure and the moves, and is gone once the text is returned.
std::string skeletonText(const Figure& figure, const Moves& moves) { return Writer(figure, moves).text(); }
