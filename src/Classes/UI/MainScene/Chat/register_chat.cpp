#include "Classes/UI/MainScene/Chat/events.h"
#include "Classes/UI/MainScene/Route.h"

void registerChatScreens() {}

void routeChat(Router on) {
    on(MsgName::enterChatPanelUI).atOnce().open("ChatPanelUI");
    on(MsgName::enterChatPlayerInformationUI).atOnce().open("ChatPlayerInformationUI");
    on(MsgName::enterChatBlacklistPanelUI).atOnce().open("ChatBlacklistPanelUI");
}
