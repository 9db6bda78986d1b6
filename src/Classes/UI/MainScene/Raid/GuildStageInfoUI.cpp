#include "Classes/UI/MainScene/Raid/GuildStageInfoUI.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Activity/count_down.h"
#include "Classes/UI/MainScene/Raid/raid.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/UI/MainScene/Stage/frame_rows.h"
#include "Classes/UI/MainScene/Stage/purchases.h"
#include "Classes/UI/MainScene/panel_events.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/portraits.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/guild/AccountGuild.h"
#include "account/raids/events.h"
#include "core/clock.h"
#include "net/events.h"
#include "world/instance/BattleEntranceData.h"

namespace {

void showDrops(Node* row, const std::vector<uint32_t>& itemIds) { layItemFrames(row, itemIds, 0.9f, INT32_MAX, -6); }

// "25%, 50%, 100%": what is to be taken from the boss for each prize.
std::string prizeSteps(const qd::GuildStageTemplate& rules) {
    std::string steps;
    for (const qd::GuildStageReward& prize : rules.rewardList)
        steps += (steps.empty() ? "" : ", ") + std::to_string(int(prize.stagePlan)) + "%";
    return steps;
}

}  // namespace

// --- GuildStageInfoUI ---

void GuildStageInfoUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    tap(backdrop, 1, [this] { close(); });
    tap(closeButton, [this] { close(); });
    createCircleIcon(holderIcon);
    percent = addNumber(progressPlace, digits::avatarPanelProgressFont);
    holderLevel = addNumber(holderLevelPlace, digits::avatarPanelProgressFont, {0.5f, 0});
    tap(fightButton, [this] { fight(); });
    on(qd::ev::GuildChapterOpened, [this](uint32_t& told) {
        if (shown && shown->getChapterId() == told) refresh();
    });
}

// Back from the battle, it shows the new wounds.
void GuildStageInfoUI::refresh() {
    if (const qd::GameGuildStage* stage = shown ? raid::stage(*shown) : nullptr)
        initWithGuildStage(qd::GameGuildStage(*stage));
}

void GuildStageInfoUI::onEnter() {
    KLWidget::onEnter();
    scheduleUpdate();
}

void GuildStageInfoUI::onExit() {
    unscheduleUpdate();
    KLWidget::onExit();
}

void GuildStageInfoUI::initWithGuildStage(const qd::GameGuildStage& stage) {
    shown = stage;
    const qd::GuildStageTemplate& rules = stage.getTemplate();
    recommendedPower->setString(std::to_string(rules.recommendFight));
    if (!rules.bossUrl.empty()) SpriteFactory::getInstance()->loadTexture(picture, rules.bossUrl);
    if (const auto* place = qd::getTemplate<qd::StageTemplate>(rules.stageId)) {
        setStandardLabelString(titleShadow, title, place->name);
        description->setString(place->description);
        showDrops(drops, {place->dropItemTable.begin(), place->dropItemTable.end()});
    }
    if (const qd::GameGuildChapter* chapter = raid::chapter(stage.getChapterId())) showProgress(*chapter, stage);
    if (isOnStage()) scheduleUpdate();
}

void GuildStageInfoUI::showProgress(const qd::GameGuildChapter& chapter, const qd::GameGuildStage& stage) {
    const bool isCurrent = chapter.isOpen() && stage.getIndex() == chapter.getStageIndex();
    const bool isDone = chapter.isPassed() || (chapter.isOpen() && stage.getIndex() < chapter.getStageIndex());
    const float done = isCurrent ? stage.getPercent() : isDone ? 100 : 0;
    progress->setPercent(done);
    percent->setString(writtenValue(done, "%"));
    dropsCaption->setString(isDone ? getUIString("UI_RAID_WON")
                                   : format(getUIString("UI_RAID_MAY_WIN"), {prizeSteps(stage.getTemplate())}));
    fightButton->setVisible(isCurrent);
    holder->setVisible(isCurrent && raid::isTaken(stage));
    showButton(chapter, stage);
    if (holder->isVisible()) showHolder(stage);
}

void GuildStageInfoUI::showButton(const qd::GameGuildChapter& chapter, const qd::GameGuildStage& stage) {
    const bool isLeft = raid::battlesLeft(chapter) > 0;
    fightButton->setTitleText(isLeft ? getUIString("UI_RAID_FIGHT") : againTomorrow());
    fightButton->setEnabled(isLeft && (!raid::isTaken(stage) || stage.claim.accountId == account().getId()));
}

