// Bones, skins, and what a view carries over its head.
#include <algorithm>

#include "Classes/Object/Talk/ChatPopo.h"
#include "Classes/Object/View/AnimationObject.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/UITools.h"

namespace {

constexpr int stunSkeleton = 3001;
constexpr int stunTag = 1;

const qd::SkinTemplate* findSkin(const std::string& name) {
    return qd::TemplateManager<qd::SkinTemplate, std::string>::getInstance()->getTemplate(name);
}

// A region in the place of the given one, as much larger or smaller as the picture is.
Attachment regionFor(const Attachment& own, Size picture) {
    Attachment region = own;
    const float scale = own.picture.origWidth > 0 ? own.width / own.picture.origWidth : 1;
    region.width = picture.width * scale;
    region.height = picture.height * scale;
    region.picture = {
        .width = picture.width, .height = picture.height, .origWidth = picture.width, .origHeight = picture.height};
    region.updateOffsets();
    return region;
}

}  // namespace

// --- Bones ---

bool AnimationObject::hasBone(const std::string& name) { return getSkeleton().findBone(name); }

Vec2 AnimationObject::getBoneNodePosition(const std::string& name) {
    if (const Bone* bone = getSkeleton().findBone(name)) return {bone->worldX, bone->worldY};
    logOnce(problemKey("bone " + name), "warning: bone %s not found", name.c_str());
    return {};
}

Vec2 AnimationObject::getBoneWorldPosition(const std::string& name) { return toWorld(getBoneNodePosition(name)); }

Vec2 AnimationObject::getBonePosition(const std::string& name) {
    const Vec2 world = getBoneWorldPosition(name);
    return getParent() ? getParent()->toLocal(world) : world;
}

qd::GamePosition AnimationObject::getBoneGamePosition(const std::string& name) {
    return {getBonePosition(name).x, getBoneNodePosition(name).y, getGamePosition3D().z};
}

qd::GamePosition AnimationObject::getBoneLaunchPosition(const std::string& name) {
    const Vec2 at = getBonePosition(name);
    return ConvertPositionToGameSpace({at.x, at.y, getBoneNodePosition(name).y * getScaleY()});
}

// --- Skins ---

void AnimationObject::addKlSkin(const std::string& name) {
    const qd::SkinTemplate* added = findSkin(name);
    if (!added) return;
    drawSlot = [this](Slot& slot) { return drawSkinSlot(&slot); };
    skin.closeSlots.insert(added->closeSlots.begin(), added->closeSlots.end());
    skin.slots.insert(added->slots.begin(), added->slots.end());
}

void AnimationObject::removeKlSkin(const std::string& name) {
    const qd::SkinTemplate* removed = findSkin(name);
    if (!removed) return;
    for (const std::string& slot : removed->closeSlots) skin.closeSlots.erase(slot);
    for (const auto& [slot, picture] : removed->slots) skin.slots.erase(slot);
}

bool AnimationObject::drawSkinSlot(Slot* slot) {
    if (!slot) return false;
    if (skin.closeSlots.contains(slot->data->name)) return true;
    const auto replaced = skin.slots.find(slot->data->name);
    if (replaced == skin.slots.end()) return false;
    Texture* picture = Textures::get().load(replaced->second);
    if (!picture || !batch || !slot->attachment || slot->attachment->kind == Attachment::box) return true;

    Attachment shown = slot->attachment->kind == Attachment::region ? regionFor(*slot->attachment, picture->pixels)
                                                                    : *slot->attachment;
    shown.picture = {.texture = picture};
    shown.updateUV();
    Slot dressed = *slot;
    dressed.attachment = &shown;
    drawAttachment(*batch, dressed);
    return true;
}

// --- Over its head ---

void AnimationObject::showPopo(Node* parent, const std::string& text, float seconds) {
    if (!parent || !hasBone("attachHead")) return;
    if (bubble && bubble->getParent() != parent) hidePopo();
    if (!bubble) {
        bubble = ChatPopo::create(parent, text);
        parent->addChild(bubble);
        bubble->schedule("follow", [this](float) { updatePopo(-1); });  // the camera moves, too
    }
    static_cast<ChatPopo*>(bubble.get())->showConversation(text);
    updatePopo(-1);
    bubble->stopAllActions();
    bubble->runAction(sequence(delay(seconds), call([this] { hidePopo(); })));
}

void AnimationObject::hidePopo() {
    const Ref<Node> shown = bubble.get();
    bubble = nullptr;
    if (!shown) return;
    shown->stopAllActions();
    shown->removeFromParent();
}

Vec2 AnimationObject::getPopoPos() {
    const Vec2 head = getBoneWorldPosition("attachHead");
    return bubble && bubble->getParent() ? bubble->getParent()->toLocal(head) : head;
}

void AnimationObject::updatePopo(int z) {
    if (!bubble || !bubble->getParent()) return;
    const Vec2 at = getPopoPos();
    static_cast<ChatPopo*>(bubble.get())->updatePosition(at);
    bubble->setLocalZOrder(z == -1 ? static_cast<int>(at.y) : z);
}

void AnimationObject::addStunEffect() {
    if (getChildByTag(stunTag)) return;
    SkeletonNode* stars = createSkeleton(stunSkeleton);
    if (!stars) return;
    stars->setAnimation(0, "effectLoop", true);
    stars->setPosition(getBoneNodePosition("attachHead"));
    addChild(stars, 0, stunTag);
}

void AnimationObject::removeStunEffect() {
    if (Node* stars = getChildByTag(stunTag)) stars->removeFromParent();
}

void AnimationObject::setPosition(const Vec2& position) {
    SkeletonNode::setPosition(position);
    constexpr float farthest = 1e6f;  // where a broken row may have thrown somebody
    updatePopo(static_cast<int>(-std::clamp(position.y, -farthest, farthest)));
}

void AnimationObject::setVisible(bool visible) {
    if (!visible) hidePopo();
    SkeletonNode::setVisible(visible);
}

void AnimationObject::removeChild(Node* child, bool cleanup) {
    if (child == bubble.get()) hidePopo();  // not for each spark that goes out
    SkeletonNode::removeChild(child, cleanup);
}

void AnimationObject::removeFromParentAndCleanup(bool cleanup) {
    hidePopo();
    SkeletonNode::removeFromParentAndCleanup(cleanup);
}

SkeletonNode* playOnce(Node* parent, int skeletonId, const std::string& animation, Vec2 at, int z) {
    SkeletonNode* node = parent && skeletonId ? createSkeleton(skeletonId) : nullptr;
    if (!node) return nullptr;
    if (!node->getSkeleton().def->findAnimation(animation)) {
        logOnce(std::to_string(skeletonId) + animation, "skeleton %d has no animation %s", skeletonId,
                animation.c_str());
        return nullptr;
    }
    node->setAnimation(0, animation, false);
    node->onComplete = [node](int, int) { node->removeFromParent(); };
    node->setPosition(at);
    parent->addChild(node, z);
    return node;
}
