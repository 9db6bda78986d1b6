#include "Classes/UI/MainScene/Guild/GuildLogPanelUI.h"

#include <ranges>

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/Widget/Column.h"
#include "Classes/UI/Widget/RichTextUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/guild/AccountGuild.h"
#include "core/clock.h"

namespace {

constexpr float logWidth = 500, logFontSize = 23, headerHeight = 27;

std::string dayOf(uint64_t seconds) {
    return qd::getTimeString(int64_t(seconds), "%m") + getUIString("STR_TIME_MONTH") +
           qd::getTimeString(int64_t(seconds), "%d") + getUIString("STR_TIME_DAY2");
}

// What the text of each type of line names, in its order.
std::vector<Value> argumentsOf(const qd::GuildLog& line) {
    const std::string role = roleName(line.authority);
    const std::string name = RichTextUI::escape(line.name);
    const std::string target = RichTextUI::escape(line.targetName);
    const std::string value = RichTextUI::escape(line.value);
    switch (line.type) {
        case 1:
        case 2:
            return {name};
        case 3:
        case 4:
        case 14:
        case 15:
            return {role, name, target};
        case 5:
        case 6:
        case 7:
            return {role, name};
        case 8:
            return {role, name, applyTypeName(std::atoi(line.value.c_str()))};
        case 9:
        case 12:
            return {role, name, value};
        case 10:
            return {role, value};
        case 11:
            return {value, name};
        case 13:
            return {role, name, target, value};
    }
    return {};
}

RichTextUI* makeLine(Str text, Color3 color, bool isHeader) {
    const float height = isHeader ? headerHeight : RichTextUI::getHeight(text, logFontSize, logWidth);
    RichTextUI* line = RichTextUI::create({logWidth, height}, false);
    line->setIgnoreSize(isHeader);  // a header isn't wrapped
    line->setContentData(text, color, logFontSize);
    return line;
}

}  // namespace

// --- The log ---

void GuildLogPanelUI::initFields() {
    sheet->setTouchEnabled(true);
    tap(backdrop, 1, [this] { popup.close(); });
    refreshOn(qd::ev::GetLogGuildFinished);
    on(qd::ev::frequencyServerChatMsg, [] { net().getGuildLog(false); });
}

void GuildLogPanelUI::onEnter() {
    KLWidget::onEnter();
    net().getGuildLog();
}

std::string GuildLogPanelUI::getLogText(const qd::GuildLog& line) {
    constexpr uint8_t lastType = 15;
    const auto* guild = myGuild();
    if (!guild || line.type == 0 || line.type > lastType) return "";
    const auto& texts = guild->getTemplate().eventList;
    const auto text = texts.find(line.type);
    return text == texts.end() ? "" : format(text->second.logText, argumentsOf(line));
}

// What hasn't changed stays as the reader has scrolled it.
void GuildLogPanelUI::refresh() {
    constexpr Color3 headerColor{42, 77, 136}, lineColor{200, 100, 60};
    constexpr float gap = 4;
    const auto* guild = myGuild();
    if (!guild || guild->getGuildLogs() == drawn) return;
    drawn = guild->getGuildLogs();
    Column column(*lines);
    for (const auto& [day, logs] : guild->getGuildLogs() | std::views::reverse) {
        column.add(makeLine("<font>" + dayOf(day) + "</font>", headerColor, true), 0, gap);
        for (const qd::GuildLog& line : logs)
            column.add(makeLine(qd::getTimeString(line.updateTime, "%H:%M ") + getLogText(line), lineColor, false), 0,
                       gap);
    }
    column.done();
}

// --- The letter ---

void GuildSendMailPanelUI::initFields() {
    constexpr int longestTitle = 24, longestText = 200;
    backdrop->setTouchEnabled(true);  // a tap beside the letter only ends the typing
    titleField->setAlignment(Align::left, AlignV::centre);
    titleField->setMaxLength(longestTitle);
    textField->setAlignment(Align::left, AlignV::top);
    textField->setMaxLength(longestText);
    tap(sendButton, [this] { send(); });
    tap(cancelButton, [this] { popup.close(); });
    on(qd::ev::SendGuildMailFinished, [this] {
        account().updateMail(true);
        popup.close();
    });
}

void GuildSendMailPanelUI::send() {
    constexpr uint32_t mailTemplate = 9001;
    if (titleField->getString().empty()) return SystemMessageUI::showText(getUIString("STR_TITLE_EMPTY"));
    if (textField->getString().empty()) return SystemMessageUI::showText(getUIString("STR_CONTENT_EMPTY"));
    net().senGuildMail(mailTemplate, titleField->getString(), textField->getString());
}
