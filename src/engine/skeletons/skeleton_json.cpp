/*
 * Parses a skeleton's JSON text and writes it out again as the bytes of the binary form. The
 * packer walks the sections in a fixed order and appends to one output, while lists of the names
 * met so far turn every later mention of a bone, slot, constraint, skin or event into its
 * position. That is why a section has to come after those it refers to. Helpers check the type of
 * each value they fetch; a mismatch throws a fault, which ends the whole translation with a log
 * line and an empty result.
 */
#include <rapidjson/document.h>
#include <rapidjson/error/en.h>

#include <algorithm>
#include <array>
#include <bit>

#include "base/log.h"
#include "engine/skeletons/skeleton_files.h"

namespace engine {

namespace {

using Json = rapidjson::Value;

// What is wrong with the text. Never leaves this file.
struct Fault {
    std::string what;
};

// Appends values to a growing list of bytes. Numbers of fixed size go highest byte first, varints
// lowest seven bits first.
class Output {
 public:
    std::vector<uint8_t> bytes;

    void writeByte(int value) { bytes.push_back(static_cast<uint8_t>(value)); }

    void writeFloat(float value) {
        // The bit pattern is kept exactly: 1.0 is 0x3f800000 and becomes 3f 80 00 00.
        const auto bits = std::bit_cast<uint32_t>(value);
        for (int shift = 24; shift >= 0; shift -= 8) writeByte(static_cast<int>(bits >> shift));
    }

    void writeVarint(uint32_t value) {
        // The high bit says that more bytes follow; writeByte cuts off what lies above the low
        // eight. 300 becomes ac 02.
        for (; value >= 0x80; value >>= 7) writeByte(static_cast<int>(value | 0x80));
        writeByte(static_cast<int>(value));
    }

    void writeSignedVarint(int value) {
        // Folds the sign into the lowest bit, so that small negative numbers stay short: 0, -1, 1,
        // -2 become 0, 1, 2, 3. The shift by 31 gives all ones for a negative value and zero
        // otherwise.
        writeVarint(static_cast<uint32_t>(value) << 1 ^ static_cast<uint32_t>(value >> 31));
    }

    // Bytes beyond ASCII take two.
    void writeString(std::string_view text) {
        // One more than the length, because 0 stands for no text at all. The length counts the
        // bytes of the text, not those written: a text of the two bytes c3 a9 is written as 3,
        // then c3 83 c2 a9.
        writeVarint(static_cast<uint32_t>(text.size() + 1));
        for (const char character : text) {
            const auto byte = static_cast<uint8_t>(character);
            if (byte >= 0x80) writeByte(0xc0 | byte >> 6);
            writeByte(byte < 0x80 ? byte : 0x80 | (byte & 0x3f));
        }
    }
};

// --- Reading JSON leniently about what is absent, strictly about what is there ---

const Json& member(const Json& from, const char* key) {
    // Returned by reference for an absent key, so it must outlive the call. Absent and null thus
    // look the same to the callers, which fall back to their default for both.
    static const Json nothing;
    if (!from.IsObject()) throw Fault{std::string("an object should hold ") + key};
    const auto found = from.FindMember(key);
    return found == from.MemberEnd() ? nothing : found->value;
}

float number(const Json& from, const char* key, float otherwise) {
    const Json& value = member(from, key);
    if (value.IsNull()) return otherwise;
    if (!value.IsNumber()) throw Fault{std::string(key) + " is no number"};
    return static_cast<float>(value.GetDouble());
}

int whole(const Json& from, const char* key, int otherwise) {
    const Json& value = member(from, key);
    if (value.IsNull()) return otherwise;
    // Refuses fractions and numbers outside the range of int, rather than rounding or cutting
    // them.
    if (!value.IsInt()) throw Fault{std::string(key) + " is no whole number"};
    return value.GetInt();
}

bool flag(const Json& from, const char* key, bool otherwise) {
    const Json& value = member(from, key);
    if (value.IsNull()) return otherwise;
    if (!value.IsBool()) throw Fault{std::string(key) + " is neither true nor false"};
    return value.GetBool();
}

std::optional<std::string> text(const Json& from, const char* key) {
    const Json& value = member(from, key);
    if (value.IsNull()) return std::nullopt;
    if (!value.IsString()) throw Fault{std::string(key) + " is no text"};
    // The explicit length keeps text that holds a zero character whole.
    return std::string(value.GetString(), value.GetStringLength());
}

// The pointers lead into the parsed document and are good only as long as it lives. Null counts as
// an empty list.
std::vector<const Json*> items(const Json& list) {
    std::vector<const Json*> result;
    if (list.IsNull()) return result;
    if (!list.IsArray()) throw Fault{"a list is missing its brackets"};
    for (const Json& item : list.GetArray()) result.push_back(&item);
    return result;
}

// Like items, but for an object: key and value pairs in the order of the text. A repeated key
// appears repeatedly.
std::vector<std::pair<std::string, const Json*>> entries(const Json& map) {
    std::vector<std::pair<std::string, const Json*>> result;
    if (map.IsNull()) return result;
    if (!map.IsObject()) throw Fault{"something that should name its entries does not"};
    for (const auto& entry : map.GetObject()) result.emplace_back(entry.name.GetString(), &entry.value);
    return result;
}

// Translates the text into the binary form, section by section.
class Packer {
 public:
    std::vector<uint8_t> pack(const Json& root) {
        // The order of these calls is the layout of the output. It also fills the name lists:
        // bones before the constraints and slots that name them, slots before skins, and
        // everything before the animations.
        for (const char* key : {"hash", "version"}) name(text(root, key));
        for (const char* key : {"width", "height"}) out.writeFloat(number(root, key, 0));
        out.writeByte(0);  // nothing that only an editor needs
        list(member(root, "bones"), [this](const Json& bone) { packBone(bone); });
        list(member(root, "ik"), [this](const Json& ik) { packIk(ik); });
        list(member(root, "slots"), [this](const Json& slot) { packSlot(slot); });
        packSkins(member(root, "skins"));
        map(member(root, "events"), [this](Str key, const Json& event) { packEvent(key, event); });
        map(member(root, "animations"), [this](Str key, const Json& animation) {
            out.writeString(key);
            packAnimation(animation);
        });
        // Moving the bytes out leaves the packer spent, so one packer serves one skeleton.
        return std::move(out.bytes);
    }

