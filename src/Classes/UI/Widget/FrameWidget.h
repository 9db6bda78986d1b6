#pragma once

#include "engine/engine.h"

using namespace engine;

class TipsUI;
namespace qd {
struct ItemTemplate;
struct MonsterTemplate;
}  // namespace qd

// Pieces of a hero, partner or weapon are shown in a frame of their own, with a mark that tells their kind.
bool isFragment(const qd::ItemTemplate&);
bool isSoulStone(const qd::ItemTemplate&);
int frameQualityOf(const qd::MonsterTemplate&);  // tells ordinary ones, elite ones and bosses apart

// The picture of a partner, monster, item or gene in the frame of its quality, with a number and marks on it.
// Pressed it shows its tips.
class FrameWidget : public Widget {
 public:
    enum FrameWidgetType {
        partner,
        monster,
        item,
        gene,
        plainPartner,  // its label has no plate
        fragment,
        money  // only in tips
    };

    static FrameWidget* create(FrameWidgetType, int quality, Str picture);
    static FrameWidget* createPartnerFrame(int quality, Str picture) { return create(partner, quality, picture); }
    static FrameWidget* createMonsterFrame(int quality, Str picture) { return create(monster, quality, picture); }
    static FrameWidget* createItemFrame(int quality, Str picture) { return create(item, quality, picture); }
    static FrameWidget* createGeneFrame(int quality, Str picture) { return create(gene, quality, picture); }
    static FrameWidget* createItemFrame(unsigned itemId);  // an empty frame for an item that nobody knows
    FrameWidget();
    ~FrameWidget() override;

    // --- What it shows ---
    void setElement(Str picture);
    void setQuality(int quality);
    void setLabel(Str text);               // a count or a level; "" hides it
    void setMarkType(unsigned type);       // 0 limited, 1 reward
    void setExtraInfoType(unsigned type);  // 0 fragment, 1 soul stone
    void setBossLabelVisible(bool);
    void setIsShowNoticeIcon(bool show) { noticeIcon->setVisible(show); }
    void setHighlightVisible(bool);
    void setShaderGray();

    // --- Under a finger ---
    void setTips(TipsUI*);
    void setShowHighlight(bool show) { showHighlight = show; }
    void setCallBack(Fn<FrameWidget*> tapped) { callback = std::move(tapped); }

    // Kept for the owner.
    void setId(int value) { id = value; }
    int getId() const { return id; }

    void onExit() override;

    // --- Kept for other callers ---
    static FrameWidget* createFragmentFrame(int quality, Str picture);
    void setShaderNormal();

 private:
    void initWithData(FrameWidgetType, int quality, Str picture);
    void buildHead();
    void buildSlot();
    void addCentred(Node*);
    void createLabel();
    void onTouch(TouchType);

    FrameWidgetType frameType = partner;
    ImageView* icon = nullptr;
    ImageView* qualityFrame = nullptr;
    ImageView* highlight = nullptr;  // heads have none
    ImageView* markImage = nullptr;
    ImageView* extraInfoImage = nullptr;
    Sprite* noticeIcon = nullptr;
    ImageView* bossLabel = nullptr;  // these three are made when they are first needed
    ImageView* labelPlate = nullptr;
    Text* label = nullptr;

    base::Ref<TipsUI> tips;
    Fn<FrameWidget*> callback;
    bool showHighlight = true;
    int id = -1;
};

// A partner's frame over a bar of experience.
class PartnerExpUI : public Node {
 public:
    static PartnerExpUI* create(Str picture, int quality, Str label);

    void setExpPercent(int percent) { expBar->setPercent(static_cast<float>(percent)); }
    void setLabel(Str text) { partnerFrame->setLabel(text); }
    void setCallBack(Fn<FrameWidget*> tapped) { partnerFrame->setCallBack(std::move(tapped)); }

 private:
    void initWithData(Str picture, int quality, Str label);

    LoadingBar* expBar = nullptr;
    FrameWidget* partnerFrame = nullptr;
};