void GuildStageInfoUI::showHolder(const qd::GameGuildStage& stage) {
    holderLevel->setString(std::to_string(stage.claim.level));
    holderName->setString(stage.claim.name);
    if (const auto* portrait = qd::getTemplate<qd::AccountIconTemplate>(stage.claim.iconId))
        showFace(holderIcon, portrait->icon);
}

// Counts the time of whoever has it, until that is over.
void GuildStageInfoUI::update(float) {
    const qd::GameGuildStage* stage = shown ? raid::stage(*shown) : nullptr;
    if (!stage) return;
    if (raid::isTaken(*stage)) {
        const int64_t left = std::max<int64_t>(1, stage->claim.endPrepareTime - qd::serverSeconds());
        return holderTime->setString(format(getUIString("UI_RAID_GETS_READY"), {left}));
    }
    unscheduleUpdate();
    holder->setVisible(false);
    showButton(*raid::chapter(stage->getChapterId()), *stage);
}

void GuildStageInfoUI::fight() {
    const qd::GameGuildStage* stage = shown ? raid::stage(*shown) : nullptr;
    if (!stage) return;
    const auto* place = qd::getTemplate<qd::StageTemplate>(stage->getTemplate().stageId);
    if (place && !hasEnergyOrOffersIt(place->consumeResourceAmount)) return;
    if (raid::isTaken(*stage)) return enterAvatarChooseUI(*stage);
    net().prepareGuildStage(raid::guild()->getStringId(), stage->getChapterId(),
                            static_cast<uint32_t>(stage->getTemplate().stageId), stage->getIndex());
}

void GuildStageInfoUI::onClaimed(const qd::GameGuildStage& stage) {
    stage.claim.accountId == account().getId() ? enterAvatarChooseUI(stage) : initWithGuildStage(stage);
}

void GuildStageInfoUI::enterAvatarChooseUI(const qd::GameGuildStage& stage) {
    if (!shown || raid::stage(*shown) != raid::stage(stage)) return;
    qd::BattleEntranceData battle;
    battle.logicName = "GuildBattleEntranceLogic";
    battle.formationType = qd::raidFormation;
    battle.recommendPower = stage.getTemplate().recommendFight;
    battle.chapterId = stage.getChapterId();
    battle.stageIndex = stage.getIndex();
    raise(MsgName::showStageAvartarChooseUI, battle);
}

// --- GuildStageEndUI ---

void GuildStageEndUI::initFields() {
    showSkeleton(rays, feastLight, "stand", 0.5f);
    progress->setPercent(0);
    added->setString("+0.00%");
    tap(goOn, [this] {
        const Ref<GuildStageEndUI> self(this);
        raise(qd::ev::ExitInstance);
        removeFromParent();
    });
}

void GuildStageEndUI::initWithBattleData(const qd::MessageEndGuildStage& end) {
    damage->setString(std::to_string(end.hurt));
    money->setVisible(!end.money.empty());
    moneyIcon->setVisible(!end.money.empty());
    if (!end.money.empty()) {
        const auto& [currency, amount] = *end.money.begin();
        money->setString(std::to_string(amount));
        if (const auto* kind = qd::getTemplate<qd::MoneyTemplate>(currency))
            SpriteFactory::getInstance()->loadTexture(moneyIcon, kind->smallIcon);
    }
    qd::GameGuild* guild = raid::guild();
    if (const qd::GameGuildStage* stage = guild ? guild->findStage(end.chapterId, end.stage.stageIndex) : nullptr) {
        progress->setPercent(stage->getPercent());
        added->setString("+" + writtenValue(stage->getPercent() - stage->getLastPercent(), "%"));
        const bool isBeaten = stage->getPercent() >= 100;
        rays->setVisible(isBeaten);
        wonRibbon->setVisible(isBeaten);
        title->setString(getUIString(isBeaten ? "UI_RAID_BEATEN" : "UI_RAID_BELL"));
    }
    std::vector<uint32_t> items;
    for (const qd::ItemTmp& item : end.rewardList) items.push_back(static_cast<uint32_t>(item.itemId));
    dropsCaption->setVisible(!items.empty());
    drops->setVisible(!items.empty());
    showDrops(drops, items);
}
