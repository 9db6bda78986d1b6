#include "app/screens.h"

#include "Classes/UI/register_widgets.h"

void registerScreens() { registerCommonWidgets(); }
