#include "Classes/UI/MainScene/Raid/GuildStageDamageListUI.h"

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/MainScene/Raid/raid.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/events.h"
#include "account/guild/GameGuild.h"
#include "account/guild/events.h"
#include "account/raids/events.h"

// --- GuildStageDamageItem ---

void GuildStageDamageItem::initFields() { rank = addNumber(rankPlace, digits::sctWhite); }

void GuildStageDamageItem::setDataWithRankItem(const qd::GameGuildRankItem& item, float percent) {
    rank->setString(std::to_string(item.rank));
    user->refreashData(item.iconId, item.name, item.level);
    damage->setString(number2EnglishFormat(static_cast<int64_t>(item.totalHurt), ','));
    bar->setPercent(percent);
}

void GuildStageDamageItem::setDataWithGuildMember(const qd::GuildMember& member, int placeInQueue) {
    for (Node* unused : {static_cast<Node*>(rankPlace), static_cast<Node*>(bar), static_cast<Node*>(barBack)})
        unused->setVisible(false);
    damage->setString(placeInQueue ? format(getUIString("UI_RAID_WAITS"), {placeInQueue}) : "");
    user->refreashData(member.iconId, member.name, member.level);
}

// --- GuildStageDamageListUI ---

void GuildStageDamageListUI::initFields() {
    tap(backdrop, 1, [this] { close(); });
    tap(closeButton, [this] { close(); });
    places.fill = [this](GuildStageDamageItem& row, const qd::GameGuildRankItem& place) {
        const auto& ranking = places.getItems();  // the latest, which may be empty while a finger holds the old one
        const float best = ranking.empty() ? 0 : ranking.front().totalHurt;
        row.setDataWithRankItem(place, best > 0 ? place.totalHurt * 100 / best : 0);
    };
    on(qd::ev::frequencyServerChatMsg, [this] { askServer(false); });
    on(qd::ev::GetGuildChapterDamageRank, [this](qd::MessageGuildChapterDamageRank& told) {
        if (told.chapterId == chapterId) showPlaces();
    });
}

void GuildStageDamageListUI::initWithChapter(uint32_t id) {
    chapterId = id;
    showPlaces();
    askServer(true);
}

void GuildStageDamageListUI::askServer(bool wait) {
    if (raid::chapter(chapterId)) net().getGuildChapterDamageRankList(raid::guild()->getStringId(), chapterId, wait);
}

void GuildStageDamageListUI::showPlaces() {
    const qd::GameGuildChapter* chapter = raid::chapter(chapterId);
    places.show(chapter ? chapter->damageRanking : std::vector<qd::GameGuildRankItem>{});
    nobody->setVisible(places.getItems().empty());
}

// --- GuildMemberListUI ---

void GuildMemberListUI::initFields() {
    tap(backdrop, 1, [this] { close(); });
    tap(closeButton, [this] { close(); });
    members.fill = [this](GuildStageDamageItem& row, const qd::GuildMember& member) {
        const qd::GuildRewardItem* booty = raid::guild() ? raid::guild()->getRewardItem(itemId) : nullptr;
        row.setDataWithGuildMember(member, booty ? raid::placeIn(*booty, member.accountId) + 1 : 0);
    };
    members.tapped = [this](const qd::GuildMember& member) { offer(member); };
    refreshOn(qd::ev::GetGuildRewardItemInfo, qd::ev::GetGuildMembersFinished);  // who waits, and who is still there
}

void GuildMemberListUI::refresh() {
    if (qd::GameGuild* guild = raid::guild()) members.show(guild->getGuildMembers(qd::GameGuild::byLastLogin));
}

void GuildMemberListUI::offer(const qd::GuildMember& member) {
    const auto* item = qd::getTemplate<qd::ItemTemplate>(itemId);
    if (!item) return;
    const auto give = [this, who = member.accountId] {
        if (!raid::guild()) return;
        net().distributeGuildRewardItem(raid::guild()->getStringId(), qd::GameObject::getStringId(who), itemId);
        close();
    };
    PromptUI::showWithCallback(format(getUIString("GUILD_STAGE_ITEM_GIVEN"), {item->name, member.name}),
                               getUIString("OK"), getUIString("CANCEL"), whileAlive(give), {});
}
