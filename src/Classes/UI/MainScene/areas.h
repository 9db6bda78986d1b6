// The lists that each area of the town keeps in its own register_….cpp: its screens, and the routes to them.
#pragma once

class Router;

void registerActivityScreens();
void routeActivity(Router on);
void registerAdventureScreens();
void routeAdventure(Router on);
void registerBagScreens();
void routeBag(Router on);
void registerBonusScreens();
void routeBonus(Router on);
void registerChatScreens();
void routeChat(Router on);
void registerChipScreens();
void routeChip(Router on);
void registerCollectionScreens();
void routeCollection(Router on);
void registerDrawScreens();
void routeDraw(Router on);
void registerErrandScreens();
void routeErrand(Router on);
void registerGuildScreens();
void routeGuild(Router on);
void registerHeroScreens();
void routeHero(Router on);
void registerMailScreens();
void routeMail(Router on);
void registerPartnerScreens();
void routePartner(Router on);
void registerPaymentScreens();
void routePayment(Router on);
void registerRaidScreens();
void routeRaid(Router on);
void registerRankingScreens();
void routeRanking(Router on);
void registerScheduleScreens();
void routeSchedule(Router on);
void registerShopScreens();
void routeShop(Router on);
void registerSurvivalScreens();
void routeSurvival(Router on);
void registerTaskScreens();
void routeTask(Router on);
void registerTowerScreens();
void routeTower(Router on);
void registerTrialScreens();
void routeTrial(Router on);
void registerWeaponScreens();
void routeWeapon(Router on);

struct TownArea {
    void (*registerScreens)();
    void (*addRoutes)(Router on);
};

inline constexpr TownArea townAreas[] = {
    {registerActivityScreens, routeActivity},
    {registerAdventureScreens, routeAdventure},
    {registerBagScreens, routeBag},
    {registerBonusScreens, routeBonus},
    {registerChatScreens, routeChat},
    {registerChipScreens, routeChip},
    {registerCollectionScreens, routeCollection},
    {registerDrawScreens, routeDraw},
    {registerErrandScreens, routeErrand},
    {registerGuildScreens, routeGuild},
    {registerHeroScreens, routeHero},
    {registerMailScreens, routeMail},
    {registerPartnerScreens, routePartner},
    {registerPaymentScreens, routePayment},
    {registerRaidScreens, routeRaid},
    {registerRankingScreens, routeRanking},
    {registerScheduleScreens, routeSchedule},
    {registerShopScreens, routeShop},
    {registerSurvivalScreens, routeSurvival},
    {registerTaskScreens, routeTask},
    {registerTowerScreens, routeTower},
    {registerTrialScreens, routeTrial},
    {registerWeaponScreens, routeWeapon},
};