 private:
    void list(const Json& json, auto packOne) {
        // Collected first because the count goes in front of the entries.
        const auto all = items(json);
        out.writeVarint(static_cast<uint32_t>(all.size()));
        for (const Json* item : all) packOne(*item);
    }

    // Writes only the count itself; packOne has to write the key, either as text or as an index.
    void map(const Json& json, auto packOne) {
        const auto all = entries(json);
        out.writeVarint(static_cast<uint32_t>(all.size()));
        for (const auto& [key, value] : all) packOne(key, *value);
    }

    void name(const std::optional<std::string>& value) {
        if (value) {
            out.writeString(*value);
        } else {
            // Differs from an empty text, which is written as length 1.
            out.writeVarint(0);
        }
    }

    // Writes the position of a name in one of the lists, plus `first`. With first 1 the entry at
    // position 0 is written as 1, which leaves 0 free to mean none. Of equal names the earliest is
    // taken; an unknown one is a fault.
    void index(const std::vector<std::string>& names, Str wanted, const char* what, int first = 0) {
        const auto found = std::ranges::find(names, wanted);
        if (found == names.end()) throw Fault{std::string("there is no ") + what + " " + wanted};
        out.writeVarint(static_cast<uint32_t>(found - names.begin() + first));
    }

    void floats(const Json& from, const char* key) {
        list(member(from, key), [&](const Json& value) {
            if (!value.IsNumber()) throw Fault{std::string(key) + " holds something else than numbers"};
            out.writeFloat(static_cast<float>(value.GetDouble()));
        });
    }

    void color(const Json& from) {
        const std::string digits = text(from, "color").value_or("FFFFFFFF");
        // Checked before the conversion, since std::stoi would accept a partly valid pair and
        // throw its own exception for a wholly invalid one.
        if (digits.size() != 8 || digits.find_first_not_of("0123456789abcdefABCDEF") != std::string::npos) {
            throw Fault{"a color is written RRGGBBAA, not " + digits};
        }
        // Two digits make one byte: "FF8000FF" gives 255, 128, 0, 255.
        for (size_t i = 0; i < 8; i += 2) out.writeByte(std::stoi(digits.substr(i, 2), nullptr, 16));
    }

