#pragma once

#include "Classes/UI/MainScene/Bag/events.h"
#include "Classes/UI/MainScene/Growth/attribute_rows.h"
#include "Classes/UI/MainScene/Item/ItemButtonUI.h"
#include "core/attribute_map.h"

namespace qd {
class GameGene;
}

// The luggage label that describes a kind of item, and offers what can be done with it. Part of another screen.
class ItemInfoUI : public Screen<ItemInfoUI> {
 public:
    // With a slot it also tells what the item would give there. An unknown item leaves the label as it is.
    void refreashData(uint32_t itemTemplateId, uint16_t needed, bool hideButtons, GeneSlot slot = {});
    void setAmount(uint16_t needed);  // 0: only what is owned
    void setTime(int64_t expiry);     // 0: none

    void setBtnSellCallBack(Fn<> act) { sellCallback = std::move(act); }
    void setBtnUseCallBack(Fn<unsigned> act) { useCallback = std::move(act); }
    void onTouchBtnDetatils();

    void initFields() override;

 private:
    struct Action {
        const char* textKey;
        Fn<> act;
    };
    struct ActionButton {
        Child<Button> button;
        Child<Text> label{button, "txt"};
    };
    void showActions(const qd::ItemTemplate&);
    void offer(ActionButton&, const Action&);
    void showSlotHint(const qd::GameGene&, GeneSlot, uint16_t needed);
    void showAttributes(const qd::AttributeMap&);

    Child<Node> panel{this, "Panel_2"};
    Child<Widget> background{panel, "background"};
    Child<ItemButtonUI> icon{panel, "itemNode"};
    Child<Text> name{panel, "name"};
    Child<Node> stock{panel, "node1"};
    Child<Text> stockParts[3]{{stock, "yongyou"}, {stock, "amount"}, {stock, "jian"}};
    Child<Node> need{panel, "node2"};
    Child<Text> needParts[4]{{need, "curr"}, {need, "txt"}, {need, "amount"}, {need, "kuohaoyou"}};
    Child<Node> descriptionGroup{panel, "descBg"};
    Child<Text> description{descriptionGroup, "useDescription"};
    Child<Node> priceGroup{panel, "priceNode"};
    Child<Text> price{priceGroup, "price"};
    Child<Node> expiryGroup{panel, "time"};
    Child<Text> expiry{expiryGroup, "timeStr"};
    Child<Text> hint{panel, "hint"};
    Child<GeneAttrUI> attrRows[6]{{panel, "attr1"}, {panel, "attr2"}, {panel, "attr3"},
                                  {panel, "attr4"}, {panel, "attr5"}, {panel, "attr6"}};
    ActionButton left{{panel, "btnL"}};
    ActionButton right{{panel, "btnR"}};
    ActionButton wide{{panel, "btnBig"}};

    uint32_t templateId = 0;
    Fn<> sellCallback;
    Fn<unsigned> useCallback;
};
