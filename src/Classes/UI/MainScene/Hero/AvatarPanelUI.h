#pragma once

#include <vector>

#include "Classes/UI/MainScene/Growth/WeaponPositionUI.h"
#include "Classes/UI/Tabs.h"

class EachFrameAnAction;
class GeneMainUI;
class NumericLabel;
class SpellDesc;
class SpellPanel;
class WeaponItemUI;
struct GuideEvent;
struct TeamMember;

// The guardroom: one hero or partner before the porthole, and a wardrobe with outfit, skills, talisman and weapons.
// The arrows go on to the others of the same kind.
class AvatarPanelUI : public Screen<AvatarPanelUI> {
 public:
    enum Page { infoPage, spellPage, genePage, weaponPage };
    void setGameObject(uint64_t id);  // of a hero or a partner; any other is ignored
    void turnTo(Page);                // it opens on the first
    void refreashData();

    // --- The tutorial ---
    bool isOf(uint64_t id) const { return id == shownId; }
    Widget* getWeaponTab() const { return tabs[weaponPage]; }
    Widget* getGeneTab() const { return tabs[genePage]; }
    Widget* getSkillTab() const { return tabs[spellPage]; }
    WeaponItemUI* getWeaponItem(int kind) const { return kind == 2 ? generalWeaponItem : privateWeaponItem; }
    GeneMainUI* getGeneMainUI() const { return geneMainUI; }  // the pages are null until they are made
    SpellPanel* getSpellPanel() const { return spellPanel; }
    WeaponPositionUI* getWeaponPositionUIByIndex(int index) const;
    Button* getEquipWeaponButton() const;
    Button* getExpButton() const { return expButton; }
    Button* getUpStarButton() const { return starButton; }
    void guideWeaponTabClick(GuideEvent*);
    void guideGeneTabClick(GuideEvent*);
    void guideSkillTabClick(GuideEvent*);
    void guideWeaponPositionUI(WeaponPositionUI*, GuideEvent*);
    void guideEquipWeaponClick(GuideEvent*);
    void guideExpButtonClick(GuideEvent*);
    void guideUpstarButtonClick(GuideEvent*);

    void initFields() override;
    void refresh() override { refreashData(); }
    void onEnter() override;
    void onGainFocus() override;

 private:
    void wireTabs();
    void listen();
    void listCompanions();
    void takeOwnWeapon();
    void showPage(Page);
    void step(int by);

    void showHeader(const TeamMember&);
    void showGrowth(const TeamMember&);
    void showAura(const TeamMember&);
    void refreashAvtarSpine(const TeamMember&);
    void refreashEquip(const TeamMember&);
    void refreashNotice();
    void refreashSpell();
    void refreashGene();
    void refreashWeapon();

    void onTouchBtnExpAdd();
    void onTouchBtnExpAdd2();
    void onTouchBtnUpgradeStar();
    void askAboutStar(uint64_t gold);
    void requestStar();
    void celebrateStar(uint64_t id);
    void openDetails();

    Child<Node> beam{this, "noAdjust_beam"};
    Child<Text> title{beam, "title"};
    Tabs tabs{this, {"noAdjust_menu/Info", "noAdjust_menu/Spell", "noAdjust_menu/Gene", "noAdjust_menu/Weapon"}};
    Child<Node> pages[4]{{this, "realRoot/panelProps"},
                         {this, "realRoot/spellParentNode"},
                         {this, "realRoot/geneParentNode"},
                         {this, "realRoot/weaponNode"}};

    Child<Node> root{this, "realRoot"};
    Child<Text> nameText{root, "txtAvatarName"};
    Child<Text> qualityText{root, "objectQuality"};
    Child<Text> attackTypeText{root, "yuancheng"};
    Child<ImageView> mainAttributeIcon{root, "type"};
    Child<Node> starRing{root, "stars"};
    Child<Node> portrait{root, "avatarSpine"};
    Child<Node> auraBox{root, "ProjectNode_13"};
    Child<ImageView> auraIcon{auraBox, "Image_74"};
    Child<Node> powerNode{root, "txtPower"};
    Child<Node> levelNode{root, "txtLevel"};
    Child<Node> expNode{root, "txtExp"};
    Child<Button> expButton{root, "btnAdd3"};
    Child<Text> fullHint{root, "fullHint"};
    Child<Button> previousButton{root, "leftBtn"};
    Child<Button> nextButton{root, "rightBtn"};

    Child<Node> outfit{root, "panelProps"};
    Child<WeaponPositionUI> equipPositions[6]{{outfit, "headset"}, {outfit, "glasses"}, {outfit, "glove"},
                                              {outfit, "clothes"}, {outfit, "shoe"},    {outfit, "computer"}};
    Child<Text> descriptionText{outfit, "description"};
    Child<Button> detailsButton{outfit, "Button_44"};
    Child<ImageView> pieceIcon{outfit, "piece"};
    Child<Node> piecesCaption{outfit, "pieces"};
    Child<Node> allStarsText{outfit, "allStars"};
    Child<Node> pieceBox{outfit, "barbg"};
    Child<LoadingBar> pieceBar{pieceBox, "LoadingBar_2"};
    Child<Node> pieceCountNode{outfit, "txtStarItemCount"};
    Child<Button> pieceButton{outfit, "btnAdd2"};
    Child<Button> starButton{outfit, "Button_45"};
    Child<Node> starDot{starButton, "noticeIcon"};

    Child<Node> ownWeaponPlace{root, "weaponNode/avatarPrivate"};
    Child<Node> secondWeaponPlace{root, "weaponNode/avatarGeneral"};
    Child<Node> partnerWeaponPlace{root, "weaponNode/partner"};

    NumericLabel* powerLabel = nullptr;
    NumericLabel* levelLabel = nullptr;
    NumericLabel* expLabel = nullptr;
    NumericLabel* pieceLabel = nullptr;
    EachFrameAnAction* deferredActions = nullptr;  // makes the pages, one a frame
    SpellPanel* spellPanel = nullptr;
    GeneMainUI* geneMainUI = nullptr;
    WeaponItemUI* privateWeaponItem = nullptr;
    WeaponItemUI* generalWeaponItem = nullptr;
    SpellDesc* auraTips = nullptr;

    float fullHintY = 0;

    uint64_t shownId = 0;
    std::vector<uint64_t> companions;  // the strongest first, as they were on entering
    int listIndex = 0;
    int lastSkeletonId = 0;
};
