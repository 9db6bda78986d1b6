/*
 * Turns the bytes of a binary skeleton file into a SkeletonDef. Input is a cursor that decodes
 * single values and checks counts and indices; Reader calls it in exactly the file's order, since
 * a value skipped or read twice would shift all that follows. Parts refer to earlier ones by
 * index, so bones come before constraints and slots, and skins and events before animations.
 * Unusable data throws Refused, which readSkeletonData() turns into a log line and null. An
 * attachment whose picture is missing is no such case: it is read, dropped and remembered.
 */
#include <bit>
#include <cmath>
#include <limits>
#include <set>
#include <tuple>

#include "base/files.h"
#include "base/log.h"
#include "engine/skeletons/skeleton_files.h"
#include "engine/skeletons/skeleton_timelines.h"

namespace engine {

namespace {

// Why a file can't be used. Never leaves this file.
struct Refused {
    std::string why;
};

// Each read moves the position on by what it consumed. The bytes are fetched in readByte() alone,
// so its check covers the other reads too. They are only borrowed and must outlive the Input.
class Input {
 public:
    explicit Input(std::span<const uint8_t> bytes) : bytes(bytes) {}

    size_t position() const { return at; }

    uint8_t readByte() {
        if (at == bytes.size()) throw Refused{"it ends early"};
        return bytes[at++];
    }

    bool readBoolean() { return readByte() != 0; }

    int readSignedByte() { return static_cast<int8_t>(readByte()); }

    uint32_t readInteger() {
        uint32_t value = 0;
        for (int i = 0; i < 4; ++i) value = value << 8 | readByte();
        return value;
    }

    int readShort() {
        const int high = readSignedByte();
        return high * 256 + readByte();
    }

    // Infinities stay, nothing is ever "not a number", and zero has no sign.
    float readFloat() {
        const uint32_t bits = readInteger();
        const auto value = std::bit_cast<float>(bits);
        if (!std::isfinite(value))
            return std::copysign(std::numeric_limits<float>::infinity(), bits >> 31 ? -1.f : 1.f);
        return value == 0 ? 0 : value;
    }

    // Seven bits a byte, the lowest first, and a set top bit says that more follow: ac 02 gives
    // 0x2c + (2 << 7) = 300. A fifth byte gives the top four bits; the rest of it falls off the 32
    // bits.
    uint32_t readVarint() {
        uint32_t value = 0;
        for (int shift = 0; shift < 28; shift += 7) {
            const uint32_t byte = readByte();
            value |= (byte & 0x7f) << shift;
            if (byte < 0x80) return value;
        }
        return value | static_cast<uint32_t>(readByte()) << 28;
    }

    // The lowest bit is the sign, so that small negative numbers stay short: 0, 1, 2, 3 stand for
    // 0, -1, 1, -2.
    int readSignedVarint() {
        const uint32_t value = readVarint();
        return static_cast<int>(value >> 1 ^ -(value & 1));
    }

    // A number of things to come, of at least so many bytes each.
    size_t readCount(size_t atLeast = 1) {
        const size_t count = readVarint();
        // Dividing what is left, instead of multiplying the count, can't overflow. With 10 bytes
        // left and 4 for each thing, 2 passes and 3 is refused, before a caller makes room for
        // them.
        if (count > (bytes.size() - at) / atLeast) throw Refused{"a count runs past the end"};
        return count;
    }

    int readIndex(size_t size, const char* what) { return checkIndex(readVarint(), size, what); }

    static int checkIndex(size_t index, size_t size, const char* what) {
        if (index >= size) throw Refused{std::string("no such ") + what + ": " + std::to_string(index)};
        return static_cast<int>(index);
    }

    // Of each character the low 8 bits stay.
    std::optional<std::string> readString() {
        // The stored length is one too high: 0 means no text, 1 an empty one, 4 one of three
        // characters. A character takes at least one byte, which is what the check below counts
        // on.
        const size_t length = readVarint();
        if (length == 0) return std::nullopt;
        if (length - 1 > bytes.size() - at) throw Refused{"a text runs past the end"};
        std::string text;
        for (size_t i = 1; i < length; ++i) text += readCharacter();
        return text;
    }

    std::string readName() { return readString().value_or(""); }

    Color4f readColor() {
        const auto part = [this] { return static_cast<float>(readByte()) / 255; };
        const float r = part();
        const float g = part();
        const float b = part();
        return {r, g, b, part()};
    }

    std::vector<float> readFloatArray(float scale) {
        std::vector<float> values(readCount(4));
        for (float& value : values) value = readFloat() * scale;
        return values;
    }

