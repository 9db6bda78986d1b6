#include "Classes/UI/MainScene/Activity/ActivityCompetitionChooseUI.h"

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Activity/difficulty.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/UI/MainScene/panel_events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/KLCreateGLProgram.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "account/names.h"
#include "guide/GuideEvent.h"
#include "world/instance/BattleEntranceData.h"

namespace {

constexpr int competition = 1;

int bonusOf(const qd::ActivityTemplate& activity, uint32_t partnerId) {
    int bonus = 0;
    for (const qd::HuntingPartner& partner : activity.huntingPartnerList)
        if (std::cmp_equal(partner.partnertmplId, partnerId)) bonus = partner.scoreAddPercent;
    return bonus;
}

}  // namespace

// --- A difficulty ---

void DifficultyPanelUI::initFields() {
    for (Node* picture : pictures) picture->setVisible(false);
    recommended->setVisible(false);
    recommendedFight->setVisible(false);
}

void DifficultyPanelUI::setData(const qd::ActivityStageTemplate* shown, int index) {
    stage = shown;
    for (int i = 0; i < std::ssize(pictures); ++i) pictures[i]->setVisible(i == index);
    chosenBackground->setVisible(false);
    name->setString(stage->difficulty);
    points->setString(std::to_string(stage->score));
    const auto* battle = qd::getTemplate<qd::StageTemplate>(stage->stageId);
    cost->setString(std::to_string(battle ? battle->consumeResourceAmount : 0));
    chosenCost->setString(cost->getString());
    chosenPoints->setString(points->getString());
    recommendedFight->setString(std::to_string(stage->recommendFight));
    setGrey(panel, account().getLevel() < stage->level);
    panel->setTouchEnabled(true);
}

void DifficultyPanelUI::setBtnSelect(bool selected) {
    const bool countsPower = stage && stage->recommendFight > 0;  // a race doesn't
    for (Node* part : std::initializer_list<Node*>{recommended, recommendedFight})
        part->setVisible(selected && countsPower);
    for (Node* part : std::initializer_list<Node*>{chosenBackground, chosenPrice}) part->setVisible(selected);
    for (Node* part : std::initializer_list<Node*>{background, costIcon, cost, pointsIcon, points})
        part->setVisible(!selected);
}

// --- The page ---

void ActivityCompetitionChooseUI::initFields() {
    for (int i = 0; i < std::ssize(difficulties); ++i) {
        difficulties[i]->setBtnTag(i);
        difficulties[i]->setCallback([this, i] { freshData(i); });
    }
}

Widget::TouchHandler ActivityCompetitionChooseUI::onLocateTouchCallback(Str callback) {
    return callback == "onTouchBtn" ? tapHandler([this] { start(); }) : TouchHandler{};
}

void ActivityCompetitionChooseUI::setData(const qd::ActivityTemplate* shown, uint32_t partner, bool refreshLater) {
    activity = shown;
    partnerId = partner;
    reenterRefresh = refreshLater;
    selectedIndex = -1;
    for (const qd::ExtraRewardTemplate& quick : activity->bonusList)
        question->setString(format(getUIString("UI_QUICK_BONUS"), {quick.param1, quick.rewardScore}));
    for (int i = 0; i < std::ssize(difficulties); ++i) {
        const bool used = i < std::ssize(activity->stageList);
        difficulties[i]->setVisible(used);
        if (!used) continue;
        difficulties[i]->setData(&activity->stageList[i], i);
        difficulties[i]->setBtnSelect(false);
    }
    if (!activity->stageList.empty()) freshData(difficultyOf(*activity));
}

void ActivityCompetitionChooseUI::freshData(int index) {
    if (selectedIndex >= 0) difficulties[selectedIndex]->setBtnSelect(false);
    selectedIndex = index;
    rememberDifficulty(*activity, index);
    difficulties[index]->setBtnSelect(true);
    FunctionOpenPanelUI::coverBelow(difficulties[index]->getStage()->level, account().getLevel(), startButton);
    const auto* stage = qd::getTemplate<qd::StageTemplate>(difficulties[index]->getStage()->stageId);
    name->setString(stage ? stage->name : "");
    nameShadow->setString(stage ? stage->name : "");
    showPartner();
}

void ActivityCompetitionChooseUI::showPartner() {
    partnerText->setString("");
    partnerPlace->removeAllChildren();
    const auto* partner = qd::getTemplate<qd::PartnerTemplate>(partnerId);
    if (!partner) return;
    if (Node* figure = showSkeleton(partnerPlace, partner->animationResourceId, "stand")) {
        figure->setPosition(0, 10);
        figure->setScale(0.7f);
    }
    partnerText->setString(format(getUIString("COMPETITIONPARNERTIP"), {partner->name, bonusOf(*activity, partnerId)}));
}

void ActivityCompetitionChooseUI::start() {
    if (!activity || selectedIndex < 0) return;
    const qd::ActivityStageTemplate& stage = *difficulties[selectedIndex]->getStage();
    if (account().getLevel() < stage.level)
        return SystemMessageUI::showText(format(getUIString("STAGE_TIP_MIN_LEVEL"), {stage.level}));
    const auto* battle = qd::getTemplate<qd::StageTemplate>(stage.stageId);
    if (battle && std::cmp_less(account().getFinance(qd::FinanceName::vigour), battle->consumeResourceAmount)) {
        std::string question = getUIString("UI_COMPETITION_BUY_VIGOUR");
        return raise(ev::enterBuyVigourPage, &question);
    }
    raise(MsgName::showStageAvartarChooseUI, qd::BattleEntranceData{.logicName = entranceLogicName,
                                                                    .stageId = static_cast<uint32_t>(stage.stageId),
                                                                    .actId = activity->tmplId,
                                                                    .actType = competition,
                                                                    .recommendPower = stage.recommendFight,
                                                                    .formationType = qd::competitionFormation});
}

void ActivityCompetitionChooseUI::onEnter() {
    KLWidget::onEnter();
    if (reenterRefresh) {
        runAction(call([this] {
            net().getActMyInfo(activity->tmplId);
            close();
        }));
    }
    if (selectedIndex != -1) freshData(selectedIndex);
}

void ActivityCompetitionChooseUI::onExit() {
    partnerPlace->removeAllChildren();
    reenterRefresh = true;
    KLWidget::onExit();
}

void ActivityCompetitionChooseUI::guideStartButton(GuideEvent* step) {
    start();
    step->onComplete();
}