    void packBone(const Json& bone) {
        // Absent fields take the defaults of BoneData, so these are stated in one place.
        const BoneData other;
        name(text(bone, "name"));
        if (const auto parent = text(bone, "parent")) {
            // The bone joins the list only at the end of this method. A parent can therefore only
            // be a bone already written, which rules out cycles and lets a reader go through the
            // bones once from the front.
            index(bones, *parent, "earlier bone", 1);
        } else {
            out.writeVarint(0);
        }
        out.writeFloat(number(bone, "x", other.x));
        out.writeFloat(number(bone, "y", other.y));
        out.writeFloat(number(bone, "scaleX", other.scaleX));
        out.writeFloat(number(bone, "scaleY", other.scaleY));
        out.writeFloat(number(bone, "rotation", other.rotation));
        out.writeFloat(number(bone, "length", other.length));
        out.writeByte(flag(bone, "flipX", other.flipX));
        out.writeByte(flag(bone, "flipY", other.flipY));
        out.writeByte(flag(bone, "inheritScale", other.inheritScale));
        out.writeByte(flag(bone, "inheritRotation", other.inheritRotation));
        // A bone without a name still takes a place, else the indices of all later bones would
        // shift.
        bones.push_back(text(bone, "name").value_or(""));
    }

    void packIk(const Json& ik) {
        name(text(ik, "name"));
        list(member(ik, "bones"),
             [this](const Json& bone) { index(bones, bone.IsString() ? bone.GetString() : "", "bone"); });
        index(bones, text(ik, "target").value_or(""), "bone");
        out.writeFloat(number(ik, "mix", 1));
        // Only the low byte is kept, so -1 is written as 255.
        out.writeByte(whole(ik, "bend", 1));
        iks.push_back(text(ik, "name").value_or(""));
    }

    void packSlot(const Json& slot) {
        name(text(slot, "name"));
        index(bones, text(slot, "bone").value_or(""), "bone");
        color(slot);
        name(text(slot, "attachment"));
        out.writeByte(flag(slot, "additive", false));
        slots.push_back(text(slot, "name").value_or(""));
    }

    void packSkins(const Json& all) {
        static const Json nothing;
        const auto named = entries(all);
        // The default skin goes first wherever it stands in the text, without its name. If there
        // is none, a null value takes its place and is written as an empty skin.
        const auto usual = std::ranges::find(named, "default", &std::pair<std::string, const Json*>::first);
        const Json& first = usual == named.end() ? nothing : *usual->second;
        packSkin(first);
        // Deform timelines refer to skins by position in this list. With a filled default skin and
        // "red" those are 0 and 1; if the default is empty it gets no number and "red" is 0.
        if (!entries(first).empty()) skins.push_back("default");
        // The default skin is already written, so it is left out of the count as well as of the
        // loop below.
        out.writeVarint(static_cast<uint32_t>(named.size() - (usual == named.end() ? 0 : 1)));
        for (const auto& [key, skin] : named) {
            if (key == "default") continue;
            out.writeString(key);
            packSkin(*skin);
            skins.push_back(key);
        }
    }

    void packSkin(const Json& skin) {
        // Two levels: slots by index, and within each its attachments by key.
        map(skin, [this](Str slot, const Json& attachments) {
            index(slots, slot, "slot");
            map(attachments, [this](Str key, const Json& attachment) {
                out.writeString(key);
                packAttachment(attachment);
            });
        });
    }

    void packAttachment(const Json& attachment) {
        // Has to keep the order of Attachment::Kind, since the position found here is both
        // compared with those values and written as the type byte.
        static constexpr std::array<std::string_view, 4> kinds = {"region", "box", "mesh", "skinned"};
        const std::string type = text(attachment, "type").value_or("region");
        const auto kind = std::ranges::find(kinds, type) - kinds.begin();
        if (kind == std::ssize(kinds)) throw Fault{"unknown type of attachment: " + type};
        name(text(attachment, "name"));
        out.writeByte(static_cast<int>(kind));
        // A box ends here: it has neither path nor color.
        if (kind == Attachment::box) return floats(attachment, "vertices");
        name(text(attachment, "path"));
        if (kind == Attachment::region) {
            for (const char* key : {"x", "y"}) out.writeFloat(number(attachment, key, 0));
            for (const char* key : {"scaleX", "scaleY"}) out.writeFloat(number(attachment, key, 1));
            for (const char* key : {"rotation", "width", "height"}) out.writeFloat(number(attachment, key, 0));
            return color(attachment);
        }
        // Mesh and skinned share this layout. Only the type byte tells them apart, and the
        // vertices are passed on as they stand.
        floats(attachment, "uvs");
        list(member(attachment, "triangles"), [this](const Json& corner) {
            // Each number has to fit the two bytes written for it, high one first: 300 becomes 01
            // 2c.
            if (!corner.IsUint() || corner.GetUint() > 0xffff) throw Fault{"triangles are made of vertex numbers"};
            out.writeByte(static_cast<int>(corner.GetUint() >> 8));
            out.writeByte(static_cast<int>(corner.GetUint()));
        });
        floats(attachment, "vertices");
        color(attachment);
        out.writeVarint(static_cast<uint32_t>(whole(attachment, "hull", 0)));
    }