    // A kind other than 1 and 2 gives the default curve and has no further bytes; a bezier brings
    // four floats in the order x1, y1, x2, y2.
    Curve readCurve() {
        const int kind = readByte();
        if (kind == 1) return {Curve::stepped};
        if (kind != 2) return {};
        Curve curve{Curve::bezier};
        for (float* part : {&curve.x1, &curve.y1, &curve.x2, &curve.y2}) *part = readFloat();
        return curve;
    }

 private:
    // Decodes UTF-8 of one to three bytes and keeps the low 8 bits. Two of them come from the byte
    // before the last, six from the last: c3 a9 gives 0xe9. A first byte from 80 to bf, or from f0
    // up, gives '?' and takes no more bytes.
    char readCharacter() {
        const int lead = readByte();
        if (lead < 0x80) return static_cast<char>(lead);
        if (lead < 0xc0 || lead >= 0xf0) return '?';
        const int next = lead < 0xe0 ? lead : readByte();
        return static_cast<char>(next << 6 | (readByte() & 0x3f));
    }

    std::span<const uint8_t> bytes;
    size_t at = 0;
};

// Builds one SkeletonDef and hands it out, so read() works once for each Reader. The Input and the
// atlas are held by reference and must outlive it.
class Reader {
 public:
    Reader(Input& in, const SkeletonAtlas& atlas, float scale) : in(in), atlas(atlas), scale(scale) {}

    std::unique_ptr<SkeletonDef> read() {
        readHeader();
        list([this] { readBone(); });
        list([this] { readIk(); });
        list([this] { readSlot(); });
        readSkins();
        list([this] { readEvent(); });
        list([this] { readAnimation(); });
        return std::move(def);
    }

 private:
    // Reads a count and then calls readOne that often. Lists can nest, as each call keeps its own
    // count. readOne must consume its whole item, or the next one begins in the wrong place.
    void list(auto readOne) {
        for (size_t left = in.readCount(); left > 0; --left) readOne();
    }

    float readLength() { return in.readFloat() * scale; }

    Vec2 readPair(float factor) {
        const float x = in.readFloat() * factor;
        return {x, in.readFloat() * factor};
    }

    int readBoneIndex() { return in.readIndex(def->bones.size(), "bone"); }
    int readSlotIndex() { return in.readIndex(def->slots.size(), "slot"); }

    void readHeader() {
        def->hash = in.readName();
        def->version = in.readName();
        def->width = in.readFloat();
        def->height = in.readFloat();
        // When set, the file has extra values here, in the bones and in the meshes. They must be
        // read even where nothing keeps them.
        nonessential = in.readBoolean();
        if (nonessential) in.readString();
    }

    void readBone() {
        BoneData bone;
        bone.name = in.readName();
        // Stored one higher, with 0 for no parent. Only bones already read are allowed, so a
        // parent comes before its children: for the third bone, 0 to 2 pass and give -1 to 1.
        bone.parent = in.readIndex(def->bones.size() + 1, "parent") - 1;
        bone.x = readLength();
        bone.y = readLength();
        bone.scaleX = in.readFloat();
        bone.scaleY = in.readFloat();
        bone.rotation = in.readFloat();
        bone.length = readLength();
        bone.flipX = in.readBoolean();
        bone.flipY = in.readBoolean();
        bone.inheritScale = in.readBoolean();
        bone.inheritRotation = in.readBoolean();
        if (nonessential) in.readInteger();
        def->bones.push_back(std::move(bone));
    }

    void readIk() {
        IkData ik;
        ik.name = in.readName();
        list([&] { ik.bones.push_back(readBoneIndex()); });
        if (ik.bones.empty() || ik.bones.size() > 2) throw Refused{"constraint " + ik.name + " needs 1 or 2 bones"};
        ik.target = readBoneIndex();
        ik.mix = in.readFloat();
        ik.bend = in.readSignedByte();
        def->iks.push_back(std::move(ik));
    }

    void readSlot() {
        SlotData slot;
        slot.name = in.readName();
        slot.bone = readBoneIndex();
        slot.color = in.readColor();
        slot.attachment = in.readName();
        slot.additive = in.readBoolean();
        def->slots.push_back(std::move(slot));
    }

    // --- Skins ---

    void readSkins() {
        // An empty default skin isn't stored and takes no index, while an empty named one is kept
        // as null, so that the indices after it hold.
        if (auto skin = readSkin("default")) {
            def->defaultSkin = skin.get();
            def->skins.push_back(std::move(skin));
        }
        list([this] {
            const std::string name = in.readName();
            def->skins.push_back(readSkin(name));
        });
    }

