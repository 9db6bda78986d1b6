#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// A decoy that rises out of smoke and strikes a pose for some seconds. The simulation knows nothing of it.
class Dummy : public SpellObject {
 public:
    static Dummy* create(float lifetime, int skeletonId, Node* layer);
    Dummy(float lifetime, int skeletonId, Node* layer);

    void stand();
    void dispear() { destroy(); }

 private:
    void tidy() override;

    float lifetime;
    Weak<Node> layer;
    bool standing = false;
};
