// All that the server can do. A feature is one line of the list, and one of the declarations.
#include "frame/Feature.h"

namespace server {

Feature activitiesFeature();
Feature adventuresFeature();
Feature announcementsFeature();
Feature bagFeature();
Feature chatFeature();
Feature chipsFeature();
Feature collectionFeature();
Feature contestsFeature();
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
Feature profileFeature();
Feature stagesFeature();
Feature tasksFeature();
Feature upgradesFeature();
Feature towerFeature();
Feature tradersFeature();
Feature trialsFeature();
Feature standIns();

const std::vector<Feature>& features() {
    static const std::vector<Feature> all = {
        loginFeature(),  // first: the others add to its snapshot
        // One a line:
        // clang-format off
        activitiesFeature(),
        adventuresFeature(),
        announcementsFeature(),
        bagFeature(),
        chatFeature(),
        chipsFeature(),
        collectionFeature(),
        contestsFeature(),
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
        stagesFeature(),
        tasksFeature(),
        upgradesFeature(),
        towerFeature(),
        tradersFeature(),
        trialsFeature(),
        // clang-format on
        standIns(),  // last: of two answers to an op the first counts
    };
    return all;
}

}  // namespace server
