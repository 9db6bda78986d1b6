/*
 * Builds framed pictures from stacked images and lets a press light them up, show tips and report
 * a tap. The factories end in create, and initWithData stores the type before it builds a head or
 * a slot. That step sets the content size, from which the later layers and the notice dot take
 * their places, so it has to come first. Later setters change the layers already there, and the
 * stored type goes on deciding which tables they read. PartnerExpUI joins such a frame with a bar.
 */
#include "Classes/UI/Widget/FrameWidget.h"

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/TipsUI.h"
#include "Classes/UI/Widget/count_tag.h"
#include "Classes/UI/hands_at_rest.h"
#include "Classes/Utils/KLCreateGLProgram.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"

namespace {

constexpr float headScale = 0.8f;

// By frame type.
constexpr const char* highlightPath[] = {"ui/button/huobankuang-xuanzhong.png", "ui/button/item_choose.png",
                                         "ui/button/item_choose.png",           "ui/button/gene_choose.png",
                                         "ui/button/huobankuang-xuanzhong.png", "ui/button/huobanxinxi_choose.png"};
// Six entries for seven types: money has none, so create turns it into item before a table is
// indexed.
constexpr const char* labelFramePath[] = {"ui/frame/zidi.png",        "ui/frame/zidi.png",
                                          "ui/button/itemnumber.png", "ui/button/shuzikuang.png",
                                          "ui/button/itemnumber.png", "ui/button/itemnumber.png"};

constexpr const char* markPath[] = {"ui/stage/limit.png", "ui/stage/jiangli.png"};
constexpr const char* extraInfoPath[] = {ResourceName::pictureFragmentMark, ResourceName::pictureSoulStoneMark};

ImageView* imageOf(Str picture) { return SpriteFactory::getInstance()->createImageView(picture); }

void load(ImageView* view, Str picture) { SpriteFactory::getInstance()->loadTexture(view, picture); }

// "" for a quality that the tables don't know.
std::string framePicture(FrameWidget::FrameWidgetType type, int quality) {
    if (type == FrameWidget::gene) {
        const auto& icons = qd::ServerConfigTemplate::getInstance()->geneRankIconDict;
        const auto found = icons.find(quality);
        return found == icons.end() ? "" : found->second;
    }
    // Items and fragments share one record per quality but take different fields of it.
    if (type == FrameWidget::item || type == FrameWidget::fragment) {
        const auto* record = qd::getTemplate<qd::QualityTemplate>(quality);
        if (!record) return "";
        return type == FrameWidget::item ? record->itemFrame : record->fragmentFrame;
    }
    // Monsters and plain partners end up here too, so a monster's quality is looked up among the
    // partner qualities.
    const auto* record = qd::getTemplate<qd::PartnerQualityTemplate>(quality);
    return record ? record->headFrame : "";
}

}  // namespace

bool isFragment(const qd::ItemTemplate& item) { return item.iconShowType == 2; }

// Each soul stone also counts as a fragment, so isFragment alone can't tell the two apart.
bool isSoulStone(const qd::ItemTemplate& item) { return isFragment(item) && item.showType == 3; }

int frameQualityOf(const qd::MonsterTemplate& monster) {
    // Whatever is neither common nor elite gets 7.
    return monster.type == qd::MONSTER_COMMON ? 2 : monster.type == qd::MONSTER_ELITE ? 4 : 7;
}

// --- Making ---

FrameWidget* FrameWidget::create(FrameWidgetType type, int quality, Str picture) {
    auto* frame = make<FrameWidget>();
    frame->initWithData(type == money ? item : type, quality, picture);
    return frame;
}

FrameWidget* FrameWidget::createFragmentFrame(int quality, Str picture) {
    FrameWidget* frame = create(fragment, quality, picture);
    frame->setExtraInfoType(0);
    return frame;
}

FrameWidget* FrameWidget::createItemFrame(unsigned itemId) {
    const auto* record = qd::getTemplate<qd::ItemTemplate>(itemId);
    if (!record) {
        logError("no item %u to put into a frame", itemId);
        // Two arguments choose the overload with a quality and a picture, so the missing record
        // isn't looked up again.
        return createItemFrame(1, "");
    }
    if (!isFragment(*record)) return createItemFrame(record->quality, record->icon);
    FrameWidget* frame = create(fragment, record->quality, record->icon);
    frame->setExtraInfoType(isSoulStone(*record) ? 1 : 0);
    return frame;
}

