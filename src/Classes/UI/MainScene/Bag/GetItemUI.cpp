#include "Classes/UI/MainScene/Bag/GetItemUI.h"

#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Bag/item_display.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/UI/MainScene/Task/task_places.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/names.h"
#include "proto/item_messages.h"
#include "world/combat/GameSpell.h"

namespace {

enum ItemSource { sourceHint = 1, sourceStages, sourceRecipe };

const qd::RecipeTemplate* recipeFor(uint32_t itemId) {
    const auto* item = qd::getTemplate<qd::ItemTemplate>(itemId);
    return item && item->sourceType == sourceRecipe ? qd::getTemplate<qd::RecipeTemplate>(item->recipeTmplId) : nullptr;
}

void showWithoutCount(ItemButtonUI* slot, uint32_t itemId) {
    const auto* item = qd::getTemplate<qd::ItemTemplate>(itemId);
    slot->setItem(itemId, -1);
    slot->setBtnHiglightType(item && isFragment(*item) ? ItemButtonHiglightType::chooseFragment
                                                       : ItemButtonHiglightType::choose1);
    slot->setBtnNormal();
}

// Nothing more is found there.
bool isLitForGood(unsigned stageId) {
    const auto* stage = qd::getTemplate<qd::StageTemplate>(stageId);
    return stage && stage->isLamp() && account().isStageFinished(stageId);
}

}  // namespace

void GetItemUI::initFields() {
    stages.fill = [](StageInformationUI& row, unsigned stageId) { row.refreashData(stageId); };
    stages.tapped = [this](unsigned stageId) { goToStage(stageId); };
    stages.addScrollBar();
    for (size_t index = 0; index < std::size(trailItems); ++index)
        trailItems[index]->touchEndedCallback = [this, index] { goBackTo(index); };
    tap(backButton, [this] {
        if (!trail.empty()) return goBackTo(trail.size() - 1);
        if (returnCallback) returnCallback();
    });
    tap(composeButton, [this] { composeItem(shown.itemId, false); });
    tap(quickButton, [this] { composeItem(shown.itemId, true); });
    on(qd::ev::onItemCompose, [this](qd::MessageItemCompose& reply) { onComposed(reply); });
    on(qd::ev::MessageError, [this](qd::ServerMessage&) { stopComposing(); });  // a lost answer may still come
}

void GetItemUI::onExit() {
    stopComposing();
    KLWidget::onExit();
}

void GetItemUI::clear() {
    trail.clear();
    shown = {};
    chainGoal = 0;
}

int GetItemUI::refreashData(uint32_t itemId, uint16_t amount) {
    const auto* item = qd::getTemplate<qd::ItemTemplate>(itemId ? itemId : shown.itemId);
    if (!item) return 0;
    if (item->tmplId != chainGoal) chainGoal = 0;
    shown = {item->tmplId, amount ? amount : shown.amount};
    setTitle2Info(*item);
    setDescription(*item);
    setStageList(*item);
    setAccesstxt(*item);
    setComposeTree();
    setCaption(*item);
    backButton->setVisible(item->sourceType != sourceRecipe);
    return 0;
}

// --- What it shows ---

void GetItemUI::setTitle2Info(const qd::ItemTemplate& item) {
    showWithoutCount(headerItem, item.tmplId);
    showItemName(headerName, item.name, item.quality);
}

void GetItemUI::setDescription(const qd::ItemTemplate& item) {
    header->setVisible(trail.empty());
    trailBar->setVisible(!trail.empty());
    showItemName(trailName, item.name, item.quality);
    for (size_t index = 0; index < std::size(trailItems); ++index) {
        ItemButtonUI* slot = trailItems[index];
        slot->setVisible(index <= trail.size());
        if (!slot->isVisible()) continue;
        showWithoutCount(slot, index < trail.size() ? trail[index].itemId : item.tmplId);
        if (index == trail.size()) slot->setBtnHiglight();
    }
}

void GetItemUI::setStageList(const qd::ItemTemplate& item) {
    std::vector<unsigned> places = item.sourceType == sourceStages ? item.stageList : std::vector<unsigned>();
    std::erase_if(places, isLitForGood);
    stagePanel->setVisible(!places.empty());
    stages.show({});
    stages.show(std::move(places));
}

void GetItemUI::setAccesstxt(const qd::ItemTemplate& item) {
    hint->setString(item.sourceDescription);
    const bool noStageLeft = item.sourceType == sourceStages && !stagePanel->isVisible();
    hint->setVisible((item.sourceType == sourceHint || noStageLeft) && !item.sourceDescription.empty());
}

// Beside stages or a recipe it names the other sources, too.
void GetItemUI::setCaption(const qd::ItemTemplate& item) {
    const bool isListed = stagePanel->isVisible() || recipePanel->isVisible();
    const char* key = recipePanel->isVisible() ? "UI_BAG_COMES_FROM_OR_PARTS" : "UI_BAG_COMES_FROM_AND";
    std::string others;
    for (const unsigned id : recipePanel->isVisible() ? item.stageList : std::vector<unsigned>()) {
        const auto* stage = qd::getTemplate<qd::StageTemplate>(id);
        if (stage && !isLitForGood(id)) others += (others.empty() ? "" : ", ") + stage->name;
    }
    if (!others.empty() && !item.sourceDescription.empty()) others += ", ";
    others += item.sourceDescription;
    const std::string text =
        isListed && !others.empty() ? format(getUIString(key), {others}) : getUIString("UI_BAG_COMES_FROM");
    for (Text* line : std::initializer_list<Text*>{caption, trailCaption}) {
        line->setString(text);
        line->setVisible(isListed || hint->isVisible());
    }
}

