#include "Classes/UI/MainScene/Raid/GuildStageChooseUI.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Raid/events.h"
#include "Classes/UI/MainScene/Raid/raid.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/guild/AccountGuild.h"
#include "account/names.h"
#include "account/terms/raids.h"
#include "core/clock.h"
#include "engine/widgets/key_mark.h"

namespace {

constexpr int mapWidth = 580, mapHeight = 350;

int64_t secondsLeft(const qd::GameGuildChapter& chapter) { return chapter.getEndTime() - qd::serverSeconds(); }

std::string stageThatOpens(const qd::GameGuildChapter& chapter) {
    const auto* stage = qd::getTemplate<qd::StageTemplate>(chapter.getTemplate().openStageId);
    return stage ? stage->name : "";
}

bool hasWonWhatOpens(const qd::GameGuildChapter& chapter) {
    const int stageId = chapter.getTemplate().openStageId;
    return !qd::getTemplate<qd::StageTemplate>(stageId) || account().isStageFinished(uint32_t(stageId));
}

// What the player has to win before opening the chapter; "" when nothing is in the way.
std::string whatIsMissing(uint32_t chapterId) {
    const qd::GameGuildChapter* chapter = raid::chapter(chapterId);
    return !chapter || hasWonWhatOpens(*chapter) ? ""
                                                 : format(getUIString("UI_RAID_WIN_FIRST"), {stageThatOpens(*chapter)});
}

// In a few words, for the list.
std::string whatOpens(const qd::GameGuildChapter& chapter) {
    if (!hasWonWhatOpens(chapter)) return format(getUIString("UI_RAID_AFTER"), {stageThatOpens(chapter)});
    if (!account().guild().isManager()) return getUIString("UI_RAID_LEADERS_OPEN");
    const int price = chapter.getTemplate().openConsume;
    return std::cmp_less(raid::guild()->active, price) ? format(getUIString("UI_RAID_TAKES"), {std::to_string(price)})
                                                       : getUIString("UI_RAID_MAY_OPEN");
}

}  // namespace

// --- GuildChapterItem ---

void GuildChapterItem::initFields() {
    percent = addNumber(progressPlace, digits::avatarPanelProgressFont);
    closed->setOutline({0, 0, 0, 255}, 2);
    on(qd::ev::GuildChapterOpened, [this](uint32_t& opened) {
        if (opened == chapterId) refresh();
    });
    on(ev::GuildChapterSelected, [this](uint32_t& chosen) {
        SpriteFactory::getInstance()->loadTexture(plate, chosen == chapterId ? "ui/common/Image-LieBiao-HuangDi.png"
                                                                             : "ui/common/image-Kuang-RenWuXinXi1.png");
    });
}

void GuildChapterItem::initWithChapter(uint32_t id) {
    chapterId = id;
    refresh();
}

void GuildChapterItem::refresh() {
    const qd::GameGuildChapter* chapter = raid::chapter(chapterId);
    const bool isClosed = !chapter || (!chapter->isOpen() && !chapter->isPassed());
    const float done = chapter ? chapter->getPercent() : 0;
    title->setString(chapter ? chapter->getTemplate().name : "");
    progress->setPercent(done);
    percent->setVisible(!isClosed);
    percent->setString(writtenValue(done, "%"));
    closed->setVisible(isClosed);
    closed->setString(getUIString("STR_NO_OPEN"));
    terms->setVisible(chapter && isClosed);
    if (terms->isVisible()) terms->setString(whatOpens(*chapter));
    shade->setVisible(chapter && isClosed);
    bonus->setVisible(!isClosed && secondsLeft(*chapter) >= 0);
    if (bonus->isVisible()) showBonus(*chapter);
}

void GuildChapterItem::showBonus(const qd::GameGuildChapter& chapter) {
    time->setString(format(getUIString("UI_RAID_DAYS"), {qd::raidRules(chapter.getTemplate()).passGroupStageDay}));
    money->setString(std::to_string(chapter.getTemplate().extraReward));
    if (const auto* currency = qd::getMoneyTmplByTypeName(qd::FinanceName::guildmoney))
        SpriteFactory::getInstance()->loadTexture(moneyIcon, currency->smallIcon);
}

// --- GuildStageItem ---

