#include "Classes/UI/MainScene/Bag/item_display.h"

#include "Classes/Template/ItemTemplate.h"
#include "core/GameObjectManager.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

void showItemName(Text* text, Str name, int quality) {
    text->setString(name);
    if (const auto* grade = qd::getTemplate<qd::QualityTemplate>(quality))
        text->setTextColor({grade->deepR, grade->deepG, grade->deepB, 255});
}

void flashOnce(Node* highlight) {
    const auto restore = [highlight] {
        highlight->setVisible(false);
        highlight->setOpacity(255);
    };
    highlight->stopAllActions();
    highlight->setVisible(true);
    highlight->setOpacity(0);
    highlight->runAction(sequence(fadeIn(0.1f), fadeOut(0.1f), call(restore)));
}

qd::GameGene* geneOf(const GeneSlot& slot) {
    if (const auto avatar = qd::findObject<qd::GameAvatar>(slot.ownerId)) return avatar->getGameGene();
    const auto partner = qd::findObject<qd::GamePartner>(slot.ownerId);
    return partner ? partner->getGameGene() : nullptr;
}

bool isAvatarsSlot(const GeneSlot& slot) { return qd::findObject<qd::GameAvatar>(slot.ownerId).get(); }
