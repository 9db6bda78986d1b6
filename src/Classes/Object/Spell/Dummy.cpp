#include "Classes/Object/Spell/Dummy.h"

#include "Classes/Utils/KLCreateGLProgram.h"

Dummy* Dummy::create(float lifetime, int skeletonId, Node* layer) { return make<Dummy>(lifetime, skeletonId, layer); }

Dummy::Dummy(float lifetime, int skeletonId, Node* layer) : SpellObject(skeletonId), lifetime(lifetime), layer(layer) {
    setScale(0.7f);
    addShadowChild();
    setProgram(KLCreateGLProgram::getInstance()->getProgram("shader/ghost.vsh", "shader/ghost.fsh"));
}

void Dummy::stand() {
    if (!layer || std::exchange(standing, true)) return;
    Sprite* smoke = Sprite::create("effect/monsteremerge/1_0001.png");
    smoke->setPosition(getPosition() - Vec2(0, 40));
    smoke->setAnchorPoint({0.5f, 0});
    smoke->setScale(2);
    layer->addChild(smoke, static_cast<int>(10 - groundUnder(getPosition()).z));
    const auto puffs = FrameAnimation::create("effect/monsteremerge/1_00%02d.png", 1, 10, 0.043333f, false);
    smoke->runAction(sequence(animate(puffs), removeSelf()));
    addTo(layer);
    start("victory", true);
    endAfter(lifetime);
}

void Dummy::tidy() {
    if (BattleField::running && BattleField::running->views().getDummy() == this)
        BattleField::running->views().setDummy(nullptr);
}
