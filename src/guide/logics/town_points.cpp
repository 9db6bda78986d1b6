// Hands that point at the town itself: its doors, its menu, its portrait.
#include "Classes/Scene/SpineClick.h"
#include "Classes/UI/MainScene/MainScene.h"
#include "Classes/UI/MainScene/Menu/SubFunctionPanel.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/cover.h"
#include "guide/logics/town.h"
#include "guide/pieces/pieces.h"
#include "net/NetHandler.h"

namespace guide {
namespace {

// --- Doors ---

// Each is named after the event that opens what lies behind it.
struct Door {
    const char* event;
    bool scrollsFirst = false;
    bool completes = false;  // else the step waits for what opens
};

// A building takes its taps with a panel of that name.
Node* whereTapped(Node* widget) {
    Node* panel = dynamic_cast<SpineClick*>(widget) ? KLUIHelper::seekNodeByName(widget, "door") : nullptr;
    return panel ? panel : widget;
}

Node* findInTown(const std::string& name) {
    return shownTown() ? whereTapped(KLUIHelper::seekNodeByName(MainScene::getMainScene(), name)) : nullptr;
}

std::string noDoor(Str event) { return "can't find mainScene child Node " + event; }

Pointer at(Door door) {
    return Pointer([door](GuideEvent& step) -> Target {
               MainScene* town = shownTown();
               if (!town) return {};
               if (door.scrollsFirst && !step.getContentParam("percentX").isNull())
                   town->jumpToPercentBothDirection(step.getContentParam("percentX").asFloat(),
                                                    step.getContentParam("percentY").asFloat());
               const auto open = [door](GuideEvent* tapped) {
                   Events::get().dispatch(door.event);
                   if (door.completes) tapped->onComplete();
               };
               return {findInTown(door.event), open};
           })
        .orSay(noDoor(door.event));
}

Target gateToStage(GuideEvent& step) {
    const StageChoice choice{.stageId = step.getContentParam("stageTmplId").asInt()};
    const auto open = [choice](GuideEvent* tapped) {
        raise(MsgName::enterChooseLevelPage, StageChoice{choice});
        tapped->onComplete();
    };
    return {findInTown("EventChooseLevelPage"), open};
}

// --- Buttons ---

Pointer inTown(auto find) {
    return Pointer([find](GuideEvent&) { return shownTown() ? find(*shownTown()) : Target{}; });
}

Target signInButton(MainScene& town) {
    return {town.getSignInButton(), [](GuideEvent* tapped) {
                net().getSignInInfo();
                tapped->onComplete();
            }};
}

Target chipsButton(MainScene& town) {
    SubFunctionPanel* menu = town.getChipSubFunctionPanel();
    return {menu ? menu->getChildByName("btnChip") : nullptr,
            [menu = Weak<SubFunctionPanel>(menu)](GuideEvent* tapped) {
                if (menu) menu->guideChipButtonClick(tapped);
            }};
}

// --- By name ---

template <class Piece>
Node* pointByName(GuideEvent& step) {
    const std::string name = step.getContentParam("widgetName").asText();
    Node* widget = findInTown(name);
    if (!widget) {
        logError("can't find mainScene child Node %s", name.c_str());
        return nothingToShow(step);
    }
    auto* piece = Piece::create(&step);
    piece->setFindAgain([name] { return findInTown(name); });
    piece->bindToNode(widget);
    return piece;
}

}  // namespace

std::vector<ContentRow> townPoints() {
    constexpr bool scrollsFirst = true;
    constexpr bool completes = true;
    return {
        {7, "MainSceneSpineClickGuideContentLogic", pointByName<UISpineClickForceGuide>},
        {10, "MainSceneButtonForceLogic", pointByName<MainSceneButtonForceGuide>},
        {12, "MainSceneChooseStageContentLogic", pointByName<UIChooseStageForceGuide>},

        {30, "VendorSpineContentLogic", at({"EventTimeMachineEntrancePage", false, completes})},
        {52, "ExploreSpineContentLogic", at({"EventExploreModelPage"})},
        {60, "DailyInstanceSpineContentLogic", at({"EventCommonActivityEntrancePage"})},
        {64, "ActivityCompleteSpineContentLogic", at({"EventCompetitionEntrancePage", scrollsFirst, completes})},
        {68, "ClimbSpineClickLogic", at({"EventTimeClimbEntrancePage", scrollsFirst})},
        {70, "GuildSpineClickLogic", at({"EventAllianceEntrancePage"})},
        {71, "TrialSpineClickLogic", at({"EventHomeBaseEntrancePage", scrollsFirst, completes})},
        {73, "EmigratedSpineClickContentLogic", Pointer(gateToStage).orSay(noDoor("EventChooseLevelPage"))},
        {99, "PartnerTaskSpineContentLogic", at({"EnterPartnerTaskMainUI"})},

        {33, "SignInBtnContentLogic", inTown(signInButton).orSay("mainScene is null")},
        {80, "OpenSettingInfoUILogic", inTown([](MainScene& town) {
                                           return targetOf(&town, &MainScene::getAccountIcon,
                                                           &MainScene::guideOpenSettingInfoUI);
                                       }).orNothing()},
        {86, "MainSceneChipButtonContentLogic", inTown([](MainScene& town) {
             return targetOf(&town, &MainScene::getChipButton, &MainScene::guideChipButtonClick);
         })},
        {97, "ChipFunctionUIChipContentLogic", inTown(chipsButton)},
    };
}

}  // namespace guide
