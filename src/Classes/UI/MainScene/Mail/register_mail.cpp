#include "Classes/UI/MainScene/Mail/events.h"
#include "Classes/UI/MainScene/Route.h"

void registerMailScreens() {}

void routeMail(Router on) { on(ev::EventEmailEntrancePage).open("MailBoxUI"); }
