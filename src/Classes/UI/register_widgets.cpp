#include "Classes/UI/register_widgets.h"

#include "Classes/UI/Background1UI.h"
#include "Classes/UI/ComingLaterUI.h"
#include "Classes/UI/DisconnectUI.h"
#include "Classes/UI/NoticeUI.h"
#include "Classes/UI/PromptUI.h"
#include "Classes/UI/StarUI.h"
#include "Classes/UI/SystemMessageUI.h"
#include "Classes/UI/TalkConversation.h"

void registerCommonWidgets() {
    registerScreen<Background1UI>("Background1UI", "csd/editorcommon/Background1.csb");
    registerScreen<ComingLaterUI>("ComingLaterUI", "csd/editorcommon/ComingLater.csb");
    registerScreen<DisconnectUI>("DisconnectUI", "csd/login/disconnect.csb");
    registerScreen<NoticeUI>("NoticeUI", "csd/login/notice.csb");
    registerScreen<PromptUI>("PromptUI", "csd/partner/ConfirmInfo.csb");
    registerScreen<StarUI>("StarUI", "csd/avatar/WeaponStar.csb");
    registerScreen<SwitchUI>("SwitchUI", "csd/editorcommon/Switch.csb");
    registerScreen<SystemMessageUI>("SystemMessageUI", "csd/partner/Hint.csb");
    registerScreen<TalkConversation>("TalkConversation", "csd/cutscene/TalkConversation.csb");
}
