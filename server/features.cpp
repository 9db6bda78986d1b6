// All that the server can do. A feature is one line of the list, and one of the declarations.
#include "frame/Feature.h"

namespace server {

Feature announcementsFeature();
Feature bagFeature();
Feature chipsFeature();
Feature collectionFeature();
Feature errandsFeature();
Feature fightersFeature();
Feature itemUseFeature();
Feature loginFeature();
Feature mailFeature();
Feature moneyFeature();
Feature patrolsFeature();
Feature profileFeature();
Feature stagesFeature();
Feature tasksFeature();
Feature upgradesFeature();
Feature towerFeature();
Feature trialsFeature();
Feature standIns();

const std::vector<Feature>& features() {
    static const std::vector<Feature> all = {
        loginFeature(),  // first: the others add to its snapshot
        announcementsFeature(),
        bagFeature(),
        chipsFeature(),
        collectionFeature(),
        errandsFeature(),
        fightersFeature(),
        itemUseFeature(),
        mailFeature(),
        moneyFeature(),
        patrolsFeature(),
        profileFeature(),
        stagesFeature(),
        tasksFeature(),
        upgradesFeature(),
        towerFeature(),
        trialsFeature(),
        standIns(),  // last: of two answers to an op the first counts
    };
    return all;
}

}  // namespace server
