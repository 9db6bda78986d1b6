#pragma once

#include "Classes/UI/Screen.h"
#include "Classes/UI/Widget/TipsUI.h"

struct GuideEvent;
namespace qd {
class GameItem;
}

enum class ItemButtonHiglightType { choose1, choose2, chooseFragment };

// The slot that shows an item or a currency with its amount, everywhere in the game: 72 × 72, anchored at its lower
// left corner. It lets touches through to a list around it. Layouts place it with
// "nodeItem layout 0,0 file=csd/item/ItemButton.csb".
class ItemButtonUI : public Screen<ItemButtonUI> {
 public:
    // --- What it shows; an id that the tables don't know leaves an empty frame ---
    void setItem(uint32_t itemTemplateId, int amount);
    void setMoney(uint32_t moneyTemplateId, int amount);
    void refreshData(uint64_t itemId);  // one that the player owns; stays as it is when that is gone
    qd::GameItem* getGameItem() const;

    // --- Its parts, one by one ---
    void setItemAmount(int amount);  // none below 0, red at 0, "999+" at most; a chip is never counted
    void setIsShowAmount(bool);
    void setIcon(Str picture);
    void setIconClipping(bool);  // to the shape of a fragment
    void setFrameIcon(Str picture);
    void setFramentMark(uint32_t itemTemplateId);
    void isExpired(bool hasTimeLimit) { timeLimit->setVisible(hasTimeLimit); }
    void showSpineEffect(uint32_t skeletonId);
    void hideSpineEffect();
    void updateContentSize() { setContentSize(button->getContentSize()); }

    // --- Chosen ---
    void setBtnHiglightType(ItemButtonHiglightType);
    void setBtnHiglight() { currentHighlight->setVisible(true); }
    void setBtnNormal() { currentHighlight->setVisible(false); }

    // --- Under a finger ---
    // Without an end to call back, a press tells what it is.
    void showTips(bool on);
    Fn<> touchBeganCallback;
    Fn<> touchCanceledCallback;
    Fn<> touchEndedCallback;
    void setClickListener(Widget::ClickHandler clicked) { button->setClickListener(std::move(clicked)); }
    Button* getButton() const { return button; }
    void guideButtonClick(GuideEvent*);

    void initFields() override;

    // --- Kept for other callers ---
    void setIsShowIcon(bool show) { icon->setVisible(show); }

 private:
    void showItem(uint32_t itemTemplateId, int amount);
    void showNothing();
    void onTouch(TouchType);

    Child<Button> button{this, "btnItem"};
    Child<ImageView> icon{this, "itemIcon"};
    Child<ImageView> highlights[3]{{this, "choose1"}, {this, "choose2"}, {this, "chooseFragment"}};
    Child<ImageView> fragmentMark{this, "fragmentMark"};
    Child<Sprite> amountPlate{this, "zidi"};
    Child<Text> amountText{amountPlate, "amount"};
    Child<ImageView> timeLimit{button, "isExpired"};
    ImageView* currentHighlight = nullptr;
    Ref<TipsUI> tipsUI;

    uint64_t gameItemId = 0;
    uint32_t templateId = 0;
    bool isMoney = false;
};
