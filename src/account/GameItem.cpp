#include "account/GameItem.h"

#include <algorithm>

#include "Classes/Template/ItemTemplate.h"
#include "account/GameAccount.h"
#include "core/Platform.h"
#include "core/clock.h"
#include "world/strategies.h"

namespace qd {

Ref<GameItem> GameItem::create(Id id, GameAccount* account, uint32_t tmplId, int stack, bool isNew) {
    const auto* tmpl = qd::getTemplate<ItemTemplate>(tmplId);
    if (!tmpl || stack == 0) return nullptr;
    const auto* logic = findOptionalStrategy<ItemLogic>(tmpl->logicType, "item", tmplId);
    auto item = Ref<GameItem>::adopt(new GameItem(id, account, tmpl, logic, stack, isNew));
    item->setEventContainer(Platform::getInstance()->createEventContainer());
    return item;
}

GameItem::GameItem(Id id, GameAccount* account, const ItemTemplate* tmpl, const ItemLogic* logic, int stack, bool isNew)
    : GameObject(id), isNew(isNew), tmpl(tmpl), logic(logic), owner(account), stack(stack) {}

uint32_t GameItem::getItemTemplateId() const { return tmpl->tmplId; }
int GameItem::getItemType() const { return tmpl->type; }
int GameItem::getQuality() const { return tmpl->quality; }
int GameItem::getLevel() const { return tmpl->level; }
int GameItem::getRequireLevel() const { return tmpl->requireLevel; }
int GameItem::getOwnCap() const { return tmpl->ownCap; }
std::string GameItem::getName() const { return tmpl->name; }

void GameItem::addStack(int count) {
    stack += count;
    if (tmpl->ownCap > 0) stack = std::min(stack, tmpl->ownCap);
}

void GameItem::cutStack(int count) { stack = std::max(0, stack - count); }

bool GameItem::canUse(Id target, int count) const { return logic && logic->canUse(target, this, uint16_t(count)); }

bool GameItem::use(Id target, int count) {
    cutStack(count);
    if (logic) logic->onUse(target, this, uint16_t(count));
    return true;
}

bool GameItem::isSalable(int count) const { return tmpl->salable && stack >= count; }

void GameItem::sell(int count) {
    count = std::min(count, stack);
    cutStack(count);
    if (owner) owner->setGold(owner->getGold() + uint64_t(count) * tmpl->price);
}

bool GameItem::isCompostable() const { return tmpl->compostable && stack != 0; }
bool GameItem::isExpired() const { return expiredTime > 0 && serverSeconds() >= expiredTime; }

}  // namespace qd
