#include "Classes/Object/Spell/Chain/ChainView.h"

#include <algorithm>
#include <cmath>

void ChainView::build(int skeletonId, const std::string& animation, float segmentLength, float furtherSegments,
                      float halfHeight) {
    if (stencil) return;
    stencil = ColorLayer::create({0, 0, 0}, {2 * halfHeight, 2 * halfHeight});
    stencil->setY(-halfHeight);
    ClipNode* clipper = ClipNode::create(stencil);
    addChild(clipper);
    firstSegment = addLoopingPiece(cast, clipper, skeletonId, animation);
    const int count = segmentLength > 0 ? std::clamp(furtherSegments, 0.f, 40.f) : 0;
    for (int i = 1; i <= count; ++i)
        addLoopingPiece(cast, firstSegment, skeletonId, animation, {-segmentLength * i, 0})->onEvent =
            nullptr;  // silent
}

void ChainView::stretch(Vec2 from, Vec2 to) {
    const Vec2 way = to - from;
    const float length = std::max(way.length(), 1.f);  // an empty stencil would not clip
    const float side = way.x > 0 ? -1 : 1;
    stencil->setContentSize({length, stencil->getContentSize().height});
    stencil->setX(way.x > 0 ? 0 : -length);
    setPosition(from);
    setRotation(qd::radiansToDegrees(std::atan2(way.y, std::abs(way.x))) * side);
    firstSegment->setScaleX(side);
}