void GuildStageItem::initWithGuildStage(const qd::GameGuildStage& stage) {
    const qd::GameGuildChapter* chapter = raid::chapter(stage.getChapterId());
    if (!chapter) return;
    const int current = chapter->isOpen() ? chapter->getStageIndex() : -1;
    const bool isCurrent = stage.getIndex() == current;
    const bool isReached = chapter->isPassed() || (chapter->isOpen() && stage.getIndex() <= current);
    active->setVisible(isReached);
    KeyMark::putEnter(*active, isCurrent);
    inactive->setVisible(!isReached);
    barBack->setVisible(isCurrent);
    bar->setVisible(isCurrent);
    bar->setPercent(stage.getPercent());

    const auto explain = [stage] {
        if (const qd::GameGuildStage* now = raid::stage(stage))
            raise(MsgName::enterGuildStageInfoUI, qd::GameGuildStage(*now));
    };
    tap(inactive, explain);
    tap(active, [stage, explain] {
        const qd::GameGuildStage* now = raid::stage(stage);
        if (!now || raid::isTaken(*now) || raid::battlesLeft(*raid::chapter(now->getChapterId())) == 0)
            return explain();
        net().prepareGuildStage(raid::guild()->getStringId(), now->getChapterId(),
                                static_cast<uint32_t>(now->getTemplate().stageId), now->getIndex());
    });
}

// --- GuildStageChooseUI ---

uint32_t GuildStageChooseUI::chosen = 0;

void GuildStageChooseUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    chapters.before = moreAbove;
    chapters.after = moreBelow;
    chapters.fill = [](GuildChapterItem& row, const uint32_t& id) { row.initWithChapter(id); };
    chapters.tapped = [this](const uint32_t& id) { select(id); };
    tap(closeButton, [this] { close(); });
    tap(backdrop, 1, [this] { close(); });
    tap(rules, [] { raise(MsgName::enterGuildStageRuleTipsUI); });
    tap(open, [] {
        const std::string missing = whatIsMissing(chosen);
        missing.empty() ? raise(MsgName::enterGuildOpenChapterConfirmUI, chosen) : SystemMessageUI::showText(missing);
    });
    tap(damage, [] { raise(MsgName::enterGuildStageDamageListUI, chosen); });
    tap(booty, [] { raise(MsgName::enterGuildRewardItemsUI, chosen); });
    on(qd::ev::frequencyServerChatMsg, [this] { askServer(false); });
    on(qd::ev::GuildChapterOpened, [this](uint32_t& opened) {
        if (opened != chosen) return;
        showChapter();
        scheduleUpdate();
    });
}

void GuildStageChooseUI::onEnter() {
    KLWidget::onEnter();
    askServer(true);
}

void GuildStageChooseUI::askServer(bool wait) {
    if (raid::guild()) net().getGuildChapterInfo(raid::guild()->getStringId(), 0, wait);
}

void GuildStageChooseUI::refresh() {
    chooseChapter();
    std::vector<uint32_t> ids;
    if (qd::GameGuild* guild = raid::guild())
        for (const qd::GameGuildChapter& chapter : guild->getChapters()) ids.push_back(chapter.getChapterId());
    chapters.show(ids);
    showChapter();
}

// The one that was looked at last, as long as it is open; else the first that is.
void GuildStageChooseUI::chooseChapter() {
    qd::GameGuild* guild = raid::guild();
    const qd::GameGuildChapter* last = raid::chapter(chosen);
    if (!guild || (last && last->isOpen())) return;
    chosen = 0;
    for (const qd::GameGuildChapter& chapter : guild->getChapters()) {
        if (chosen == 0) chosen = chapter.getChapterId();
        if (!chapter.isOpen()) continue;
        chosen = chapter.getChapterId();
        return;
    }
}

void GuildStageChooseUI::select(uint32_t chapterId) {
    chosen = chapterId;
    showChapter();
    if (raid::guild()) net().getGuildChapterInfo(raid::guild()->getStringId(), chapterId);
}

void GuildStageChooseUI::showChapter() {
    qd::GameGuildChapter* chapter = raid::chapter(chosen);
    if (!chapter) return;
    setStandardLabelString(titleShadow, title, chapter->getTemplate().name);
    SpriteFactory::getInstance()->loadTexture(map, chapter->getTemplate().resourceName);
    showStages(*chapter);
    showState(*chapter);
    raise(ev::GuildChapterSelected, chosen);
}

