#include "world/instance/GameDropItem.h"

#include "Classes/Template/ItemTemplate.h"
#include "account/GameItem.h"
#include "core/GameObjectManager.h"
#include "core/Platform.h"
#include "core/random.h"
#include "world/events.h"

namespace qd {

Ref<GameDropItem> GameDropItem::create(Id id, Id itemId) {
    const auto item = findObject<GameItem>(itemId);
    if (!item) return nullptr;
    auto drop = Ref<GameDropItem>::adopt(new GameDropItem(id, item));
    drop->setEventContainer(Platform::getInstance()->createEventContainer());
    return drop;
}

GameDropItem::GameDropItem(Id id, GameItem* item) : GameObject(id), itemId(item->getId()) {
    const ItemTemplate& tmpl = *item->getTemplate();
    if (tmpl.logicType != "GoldSupplyLogic") return;
    const auto amount = [&](const char* name) { return std::atoi(tmpl.getParam(name).getStringValue().c_str()); };
    goldAmount = random_between(amount("min"), amount("max"));
}

GameItem* GameDropItem::getGameItem() const { return findObject<GameItem>(itemId); }

void GameDropItem::setDropItem(const GamePosition& position) {
    emit(*this, ev::ShowDropItem, {getId(), position, itemId});
}

}  // namespace qd
