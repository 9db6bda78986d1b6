#include "Classes/UI/MainScene/Guild/GuildSettingPanelUI.h"

#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/player.h"
#include "account/guild/AccountGuild.h"
#include "base/names.h"
#include "core/text.h"

namespace {

constexpr uint8_t lastApplyType = qd::nobodyMayJoin;
constexpr int unchanged = -1;

uint16_t highestLevel() { return uint16_t(qd::ServerConfigTemplate::getInstance()->accountLevelLimit); }

}  // namespace

// --- The settings ---

void GuildSettingPanelUI::initFields() {
    tap(closeButton, [this] { popup.close(); });
    tap(changeBadge, 1, [] { raise(ev::EnterChooseGuildBadgeIconPage); });
    tap(changeName, 1, [this] { raise(MsgName::enterModifyNoticePanelUI, GuildNotice{GuildNotice::guildName, name}); });
    tap(previousType, 1, [this] { setDataType(applyType == 1 ? lastApplyType : applyType - 1); });
    tap(nextType, 1, [this] { setDataType(applyType + 1 > lastApplyType ? 1 : applyType + 1); });
    tapStepwise(lowerLevel, [this] { setDataApplyLevel(applyMinLevel == 1 ? highestLevel() : applyMinLevel - 1); });
    tapStepwise(higherLevel, [this] { setDataApplyLevel(applyMinLevel + 1 > highestLevel() ? 1 : applyMinLevel + 1); });
    tap(confirmButton, 1, [this] {  // with the latest of what wasn't edited
        isConfirmed = true;
        net().getMyGuildInfo(true);
    });
    on(ev::ChooseBadgeId, [this](uint32_t& id) { setDataBadgeId(id); });
    on(ev::GuildNameChange, [this](std::string& newName) { setDataName(newName); });
    on(qd::ev::ChangeGuildInfoFinished, [this] { close(); });
    on(qd::ev::GetMyGuildInfoFinished, [this] {
        setData();
        if (std::exchange(isConfirmed, false)) net().changeGuildInfo(name, "", int(badgeId), applyType, applyMinLevel);
    });
}

void GuildSettingPanelUI::onEnter() {
    KLWidget::onEnter();
    told = {badgeId, name, applyType, applyMinLevel};
    setData();
}

void GuildSettingPanelUI::setData() {
    const auto* guild = myGuild();
    if (!guild) return;
    const auto before = std::exchange(told, {guild->getBadgeId(), guild->name, guild->applyType, guild->applyMinLevel});
    if (badgeId == before.badgeId) setDataBadgeId(told.badgeId);
    if (applyMinLevel == before.applyMinLevel) setDataApplyLevel(told.applyMinLevel);
    if (name == before.name) setDataName(told.name);
    if (applyType == before.applyType) setDataType(told.applyType);
}

void GuildSettingPanelUI::setDataBadgeId(uint32_t id) {
    badgeId = id;
    if (myGuild()) showBadge(badge, id);
}

void GuildSettingPanelUI::setDataName(Str newName) {
    name = newName;
    nameText->setString(name);
}

void GuildSettingPanelUI::setDataType(uint8_t type) {
    applyType = type;
    typeText->setString(applyTypeName(type));
}

void GuildSettingPanelUI::setDataApplyLevel(uint16_t level) {
    applyMinLevel = level;
    levelText->setString(std::to_string(level));
}

// --- The badges ---

void GuildBadgeUI::initFields() {
    constexpr float seconds = 0.2f;
    setContentSize(frame->getContentSize());
    chosen->setVisible(false);
    frame->setTouchListener([this](Widget* touched, TouchType type) {
        if (type == TouchType::moved) return;
        touched->runAction(scaleTo(seconds, type == TouchType::began ? 0.9f : 1));
        if (type == TouchType::ended && clicked) clicked();
    });
}

void GuildBadgeUI::setBadgeId(uint32_t id) {
    badgeId = id;
    showBadge(badge, id);
}

void GuildBadgeRowUI::setBadges(const std::vector<uint32_t>& ids, Fn<uint32_t> chosen) {
    for (size_t i = 0; i < places; ++i) {
        badges[i]->setVisible(i < ids.size());
        if (i >= ids.size()) continue;
        badges[i]->setBadgeId(ids[i]);
        badges[i]->setClickEventCallBack([chosen, id = ids[i]] { chosen(id); });
    }
}

void GuildBadgeChooseUI::initFields() {
    tap(closeButton, [this] { popup.close(); });
    badges.fill = [this](GuildBadgeRowUI& row, const std::vector<uint32_t>& ids) {
        row.setBadges(ids, [this](uint32_t id) {
            raise(ev::ChooseBadgeId, id);
            close();
        });
    };
}

void GuildBadgeChooseUI::refresh() {
    std::vector<uint32_t> ids;
    if (const auto* rules = qd::AccountGuild::getGuildTemplate())
        for (const auto& [id, badge] : rules->badgeList) ids.push_back(id);
    badges.show(inRowsOf(GuildBadgeRowUI::places, ids));
}

// --- The name and the notice ---

void ModifyNoticePanelUI::initFields() {
    body->setTouchEnabled(true);
    tap(backdrop, 1, [this] { popup.close(); });
    tap(changeButton, [this] { change(); });
    on(qd::ev::ChangeGuildInfoFinished, [this] { popup.close(); });
}

void ModifyNoticePanelUI::setData(const GuildNotice& begun) {
    mode = begun.mode;
    for (const auto& part : noticeParts) part->setVisible(mode == GuildNotice::guildNotice);
    for (const auto& part : nameParts) part->setVisible(mode == GuildNotice::guildName);
    const auto* rules = qd::AccountGuild::getGuildTemplate();
    field->setMaxLength(mode == GuildNotice::guildNotice && rules ? rules->noticeLength : 0);
    field->setString(begun.text);
}

void ModifyNoticePanelUI::change() {
    std::string text = field->getString();
    qd::trim(text);
    if (mode == GuildNotice::guildName) takeName(text);
    if (mode == GuildNotice::guildNotice) net().changeGuildInfo("", text, unchanged, unchanged, unchanged);
}

void ModifyNoticePanelUI::takeName(Str name) {
    constexpr size_t mostBytes = 12;
    if (foldName(name).empty()) return SystemMessageUI::showText(getErrorString(ErrorRow::noName));
    if (name.size() > mostBytes) return SystemMessageUI::showText(getErrorString(ErrorRow::nameTooLong));
    raise(ev::GuildNameChange, std::string(name));
    popup.close();
}
