#include "rules/registration.h"

namespace qd {

void registerAllRules() {
    static const bool once = [] {
        registerInstanceLogics();
        registerConditionLogics();
        registerSceneLogics();
        registerSectionEventLogics();
        registerTriggerEventLogics();
        return true;
    }();
    (void)once;
}

}  // namespace qd
