#include "Classes/UI/MainScene/Raid/GuildRewardItemsUI.h"

#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/MainScene/Raid/events.h"
#include "Classes/UI/MainScene/Raid/raid.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/guild/GameGuild.h"

namespace {

constexpr uint32_t allChapters = 0;

std::string nameOf(uint32_t itemId) {
    const auto* item = qd::getTemplate<qd::ItemTemplate>(itemId);
    return item ? item->name : "";
}

int ownPlaceIn(const qd::GuildRewardItem& booty) { return raid::placeIn(booty, account().getId()); }

std::string placeText(int position) {
    return format(getUIString("GUILD_STAGE_ITEM_APPLY_INDEX"), {std::to_string(position + 1)});
}

void askForBooty(uint32_t chapterId, bool wait) {
    if (raid::guild()) net().getGuildRewardItemsInfo(raid::guild()->getStringId(), chapterId, wait);
}

// Somebody who waits already is asked whether to give that place up.
void askToLeave(const qd::GuildRewardItem& queued, Fn<> leave) {
    PromptUI::showWithCallback(format(getUIString("GUILD_STAGE_ITEM_ALREADY_APPLY"),
                                      {nameOf(queued.itemId), std::to_string(queued.position + 1)}),
                               getUIString("OK"), getUIString("CANCEL"), std::move(leave), {});
}

}  // namespace

// --- GuildRewardUIItem ---

void GuildRewardUIItem::initFields() {
    tap(applyButton, [this] { apply(); });
    tap(appliedButton, [this] { apply(); });
    tap(infoButton,
        [this] { raise(MsgName::enterGuildRewardApplicantsUI, {.chapterId = chapterId, .itemId = itemId}); });
    tap(giveButton, [this] { raise(MsgName::enterGuildMemberListUI, itemId); });
    refreshOn(qd::ev::GetGuildRewardItemInfo);
}

void GuildRewardUIItem::initWithRewardItem(uint32_t chapter, uint32_t id) {
    chapterId = chapter;
    itemId = id;
    refresh();
}

void GuildRewardUIItem::refresh() {
    if (itemId == 0) return;
    item->setItem(itemId, -1);
    name->setString(nameOf(itemId));
    const qd::GuildRewardItem* record = raid::guild() ? raid::guild()->getRewardItem(itemId) : nullptr;
    const int stack = record ? record->stack : 0;
    const int position = record && chapterId ? ownPlaceIn(*record) : -1;
    const bool isQueued = position >= 0;
    applyButton->setVisible(chapterId && !isQueued);
    appliedButton->setVisible(isQueued);
    infoButton->setVisible(isQueued);
    giveButton->setVisible(!chapterId);
    count->setString(isQueued    ? placeText(position)
                     : stack > 0 ? format(getUIString("GUILD_STAGE_ITEM_REMAIN"), {std::to_string(stack)})
                                 : getUIString("UI_RAID_NONE_YET"));
}

void GuildRewardUIItem::apply() {
    qd::GameGuild* guild = raid::guild();
    if (!guild) return;
    const auto queue = [this, guildId = guild->getStringId()] {
        net().applyGuildRewardItem(guildId, chapterId, itemId);
    };
    const qd::GuildRewardItem* queued = guild->getAppliedItem(account().getId());
    if (!queued) return queue();
    if (queued->itemId != itemId) return askToLeave(*queued, whileAlive(queue));
    askToLeave(*queued, whileAlive([this, guildId = guild->getStringId()] {
        net().cancelGuildRewardItem(guildId, chapterId, itemId);
    }));
}

// --- GuildRewardItemsUI ---

void GuildRewardItemsUI::initFields() {
    tap(backdrop, 1, [this] { close(); });
    tap(closeButton, [this] { close(); });
    items.fill = [this](GuildRewardUIItem& row, const uint32_t& id) { row.initWithRewardItem(chapterId, id); };
    on(qd::ev::frequencyServerChatMsg, [this] { askForBooty(chapterId, false); });
}

