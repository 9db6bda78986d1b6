#include "Classes/UI/MainScene/Errand/events.h"
#include "Classes/UI/MainScene/Route.h"
#include "account/errands/events.h"
#include "account/names.h"

void registerErrandScreens() {}

void routeErrand(Router on) {
    on(MsgName::enterPartnerTaskMainUI).needs(qd::FunctionName::partnerTask).skipTo(qd::ev::PartnerTaskListUpdate);
    on(qd::ev::PartnerTaskListUpdate).open("PartnerTaskMainUI");
}
