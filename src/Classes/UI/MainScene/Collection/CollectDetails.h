#pragma once

#include "Classes/UI/Popup.h"
#include "Classes/UI/Screen.h"

class Column;

enum class CollectMode { info = 1, avatar, partner, weapon };

// Why a hero, partner or weapon gives the bonus that it does: a section for its stars, its rank and so on, each with
// what the next step would give.
class CollectDetails : public Screen<CollectDetails> {
 public:
    void setGidAndType(uint64_t id, CollectMode kind);
    void refreshView();

    void initFields() override;

 private:
    void refreshAvatarView(Column&) const;
    void refreshPartnerView(Column&) const;
    void refreshWeaponView(Column&) const;
    // The texts are STR_COLLECT_<topic> and STR_COLLECT_TITLE_<topic>. Nothing when it gives nothing.
    void addInfoForScrollView(Column&, Str topic, int dictId, int level) const;

    Popup body{this, "bg"};
    Child<Widget> backdrop{this, "backdrop"};
    Child<Button> closeButton{this, "bg/btn_close"};
    Child<ScrollView> view{this, "bg/ScrollView_1"};
    Child<Node> emptyNote{this, "bg/empty"};

    uint64_t gid = 0;
    CollectMode type = CollectMode::info;
};
