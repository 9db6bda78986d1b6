#include "Classes/UI/MainScene/Chat/ChatPanelUI.h"

#include <algorithm>
#include <cmath>

#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Chat/events.h"
#include "Classes/UI/MainScene/Chat/read_messages.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/MainScene/Router.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/ScrollBar.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/chat/AccountChat.h"
#include "account/chat/events.h"
#include "account/names.h"
#include "account/terms/chat.h"
#include "core/clock.h"

namespace {

constexpr float slideSeconds = 0.5f;
constexpr float tapReach = 5;
constexpr float rowWidth = 861;

}  // namespace

int64_t ChatPanelUI::lastWorldMessage = 0;

// --- Opening ---

void ChatPanelUI::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    growWithWindow();
    showTable();
    frame->setTouchEnabled(true);
    setClickListener([this](Widget*) { slideOut(); });  // beside it
    tap(closeButton, [this] { slideOut(); });
    tabs.tapped = [this](int tab) { choose(uint8_t(tab + 1)); };
    tap(world.send, [this] { sendToWorld(); });
    tap(guild.send, [this] { sendToGuild(); });
    tap(personal.send, [this] { sendToPartner(); });
    for (int number = 0; Channel * channel : channels) {
        channel->field->setMaxLength(qd::longestChatMessage);
        channel->field->setString(account().chat().begun[++number]);
    }
    on(qd::ev::ChatGetMsgListFinished, [this] { refreashData(curChannel); });
    on(qd::ev::ChatSendMsgFinished, [this](const qd::MessageChatSendMsg& sent) { onMessageSent(sent.type); });
    on(ev::SwitchPrivateNode, [this](const qd::ChatAccountInfo& partner) {
        setChatTarget(partner.accountId, partner.name);
        refreashData(qd::ChatChannel::personal);
    });
}

// In a tall window the tubes reach from edge to edge, and the list gets what that brings.
void ChatPanelUI::growWithWindow() {
    const float more = Director::get().getWindowSize().height / 2 - frame->getContentSize().height;
    if (more <= 0) return;
    for (Node* high : {static_cast<Node*>(this), static_cast<Node*>(frame), static_cast<Node*>(tablePlace)})
        high->setContentSize({high->getContentSize().width, high->getContentSize().height + more});
    menu->setY(menu->getY() + more);
    closeButton->setY(closeButton->getY() + more / 2);
    for (Node* mark : {static_cast<Node*>(guildNews), static_cast<Node*>(privateNews)})
        mark->setY(mark->getY() + more / 2);
    for (Channel* channel : channels) channel->panel->setY(channel->panel->getY() - more / 2);
}

void ChatPanelUI::showTable() {
    const Size size = tablePlace->getContentSize();
    table = TableView::create(this, size);
    table->setAnchorPoint({0.5f, 0.5f});
    table->setPosition(size.width / 2, size.height / 2);
    tablePlace->addChild(table);

    Node* bar = ScrollBar::create(ResourceName::pictureScrollBarBg2, ResourceName::pictureScrollBar2, table,
                                  ScrollBar::vertical);
    bar->setPosition(size.width - 10, size.height / 2);
    bar->setScaleY(0.95f);
    tablePlace->addChild(bar);

    touchListener = Ref<TouchListener>::adopt(new TouchListener);
    touchListener->onTouchBegan = [this](Touch&) {
        touchStartOffset = table->getContentOffset().y;
        return true;
    };
    Input::get().add(touchListener, table);
}

void ChatPanelUI::open(const ChatRequest& request) {
    silent = account().chat().getBlacklist();
    setChatTarget(request.id, request.name);
    refreashData(request.channel);
}

void ChatPanelUI::setChatTarget(qd::Id id, Str name) {
    targetId = id;
    targetName = name;
}

