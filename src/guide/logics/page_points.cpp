// Hands that point at the pages behind the town's doors.
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/MainScene/Account/SettingInfoUI.h"
#include "Classes/UI/MainScene/Bonus/SignInUI.h"
#include "Classes/UI/MainScene/Draw/VendorMainUI.h"
#include "Classes/UI/MainScene/Errand/PartnerTaskInfoUI.h"
#include "Classes/UI/MainScene/Errand/PartnerTaskMainUI.h"
#include "Classes/UI/MainScene/Formation/StageAvatarChooseUI.h"
#include "Classes/UI/MainScene/Stage/StageChooseUI.h"
#include "Classes/UI/MainScene/Stage/StageMessageUI.h"
#include "Classes/UI/MainScene/Tower/ClimbMainUI.h"
#include "Classes/UI/MainScene/Trial/TrialMainUI.h"
#include "Classes/UI/MsgName.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/errands/AccountErrands.h"
#include "guide/logics/town.h"
#include "guide/pieces/pieces.h"
#include "world/partner/GamePartner.h"

namespace guide {

Node* seekShown(Node* root, const std::string& name) {
    if (!root->isVisible() || root->getName() == name) return root->isVisible() ? root : nullptr;
    for (const auto& child : root->getChildren())
        if (Node* found = seekShown(child.get(), name)) return found;
    return nullptr;
}

namespace {

// --- The way into a battle ---

Target stageNode(StageChooseUI& map, GuideEvent& step) {
    StageNode* node = map.getStageNodeByTmplId(step.getContentParam("stageId").asInt());
    return {node, [map = Weak<StageChooseUI>(&map), node = Weak<StageNode>(node)](GuideEvent* tapped) {
                if (map) map->guideStageNode(node, tapped);
            }};
}

Target fightButton(StageMessageUI& notice) {
    return {notice.getChildByName("btnBattle"), [notice = Weak<StageMessageUI>(&notice)](GuideEvent* tapped) {
                if (notice) notice->guideNormalButton(tapped);
            }};
}

Target headToChoose(StageAvatarChooseUI& team, GuideEvent& step) {
    HeadButton* head = team.getHeadButtonByTmplId(step.getContentParam("tmplId").asInt());
    if (head && head->isSelected()) {
        step.onComplete();
        return {};
    }
    return {head, [team = Weak<StageAvatarChooseUI>(&team), head = Weak<HeadButton>(head)](GuideEvent* tapped) {
                if (team) team->guideHeadButton(head, tapped);
            }};
}

// --- Errands ---

const qd::GamePartnerTask* errandOf(uint32_t chapterId) {
    return account().errands().getPartnerTaskByTmplId(chapterId);
}

Target errandToBegin(PartnerTaskMainUI& list, GuideEvent& step) {
    PartnerTaskItem* first = list.getPartnerTaskItem(0);
    const qd::GamePartnerTask* errand = first ? errandOf(first->getChapterId()) : nullptr;
    if (errand && errand->getTaskData().status != qd::errandOffered) {
        step.getOwnerBlock()->errorSkip();
        return {};
    }
    return targetOf(first, &PartnerTaskItem::getStartTaskButton, &PartnerTaskItem::guideStartTaskButtonClick);
}

// The first of those who are asked for, else the strongest.
uint32_t partnerToSend(const qd::GamePartnerTask* errand) {
    if (errand)
        for (const uint32_t tmplId : errand->getTaskData().recommendPartnerList)
            if (account().findGamePartner(tmplId)) return tmplId;
    const qd::GamePartner* strongest = nullptr;
    for (const auto& partner : account().getGamePartnerList())
        if (!strongest || partner->getPower() > strongest->getPower()) strongest = partner;
    return strongest ? strongest->getTmplId() : 0;
}

Target partnerForErrand(PartnerTaskInfoUI& offer, GuideEvent& step) {
    const uint32_t partner = partnerToSend(errandOf(offer.getChapterId()));
    PartnerTaskPartnerItem* row = offer.getPartnerItem(static_cast<int>(partner));
    if (row && account().errands().getPartnerTaskId(partner) != 0) {
        step.getOwnerBlock()->autoSkip();
        return {};
    }
    return {row,
            [offer = Weak<PartnerTaskInfoUI>(&offer), row = Weak<PartnerTaskPartnerItem>(row)](GuideEvent* tapped) {
                if (offer) offer->guidePartnerItemClick(row, tapped);
            }};
}

Node* explainRecommendation(GuideEvent& step) {
    auto* offer = dynamic_cast<PartnerTaskInfoUI*>(MainSceneUIManager::getInstance()->findNode("PartnerTaskInfoUI"));
    if (!offer || !offer->getRecommondText()) {
        logError("PartnerTaskRecommandDescContentLogic recommondText not find");
        return nothingToShow(step);
    }
    auto* piece = CommonDescriptionForceGuide::create(&step);
    piece->bindToNode(offer->getRecommondText());
    return piece;
}

// --- Anywhere ---

// The frame of the page holds it; a part of the page may have a button of the same name.
Node* returnButtonOf(KLWidget& screen) {
    for (const auto& part : screen.getChildren())
        if (Node* button = part->getChildByName("btnReturn")) return button;
    return KLUIHelper::seekNodeByName(&screen, "btnReturn");
}

Target returnButton(GuideEvent& step) {
    KLWidget* screen = MainSceneUIManager::getInstance()->findNode(step.getContentParam("widgetName").asText());
    return {screen ? returnButtonOf(*screen) : nullptr, [](GuideEvent* tapped) {
                raise(MsgName::clickReturnButton);
                tapped->onComplete();
            }};
}

Target drawMachine(VendorMainUI& hall, Button* (VendorItemUI::*button)() const,
                   void (VendorItemUI::*hook)(GuideEvent*)) {
    constexpr int forGems = 2;
    return targetOf(hall.getVendorItemUI(forGems), button, hook);
}

KLWidget* screenOf(const GuideEvent& step) {
    return MainSceneUIManager::getInstance()->findNode(step.getContentParam("widgetName").asText());
}

// A widget of an open screen by its names; the tap goes through to it.
Node* findByName(const GuideEvent& step, bool complains) {
    Node* widget = screenOf(step);
    if (!widget && complains) logError("%s can't not be found", step.getContentParam("widgetName").asText().c_str());
    for (const auto& [key, what] : {std::pair("childName", "child"), std::pair("childName1", "child1")}) {
        if (!widget || step.getContentParam(key).isNull()) continue;
        const std::string child = step.getContentParam(key).asText();
        Node* shown = seekShown(widget, child);
        widget = shown ? shown : KLUIHelper::seekNodeByName(widget, child);
        if (!widget && complains) logError("%s %s can't not be found", what, child.c_str());
    }
    return widget;
}

// A step that lasts until its screen closes waits for what the server has yet to tell there. Only when that has been
// there and none is left does the hand show the way out.
Node* pointByName(GuideEvent& step) {
    const bool endsWithScreen =
        screenOf(step) && step.getCompleteParam("widgetName").asText() == step.getContentParam("widgetName").asText();
    Node* widget = findByName(step, !endsWithScreen);
    if (!widget && !endsWithScreen) return nothingToShow(step);
    auto* piece = UIFunctionWidgetGuide::create(&step);
    piece->seekAlways([lesson = Weak<GuideEvent>(&step), endsWithScreen, wasThere = false]() mutable -> Node* {
        KLWidget* screen = lesson ? screenOf(*lesson) : nullptr;
        Node* found = screen ? findByName(*lesson, false) : nullptr;
        const bool isThere = found && found->isShown();
        wasThere |= isThere;
        return screen && endsWithScreen && wasThere && !isThere ? seekShown(screen, "btnClose") : found;
    });
    piece->bindToNode(widget);
    return piece;
}

}  // namespace

std::vector<ContentRow> pagePoints() {
    using Team = StageAvatarChooseUI;
    return {
        {8, "FunctionUIForceContentLogic", pointByName},
        {95, "PromptOKContentLogic", pointAt(&PromptUI::getOkButton, &PromptUI::guideOkButtonClick)},
        {96, "ReturnButtonContentLogic", Pointer(returnButton).orNothing()},  // who has left already needs no hand

        // The way into a battle.
        {45, "EliteButtonContentLogic", pointAt(&StageChooseUI::getEliteButton, &StageChooseUI::guideEliteButton)},
        {46, "ChooseStageNodeContentLogic", onScreen<StageChooseUI>(stageNode)},
        {47, "StageMsgBattleContentLogic", onScreen<StageMessageUI>(fightButton)},
        {42, "StagePartnerTabContentLogic", pointAt(&Team::getPartnerTab, &Team::guidePartnerTabClick)},
        {43, "GameObjectHeadButtonContentLogic", onScreen<Team>(headToChoose).orSay("can't find headButton")},
        {44, "ChooseAvatarContentLogic", pointAt(&Team::getConfirmButton, &Team::guideConfirmClick)},

        // The lamp of luck.
        {31, "DiamondLotteryViewContentLogic", onScreen<VendorMainUI>([](VendorMainUI& hall) {
             return drawMachine(hall, &VendorItemUI::getViewButton, &VendorItemUI::guideViewButton);
         })},
        {32, "DiamondFreeBuyOneContentLogic", onScreen<VendorMainUI>([](VendorMainUI& hall) {
             return drawMachine(hall, &VendorItemUI::getBuyOneButton, &VendorItemUI::guideBuyOnceButton);
         })},

        {34, "FirstSignInItemContentLogic",
         pointAt(&SignInUI::getFirstSignInItem, &SignInUI::guideFirstSignInItem).orNothing()},

        // Tower, trials, account.
        {69, "ClimbChallengeClickLogic",
         pointAt(&ClimbMainUI::getChallengeButton, &ClimbMainUI::guideChanlenceClick).orNothing()},
        {72, "ChooseOpenTrialClickLogic",
         pointAt(&TrialMainUI::getTrialPanel, &TrialMainUI::guideTrialClick).orNothing()},
        {81, "ClickChangeNameButtonLogic",
         pointAt(&SettingInfoUI::getChangeAccountNameButton, &SettingInfoUI::guideChangeNameButtonClick).orNothing()},

        // Errands.
        {100, "PartnertaskItemStartContentLogic", onScreen<PartnerTaskMainUI>(errandToBegin).orSay("item is null")},
        {101, "PartnerTaskHeadButtonContentLogic", onScreen<PartnerTaskInfoUI>(partnerForErrand)},
        {102, "PartnerTaskExecuteContentLogic",
         pointAt(&PartnerTaskInfoUI::getStartButton, &PartnerTaskInfoUI::guideStartButtonClick)},
        {103, "PartnerTaskRecommandDescContentLogic", explainRecommendation},
    };
}

}  // namespace guide
