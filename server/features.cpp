// All that the server can do. A feature is one line of the list, and one of the declarations.
#include "frame/Feature.h"

namespace server {

Feature activitiesFeature();
Feature adventuresFeature();
Feature announcementsFeature();
Feature bagFeature();
Feature bonusesFeature();
Feature chatFeature();
Feature chipsFeature();
Feature collectionFeature();
Feature commentsFeature();
Feature contestsFeature();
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
Feature raidsFeature();
Feature rankingsFeature();
Feature schedulesFeature();
Feature stagesFeature();
Feature tasksFeature();
Feature towerFeature();
Feature tradersFeature();
Feature trialsFeature();
Feature upgradesFeature();

const std::vector<Feature>& features() {
    // One a line, so that two new features don't meet.
    // clang-format off
    static const std::vector<Feature> all = {
        loginFeature(),  // first: the others add to its snapshot
        activitiesFeature(),
        adventuresFeature(),
        announcementsFeature(),
        bagFeature(),
        bonusesFeature(),
        chatFeature(),
        chipsFeature(),
        collectionFeature(),
        commentsFeature(),
        contestsFeature(),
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
        paymentsFeature(),
        pierFeature(),
        profileFeature(),
        raidsFeature(),
        rankingsFeature(),
        schedulesFeature(),
        stagesFeature(),
        tasksFeature(),
        towerFeature(),
        tradersFeature(),
        trialsFeature(),
        upgradesFeature(),
    };
    // clang-format on
    return all;
}

}  // namespace server
