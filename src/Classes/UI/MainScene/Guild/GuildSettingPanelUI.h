// The guild's public face: its badge, its name, who may join, and the notice.
#pragma once

#include "Classes/UI/MainScene/Guild/events.h"
#include "Classes/UI/MainScene/Guild/guild_widgets.h"
#include "Classes/UI/Popup.h"
#include "Classes/UI/Rows.h"

// Keeps the edits until they are confirmed; then they go to the server together. What the player hasn't edited follows
// the other officers.
class GuildSettingPanelUI : public Screen<GuildSettingPanelUI> {
 public:
    void setData();
    void setDataBadgeId(uint32_t id);
    void setDataName(Str name);
    void setDataType(uint8_t type);
    void setDataApplyLevel(uint16_t level);
    void initFields() override;
    void onEnter() override;

 private:
    Popup popup{this, "bg", 0.5f};
    Child<Node> body{this, "bg"};
    GuildTitle title{this, "bg/Text-BiaoTi-lianMengSheZhi", "bg/Text-BiaoTi-Shadow"};
    Child<Button> closeButton{body, "btnClose"};
    Child<ImageView> badge{body, "badgeNode/badge"};
    Child<Text> nameText{body, "name"};
    Child<Text> typeText{body, "type"};
    Child<Text> levelText{body, "level"};
    Child<Button> changeBadge{body, "btnChangeBadge"};
    Child<Button> changeName{body, "btnChangeName"};
    Child<Button> previousType{body, "btnTypeL"};
    Child<Button> nextType{body, "btnTypeR"};
    Child<Button> lowerLevel{body, "btnLevelL"};
    Child<Button> higherLevel{body, "btnLevelR"};
    Child<Button> confirmButton{body, "btnConfirm"};

    uint32_t badgeId = 0;
    std::string name;
    uint8_t applyType = 1;
    uint16_t applyMinLevel = 1;

    struct {
        uint32_t badgeId;
        std::string name;
        uint8_t applyType;
        uint16_t applyMinLevel;
    } told;  // by the guild, the last time
    bool isConfirmed = false;
};

class GuildBadgeUI : public Screen<GuildBadgeUI> {
 public:
    void setBadgeId(uint32_t id);
    uint32_t getBadgeId() const { return badgeId; }
    void setClickEventCallBack(Fn<> act) { clicked = std::move(act); }
    void initFields() override;

    // --- Kept for other callers ---
    void setIsSelect(bool on) { chosen->setVisible(on); }

 private:
    Child<ImageView> frame{this, "frame"};
    Child<ImageView> badge{this, "badge"};
    Child<Node> chosen{this, "choose"};
    Fn<> clicked;
    uint32_t badgeId = 0;
};

// Five badges side by side.
class GuildBadgeRowUI : public Screen<GuildBadgeRowUI> {
 public:
    static constexpr size_t places = 5;

    void setBadges(const std::vector<uint32_t>& ids, Fn<uint32_t> chosen);

 private:
    Child<GuildBadgeUI> badges[places]{
        {this, "badge1"}, {this, "badge2"}, {this, "badge3"}, {this, "badge4"}, {this, "badge5"}};
};

// All badges that a guild may have. A tap answers with "ChooseBadgeId".
class GuildBadgeChooseUI : public Screen<GuildBadgeChooseUI> {
 public:
    void initFields() override;
    void refresh() override;

 private:
    Popup popup{this, "bg", 0.5f};
    Child<Button> closeButton{this, "bg/btnClose"};
    Rows<GuildBadgeRowUI, std::vector<uint32_t>> badges{this, "bg/tableBg", {570, 110}};
};

// Edits the guild's name, which goes back to the settings, or its notice, which goes to the server at once.
class ModifyNoticePanelUI : public Screen<ModifyNoticePanelUI> {
 public:
    void setData(const GuildNotice&);
    void initFields() override;

 private:
    void change();
    void takeName(Str name);

    Popup popup{this, "bg", 0.5f};
    Child<Widget> backdrop{this, "panel"};
    Child<Widget> body{this, "bg"};
    GuildTitle noticeTitle{this, "bg/txt", "bg/shadow"};
    GuildTitle nameTitle{this, "bg/txt1", "bg/shadow1"};
    Child<Node> noticeParts[2]{{body, "txt"}, {body, "shadow"}};
    Child<Node> nameParts[2]{{body, "txt1"}, {body, "shadow1"}};
    Child<TextField> field{body, "slot/textField"};
    Child<Button> changeButton{body, "btnChange"};
    uint8_t mode = GuildNotice::guildName;
};
