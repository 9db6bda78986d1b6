#include "Classes/UI/register_widgets.h"

#include "Classes/UI/ComingLaterUI.h"
#include "Classes/UI/PromptUI.h"

void registerCommonWidgets() {
    registerScreen<ComingLaterUI>("ComingLaterUI", "csd/editorcommon/ComingLater.csb");
    registerScreen<PromptUI>("PromptUI", "csd/partner/ConfirmInfo.csb");
}