void ChatPanelUI::answerTheLast() {
    const qd::AccountChat& chat = account().chat();
    for (const auto& message : chat.getGameChatMsgList(qd::ChatChannel::personal)) {  // the newest comes last
        const qd::ChatAccountInfo& partner = message->partnerOf(account().getId());
        if (!chat.isInBlacklist(partner.accountId)) setChatTarget(partner.accountId, partner.name);
    }
}

void ChatPanelUI::onEnter() {
    KLWidget::onEnter();
    const float width = Director::get().getWindowSize().width;
    setPosition(-width, 0);
    runAction(moveTo(slideSeconds, {0, 0}));
    account().updateChatMsg(true);
    FunctionOpenPanelUI::coverWhileClosed(world.send, qd::FunctionName::worldChat);
    showCountdown();
    schedule("countdown", [this](float) { showCountdown(); }, {.interval = 1});
}

void ChatPanelUI::onGainFocus() {
    setResourcebarShowType(ResourcebarBelow);
    KLWidget::onGainFocus();
}

void ChatPanelUI::slideOut() {
    const float width = Director::get().getWindowSize().width;
    getParent()->addChild(routing::makeTouchBlocker(slideSeconds), getLocalZOrder() + 1);  // it answers no more
    for (int number = 0; Channel * channel : channels) account().chat().begun[++number] = channel->field->getString();
    runAction(sequence(moveTo(slideSeconds, {-width, 0}), call([this] { close(); })));
}

// --- What is shown ---

void ChatPanelUI::refreashData(uint8_t channel) {
    curChannel = channel;
    tabs.open(channel - 1);
    for (int number = 0; Channel * each : channels) each->panel->setVisible(++number == channel);
    showWorldPanel();
    showPrivatePanel();
    showMessages();
    const qd::AccountChat& chat = account().chat();
    guildNews->setVisible(chat.isGameChatMsgCanResdByType(qd::ChatChannel::guild));
    privateNews->setVisible(chat.isGameChatMsgCanResdByType(qd::ChatChannel::personal));
}

// The newest stands at the bottom. Whoever has scrolled up goes on reading there, unless he says something himself.
void ChatPanelUI::showMessages() {
    auto list = account().chat().getGameChatMsgList(curChannel);
    for (const auto& message : list) noteRead(*message);  // all of them: the dot is for what is new
    std::erase_if(list, [this](const auto& message) {
        return std::ranges::count(silent, message->partnerOf(account().getId()).accountId,
                                  &qd::BlacklistTmp::accountId);
    });
    std::ranges::reverse(list);  // of one moment, the later comes first
    std::ranges::stable_sort(list, std::greater(), [](const auto& message) { return message->time; });
    if (list == messages) return;
    float y = table->getContentOffset().y;
    const auto last = messages.empty() ? list.end() : std::ranges::find(list, messages.front());
    const bool isReading = y < 0 && last != list.end() && list.front()->senderInfo.accountId != account().getId();
    const int news = isReading ? int(last - list.begin()) : 0;
    messages = std::move(list);
    table->reloadData();
    const float room = table->getViewSize().height - table->getInnerContainerSize().height;
    for (int row = 0; row < news; ++row) y -= tableCellSizeForIndex(table, row).height;
    if (room < 0) table->setContentOffset({0, isReading ? std::max(room, y) : 0});
}

void ChatPanelUI::showWorldPanel() {
    const int left = account().chat().getWorldChatFreeCount();
    freeMessages->setVisible(left > 0);
    freeCount->setString(std::to_string(left));
    price->setVisible(left <= 0);
    priceInGems->setString(std::to_string(qd::AccountChat::worldMessagePrice()));
    showCountdown();
}

void ChatPanelUI::showPrivatePanel() {
    partnerName->setVisible(targetId != 0);
    partnerName->setString(targetName);
    nobodyYet->setVisible(targetId == 0);
}

void ChatPanelUI::showCountdown() {
    const int left = getCDTime();
    sendCaption->setVisible(left < 1);
    countdown->setVisible(left > 0);
    countdown->setString("( " + std::to_string(left) + "s )");
}

