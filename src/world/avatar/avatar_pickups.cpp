// Places for the partners beside the avatar, and what it picks up on its way.
#include <cmath>

#include "Classes/Template/ItemTemplate.h"
#include "account/GameAccount.h"
#include "account/GameItem.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameDropItem.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"

namespace qd {

GamePosition GameAvatar::getPartnerNearPos() {
    if (partnerPositions.empty()) emit(*this, ev::UpdateAvatarForPartnerFollowPosition, *this);
    return getNextPartnerPos();
}

GamePosition GameAvatar::getNextPartnerPos() {
    if (partnerPositions.empty()) return noPosition;
    const GamePosition next = partnerPositions.front();
    partnerPositions.erase(partnerPositions.begin());
    return next;
}

void GameAvatar::updatePartnerPos() {
    const float behind = -orientation;
    for (const Point2D& offset : {Point2D{200, 100}, Point2D{200, -100}, Point2D{300, 0}, Point2D{100, 150},
                                  Point2D{100, -150}, Point2D{150, 0}})
        partnerPositions.push_back({gamePosition.x + offset.x * behind, 0, gamePosition.z + offset.y});
}

void GameAvatar::checkPartnerPosList() {
    updatePartnerPos();
    if (!scene) return;
    for (GamePosition& place : partnerPositions)  // where the street ends behind her, they stand before her
        if (place.x < 0 || place.x > scene->getWidth()) place.x = 2 * gamePosition.x - place.x;
    std::erase_if(partnerPositions, [this](const GamePosition& place) {
        return place.z < scene->getGroudDown() || place.z > scene->getGroudUp() ||
               !scene->checkMovable({place.x, place.z}, 0);
    });
}

void GameAvatar::updatePartnerPosForMachine(const std::vector<GamePosition>& positions) {
    partnerPositions.insert(partnerPositions.end(), positions.begin(), positions.end());
}

// Drops.

namespace {

constexpr float pickUpDistance = 150;

bool isGold(const GameItem& item) { return item.getTemplate()->logicType == "GoldSupplyLogic"; }

}  // namespace

// Gold counts for the reward, items go to the account; what is left is used on the spot, or lost with the fight's end.
void GameAvatar::take(GameDropItem& drop, GameItem& item) {
    auto* instance = scene ? scene->getInstance() : nullptr;
    const Id account = owner ? owner->getId() : 0;
    const DropAt at{drop.getId(), drop.getGamePosition(), item.getId()};
    if (!item.getTemplate()->useOnPickup) {
        item.setOwner(owner);
        if (instance) instance->addItemReward(account, item.getId());
        emit(*this, ev::BoxCountChanged, DropAt(at));
    } else if (isGold(item)) {
        emit(*this, ev::GoldCountChanged, DropAt(at));
        if (instance) instance->setGoldReward(account, drop.goldAmount);
    } else if (isActive() && instance && !instance->isOver() && item.canUse(getId(), item.getStack())) {
        item.use(getId(), item.getStack());
    }
}

void GameAvatar::checkCollectDropItem() {
    if (!scene) return;
    const auto drops = scene->getDropItemList();
    for (const auto& [id, drop] : drops) {
        const Ref<GameItem> item = drop->getGameItem();
        const GamePosition& at = drop->getGamePosition();
        const bool isNear =
            std::abs(at.x - gamePosition.x) <= pickUpDistance && std::abs(at.z - gamePosition.z) <= pickUpDistance;
        if (!isNear || !item || !scene || !scene->getDropItemList().contains(id)) continue;  // the last one takes all
        emit(*this, ev::GotSomeItem, {drop.get(), at});
        const DropAt taken{drop->getId(), at, item->getId()};
        const bool isUsed = item->getTemplate()->useOnPickup;
        if (!isUsed) emit(*this, ev::HideDropItem, DropAt(taken));
        take(*drop, *item);
        if (isUsed) emit(*this, ev::CollectDropItem, DropAt(taken));
        if (scene) scene->removeDropItem(id);
    }
}

void GameAvatar::autoCollectInstanceDropItem(Id dropItemId) {
    const auto drop = findObject<GameDropItem>(dropItemId);
    if (!drop) return;
    emit(*this, ev::GotSomeItem, {drop.get(), drop->getGamePosition()});
    emit(*this, ev::CollectDropItem, {drop->getId(), drop->getGamePosition(), drop->getItemId()});
    if (const Ref<GameItem> item = drop->getGameItem()) item->use(getId(), 1);
    if (scene) scene->removeDropItem(dropItemId);
}

void GameAvatar::autoCollectSceneAllDropItem(GameScene* place) {
    if (!place) return;
    const auto drops = place->getDropItemList();
    for (const auto& [id, drop] : drops) {
        if (!place->getDropItemList().contains(id)) continue;  // the last that was wanted takes all
        if (const Ref<GameItem> item = drop->getGameItem()) {
            emit(*this, ev::GotSomeItem, {drop.get(), drop->getGamePosition()});
            emit(*this, ev::HideDropItem, {id, drop->getGamePosition(), item->getId()});
            take(*drop, *item);
        }
        place->removeDropItem(id);
    }
}

void GameAvatar::autoCollectInstanceAllDropItem() {
    const auto* instance = scene ? scene->getInstance() : nullptr;
    if (!instance) return;
    for (const auto& place : instance->getGameSceneList()) autoCollectSceneAllDropItem(place);
}

}  // namespace qd
