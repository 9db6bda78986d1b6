#pragma once

#include <vector>

#include "Classes/UI/MainScene/Chat/ChatMsgUI.h"
#include "Classes/UI/Tabs.h"

struct ChatRequest;

// The town's speaking tubes: what is said in the world, in the guild and in private, and a field to answer in. It
// slides in from the left; the newest line is at the bottom.
class ChatPanelUI : public Screen<ChatPanelUI>, private TableViewDataSource {
 public:
    void open(const ChatRequest&);
    void setChatTarget(qd::Id id, Str name);  // the private partner; 0: nobody
    void refreashData(uint8_t channel);       // shows that channel anew

    void initFields() override;
    void onEnter() override;
    void onGainFocus() override;

 private:
    // What to write in.
    struct Channel {
        Child<Node> panel;
        Child<TextField> field{panel, "textFieldBg/textField"};
        Child<Button> send{panel, "btnSend"};
    };

    void growWithWindow();
    void showTable();
    void showMessages();
    void showWorldPanel();
    void showPrivatePanel();
    void showCountdown();
    void answerTheLast();  // who has whispered, or was whispered to
    void choose(uint8_t channel);
    void sendToWorld();
    void sendToGuild();
    void sendToPartner();
    void slideOut();
    void onTap(int row);
    void onMessageSent(uint8_t channel);

    static int getCDTime();  // seconds until the next message to the world
    static void resetCDTime();

    int numberOfCellsInTableView(TableView*) override { return static_cast<int>(messages.size()); }
    Size tableCellSizeForIndex(TableView*, int index) override;
    TableCell* tableCellAtIndex(TableView*, int index) override;

    Child<ImageView> frame{this, "ImgChatBg"};
    Child<Panel> tablePlace{frame, "tableViewBg"};
    Child<Button> closeButton{frame, "btnChatClose"};
    Child<Node> menu{frame, "menu"};
    Tabs tabs{this, {"ImgChatBg/menu/btnWorld", "ImgChatBg/menu/btnGuild", "ImgChatBg/menu/btnPrivate"}};
    Channel world{{this, "panelWorld"}};
    Channel guild{{this, "panelGuild"}};
    Channel personal{{this, "panelPrivate"}};
    Channel* const channels[3] = {&world, &guild, &personal};  // as the tabs
    Child<Node> freeMessages{this, "panelWorld/freeNode"};
    Child<Text> freeCount{freeMessages, "times"};
    Child<Node> price{this, "panelWorld/diamondNode"};
    Child<Text> priceInGems{price, "count"};
    Child<Text> sendCaption{this, "panelWorld/btnSend/txtSend"};
    Child<Text> countdown{this, "panelWorld/btnSend/CD"};
    Child<Text> nobodyYet{this, "panelPrivate/empty"};
    Child<Text> partnerName{this, "panelPrivate/name"};
    Child<Node> guildNews{this, "guildRemind"};
    Child<Node> privateNews{this, "privateRemind"};
    TableView* table = nullptr;

    uint8_t curChannel = qd::ChatChannel::world;
    std::vector<qd::Ref<qd::GameChatMsg>> messages;  // the newest first
    std::vector<qd::BlacklistTmp> silent;  // blocked before the chat was opened; a tap on others' lines undoes it
    qd::Id targetId = 0;
    std::string targetName;
    float touchStartOffset = 0;
    Ref<TouchListener> touchListener;

    static int64_t lastWorldMessage;  // server milliseconds; lasts as long as the program
};
