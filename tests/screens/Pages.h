#pragma once

#include "Classes/UI/MainScene/Item/register_items.h"
#include "Classes/UI/MainScene/Router.h"
#include "Classes/UI/MainScene/Stage/register_stages.h"
#include "Classes/UI/MainScene/areas.h"
#include "Classes/UI/MainScene/routes.h"
#include "Online.h"
#include "rules/registration.h"

// All pages of the town with the ways to them, and a player who owns everything.
struct Pages : Online {
    Pages() { gifts = "server/harbourmaster.json"; }

    void SetUp() override {
        [[maybe_unused]] static const bool once = (qd::registerAllRules(), true);
        Online::SetUp();
        registerItemScreens();
        registerStageScreens();
        for (const TownArea& area : townAreas) area.registerScreens();
        KLWidget* town = make<KLWidget>();
        addRoutes(Router(*town));
        scene->addChild(town);
    }
};
