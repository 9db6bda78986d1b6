#include "Classes/Utils/staging.h"

#include "Classes/UI/Widget/ScrollTextUI.h"
#include "Classes/Utils/SkeletonResourceManager.h"

using namespace engine;

namespace {

constexpr int entranceTag = 7101;

// A node that enters the stage again before its entrance is over only goes on with it.
bool isEntering(const Node* node) { return node->getActionByTag(entranceTag).get() != nullptr; }

}  // namespace

void coverWindow(Node* node) {
    const Size window = Director::get().getWindowSize();
    node->setAnchorPoint({0, 0});
    node->setPosition(0, 0);
    node->setContentSize({window.width / 2, window.height / 2});
}

SkeletonNode* showSkeleton(Node* holder, int id, Str loop, float scale) {
    holder->removeAllChildren();
    SkeletonNode* figure = createSkeleton(id);
    if (!figure) return nullptr;
    figure->setScale(scale);
    figure->setAnimation(0, loop, true);
    holder->addChild(figure);
    return figure;
}

SkeletonNode* showSkeleton(Node* holder, int id, Str first, Str loop) {
    SkeletonNode* figure = showSkeleton(holder, id, first);
    if (!figure) return nullptr;
    figure->setAnimation(0, first, false);
    figure->addAnimation(0, loop, true);
    return figure;
}

void shrinkAround(ScrollView& list, float listHeight) {
    const float spare = list.getContentSize().height - listHeight;
    Node& popup = *list.getParent();
    const Size whole = popup.getContentSize();
    if (spare <= 0) return;
    const float top = list.getBoundingBox().y + list.getContentSize().height;
    for (const auto& part : popup.getChildren()) {
        const Rect box = part->getBoundingBox();
        if (box.height > whole.height || box.y + box.height < top) continue;  // the night behind it; the buttons
        if (box.y >= top) {
            part->setY(part->getY() - spare);
            continue;
        }
        part->setContentSize({part->getContentSize().width, part->getContentSize().height - spare});
        part->setY(part->getY() - spare * part->getAnchorPoint().y);
    }
    popup.setContentSize({whole.width, whole.height - spare});
}

void dropIn(Node* node, float height, float seconds, float after) {
    if (isEntering(node)) return;
    const Vec2 place = node->getPosition();
    node->setY(place.y + height);
    node->runAction(sequence(delay(after), backOut(moveTo(seconds, place))))->setTag(entranceTag);
}

void celebrate(Node* ribbon, Node* prize) {
    ribbon->runAction(call(ScrollTextUI::clearText));  // it tells the gain itself, and some come after this
    dropIn(ribbon, 120, 0.2f);
    if (isEntering(prize)) return;
    const float size = prize->getScale();
    prize->setScale(0.6f * size);
    prize->runAction(backOut(scaleTo(0.25f, size)))->setTag(entranceTag);
}
