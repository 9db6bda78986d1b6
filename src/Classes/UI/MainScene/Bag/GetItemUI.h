#pragma once

#include "Classes/UI/MainScene/Bag/StageInformationUI.h"
#include "Classes/UI/MainScene/Item/ItemButtonUI.h"
#include "Classes/UI/Rows.h"

namespace qd {
struct MessageItemCompose;
struct RecipeTemplate;
}  // namespace qd

// Where to get an item: a hint, the stages that drop it, or its recipe. A tap on a material shows where to get that,
// and a trail leads back. Layouts place it with "getItemNode layout 0,0 file=csd/item/GetItem.csb".
class GetItemUI : public Screen<GetItemUI> {
 public:
    // 0 for either keeps what it has. An unknown item changes nothing.
    int refreashData(uint32_t itemId, uint16_t amount);
    void clear();
    void hideReturnBtn() { backButton->setVisible(false); }  // until it is drawn anew
    Fn<> returnCallback;                                     // the return button, at the trail's start

    // Asks for one piece. With materials, the first missing one that can be made comes first; the tap that began it
    // goes on after each reply.
    void composeItem(uint32_t itemId, bool withMaterials);

    void initFields() override;
    void onGainFocus() override { refreashData(0, 0); }
    void onExit() override;

 private:
    struct Wanted {
        uint32_t itemId = 0;
        uint16_t amount = 0;
    };

    void setTitle2Info(const qd::ItemTemplate&);
    void setDescription(const qd::ItemTemplate&);
    void setStageList(const qd::ItemTemplate&);
    void setAccesstxt(const qd::ItemTemplate&);
    void setCaption(const qd::ItemTemplate&);
    void setComposeTree();
    void showMaterial(Node* layout, int number, Wanted material);
    void setBtnCompose(const qd::RecipeTemplate&);

    void goBackTo(size_t trailIndex);
    void goToStage(uint32_t stageId);
    void composeBelow(uint32_t itemId, bool withMaterials, std::vector<uint32_t> above);
    void onComposed(const qd::MessageItemCompose&);
    void stopComposing();

    Child<Button> backButton{this, "backbtn"};
    Child<Node> header{this, "title2"};
    Child<Text> caption{header, "txt"};
    Child<ItemButtonUI> headerItem{header, "itemNode"};
    Child<Text> headerName{header, "itemname"};
    Child<Node> rule{header, "Image_635"};
    Child<Node> trailBar{this, "title"};
    Child<ItemButtonUI> trailItems[3]{{trailBar, "item0"}, {trailBar, "item1"}, {trailBar, "item2"}};
    Child<Text> trailName{trailBar, "name"};
    Child<Text> trailCaption{trailBar, "txt"};
    Child<Node> stagePanel{this, "stages"};
    Rows<StageInformationUI, unsigned> stages{this, "stages", {385, 66}};
    Child<Text> hint{this, "accesstxt"};
    Child<Node> recipePanel{this, "compose"};
    Child<ItemButtonUI> product{recipePanel, "itemchoose"};
    Child<Text> gold{recipePanel, "goldBg/gold"};
    Child<Button> composeButton{recipePanel, "btnCompose"};
    Child<Button> quickButton{recipePanel, "btnComposeQuick"};
    Child<Node> materialLayouts[4]{
        {recipePanel, "compose1"}, {recipePanel, "compose2"}, {recipePanel, "compose3"}, {recipePanel, "compose4"}};

    Wanted shown;
    std::vector<Wanted> trail;
    bool busy = false;       // a request of this panel is unanswered
    uint32_t chainGoal = 0;  // the item that is being made with its materials
};
