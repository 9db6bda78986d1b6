#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// A row of like pieces between two points of the screen, cut off at the far one.
class ChainView : public SpellNode {
 public:
    using SpellNode::SpellNode;

 protected:
    // A piece is drawn from its origin to the left. At most 40 follow the first.
    void build(int skeletonId, const std::string& animation, float segmentLength, float furtherSegments,
               float halfHeight = 100);
    void stretch(Vec2 from, Vec2 to);

 private:
    Ref<ColorLayer> stencil;
    Ref<Node> firstSegment;
};
