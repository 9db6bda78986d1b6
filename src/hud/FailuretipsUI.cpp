#include "hud/FailuretipsUI.h"

#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/UI/hands_at_rest.h"
#include "world/instance/InstanceCondition.h"

void FailuretipsUI::initFields() {
    tap(catcher, 1, [this] {
        if (!goOn->isVisible()) return;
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
    constexpr float readSeconds = 1.5f;
    goOn->setVisible(false);
    onceHandsRest(this, readSeconds, [this] { goOn->setVisible(true); });
    headline->setOpacity(0);
    headline->setScale(1.5f);
    headline->runAction(together(fadeIn(2), sequence(scaleTo(0.5f, 2), scaleTo(1.5f, 1))));
}