void GuildRewardItemsUI::initWithChapter(uint32_t id) {
    chapterId = id;
    const qd::GameGuildChapter* chapter = raid::chapter(chapterId);
    items.show(chapter ? chapter->getRewardItemIds() : std::vector<uint32_t>{});
    askForBooty(chapterId, true);
}

// --- GuildRewardDistributeUI ---

void GuildRewardDistributeUI::initFields() {
    tap(backdrop, 1, [this] { close(); });
    tap(closeButton, [this] { close(); });
    items.fill = [](GuildRewardUIItem& row, const uint32_t& id) { row.initWithRewardItem(id); };
    items.tapped = [](const uint32_t& id) { raise(MsgName::enterGuildMemberListUI, uint32_t(id)); };
    on(qd::ev::GetGuildRewardItemInfo, [this] { showStore(); });
    on(qd::ev::MessageError, [](qd::ServerMessage& refused) {  // another officer was faster
        if (refused.errorCode == -ErrorRow::noneLeft) askForBooty(allChapters, true);
    });
    on(qd::ev::frequencyServerChatMsg, [] { askForBooty(allChapters, false); });
}

void GuildRewardDistributeUI::onEnter() {
    KLWidget::onEnter();
    items.show({});
    askForBooty(allChapters, true);
}

void GuildRewardDistributeUI::showStore() {
    std::vector<uint32_t> ids;
    if (const qd::GameGuild* guild = raid::guild())
        for (const auto& [id, item] : guild->getRewardItems())
            if (item.stack) ids.push_back(id);
    nothing->setVisible(ids.empty());
    items.show(std::move(ids));
}

// --- GuildRewardApplicantItem ---

void GuildRewardApplicantItem::initFields() { place = addNumber(placeNode, digits::rankFont, {0.5f, 0.5f}, -2); }

void GuildRewardApplicantItem::initWithData(uint64_t accountId, int index) {
    if (accountId == 0 || index == 0) return;
    place->setString(std::to_string(index));
    const qd::GuildMember* member = raid::guild() ? raid::guild()->getGuildMember(accountId) : nullptr;
    level->setString(member ? std::to_string(member->level) : "");
    name->setString(member ? member->name : "");
}

// --- GuildRewardApplicantsUI ---

void GuildRewardApplicantsUI::initFields() {
    tap(backdrop, 1, [this] { close(); });
    tap(closeButton, [this] { close(); });
    tap(withdrawButton, [this] { withdraw(); });
    refreshOn(qd::ev::GetGuildRewardItemInfo);
    applicants.fill = [](GuildRewardApplicantItem& row, const std::pair<uint64_t, int>& one) {
        row.initWithData(one.first, one.second);
    };
}

void GuildRewardApplicantsUI::initWithItem(const BootyQueue& queue) {
    chapterId = queue.chapterId;
    itemId = queue.itemId;
    refresh();
}

void GuildRewardApplicantsUI::refresh() {
    const qd::GuildRewardItem* record = raid::guild() ? raid::guild()->getRewardItem(itemId) : nullptr;
    if (!record) return;
    item->setItem(itemId, -1);
    stack->setString(format(getUIString("GUILD_STAGE_ITEM_NUM"), {std::to_string(record->stack)}));
    const int position = ownPlaceIn(*record);
    withdrawButton->setVisible(position >= 0);
    ownPlace->setString(position < 0 ? getUIString("UI_RAID_IN_NO_QUEUE") : placeText(position));
    std::vector<std::pair<uint64_t, int>> list;
    for (const qd::Id applicant : record->applicants) list.emplace_back(applicant, static_cast<int>(list.size()) + 1);
    applicants.show(std::move(list));
}

void GuildRewardApplicantsUI::withdraw() {
    qd::GameGuild* guild = raid::guild();
    const qd::GuildRewardItem* queued = guild ? guild->getAppliedItem(account().getId()) : nullptr;
    if (!queued) return;
    askToLeave(*queued, whileAlive([this, guildId = guild->getStringId(), itemId = queued->itemId] {
        net().cancelGuildRewardItem(guildId, chapterId, itemId);
        close();
    }));
}
