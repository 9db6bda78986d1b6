#include "Classes/UI/MainScene/Chat/BarrageUI.h"
#include "Classes/UI/MainScene/Chat/ChatBlacklistPanelUI.h"
#include "Classes/UI/MainScene/Chat/ChatPanelUI.h"
#include "Classes/UI/MainScene/Chat/ChatPlayerInformationUI.h"
#include "Classes/UI/MainScene/Chat/events.h"
#include "Classes/UI/MainScene/Router.h"

namespace {

void openChat(const ChatRequest* request) {
    const auto fill = [request = request ? *request : ChatRequest{}](KLWidget& chat) {
        static_cast<ChatPanelUI&>(chat).open(request);
        return true;
    };
    routing::open(className<ChatPanelUI>, routing::Opening::atOnce, fill);
}

}  // namespace

void registerChatScreens() {
    registerScreen<BarrageUI>("BarrageUI", "csd/stage/StageComment.csb");
    registerScreen<ChatBlacklistInformationUI>("ChatBlacklistInformationUI", "csd/chat/BlackListInformation.csb");
    registerScreen<ChatBlacklistPanelUI>("ChatBlacklistPanelUI", "csd/chat/BlackList.csb");
    registerScreen<ChatMsgUI>("ChatMsgUI", "csd/chat/ChatMsg.csb");
    registerScreen<ChatPanelUI>("ChatPanelUI", "csd/chat/ChatPanel.csb");
    registerScreen<ChatPlayerInformationUI>("ChatPlayerInformationUI", "csd/chat/PlayerInformation.csb");
}

void routeChat(Router on) {
    on(MsgName::enterChatPanelUI).run(openChat);
    on(MsgName::enterChatPlayerInformationUI).atOnce().open(&ChatPlayerInformationUI::refreashData);
    on(MsgName::enterChatBlacklistPanelUI).atOnce().open("ChatBlacklistPanelUI");
}