FrameWidget::FrameWidget() = default;

FrameWidget::~FrameWidget() {
    // Tips can still be up when their frame goes, and after that no touch on it could hide them.
    if (tips) tips->hide();
}

void FrameWidget::initWithData(FrameWidgetType type, int quality, Str picture) {
    frameType = type;
    icon = imageOf(picture);
    qualityFrame = imageOf(framePicture(type, quality));
    type == partner || type == monster || type == plainPartner ? buildHead() : buildSlot();

    addCentred(extraInfoImage = ImageView::create());
    // buildSlot makes the highlight but leaves adding it to this line, so that it lies over the
    // icon and the extra mark and under the mark image.
    if (highlight) addCentred(highlight);
    addCentred(markImage = ImageView::create());

    noticeIcon = SpriteFactory::getInstance()->createSprite(ResourceName::pictureTiXing);
    const Size dot = noticeIcon->getContentSize();
    // One whole dot in from the upper right corner: a frame of 100 by 100 and a dot of 20 by 20
    // give (80, 80).
    noticeIcon->setPosition(getContentSize().width - dot.width, getContentSize().height - dot.height);
    noticeIcon->setVisible(false);
    addChild(noticeIcon);

    setTouchListener([this](Widget*, TouchType touched) { onTouch(touched); });
}

// The frame lies over a face; a small face is stretched to fill it.
void FrameWidget::buildHead() {
    const Size rim = qualityFrame->getContentSize();
    // Only the width is compared; a face as wide as the rim or wider keeps its own size.
    if (icon->getContentSize().width < rim.width) icon->setContentSize(rim);
    // The layers are scaled one by one and this node isn't, so its size has to be reduced to
    // match: a face 120 wide gives 96.
    setContentSize({icon->getContentSize().width * headScale, icon->getContentSize().height * headScale});
    ImageView* ground = imageOf(ResourceName::pictureHeadGround);
    for (ImageView* layer : {ground, icon, qualityFrame}) {
        layer->setScale(headScale);
        addCentred(layer);
    }
}

// A thing lies on its frame.
void FrameWidget::buildSlot() {
    highlight = imageOf(highlightPath[frameType]);
    highlight->setVisible(false);
    // The highlight decides how large the whole slot is, so it is loaded even though it starts
    // hidden, and before anything is centred.
    setContentSize(highlight->getContentSize());
    addCentred(qualityFrame);
    addCentred(icon);
    if (frameType == fragment) createHexagonIcon(icon);
}

void FrameWidget::addCentred(Node* child) {
    // Reads the size as it is now; a child doesn't move along if the size is changed afterwards.
    child->setPosition(getContentSize().width / 2, getContentSize().height / 2);
    addChild(child);
}

// --- What it shows ---

void FrameWidget::setElement(Str picture) { load(icon, picture); }

void FrameWidget::setQuality(int quality) { load(qualityFrame, framePicture(frameType, quality)); }

void FrameWidget::setLabel(Str text) {
    // An empty text doesn't make a label. Once there is one, it hides the plate, and the label
    // with it as the plate's child.
    if (!label && text.empty()) return;
    if (!label) createLabel();
    frameType == plainPartner ? label->setString(text) : showCountTag(label, text);
    labelPlate->setVisible(!text.empty());
}

// A plate's picture is empty: its size only decides where the text lies.
void FrameWidget::createLabel() {
    const auto place = [this](Vec2 anchor, Vec2 onPlate) {
        label->setAnchorPoint(anchor);
        label->setPosition(onPlate);
    };
    label = Text::create("", ResourceName::fontWQYWMH, 20);
    label->setTextColor(Color3{71, 71, 71});
    labelPlate = imageOf(frameType == plainPartner ? "" : labelFramePath[frameType]);
    labelPlate->addChild(label);
    addCentred(labelPlate);

    // The label's places are measured on the plate, not on the frame. The cases that return are
    // finished; default goes on, because a fragment's plate needs one more step.
    switch (frameType) {
        case partner:
            return place({0, 0}, {12, 2});
        case monster:
            labelPlate->setAnchorPoint({0.25f, 0.27f});  // into the corner where a partner's lies
            labelPlate->setPosition(26.82f, 24.07f);
            return place({0, 0}, {0.38f, -2.27f});
        case gene:
            return place({1, 0}, {70, 5});
        case plainPartner:
            labelPlate->setY(0);
            return place({0.5f, 1}, {0, 0});
        default:
            // The right edge stays put and longer numbers grow to the left: in a frame 100 wide
            // the text ends at 80.
            place({1, 0}, {getContentSize().width * 0.8f, 8});
            if (frameType == fragment) createHexagonIcon(labelPlate);
    }
}