void GetItemUI::setComposeTree() {
    const qd::RecipeTemplate* recipe = recipeFor(shown.itemId);
    rule->setVisible(!recipe);
    recipePanel->setVisible(recipe);
    if (!recipe) return;
    showWithoutCount(product, shown.itemId);

    const auto price = recipe->currencyList.find(qd::getMoneyTmplIdByTypeName(qd::FinanceName::gold));
    const uint64_t cost = price == recipe->currencyList.end() ? 0 : price->second;
    gold->setString(std::to_string(cost));
    gold->setTextColor(account().getGold() < cost ? Color4{184, 0, 0, 255} : Color4{71, 71, 71, 255});

    for (size_t index = 0; index < std::size(materialLayouts); ++index) {
        Node* layout = materialLayouts[index];
        layout->setVisible(index + 1 == recipe->recipeItemList.size());
        if (!layout->isVisible()) continue;
        int number = 0;
        for (const auto& [material, count] : recipe->recipeItemList) showMaterial(layout, ++number, {material, count});
    }
    setBtnCompose(*recipe);
}

void GetItemUI::showMaterial(Node* layout, int number, Wanted material) {
    const std::string suffix = std::to_string(number);
    auto* slot = layout->getChild<ItemButtonUI>("itemstuff" + suffix);
    auto* ownedText = layout->getChild<Text>("count" + suffix + "/getnum");
    auto* neededText = layout->getChild<Text>("count" + suffix + "/sumnum");
    if (!slot || !ownedText || !neededText) return;

    const int owned = account().getItemStack(material.itemId);
    ownedText->setString(std::to_string(owned));
    ownedText->setTextColor(owned < material.amount ? Color4{216, 22, 22, 255} : Color4{76, 76, 76, 255});
    neededText->setString(std::to_string(material.amount));
    showWithoutCount(slot, material.itemId);
    slot->touchBeganCallback = [slot] { slot->setBtnHiglight(); };
    slot->touchCanceledCallback = [slot] { slot->setBtnNormal(); };
    slot->touchEndedCallback = [this, slot, material] {
        slot->setBtnNormal();
        if (!qd::getTemplate<qd::ItemTemplate>(material.itemId)) return;
        trail.push_back(shown);
        refreashData(material.itemId, material.amount);
    };
}

// An item that is only looked at counts as needed once more.
void GetItemUI::setBtnCompose(const qd::RecipeTemplate& recipe) {
    const auto isShort = [](const auto& material) { return account().getItemStack(material.first) < material.second; };
    const int owned = account().getItemStack(shown.itemId);
    const int needed = shown.amount ? shown.amount : owned + 1;
    const bool isQuick = owned < needed && account().getItemStackWithCompound(shown.itemId, needed) &&
                         std::ranges::any_of(recipe.recipeItemList, isShort);
    quickButton->setVisible(isQuick);
    composeButton->setVisible(!isQuick);
}

// --- Where it leads ---

void GetItemUI::goBackTo(size_t trailIndex) {
    if (trailIndex >= trail.size()) return;
    shown = trail[trailIndex];
    trail.resize(trailIndex);
    refreashData(0, 0);
}

void GetItemUI::goToStage(uint32_t stageId) {
    if (!isStageOpen(int(stageId))) return SystemMessageUI::showText(getUIString("STR_STAGE_LOCK"));
    account().wish = {stageId, shown.itemId};
    raise(MsgName::enterChooseLevelPage, {.stageId = int(stageId)});
}

// --- Composing ---

void GetItemUI::composeItem(uint32_t itemId, bool withMaterials) {
    if (busy) return;
    composeBelow(itemId, withMaterials, {});
    chainGoal = busy && withMaterials ? itemId : 0;
}

void GetItemUI::composeBelow(uint32_t itemId, bool withMaterials, std::vector<uint32_t> above) {
    const qd::RecipeTemplate* recipe = recipeFor(itemId);
    if (busy || !recipe || std::ranges::find(above, itemId) != above.end()) return;
    above.push_back(itemId);
    for (const auto& [material, count] : recipe->recipeItemList) {
        if (withMaterials && account().getItemStack(material) < count) composeBelow(material, true, above);
    }
    if (busy) return;
    switch (account().isCanCompose(recipe->tmplId)) {
        case qd::UPGRADE_POSSIBLE:
            busy = true;
            return net().itemCompose(recipe->tmplId);
        case qd::UPGRADE_GOLD_SHORT:
            return PromptUI::showWithEventNameAndTitle(getUIString("INFO_TIP_NOT_ENOUGH_GOLD"), getUIString("OK"),
                                                       getUIString("CANCEL"), ev::enterBuyGoldPage.name, "");
        case qd::UPGRADE_ITEMS_SHORT:
            return showHint("STR_NO_ENOUGH_PROP");
        case qd::UPGRADE_NO_RECORD:
            return showHint("STR_CONFIRM_ERROR");
    }
}

// Only this panel's own chain goes on: a reply to somebody else must spend nothing.
void GetItemUI::onComposed(const qd::MessageItemCompose& reply) {
    const bool goesOn = std::exchange(busy, false) && chainGoal != 0 && uint32_t(reply.item.itemId) != chainGoal;
    refreashData(0, 0);
    goesOn ? composeItem(chainGoal, true) : stopComposing();
}

void GetItemUI::stopComposing() {
    busy = false;
    chainGoal = 0;
}