void GuildStageChooseUI::showStages(qd::GameGuildChapter& chapter) {
    const int current = chapter.isOpen() ? chapter.getStageIndex() : -1;
    arrow->setVisible(current >= 0);
    if (std::exchange(mapped, chapter.getChapterId()) != chapter.getChapterId()) {
        stages->removeAllChildren();
        stageItems.clear();
        for (size_t index = 0; index < chapter.getStages().size(); ++index) {
            stageItems.push_back(newWidget<GuildStageItem>());
            stages->addChild(stageItems.back());
        }
    }
    for (const qd::GameGuildStage& stage : chapter.getStages()) {
        GuildStageItem* item = stageItems[stage.getIndex()];
        const auto* place = qd::getTemplate<qd::StageTemplate>(stage.getTemplate().stageId);
        item->setVisible(place);
        if (!place) continue;
        item->initWithGuildStage(stage);
        item->setPosition(static_cast<float>(static_cast<int>(place->posX) % mapWidth),
                          static_cast<float>(static_cast<int>(place->posY) % mapHeight));
        if (stage.getIndex() == current) arrow->setPosition(place->posX, place->posY);
    }
}

void GuildStageChooseUI::showState(const qd::GameGuildChapter& chapter) {
    const int most = qd::raidRules(chapter.getTemplate()).count;
    const bool isOpen = chapter.isOpen();
    openCaption->setString(getUIString(isOpen || chapter.isPassed() ? "GUILD_STAGE_RESET" : "GUILD_STAGE_OPEN"));
    const bool mayOpen = account().guild().isManager();
    const std::string missing = whatIsMissing(chapter.getChapterId());
    over->setString(chapter.isPassed() ? getUIString("GUILD_STAGE_OVER")
                    : !missing.empty() ? missing
                                       : getUIString(mayOpen ? "GUILD_STAGE_NO_ACTIVE" : "UI_RAID_LEADERS_OPEN"));
    over->setVisible(!isOpen);
    battles->setString(format("%d/%d", {raid::battlesLeft(chapter), most}));
    for (Node* shown : {static_cast<Node*>(battlesCaption), static_cast<Node*>(battles),
                        static_cast<Node*>(timeCaption), static_cast<Node*>(time)})
        shown->setVisible(isOpen);
    time->setString(raid::timeLeft(secondsLeft(chapter)));
    open->setVisible(mayOpen);
}

void GuildStageChooseUI::update(float) {
    const qd::GameGuildChapter* chapter = raid::chapter(chosen);
    const int64_t left = chapter ? secondsLeft(*chapter) : -1;
    if (left < 0) unscheduleUpdate();
    time->setString(raid::timeLeft(left));
}

// --- GuildOpenChapterConfirmUI ---

void GuildOpenChapterConfirmUI::initFields() {
    tap(backdrop, 1, [this] { close(); });
    tap(cancel, [this] { close(); });
    tap(confirm, [this] {
        if (raid::chapter(chapterId)) net().openGuildChapter(raid::guild()->getStringId(), chapterId);
        close();
    });
}

void GuildOpenChapterConfirmUI::setData(uint32_t id) {
    const qd::GameGuildChapter* chapter = raid::chapter(id);
    if (!chapter) return;
    chapterId = id;
    const bool isFirst = !chapter->isOpen() && !chapter->isPassed();
    const std::string funds = std::to_string(raid::guild()->active);
    opening->setVisible(isFirst);
    anew->setVisible(!isFirst);
    openingPrice->setString(std::to_string(chapter->getTemplate().openConsume));
    openingFunds->setString(funds);
    progress->setString(writtenValue(chapter->getPercent(), "%"));
    anewPrice->setString(std::to_string(chapter->getTemplate().resetStageConsume));
    anewFunds->setString(funds);
}

// --- GuildStageRuleTipsUI ---

void GuildStageRuleTipsUI::initFields() {
    tap(backdrop, 1, [this] { close(); });
    tap(closeButton, [this] { close(); });
    text->setString(getUIString("GUILD_STAGE_RULE"));
    UITools::fitScrollingText(view, text);
}
