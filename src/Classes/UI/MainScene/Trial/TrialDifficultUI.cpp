#include "Classes/UI/MainScene/Trial/TrialDifficultUI.h"

#include <numeric>

#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Stage/StageMessageUI.h"
#include "Classes/UI/MainScene/Trial/TrialMainUI.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/KLCreateGLProgram.h"
#include "Classes/Utils/SpriteFactory.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/trials/AccountTrials.h"
#include "guide/GuideEvent.h"

namespace {

// Each element has a saved team of its own.
uint32_t formationOf(int elementType) { return elementType >= 1 && elementType <= 5 ? 6 + elementType : 1; }

}  // namespace

void TrialDiffcultyPanel::initFields() {
    labelX = label->getX();
    pressedLook->setVisible(false);
    card->setSwallowTouches(false);
    card->setTouchListener([this](Widget* touched, TouchType type) {
        constexpr float aDrag = 20;
        if (type != TouchType::moved) pressedLook->setVisible(type == TouchType::began);
        if (type == TouchType::ended && std::abs(touched->touch.now.x - touched->touch.start.x) < aDrag) choose();
    });
}

void TrialDiffcultyPanel::setData(unsigned group, int difficulty) {
    groupId = group;
    index = difficulty;
    const qd::ElementStage* stage = qd::GameElementInstance::getStage(groupId, index);
    const auto* rules = qd::getTemplate<qd::ElementInstanceConfigTemplate>(1);
    if (!stage || !rules || rules->iconList.empty()) return;
    const int look = index < std::ssize(rules->iconList) ? index : 0;
    SpriteFactory::getInstance()->loadTexture(icon, rules->iconList[look]);
    SpriteFactory::getInstance()->loadTexture(label, format("ui/adventure/Text-lv-%d.png", {std::min(look, 2) + 1}));

    const bool locked = account().getLevel() < stage->openLevel;
    lock->setVisible(locked);
    label->setX(labelX + (locked ? 0 : lock->getContentSize().width / 2));
    setGrey(icon, locked);
    if (!locked) account().unlockStage(stage->stageId);
}

void TrialDiffcultyPanel::choose() const {
    const qd::ElementStage* stage = qd::GameElementInstance::getStage(groupId, index);
    if (!stage || renewTrialsOfYesterday()) return;
    const qd::GameElementInstance& trials = account().trials().getElementInstance();
    if (account().getLevel() < stage->openLevel) {
        return SystemMessageUI::showText(format(getUIString("STAGE_TIP_MIN_LEVEL"), {stage->openLevel}));
    }
    if (trials.getInstanceCount(groupId) == 0)
        return SystemMessageUI::showText(getUIString("STR_ADVENTRUE_TIME_LIMIT"));
    const ElementStageData chosen{
        .stageGroupId = groupId,
        .index = static_cast<uint32_t>(index),
        .name = stage->name,
        .stageId = stage->stageId,
        .count = trials.getInstanceCount(groupId),
        .star = static_cast<int>(trials.getInstanceStar(groupId, stage->stageId)),
        .starMarks = trials.getStarMarks(groupId, stage->stageId),
        .canSweep = trials.isSweep(),
        .formationKind = formationOf(qd::getTemplate<qd::ElementStageGroupListTemplate>(groupId)->elementType),
        .stageLevel = stage->stageLevel,
        .rewardId = stage->rewardId,
        .recommendFight = static_cast<uint32_t>(stage->recommendFight)};
    openScreen<StageMessageUI>([chosen](StageMessageUI& screen) {
        screen.setElementStage(chosen);
        screen.show();
    });
}

void TrialDiffcultyPanel::guideDifficultyClick(GuideEvent* step) {
    choose();
    step->onComplete();
}

void TrialDifficultUI::initFields() {
    body.closeBy(closeButton, backdrop);
    difficulties.fill = [this](TrialDiffcultyPanel& panel, int index) { panel.setData(groupId, index); };
    refreshOn(qd::ev::sweepStageOverEvent);
    on(qd::ev::getElement, [this] {  // another day opens other trials
        account().trials().getElementInstance().isInstanceOpen(groupId) ? refresh() : endAtNextPress();
    });
    on(qd::ev::MessageError, [this](qd::ServerMessage& refused) {  // below the page of its stage it hears of that late
        if (refused.errorCode == -ErrorRow::stageClosed) endAtNextPress();
    });
}

void TrialDifficultUI::refresh() {
    const auto* trial = qd::getTemplate<qd::ElementStageGroupListTemplate>(groupId);
    if (!trial || trial->stageList.empty()) return;
    std::vector<int> indices(trial->stageList.size());
    std::iota(indices.begin(), indices.end(), 0);
    difficulties.show(indices);
    name->setTitleText(trial->name);
    tries->setString(std::to_string(account().trials().getElementInstance().getInstanceCount(groupId)));
    cost->setString(std::to_string(trial->stageList.front().costEnergy));
}

void TrialDifficultUI::onGainFocus() {
    KLWidget::onGainFocus();
    refresh();
}

Node* TrialDifficultUI::getGuideNode() const {
    const auto panels = difficulties.inSight();
    return panels.empty() ? nullptr : panels.front()->getGuideNode();
}

void TrialDifficultUI::guideDifficultyClick(GuideEvent* step) {
    const auto panels = difficulties.inSight();
    panels.empty() ? step->onComplete() : panels.front()->guideDifficultyClick(step);
}
