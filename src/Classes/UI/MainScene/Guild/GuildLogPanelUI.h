// The guild's papers: its log, and the leader's letter to all.
#pragma once

#include "Classes/UI/MainScene/Guild/guild_widgets.h"
#include "Classes/UI/Popup.h"
#include "account/guild/GameGuild.h"

// What has happened, day by day, the newest first.
class GuildLogPanelUI : public Screen<GuildLogPanelUI> {
 public:
    static std::string getLogText(const qd::GuildLog&);  // names in it are safe in mark-up
    void initFields() override;
    void refresh() override;
    void onEnter() override;

 private:
    Popup popup{this, "bg", 0.5f};
    Child<Widget> backdrop{this, "panel"};
    Child<Widget> sheet{this, "bg/background"};
    GuildTitle title{this, "bg/Text-BiaoTi-lianMengRiZhi", "bg/Text-BiaoTi-Shadow"};
    Child<ScrollView> lines{this, "bg/tableViewBg"};
    qd::GameGuild::LogsByDay drawn;
};

class GuildSendMailPanelUI : public Screen<GuildSendMailPanelUI> {
 public:
    void initFields() override;

 private:
    void send();

    Popup popup{this, "bg", 0.5f};
    Child<Widget> backdrop{this, "panel"};
    Child<TextField> titleField{this, "bg/titleSlot/titleTextField"};
    Child<TextField> textField{this, "bg/textSlot/textTextField"};
    Child<Button> cancelButton{this, "bg/btnCancel"};
    Child<Button> sendButton{this, "bg/btnSend"};
};
