// Pictures and skeletons that a cut scene puts on the field, known to later steps by their "parent" and "tag".
#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/CutScene/cut_scene_actions.h"
#include "Classes/Utils/SkeletonResourceManager.h"

namespace cutscene {
namespace {

enum PropParent { onAvatar = 1, onField = 2 };

Node* parentOf(const Value& step, BattleField& battle) {
    const int parent = step["parent"].asInt();
    if (parent == onAvatar) return battle.views().avatarView();
    return parent == onField ? battle.landscape().logicLayer() : nullptr;
}

template <class T>
T* propOf(const Value& step, BattleField& battle) {
    const Node* parent = parentOf(step, battle);
    return parent ? dynamic_cast<T*>(parent->getChildByTag(step["tag"].asInt())) : nullptr;
}

void mirrorIfAsked(const Value& step, Node* prop) {
    if (step["needTurn"].asBool()) prop->setScaleX(-prop->getScaleX());
}

// Plays the animation under a key, if there is one.
Action playing(SkeletonNode* prop, const Value& step, const char* key, bool loop) {
    return call([prop, name = step[key], loop] {
        prop->setOpacity(255);
        if (!name.isNull()) prop->setAnimation(0, name.asText(), loop);
    });
}

Action travel(SkeletonNode* prop, const Value& step, bool leaves) {
    return sequence(playing(prop, step, "animation", true), moveTo(secondsOf(step), pointOf(step)),
                    leaves ? removeSelf() : playing(prop, step, "stopAnimation", true));
}

// One entry of a prop's own little script; empty for one that says too little.
Action propAction(SkeletonNode* prop, const Value& entry) {
    const int type = entry["type"].asInt();
    if (type == 1 && has(entry, {"x", "y", "duration"})) return travel(prop, entry, entry["autoRemove"].asBool());
    if (type == 2 && has(entry, "animation") && has(entry, "repeat")) {
        return sequence(playing(prop, entry, "animation", entry["repeat"].asBool()),
                        delay(entry["delayTime"].asFloat()));
    }
    if (type == 3 && has(entry, "fadeOutDelayTime")) return fadeOut(entry["fadeOutDelayTime"].asFloat());
    return {};
}

void showSpine(const Value& step, BattleField& battle) {
    Node* parent = parentOf(step, battle);
    AnimationObject* prop = AnimationObject::createWithData(
        SkeletonResourceManager::getInstance()->getSkeletonResource(step["resourceId"].asInt()));
    if (!parent || !prop) return;
    prop->setPosition(pointOf(step));
    if (has(step, "scale")) prop->setScale(step["scale"].asFloat());
    const int z = has(step, "zOrder") ? static_cast<int>(step["zOrder"].asFloat()) : drawingOrderAt(prop->getY());
    parent->addChild(prop, z, step["tag"].asInt());
    prop->setAnimation(0, step["animation"].asText(), step["repeat"].asBool());
    if (step["shadow"].asBool()) {
        Sprite* shadow = Sprite::create("shadow.png");
        if (has(step, "shadowScale")) shadow->setScale(step["shadowScale"].asFloat());
        prop->addChild(shadow, -1);
    }
    mirrorIfAsked(step, prop);

    std::vector<Action> script;
    for (const Value& entry : step["actions"].asList()) {
        if (const Action action = propAction(prop, entry)) script.push_back(action);
    }
    if (script.empty()) return;
    prop->runAction(step["repeatActions"].asBool() ? repeatForever(sequence(script)) : sequence(script));
}

void showSprite(const Value& step, BattleField& battle) {
    Node* parent = parentOf(step, battle);
    if (!parent) return;
    Sprite* prop = Sprite::create(step["path"].asText());
    prop->setPosition(pointOf(step));
    if (has(step, "scale")) prop->setScale(step["scale"].asFloat());
    if (step["parent"].asInt() == onField) prop->setAnchorPoint({0, 0});
    parent->addChild(prop, drawingOrderAt(prop->getY()), step["tag"].asInt());
}

void removeProp(const Value& step, BattleField& battle) {
    if (Node* prop = propOf<Node>(step, battle)) prop->removeFromParent();
}

void playSpineAnimation(const Value& step, BattleField& battle) {
    auto* prop = propOf<SkeletonNode>(step, battle);
    if (prop) prop->setAnimation(0, step["animation"].asText(), step["repeat"].asBool());
}

void moveSpine(const Value& step, BattleField& battle) {
    auto* prop = propOf<SkeletonNode>(step, battle);
    if (!prop || !has(step, "animation")) return;
    mirrorIfAsked(step, prop);
    prop->runAction(travel(prop, step, !has(step, "autoRemove") || step["autoRemove"].asBool()));
}

}  // namespace

ActionRows propActions() {
    return {
        {3, "ShowSpine", {"resourceId", "animation", "x", "y", "tag", "parent", "repeat"}, showSpine},
        {4, "RemoveSpine", {"tag", "parent"}, removeProp},
        {12, "ShowSprite", {"path", "x", "y", "tag", "parent"}, showSprite},
        {13, "RemoveSprite", {"tag", "parent"}, removeProp},
        {16, "PlaySpineAnimation", {"animation", "repeat", "tag", "parent"}, playSpineAnimation},
        {18, "MoveSpine", {"x", "y", "duration", "tag", "parent"}, moveSpine},
    };
}

}  // namespace cutscene
