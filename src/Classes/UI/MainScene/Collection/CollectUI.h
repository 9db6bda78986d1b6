#pragma once

#include "Classes/UI/MainScene/Collection/CollectDetails.h"
#include "Classes/UI/Tabs.h"
#include "core/attribute_map.h"

class CollectPartner;

// The album: which heroes, partners and weapons the player has and lacks, and the bonus that they give all fighters.
// Its first tab shows the sum. It only reads, and anew at each tap on a tab.
class CollectUI : public Screen<CollectUI> {
 public:
    void showTab(CollectMode);
    void initFields() override;

    struct Entry {
        std::string icon;
        std::string frame;
        uint64_t gid = 0;  // 0: not collected
        int level = 0;
        int star = 0;
        std::string hint;
    };

 private:
    void initForInfo();
    void refreshBaseLeftPanel(Str kind, const std::vector<Entry>&);
    void addCells(Column&, Str titleKey, const std::vector<Entry>&);
    void refreshPanelPropsScroll(const qd::AttributeMap&);

    void showSpineInfo(uint64_t gid, CollectPartner* cell);
    void updateForFighter(const auto& fighter, int skeletonId, Str animation);
    void updateForWeaponPanel(uint64_t gid);
    void setWeaponNode(Str picture);
    void onMoreInfoCallBack();

    Tabs tabs{this, {"noAdjust_Menu/Info", "noAdjust_Menu/Avatar", "noAdjust_Menu/Partner", "noAdjust_Menu/Weapon"}};

    Child<Node> info{this, "Info"};
    Child<Node> infoFigure{info, "avatarSpine"};
    Child<Node> infoStars{info, "stars"};
    Child<Text> infoPower{info, "Text_835"};

    Child<Node> props{this, "PanelProps"};
    Child<Node> bonusCaption{props, "txt"};
    Child<ScrollView> bonusView{props, "ScrollView_1"};
    Child<Node> figure{props, "avatarSpine"};
    Child<Node> weaponHolder{props, "weaponSpine"};
    Child<Node> emptyPedestal{props, "taizihui"};
    Child<Node> pedestal{props, "taizi"};
    Child<Node> glow{props, "guang"};
    Child<Button> moreButton{props, "btn"};

    Child<Node> leftPanel{this, "LeftPanel"};
    Child<ScrollView> grid{leftPanel, "ScrollView_2"};

    Child<Node> fighterPanel{this, "Partner"};
    Child<Text> fighterName{fighterPanel, "txt_name"};
    Child<Text> fighterRank{fighterPanel, "txt_rank"};
    Child<Text> fighterLevel{fighterPanel, "txt_lv"};
    Child<Node> outfitLevel{fighterPanel, "Node_lvl"};
    Child<Node> outfitRank{fighterPanel, "Node_rank"};

    Child<Node> weaponPanel{this, "Weapon"};
    Child<Text> weaponName{weaponPanel, "txt_name"};
    Child<Text> weaponLevel{weaponPanel, "txt_lv"};
    Child<ImageView> weaponRank{weaponPanel, "img_rank"};

    CollectMode mode = CollectMode::info;
    CollectPartner* selected = nullptr;
    uint64_t selectedGid = 0;
};