    std::unique_ptr<Skin> readSkin(Str name) {
        const size_t count = in.readCount();
        if (count == 0) return nullptr;
        auto skin = std::make_unique<Skin>();
        skin->name = name;
        for (size_t i = 0; i < count; ++i) {
            const int slot = readSlotIndex();
            list([&] {
                const std::string key = in.readName();
                auto attachment = readAttachment(key);
                if (attachment) {
                    skin->at[{slot, key}] = std::move(attachment);
                } else {
                    // The skin joins the list only after it is read, so the current size is the
                    // index it will get. readDeform() looks here to tell a dropped attachment from
                    // a wrong key.
                    without.insert({def->skins.size(), slot, key});
                }
            });
        }
        return skin;
    }

    // Null when the atlas lacks its picture.
    std::unique_ptr<Attachment> readAttachment(Str key) {
        auto attachment = std::make_unique<Attachment>();
        // Names fall back in steps: without a name of its own the attachment takes the key, and
        // without a path, below, it takes the name.
        attachment->name = in.readString().value_or(key);
        const int kind = in.readByte();
        if (kind > Attachment::skinned) throw Refused{"unknown kind of attachment: " + std::to_string(kind)};
        attachment->kind = static_cast<Attachment::Kind>(kind);
        if (kind == Attachment::box) {
            attachment->vertices = in.readFloatArray(scale);
            return attachment;
        }
        attachment->path = in.readString().value_or(attachment->name);
        const auto found = atlas.regions.find(attachment->path);
        if (found != atlas.regions.end()) attachment->picture = found->second;
        if (kind == Attachment::region) {
            readRegion(*attachment);
        } else {
            readMesh(*attachment);
        }
        attachment->updateUV();
        // Only now, with all its bytes consumed, may an attachment without a picture be dropped.
        if (found != atlas.regions.end()) return attachment;
        logError("Region not found: %s", attachment->path.c_str());
        return nullptr;
    }

    void readRegion(Attachment& region) {
        region.x = readLength();
        region.y = readLength();
        region.scaleX = in.readFloat();
        region.scaleY = in.readFloat();
        region.rotation = in.readFloat();
        region.width = readLength();
        region.height = readLength();
        region.color = in.readColor();
        region.updateOffsets();
    }

    void readMesh(Attachment& mesh) {
        mesh.regionUV = in.readFloatArray(1);
        mesh.triangles.resize(in.readCount(2));
        for (uint16_t& corner : mesh.triangles) corner = static_cast<uint16_t>(in.readShort());
        size_t vertices = 0;
        if (mesh.kind == Attachment::mesh) {
            mesh.vertices = in.readFloatArray(scale);
            vertices = mesh.vertices.size() / 2;
        } else {
            vertices = readInfluences(mesh);
        }
        // Each vertex needs two numbers in regionUV. Extra ones are accepted here and cut off
        // below, so that afterwards both counts agree.
        if (mesh.vertices.size() % 2 != 0 || mesh.regionUV.size() < vertices * 2) {
            throw Refused{"mesh " + mesh.name + " has a vertex without its place in the picture"};
        }
        if (mesh.triangles.size() % 3 != 0) throw Refused{"mesh " + mesh.name + " has half a triangle"};
        // This has to wait until the vertices are counted, as the triangles come before them in
        // the file.
        for (const uint16_t corner : mesh.triangles) Input::checkIndex(corner, vertices, "vertex");
        mesh.regionUV.resize(vertices * 2);
        mesh.color = in.readColor();
        mesh.hull = static_cast<int>(in.readVarint() * 2);
        if (!nonessential) return;
        list([&] { mesh.edges.push_back(static_cast<int>(in.readVarint())); });
        mesh.width = readLength();
        mesh.height = readLength();
    }

    // The number of vertices. The run is all floats, the counts and bones too.
    size_t readInfluences(Attachment& mesh) {
        const auto readWhole = [this](size_t limit, const char* what) {
            const float value = in.readFloat();
            // The range is tested before the cast, since converting a float outside the range of
            // int is undefined. Between -1 and 0 the cast gives 0.
            if (!(value > -1 && value < static_cast<float>(limit))) throw Refused{std::string("no such ") + what};
            return static_cast<int>(value);
        };
        const size_t length = in.readCount(4);
        size_t vertices = 0;
        size_t i = 0;
        while (i < length) {
            // A vertex takes one float for its count and four for each influence, so the limit is
            // what the rest of the run can hold: with 9 floats left, (9 - 1) / 4 + 1 = 3 allows
            // counts up to 2.
            const int count = readWhole((length - i - 1) / 4 + 1, "influences");
            // bones gets the count and then the indices, weights three numbers for each influence:
            // two lengths, which are scaled, and a factor, which isn't. readDeform() divides by
            // that 3.
            mesh.bones.push_back(count);
            for (int left = count; left > 0; --left) {
                mesh.bones.push_back(readWhole(def->bones.size(), "bone"));
                mesh.weights.push_back(readLength());
                mesh.weights.push_back(readLength());
                mesh.weights.push_back(in.readFloat());
            }
            i += 1 + 4 * static_cast<size_t>(count);
            ++vertices;
        }
        return vertices;
    }

