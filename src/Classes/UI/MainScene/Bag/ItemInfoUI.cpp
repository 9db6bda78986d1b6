#include "Classes/UI/MainScene/Bag/ItemInfoUI.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Bag/item_display.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/GameGene.h"
#include "base/text.h"
#include "core/GameObjectManager.h"
#include "core/clock.h"
#include "world/fighter/GeneralGameObject.h"

namespace {

constexpr int geneEquipShowType = 5;
constexpr float wordGap = 5;

// Side by side, in the middle of the label.
template <size_t count>
void lineUp(Node* line, Child<Text> (&words)[count], float gap) {
    for (size_t index = 1; index < count; ++index) placeBehind(words[index], words[index - 1], gap);
    const Text* last = words[count - 1];
    line->setX((line->getParent()->getContentSize().width - last->getX() - last->getContentSize().width) / 2);
}

}  // namespace

void ItemInfoUI::initFields() {
    background->setTouchEnabled(true);
    hint->setVisible(false);
    expiryGroup->setVisible(false);
}

void ItemInfoUI::refreashData(uint32_t itemTemplateId, uint16_t needed, bool hideButtons, GeneSlot slot) {
    templateId = itemTemplateId;
    const auto* item = qd::getTemplate<qd::ItemTemplate>(templateId);
    if (!item) return;
    icon->setItem(templateId, -1);
    showItemName(name, item->name, item->quality);
    price->setString(item->salable ? std::to_string(item->price) : getUIString("UI_BAG_NOT_FOR_SALE"));
    description->setString(item->description);
    setAmount(needed);
    const auto owned = account().findGameItem(templateId);
    setTime(owned.empty() ? 0 : owned.front()->expiredTime);

    for (ActionButton* action : {&left, &right, &wide}) action->button->setVisible(false);
    priceGroup->setVisible(!hideButtons);
    if (!hideButtons) showActions(*item);

    const qd::GameGene* gene = geneOf(slot);
    const bool hasAttributes = gene && item->showType == geneEquipShowType;
    hint->setVisible(false);
    if (gene) showSlotHint(*gene, slot, needed);
    descriptionGroup->setVisible(!hasAttributes);
    showAttributes(hasAttributes ? gene->getEquipAttr(slot.index) : qd::AttributeMap());
}

// There is room for two: where an item can be sold, used and found, it isn't used from here. The next step is always
// the right one.
void ItemInfoUI::showActions(const qd::ItemTemplate& item) {
    const auto sell = [this] {
        if (sellCallback) sellCallback();
    };
    const auto use = [this] {
        if (useCallback) useCallback(1);
    };
    std::vector<Action> actions;
    if (item.salable) actions.push_back({"STR_SELL", sell});
    if (item.isHaveSource()) actions.push_back({"STR_DETAILS", [this] { onTouchBtnDetatils(); }});
    if (item.isHaveItemLogic()) actions.push_back({"STR_USE", use});
    if (actions.size() == 1) offer(wide, actions.front());
    if (actions.size() < 2) return;
    offer(left, actions[0]);
    offer(right, actions[1]);
}

void ItemInfoUI::offer(ActionButton& place, const Action& action) {
    place.button->setVisible(true);
    place.label->setString(getUIString(action.textKey));
    tap(place.button, action.act);
}

void ItemInfoUI::showSlotHint(const qd::GameGene& gene, GeneSlot slot, uint16_t needed) {
    if (gene.isFilled(slot.index)) return need->setVisible(false);
    const auto* place = gene.getSlot(slot.index);
    if (!place || account().getItemStack(templateId) < needed || gene.canEquip(slot.index) == qd::UPGRADE_NOT_OPEN)
        return;
    const bool isTooLow = qd::findObject<qd::GeneralGameObject>(slot.ownerId)->getLevel() < place->demandLevel;
    const char* levelKey = isAvatarsSlot(slot) ? "STR_GENE_AVATAR_LEVEL" : "STR_GENE_PARTNER_LEVEL";
    hint->setVisible(true);
    hint->setString(isTooLow ? base::format(getUIString(levelKey), {place->demandLevel})
                             : getUIString("STR_GENE_EQUIP_HINT"));
    hint->setTextColor(isTooLow ? Color4{184, 0, 0, 255} : Color4{0, 123, 55, 255});
}

void ItemInfoUI::showAttributes(const qd::AttributeMap& attributes) {
    for (GeneAttrUI* row : attrRows) row->setVisible(false);
    size_t used = 0;
    for (const auto& [id, values] : attributes) {
        const auto* attribute = qd::getTemplate<qd::AttributeTemplate>(id);
        if (values.first == 0 || !attribute || used == std::size(attrRows)) continue;
        GeneAttrUI* row = attrRows[used++];
        row->setData(attribute->name, "+" + getAttrValueString(id, values.first, values.second));
        row->setVisible(true);
    }
    descriptionGroup->setY(icon->getY() - (attributes.size() * 20 + 15));
}

void ItemInfoUI::setAmount(uint16_t needed) {
    const int owned = account().getItemStack(templateId);
    stock->setVisible(needed == 0);
    stockParts[1]->setString(std::to_string(owned));
    lineUp(stock, stockParts, wordGap);

    need->setVisible(needed > 0);
    needParts[0]->setString(std::to_string(owned));
    needParts[2]->setString(std::to_string(needed));
    needParts[0]->setTextColor(owned < needed ? Color4{216, 22, 22, 255} : needParts[2]->getTextColor());
    lineUp(need, needParts, 0);
}

void ItemInfoUI::setTime(int64_t seconds) {
    expiryGroup->setVisible(seconds > 0);
    if (seconds > 0) expiry->setString(qd::getTimeString(seconds, "%Y-%m-%d %H:%M:%S"));
}

void ItemInfoUI::onTouchBtnDetatils() { raise(MsgName::showItemDetailsUI, {.itemId = templateId}); }
