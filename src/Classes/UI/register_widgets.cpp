#include "Classes/UI/register_widgets.h"

#include "Classes/UI/Dialog/DisconnectUI.h"
#include "Classes/UI/Dialog/NoticeUI.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/Widget/AccountInfoUI.h"
#include "Classes/UI/Widget/Background1UI.h"
#include "Classes/UI/Widget/StarUI.h"
#include "Classes/UI/Widget/TalkConversation.h"

void registerCommonWidgets() {
    registerScreen<AccountInfoUI>("AccountInfoUI", "csd/guild/memberInfoNode.csb");
    registerScreen<Background1UI>("Background1UI", "csd/editorcommon/Background1.csb");
    registerScreen<DisconnectUI>("DisconnectUI", "csd/login/disconnect.csb");
    registerScreen<NoticeUI>("NoticeUI", "csd/login/notice.csb");
    registerScreen<PromptUI>("PromptUI", "csd/partner/ConfirmInfo.csb");
    registerScreen<StarUI>("StarUI", "csd/avatar/WeaponStar.csb");
    registerScreen<SwitchUI>("SwitchUI", "csd/editorcommon/Switch.csb");
    registerScreen<SystemMessageUI>("SystemMessageUI", "csd/partner/Hint.csb");
    registerScreen<TalkConversation>("TalkConversation", "csd/cutscene/TalkConversation.csb");
}