Size ChatPanelUI::tableCellSizeForIndex(TableView*, int index) {
    return {rowWidth, ChatMsgUI::getCellHeight(messages[index]->content)};
}

TableCell* ChatPanelUI::tableCellAtIndex(TableView*, int index) {
    TableCell* cell = table->takeFreeCell();
    if (!cell) {
        cell = make<TableCell>();
        auto* row = newWidget<ChatMsgUI>();
        row->setName("row");
        cell->addChild(row);
    }
    const qd::GameChatMsg& message = *messages[index];
    auto* row = cell->getChild<ChatMsgUI>("row");
    row->refreashData(&message);
    row->setPosition(1.5f, ChatMsgUI::getCellHeight(message.content));
    row->clicked = [this, index] { onTap(index); };
    return cell;
}

void ChatPanelUI::onTap(int row) {
    if (std::abs(touchStartOffset - table->getContentOffset().y) >= tapReach) return;  // it was a drag
    qd::ChatAccountInfo person = messages[row]->partnerOf(account().getId());
    if (person.accountId == account().getId()) return;
    if (curChannel != qd::ChatChannel::personal) return raise(MsgName::enterChatPlayerInformationUI, person);
    setChatTarget(person.accountId, person.name);
    refreashData(qd::ChatChannel::personal);
}

void ChatPanelUI::choose(uint8_t channel) {
    if (channel == qd::ChatChannel::guild && account().guildId == 0)
        return SystemMessageUI::showText(getUIString("STR_CHAT_NEED_GUILD"));
    if (channel == qd::ChatChannel::personal && targetId == 0) answerTheLast();
    refreashData(channel);
}

// --- Talking ---

int ChatPanelUI::getCDTime() {
    const qd::ChatTemplate* rules = qd::AccountChat::getChatTemplate();
    const int64_t interval = rules ? rules->worldSendInterval : 0;
    const int64_t passed = (qd::GetCurrentServerTime() - lastWorldMessage) / 1000;
    return passed < 0 || passed > interval ? 0 : static_cast<int>(interval - passed);
}

void ChatPanelUI::resetCDTime() { lastWorldMessage = qd::GetCurrentServerTime(); }

void ChatPanelUI::sendToWorld() {
    if (!account().isOpenByFunctionName(qd::FunctionName::worldChat))
        return FunctionOpenPanelUI::showFuntionOpenTips(qd::FunctionName::worldChat);
    if (getCDTime() > 0) return SystemMessageUI::showText(getUIString("STR_CHAT_CD"));
    const auto send = [this] { net().sendChatMsg(qd::ChatChannel::world, world.field->getString(), 0); };
    if (world.field->getString().empty()) return;
    if (account().chat().getWorldChatFreeCount() > 0) return send();
    PromptUI::showWithCallback(format(getUIString("STR_CHAT_NEED_MONEY"), {qd::AccountChat::worldMessagePrice()}),
                               getUIString("OK"), getUIString("CANCEL"), whileAlive(send), {});
}

void ChatPanelUI::sendToGuild() {
    const std::string text = guild.field->getString();
    if (!text.empty()) net().sendChatMsg(qd::ChatChannel::guild, text, 0);
}

void ChatPanelUI::sendToPartner() {
    if (targetId == 0) return SystemMessageUI::showText(getUIString("STR_CHAT_CHOOSE_PRIVATE_MEMBER"));
    const std::string text = personal.field->getString();
    if (!text.empty()) net().sendChatMsg(qd::ChatChannel::personal, text, targetId);
}

void ChatPanelUI::onMessageSent(uint8_t channel) {
    if (channel == qd::ChatChannel::world) resetCDTime();
    showCountdown();
    channels[tabs.getOpen()]->field->setString("");
    account().updateChatMsg(true);
}
