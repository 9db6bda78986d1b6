#include "Classes/UI/MainScene/Item/ItemButtonUI.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/count_tag.h"
#include "Classes/UI/hands_at_rest.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "account/GameItem.h"
#include "core/GameObjectManager.h"

namespace {

constexpr int mostShown = 999;
constexpr const char* effectName = "skeletonAnimation";

std::string plainFrame() {
    const auto* quality = qd::getTemplate<qd::QualityTemplate>(1);
    return quality ? quality->itemFrame : "";
}

// Out of its clip, if it is in one, and on top of the new parent's children.
void reparent(Node* parent, Node* part) {
    const Ref<Node> kept = part;
    const Ref<ClipNode> clip = dynamic_cast<ClipNode*>(part->getParent());
    part->removeFromParent();
    if (clip) {
        part->setAnchorPoint(clip->getAnchorPoint());
        part->setPosition(clip->getPosition());
        part->setScale(clip->getScaleX(), clip->getScaleY());
        clip->removeFromParent();
    }
    parent->addChild(part);
}

// A copy: the callback may replace itself.
void run(Fn<> callback) {
    if (callback) callback();
}

}  // namespace

void ItemButtonUI::initFields() {
    button->setSwallowTouches(false);
    button->setTouchListener([this](Widget*, TouchType type) { onTouch(type); });
    for (ImageView* highlight : highlights) highlight->setVisible(false);
    fragmentMark->setLocalZOrder(1000);
    timeLimit->setLocalZOrder(1001);
    timeLimit->setVisible(false);
    setBtnHiglightType(ItemButtonHiglightType::choose1);
}

// --- What it shows ---

void ItemButtonUI::setItem(uint32_t itemTemplateId, int amount) {
    showItem(itemTemplateId, amount);
    updateContentSize();
}

void ItemButtonUI::refreshData(uint64_t itemId) {
    gameItemId = itemId;
    const qd::GameItem* item = getGameItem();
    if (!item) return;
    showItem(item->getItemTemplateId(), item->getStack());
    isExpired(item->expiredTime > 0);
}

qd::GameItem* ItemButtonUI::getGameItem() const { return qd::findObject<qd::GameItem>(gameItemId).get(); }

void ItemButtonUI::showItem(uint32_t itemTemplateId, int amount) {
    isMoney = false;
    templateId = itemTemplateId;
    const auto* item = qd::getTemplate<qd::ItemTemplate>(itemTemplateId);
    if (!item) return showNothing();
    if (isFragment(*item)) {  // the clip needs their sizes now
        SpriteFactory::getInstance()->addSpriteFrames(item->getFrame());
        SpriteFactory::getInstance()->addSpriteFrames(item->icon);
    }
    setIcon(item->icon);
    setFrameIcon(item->getFrame());
    setIconClipping(isFragment(*item));
    setFramentMark(itemTemplateId);
    setItemAmount(amount);
}

void ItemButtonUI::setMoney(uint32_t moneyTemplateId, int amount) {
    isMoney = true;
    templateId = moneyTemplateId;
    updateContentSize();
    const auto* money = qd::getTemplate<qd::MoneyTemplate>(moneyTemplateId);
    if (!money) return showNothing();
    setIcon(money->bigIcon);
    setFrameIcon(plainFrame());
    showCountTag(amountText, std::to_string(amount), CountTone::money);
    fragmentMark->setVisible(false);
}

void ItemButtonUI::showNothing() {
    logError("no %s %u to show in a slot", isMoney ? "currency" : "item", templateId);
    setIcon("");
    setFrameIcon(plainFrame());
    setIsShowAmount(false);
    fragmentMark->setVisible(false);
}

// --- Its parts ---

void ItemButtonUI::setItemAmount(int amount) {
    if (amount < 0) return setIsShowAmount(false);
    const auto* item = isMoney ? nullptr : qd::getTemplate<qd::ItemTemplate>(templateId);
    setIsShowAmount(amount == 0 || !item || item->showType != qd::ITEM_SHOW_CHIPS);
    showCountTag(amountText, amount > mostShown ? "999+" : std::to_string(amount),
                 amount == 0 ? CountTone::none : CountTone::plain);
}

void ItemButtonUI::setIsShowAmount(bool show) {
    amountPlate->setVisible(show);
    amountText->setVisible(show);
}

void ItemButtonUI::setIcon(Str picture) {
    setIconClipping(false);
    icon->setPicture("");  // a slot that is used again must not show its last item while the new one loads
    SpriteFactory::getInstance()->loadTexture(icon, picture);
}

void ItemButtonUI::setFrameIcon(Str picture) { SpriteFactory::getInstance()->loadTexture(button, picture); }

void ItemButtonUI::setIconClipping(bool clip) {
    for (Node* part : std::initializer_list<Node*>{icon, amountPlate}) {
        reparent(button, part);
        if (clip) createHexagonIcon(part);
    }
}

void ItemButtonUI::setFramentMark(uint32_t itemTemplateId) {
    using namespace ResourceName;
    const auto* item = qd::getTemplate<qd::ItemTemplate>(itemTemplateId);
    fragmentMark->setVisible(item && isFragment(*item));
    if (!fragmentMark->isVisible()) return;
    SpriteFactory::getInstance()->loadTexture(fragmentMark,
                                              isSoulStone(*item) ? pictureSoulStoneMark : pictureFragmentMark);
}

void ItemButtonUI::showSpineEffect(uint32_t skeletonId) {
    hideSpineEffect();
    SkeletonNode* effect = createSkeleton(static_cast<int>(skeletonId));
    if (!effect) return;
    effect->setAnimation(0, "stand", true);
    effect->setName(effectName);
    updateContentSize();
    effect->setPosition(getContentSize().width / 2, getContentSize().height / 2);
    addChild(effect);
}

void ItemButtonUI::hideSpineEffect() {
    if (Node* effect = getChildByName(effectName)) removeChild(effect);
}

void ItemButtonUI::setBtnHiglightType(ItemButtonHiglightType type) {
    const auto chosen = static_cast<size_t>(type);
    if (chosen >= std::size(highlights)) return;
    currentHighlight = highlights[chosen];
    for (ImageView* highlight : highlights) {
        if (highlight != currentHighlight) highlight->setVisible(false);
    }
}

// --- Under a finger ---

void ItemButtonUI::onTouch(TouchType type) {
    if (type == TouchType::moved) return;
    const Ref<ItemButtonUI> kept = this;
    if (!touchEndedCallback) tellUntilNextPress(*button, type, [this](bool on) { showTips(on); });
    run(type == TouchType::began   ? touchBeganCallback
        : type == TouchType::ended ? touchEndedCallback
                                   : touchCanceledCallback);
}

void ItemButtonUI::showTips(bool on) {
    if (tipsUI) tipsUI->hide();
    tipsUI = nullptr;
    const auto* item = isMoney ? nullptr : qd::getTemplate<qd::ItemTemplate>(templateId);
    const auto* money = isMoney ? qd::getTemplate<qd::MoneyTemplate>(templateId) : nullptr;
    if (!on || (!item && !money)) return;
    tipsUI = item ? TipsUI::create(this, FrameWidget::item, item) : TipsUI::create(this, FrameWidget::money, money);
    tipsUI->show();
}

void ItemButtonUI::guideButtonClick(GuideEvent*) { run(touchEndedCallback); }