    // --- Animations ---

    void readEvent() {
        SkeletonEvent event;
        const auto name = in.readString();
        if (!name) throw Refused{"an event has no name"};
        event.name = *name;
        event.i = in.readSignedVarint();
        event.f = in.readFloat();
        event.s = in.readString();
        def->events.push_back(std::move(event));
    }

    void readAnimation() {
        animation = {};
        animation.name = in.readName();
        list([this] {
            const int slot = readSlotIndex();
            list([&] { readSlotTimeline(slot); });
        });
        list([this] {
            const int bone = readBoneIndex();
            list([&] { readBoneTimeline(bone); });
        });
        list([this] { readIkTimeline(); });
        list([this] { readDeforms(); });
        readDrawOrder();
        readEventKeys();
        def->animations.push_back(std::move(animation));
    }

    enum Curves { withoutCurves, withCurves };

    template <class Line, class Read>
    std::unique_ptr<Line> readFrames(std::unique_ptr<Line> line, Curves curves, Read readValue) {
        const size_t count = in.readCount(4);
        for (size_t i = 0; i < count; ++i) {
            auto& frame = line->frames.emplace_back();
            frame.time = in.readFloat();
            frame.value = readValue();
            // The last key has no next one to lead to, and the file has no curve for it: 3 keys
            // bring 2 curves.
            if (curves && i + 1 < count) frame.curve = in.readCurve();
        }
        return line;
    }

    template <class Line>
    void add(std::unique_ptr<Line> line) {
        // A timeline without keys is dropped, since back() needs one. The duration grows to the
        // time of the last key, which is taken to be the latest of its timeline.
        if (line->frames.empty()) return;
        animation.duration = std::max(animation.duration, line->frames.back().time);
        animation.timelines.push_back(std::move(line));
    }

    template <class Line>
    static std::unique_ptr<Line> onSlot(int slot) {
        auto line = std::make_unique<Line>();
        line->slot = slot;
        return line;
    }

    template <class Line>
    static std::unique_ptr<Line> onBone(int bone) {
        auto line = std::make_unique<Line>();
        line->bone = bone;
        return line;
    }

    void readSlotTimeline(int slot) {
        const int kind = in.readByte();
        if (kind == 3) {
            add(readFrames(onSlot<AttachmentTimeline>(slot), withoutCurves, [this] { return in.readString(); }));
        } else if (kind == 4) {
            add(readFrames(onSlot<ColorTimeline>(slot), withCurves, [this] { return in.readColor(); }));
        } else {
            throw Refused{"unknown kind of slot timeline: " + std::to_string(kind)};
        }
    }

    void readBoneTimeline(int bone) {
        const int kind = in.readByte();
        switch (kind) {
            case 0:
                return add(readFrames(onBone<ScaleTimeline>(bone), withCurves, [this] { return readPair(1); }));
            case 1:
                return add(readFrames(onBone<RotateTimeline>(bone), withCurves, [this] { return in.readFloat(); }));
            case 2:
                return add(readFrames(onBone<TranslateTimeline>(bone), withCurves, [this] { return readPair(scale); }));
            case 5:
            case 6:
            case 9:
            case 10: {
                auto line = onBone<FlipTimeline>(bone);
                line->vertical = kind % 2 == 0;
                return add(readFrames(std::move(line), withoutCurves, [this] { return in.readBoolean(); }));
            }
            default:
                throw Refused{"unknown kind of bone timeline: " + std::to_string(kind)};
        }
    }

    void readIkTimeline() {
        auto line = std::make_unique<IkTimeline>();
        line->ik = in.readIndex(def->iks.size(), "constraint");
        add(readFrames(std::move(line), withCurves, [this] {
            IkTimeline::Value value;
            value.mix = in.readFloat();
            value.bend = in.readSignedByte();
            return value;
        }));
    }

