#include "Classes/Object/Enemy/LootBag.h"

#include "Classes/Utils/SpriteFactory.h"

LootBag* LootBag::create(int id, const std::string& frameName, Vec2 position, Node* layer) {
    SpriteFactory::getInstance()->addSpriteFrames(frameName);
    if (!SpriteFrames::get().find(frameName) && !base::Files::get().exists(frameName)) return nullptr;
    auto* bag = make<LootBag>(id);
    bag->setPicture(frameName);
    bag->setPosition(position);
    layer->addChild(bag);
    return bag;
}
