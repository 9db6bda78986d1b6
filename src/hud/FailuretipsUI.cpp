#include "hud/FailuretipsUI.h"

#include "Classes/Scene/Battle/battle_events.h"
#include "world/instance/InstanceCondition.h"

void FailuretipsUI::initFields() {
    tap(catcher, 1, [this] {
        setVisible(false);
        raise(ev::EventBattleLost);
    });
}

void FailuretipsUI::setFailStr(const std::vector<qd::GameInstanceFail*>& fails) {
    for (Reason& reason : reasons) reason.plate->setVisible(false);
    for (size_t shown = 0; const qd::GameInstanceFail* fail : fails) {
        if (!fail || !fail->isFinished() || shown == std::size(reasons)) continue;
        Reason& reason = reasons[shown++];
        reason.plate->setVisible(true);
        reason.text->setString(fail->failDesc);
        reason.text->setOpacity(0);
        reason.text->runAction(fadeIn(1));
    }
    headline->setOpacity(0);
    headline->setScale(1.5f);
    headline->runAction(together(fadeIn(2), sequence(scaleTo(0.5f, 2), scaleTo(1.5f, 1))));
}