void FrameWidget::setMarkType(unsigned type) {
    // A number past the table leaves the mark as it was. A negative one becomes a huge unsigned
    // value and is ignored as well.
    if (type < std::size(markPath)) load(markImage, markPath[type]);
}

void FrameWidget::setExtraInfoType(unsigned type) {
    if (type < std::size(extraInfoPath)) load(extraInfoImage, extraInfoPath[type]);
}

void FrameWidget::setBossLabelVisible(bool visible) {
    if (bossLabel) return bossLabel->setVisible(visible);
    if (!visible) return;
    bossLabel = imageOf("ui/stage/boss.png");
    bossLabel->setAnchorPoint({0.5f, 0});
    bossLabel->setPosition(getContentSize().width / 2, 0);
    addChild(bossLabel);
}

void FrameWidget::setHighlightVisible(bool visible) {
    // onTouch comes here for every type, also for heads, where the pointer is null.
    if (highlight) highlight->setVisible(visible);
}

void FrameWidget::setShaderGray() { setGrey(icon, true); }

void FrameWidget::setShaderNormal() { setGrey(icon, false); }

// --- Under a finger ---

void FrameWidget::setTips(TipsUI* newTips) {
    if (!newTips) checkFailed("Classes/UI/FrameWidget", "setTips", __LINE__, "no tips");
    // Has to happen before the member is overwritten, since the frame then no longer knows the old
    // tips.
    if (tips) tips->hide();
    tips = newTips;
}

void FrameWidget::onTouch(TouchType type) {
    if (type == TouchType::moved) return;
    // Everything but a fresh press turns the highlight off, even one that the owner had switched
    // on.
    setHighlightVisible(type == TouchType::began && showHighlight);
    // The function carries its own copy of the reference, so it hides the tips it has shown even
    // if setTips has put others into the member.
    if (tips) tellUntilNextPress(*this, type, [tips = tips](bool on) { on ? tips->show() : tips->hide(); });
    // Called last and through a copy: the function may set another callback or remove this frame,
    // so nothing here may use the frame after it.
    if (const auto tapped = callback; tapped && type == TouchType::ended) tapped(this);
}

// A frame that leaves under a finger never hears it lift.
void FrameWidget::onExit() {
    // Without a press the highlight is left alone, as the owner may have set it.
    if (isPressed()) setHighlightVisible(false);
    Widget::onExit();
}

// --- With a bar of experience ---

PartnerExpUI* PartnerExpUI::create(Str picture, int quality, Str label) {
    auto* widget = make<PartnerExpUI>();
    widget->initWithData(picture, quality, label);
    return widget;
}

void PartnerExpUI::initWithData(Str picture, int quality, Str label) {
    constexpr float barScale = 0.5f;
    partnerFrame = FrameWidget::createPartnerFrame(quality, picture);
    partnerFrame->setAnchorPoint({0, 0});
    partnerFrame->setLabel(label);
    addChild(partnerFrame);

    expBar = LoadingBar::create("ui/button/jindutiao-2.png");
    // The empty bar is added first so that the filling lies over it. Both hang down from the
    // frame's lower edge by their upper left corner.
    for (Node* part : std::initializer_list<Node*>{imageOf("ui/button/jindutiao-1.png"), expBar}) {
        part->setAnchorPoint({0, 1});
        part->setScale(barScale);
        addChild(part);
    }
    const Size frame = partnerFrame->getContentSize();
    // The bar counts with its scaled height: a frame 80 high and a bar 20 high give 90.
    setContentSize({frame.width, frame.height + expBar->getContentSize().height * barScale});
}
