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
    const auto* logic = Strategies<ItemLogic>::getInstance().getTemplate(tmpl->logicType);
    auto item = Ref<GameItem>::adopt(new GameItem(id, account, tmpl, logic, stack, isNew));
    item->setEventContainer(Platform::getInstance()->createEventContainer());
    return item;
}

GameItem::GameItem(Id id, GameAccount* account, const ItemTemplate* tmpl, const ItemLogic* logic, int stack, bool isNew)
    : GameObject(id), isNew(isNew), template_(tmpl), logic_(logic), owner_(account), stack_(stack) {}

uint32_t GameItem::getItemTemplateId() const { return template_->tmplId; }
int GameItem::getItemType() const { return template_->type; }
int GameItem::getQuality() const { return template_->quality; }
int GameItem::getLevel() const { return template_->level; }
int GameItem::getRequireLevel() const { return template_->requireLevel; }
int GameItem::getOwnCap() const { return template_->ownCap; }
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

bool GameItem::isSalable(int count) const { return template_->salable && stack_ >= count; }

void GameItem::sell(int count) {
    count = std::min(count, stack_);
    cutStack(count);
    if (owner_) owner_->setGold(owner_->getGold() + uint64_t(count) * template_->price);
}

bool GameItem::isCompostable() const { return template_->compostable && stack_ != 0; }
bool GameItem::isExpired() const { return expiredTime > 0 && GetCurrentServerTime() / 1000 >= expiredTime; }

}  // namespace qd
