#include "Classes/UI/MainScene/Menu/SubFunctionPanel.h"

#include "Classes/UI/MainScene/panel_events.h"
#include "account/GameAccount.h"
#include "guide/GuideEvent.h"
#include "world/GameWorld.h"

namespace {

constexpr float pressedScale = 0.95f;

}  // namespace

void SubFunctionPanel::initFields() {
    tap(
        chips, [this] { openChips(); }, pressedScale);
    tap(
        smelter, [this] { openSmelter(); }, pressedScale);
    tap(
        sheet, [this] { setVisible(false); }, pressedScale);
}

void SubFunctionPanel::refresh() {
    const qd::GameAccount* account = qd::getCurrentGameAccount();
    newChipDot->setVisible(account && account->isChipCanOperation());
}

void SubFunctionPanel::openChips() {
    raise(ev::enterChipPanel);
    setVisible(false);
}

void SubFunctionPanel::openSmelter() {
    showScreen("ChipSmeltUI");
    setVisible(false);
}

void SubFunctionPanel::guideChipButtonClick(GuideEvent* step) {
    openChips();
    step->onComplete();
}
