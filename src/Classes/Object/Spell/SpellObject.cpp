#include "Classes/Object/Spell/SpellObject.h"

#include <algorithm>
#include <cmath>

#include "Classes/Utils/SkeletonResourceManager.h"

SpellObject::SpellObject(int skeletonId, Cast given)
    : Fleeting(SkeletonResourceManager::getInstance()->getSkeletonResource(skeletonId)), skeletonId(skeletonId) {
    cast = std::move(given);
}

void SpellObject::setGamePosition(const qd::GamePosition& place) {
    setGamePosition3D(place);
    setPosition(ConvertFromGameSpaceToWorldSpace(place));
    setLocalZOrder(static_cast<int>(-place.z));
    if (!shadow) return;
    shadow->setPosition(getX(), getY() - place.y);
    shadow->setLocalZOrder(getLocalZOrder() - 1);
}

void SpellObject::setOrientation(qd::GameOrientation facing) {
    BaseGameObject::setOrientation(facing);
    faceAsOriented();
}

void SpellObject::scaleForDepth() {
    if (BattleField* field = BattleField::running)
        Landscape::zoomNode(this, field->landscape().getScaleInScene(getGamePosition3D().z, 0.1f));
}

bool SpellObject::start(const std::string& animation, bool loop) {
    if (hasAnimation(animation)) return setAnimation(0, animation, loop);
    reportMissing(animation, mainTrack);
    return false;
}

void SpellObject::reportMissing(const std::string& animation, int) {
    cast.complain("skeleton " + std::to_string(skeletonId) + " has no animation \"" + animation + "\"");
}

void SpellObject::startOrEnd(const std::string& animation, bool loop) {
    if (!start(animation, loop)) destroy();
}

void SpellObject::onAnimationEvent(int track, const SkeletonEvent& cue) {
    if (isOver()) return;
    ControlAnimationObject::onAnimationEvent(track, cue);
    if (cue.name == "onAttack" && !getAnimationEventHandler(cue.name)) onAttack();
}

void SpellObject::onAnimationComplete(int track, int loopCount) {
    const TrackEntry* entry = getState()->getCurrent(track);
    if (isOver() || !entry) return;
    const std::string& animation = entry->animation->name;
    ControlAnimationObject::onAnimationComplete(track, loopCount);
    onFinished(animation, loopCount);
    if (const auto tell = whenFinished) tell(animation);
}

bool SpellObject::hasPlayed() { return played = played || getState()->getCurrent(0); }

void SpellObject::draw(Batch& batch) {
    if (!hasPlayed()) return;
    Bone* area = reach.x > 0 && getScaleX() != 0 && getScaleY() != 0 ? getSkeleton().findBone("area") : nullptr;
    if (area) fit(*area);
    ControlAnimationObject::draw(batch);
}

// What lies flat covers just the ground that is hit. What stands on it spreads out but keeps about its size, so that a
// wide blast doesn't hide the fight.
void SpellObject::fit(Bone& area) {
    constexpr float drawnRadius = 200;
    const SkeletonTemplate* row = SkeletonResourceManager::getInstance()->getSkeletonTemplate(skeletonId);
    const float unit = row && row->scale > 0 ? row->scale : 1;
    // A long, thin strip is not drawn quite as flat as it is.
    const Vec2 wide = Vec2(reach.x, std::max(reach.y, std::min(reach.x, drawnRadius / 2))) * (1 / drawnRadius);
    const float upright = std::clamp(wide.y, 0.6f, 1.15f);
    area.scaleX = wide.x / unit / std::abs(getScaleX());
    area.scaleY = wide.y / unit / std::abs(getScaleY());

    Skeleton& figure = getSkeleton();
    std::vector<std::pair<Bone*, Vec2>> posed;
    for (Bone& bone : figure.bones) {
        const std::string& name = bone.data->name;
        if (bone.data->parent != &area - figure.bones.data() || name.starts_with("ring") || name == "disc") continue;
        posed.emplace_back(&bone, Vec2(bone.scaleX, bone.scaleY));
        bone.scaleX *= upright / wide.x;
        bone.scaleY *= upright / wide.y;
    }
    figure.updateWorldTransform();
    for (const auto& [bone, scale] : posed) std::tie(bone->scaleX, bone->scaleY) = std::pair(scale.x, scale.y);
}

void SpellObject::addTo(Node* layer) {
    if (layer && !getParent()) layer->addChild(this);
}

void SpellObject::addShadow(Node* layer) {
    if (!layer) return;
    shadow = takeAlong(Sprite::create("shadow.png"));
    shadow->setScale(0.5f);
    shadow->setPosition(getX(), getY() - getGamePosition3D().y);
    layer->addChild(shadow, getLocalZOrder() - 1);
}

void SpellObject::addShadowChild() { addChild(Sprite::create("shadow.png"), -1); }

Streak* SpellObject::addStreak(Node* layer, float fade, float minSegment, float width, const std::string& picture,
                               int behind) {
    if (!layer || picture.empty()) return nullptr;
    Streak* streak = takeAlong(Streak::create(fade, minSegment, width, {}, picture));
    streak->setPosition(getPosition());
    layer->addChild(streak, getLocalZOrder() - behind);
    return streak;
}

void SpellObject::pointAlong(float degrees) {
    setRotation(-qd::radiansToDegrees(std::atan(std::tan(qd::degreesToRadians(degrees)) * groundFactor)));
}

void OneShotObject::advance(float) {
    constexpr float patience = 5;
    if (hasPlayed() || hasActions() || age < patience) return;
    cast.complain("skeleton " + std::to_string(skeletonId) + " never played");
    destroy();
}

SpellObject* addLoopingPiece(const Cast& cast, Node* parent, int skeletonId, const std::string& animation, Vec2 at) {
    SpellObject* piece = SpellObject::create(skeletonId, cast.getSpell());
    piece->setPosition(at);
    piece->start(animation, true);
    if (parent) parent->addChild(piece);
    return piece;
}
