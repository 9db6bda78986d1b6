#pragma once

#include "Classes/UI/Screen.h"

namespace qd {
class GameAvatar;
class GamePartner;
}  // namespace qd

// Celebrates a hero or partner who has just joined. A tap anywhere closes it.
class NewPartnerUI : public Screen<NewPartnerUI> {
 public:
    void setData(uint64_t objectId, int fragments);  // of an avatar or a partner
    void setData(const qd::GamePartner*, int fragments);
    void setData(const qd::GameAvatar*, int fragments);
    void setFragementTips(int fragments);  // 0 hides the line
    std::string closeEvent;                // raised by the tap, unless it is empty

    void initFields() override;
    void onEnter() override;

 private:
    void showQuality(int quality, bool isAvatar);
    void finish();

    Child<ImageView> background{this, "imgBg"};
    Child<Node> light{this, "imgLight"};
    Child<ImageView> title{this, "imgTitle"};
    Child<Node> spineHolder{this, "spinePartner"};
    Child<ImageView> namePlate{this, "imgNameBg"};
    Child<Text> nameText{this, "txtName"};
    Child<Text> tipsText{this, "txtTips"};
    std::string tipsFormat;
};
