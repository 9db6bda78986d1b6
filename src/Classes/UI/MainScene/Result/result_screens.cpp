#include "Classes/UI/MainScene/Result/result_screens.h"

#include "Classes/UI/MainScene/Account/AccountLvlupUI.h"
#include "Classes/UI/MainScene/Result/LostUI.h"
#include "Classes/UI/MainScene/Result/StageLvlupUI.h"
#include "Classes/UI/MainScene/Result/WinUI.h"
#include "Classes/UI/MainScene/Weapon/WeaponCardUI.h"
#include "Classes/UI/hands_at_rest.h"

namespace {

constexpr int zResult = 10000;
constexpr int zWeaponCard = 10010;

template <class T>
T* addOver(Node& hud, int z = zResult) {
    T* screen = newWidget<T>();
    screen->setName(className<T>);
    screen->setAnchorPoint({0, 0});
    screen->setPosition(0, 0);
    hud.addChild(screen, z);
    coverUntilHandsRest(screen);
    return screen;
}

}  // namespace

void showStageResult(Node& hud, const qd::StageEndMsg& end) {
    end.accountLevelUp ? addOver<AccountLvlupUI>(hud)->refreashData(end) : showAfterAccountLevel(hud, end);
    if (end.reward.weaponCards.empty()) return;
    auto* card = hud.getChild<WeaponCardUI>(className<WeaponCardUI>);
    if (!card) card = addOver<WeaponCardUI>(hud, zWeaponCard);
    card->refreshCardInfo(end.reward.weaponCards);
}

void showAfterAccountLevel(Node& hud, const qd::StageEndMsg& end) {
    end.avatarLevelUp ? addOver<StageLvlupUI>(hud)->refreashData(end) : showWin(hud, end);
}

void showWin(Node& hud, const qd::StageEndMsg& end) {
    auto* screen = newWidget<WinUI>();
    screen->setInfo(end);
    hud.addChild(screen, zResult);
    coverUntilHandsRest(screen);
}

void showLoss(Node& hud) { addOver<LostUI>(hud); }
