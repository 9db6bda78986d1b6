#include "Classes/UI/MainScene/Stage/SweepSuccessUI.h"

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Shop/events.h"
#include "Classes/UI/MsgName.h"
#include "Classes/UI/Widget/FrameWidget.h"
#include "Classes/UI/Widget/TipsUI.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "proto/stage_messages.h"

std::vector<Node*> SweepRewardUI::setData(const qd::SweepStageReward& pass, size_t first) {
    std::vector<Node*> frames;
    for (size_t i = 0; i < std::size(slots) && first + i < pass.items.size(); ++i) {
        const qd::ItemTmp& found = pass.items[first + i];
        const auto* item = qd::getTemplate<qd::ItemTemplate>(found.itemId);
        if (!item) continue;
        FrameWidget* frame = FrameWidget::createItemFrame(found.itemId);
        frame->setAnchorPoint({0.5f, 0.5f});
        frame->setLabel(std::to_string(found.stack));
        frame->setTips(TipsUI::create(frame, FrameWidget::item, item));
        frame->setVisible(false);
        slots[i]->addChild(frame);
        frames.push_back(frame);
    }
    return frames;
}

// --- One patrol ---

void SweepSuccessPanelUI::setData(const qd::SweepStageReward& pass, int passIndex) {
    constexpr size_t perRow = 5;
    isExtra = pass.isExtra;
    passTitle->setVisible(!isExtra);
    extraTitle->setVisible(isExtra);
    passTitle->setString(format(getUIString("STR_STAGE_SWEEP_CUR_COUNT"), {passIndex + 1}));
    gold->setString(std::to_string(pass.gold));
    exp->setString(std::to_string(pass.exp));
    showOtherWidget(false);

    float y = isExtra ? 0 : earningsPlate->getContentSize().height;
    for (size_t rows = (pass.items.size() + perRow - 1) / perRow; rows-- > 0;) {
        auto* row = newWidget<SweepRewardUI>();
        const std::vector<Node*> ofRow = row->setData(pass, rows * perRow);
        frames.insert(frames.begin(), ofRow.begin(), ofRow.end());
        row->setY(y);
        addChild(row);
        y += row->getContentSize().height;
    }
    header->setY(y);
    setContentSize({header->getContentSize().width, y + header->getContentSize().height});
}

void SweepSuccessPanelUI::showAllFrameWidget() {
    for (Node* frame : frames) {
        frame->stopAllActions();
        frame->setScale(1);
        frame->setVisible(true);
    }
}

// --- The report ---

void SweepSuccessUI::initFields() {
    showSkeleton(light, 109717, "stand");
    tap(closeButton, [this] { close(); });
    tap(backdrop, 1, [this] { finished ? close() : finish(); });
}

void SweepSuccessUI::setData(const qd::MessageSweepStage& report) {
    if (report.traderId != 0) raise(MsgName::appearRandomShop, uint32_t{report.traderId});
    before = {report.accountLevelBefore, static_cast<int>(report.energyBefore), static_cast<int>(report.energyAfter)};
    finished = false;
    endMark->setVisible(false);
    closeButton->setVisible(false);
    list->setTouchEnabled(false);
    buildPanels(report.rewards);

    std::vector<Action> script;
    for (SweepSuccessPanelUI* panel : panels) script.push_back(reportOf(panel));
    stopAllActions();
    runAction(sequence(sequence(script), call([this] { finish(); })));
}

// From the top: the patrols, the end mark, the extra reward.
void SweepSuccessUI::buildPanels(const std::vector<qd::SweepStageReward>& passes) {
    for (SweepSuccessPanelUI* panel : std::exchange(panels, {})) panel->removeFromParent();
    std::vector<Node*> column;
    size_t patrols = 0;
    for (const qd::SweepStageReward& pass : passes) {
        if (pass.isExtra && pass.items.empty()) continue;
        auto* panel = newWidget<SweepSuccessPanelUI>();
        panel->setData(pass, static_cast<int>(panels.size()));
        panel->setVisible(false);
        list->addChild(panel);
        panels.push_back(panel);
        column.push_back(panel);
        patrols += !pass.isExtra;
    }
    column.insert(column.begin() + patrols, endMark);

    float height = 0;
    for (const Node* part : column) height += part->getContentSize().height;
    list->setInnerContainerSize({list->getContentSize().width, height});
    for (float y = list->getInnerContainerSize().height; Node * part : column)
        part->setY(y -= part->getContentSize().height);
    list->jumpToPercent(0, 0);
}

Action SweepSuccessUI::reportOf(SweepSuccessPanelUI* panel) {
    const float hidden = list->getInnerContainerSize().height - list->getContentSize().height;
    const float percent = percentOf(hidden - panel->getY(), hidden);
    std::vector<Action> steps{call([this, panel, percent] {
                                  panel->setVisible(true);
                                  endMark->setVisible(panel->getY() < endMark->getY());  // before the extra reward
                                  list->scrollToPercent(0, percent, 0.5f);
                              }),
                              delay(0.5f)};
    for (Node* frame : panel->getFrames()) {
        steps.push_back(call([frame] {
            frame->setVisible(true);
            frame->setScale(0);
            frame->runAction(scaleTo(0.2f, 1));
        }));
        steps.push_back(delay(0.2f));
    }
    steps.push_back(call([panel] { panel->showOtherWidget(true); }));
    return sequence(steps);
}

void SweepSuccessUI::finish() {
    finished = true;
    stopAllActions();
    for (SweepSuccessPanelUI* panel : panels) {
        panel->setVisible(true);
        panel->showAllFrameWidget();
        panel->showOtherWidget(true);
    }
    endMark->setVisible(true);
    closeButton->setVisible(true);
    list->setTouchEnabled(true);
    list->scrollToPercent(0, 100, 0.5f);
    if (account().getLevel() > before.level) raise(qd::ev::EventAccountLvlupUI, before);
}
