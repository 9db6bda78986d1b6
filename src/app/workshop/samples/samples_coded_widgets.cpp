// Widgets that have no layout.
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/UI/Dialog/NetWaitingUI.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/UI/Widget/ProcessBar3.h"
#include "Classes/UI/Widget/RichTextUI.h"
#include "Classes/UI/Widget/ScrollBar.h"
#include "Classes/UI/Widget/ScrollTextUI.h"
#include "Classes/UI/Widget/SpriteBlur.h"
#include "Classes/UI/Widget/TipsUI.h"
#include "app/workshop/samples/samples.h"
#include "hud/Controls/BombButtonUI.h"
#include "hud/Status/BoxPickupUI.h"
#include "hud/Status/ComboBarUI.h"

namespace {

// Call it before adding the widgets, so that they come after it in the same root. The size is in
// placeAt's units, which double it: {600, 300} covers 1200 by 600 of the window.
void addPaper(const Size& size) {
    ImageView* paper = ImageView::create("kit/panel.png");
    paper->setInsets({24, 24, 24, 28});
    paper->setContentSize(size);
    placeAt(paper, 0, 0);
}

// Answers the frame so that a caller can go on to set a mark or a highlight in the same statement.
FrameWidget* labelled(FrameWidget* frame, Str label, float x, float y) {
    frame->setLabel(label);
    placeAt(frame, x, y);
    return frame;
}

// Two rows with a frame every 90 units, most with a trait of their own: a notice icon, a
// highlight, a mark, grey, a boss label. Empty labels are among them too, to see a frame without
// text.
void showFrames() {
    addPaper({600, 300});
    labelled(FrameWidget::createItemFrame(2001), "7", -220, 60)->setIsShowNoticeIcon(true);
    labelled(FrameWidget::createItemFrame(2011), "999", -130, 60)->setHighlightVisible(true);
    labelled(FrameWidget::createItemFrame(1001), "30", -40, 60);
    labelled(FrameWidget::createItemFrame(3011), "", 50, 60)->setMarkType(0);
    labelled(FrameWidget::createItemFrame(2010), "", 140, 60)->setMarkType(1);
    labelled(FrameWidget::createGeneFrame(4, "ui/talisman/gunners-talisman.png"), "12", 230, 60);

    labelled(FrameWidget::createPartnerFrame(2, "ui/partner/wick-head.png"), "24", -220, -60);
    labelled(FrameWidget::createPartnerFrame(4, "ui/partner/tansy-head.png"), "", -130, -60)->setShaderGray();
    labelled(FrameWidget::create(FrameWidget::plainPartner, 3, "ui/partner/hobb-head.png"), "Hobb", -40, -60);
    labelled(FrameWidget::createMonsterFrame(2, "ui/monster/nipper.png"), "18", 50, -60);
    labelled(FrameWidget::createMonsterFrame(6, "ui/monster/old-barnacle.png"), "", 140, -60)
        ->setBossLabelVisible(true);
}

void showPartnerExp() {
    PartnerExpUI* widget = PartnerExpUI::create("ui/partner/bolt-head.png", 3, "12");
    // Given as 60, where the bars further down take a fraction such as 0.6.
    widget->setExpPercent(60);
    placeAt(widget, -38, -38);
}

void showTips() {
    const auto holdItem = [](unsigned id, float x, float y) {
        // The frame is in its place before the tips are made for it. The two stand far apart, one
        // at the left and one at the upper right, to show the tips on either side.
        FrameWidget* frame = labelled(FrameWidget::createItemFrame(id), "", x, y);
        TipsUI::create(frame, FrameWidget::item, qd::getTemplate<qd::ItemTemplate>(id))->show();
    };
    holdItem(3021, -400, -10);
    holdItem(1001, 420, 220);
}

// The other kinds of tips, for a monster, money and a spell. The icons are read straight from the
// templates, so ids 2, 2 and 102 must be in the data.
void showOtherTips() {
    const auto* monster = qd::getTemplate<qd::MonsterTemplate>(2);
    FrameWidget* frame = labelled(FrameWidget::createMonsterFrame(4, monster->icon), "", -300, 0);
    TipsUI::create(frame, FrameWidget::monster, monster, 14)->show();

    const auto* money = qd::getTemplate<qd::MoneyTemplate>(2);
    frame = labelled(FrameWidget::createItemFrame(1, money->bigIcon), "", 40, 0);
    TipsUI::create(frame, FrameWidget::money, money)->show();

    const auto* spell = qd::getTemplate<qd::SpellTemplate>(102);
    frame = labelled(FrameWidget::createItemFrame(1, spell->icon), "", 330, -180);
    TipsUI::create(frame, spell)->show();
}

void showSegmentBars() {
    // Makes the three file names from one stem: "loadingBar01/loadingBar01BG" gives
    // "loadingBar01/loadingBar01BGLeft.png" and so on.
    const auto pieces = [](Str stem) {
        return ProcessBar3::Pictures{stem + "Left.png", stem + "Middle.png", stem + "Right.png"};
    };
    addPaper({560, 260});
    // Empty, nearly empty, partly full and full, since the end pieces are the hard part of a short
    // bar.
    for (float y = 70; const float fraction : {0.0f, 0.02f, 0.6f, 1.0f}) {
        auto* bar =
            ProcessBar3::create(pieces("loadingBar01/loadingBar01BG"), pieces("loadingBar01/loadingBar01"), 480);
        bar->setPercentage(fraction);
        // exchange hands over the old y and moves it down for the next bar: 70, 18, -34, -86.
        placeAt(bar, -240, std::exchange(y, y - 52));
    }
}

void showLayeredBars() {
    addPaper({560, 220});
    for (int style = 0; style < 3; ++style) {
        // One bar for each style, at 40, -12 and -64. Style 2 takes 1 as its last argument and the
        // others 4.
        auto* bar = make<ProcessBar3M>(style, 0, 480.0f, style == 2 ? 1 : 4);
        bar->setPercentage(0.6f);
        placeAt(bar, -240, 40.0f - 52 * style);
    }
}

void showStretchedBar() {
    auto* bar = ProcessScale9SpriteBar::create("ui/fight/jindutiao-Boss.png", "kit/row-normal.png", {400, 48});
    bar->setPercentage(0.6f);
    // Half of the bar's 400 by 48, which centres it when its origin is the lower left corner. The
    // 480 wide bars above start at -240 for the same reason.
    placeAt(bar, -200, -24);
}

// One text with each kind of markup: colour, size, face, opacity, a picture, a line break and an
// escaped ampersand. What has no tag of its own takes the colour and the size 22 from the end of
// the call.
void showRichText() {
    addPaper({520, 260});
    RichTextUI* text = RichTextUI::create({440, 0}, false);
    text->setContentData(
        "Bring <font color='#AC3D48' fontSize='30'>three</font> flasks of oil to the workshop before the fog rolls in, "
        "and Wick pays you <image>kit/gold.png</image><font fontName='fonts/bold.ttf'>200</font>.\n"
        "<font opacity='128'>Salt &amp; tide wait for nobody.</font>",
        {71, 71, 71}, 22);
    placeAt(text, 0, 0);
}

void showFloatingTexts() {
    // Needs a running scene, which there is by now, as openOn starts samples from an action of the
    // scene. The node is set before the first text, which names none itself.
    ScrollTextUI::setNode(Director::get().getRunningScene());
    ScrollTextUI::showAddString("A new wick");
    ScrollTextUI::showSubString("The lamp grows dim");
    ScrollTextUI::showText(1, 12);
}

void showScrollBars() {
    using namespace ResourceName;
    addPaper({400, 320});
    auto* view = make<ScrollView>();
    view->setDirection(Way::both);
    view->setContentSize({300, 220});
    // Larger than the view both ways, so that there is something to scroll for each bar.
    view->setInnerContainerSize({900, 500});
    view->setAnchorPoint({0.5f, 0.5f});
    view->setBackground({228, 197, 149}, 255);
    placeAt(view, 0, 0);
    // The view is 300 by 220 around the middle, so its edges are at 150 and -110. Both bars sit 4
    // units outside them.
    placeAt(ScrollBar::create(pictureScrollBarBg2, pictureScrollBar2, view, ScrollBar::vertical), 154, 0);
    placeAt(ScrollBar::create(pictureScrollBarBg, pictureScrollBar, view, ScrollBar::horizontal), 0, -114);

    // This bar belongs to no view, so its button's size and place are set by hand. Being 220 long,
    // it starts at -110 to stand level with the view.
    ScrollBarUI* plain = ScrollBarUI::create(220);
    plain->setButtonSize(0.3f);
    plain->setButtonPos(0.5f);
    placeAt(plain, -172, -110);
}

void showBombButton() {
    placeAt(make<BombButtonUI>([] {}), -80, -80);
    // Raised after the button exists, so that it is there to hear it. The same goes for the combo
    // bar below.
    raise(ev::onUpdateBombCount, 3);
}

void showCombo() {
    placeAt(make<ComboBarUI>(), -200, -40);
    raise(ev::onUpdateCombo, ComboMsg{150, 2, 0.6f, 1});
}

void showBlur() {
    for (const float radius : {0.0f, 3.0f, 8.0f}) {
        SpriteBlur* picture = SpriteBlur::create("ui/hero/mara-card.png");
        // Without the picture there is nothing to compare, so the rest is skipped too.
        if (!picture) return;
        picture->setBlurRadius(radius);
        // The radius also sets the place: 0, 3 and 8 come to -200, -50 and 200, with the sharp one
        // at the left.
        placeAt(picture, radius * 50 - 200, 0);
    }
}

}  // namespace

// The times below the usual 2 seconds are for widgets whose picture is wanted early, such as the
// floating texts at 1.1.
Samples codedWidgetSamples() {
    return {
        {"BombButtonUI", showBombButton},
        {"BoxPickupUI", [] { placeAt(make<BoxPickupUI>(), 0, 0); }},
        {"ComboBarUI", showCombo, 0.6f},
        {"FrameWidget", showFrames},
        {"NetWaitingUI", NetWaitingUI::showUI},
        {"NumericLabel", [] { placeAt(make<NumericLabel>(Align::centre, &digits::commonWhite, "x120/480"), 0, 0); }},
        {"PartnerExpUI", showPartnerExp},
        {"ProcessBar3", showSegmentBars},
        {"ProcessBar3M", showLayeredBars, 0.6f},
        {"ProcessScale9SpriteBar", showStretchedBar},
        {"RichTextUI", showRichText},
        {"ScrollBar", showScrollBars},
        {"ScrollTextUI", showFloatingTexts, 1.1f},
        {"SpriteBlur", showBlur},
        {"TipsUI", showTips},
        {"TipsUI.others", showOtherTips},
    };
}
