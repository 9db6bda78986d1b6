#pragma once

#include "Classes/UI/MainScene/Bag/GetItemUI.h"
#include "Classes/UI/MainScene/Item/ItemButtonUI.h"
#include "Classes/UI/Popup.h"

class TipsUI;

namespace qd {
struct AvatarTemplate;
struct PartnerTemplate;
struct WeaponTemplate;
}  // namespace qd

// A hero, partner or weapon that the player hasn't got: what it is like, and where its pieces are found.
class AchievingAndDescUI : public Screen<AchievingAndDescUI> {
 public:
    void setGetItemData(unsigned itemId, uint16_t needed);
    void setDescriptionData(int kind, unsigned tmplId, unsigned itemId);  // an ItemSource::Kind

    void initFields() override;
    void onGainFocus() override;

 private:
    void setData(const qd::PartnerTemplate&);
    void setData(const qd::AvatarTemplate&);
    void setData(const qd::WeaponTemplate&);
    void showFighter(const auto& row, const std::vector<unsigned>& spellIds);
    void showSpellTips(Node* icon, unsigned spellId, bool on);

    Popup body{this, "bg"};
    Child<Widget> backdrop{this, "shade"};
    Child<Widget> sheet{this, "bg"};
    Child<Button> closeButton{sheet, "btnClose"};
    Child<GetItemUI> sources{sheet, "ProjectNode_25"};
    Child<ItemButtonUI> item{sheet, "itemNode"};
    Child<Text> ownedText{sheet, "txtneedcount"};
    Child<Text> neededText{sheet, "txthascount"};
    Child<Text> nameText{sheet, "name"};
    Child<Text> typeText{sheet, "txt_leixing"};
    Child<Node> skills{sheet, "Partner_jineng"};
    Child<ImageView> skillIcons[4]{{skills, "skill1"}, {skills, "skill2"}, {skills, "skill3"}, {skills, "skill4"}};
    Child<Node> aura{sheet, "guanghuan"};
    Child<ImageView> auraIcon{aura, "skill"};
    Child<Text> auraText{aura, "txt_2"};
    Child<Node> effects{sheet, "Weapon"};
    Child<ImageView> weaponPicture{effects, "picture"};
    Child<ImageView> effectIcons[4]{{effects, "skill1"}, {effects, "skill2"}, {effects, "skill3"}, {effects, "skill4"}};
    Child<Text> effectTexts[4]{
        {effects, "txt_skill1"}, {effects, "txt_skill2"}, {effects, "txt_skill3"}, {effects, "txt_skill4"}};
    Child<Node> description{sheet, "shuoming"};
    Child<Text> descriptionText{description, "txt"};
    Child<Button> tryButton{sheet, "btn_shiyong"};

    uint32_t itemId = 0;
    uint16_t needed = 0;
    float descriptionY = 0;
    Ref<TipsUI> tips;
};
