#include "Classes/UI/MainScene/Chat/ChatMsgUI.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Chat/chatter.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "core/clock.h"

namespace {

constexpr float textWidth = 700;
constexpr float fontSize = 21;
const Color4 textColour{104, 104, 104, 255};
constexpr float headingBelowTop = 14;  // the middle of the name and of what stands beside it
constexpr float besideName = 8;
constexpr float underName = 5;
constexpr float bubbleFoot = 10;
constexpr float emptyRow = 14 + 25 + 10;

Text* makeText(Str text, float width) {
    Text* label = Text::create(text, ResourceName::fontWQYWMH, fontSize, width);
    label->setBreakAnywhere(true);
    label->setAlignment(Align::left, AlignV::centre);
    return label;
}

}  // namespace

void ChatMsgUI::initFields() {
    createCircleIcon(portrait);
    vip = addVipLabel(*vipPlace, *this);
    level = addLevelLabel(*levelPlace, *levelBadge);
    content = makeText("", textWidth);
    content->setTextColor(textColour);
    content->setAnchorPoint({0, 1});
    bubble->addChild(content);
    for (Widget* part : {static_cast<Widget*>(bubble), static_cast<Widget*>(portraitRing)}) {
        part->setTouchEnabled(true);
        part->setSwallowTouches(false);  // a drag moves the list
        part->setTouchListener([this](Widget*, TouchType type) {
            if (type == TouchType::ended && clicked) clicked();
        });
    }
}

void ChatMsgUI::refreashData(const qd::GameChatMsg* message) {
    if (!message) return;
    const bool isMine = message->isPrivateFrom(account().getId());
    const qd::ChatAccountInfo& person = message->partnerOf(account().getId());
    portraitFrame->setVisible(!isMine);
    levelBadge->setVisible(!isMine);
    sentTo->setVisible(isMine);
    if (!isMine) showPortrait(*portrait, person.icon);
    showVip(*vip, isMine ? 0 : person.vip);
    level->setString(std::to_string(person.level));
    name->setString(person.name);
    showRole(person.guildAuthority);
    time->setString(qd::getTimeString(static_cast<int64_t>(message->time / 1000), "%H:%M"));
    layOut(message->content);
}

void ChatMsgUI::showRole(int guildAuthority) {
    constexpr const char* roles[] = {"GUILD_AUTHORITY_TYPE_SPEAKER", "GUILD_AUTHORITY_TYPE_DIRECTOR",
                                     "GUILD_AUTHORITY_TYPE_MEMBER"};
    role->setVisible(guildAuthority != 0);
    if (guildAuthority >= 1 && guildAuthority <= 3) role->setString(getUIString(roles[guildAuthority - 1]));
    role->setX(name->getX() + name->getContentSize().width + besideName);
}

// The bubble hangs from its upper edge and grows with the text.
void ChatMsgUI::layOut(Str text) {
    content->setString(text);
    const float nameHeight = name->getContentSize().height;
    const float height = nameHeight + headingBelowTop + content->getContentSize().height + bubbleFoot;
    bubble->setContentSize({bubble->getContentSize().width, height});
    for (Node* heading :
         {static_cast<Node*>(time), static_cast<Node*>(role), static_cast<Node*>(levelBadge), static_cast<Node*>(name)})
        heading->setY(height - headingBelowTop);
    content->setPosition(name->getX(), height - headingBelowTop - nameHeight / 2 - underName);
}

float ChatMsgUI::getCellHeight(Str text) {
    static const Ref<Text> measure(makeText("", textWidth));
    measure->setString(text);
    return measure->getContentSize().height + emptyRow;
}
