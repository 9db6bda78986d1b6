#include "account/GameItem.h"

#include <algorithm>

#include "Classes/Template/ItemTemplate.h"
#include "core/GameObjectManager.h"
#include "core/Platform.h"
#include "world/strategies.h"

namespace qd {

Ref<GameItem> GameItem::create(Id id, GameAccount* account, uint32_t tmplId, int stack, bool isNew) {
    const auto* tmpl = qd::getTemplate<ItemTemplate>(tmplId);
    if (!tmpl || stack == 0) return nullptr;
    const auto* logic = Strategies<ItemLogic>::getInstance().getTemplate(tmpl->logicType);
    auto item = Ref<GameItem>::adopt(new GameItem(id, account, tmpl, logic, stack, isNew));
    item->setEventContainer(Platform::getInstance()->createEventContainer());
    return item;
}

GameItem::GameItem(Id id, GameAccount* account, const ItemTemplate* tmpl, const ItemLogic* logic, int stack, bool isNew)
    : GameObject(id), isNew(isNew), template_(tmpl), logic_(logic), owner_(account), stack_(stack) {}

uint32_t GameItem::getItemTemplateId() const { return template_->tmplId; }
int GameItem::getItemType() const { return template_->type; }
std::string GameItem::getName() const { return template_->name; }

void GameItem::addStack(int count) {
    stack_ += count;
    if (template_->ownCap > 0) stack_ = std::min(stack_, template_->ownCap);
}

void GameItem::cutStack(int count) { stack_ = std::max(0, stack_ - count); }

bool GameItem::canUse(Id target, int count) const { return logic_ && logic_->canUse(target, this, uint16_t(count)); }

bool GameItem::use(Id target, int count) {
    cutStack(count);
    if (logic_) logic_->onUse(target, this, uint16_t(count));
    return true;
}

bool GameItemContainer::addGameItem(GameItem* item) {
    if (!item) return false;
    const int cap = item->getTemplate()->ownCap;
    if (cap > 0 && getItemStack(item->getItemTemplateId()) + item->getStack() > cap) return false;
    if (GameItem* held = items_.get(item->getId())) {
        held->addStack(item->getStack());
        return true;
    }
    return items_.add(item);
}

bool GameItemContainer::addGameItem(Id id) { return addGameItem(findObject<GameItem>(id).get()); }

bool GameItemContainer::addGameItems(const std::vector<Id>& ids) {
    return !ids.empty() && std::ranges::all_of(ids, [this](Id id) { return addGameItem(id); });
}

int GameItemContainer::getItemStack(uint32_t tmplId) const {
    int sum = 0;
    items_.forEach([&](GameItem* item) { sum += item->getItemTemplateId() == tmplId ? item->getStack() : 0; });
    return sum;
}

}  // namespace qd