    void packEvent(Str key, const Json& event) {
        out.writeString(key);
        out.writeSignedVarint(whole(event, "int", 0));
        out.writeFloat(number(event, "float", 0));
        name(text(event, "string"));
        events.emplace_back(key);
        // Grows in step with the names, so one position serves both lists.
        eventDefaults.push_back(&event);
    }

    // --- Animations ---

    void frames(const Json& all, bool hasCurves, auto packValue) {
        // A curve describes the way to the next key, so the last key has none: three keys are
        // written with two curves. The countdown comes first in the test below and thus runs for
        // timelines without curves too.
        size_t left = items(all).size();
        list(all, [&](const Json& frame) {
            out.writeFloat(number(frame, "time", 0));
            packValue(frame);
            if (--left > 0 && hasCurves) curve(member(frame, "curve"));
        });
    }

    void curve(const Json& curve) {
        if (curve.IsNull()) return out.writeByte(0);
        if (curve.IsString() && std::string_view(curve.GetString()) == "stepped") return out.writeByte(1);
        // Any other text than "stepped" is refused here, as it is no list.
        const auto parts = items(curve);
        if (parts.size() != 4) throw Fault{"a curve is \"stepped\" or four numbers"};
        out.writeByte(2);
        for (const Json* part : parts) {
            if (!part->IsNumber()) throw Fault{"a curve is \"stepped\" or four numbers"};
            out.writeFloat(static_cast<float>(part->GetDouble()));
        }
    }

    void packAnimation(const Json& animation) {
        // The sections follow one another without labels, so an absent one is still written, as a
        // count of zero.
        map(member(animation, "slots"), [this](Str slot, const Json& lines) {
            index(slots, slot, "slot");
            map(lines, [this](Str kind, const Json& all) { packSlotTimeline(kind, all); });
        });
        map(member(animation, "bones"), [this](Str bone, const Json& lines) {
            index(bones, bone, "bone");
            map(lines, [this](Str kind, const Json& all) { packBoneTimeline(kind, all); });
        });
        map(member(animation, "ik"), [this](Str ik, const Json& all) {
            index(iks, ik, "constraint");
            frames(all, true, [this](const Json& frame) {
                out.writeFloat(number(frame, "mix", 1));
                out.writeByte(whole(frame, "bend", 1));
            });
        });
        map(member(animation, "deform"), [this](Str skin, const Json& all) {
            index(skins, skin, "skin");
            packDeforms(all);
        });
        packDrawOrder(member(animation, "drawOrder"));
        frames(member(animation, "events"), false, [this](const Json& frame) { packEventKey(frame); });
    }

    void packSlotTimeline(Str kind, const Json& all) {
        if (kind == "attachment") {
            // The type numbers of slot and bone timelines don't overlap: 3 and 4 here, 0, 1, 2, 5
            // and 6 for bones.
            out.writeByte(3);
            // A key without a name is kept and written as no text.
            frames(all, false, [this](const Json& frame) { name(text(frame, "name")); });
        } else if (kind == "color") {
            out.writeByte(4);
            frames(all, true, [this](const Json& frame) { color(frame); });
        } else {
            throw Fault{"unknown timeline of a slot: " + kind};
        }
    }

    void packBoneTimeline(Str kind, const Json& all) {
        // Shared by scale and translate. `otherwise` is the value that changes nothing, 1 for a
        // factor and 0 for a distance, so a key may give just one axis.
        const auto pairs = [&](float otherwise) {
            frames(all, true, [&](const Json& frame) {
                out.writeFloat(number(frame, "x", otherwise));
                out.writeFloat(number(frame, "y", otherwise));
            });
        };
        if (kind == "scale") {
            out.writeByte(0);
            pairs(1);
        } else if (kind == "rotate") {
            out.writeByte(1);
            frames(all, true, [this](const Json& frame) { out.writeFloat(number(frame, "angle", 0)); });
        } else if (kind == "translate") {
            out.writeByte(2);
            pairs(0);
        } else if (kind == "flipX" || kind == "flipY") {
            out.writeByte(kind == "flipX" ? 5 : 6);
            frames(all, false, [this](const Json& frame) { out.writeByte(flag(frame, "value", false)); });
        } else {
            throw Fault{"unknown timeline of a bone: " + kind};
        }
    }

