#include "Classes/UI/MainScene/Bag/ItemMedicineUsePageUI.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/UI/MainScene/Bag/PotionUses.h"
#include "Classes/UI/MainScene/Bag/events.h"
#include "Classes/UI/MainScene/Bag/item_display.h"
#include "Classes/UI/MainScene/Growth/answers.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/SpriteFactory.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "base/text.h"
#include "core/GameObjectManager.h"
#include "proto/item_messages.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace {

std::vector<uint64_t> idsOfFighters(const auto& fighters) {
    std::vector<uint64_t> ids;
    for (const auto& fighter : fighters) ids.push_back(fighter->getId());
    return ids;
}

}  // namespace

// --- A bar ---

void ExpBarUI::initFields() {
    panel->setTouchListener([this](Widget*, TouchType type) { onTouch(type); });
    setNormal();
}

void ExpBarUI::refreashData(uint64_t fighterId) {
    targetId = fighterId;
    if (const auto avatar = qd::findObject<qd::GameAvatar>(fighterId)) refreashData(avatar.get());
    if (const auto partner = qd::findObject<qd::GamePartner>(fighterId)) refreashData(partner.get());
}

void ExpBarUI::refreashData(const qd::GameAvatar* avatar) {
    const auto& kind = *avatar->getTemplate();
    showFighter(kind.icon, kind.name, avatar->getLevel(), kind.mainAttribute);
    setStar(avatar->getStar());
    showExp(avatar->getExp(), avatar->getUpgradeExp(),
            noteOnFullExperience(avatar->getLevel(), avatar->getLevelLimit()));
}

void ExpBarUI::refreashData(const qd::GamePartner* partner) {
    const auto& kind = *partner->getTemplate();
    showFighter(kind.icon, kind.name, partner->getLevel(), kind.mainProp);
    setStar(partner->getStar());
    showExp(partner->getExp(), partner->getUpExp(),
            noteOnFullExperience(partner->getLevel(), partner->getLevelLimit()));
}

void ExpBarUI::showFighter(Str picture, Str name, int level, unsigned mainAttributeId) {
    const auto* attribute = qd::getTemplate<qd::AttributeTemplate>(mainAttributeId);
    SpriteFactory::getInstance()->loadTexture(icon, picture);
    if (attribute) SpriteFactory::getInstance()->loadTexture(mainAttribute, attribute->icon);
    mainAttribute->setVisible(attribute);
    nameText->setString(name);
    levelText->setString(std::to_string(level));
}

void ExpBarUI::showExp(uint64_t current, uint64_t needed, Str noteWhenFull) {
    bar->setPercent(current < needed ? base::percentOf(current, needed) : 100);
    expText->setString(current < needed ? std::to_string(current) + "/" + std::to_string(needed) : noteWhenFull);
}

void ExpBarUI::setStar(int count) {
    for (int index = 0; Node * star : stars) star->setVisible(index++ < count);
}

void ExpBarUI::setHighlighted() {
    for (Node* highlight : highlights) highlight->setVisible(true);
}

void ExpBarUI::setNormal() {
    for (Node* highlight : highlights) highlight->setVisible(false);
}

void ExpBarUI::blink() {
    for (Node* highlight : highlights) flashOnce(highlight);
}

void ExpBarUI::onTouch(TouchType type) {
    if (type == TouchType::moved) return;
    type == TouchType::began ? setHighlighted() : setNormal();
    if (type == TouchType::ended && callback) callback(this, targetId);
}

// --- The page ---

void ItemMedicineUsePageUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    body.closeBy(closeButton, backdrop);
    tabs.tapped = [this](int type) { selectType(type); };
    fighters.fill = [this](ExpBarRowUI& row, const std::vector<uint64_t>& ids) { fillRow(row, ids); };
    fighters.after = moreBelow;
    fighters.addScrollBar();
    on(qd::ev::updateItemUsePageUI, [this](qd::MessageUseItem& reply) { updateData(reply.targetId); });
}

void ItemMedicineUsePageUI::refreashData(uint64_t itemId) {
    potionItemId = itemId;
    showPotion();
}

void ItemMedicineUsePageUI::selectType(int type) {
    tabs.open(type);
    fighters.show({});
    refresh();
}

void ItemMedicineUsePageUI::refresh() {
    fighters.show(inRowsOf(2, tabs.getOpen() == avatars ? idsOfFighters(account().getGameAvatarList())
                                                        : idsOfFighters(account().getGamePartnerList())));
    showPotion();
}

void ItemMedicineUsePageUI::showPotion() {
    const qd::GameItem* potions = account().getGameItem(potionItemId);
    if (potions) SpriteFactory::getInstance()->loadTexture(potionIcon, potions->getTemplate()->icon);
    potionCount->setString(std::to_string(potions ? potions->getStack() : 0));
    potionCount->setTextColor(potions ? Color4{255, 255, 255, 255} : Color4{243, 34, 34, 255});
}

void ItemMedicineUsePageUI::fillRow(ExpBarRowUI& row, const std::vector<uint64_t>& ids) {
    for (size_t column = 0; column < std::size(row.bars); ++column) {
        ExpBarUI* bar = row.bars[column];
        bar->setVisible(column < ids.size());
        showFighter(*bar, column < ids.size() ? ids[column] : 0);
        bar->setBtnCallBack([this](ExpBarUI*, uint64_t targetId) { useMedicine(targetId); });
    }
}

void ItemMedicineUsePageUI::showFighter(ExpBarUI& bar, uint64_t fighterId) {
    const qd::GameItem* potions = account().getGameItem(potionItemId);
    bar.refreashData(fighterId);
    bar.setStepwise(potions && potions->canUse(fighterId, 1));
}

void ItemMedicineUsePageUI::useMedicine(uint64_t targetId) {
    if (!account().getGameItem(potionItemId)) return raise(MsgName::showExpUseleseUI);
    if (!usePotion(potionItemId, targetId)) showHint(account().getUpgradeExp() ? "UI_EXP_HELD" : "STR_MAX_LEVEL");
}

void ItemMedicineUsePageUI::updateData(uint64_t targetId) {
    showPotion();
    OptionManager::playSound("GET_EXP");
    for (ExpBarRowUI* row : fighters.inSight()) {
        for (ExpBarUI* bar : row->bars) {
            if (bar->getTargetId() != targetId) continue;
            showFighter(*bar, targetId);
            bar->blink();
        }
    }
}

void ExpUselessUI::initFields() {
    tap(backdrop, 1, [this] { close(); });
}
