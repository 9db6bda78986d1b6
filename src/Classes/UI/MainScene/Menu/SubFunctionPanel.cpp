#include "Classes/UI/MainScene/Menu/SubFunctionPanel.h"

#include "Classes/UI/MainScene/Chip/events.h"
#include "Classes/UI/MainScene/panel_events.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/chips/AccountChips.h"
#include "guide/GuideEvent.h"

namespace {

constexpr float pressedScale = 0.95f;

}  // namespace

void SubFunctionPanel::initFields() {
    tap(chips, pressedScale, [this] { openChips(); });
    tap(smelter, pressedScale, [this] { openSmelter(); });
    tap(backdrop, 1, [this] { setVisible(false); });
}

void SubFunctionPanel::refresh() { newChipDot->setVisible(account().chips().isChipCanOperation()); }

void SubFunctionPanel::openChips() {
    raise(MsgName::enterChipPanel);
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
