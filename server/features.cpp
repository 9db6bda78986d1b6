// All that the server can do. A feature is one line of the list, and one of the declarations.
#include "frame/Feature.h"

namespace server {

Feature announcementsFeature();
Feature bagFeature();
Feature bonusesFeature();
Feature chatFeature();
Feature chipsFeature();
Feature collectionFeature();
Feature commentsFeature();
Feature drawsFeature();
Feature errandsFeature();
Feature fightersFeature();
Feature guideFeature();
Feature guildFeature();
Feature itemUseFeature();
Feature loginFeature();
Feature mailFeature();
Feature mallFeature();
Feature moneyFeature();
Feature patrolsFeature();
Feature paymentsFeature();
Feature pierFeature();
Feature profileFeature();
Feature rankingsFeature();
Feature schedulesFeature();
Feature stagesFeature();
Feature tasksFeature();
Feature upgradesFeature();
Feature towerFeature();
Feature tradersFeature();
Feature trialsFeature();

const std::vector<Feature>& features() {
    static const std::vector<Feature> all = {
        loginFeature(),  // first: the others add to its snapshot
        announcementsFeature(), bagFeature(),       bonusesFeature(),  chatFeature(),    chipsFeature(),
        collectionFeature(),    commentsFeature(),  drawsFeature(),    errandsFeature(), fightersFeature(),
        guideFeature(),         guildFeature(),     itemUseFeature(),  mailFeature(),    mallFeature(),
        moneyFeature(),         patrolsFeature(),   paymentsFeature(), pierFeature(),    profileFeature(),
        rankingsFeature(),      schedulesFeature(), stagesFeature(),   tasksFeature(),   upgradesFeature(),
        towerFeature(),         tradersFeature(),   trialsFeature(),
        announcementsFeature(),
        bagFeature(),
        chatFeature(),
        chipsFeature(),
        collectionFeature(),
        commentsFeature(),
        drawsFeature(),
        errandsFeature(),
        fightersFeature(),
        guideFeature(),
        guildFeature(),
        itemUseFeature(),
        mailFeature(),
        mallFeature(),
        moneyFeature(),
        patrolsFeature(),
        profileFeature(),
        rankingsFeature(),
        schedulesFeature(),
        stagesFeature(),
        tasksFeature(),
        upgradesFeature(),
        towerFeature(),
        tradersFeature(),
        trialsFeature(),
    };
    return all;
}

}  // namespace server
