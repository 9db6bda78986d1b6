#include "Classes/UI/MainScene/Bag/ItemDetailsUI.h"

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Bag/item_display.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/looks.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/GameGene.h"
#include "account/events.h"
#include "account/names.h"
#include "engine/widgets/key_mark.h"
#include "guide/GuideEvent.h"
#include "world/combat/GameSpell.h"

namespace {

constexpr float slideSeconds = 0.3f;
constexpr int composedItem = 3;  // a source type

void slide(Node* node, Action way) {
    node->stopAllActions();
    node->runAction(std::move(way));
}

const char* featureOf(GeneSlot slot) {
    return isAvatarsSlot(slot) ? qd::FunctionName::equipGene : qd::FunctionName::partnerEquipGene;
}

}  // namespace

void ItemDetailsUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    sources->setVisible(false);
    sources->returnCallback = [this] { hideGetItemUI(); };
    tap(backdrop, 1, [this] { body.close(); });
    tap(okButton, [this] { body.close(); });
    refreshOn(qd::ev::onItemCompose);
}

void ItemDetailsUI::onGainFocus() {
    KLWidget::onGainFocus();
    refresh();
    sources->onGainFocus();
}

void ItemDetailsUI::refreashData(uint32_t itemTemplateId, uint16_t needed, GeneSlot slot) {
    templateId = itemTemplateId;
    count = needed;
    geneSlot = slot;
    tips->setPosition(0, 0);
    sources->setPosition(0, 0);
    sources->setVisible(false);
    setBtnSource();
    if (const qd::GameGene* gene = geneOf(slot)) {
        if (gene->isFilled(slot.index)) {
            setBtnOk();
        } else if (account().getItemStack(templateId) >= count) {
            setBtnEquip();
        }
    }
    refresh();
}

void ItemDetailsUI::refresh() {
    itemInfo->refreashData(templateId, count, true, geneSlot);
    if (sources->isVisible()) showWhatIsNext();
}

void ItemDetailsUI::showGetItemUI() {
    sources->clear();
    sources->refreashData(templateId, count);
    sources->setVisible(true);
    slide(tips, moveTo(slideSeconds, leftPlace->getPosition()));
    slide(sources, moveTo(slideSeconds, rightPlace->getPosition()));
    showWhatIsNext();
}

// What is missing can be set in once it has been composed there.
void ItemDetailsUI::showWhatIsNext() {
    const qd::GameGene* gene = geneOf(geneSlot);
    const bool isReady = gene && !gene->isFilled(geneSlot.index) && account().getItemStack(templateId) >= count;
    isReady ? setBtnEquip() : setBtnOk();
}

void ItemDetailsUI::hideGetItemUI() {
    slide(tips, moveTo(slideSeconds, {0, 0}));
    slide(sources, sequence(moveTo(slideSeconds, {0, 0}), call([this] { sources->setVisible(false); })));
    setBtnSource();
}

// --- The button ---

void ItemDetailsUI::setButton(Str textKey, Fn<> act, bool isReady, Str feature) {
    button->setVisible(true);
    okButton->setVisible(false);
    showReady(button, isReady);
    FunctionOpenPanelUI::coverWhileClosed(button, feature);
    buttonText->setString(getUIString(textKey));
    tap(button, std::move(act));
}

void ItemDetailsUI::setBtnSource() {
    const auto* item = qd::getTemplate<qd::ItemTemplate>(templateId);
    if (item && !item->isHaveSource()) return setBtnOk();  // its description says all there is to say
    setButton(item && item->sourceType == composedItem ? "STR_COMPOSE" : "STR_SOURCE", [this] { showGetItemUI(); });
}

// Where to get it is the next step, once that is shown.
void ItemDetailsUI::setBtnOk() {
    button->setVisible(false);
    okButton->setVisible(true);
    KeyMark::putEnter(*okButton, !sources->isVisible());
}

void ItemDetailsUI::setBtnEquip() {
    const bool isReady = geneOf(geneSlot)->canEquip(geneSlot.index) == qd::UPGRADE_POSSIBLE;
    setButton("STR_GENE_EQUIP", [this] { setIntoGene(); }, isReady, featureOf(geneSlot));
}

void ItemDetailsUI::setIntoGene() {
    const qd::GameGene* gene = geneOf(geneSlot);
    if (!gene) return;
    const bool isAvatars = isAvatarsSlot(geneSlot);
    switch (gene->canEquip(geneSlot.index)) {
        case qd::UPGRADE_POSSIBLE:
            net().addGeneEquip(geneSlot.ownerId, geneSlot.index, templateId);
            setBtnOk();  // a second tap while it shrinks asks nothing
            return body.close();
        case qd::UPGRADE_ITEMS_SHORT:
            return showHint("STR_NO_ENOUGH_EQUIP");
        case qd::UPGRADE_LEVEL_AT_MAXIMUM:
            return showHint(isAvatars ? "STR_NO_AVATAR_LEVEL" : "STR_NO_PARTNER_LEVEL");
        case qd::UPGRADE_NOT_OPEN:
            return FunctionOpenPanelUI::showFuntionOpenTips(featureOf(geneSlot));
    }
}

void ItemDetailsUI::guideButtonClick(GuideEvent* step) {
    if (geneOf(geneSlot)) return setIntoGene();
    body.closeWith([this, lesson = Weak<GuideEvent>(step)] {
        close();
        if (lesson) lesson->onComplete();
    });
}
