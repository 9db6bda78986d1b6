#include "app/screens.h"

#include "Classes/UI/MainScene/Item/register_items.h"
#include "Classes/UI/MainScene/Login/register_login.h"
#include "Classes/UI/MainScene/Stage/register_stages.h"
#include "Classes/UI/MainScene/areas.h"
#include "Classes/UI/MainScene/register_lobby.h"
#include "Classes/UI/MainScene/register_panels.h"
#include "Classes/UI/register_widgets.h"
#include "hud/register_hud.h"

void registerScreens() {
    registerCommonWidgets();
    registerHud();
    registerItemScreens();
    registerLobby();
    registerLoginScreens();
    registerPanels();
    registerStageScreens();
    for (const TownArea& area : townAreas) area.registerScreens();
}
