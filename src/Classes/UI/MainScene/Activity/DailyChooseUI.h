#pragma once

#include <vector>

#include "Classes/UI/Screen.h"
#include "account/names.h"

struct GuideEvent;

// Today's two dailies: the cash office for gold, the training yard for experience. A poster is lit while its daily is
// on; one whose feature is still closed says when it opens.
class DailyChooseUI : public Screen<DailyChooseUI> {
 public:
    void setData(const std::vector<uint32_t>& activityIds);

    Node* getExpNode() const { return exp.panel; }
    Node* getGoldNode() const { return gold.panel; }
    void guideExpInstanceClick(GuideEvent*);
    void guideGoldInstanceClick(GuideEvent*);

    void initFields() override;
    void refresh() override;

 private:
    struct Poster {
        Child<ImageView> panel;
        Child<ImageView> picture;
        Child<Node> light;
        const char* feature;
        uint32_t activityId = 0;  // 0: none is on
    };
    void hang(Poster&, int subType);
    static void choose(const Poster&);

    Poster exp{{this, "panel-exp"},
               {this, "panel-exp/img-exp"},
               {this, "panel-exp/lightSpineNode"},
               qd::FunctionName::expInstance};
    Poster gold{{this, "panel-gold"},
                {this, "panel-gold/img-gold"},
                {this, "panel-gold/lightSpineNode"},
                qd::FunctionName::goldInstance};
    std::vector<uint32_t> ids;
};