    void packDeforms(const Json& all) {
        // Nested by slot, then by attachment key, with one run of frames for each attachment; the
        // caller has already written the skin.
        map(all, [this](Str slot, const Json& attachments) {
            index(slots, slot, "slot");
            map(attachments, [this](Str key, const Json& line) {
                out.writeString(key);
                frames(line, true, [this](const Json& frame) {
                    const auto values = items(member(frame, "values"));
                    floatsFrom(values, whole(frame, "start", 0));
                });
            });
        });
    }

    void floatsFrom(const std::vector<const Json*>& values, int start) {
        out.writeVarint(static_cast<uint32_t>(values.size()));
        // A count of zero stands alone, without a start. Two values from start 4 are written as 2,
        // 4 and the two numbers.
        if (values.empty()) return;
        out.writeVarint(static_cast<uint32_t>(start));
        for (const Json* value : values) {
            if (!value->IsNumber()) throw Fault{"values holds something else than numbers"};
            out.writeFloat(static_cast<float>(value->GetDouble()));
        }
    }

    void packDrawOrder(const Json& all) {
        // Doesn't go through frames, because here the time comes after the moves instead of before
        // them.
        list(all, [this](const Json& frame) {
            std::vector<std::pair<uint32_t, int>> moves;
            for (const Json* move : items(member(frame, "offsets"))) {
                const std::string slot = text(*move, "slot").value_or("");
                const auto found = std::ranges::find(slots, slot);
                if (found == slots.end()) throw Fault{"there is no slot " + slot};
                moves.emplace_back(found - slots.begin(), whole(*move, "offset", 0));
            }
            // Puts the moves in the order of the slots' indices, whatever their order in the text.
            std::ranges::sort(moves);
            out.writeVarint(static_cast<uint32_t>(moves.size()));
            for (const auto& [slot, offset] : moves) {
                out.writeVarint(slot);
                // Not folded like writeSignedVarint: a move by -1 is written as 0xffffffff, which
                // takes the five bytes ff ff ff ff 0f.
                out.writeVarint(static_cast<uint32_t>(offset));
            }
            out.writeFloat(number(frame, "time", 0));
        });
    }

    // What the key leaves out comes from the event's definition.
    void packEventKey(const Json& key) {
        const std::string event = text(key, "name").value_or("");
        index(events, event, "event");
        // The name is sure to be found, as index has thrown otherwise.
        const Json& usual = *eventDefaults[std::ranges::find(events, event) - events.begin()];
        // Only an absent or null value falls back. With 5 in the definition, a key without "int"
        // gives 5, while a key with 0 gives 0.
        out.writeSignedVarint(whole(key, "int", whole(usual, "int", 0)));
        out.writeFloat(number(key, "float", number(usual, "float", 0)));
        auto words = text(key, "string");
        if (!words) words = text(usual, "string");
        // A byte of its own says whether a text follows, unlike the zero length that name writes.
        out.writeByte(words.has_value());
        if (words) out.writeString(*words);
    }

    Output out;
    // These lists hold names in the order in which they get their indices; entries are only ever
    // appended.
    std::vector<std::string> bones;
    std::vector<std::string> iks;
    std::vector<std::string> slots;
    std::vector<std::string> skins;
    std::vector<std::string> events;
    // Points into the parsed document, which has to outlive the packer.
    std::vector<const Json*> eventDefaults;
};

}  // namespace

std::vector<uint8_t> packSkeleton(std::string_view json, Str file) {
    rapidjson::Document document;
    // Parses without recursion, so deep nesting in the text doesn't use up the call stack.
    document.Parse<rapidjson::kParseIterativeFlag>(json.data(), json.size());
    if (document.HasParseError()) {
        logError("Skeleton %s refused at character %zu: %s", file.c_str(), document.GetErrorOffset(),
                 rapidjson::GetParseError_En(document.GetParseError()));
        return {};
    }
    try {
        // A root that is no object also ends in the handler below, by way of the first member
        // looked up. Bytes written before a fault are dropped with the packer.
        return Packer().pack(document);
    } catch (const Fault& fault) {
        logError("Skeleton %s refused: %s", file.c_str(), fault.what.c_str());
        return {};
    }
}

}  // namespace engine
