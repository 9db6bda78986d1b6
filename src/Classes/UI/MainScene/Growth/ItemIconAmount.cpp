#include "Classes/UI/MainScene/Growth/ItemIconAmount.h"

#include "Classes/Template/ItemTemplate.h"
#include "Classes/UI/MainScene/Growth/answers.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "account/GameAccount.h"

void ItemIconAmount::initFields() {
    composeMark->setVisible(false);
    selected->setVisible(false);
    neededX = neededText->getX();
    ownedX = ownedText->getX();
}

void ItemIconAmount::setData(unsigned item, unsigned count) {
    itemId = item;
    needed = count;
    if (const auto* row = qd::getTemplate<qd::ItemTemplate>(itemId)) {
        showPicture(icon, row->icon);
        SpriteFactory::getInstance()->loadTexture(button, row->getFrame());
    }
    const int owned = account().getItemStack(itemId);
    ownedText->setString(std::to_string(owned));
    neededText->setString(format("/%u", {int(needed)}));

    const float shift = std::max(0.0f, ownedText->getContentSize().width - neededText->getContentSize().width) / 2;
    ownedText->setX(ownedX + shift);
    neededText->setX(neededX + shift);

    const bool isShort = owned < needed;
    ownedText->setTextColor(isShort ? Color4{216, 22, 22, 255} : Color4{67, 67, 67, 255});
    setIsShowCanCompound(isShort && account().getItemStackWithCompound(itemId, needed));
}

void ItemIconAmount::setShowGetItemUIEvent() {
    button->setClickListener([this](Widget*) { showItemDetails(itemId, needed); });
}

void showCostItems(const Child<ItemIconAmount> (&icons)[3], const std::map<uint32_t, int>& items) {
    auto item = items.begin();
    for (ItemIconAmount* icon : icons) {
        icon->setVisible(item != items.end());
        if (item == items.end()) continue;
        icon->setData(item->first, item->second);
        ++item;
    }
}
