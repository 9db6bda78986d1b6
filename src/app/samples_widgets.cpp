#include "Classes/UI/DisconnectUI.h"
#include "Classes/UI/NoticeUI.h"
#include "Classes/UI/PromptUI.h"
#include "Classes/UI/StarUI.h"
#include "Classes/UI/SystemMessageUI.h"
#include "app/samples.h"

namespace {

void showNotice() {
    NoticeUI::show(
        {{"Fog over the harbour",
          "Good evening, lamplighter!\n\nThe long quay stays closed until the fog lifts. Whoever brings three "
          "flasks of oil to the workshop gets a new wick for nothing.\n\nThe market opens an hour earlier."}});
}

void showPrompt() {
    PromptUI::showWithCallback(
        "The lamp on the long quay has gone out. Wick can light it again, but the oil costs 200 gold.", [] {});
}

}  // namespace

Samples widgetSamples() {
    return {
        {"DisconnectUI", [] { DisconnectUI::showUI(DisConnectType::noNetwork); }},
        {"NoticeUI", showNotice},
        {"PromptUI", showPrompt},
        {"StarUI", [] { place<StarUI>([](StarUI& stars) { stars.setStar(3); }); }},
        {"SwitchUI", [] { place<SwitchUI>(); }},
        {"SystemMessageUI", [] { place<SystemMessageUI>([](auto& message) { message.setText("Not enough gold"); }); }},
    };
}
