#include "Classes/UI/MainScene/Draw/events.h"
#include "Classes/UI/MainScene/Route.h"
#include "account/draws/events.h"
#include "account/names.h"

void registerDrawScreens() {}

void routeDraw(Router on) {
    on(ev::EventTimeMachineEntrancePage).needs(qd::FunctionName::vendor).skipTo(qd::ev::VendorInfoSuccess);
    on(qd::ev::VendorInfoSuccess).open("VendorMainUI");
}
