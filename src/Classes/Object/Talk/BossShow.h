#pragma once

#include "Classes/UI/Screen.h"

namespace qd {
struct BossShowTemplate;
}

// The panel with which a cut scene introduces a boss: figure, name and a word about it.
class BossShow : public Screen<BossShow> {
 public:
    void lift() override {}
    void setBossShowData(const qd::BossShowTemplate*);

 private:
    Child<ImageView> background{this, "background"};
    Child<ImageView> bossName{this, "bossName"};
    Child<ImageView> description{this, "description"};
    Child<Node> spineParent{this, "spineParent"};
};
