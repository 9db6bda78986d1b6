#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/skeletons/skeleton.h"
#include "engine/skeletons/skeleton_timelines.h"

namespace engine {

namespace {

constexpr float degrees = 180 / std::numbers::pi_v<float>;

float direction(float x, float y) { return std::atan2(y, x) * degrees; }

void turnTowards(Bone& bone, float wanted, float mix) { bone.turned += wrap(wanted - bone.turned) * mix; }

}  // namespace

Skeleton::Skeleton(const SkeletonDef& def) : def(&def) {
    bones.reserve(def.bones.size());
    for (const BoneData& data : def.bones) {
        Bone& bone = bones.emplace_back();
        bone.data = &data;
        bone.x = data.x;
        bone.y = data.y;
        bone.rotation = data.rotation;
        bone.scaleX = data.scaleX;
        bone.scaleY = data.scaleY;
        bone.flipX = data.flipX;
        bone.flipY = data.flipY;
    }
    for (const IkData& data : def.iks) iks.push_back({&data, data.mix, data.bend});
    slots.reserve(def.slots.size());
    for (const SlotData& data : def.slots) {
        Slot& slot = slots.emplace_back();
        slot.data = &data;
        slot.bone = &bones[data.bone];
        slot.color = data.color;
        setAttachment(slot, data.attachment);
        drawOrder.push_back(&slot);
    }
    updateWorldTransform();
}

Bone* Skeleton::findBone(Str name) {
    const int index = def->findBone(name);
    return index < 0 ? nullptr : &bones[index];
}

Slot* Skeleton::findSlot(Str name) {
    const int index = def->findSlot(name);
    return index < 0 ? nullptr : &slots[index];
}

void Skeleton::setAttachment(Slot& slot, Str key) {
    const int index = static_cast<int>(&slot - slots.data());
    Attachment* found = skin ? skin->find(index, key) : nullptr;
    if (!found && def->defaultSkin) found = def->defaultSkin->find(index, key);
    show(slot, found);
}

void Skeleton::show(Slot& slot, Attachment* attachment) {
    if (slot.attachment == attachment) return;
    slot.attachment = attachment;
    slot.attachmentTime = time;
    slot.deform.clear();
}

void Skeleton::updateWorldTransform() {
    for (Bone& bone : bones) bone.turned = bone.rotation;
    placeBones(0);
    for (const IkPose& ik : iks) {
        reach(ik);
        placeBones(std::ranges::min(ik.data->bones));
    }
}

void Skeleton::placeBones(size_t first) {
    for (size_t i = first; i < bones.size(); ++i) placeBone(bones[i]);
}

void Skeleton::placeBone(Bone& bone) {
    const BoneData& data = *bone.data;
    bone.worldX = bone.x;
    bone.worldY = bone.y;
    bone.worldRotation = bone.turned;
    bone.worldScaleX = bone.scaleX;
    bone.worldScaleY = bone.scaleY;
    bone.worldFlipX = bone.flipX;
    bone.worldFlipY = bone.flipY;
    if (data.parent >= 0) {
        const Bone& parent = bones[data.parent];
        bone.worldX = parent.worldX + parent.m00 * bone.x + parent.m01 * bone.y;
        bone.worldY = parent.worldY + parent.m10 * bone.x + parent.m11 * bone.y;
        if (data.inheritRotation) bone.worldRotation += parent.worldRotation;
        if (data.inheritScale) {
            bone.worldScaleX *= parent.worldScaleX;
            bone.worldScaleY *= parent.worldScaleY;
        }
        bone.worldFlipX ^= parent.worldFlipX;
        bone.worldFlipY ^= parent.worldFlipY;
    }
    const float cosine = std::cos(bone.worldRotation / degrees);
    const float sine = std::sin(bone.worldRotation / degrees);
    const float right = bone.worldFlipX ? -1 : 1;
    const float up = bone.worldFlipY ? -1 : 1;
    bone.m00 = right * cosine * bone.worldScaleX;
    bone.m01 = right * -sine * bone.worldScaleY;
    bone.m10 = up * sine * bone.worldScaleX;
    bone.m11 = up * cosine * bone.worldScaleY;
}

void Skeleton::reach(const IkPose& ik) {
    const Bone& target = bones[ik.data->target];
    Bone& bone = bones[ik.data->bones[0]];
    if (ik.data->bones.size() == 2) {
        reach(ik, bone, bones[ik.data->bones[1]], target);
        return;
    }
    const float x = (target.worldX - bone.worldX) * (bone.worldFlipX ? -1 : 1);
    const float y = (target.worldY - bone.worldY) * (bone.worldFlipY ? -1 : 1);
    const float inherited = bone.worldRotation - bone.turned;
    turnTowards(bone, direction(x, y) - inherited, ik.mix);
}

void Skeleton::reach(const IkPose& ik, Bone& upper, Bone& lower, const Bone& target) {
    Vec2 goal(target.worldX, target.worldY);
    if (upper.data->parent >= 0) {
        const Bone& parent = bones[upper.data->parent];
        goal = Transform{parent.m00, parent.m10, parent.m01, parent.m11, parent.worldX, parent.worldY}.inverse().apply(
            goal);
    }
    goal = goal - Vec2(upper.x, upper.y);

    const float upperLength = Vec2(lower.x, lower.y).length() * upper.scaleX;
    const float lowerLength = lower.data->length * lower.scaleX * upper.scaleX;
    const float lowerStart = direction(lower.x, lower.y);
    const float distance = goal.length();
    const float both = 2 * upperLength * lowerLength;
    const float cosine = (distance * distance - upperLength * upperLength - lowerLength * lowerLength) / both;
    const float knee = ik.bend * std::acos(both == 0 ? 1 : std::clamp(cosine, -1.f, 1.f));
    const float hip =
        direction(goal.x, goal.y) - direction(upperLength + lowerLength * std::cos(knee), lowerLength * std::sin(knee));
    turnTowards(upper, hip - lowerStart, ik.mix);
    turnTowards(lower, knee * degrees + lowerStart, ik.mix);
}

std::vector<float> Skeleton::worldVertices(const Attachment& attachment, const Slot& slot) const {
    std::vector<float> result;
    worldVertices(attachment, slot, result);
    return result;
}

void Skeleton::worldVertices(const Attachment& attachment, const Slot& slot, std::vector<float>& into) const {
    const auto place = [](const Bone& bone, float x, float y) {
        return Vec2(bone.m00 * x + bone.m01 * y + bone.worldX, bone.m10 * x + bone.m11 * y + bone.worldY);
    };
    into.clear();
    const std::vector<float>& deform = slot.deform;
    if (attachment.kind != Attachment::skinned) {
        const bool region = attachment.kind == Attachment::region;
        const bool moved = !region && deform.size() == attachment.vertices.size();
        const float* from = region ? attachment.offset : moved ? deform.data() : attachment.vertices.data();
        const size_t count = region ? 8 : attachment.vertices.size();
        for (size_t i = 0; i + 1 < count; i += 2) {
            const Vec2 at = place(*slot.bone, from[i], from[i + 1]);
            into.insert(into.end(), {at.x, at.y});
        }
        return;
    }
    const bool moved = deform.size() == attachment.weights.size() / 3 * 2;
    size_t influence = 0;
    for (size_t i = 0; i < attachment.bones.size();) {
        Vec2 sum;
        for (int left = attachment.bones[i++]; left > 0; --left, ++influence) {
            const float* weight = &attachment.weights[influence * 3];
            const Vec2 offset = moved ? Vec2(deform[influence * 2], deform[influence * 2 + 1]) : Vec2();
            sum = sum + place(bones[attachment.bones[i++]], weight[0] + offset.x, weight[1] + offset.y) * weight[2];
        }
        into.insert(into.end(), {sum.x, sum.y});
    }
}

}  // namespace engine