    void readDeforms() {
        const int skin = in.readIndex(def->skins.size(), "skin");
        list([&] {
            const int slot = readSlotIndex();
            list([&] { readDeform(skin, slot); });
        });
    }

    void readDeform(int skin, int slot) {
        const std::string key = in.readName();
        // Three cases: the skin has the attachment; it was dropped for its missing picture, and
        // the keys are read only to get past them; or neither holds, and the file is refused.
        const Attachment* attachment = def->skins[skin] ? def->skins[skin]->find(slot, key) : nullptr;
        const bool isDropped = without.contains({skin, slot, key});
        if (!attachment && !isDropped) throw Refused{"a deform names no attachment: " + key};
        size_t size = std::numeric_limits<size_t>::max();
        if (attachment) {
            const bool isMesh = attachment->kind == Attachment::mesh;
            // A mesh moves its own coordinates, a skinned one has an x and a y for each influence:
            // 12 weights are 4 influences and give 8.
            size = isMesh ? attachment->vertices.size() : attachment->weights.size() / 3 * 2;
        }
        auto line = onSlot<DeformTimeline>(slot);
        // Points into the skin, which the same SkeletonDef owns.
        line->attachment = attachment;
        line = readFrames(std::move(line), withCurves, [&] { return readMoves(size); });
        if (attachment) add(std::move(line));
    }

    DeformTimeline::Value readMoves(size_t size) {
        DeformTimeline::Value value;
        const size_t count = in.readCount(4);
        if (count == 0) return value;
        value.start = in.readVarint();
        // start is tested first, because size - start would otherwise wrap around. With size 8 and
        // start 6, two moves pass and three are refused.
        if (value.start > size || count > size - value.start) throw Refused{"a deform moves more than the mesh has"};
        value.moves.resize(count);
        for (float& move : value.moves) move = readLength();
        return value;
    }

    void readDrawOrder() {
        auto line = std::make_unique<DrawOrderTimeline>();
        list([&] {
            // Here the value comes before the time, so readFrames() doesn't fit.
            auto& frame = line->frames.emplace_back();
            frame.value = readMovedSlots();
            frame.time = in.readFloat();
        });
        add(std::move(line));
    }

    std::vector<DrawOrderTimeline::Move> readMovedSlots() {
        std::vector<DrawOrderTimeline::Move> moves;
        std::set<int> places;
        list([&] {
            DrawOrderTimeline::Move move;
            move.slot = readSlotIndex();
            // The sum is made in 32 bits and wraps, so a move to a lower place is stored as a
            // large number: slot 3 plus 0xfffffffe gives place 1.
            const uint32_t place = static_cast<uint32_t>(move.slot) + in.readVarint();
            move.place = Input::checkIndex(place, def->slots.size(), "place in the drawing order");
            const bool inOrder = moves.empty() || moves.back().slot < move.slot;
            // Slots must come in rising order, which also rules out naming one twice; insert()
            // reports a place that is taken already.
            if (!inOrder || !places.insert(move.place).second)
                throw Refused{"two slots share a place in the drawing order"};
            moves.push_back(move);
        });
        return moves;
    }

    void readEventKeys() {
        add(readFrames(std::make_unique<EventTimeline>(), withoutCurves, [this] {
            SkeletonEvent event;
            event.name = def->events[in.readIndex(def->events.size(), "event")].name;
            event.i = in.readSignedVarint();
            event.f = in.readFloat();
            if (in.readBoolean()) event.s = in.readString();
            return event;
        }));
    }

    Input& in;
    const SkeletonAtlas& atlas;
    const float scale;
    bool nonessential = false;
    std::unique_ptr<SkeletonDef> def = std::make_unique<SkeletonDef>();
    Animation animation;                                     // being read
    std::set<std::tuple<size_t, int, std::string>> without;  // skin, slot, key of attachments that lack their picture
};

}  // namespace

std::unique_ptr<SkeletonDef> SkeletonBinary::readSkeletonDataFile(Str path) const {
    return readSkeletonData(Files::get().readBytes(path), path);
}

std::unique_ptr<SkeletonDef> SkeletonBinary::readSkeletonData(std::span<const uint8_t> bytes, Str name) const {
    // Outside the try block, so that the handler can still say how far the reading came. A
    // half-built SkeletonDef goes away with its Reader.
    Input in(bytes);
    try {
        return Reader(in, atlas, scale).read();
    } catch (const Refused& refused) {
        logError("Skeleton %s refused at byte %zu: %s", name.c_str(), in.position(), refused.why.c_str());
        return nullptr;
    }
}

}  // namespace engine
